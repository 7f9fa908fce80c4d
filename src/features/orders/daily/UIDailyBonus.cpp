/*
 * Draws the window of a daily bonus and leads its ways of collecting to the entity's grant. The
 * take button, closing and the doubling video meet in TryCollectCurrentReward, which acts only
 * while the status is NotCollected and reaches Collect at once or through the reward box. Draw
 * rebuilds the lists from the entity, and each listed day chooses its look by comparing its number
 * with today's. Apart from this, loading the player's entities arms an automatic opening, which
 * waits for a condition and a delay and is undone when the player unloads.
 */
#include "orders/daily/UIDailyBonus.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/chance/Random.h"
#include "entities/registry/PlayerEntities.h"
#include "gui/lists/GUIList.h"
#include "gui/sliders/SliderKinds.h"
#include "gui/videos/UIVideoButton.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/HintData.h"
#include "itemgui/lootboxes/UIBoxReward.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK::DailyBonus {

void UIDailyBonus::Describe(TypeBuilder<UIDailyBonus>& type) {
    type.Base<EntityWindowBase>()
        .Field("oneTimeRewardsList", &UIDailyBonus::oneTimeRewardsList)
        .Field("oneTimeRewardsSlider", &UIDailyBonus::oneTimeRewardsSlider)
        .Field("oneTimeRewardsModeSwitcher", &UIDailyBonus::oneTimeRewardsModeSwitcher)
        .Field("daysList", &UIDailyBonus::daysList)
        .Field("todayRewardsList", &UIDailyBonus::todayRewardsList)
        .Field("takeButton", &UIDailyBonus::takeButton)
        .Field("closeButton", &UIDailyBonus::closeButton)
        .Field("adTag", &UIDailyBonus::adTag)
        .Field("doubleRewardButton", &UIDailyBonus::doubleRewardButton)
        .Field("windowModeSwitcher", &UIDailyBonus::windowModeSwitcher)
        .Field("isUseRewardBox", &UIDailyBonus::isUseRewardBox)
        .Field("uiBoxReward", &UIDailyBonus::uiBoxReward)
        .Field("weeklyRewardsTag", &UIDailyBonus::weeklyRewardsTag)
        .Field("disableDoubleRewardButtonAfterAds", &UIDailyBonus::disableDoubleRewardButtonAfterAds)
        .Field("collectAtClosing", &UIDailyBonus::collectAtClosing)
        .Field("autoCloseOnCollect", &UIDailyBonus::autoCloseOnCollect)
        .Field("autoCloseOnDoubleCollect", &UIDailyBonus::autoCloseOnDoubleCollect)
        .Field("autoOpen", &UIDailyBonus::autoOpen)
        .Field("autoOpenPriority", &UIDailyBonus::autoOpenPriority)
        .Field("autoOpenDelay", &UIDailyBonus::autoOpenDelay)
        .Field("autoShowCondition", &UIDailyBonus::autoShowCondition);
}

// Opening and closing -------------------------------------------------------------------------------------------------

void UIDailyBonus::OnCreate() {
    // Added at creation, not on opening, because these handlers have to work while the window is
    // still closed.
    PlayerEntities::OnLoaded.Add<&UIDailyBonus::ArmAutoOpening>(this);
    Player::OnUnload.Add<&UIDailyBonus::OnPlayerUnload>(this);
}

bool UIDailyBonus::Open(const Ref<EntityBase>& entity) {
    auto* const chosen = dynamic_cast<EntityDaily*>(entity.Get());
    if (chosen == nullptr) return false;
    // Stored before the base opens the window, because OnOpen and Draw rely on it.
    daily = chosen;
    return EntityWindowBase::Open(entity);
}

bool UIDailyBonus::TryOpen() {
    // A bonus chosen through Open is kept for as long as it exists; otherwise the player's first
    // one is used.
    if (!daily || daily->IsDestroyed()) daily = EntityDaily::Find();
    return static_cast<bool>(daily);
}

void UIDailyBonus::OnOpen() {
    EntityWindowBase::OnOpen();
    // The window is open now, so an automatic opening still waiting in the queue is dropped.
    Delay::RemoveQueue(this);
    subscriptions.Add<&UIDailyBonus::TryCollectCurrentReward>(takeButton->OnClick, this);
    if (closeButton) subscriptions.Add(closeButton->OnClick, this, [this] { Close(); });
    subscriptions.Add<&UIDailyBonus::Draw>(daily->OnDataUpdate, this);
    // OnDoubled may have hidden the button during an earlier opening.
    if (disableDoubleRewardButtonAfterAds && doubleRewardButton) doubleRewardButton->GetObject().SetActive(true);
    Draw();
}

void UIDailyBonus::OnClose() {
    // While the status is WeeklyReward, the box collects through its own callback, so closing must
    // not collect as well.
    if (collectAtClosing && daily && status == RewardStatus::NotCollected) TryCollectCurrentReward();
}

// Drawing -------------------------------------------------------------------------------------------------------------

void UIDailyBonus::Draw() {
    // During the rebuild the status is Collected, which makes TryCollectCurrentReward do nothing.
    // The last line sets the real one.
    SetStatus(RewardStatus::Collected);
    for (const Ref<GUIList>& list : {oneTimeRewardsList, daysList, todayRewardsList}) {
        if (list) list->Clear();
    }
    if (!daily->WeeklyRewards().empty()) DrawWeeklyRewards();
    if (!daily->DailyRewards().empty()) DrawDays();
    if (doubleRewardButton) {
        // The button gets a list made at this moment. A new day raises OnDataUpdate, which draws
        // again and replaces it.
        doubleRewardButton->Init(std::make_shared<ItemList>(daily->TodayRewards()),
                                 Bind<&UIDailyBonus::OnDoubled>(this), adTag);
    }
    SetStatus(daily->IsCollected ? RewardStatus::Collected : RewardStatus::NotCollected);
}

void UIDailyBonus::DrawWeeklyRewards() {
    // Takes the last entry as the final day, so the table has to be in ascending order of Day.
    // Draw calls this only for a table with entries.
    const int today = daily->CurrentDay(), lastDay = daily->WeeklyRewards().back().Day;
    const bool isOver = lastDay < today;
    if (oneTimeRewardsModeSwitcher) {
        oneTimeRewardsModeSwitcher->SetMode(isOver ? RewardStatus::Collected : RewardStatus::NotCollected);
    }
    if (isOver) return;
    if (oneTimeRewardsSlider) {
        // The casts avoid an integer division, which would give 0 until the final day: day 3 of 7
        // gives about 0.43. The lower limit of 1 prevents a division by zero.
        oneTimeRewardsSlider->SetValue(static_cast<float>(today) / static_cast<float>(std::max(lastDay, 1)));
    }
    if (!oneTimeRewardsList) return;
    for (const DailyReward& day : daily->WeeklyRewards()) {
        oneTimeRewardsList->GetItem<UiDailyRewardPrefab>()->Init(*this, *daily, day, today);
    }
}

void UIDailyBonus::DrawDays() {
    if (todayRewardsList) {
        for (const Shared<Item>& item : daily->TodayRewards()) todayRewardsList->GetItem<ItemPrefab>()->Init(item);
    }
    if (!daysList) return;
    for (const DailyReward& day : daily->DailyRewards()) {
        // These days are compared with the wrapped counter, unlike the weekly ones. With 7 days
        // and counter 9, today is 8 % 7 + 1 = 2, so day 1 shows as collected and days 3 to 7 as
        // still to come.
        daysList->GetItem<UiDailyRewardPrefab>()->Init(*this, *daily, day, daily->CurrentDayClamped());
    }
}

void UIDailyBonus::SetStatus(RewardStatus newStatus) {
    status = newStatus;
    if (windowModeSwitcher) windowModeSwitcher->SetMode(status);
}

// Collecting ----------------------------------------------------------------------------------------------------------

void UIDailyBonus::TryCollectCurrentReward() {
    if (!daily || status != RewardStatus::NotCollected) return;
    const std::vector<DailyReward>& table = daily->WeeklyRewards();
    const auto weekly = std::ranges::find(table, daily->CurrentDay(), &DailyReward::Day);
    // An empty optional grants the rewards without asking for a reward window.
    if (weekly == table.end()) return Collect({});
    // The box needs an open window, so a collection made without one goes straight to the grant.
    if (!isUseRewardBox || !uiBoxReward || !IsOpened()) return Collect(weeklyRewardsTag);
    // Leaving NotCollected before the box starts stops a second click, or closing the window, from
    // collecting during the presentation.
    SetStatus(RewardStatus::WeeklyReward);
    if (oneTimeRewardsList && oneTimeRewardsList->Count() > 0) {
        oneTimeRewardsList->Items<UiDailyRewardPrefab>().front()->OnCollect();
    }
    // The box presents only the weekly entry's rewards, but the grant in its callback covers
    // everything for today. No flags are passed, so no reward window follows the box.
    uiBoxReward->Init(weekly->Rewards(), Action<>(this, [this] { Collect({}); }));
}

void UIDailyBonus::Collect(const std::optional<std::vector<std::string>>& flags) {
    // Set before the grant and before Close, so that OnClose with `collectAtClosing` doesn't try
    // to collect again.
    status = RewardStatus::Collected;
    if (daily) daily->CollectReward(flags);
    // The rewards are granted even if the window has closed by now; only closing and drawing are
    // left out.
    if (!IsOpened()) return;
    if (autoCloseOnCollect) return Close();
    Draw();
}

// The video button has already granted its own copy of today's rewards.
void UIDailyBonus::OnDoubled() {
    if (autoCloseOnDoubleCollect) TryCollectCurrentReward();
    if (disableDoubleRewardButtonAfterAds) doubleRewardButton->GetObject().SetActive(false);
    // Raised last because collecting can redraw the lists, and the new items show single counts
    // until they receive this event.
    OnDoubleDayReward.Raise();
}

// Opening by itself ---------------------------------------------------------------------------------------------------

void UIDailyBonus::ArmAutoOpening() {
    // Clears what an earlier load has left, so handlers don't pile up and an observed condition is
    // released before it is observed again.
    OnPlayerUnload();
    const Ref<EntityDaily> entity = EntityDaily::Find();
    if (!autoOpen || !Player::IsAtHome() || !entity || entity->IsCollected || entity->IsBroken()) return;
    if (!autoShowCondition) return OnAutoShowConditionValueChanged();
    isObserving = true;
    // The handler is added before Init, so a change raised during Init is not missed.
    autoOpening.Add<&UIDailyBonus::OnAutoShowConditionValueChanged>(autoShowCondition->OnChanged(), this);
    autoShowCondition->Init();
}

void UIDailyBonus::OnAutoShowConditionValueChanged() {
    // Time may have passed since arming, so the entity is looked up again and may be gone or
    // already collected.
    const Ref<EntityDaily> entity = EntityDaily::Find();
    if ((autoShowCondition && !autoShowCondition->IsTrue()) || !entity || entity->IsCollected) return;
    if (autoOpenDelay < 1) return OpenWindowQueued(autoOpenPriority);
    // `this` is the key under which OnOpen and OnPlayerUnload remove the waiting call.
    Delay::CallInQueueLate(Action<>(this, [this] { OpenWindowQueued(autoOpenPriority); }), this, autoOpenDelay);
}

void UIDailyBonus::OnPlayerUnload() {
    Delay::RemoveQueue(this);
    autoOpening.Clear();
    // The flag pairs each DeInit with one Init, so calling this repeatedly is harmless. It is set
    // only when a condition exists.
    if (std::exchange(isObserving, false)) autoShowCondition->DeInit();
}

// One day -------------------------------------------------------------------------------------------------------------

void UiDailyRewardPrefab::Describe(TypeBuilder<UiDailyRewardPrefab>& type) {
    type.Base<GUIItem>()
        .Field("rewardsList", &UiDailyRewardPrefab::rewardsList)
        .Field("dayText", &UiDailyRewardPrefab::dayText)
        .Field("viewModeSwitcher", &UiDailyRewardPrefab::viewModeSwitcher)
        .Field("dayLocaleTag", &UiDailyRewardPrefab::dayLocaleTag)
        .Field("drawRewards", &UiDailyRewardPrefab::drawRewards)
        .Field("drawAllRewards", &UiDailyRewardPrefab::drawAllRewards)
        .Field("rewardIconSelector", &UiDailyRewardPrefab::rewardIconSelector)
        .Field("isUseRewardHint", &UiDailyRewardPrefab::isUseRewardHint)
        .Field("infoButton", &UiDailyRewardPrefab::infoButton)
        .Operation("Close", &UiDailyRewardPrefab::Close);
}

void UiDailyRewardPrefab::Init(UIDailyBonus& window, const EntityDaily& daily, const DailyReward& shown, int today) {
    using enum RewardPanelViewModes;
    Init();
    // A copy, which also keeps the choice between normal and alternative rewards as it was at this
    // draw.
    record = shown;
    // Without this, a second Init of the same item would add its handlers to those of the first.
    subscriptions.Clear();
    if (dayText) dayText->SetText(Language::Get(dayLocaleTag, {std::to_string(record.Day)}));
    if (today == record.Day) {
        SetViewMode(daily.IsCollected ? CurrentCollected : Current);
        // Only today's item reacts to the video, since the other days are not doubled.
        subscriptions.Add(window.OnDoubleDayReward, this, [this] { DrawRewards(true); });
    } else {
        SetViewMode(today < record.Day ? Default : Collected);
    }
    DrawRewards(false);
    if (!isUseRewardHint || !infoButton) return;
    subscriptions.Add(infoButton->OnClick, this, [this] {
        GUIController::ShowHint(
            &GetObject(), {.items = record.Rewards(), .flags = {HintFlags::CleanDescription, HintFlags::Alternate}});
    });
}

void UiDailyRewardPrefab::SetViewMode(RewardPanelViewModes mode) const {
    if (viewModeSwitcher) viewModeSwitcher->SetMode(mode);
}

void UiDailyRewardPrefab::DrawRewards(bool isDoubled) {
    // `rewardsList` is needed only when `drawRewards` is set.
    if (!drawRewards) return;
    ItemList items = record.Rewards();
    // The chosen item is copied to the front before the list is cut to one. With items A, B, C and
    // Last, C replaces A and alone remains. First needs no copy. The list is local, so the hint
    // still shows all rewards.
    if (!drawAllRewards && items.size() > 1) {
        if (rewardIconSelector == RewardIconSelector::Last) items.front() = items.back();
        if (rewardIconSelector == RewardIconSelector::Random) items.front() = Random::Shared().Pick(items);
        items.resize(1);
    }
    rewardsList->Clear();
    for (const Shared<Item>& item : items) {
        // Doubling changes only the displayed count, for example 5 to 10, and grants nothing.
        rewardsList->GetItem<ItemPrefab>()->Init(item->Data(), item->Count() * (isDoubled ? 2 : 1));
    }
}

}  // namespace Tolvar::SDK::DailyBonus
