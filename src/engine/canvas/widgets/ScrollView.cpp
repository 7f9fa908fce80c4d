/*
 * Moves a content rectangle in response to drags, the wheel and its own momentum. Input handlers
 * change the anchored position at once, while OnLateUpdate estimates the speed during a drag and
 * afterwards lets Glide coast, spring back or settle on a whole unit. ContentArea and WayBack
 * supply the geometry for all of these, in view space. OnMoved is raised from OnLateUpdate alone,
 * by comparing with the last position told, so several moves in a frame give one event.
 */
#include "engine/canvas/widgets/ScrollView.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/time/Time.h"

namespace Engine {

void ScrollView::Describe(TypeBuilder<ScrollView>& type) {
    type.Name("ScrollView")
        .Base<Component>()
        .Companion<Rect>()
        .Field("content", &ScrollView::content)
        .Field("view", &ScrollView::view)
        .Field("horizontal", &ScrollView::horizontal)
        .Field("vertical", &ScrollView::vertical)
        .Field("inertia", &ScrollView::inertia);
}

// Where the content is ------------------------------------------------------------------------------------------------

// Returns the content's area in view space. Content smaller than the view is padded to the view's size, away from its
// pivot, so that it has exactly one resting position.
Rectangle ScrollView::ContentArea() const {
    const SceneObject& object = content->GetObject();
    const Vec2 place{object.LocalPosition().x, object.LocalPosition().y};
    const Vec2 scale{object.LocalScale().x, object.LocalScale().y};
    const Rectangle own = content->Area();
    const Vec2 size = own.size * scale, room = View().Size() - size;
    const Vec2 missing{std::max(room.x, 0.0f), std::max(room.y, 0.0f)};
    // Content 60 high with its pivot at the top (1) in a view 100 high misses 40: the area starts
    // 40 lower and is 100 high, so its top is still the content's top.
    return {place + own.position * scale - content->Pivot() * missing, size + missing};
}

Vec2 ScrollView::WayBack(Vec2 move) const {
    const Rectangle area = ContentArea(), &shown = View().Area();
    const Vec2 low = area.position + move - shown.position;
    const Vec2 high = low + area.size - shown.size;
    // For a view from 0 to 100, an area from 10 to 310 needs -10 and one from -250 to 50 needs
    // +50. The padding in ContentArea keeps both gaps from occurring together.
    const auto back = [](float lower, float upper) { return lower > 0 ? -lower : upper < 0 ? -upper : 0; };
    return {back(low.x, high.x), back(low.y, high.y)};
}

void ScrollView::Move(Vec2 way) {
    if (way != Vec2{}) content->SetAnchoredPosition(content->AnchoredPosition() + way);
}

Vec2 ScrollView::Position() const {
    Vec2 position{0, 1};
    if (!content) return position;
    const Rectangle area = ContentArea(), &shown = View().Area();
    const Vec2 hidden = area.size - shown.size, gone = shown.position - area.position;
    // An axis with nothing hidden keeps its default, which also avoids dividing by zero.
    if (hidden.x > 0) position.x = gone.x / hidden.x;
    if (hidden.y > 0) position.y = gone.y / hidden.y;
    return position;
}

void ScrollView::SetPosition(Vec2 position) {
    if (!content) return;
    const Rectangle area = ContentArea(), &shown = View().Area();
    Move(shown.position - position * (area.size - shown.size) - area.position);
}

void ScrollView::SetSpeed(Vec2 newSpeed) {
    speed = newSpeed;
    // Even a speed of zero ends the rest, so that Glide runs once more and rounds the position.
    isResting = false;
}

// Fingers -------------------------------------------------------------------------------------------------------------

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (IsDragging() || !content) return;
    finger = event.finger;
    grip = event.PositionOn(View().GetObject());
    start = content->AnchoredPosition();
    SetSpeed({});
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (event.finger != finger || !content) return;
    // Measured from the start of the drag rather than added up per event, so resistance isn't
    // applied to movement that was already damped.
    const Vec2 pulled = start + event.PositionOn(View().GetObject()) - grip;
    const Vec2 way = Allowed(pulled - content->AnchoredPosition()), back = WayBack(way);
    // Resistance grows with the overscroll distance.
    const Vec2 room = View().Size();
    const auto resistance = [](float distance, float size) {
        constexpr float Softness = 0.55f;
        // Pulling 100 past the end of a view of 400 takes back about 52 and leaves 48 of
        // overscroll, which approaches the view's size but doesn't reach it. The check for 0
        // avoids 0 / 0 in a view without size.
        return distance == 0 ? 0 : distance * (1 - Softness * size / (Softness * std::abs(distance) + size));
    };
    Move(way + Vec2{resistance(back.x, room.x), resistance(back.y, room.y)});
}

void ScrollView::OnEndDrag(PointerEvent* event) {
    // A null event ends the drag whichever finger holds it.
    if (event == nullptr || event->finger == finger) finger = -1;
}

void ScrollView::OnPointerWheel(PointerEvent& event) {
    constexpr float Step = 80;
    if (!content) return;
    const Vec2 way = vertical ? Vec2{0, -event.wheel * Step} : Allowed({event.wheel * Step, 0});
    // Unlike a drag, the wheel stops right at the ends.
    Move(way + WayBack(way));
    SetSpeed({});
}

// Every frame ---------------------------------------------------------------------------------------------------------

void ScrollView::OnLateUpdate() {
    if (!content) return;
    // A child that forwards its drag may have been disabled, in which case OnEndDrag was never called.
    const auto isHeld = [&](const Input::Touch& touch) { return touch.finger == finger; };
    if (IsDragging() && std::ranges::none_of(Input::Touches(), isHeld)) finger = -1;

    const auto seconds = static_cast<float>(Time::RealDelta());
    if (IsDragging()) {
        constexpr float Attention = 20;  // how fast the velocity estimate follows the finger
        const Vec2 now = (content->AnchoredPosition() - lastPlace) / std::max(seconds, 0.001f);
        // The exponential makes the estimate independent of the frame rate: a frame of 1/60 s
        // takes over about 28% of the new velocity.
        speed = Lerp(speed, now, 1 - std::exp(-Attention * seconds));
    } else if (!isResting || WayBack() != Vec2{}) {
        Move({Glide(&Vec2::x, seconds), Glide(&Vec2::y, seconds)});
        // Must follow the Glide calls, which update `speed`.
        isResting = speed == Vec2{};
    }
    lastPlace = content->AnchoredPosition();

    const Vec2 position = Position();
    if (position == toldPosition) return;
    toldPosition = position;
    OnMoved.Raise(position);
}

// Returns how far the content moves along `axis` in this frame.
float ScrollView::Glide(float Vec2::* axis, float seconds) {
    constexpr float Friction = 2, Stiffness = 15, Slowest = 10;
    float& now = speed.*axis;
    const float back = WayBack().*axis;
    if (back != 0) {
        // A critically damped spring, solved exactly for any frame length.
        const float pull = (now - Stiffness * back) * seconds, fade = std::exp(-Stiffness * seconds);
        // The offset from the resting place starts at -back and `left` is what remains of it. With
        // back = 100, no speed and 0.02 s, left is about -96.3, so the content moves 3.7 and picks
        // up a speed of about 333.
        const float left = (pull - back) * fade;
        now = (now - Stiffness * pull) * fade;
        if (std::abs(left) > 0.5f || std::abs(now) > Slowest) return back + left;
    } else {
        now *= inertia ? std::exp(-Friction * seconds) : 0;
        if (std::abs(now) > Slowest) return now * seconds;
    }
    now = 0;
    const float place = content->AnchoredPosition().*axis;
    Vec2 rest;
    // Rounds the final place, not the step: from 12.3 with no way back, rest is -0.3. WayBack then
    // corrects a rounding that would open a gap at an end.
    rest.*axis = std::round(place + back) - place;
    return (rest + WayBack(rest)).*axis;
}

void ScrollView::OnDisable() {
    finger = -1;
    SetSpeed({});
}

}  // namespace Engine
