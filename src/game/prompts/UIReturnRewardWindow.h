#pragma once

#include "core/runtime/Deadline.h"
#include "gui/binding/BDList.h"
#include "gui/windows/WindowBase.h"
#include "items/stacks/ItemLight.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {

class Player;

/// Welcomes a player who returns after days with a reward, which a video can double. It is offered at each start until
/// the player has taken it.
class UIReturnRewardWindow final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIReturnRewardWindow>& type);

    BDList<Shared<Item>> Rewards;

    bool RewardTaken() const { return paid > 0; }
    /// Queues the window, after waiting up to `cooldown` seconds for a video if it has a button for one.
    void TryShowUI();
    void ShowUI();
    void TakeReward();
    void DoubleReward();

    void OnCreate() override;

private:
    void OnOpen() override;
    void OnClose() override;
    void PlayerOnLoadFinished(Player& player);
    /// Pays until the player has had the reward `factor` times in this showing.
    void Collect(int factor);

    Ref<Button> takeReward;
    Ref<Button> doubleReward;  // Optional.
    bool collectAtClosing = true;
    std::vector<ItemLight> rewardItems;
    std::string adTag = "welcome_back_x2";
    int daysCount = 10;      // whole days of absence
    int64_t cooldown = 240;  // seconds

    Deadline videoDeadline;  // of the wait for a video
    int paid = 0;
    Subscriptions waiting;
};

}  // namespace Tolvar::SDK
