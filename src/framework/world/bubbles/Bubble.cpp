/*
 * Shows, hides, moves and removes a bubble. Visibility is the object's active state, so OnShow and
 * OnHide are raised from OnEnable and OnDisable, not from Show and Hide. Remove sets `isLeaving`
 * and hides the bubble; once the object is deactivated, OnDisable calls Leave, which tells the
 * owner and destroys the object.
 */
#include "world/bubbles/Bubble.h"

#include "core/extensions/ExAnimator.h"
#include "engine/animation/Ease.h"
#include "engine/animation/StateAnimator.h"
#include "engine/time/Time.h"
#include "world/bubbles/BubbleGroup.h"

namespace Tolvar::SDK {

namespace {

constexpr double MoveSeconds = 1;

}  // namespace

void Bubble::Describe(TypeBuilder<Bubble>& type) {
    type.Base<Component>().Field("animations", &Bubble::animations).Operation("Show", &Bubble::Show);
}

void Bubble::Show() {
    isHidden = false;
    GetObject().SetActive(true);
}

RoutineRef<> Bubble::Hide() {
    isHidden = true;
    if (animations && IsActiveAndEnabled()) {
        const bool hasTrigger = animations->HasParameter("Hide");
        if (hasTrigger || animations->HasState("Hide", 0)) return Start(PlayHide(hasTrigger));
    }
    GetObject().SetActive(false);
    return {};
}

Routine<> Bubble::PlayHide(bool hasTrigger) {
    if (hasTrigger) {
        animations->SetTrigger("Hide");
    } else {
        animations->Play("Hide", 0);
    }
    co_await ExAnimator::WaitForAnimationEnd(animations);
    GetObject().SetActive(false);
}

Routine<> Bubble::HideLater(float delay) {
    co_await Seconds(delay);
    co_await Hide();
}

RoutineRef<> Bubble::Remove(float delay) {
    isLeaving = true;
    if (IsActiveAndEnabled()) {
        const RoutineRef<> wayOut = delay > 0 ? Start(HideLater(delay)) : Hide();
        if (wayOut.IsRunning()) return wayOut;
    }
    // If hiding has already led to OnDisable, Leave has cleared the flag. It is still set for a
    // bubble that was inactive from the start, as nothing gets disabled then.
    if (isLeaving) Leave();
    return {};
}

void Bubble::PutAt(const BubblePlace& place) {
    GetObject().SetLocalPosition({place.position.x, place.position.y, 0});
    SetRotation(place.rotation);
}

void Bubble::MoveTo(const BubblePlace& place) {
    goal = place;
    if (IsActiveAndEnabled()) {
        Restart(move, Move());
    } else {
        PutAt(goal);
    }
}

Routine<> Bubble::Move() {
    isMoving = true;
    const Vec3 place = GetObject().LocalPosition();
    const Vec2 from{place.x, place.y};
    // The remainder picks the shorter way round: from 350 to 10 degrees it gives a turn of 20, not
    // -340.
    const float tilted = rotation, turn = std::remainder(goal.rotation - tilted, 360.0f);
    double share = 0;
    while (share < 1) {
        share = std::min(share + Time::Delta() / MoveSeconds, 1.0);
        const float way = Eased(Ease::easeInOutBack, static_cast<float>(share));
        // The easing curve swings past both ends. The position follows it, but the tilt is clamped
        // so that it doesn't overshoot.
        PutAt({Lerp(from, goal.position, way), tilted + turn * Clamp01(way)});
        co_await Frame();
    }
    isMoving = false;
}

void Bubble::OnEnable() {
    if (isHidden) {
        GetObject().SetActive(false);
    } else {
        OnShow.Raise();
    }
}

void Bubble::OnDisable() {
    // A bubble disabled in mid-move jumps to its goal, so it isn't left halfway.
    if (std::exchange(isMoving, false)) PutAt(goal);
    OnHide.Raise();
    if (isLeaving) Leave();
}

void Bubble::OnDestroy() {
    OnRemove.Raise();
    if (owner) owner->NoteGone(*this);
}

void Bubble::Leave() {
    // Cleared first, so that the OnDisable caused by destroying the object doesn't call Leave
    // again.
    isLeaving = false;
    if (owner) owner->NoteGone(*this);
    GetObject().Destroy();
}

}  // namespace Tolvar::SDK
