/*
 * Keeps an icon on the screen while its place on the map is out of view. Each view update projects
 * the resting place onto the screen. Inside the padded area the bubble sits there; otherwise
 * StickToEdge puts it on the border and turns its arrow towards the object. Since both cases
 * overwrite the live transform, the resting pose is kept apart in `basePosition`, `baseScale` and
 * `baseRotation`.
 */
#include "world/bubbles/BubbleBounded.h"

#include "engine/input/Screen.h"
#include "engine/time/Time.h"
#include "gui/windows/GUIManager.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

constexpr float EdgeEasingPerSecond = 10, FarOffscreenDepth = 100;

}  // namespace

void BubbleBounded::Describe(TypeBuilder<BubbleBounded>& type) {
    type.Base<BubbleIcon>()
        .Field("RotationTarget", &BubbleBounded::rotationTarget)
        .Field("Padding", &BubbleBounded::padding)
        .Field("AngleOffset", &BubbleBounded::angleOffset)
        .Field("OffscreenSize", &BubbleBounded::offscreenSize);
}

void BubbleBounded::OnCreate() {
    basePosition = GetObject().LocalPosition();
    baseScale = GetObject().LocalScale();
    if (rotationTarget) baseRotation = rotationTarget->LocalRotation();
}

void BubbleBounded::OnDestroy() {
    onTap = {};
    BubbleIcon::OnDestroy();
}

void BubbleBounded::Init(const Ref<Sprite>& picture, Action<> action) {
    Set(picture);
    onTap = std::move(action);
}

// The scale and the arrow's rotation are not captured again: at the edge they are no longer the authored ones.
void BubbleBounded::SetRotation(float degrees) {
    BubbleIcon::SetRotation(degrees);
    // PutAt sets the local position and then calls SetRotation, so this is how the resting place
    // follows PutAt and MoveTo.
    basePosition = GetObject().LocalPosition();
}

void BubbleBounded::OnTap() {
    if (onTap) onTap();
}

void BubbleBounded::OnViewUpdate() {
    if (!GameCamera::Camera()) return;
    SceneObject& object = GetObject();
    // This starts from the resting place, as the current position may be one at the edge.
    const Vec3 anchor = object.Parent() != nullptr ? object.Parent()->ToWorld().Point(basePosition) : basePosition;
    const Vec3 seen = GameCamera::Camera()->WorldToScreen(anchor);
    const float margin = padding * (GUIManager::Canvas() ? GUIManager::Canvas()->ScaleFactor() : 1);
    const Vec2 point(seen.x, seen.y);
    // With a padding of 20 and a canvas scale of 2 the margin is 40, so on a screen 1000 wide an x
    // of 1100 becomes 960.
    const Vec2 inside(Clamp(point.x, margin, Screen::Size().x - margin),
                      Clamp(point.y, margin, Screen::Size().y - margin));
    // A frame of 0.02 seconds covers 0.2 of the remaining way; from 0.1 seconds on, the goal is
    // reached at once.
    const float share = Clamp01(static_cast<float>(Time::Delta()) * EdgeEasingPerSecond);
    if (inside != point) return StickToEdge(anchor, point, inside, share);
    object.SetLocalPosition(basePosition);
    object.SetLocalScale(Lerp(object.LocalScale(), baseScale, share));
    TurnArrow(baseRotation, share);
}

void BubbleBounded::StickToEdge(Vec3 anchor, Vec2 screenPoint, Vec2 edgePoint, float share) {
    SceneObject& object = GetObject();
    const SceneObject& eye = GameCamera::Camera()->GetObject();
    const Vec2 screen = Screen::Size();
    // This is 0 up to the screen's edge and grows with distance: a point at x = 2 screen widths
    // and half height gives 1.5 + 0 - 1 = 0.5.
    const float away =
        Clamp01(std::abs(screenPoint.x / screen.x - 0.5f) + std::abs(screenPoint.y / screen.y - 0.5f) - 1);
    const float depth = Lerp(Dot(anchor - eye.Position(), eye.ForwardAxis()), FarOffscreenDepth, away);
    object.SetPosition(GameCamera::Camera()->ScreenToWorld({edgePoint.x, edgePoint.y, depth}));

    Vec3 target = anchor;
    if (const Ref<ISizeDefine> thing = object.FindAbove<ISizeDefine>()) {
        // The arrow aims at half the thing's height above its position. The cast throws if an
        // ISizeDefine isn't a Component.
        target = dynamic_cast<Component&>(*thing).GetObject().Position() + Up * thing->Size().y / 2;
    }
    const Vec3 way = target - object.Position();
    // Measured in the camera's plane: a target to the right gives 0 degrees, one straight above
    // gives 90.
    const float angle = std::atan2(Dot(way, eye.UpAxis()), Dot(way, eye.RightAxis())) * RadiansToDegrees;
    TurnArrow(Quaternion::Euler({0, 0, angle + angleOffset + Rotation()}), share);

    const Vec3 outer = object.Parent() != nullptr ? object.Parent()->Scale() : Vec3(1, 1, 1);
    const auto scaled = [&](float own, float parent) {
        // Dividing by the parent's scale makes `offscreenSize` a world size: 1 under a parent
        // scaled by 2 becomes a local 0.5. A parent scale of 0 can't be divided by, so the own
        // scale stays.
        return parent != 0 ? Lerp(own, offscreenSize / parent, away) : own;
    };
    object.SetLocalScale({scaled(baseScale.x, outer.x), scaled(baseScale.y, outer.y), scaled(baseScale.z, outer.z)});
}

void BubbleBounded::TurnArrow(Quaternion goal, float share) const {
    if (rotationTarget) rotationTarget->SetLocalRotation(Slerp(rotationTarget->LocalRotation(), goal, share));
}

}  // namespace Tolvar::SDK
