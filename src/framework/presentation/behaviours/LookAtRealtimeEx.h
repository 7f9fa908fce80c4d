#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Stretches its object to a target like LookAtRealtime, but measures in the parent's space, so that it also reaches
/// the target under a scaled parent.
class LookAtRealtimeEx final : public Component {
public:
    static void Describe(TypeBuilder<LookAtRealtimeEx>& type);

    void OnUpdate() override;

    Ref<SceneObject> Target;
};

}  // namespace Tolvar::SDK
