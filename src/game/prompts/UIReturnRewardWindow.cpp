/*
 * A player who returns after enough days gets a reward window, with an optional video that doubles
 * the reward. PlayerOnLoadFinished marks the reward as due in the profile, and TryShowUI waits for
 * a video or a deadline before ShowUI queues the window. Both buttons and the closing pay through
 * Collect, which remembers what has been paid since opening.
 */
#include "game/prompts/UIReturnRewardWindow.h"

#include "core/facades/AdsTolvar.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

namespace {

/// Set in the profile from the player's return until the reward is taken.
constexpr const char* DueKey = "return_reward";

}  // namespace

void UIReturnRewardWindow::Describe(TypeBuilder<UIReturnRewardWindow>& type) {
    type.Base<WindowBase>()
        .Field("takeReward", &UIReturnRewardWindow::takeReward)
        .Field("doubleReward", &UIReturnRewardWindow::doubleReward)
        .Field("collectAtClosing", &UIReturnRewardWindow::collectAtClosing)
        .Field("rewardItems", &UIReturnRewardWindow::rewardItems)
        .Field("adTag", &UIReturnRewardWindow::adTag)
        .Field("daysCount", &UIReturnRewardWindow::daysCount)
        .Field("cooldown", &UIReturnRewardWindow::cooldown)
        .Property("Rewards", &UIReturnRewardWindow::Rewards);
}

void UIReturnRewardWindow::OnCreate() {
    Player::OnLoadFinished.Add<&UIReturnRewardWindow::PlayerOnLoadFinished>(this);
    if (rewardItems.empty()) Log::Error("[UIReturnRewardWindow]: Не указаны награды для окна возвращения в игру");
}

void UIReturnRewardWindow::PlayerOnLoadFinished(Player& player) {
    constexpr int64_t SecondsPerDay = 86'400;
    if (!player.IsCurrent()) return;
    // Whole days count, as the division drops the rest. With a daysCount of 2, an absence of 47
    // hours gives 1 and isn't enough.
    const int64_t days = (Clocks::DateTimeNow().Seconds() - player.LastSave().Seconds()) / SecondsPerDay;
    // The mark is only set here, never removed, so a reward left untaken is offered again after a
    // shorter absence.
    if (days >= daysCount) PlayerData::Set(DueKey, true);
    waiting.Clear();  // It may have been for another town.
    if (PlayerData::Get<bool>(DueKey)) TryShowUI();
}

void UIReturnRewardWindow::TryShowUI() {
    if (!doubleReward || AdsTolvar::RewardVideoReady(adTag)) return ShowUI();
    // A running deadline is kept. Otherwise each OnVideoReady that still brings no video for this
    // tag would postpone the window.
    if (videoDeadline.IsOver()) videoDeadline = Deadline::In(cooldown + 1);
    waiting.Clear();
    waiting.Add<&UIReturnRewardWindow::TryShowUI>(AdsTolvar::OnVideoReady, this);
    waiting.Add(Clocks::OnTick, this, [this] {
        // After the deadline the window opens even without a video, and OnOpen then hides the
        // button for doubling.
        if (videoDeadline.IsOver()) ShowUI();
    });
}

void UIReturnRewardWindow::ShowUI() {
    waiting.Clear();
    OpenWindowQueued(ExQueueConditions::GetElements(QueueConditions::UIClickable | QueueConditions::Windows));
}

void UIReturnRewardWindow::OnOpen() {
    paid = 0;
    Rewards.Clear();
    for (const ItemLight& item : rewardItems) Rewards.Add(item.AsItem());
    subscriptions.Add<&UIReturnRewardWindow::TakeReward>(takeReward->OnClick, this);
    if (!doubleReward) return;
    doubleReward->GetObject().SetActive(AdsTolvar::RewardVideoReady(adTag));
    subscriptions.Add<&UIReturnRewardWindow::DoubleReward>(doubleReward->OnClick, this);
}

void UIReturnRewardWindow::OnClose() {
    // After a button has paid, this adds nothing: 1 - 1 is 0, and 1 - 2 is negative. The mark is
    // cleared even when closing collects nothing.
    if (collectAtClosing) Collect(1);
    PlayerData::ClearData(DueKey);
}

void UIReturnRewardWindow::TakeReward() {
    Collect(1);
    Close();
}

void UIReturnRewardWindow::DoubleReward() {
    const auto finish = [this](bool isWatched) {
        // A video that wasn't watched leaves the window open, so the plain reward can still be
        // taken.
        if (!isWatched) return;
        Collect(2);
        Close();
    };
    AdsTolvar::ShowRewardVideo(Action<bool>(this, finish), adTag);
}

void UIReturnRewardWindow::Collect(int factor) {
    // The factor is the total to be reached, not an amount to add. If 1 has been paid, a factor of
    // 2 pays one more share, so the sum stays at double.
    const int due = factor - paid;
    if (due <= 0) return;
    paid = factor;
    PlayerData::ClearData(DueKey);  // first, because a listener to the items may save the game
    for (const ItemLight& item : rewardItems)
        PlayerItems::Current()->AddItem(item.ID(), item.count * due, &GetObject(), ProcessMethod::NoCheck);
}

}  // namespace Tolvar::SDK
