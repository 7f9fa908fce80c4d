#pragma once

// The windows for a pet's timed present and for its daily reward.

#include "characters/pets/ICompanionWindow.h"
#include "characters/pets/RewardStates.h"
#include "itemgui/widgets/ItemPrefab.h"

namespace Tolvar::SDK {

class GUIList;
class MobPrefabPool;
class ModeSwitcher;
class Tweener;
class UIVideoButton;

/// Gives a pet's present if it is ready, and otherwise shows the shared progress window. It is never shown itself.
class UICompanionRewards final : public CompanionWindowBase<RewardState> {
public:
    static void Describe(TypeBuilder<UICompanionRewards>& type);

    using CompanionWindowBase::Open;
    /// Always returns false.
    bool Open(EntityCompanion& pet) override;

private:
    bool MustOpen() const override { return false; }

    bool useCustomProgressTag = false;
    std::string customProgressTag = "present_gen";
};

/// An item card that can be picked from a list.
class SelectableItemPrefab final : public ItemPrefab {
public:
    static void Describe(TypeBuilder<SelectableItemPrefab>& type);

    /// Raised on a tap. The listener decides whether the card becomes selected.
    static StaticEvent<SelectableItemPrefab&> OnSelected;

    bool IsSelected() const { return isSelected; }
    void SetSelected(bool value);

    void OnPointerClick(PointerEvent& event) override;

private:
    void Tween(bool forward) const;

    std::vector<Ref<Tweener>> tweeners;
    Ref<ModeSwitcher> switcher;  // optional; mode 1 is the selected look
    bool isSelected = false;
};

/// Lets the player pick a pet's daily reward, shows the time until it is ready, and hands it over.
class UICompanionDailyRewards final : public CompanionWindowBase<DailyRewardState> {
public:
    static void Describe(TypeBuilder<UICompanionDailyRewards>& type);

    enum class RewardMode : uint8_t { Default, Selected, Ready };
    RewardMode GetRewardMode() const;

    void TakeReward() { Take(1); }
    void TakeDoubledReward() { Take(2); }

private:
    void OnOpen() override;
    void SetMob() const;
    /// Shows the state's pick and the look that belongs to it.
    void ShowPick();
    void OnClockTick();
    void OnItemSelected(SelectableItemPrefab& card);
    void Take(int multiplier);
    void OnRewardTaken(const DailyRewardState& taken);

    Ref<GUIList> rewardList;  // A list of `SelectableItemPrefab`.
    Ref<ItemPrefab> selectedReward;
    Ref<ModeSwitcher> switcher;  // One mode for each RewardMode.
    Ref<Label> timerText;
    Ref<Button> takeButton;
    // These are optional.
    Ref<UIVideoButton> doubleButton;
    Ref<Image> mobIcon;
    Ref<MobPrefabPool> mobPool;

    Ref<DailyRewardState> lastShown;
};

}  // namespace Tolvar::SDK
