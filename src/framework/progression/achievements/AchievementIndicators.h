#pragma once

#include "core/Core.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
class Sprite;
}  // namespace Engine

namespace Tolvar::SDK {

class BubbleIcon;
class BubbleNode;
class ModeSwitcher;

/// A badge with the number of achievement rewards that are waiting. It is hidden while there are none.
class UIAchievementNotificationMarker final : public Component {
public:
    static void Describe(TypeBuilder<UIAchievementNotificationMarker>& type);

    enum class MarkerViewMode { Show, Hide };
    MarkerViewMode Mode() const;
    void SetMode(MarkerViewMode mode);

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void Refresh();

    Ref<Label> markerText;
    Ref<ModeSwitcher> modeSwitcher;  // by default the one on this object
    Subscriptions subscriptions;
};

/// Shows a bubble over a map object while an achievement's reward is waiting, with a picture for the reward's level.
class AchievementBubble final : public Component {
public:
    static void Describe(TypeBuilder<AchievementBubble>& type);

    /// Shows the picture for `levelIndex`, or removes the bubble if there is none.
    void Refresh(int levelIndex);

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void StartIfAvailable();
    void ShowHighest();

    Ref<BubbleNode> bubbleNode;  // by default the node of this object
    std::string groupKey = "achievementsBubble";
    std::vector<Ref<Sprite>> levelSprites = std::vector<Ref<Sprite>>(3);

    int currentLevel = -1;
    Ref<BubbleIcon> bubble;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
