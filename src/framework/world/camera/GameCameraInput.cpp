#include "engine/input/Input.h"
#include "engine/input/Pointers.h"
#include "engine/input/PressGuard.h"
#include "engine/input/Screen.h"
#include "engine/time/Time.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

constinit StaticEvent<bool> GameCamera::OnPreClick;
constinit StaticEvent<bool> GameCamera::OnClick;
constinit StaticEvent<bool()> GameCamera::OnClickValidate;
constinit StaticEvent<bool()> GameCamera::OnClickBeginCharge;
constinit StaticEvent<float> GameCamera::OnClickCharging;
constinit StaticEvent<> GameCamera::OnClickCharged;
constinit StaticEvent<> GameCamera::OnClickEndCharge;
constinit StaticEvent<> GameCamera::OnScrollBegin;
constinit StaticEvent<> GameCamera::OnScrollEnd;

namespace {

float FrameSeconds() { return static_cast<float>(Time::Delta()); }

/// Returns the progress of a long press. The first fifth is the window for taps, so it always takes 0.2 seconds
/// regardless of `duration`.
float ChargeAfter(float seconds, float duration) {
    constexpr float Tap = 0.2f;
    if (seconds <= Tap) return seconds;
    return std::min(Lerp(Tap, 1, (seconds - Tap) / std::max(duration - Tap, 0.01f)), 1.0f);
}

/// Smaller zoom differences are not noticeable.
constexpr float SameZoom = 0.02f;

/// The scroll velocity, smoothed over a few frames. It is the initial velocity of the glide.
class ScrollSpeed {
public:
    void Add(Vec3 way) {
        const float seconds = FrameSeconds();
        if (seconds <= 0) return;
        velocity += (way / seconds - velocity) * Clamp01(seconds * 30);
        constexpr float Most = 150;
        if (velocity.SquaredLength() > Most * Most) velocity = velocity.Normalized() * Most;
    }
    Vec3 Get() const { return velocity; }

private:
    Vec3 velocity;
};

}  // namespace

void GameCamera::OnUpdate() {
    CheckOwners();
    if (Input::WentDown()) {
        SetFPS(true);
        Restart(press, HandlePress());
    }
    if (Input::WentUp()) SetFPS(false);
    if (Input::Wheel() != 0) {
        RaiseFPS();
        HandleWheel();
    }
}

Routine<> GameCamera::HandlePress() {
    // The second press of a double click would hit what the move has brought there, so it waits for the end.
    const Vec2 place = Input::Position(), lastPlace = std::exchange(pressPlace, place);
    const bool hasToWait = IsGameMoving() && PressGuard::IsSamePlace(place, lastPlace);
    while (hasToWait && IsGameMoving() && Input::IsHeld()) co_await EndOfFrame();
    // A window may have opened under the finger meanwhile.
    if (!Input::IsHeld() || (hasToWait && Pointers::IsOverInterface())) co_return;
    isTapIgnored = false;
    OnPreClick.Raise(!IsRestricted(Restrictions::Clicks));
    if (Pointers::BeganOnInterface(Input::Touches().front().finger)) co_return;
    EndGlide();
    if (OnClickValidate.AllOr(true)) {
        co_await FollowFinger(isTapIgnored ? Gestures::ScrollAndPinch : Gestures::All);
    }
}

Routine<> GameCamera::ResumePress() {
    do {
        co_await EndOfFrame();
    } while (IsGameMoving() && Input::IsHeld());
    if (!Input::IsHeld() || Pointers::BeganOnInterface(Input::Touches().front().finger)) co_return;
    co_await FollowFinger(Gestures::ScrollAndPinch);
}

Routine<> GameCamera::FollowFinger(Gestures allowed) {
    int finger = Input::Touches().front().finger;
    Vec2 start = Input::Position();
    const float deadzone = std::sqrt(Screen::Dpi() * scrollDeadzone);
    Vec3 origin = GroundAt(start);
    ScrollSpeed speed;
    float seconds = -FrameSeconds();  // don't count this frame, which ended before the press
    bool isTap = allowed == Gestures::All, isCharging = isTap && OnClickBeginCharge.Any();
    bool isScrolling = false, wasZoomed = false;
    Vec2 lead, zoomPoint;  // the finger's lead over the view; the pinch's centre
    const auto endCharge = [&] {
        isCharging = false;
        OnClickEndCharge.Raise();
    };

    for (;; co_await Frame()) {
        const auto touches = Input::Touches();
        if (touches.empty() || touches.front().finger != finger) {
            if (!touches.empty() || Input::WasCancelled()) isTap = false;
            break;
        }
        if (isCharging) {
            seconds += FrameSeconds();
            const float charge = ChargeAfter(seconds, longPressDuration);
            // Allow more time for a tap at low frame rates.
            if (charge > std::max(static_cast<float>(Time::SmoothDelta()) * 0.2f * 60, 0.2f)) isTap = false;
            OnClickCharging.Raise(charge);
            if (charge >= 1) {
                isTap = false;
                press = {};  // From here on, the finger belongs to the listeners, even if they move the view.
                OnClickCharged.Raise();
                break;
            }
        }
        const Vec2 pointer = Input::Position();
        if (IsGameMoving()) {
            // The finger can tap what was under it, but scrolls only from the end of the move on.
            if (Distance(pointer, start) > deadzone) {
                isTap = false;
                if (isCharging) endCharge();
            }
            origin = GroundAt(pointer);
            continue;
        }
        if (!isScrolling && Distance(pointer, start) > deadzone) {
            // Let the view catch up with the finger gradually instead of jumping.
            if (isTap) lead = (pointer - start).Normalized() * deadzone;
            isTap = false;
            endCharge();
            OnScrollBegin.Raise();
            isScrolling = true;
        }
        if (changeZoomByTouch && touches.size() > 1 && !Pointers::BeganOnInterface(touches[1].finger)) {
            isTap = false;
            endCharge();
            if (std::exchange(isScrolling, false)) OnScrollEnd.Raise();
            const float zoomBefore = zoom;
            const bool isOwnZoom = !IsGameZooming();
            zoomPoint = co_await Pinch();
            // Ignore tiny zoom changes, because two scrolling fingers never keep an exact distance.
            wasZoomed = wasZoomed || (isOwnZoom && std::abs(zoom - zoomBefore) > SameZoom);
            if (!Input::IsHeld()) break;
            // The remaining finger continues to scroll.
            finger = Input::Touches().front().finger;
            start = Input::Position();
            origin = GroundAt(start);
            speed = {};
            lead = {};
            continue;
        }
        lead *= std::exp(-20 * FrameSeconds());
        if (!isTap && !IsRestricted(Restrictions::Move)) speed.Add(ScrollBy(origin - GroundAt(pointer - lead)));
    }

    if (wasZoomed && !IsGameZooming()) SnapZoom(isScrolling ? Input::Position() : zoomPoint);
    endCharge();
    if (isTap) {
        OnClick.Raise(!IsRestricted(Restrictions::Clicks));
    } else if (isScrolling) {
        Restart(glide, Glide(Input::WasCancelled() || IsGameMoving() ? Vec3() : speed.Get()));
    }
}

// Keeps the ground point between the fingers fixed, and also the points under them unless they rotate.
Routine<Vec2> GameCamera::Pinch() {
    if (!IsGameZooming()) zoomChange.Stop();
    const int first = Input::Touches()[0].finger, second = Input::Touches()[1].finger;
    Vec2 middle;
    float distance = 0;
    for (bool isFirst = true;; isFirst = false, co_await Frame()) {
        const auto touches = Input::Touches();
        if (touches.size() < 2 || touches[0].finger != first || touches[1].finger != second) co_return middle;
        const Vec2 oldMiddle = std::exchange(middle, (touches[0].position + touches[1].position) / 2);
        const float oldDistance = std::exchange(distance, Distance(touches[0].position, touches[1].position));
        if (isFirst) continue;
        const Vec3 held = GroundAt(oldMiddle);
        const bool isChanged = distance != oldDistance && distance > 0 && oldDistance > 0;
        if (isChanged && !IsRestricted(Restrictions::Zoom)) {
            SetZoom(SizeToZoom(camera->Size() * oldDistance / distance));
        }
        ScrollBy(held - GroundAt(middle));
    }
}

// Decelerates exponentially, independent of the frame rate.
Routine<> GameCamera::Glide(Vec3 velocity) {
    constexpr float Friction = 10, Least = 0.1f;
    for (; velocity.SquaredLength() > Least * Least; co_await Frame()) {
        const float kept = std::exp(-Friction * FrameSeconds());
        ScrollBy(velocity * ((1 - kept) / Friction));
        velocity *= kept;
    }
    OnScrollEnd.Raise();
}

// Stops the glide, as when a finger touches the map.
void GameCamera::EndGlide() {
    if (!glide.IsRunning()) return;
    glide.Stop();
    OnScrollEnd.Raise();
}

// Each wheel notch zooms by one level, around the pointer.
void GameCamera::HandleWheel() {
    if (press.IsRunning() || IsGameMoving() || IsRestricted(Restrictions::Zoom) || Pointers::IsOverInterface()) return;
    wheelSteps += Input::Wheel();  // touchpads report fractions of a notch
    const int notches = static_cast<int>(wheelSteps);
    wheelSteps -= static_cast<float>(notches);
    const std::vector<float> levels = SnapZooms();
    float target = ZoomTarget();
    for (int i = 0; i < std::abs(notches); ++i) {
        if (notches < 0) {
            const auto farther = std::ranges::upper_bound(levels, target + SameZoom);
            if (farther != levels.end()) target = *farther;
        } else {
            const auto nearer = std::ranges::lower_bound(levels, target - SameZoom);
            if (nearer != levels.begin()) target = *std::prev(nearer);
        }
    }
    if (target != ZoomTarget()) ChangeZoom(target, EaseZoom(Input::Position()));
}

void GameCamera::DoScreenBorderScroll(float area, float speed) {
    const Vec2 pointer = Input::Position(), size = Screen::Size();
    const auto pull = [&](float share) {
        const float fromMiddle = share - 0.5f;
        const float strength = std::min((std::abs(fromMiddle) - (0.5f - area)) * speed, 1.0f);
        return std::copysign(std::max(strength, 0.0f), fromMiddle);
    };
    const Vec3 forward = GetObject().ForwardAxis();
    const Vec3 ahead = Vec3{forward.x, 0, forward.z}.Normalized();
    const Vec3 way = GetObject().RightAxis() * pull(pointer.x / size.x) + ahead * pull(pointer.y / size.y);
    ScrollBy(way * (FrameSeconds() * scrollSpeed));
}

}  // namespace Tolvar::SDK
