/*
 * Turns the events of the two reward states into bubbles, a countdown and animations. Each
 * controller first subscribes to its state and then shows the current status, because the wait may
 * have begun or ended before it was activated. The countdown has a life of its own: it follows the
 * clock's ticks from ShowTimeBubble until HideTimeBubble, while the icon for a finished present
 * waits for OnReady.
 */
#include "characters/pets/RewardViewControllers.h"

#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/WorldLabel.h"
#include "engine/drawing/Sprite.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

// RewardViewController ------------------------------------------------------------------------------------------------

void RewardViewController::Describe(TypeBuilder<RewardViewController>& type) {
    type.Name("Tolvar.SDK.Entities.Companion.RewardViewController")
        .Base<CompanionViewController<RewardState>>()
        .Field("rewardAnimation", &RewardViewController::rewardAnimation)
        .Field("timeBubble", &RewardViewController::timeBubble)
        .Field("timeBubbleText", &RewardViewController::timeBubbleText)
        .Field("rewardIcon", &RewardViewController::rewardIcon)
        .Field("rewardEffect", &RewardViewController::rewardEffect);
}

void RewardViewController::Activate() {
    CompanionViewController::Activate();
    ListenToState(RewardState::OnGenerationStart, [this] { ShowTimeBubble(); });
    ListenToState(RewardState::OnReady, [this] { OnRewardReady(); });
    ListenToState(RewardState::OnTaken, [this](const ItemList& items) { OnRewardTaken(items); });
    // A ready present still counts as generating, so this test has to come first.
    if (State()->IsReady()) {
        OnRewardReady();
    } else if (State()->IsGenerating()) {
        ShowTimeBubble();
    }
}

void RewardViewController::Deactivate() {
    CompanionViewController::Deactivate();
    // This also ends the tick subscription, so the countdown doesn't go on reading a state that
    // has ended.
    HideTimeBubble();
}

void RewardViewController::OnWindowOpened() {
    CompanionViewController::OnWindowOpened();
    HideTimeBubble();
}

void RewardViewController::OnWindowClosed() {
    CompanionViewController::OnWindowClosed();
    // A present that became ready behind the window has its icon from OnRewardReady, which a
    // countdown would remove.
    if (State()->IsGenerating() && !State()->IsReady()) ShowTimeBubble();
}

void RewardViewController::ShowTimeBubble() {
    HideBubble();
    if (!HasTimeBubble()) return;
    timeBubble->SetActive(true);
    subscriptions.Add<&RewardViewController::TimeRemaining>(Clocks::OnTick, this);
    // Fills the label at once instead of leaving its old text until the next tick. With less than
    // a second left, it hides the countdown again.
    TimeRemaining();
}

void RewardViewController::HideTimeBubble() {
    subscriptions.Remove<&RewardViewController::TimeRemaining>(Clocks::OnTick, this);
    // Callers needn't know whether the countdown is showing or exists at all.
    if (HasTimeBubble()) timeBubble->SetActive(false);
}

void RewardViewController::TimeRemaining() {
    const int seconds = State()->ReadyTime().SecondsLeft();
    // The countdown removes itself at zero, whether or not OnReady has been raised yet.
    if (seconds < 1) return HideTimeBubble();
    timeBubbleText->SetText(Language::SecToTime(seconds));
}

void RewardViewController::OnRewardReady() {
    HideTimeBubble();
    InitBubble("reward", BubbleType::Icon, rewardIcon);
}

void RewardViewController::OnRewardTaken(const ItemList& items) {
    PlayAnimation(rewardAnimation);
    HideBubble();
    // The state added the items with a hidden display, so the player sees them arrive through this
    // effect.
    PlayerItems::EffectDelayExecute(items, owner->ViewGameObject().Get(), rewardEffect, -1);
}

// DailyRewardViewController -------------------------------------------------------------------------------------------

void DailyRewardViewController::Describe(TypeBuilder<DailyRewardViewController>& type) {
    type.Name("Tolvar.SDK.Entities.Companion.DailyRewardViewController")
        .Base<CompanionViewController<DailyRewardState>>()
        .Field("rewardAnimation", &DailyRewardViewController::rewardAnimation)
        .Field("selectIcon", &DailyRewardViewController::selectIcon)
        .Field("rewardIcon", &DailyRewardViewController::rewardIcon)
        .Field("rewardEffect", &DailyRewardViewController::rewardEffect);
}

void DailyRewardViewController::Activate() {
    CompanionViewController::Activate();
    ListenToState(DailyRewardState::OnSelected, [this] { ShowStatus(); });
    ListenToState(DailyRewardState::OnReady, [this] { ShowStatus(); });
    ListenToState(DailyRewardState::OnTaken, [this](const Item& item) { OnRewardTaken(item); });
    ShowStatus();
}

// Without a pick the bubble invites the player to choose, during the wait there is none, and a
// ready pick shows the reward icon. A list that isn't generated yet looks like one without a pick,
// so OnGenerated needs no listener.
void DailyRewardViewController::ShowStatus() {
    if (State()->IsSelected() && !State()->IsReady()) return HideBubble();
    InitBubble("dailyReward", BubbleType::Icon, State()->IsReady() ? rewardIcon : selectIcon);
}

void DailyRewardViewController::OnRewardTaken(const Item& item) {
    PlayAnimation(rewardAnimation);
    HideBubble();
    // The count already includes the multiplier: a doubled reward of 5 arrives here as 10.
    PlayerItems::Current()->EffectPlay(item.ID(), item.Count(), owner->ViewGameObject().Get(), rewardEffect, false);
}

}  // namespace Tolvar::SDK
