#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Answers a tap on ground that is visible but still locked by asking to show that point. With a PathIndicator in the
/// scene, the player sees the way there.
class LockedPathPreview final : public Component {
public:
    static void Describe(TypeBuilder<LockedPathPreview>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnMapTap(Ref<SceneObject> target, bool clicksAllowed);
};

}  // namespace Tolvar::SDK
