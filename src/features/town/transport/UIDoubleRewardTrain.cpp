/*
 * Gathers the rewards of trains collected in quick succession into one video offer. Each
 * collection restarts a short delay. If a window is open when the delay ends, the offer waits for
 * OnClosed and then starts the delay again.
 */
#include "town/transport/UIDoubleRewardTrain.h"

#include "core/facades/AdsTolvar.h"
#include "core/runtime/Delay.h"
#include "gui/windows/GUIManager.h"
#include "town/transport/EntityTrain.h"

namespace Tolvar::SDK {

void UIDoubleRewardTrain::Describe(TypeBuilder<UIDoubleRewardTrain>& type) {
    type.Name("UIDoubleRewardTrain").Base<UIDoubleRewardPresent>();
}

void UIDoubleRewardTrain::OnCreate() {
    EntityTrain::OnGlobalCollectReward.Add<&UIDoubleRewardTrain::OnCollectReward>(this);
}

void UIDoubleRewardTrain::OnDestroy() {
    showCorutine.Stop();
    UIDoubleRewardPresent::OnDestroy();
}

void UIDoubleRewardTrain::OnCollectReward(EntityTrain& train) {
    AddItemsToListWithoutDuplicates(train.RewardItems(), collectedItems);
    ScheduleOffer();
}

// The routine runs on the scheduler, because the closed window is inactive.
void UIDoubleRewardTrain::ScheduleOffer() {
    waiting.Clear();
    showCorutine.Stop();
    showCorutine = Delay::Coroutine(ShowUI());
}

Routine<> UIDoubleRewardTrain::ShowUI() {
    // Collections at 0 and 0.2 seconds lead to a single offer at 0.5 seconds, because the second
    // one restarts the wait.
    co_await Seconds(0.3);
    if (GUIManager::AnyWindowsOpened()) {
        waiting.Add(OnClosed, this, [this] { ScheduleOffer(); });
        co_return;
    }
    // The list is emptied before the checks, so without a ready video these rewards don't turn up
    // in a later train's offer.
    const ItemList items = std::exchange(collectedItems, {});
    if (!items.empty() && AdsTolvar::RewardVideoReady(adTag)) Show(items, adTag, "Default");
}

}  // namespace Tolvar::SDK
