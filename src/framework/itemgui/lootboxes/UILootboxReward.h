#pragma once

#include "gui/binding/BDValues.h"
#include "gui/windows/WindowBase.h"
#include "itemgui/lootboxes/ICollectionLootbox.h"
#include "itemgui/lootboxes/LootboxController.h"

namespace Tolvar::SDK {

class GUIList;

/// Presents opened lootboxes one at a time, the newest first. Its layout follows `WindowMode` and advances the show
/// through the two callbacks; a step whose callback no view is bound to doesn't wait.
class UILootboxReward : public WindowBase {
public:
    static void Describe(TypeBuilder<UILootboxReward>& type);

    enum class Mode { AwaitOpen, Opening, RewardAnimations, CompleteAndGotMore, Complete };
    /// The kind of price on a button that offers another box.
    enum class OnOff { Off, On, Ads, NewPrice };
    enum class LootboxRewardViewType { FirstShow, Opened };

    BDEnum<Mode> WindowMode{Mode::Complete};
    /// Null unless the box on show is a collection lootbox.
    BDObject<Shared<ICollectionLootbox>> Lootbox;
    BDBool ReRollAvailable;
    BDAction Callback_AwaitOpen2Opening, Callback_RewardAnimations2Complete;

    /// Lets the shown items fly to their counters and runs the box's callback.
    virtual void CollectActive();
    virtual void ShowNextLootbox();
    virtual void PlayOpening();
    virtual void PlayRewards();
    virtual void PlayComplete();
    void CollectAndClose();
    /// Shows a video and then replaces the shown items with those of a new box of the same kind.
    void ReRoll();

    void OnCreate() override;
    void OnDestroy() override;

protected:
    struct QueueElement : LootboxOpening {
        Shared<ICollectionLootbox> cLootbox;
    };

    bool TryOpen() override { return !showQueue.empty(); }
    bool TryClose() override;
    void OnOpen() override { ShowNextLootbox(); }
    void OnClose() override { CollectActive(); }
    void OnAfterClose() override;

    /// Returns whether all rewards of the active box have been revealed.
    bool IsRevealed() const { return WindowMode.Value() >= Mode::CompleteAndGotMore; }
    /// Starts the opening phase, which lasts for `seconds`.
    void OpenFor(double seconds);

    bool showDropAnimation = false;
    std::optional<QueueElement> activeElement;

private:
    void OpenLootbox(int lootboxId) { LootboxBuilder(lootboxId).TryOpen(); }
    void Announce(const LootboxOpening& opening);
    void ActivateNewest();
    void ReplaceActive(const Shared<SDK::Lootbox>& replaced);
    void ForgetWaiting();
    Routine<> PlayRewardsAfter(double seconds);

    Ref<GUIList> itemList;
    float openingDelay = 1;

    std::vector<QueueElement> showQueue;  // the newest last
    Subscriptions announcements;
};

}  // namespace Tolvar::SDK
