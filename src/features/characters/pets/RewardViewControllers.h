#pragma once

#include "characters/pets/CompanionViewController.h"
#include "characters/pets/RewardStates.h"
#include "items/inventory/DisplayType.h"

namespace Engine {
class WorldLabel;
}

namespace Tolvar::SDK {

/// Shows a countdown while a pet prepares its present, and a bubble once it is ready.
class RewardViewController final : public CompanionViewController<RewardState> {
public:
    static void Describe(TypeBuilder<RewardViewController>& type);

private:
    void Activate() override;
    void Deactivate() override;
    void OnWindowOpened() override;
    void OnWindowClosed() override;

    bool HasTimeBubble() const { return timeBubble && timeBubbleText; }
    void ShowTimeBubble();
    void HideTimeBubble();
    void TimeRemaining();
    void OnRewardReady();
    void OnRewardTaken(const ItemList& items);

    std::string rewardAnimation = "Happy";
    Ref<SceneObject> timeBubble;  // The countdown is optional.
    Ref<WorldLabel> timeBubbleText;
    Ref<Sprite> rewardIcon;
    DisplayType rewardEffect = DisplayType::Drop;
};

/// Shows a bubble while the player can pick a pet's daily reward, and another once the pick is ready.
class DailyRewardViewController final : public CompanionViewController<DailyRewardState> {
public:
    static void Describe(TypeBuilder<DailyRewardViewController>& type);

private:
    void Activate() override;
    void ShowStatus();
    void OnRewardTaken(const Item& item);

    std::string rewardAnimation = "Happy";
    Ref<Sprite> selectIcon, rewardIcon;
    DisplayType rewardEffect = DisplayType::Drop;
};

}  // namespace Tolvar::SDK
