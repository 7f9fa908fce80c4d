#pragma once

#include "world/bubbles/BubbleIcon.h"

namespace Tolvar::SDK {

/// Shows a progress bubble above the object that the player is long-pressing.
class LongPressBubble final : public Component {
public:
    static void Describe(TypeBuilder<LongPressBubble>& type);

    void OnCreate() override;

private:
    void Show(SceneObject& pressed, float progress);
    void End();

    Ref<BubbleFill> progressBubble;  // the bubble's prefab
    int bubblePriority = 1;
    Ref<BubbleFill> shown;
};

}  // namespace Tolvar::SDK
