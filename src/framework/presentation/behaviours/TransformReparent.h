#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Reparents its object on creation, for example to draw a house's label among the other labels. With `trackPosition`
/// it keeps following the original parent and is destroyed with it.
class TransformReparent final : public Component {
public:
    static void Describe(TypeBuilder<TransformReparent>& type);

    void OnCreate() override;
    void OnViewUpdate() override;

private:
    Ref<SceneObject> newParent;
    bool trackPosition = false;

    Ref<SceneObject> originalParent;
    Vec3 originalPosition;  // relative to the original parent
};

}  // namespace Tolvar::SDK
