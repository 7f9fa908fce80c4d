#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Stretches its object from where it is to a target: a rope, a beam.
class LookAtRealtime final : public Component {
public:
    static void Describe(TypeBuilder<LookAtRealtime>& type);

    void OnLateUpdate() override;

    Ref<SceneObject> Target;
};

}  // namespace Tolvar::SDK
