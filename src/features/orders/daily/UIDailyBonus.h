#pragma once

#include "core/runtime/Condition.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/lists/GUIItem.h"
#include "orders/daily/EntityDaily.h"

namespace Engine {
class Button;
}

namespace Tolvar::SDK {
class GUIList;
class ModeSwitcher;
class SizeSlider;
class UIBoxReward;
class UIVideoButton;
}  // namespace Tolvar::SDK

namespace Tolvar::SDK::DailyBonus {

/// Shows the tables of the daily bonus and collects today's rewards, once or, after a video, twice.
class UIDailyBonus final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIDailyBonus>& type);
    static void OpenWindow() { GUIManager::OpenWindow<UIDailyBonus>(); }

    /// Raised when the doubling video has been watched.
    Event<> OnDoubleDayReward;

    using EntityWindowBase::Open;
    bool Open(const Ref<EntityBase>& entity) override;

    void OnCreate() override;

private:
    using EntityWindowBase::TryOpen;
    bool TryOpen() override;
    void OnOpen() override;
    void OnClose() override;

    void Draw();
    void DrawWeeklyRewards();
    void DrawDays();
    void SetStatus(RewardStatus newStatus);
    void TryCollectCurrentReward();
    void Collect(const std::optional<std::vector<std::string>>& flags);
    void OnDoubled();

    void ArmAutoOpening();
    void OnAutoShowConditionValueChanged();
    void OnPlayerUnload();

    // The parts of the layout. All but the take button are optional.
    Ref<GUIList> oneTimeRewardsList, daysList, todayRewardsList;
    Ref<SizeSlider> oneTimeRewardsSlider;
    Ref<ModeSwitcher> oneTimeRewardsModeSwitcher, windowModeSwitcher;  // Their modes are RewardStatus values.
    Ref<Button> takeButton, closeButton;
    Ref<UIVideoButton> doubleRewardButton;
    Ref<UIBoxReward> uiBoxReward;

    std::string adTag = "daily_bonus";
    bool isUseRewardBox = false;                // A weekly reward is presented in the box.
    std::vector<std::string> weeklyRewardsTag;  // Otherwise these flags choose its reward window.
    bool disableDoubleRewardButtonAfterAds = false;
    bool collectAtClosing = false, autoCloseOnCollect = true;
    bool autoCloseOnDoubleCollect = true;  // The video also collects the normal rewards.
    bool autoOpen = false;
    Delay::Priority autoOpenPriority = Delay::Priority::Low;
    int autoOpenDelay = 3;                 // in seconds
    Shared<ICondition> autoShowCondition;  // Optional.

    Ref<EntityDaily> daily;
    RewardStatus status = RewardStatus::NotCollected;
    Subscriptions autoOpening;
    bool isObserving = false;
};

/// One day in the lists of UIDailyBonus.
class UiDailyRewardPrefab final : public GUIItem {
public:
    static void Describe(TypeBuilder<UiDailyRewardPrefab>& type);

    enum class RewardPanelViewModes { Default, Collected, Current, CurrentCollected };
    enum class RewardIconSelector { First, Last, Random };

    using GUIItem::Init;
    /// `today` is the day that the record's own is compared with.
    void Init(UIDailyBonus& window, const EntityDaily& daily, const DailyReward& shown, int today);
    void DrawRewards(bool isDoubled);
    void OnCollect() const { SetViewMode(RewardPanelViewModes::Collected); }
    void Close() { GUIManager::CloseWindow<UIDailyBonus>(); }

    void OnDisable() override { subscriptions.Clear(); }

private:
    void SetViewMode(RewardPanelViewModes mode) const;

    Ref<GUIList> rewardsList;
    Ref<Label> dayText;
    Ref<ModeSwitcher> viewModeSwitcher;
    std::string dayLocaleTag;
    bool drawRewards = false;
    bool drawAllRewards = false;  // If not set, `rewardIconSelector` chooses one.
    RewardIconSelector rewardIconSelector = RewardIconSelector::First;
    bool isUseRewardHint = false;
    Ref<Button> infoButton;

    DailyReward record;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK::DailyBonus
