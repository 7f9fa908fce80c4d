#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Moves its object below another parent when it is created: a label that belongs to a house, but is drawn among the
/// labels. On request it goes on following the first parent, and ends with it.
class TransformReparent final : public Component {
public:
    static void Describe(TypeBuilder<TransformReparent>& type);

    void OnCreate() override;
    void OnViewUpdate() override;

private:
    Ref<SceneObject> newParent;
    bool trackPosition = false;

    Ref<SceneObject> originalParent;
    Vec3 originalPosition;  // in its space
};

}  // namespace Tolvar::SDK
