/*
 * Leads the reward window through the modes AwaitOpen, Opening, RewardAnimations and Complete. Two
 * callback properties let bound animations decide when a step ends: if one is bound, the window
 * stores the next step in it and waits; otherwise it goes on by itself. The steps stop pending
 * routines, so a delayed one can't fire after the show has moved on. Announced boxes wait in a
 * queue whose newest element is shown first, and closing with boxes still waiting leads to the
 * next one.
 */
#include "itemgui/lootboxes/UILootboxReward.h"

#include <algorithm>

#include "gui/lists/GUIList.h"
#include "gui/videos/WatchVideo.h"
#include "itemgui/lootboxes/LootboxWidgets.h"
#include "itemgui/lootboxes/RewardFlights.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void UILootboxReward::Describe(TypeBuilder<UILootboxReward>& type) {
    type.Name("Tolvar.SDK.Collections.Lootbox.UILootboxReward")
        .Base<WindowBase>()
        .Field("itemList", &UILootboxReward::itemList)
        .Field("showDropAnimation", &UILootboxReward::showDropAnimation)
        .Field("openingDelay", &UILootboxReward::openingDelay)
        .Property("WindowMode", &UILootboxReward::WindowMode)
        .Property("Lootbox", &UILootboxReward::Lootbox)
        .Property("ReRollAvailable", &UILootboxReward::ReRollAvailable)
        .Property("Callback_AwaitOpen2Opening", &UILootboxReward::Callback_AwaitOpen2Opening)
        .Property("Callback_RewardAnimations2Complete", &UILootboxReward::Callback_RewardAnimations2Complete)
        .Operation("OpenLootbox", &UILootboxReward::OpenLootbox)
        .Operation("CollectAndClose", &UILootboxReward::CollectAndClose)
        .Operation("ReRoll", &UILootboxReward::ReRoll);
}

void UILootboxReward::OnCreate() {
    announcements.Add<&UILootboxReward::Announce>(LootboxController::OnOpen, this);
    announcements.Add<&UILootboxReward::ForgetWaiting>(Player::OnUnload, this);
}

void UILootboxReward::OnDestroy() {
    announcements.Clear();
    showQueue.clear();
    activeElement.reset();
}

// The waiting boxes ---------------------------------------------------------------------------------------------------

void UILootboxReward::Announce(const LootboxOpening& opening) {
    const ICollectionLootbox::List offers = ICollectionLootbox::All();
    // Matches the opened box to a known offer by ParentId. Without a match the element holds null
    // and no reroll is offered.
    const auto offer =
        std::ranges::find(offers, opening.lootbox->ParentId, [](const auto& box) { return box->LootboxId(); });
    showQueue.push_back({opening, offer != offers.end() ? *offer : nullptr});
    if (IsOpened()) {
        // Only a finished show needs the switch here; in earlier modes PlayComplete looks at the
        // queue itself.
        if (WindowMode.Value() == Mode::Complete) WindowMode.SetValue(Mode::CompleteAndGotMore);
    } else if (opening.inQueue || !Open()) {  // Another window, such as the road editor, may refuse it for now.
        OpenWindowQueued();
    }
}

void UILootboxReward::ForgetWaiting() {
    showQueue.clear();
    Delay::RemoveQueue(this);
}

void UILootboxReward::ActivateNewest() {
    // Takes the back, not the front: ReplaceActive relies on getting the box that was just opened,
    // even if older ones wait. The queue must not be empty.
    activeElement = std::move(showQueue.back());
    showQueue.pop_back();
}

// The show ------------------------------------------------------------------------------------------------------------

void UILootboxReward::ShowNextLootbox() {
    if (showQueue.empty()) return Close();
    StopAll();
    ActivateNewest();
    itemList->Clear();
    Callback_AwaitOpen2Opening.SetValue({});
    Callback_RewardAnimations2Complete.SetValue({});
    WindowMode.SetValue(Mode::AwaitOpen);
    ReRollAvailable.SetValue(false);
    Lootbox.SetValue(activeElement->cLootbox);
    if (!Callback_AwaitOpen2Opening.IsBound()) return PlayOpening();
    Callback_AwaitOpen2Opening.SetValue(Bind<&UILootboxReward::PlayOpening>(this));
}

void UILootboxReward::PlayOpening() { OpenFor(openingDelay); }

void UILootboxReward::OpenFor(double seconds) {
    StopAll();
    // Cleared so that the bound animation can't open the same box twice.
    Callback_AwaitOpen2Opening.SetValue({});
    WindowMode.SetValue(Mode::Opening);
    if (seconds <= 0) return PlayRewards();
    Start(PlayRewardsAfter(seconds));
}

Routine<> UILootboxReward::PlayRewardsAfter(double seconds) {
    co_await Seconds(seconds);
    PlayRewards();
}

void UILootboxReward::PlayRewards() {
    StopAll();
    WindowMode.SetValue(Mode::RewardAnimations);
    itemList->Clear();
    int index = 0;
    for (const Shared<Item>& item : activeElement ? activeElement->lootbox->Reward : ItemList()) {
        const Ref<UILootboxRewardItem> widget = itemList->GetItem<UILootboxRewardItem>(index++);
        // A null item still takes up a widget, which keeps widget and reward indices equal for
        // Drop.
        if (item) widget->Init(item);
    }
    // With no widgets or no bound callback, nothing would report the end, so the show completes at
    // once.
    if (index == 0 || !Callback_RewardAnimations2Complete.IsBound()) return PlayComplete();
    Callback_RewardAnimations2Complete.SetValue(Bind<&UILootboxReward::PlayComplete>(this));
}

void UILootboxReward::PlayComplete() {
    StopAll();
    Callback_RewardAnimations2Complete.SetValue({});
    if (activeElement && activeElement->cLootbox && activeElement->cLootbox->IsAdsReRoll()) {
        ReRollAvailable.SetValue(true);
    }
    WindowMode.SetValue(showQueue.empty() ? Mode::Complete : Mode::CompleteAndGotMore);
}

// Collecting ----------------------------------------------------------------------------------------------------------

void UILootboxReward::CollectActive() {
    // A second call finds the slot empty, so a box that CollectAndClose has collected isn't
    // collected again when TryClose runs.
    const std::optional<QueueElement> element = std::exchange(activeElement, {});
    if (!element) return;
    if (element->playDropEffect && showDropAnimation) RewardFlights::Drop(element->lootbox->Reward, *itemList);
    if (element->onCollected.IsLiving()) element->onCollected();
}

void UILootboxReward::CollectAndClose() {
    CollectActive();
    Close();
}

// Refuses until the rewards are revealed. With boxes waiting it also returns false, but settles
// the current one first, so an ordinary close succeeds only with an empty queue.
bool UILootboxReward::TryClose() {
    if (!IsRevealed()) return false;
    if (showQueue.empty()) return true;
    CollectActive();
    if (IsOpened()) ShowNextLootbox();  // The callback may have closed the window by force.
    return false;
}

// Boxes are left over if the window was closed by force, and their callers still wait for them.
void UILootboxReward::OnAfterClose() {
    if (!IsOpened() && !showQueue.empty()) OpenWindowQueued();
}

void UILootboxReward::ReRoll() {
    if (!activeElement || !activeElement->cLootbox) return;
    WatchVideo(activeElement->cLootbox->AdsReRollTag(),
               Action<>(this, [this, replaced = activeElement->lootbox] { ReplaceActive(replaced); }));
}

void UILootboxReward::ReplaceActive(const Shared<SDK::Lootbox>& replaced) {
    if (!activeElement || activeElement->lootbox != replaced) return;  // It was collected during the video.
    // Opening comes first: if it fails, the player keeps the old reward. On success the new box
    // has been announced and is at the back of the queue.
    if (!LootboxBuilder(replaced->ParentId).SetOwnerId(replaced->ParentId).TryOpen()) return;
    PlayerItems::Current()->RemoveItems(replaced->Reward, nullptr, DisplayType::DoNotShow);
    ActivateNewest();
    // Skips AwaitOpen and Opening, so the new rewards appear directly.
    PlayRewards();
}

}  // namespace Tolvar::SDK
