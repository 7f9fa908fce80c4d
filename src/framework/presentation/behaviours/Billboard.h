#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Camera;
}

namespace Tolvar::SDK {

/// How a flat picture faces the camera.
struct BillboardRotation {
    bool flip = false;            // shows its back
    bool flipWithScale = false;   // a flip mirrors it by a negative x scale and leaves its rotation alone
    bool nullifyZ = true;         // no roll in its parent's space
    bool invertRotation = false;  // the inverse of the camera's rotation
    bool vertical = false;        // stands upright, stretched so that it looks as high as one that leans back
};

/// Turns its object like the main camera whenever it is enabled or gets another parent.
class Billboard final : public Component {
public:
    static void Describe(TypeBuilder<Billboard>& type);

    /// Towards the main camera when none is given; without any, nothing happens. The height follows the width.
    static void ApplyBillboardRotation(SceneObject& object, const BillboardRotation& how = {}, Ref<Camera> camera = {});
    /// To a rotation without its roll; the height stays as it is.
    static void ApplyBillboardRotation(SceneObject& object, Quaternion rotation, bool flip, bool flipWithScale);

    void UpdateOrientation();
    /// By its setting, or with FlipRandom by its place.
    bool GetFlipped() const;

    void OnEnable() override { UpdateOrientation(); }
    void OnDisable() override;
    void OnParentChanged() override;

    bool FlipRandom = false, Flip = false, FlipWithScale = false;
    bool InvertRotation = false, Vertical = false;
    bool DoNotChangeMaterial = false;  // for those who give materials to all pictures of a thing
};

/// Keeps its object turned like the main camera, whatever moves.
class BillboardRealtime final : public Component {
public:
    static void Describe(TypeBuilder<BillboardRealtime>& type);

    void OnViewUpdate() override;

private:
    bool nullifyZ = true;
};

}  // namespace Tolvar::SDK
