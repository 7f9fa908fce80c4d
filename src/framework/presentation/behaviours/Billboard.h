#pragma once

#include "core/extensions/IEditableBounds.h"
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
    bool vertical = false;        // stays upright, stretched to look as tall as a tilted billboard
};

/// Aligns its object with the main camera whenever it is enabled or reparented.
class Billboard final : public Component, public IEditableBounds {
public:
    static void Describe(TypeBuilder<Billboard>& type);

    /// Turns `object` to face `camera`, by default the main one; does nothing without a camera. The vertical scale is
    /// derived from the horizontal one.
    static void ApplyBillboardRotation(SceneObject& object, const BillboardRotation& how = {}, Ref<Camera> camera = {});
    /// Applies `rotation` without its roll and leaves the vertical scale unchanged.
    static void ApplyBillboardRotation(SceneObject& object, Quaternion rotation, bool flip, bool flipWithScale);

    void UpdateOrientation();
    /// Returns the Flip setting or, with FlipRandom, a value derived from the position.
    bool GetFlipped() const;
    /// Takes over the flip, unless the root object carries it out.
    void SetSize(const SizeInfo& info) override;

    void OnEnable() override { UpdateOrientation(); }
    void OnDisable() override;
    void OnParentChanged() override;

    bool FlipRandom = false, Flip = false, FlipWithScale = false;
    bool InvertRotation = false, Vertical = false;
    bool DoNotChangeMaterial = false;  // for code that changes the materials of many objects; the billboard ignores it
};

/// Aligns its object with the main camera in every frame.
class BillboardRealtime final : public Component {
public:
    static void Describe(TypeBuilder<BillboardRealtime>& type);

    void OnViewUpdate() override;

private:
    bool nullifyZ = true;
};

}  // namespace Tolvar::SDK
