#pragma once

#include "world/bubbles/BubbleIcon.h"

namespace Tolvar::SDK {

/// Fills a bubble above what the player presses long.
class LongPressBubble final : public Component {
public:
    static void Describe(TypeBuilder<LongPressBubble>& type);

    void OnCreate() override;

private:
    void Show(SceneObject& pressed, float progress);
    void End();

    Ref<BubbleFill> progressBubble;  // what it looks like
    int bubblePriority = 10;
    Ref<BubbleFill> shown;
};

}  // namespace Tolvar::SDK
