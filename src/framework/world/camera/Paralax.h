#pragma once

#include "core/Core.h"
#include "engine/drawing/Drawable.h"

namespace Tolvar::SDK {

/// A layer that moves against the game camera, so that it seems nearer or farther than the ground. It may also drift.
class Paralax final : public Component {
public:
    static void Describe(TypeBuilder<Paralax>& type);

    /// Starts to follow the game camera, which must exist.
    void Init();
    /// Call this after changing `Speed` or `Size`.
    void CheckAnimations() { isAnimated = Speed != Vec2{} && Size != Vec2{}; }

    void OnFilled() override { CheckAnimations(); }
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    // All pairs run along the camera's right and up directions.
    Vec2 ParalaxLevel{0.1f, 0.05f};  // the share of the camera's movement
    Vec2 ParalaxOffset;
    Vec2 Speed;       // of the drift, in units per second
    Vec2 Size{1, 1};  // the distance after which the drift starts over
    /// The layer is hidden unless its height along the camera's up direction is above this border, which runs from x
    /// at zoom 0 to y at zoom 1.
    Vec2 YBorder;
    Ref<Drawable> DisabledMesh;
    bool DisableChildObjects = false;

private:
    void OnCameraUpdate();
    void SetVisible(bool visible);

    Vec3 startPosition, right, up, paralaxCenter;
    bool isVisible = true, isAnimated = false;
};

}  // namespace Tolvar::SDK
