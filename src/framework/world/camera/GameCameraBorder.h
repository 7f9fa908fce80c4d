#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Camera;
}

namespace Tolvar::SDK {

/// How a border treats the margin on its inner side.
enum class SoftBorderMode {
    Disable,  // as if there were none
    Enable,   // pushes the view out of it, the harder the deeper it lies there
    Instant   // keeps the view out of it
};

/// A rectangle on the ground that the view doesn't leave. It limits all that one sees and not just the middle, so
/// there is less way the farther the camera stands. Turned as the camera is, it gives the view straight edges.
class GameCameraBorder final : public Component {
public:
    static void Describe(TypeBuilder<GameCameraBorder>& type);

    float ZoomMultiplier() const { return zoomMultiplier; }

    /// Where the middle of the view may be instead of here. A view wider than the rectangle stays in its middle.
    Vec3 LimitWorldPosition(const Camera& camera, Vec3 position, SoftBorderMode mode = SoftBorderMode::Enable) const;
    /// How many times as large the view could be and still fit inside.
    float RoomFor(const Camera& camera) const;

private:
    /// How far the view reaches from its middle along the border's own x and z.
    Vec2 ReachOf(const Camera& camera) const;

    Vec2 size{25, 25};
    Vec2 softBorder{2, 2};
    float softBorderStrength = 0;
    float zoomMultiplier = 1;
};

}  // namespace Tolvar::SDK
