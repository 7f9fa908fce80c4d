#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class Camera;
}

namespace Tolvar::SDK {

/// How a border treats the margin on its inner side.
enum class SoftBorderMode {
    Disable,  // ignores the margin
    Enable,   // pushes the view out, more strongly the deeper it is
    Instant   // keeps the view out of the margin
};

/// A rectangle on the ground that confines the whole visible area, so the camera can scroll less when zoomed out.
/// Rotate it like the camera to align its edges with the screen.
class GameCameraBorder final : public Component {
public:
    static void Describe(TypeBuilder<GameCameraBorder>& type);

    float ZoomMultiplier() const { return zoomMultiplier; }

    /// Clamps `position`, the centre of the view, to the border. A view wider than the rectangle is centred in it.
    Vec3 LimitWorldPosition(const Camera& camera, Vec3 position, SoftBorderMode mode = SoftBorderMode::Enable) const;
    /// Returns the factor by which the view could grow and still fit inside the border.
    float RoomFor(const Camera& camera) const;

private:
    /// Returns the view's half extents along the border's local x and z axes.
    Vec2 ReachOf(const Camera& camera) const;

    Vec2 size{25, 25};
    Vec2 softBorder{2, 2};
    float softBorderStrength = 0;
    float zoomMultiplier = 1;
};

}  // namespace Tolvar::SDK
