/*
 * Keeps a chest on the map in step with the state of one request. Init, OnEnable and the
 * state-change event lead to FollowState, which moves the current state into `previousState` and
 * reads the new one; UpdateLook then picks the look from the pair. The pair tells a change that
 * has to be played, such as Active to Pending, from a state that is merely shown again. Steps that
 * follow a clip of the chest run in HandleAnimationEvent, and the delayed close waits in a queue
 * owned by this object.
 */
#include "orders/boards/TaskChest.h"

#include "core/extensions/ExList.h"
#include "core/runtime/Delay.h"
#include "engine/canvas/WorldLabel.h"
#include "engine/drawing/SpriteView.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "presentation/animators/AnimatorEventReciever.h"
#include "world/bubbles/BubbleNode.h"
#include "world/bubbles/Bubbles.h"
#include "world/bubbles/ItemProgressBubble.h"

namespace Tolvar::SDK {

void TaskChestViewController::Describe(TypeBuilder<TaskChestViewController>& type) {
    using Self = TaskChestViewController;
    type.Name("TaskChestViewController")
        .Base<Component>()
        .Field("chest", &Self::chest)
        .Field("_animatorEventReciever", &Self::animatorEventReciever)
        .Field("_showForTake", &Self::showForTake)
        .Field("_openBeforeTake", &Self::openBeforeTake)
        .Field("_closeAfterPut", &Self::closeAfterPut)
        .Field("_hideAfterPut", &Self::hideAfterPut)
        .Field("delayAfterPut", &Self::delayAfterPut)
        .Field("displayTypeReward", &Self::displayTypeReward)
        .Field("displayTypeCargo", &Self::displayTypeCargo)
        .Field("rewardIcon", &Self::rewardIcon)
        .Field("onlyHomeTap", &Self::onlyHomeTap);
}

void TaskChestViewController::OnCreate() {
    if (chest) Hide(ChestChange::Forced);
    const Ref<BubbleNode> node = GetObject().FindBelow<BubbleNode>(Search::All);
    if (node) bubble = node->GroupAdd("taskBubble").AddPrefab<ItemProgressBubble>();
    if (!bubble) return;
    bubble->GetObject().SetActive(false);
    bubble->Hide();
}

void TaskChestViewController::OnEnable() {
    if (animatorEventReciever) {
        subscriptions.Add<&TaskChestViewController::HandleAnimationEvent>(animatorEventReciever->onEvent, this);
    }
    // The event is static and reports every request, so the handler compares addresses to pick out
    // its own.
    subscriptions.Add(QuestInfo::OnStateChange, this, [this](QuestInfo& changed) {
        if (task == &changed) FollowState();
    });
    if (task) {
        // Catches up with changes missed while disabled. If the state moved from Active to Pending
        // meanwhile, `previousState` is still Active and the loading is played now.
        FollowState();
    } else if (chest) {
        Hide(ChestChange::Forced);
    }
}

void TaskChestViewController::OnDisable() {
    // Drops a close that LoadCargo has scheduled, so it can't run on a disabled box. The
    // subscriptions go too, because OnEnable adds them anew.
    Delay::RemoveQueue(this);
    subscriptions.Clear();
    if (chest && chest->animator()) Hide(ChestChange::Forced);
}

void TaskChestViewController::Init(Shared<QuestInfo> request, TapAction onTap) {
    if (request != task) Delay::RemoveQueue(this);  // The new request's box must not close for the old one.
    task = std::move(request);
    tapAction = std::move(onTap);
    // Starts the request from a hidden box. FollowState below shows it again if its state calls
    // for that.
    if (ChestController::IsVisible(*chest)) Hide(ChestChange::Forced);
    if (task) ShowRewardIcon();
    FollowState();
}

// Shows the first reward that isn't a currency and turns the icon off if all are currencies. The
// caller must make sure that `task` is set.
void TaskChestViewController::ShowRewardIcon() const {
    if (!rewardIcon || task->Rewards.empty()) return;
    const Shared<Item> shown = ExList::Find(task->RewardItems(), [](const Shared<Item>& item) {
        return item->Data() && !item->Data()->Settings().IsCurrency;
    });
    rewardIcon->SetEnabled(static_cast<bool>(shown));
    if (shown) rewardIcon->SetSprite(shown->Icon());
}

void TaskChestViewController::SetLock(bool locked) {
    isLocked = locked;
    previousState = currentState;  // The last change must not be animated a second time.
    UpdateLook();
}

void TaskChestViewController::OnTap() {
    if (tapAction && (!onlyHomeTap || Player::IsAtHome())) tapAction(task);
}

// The look ------------------------------------------------------------------------------------------------------------

void TaskChestViewController::FollowState() {
    // The order matters: the old state is kept before the new one replaces it. Calling this twice
    // without a change makes both equal, which gives the steady look with no transition.
    previousState = std::exchange(currentState, state());
    UpdateLook();
}

void TaskChestViewController::UpdateLook() {
    const bool hasCargo = task && !task->Tasks.empty();
    // Stands before the lock check so that locking also removes a bubble that is already up. Only
    // ShowActive brings it back.
    if (bubble && (isLocked || !hasCargo || !TaskIsActive())) bubble->Hide();
    if (isLocked) return;
    if (!hasCargo) return Hide(ChestChange::Animated);
    switch (currentState) {
        case QuestState::Active:
            return ShowActive();
        case QuestState::Pending:
            // Cargo is loaded only on the step from Active. A request that is already Pending when
            // first shown, or after an unlock, just gets the closed look.
            return previousState == QuestState::Active ? LoadCargo() : ShowPending();
        case QuestState::Complete:
            return ShowComplete();
        case QuestState::None:
            return previousState == QuestState::Complete ? Unload() : Hide(ChestChange::Animated);
    }
}

void TaskChestViewController::ShowActive() {
    // A request can go from Complete straight back to Active; the ready look has to be taken off
    // first.
    if (showForTake && previousState == QuestState::Complete) ChestController::NonReady(*chest);
    Show(ChestChange::Animated);
    if (!bubble || !Player::IsAtHome()) return;  // The bubble would count the visitor's items.
    // The bubble has room for one item, so it shows the first task only. UpdateLook has already
    // checked that the list isn't empty.
    const QuestTask& wanted = *task->Tasks.front();
    bubble->Init({wanted.Data(), wanted.Count()}, Bind<&TaskChestViewController::OnTap>(this));
    bubble->Show();
}

void TaskChestViewController::ShowPending() {
    ChestController::Close(*chest);
    if (!hideAfterPut) Show(ChestChange::Animated);
}

void TaskChestViewController::ShowComplete() {
    // With both flags off, a delivered request has no look of its own and the box goes away. With
    // only `openBeforeTake`, the box is opened later, by the OnShow event.
    if (!showForTake && !openBeforeTake) return Hide(ChestChange::Animated);
    Show(ChestChange::Animated);
    if (showForTake) ChestController::Ready(*chest, ChestChange::Forced);
}

void TaskChestViewController::LoadCargo() {
    // The counts are negated because the items leave the player: a request for 5 is passed on as
    // -5. PlayReward passes its counts unchanged.
    const ItemList cargo = Item::Process(task->TaskItems(), [](Item& item) { item.SetCount(-item.Count()); });
    PlayerItems::EffectDelayExecute(cargo, &GetObject(), displayTypeCargo);
    if (closeAfterPut || hideAfterPut) {
        // Closing comes first if both flags are set; the OnClose event then hides the box. With
        // `hideAfterPut` alone it is hidden directly, and with neither flag it stays open.
        const auto finish = [this] { closeAfterPut ? ChestController::Close(*chest) : Hide(ChestChange::Animated); };
        Delay::CallInQueueLate(Action(this, finish), this, delayAfterPut);
    }
    if (bubble && bubble->CountText()) bubble->CountText()->SetText("");
}

void TaskChestViewController::Unload() {
    if (!ChestController::IsVisible(*chest)) return;
    if (showForTake) {
        ChestController::NonReady(*chest);
    } else if (!openBeforeTake) {
        ChestController::Open(*chest);
    }
    PlayReward();
}

void TaskChestViewController::PlayReward() {
    PlayerItems::EffectDelayExecute(task->RewardItems(), &GetObject(), displayTypeReward);
}

void TaskChestViewController::HandleAnimationEvent(const std::string& eventName) {
    const std::optional<ChestEvent> event = ParseChestEvent<ChestEvent>(eventName);
    // Clips may raise names that aren't chest events; these are ignored, as is everything while
    // there is no request.
    if (!task || !event) return;
    switch (*event) {
        case ChestEvent::OnOpen:
            if (!openBeforeTake && !showForTake && previousState == QuestState::Complete) PlayReward();
            break;
        case ChestEvent::OnClose:
            // The box also closes for other reasons, so it is hidden only while the request is
            // Pending.
            if (hideAfterPut && TaskIsPending()) Hide(ChestChange::Animated);
            break;
        case ChestEvent::OnShow:
            // A Pending box is left out and stays closed after it appears. A Complete one opens
            // here only with `openBeforeTake`.
            if (TaskIsDeactive() || TaskIsActive() || (TaskIsComplete() && openBeforeTake))
                ChestController::Open(*chest);
            break;
        case ChestEvent::OnHide:
            // Closes the hidden box at once, so that its next appearance starts from the closed
            // look.
            ChestController::Close(*chest, ChestChange::Forced);
            break;
    }
}

}  // namespace Tolvar::SDK
