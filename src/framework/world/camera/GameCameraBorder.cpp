/*
 * Confines a camera's visible area to a rectangle. The work happens in the rectangle's local
 * space, where its edges are axis-aligned. ReachOf first projects the view onto the ground, then
 * clamping and zoom headroom compare that footprint with the size.
 */
#include "world/camera/GameCameraBorder.h"

#include <algorithm>

#include "engine/drawing/Camera.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

namespace {

float Limit(float middle, float reach, float halfSize) {
    // With a half size of 12.5, a reach of 5 leaves 7.5 either way, while a reach of 20 leaves 0
    // and centres the view.
    const float way = std::max(halfSize - reach, 0.0f);
    return Clamp(middle, -way, way);
}

Vec2 Limit(Vec2 middle, Vec2 reach, Vec2 halfSize) {
    return {Limit(middle.x, reach.x, halfSize.x), Limit(middle.y, reach.y, halfSize.y)};
}

}  // namespace

void GameCameraBorder::Describe(TypeBuilder<GameCameraBorder>& type) {
    type.Name("Tolvar.SDK.GameCameraBorder")
        .Base<Component>()
        .Field("Size", &GameCameraBorder::size)
        .Field("SoftBorder", &GameCameraBorder::softBorder)
        .Field("SoftBorderStrength", &GameCameraBorder::softBorderStrength)
        .Field("ZoomMultiplier", &GameCameraBorder::zoomMultiplier);
}

Vec3 GameCameraBorder::LimitWorldPosition(const Camera& camera, Vec3 position, SoftBorderMode mode) const {
    const Vec3 local = GetObject().ToLocal().Point(position);
    const Vec2 reach = ReachOf(camera), half = size * 0.5f, halfOfInner = half - softBorder;
    const bool isSoft = softBorderStrength > 0;
    Vec2 middle = Limit({local.x, local.z}, reach, isSoft && mode == SoftBorderMode::Instant ? halfOfInner : half);
    if (isSoft && mode == SoftBorderMode::Enable) {
        // The outer limit already holds here, so only the margin is eased. Strength 3 at 0.02
        // seconds closes 6% of the gap, and the clamp prevents overshooting on long frames.
        const float share = Clamp01(static_cast<float>(Time::SmoothDelta()) * softBorderStrength);
        middle = Lerp(middle, Limit(middle, reach, halfOfInner), share);
    }
    return GetObject().ToWorld().Point({middle.x, 0, middle.y});
}

float GameCameraBorder::RoomFor(const Camera& camera) const {
    const Vec2 reach = ReachOf(camera);
    return std::min(size.x / 2 / reach.x, size.y / 2 / reach.y);
}

Vec2 GameCameraBorder::ReachOf(const Camera& camera) const {
    const SceneObject& eye = camera.GetObject();
    const Vec3 up = eye.UpAxis(), forward = eye.ForwardAxis();
    const Matrix4 toLocal = GetObject().ToLocal();
    // The vectors along the ground from the centre of the view to its right and top edges.
    const Vec3 right = toLocal.Direction(eye.RightAxis() * camera.Size() * camera.Aspect());
    // Subtracting this multiple of forward cancels the height, which slides the top edge along the
    // view direction to the ground. At a 45 degree tilt it lies about 1.41 times as far out.
    const Vec3 ahead = toLocal.Direction((up - forward * (up.y / forward.y)) * camera.Size());
    return {std::abs(right.x) + std::abs(ahead.x), std::abs(right.z) + std::abs(ahead.z)};
}

}  // namespace Tolvar::SDK
