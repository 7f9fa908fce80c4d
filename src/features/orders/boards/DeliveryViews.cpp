/*
 * Shows a board's state on the map and turns taps into hand-overs and collections. Most components
 * read the board once when they are bound and again on DeliveryController events. Taps go the
 * other way: they call DeliveryController, and the views learn of the outcome through its events.
 * Redrawing works from the board's current state rather than from the event, so it can be
 * repeated.
 */
#include "orders/boards/DeliveryViews.h"

#include <ranges>

#include "core/extensions/ExList.h"
#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "engine/drawing/SpriteView.h"
#include "entities/map/ComponentMapObject.h"
#include "orders/boards/DeliveryController.h"
#include "orders/boards/DeliveryRequests.h"
#include "player/profile/Player.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/BubbleNode.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

// Boxes ---------------------------------------------------------------------------------------------------------------

void DeliveryBoxesController::BoxTap(EntityDelivery& board, const Shared<QuestInfo>& request) {
    // Everything that is not Complete, even an empty slot, goes to CompleteRequest, so the choice
    // of what may be handed over is left to it.
    if (DeliveryRequests::Is(request, QuestState::Complete)) {
        DeliveryController::GetReward(board, request);
    } else {
        DeliveryController::CompleteRequest(board, request);
    }
}

void DeliveryBoxesViewController::Describe(TypeBuilder<DeliveryBoxesViewController>& type) {
    type.Name("DeliveryBoxesViewController")
        .Base<DeliveryViewPart>()
        .Field("_boxes", &DeliveryBoxesViewController::boxes)
        .Field("hideBoxesAfterPending", &DeliveryBoxesViewController::hideBoxesAfterPending)
        .Field("delayBeforeHideBoxes", &DeliveryBoxesViewController::delayBeforeHideBoxes);
}

void DeliveryBoxesViewController::OnBound() {
    // New requests may come without a finished trip, for example after the board's repair.
    Follow(DeliveryController::OnGenerate, [this] {
        BindBoxes();
        Unlock();
    });
    Follow(DeliveryController::OnAllRequestComplete, [this] {
        if (!hideBoxesAfterPending) return;
        Delay::CallInQueueLate(Action(this, [this] { LockAndHide(ChestChange::Animated); }), this,
                               delayBeforeHideBoxes);
    });
    Follow(DeliveryController::OnTimerFinished, [this] { Unlock(); });
    subscriptions.Add<&DeliveryBoxesViewController::BindBoxes>(Player::OnLevelUp, this);

    BindBoxes();
    // A view created in the middle of a trip has missed the event, so it hides the boxes here,
    // without the delay.
    if (hideBoxesAfterPending && owner->IsWaitArrive()) LockAndHide(ChestChange::Forced);
}

void DeliveryBoxesViewController::BindBoxes() {
    if (!owner) return;
    EntityDelivery& board = *owner;
    // A tap may come long after this call, so the action holds its own reference and checks that
    // the board still exists.
    const ITaskChest::TapAction tap(&board, [board = owner](Shared<QuestInfo> request) {
        if (board) DeliveryBoxesController::BoxTap(*board, request);
    });
    // The shorter list sets the limit. With 3 boxes and 5 requests, slots 0 to 2 are bound; with 5
    // boxes and 3 requests, the last two boxes are left as they were.
    for (size_t slot = 0; slot < std::min(boxes.size(), board.Requests.size()); ++slot) {
        if (boxes[slot]) boxes[slot]->Init(board.Requests[slot], tap);
    }
}

void DeliveryBoxesViewController::LockAndHide(ChestChange how) {
    for (const Ref<ITaskChest>& box : boxes) {
        if (!box) continue;
        box->SetLock(true);
        box->Hide(how);
    }
}

void DeliveryBoxesViewController::Unlock() {
    // A hide that is still queued would otherwise lock the boxes again after the trip has ended or
    // new requests have come.
    Delay::RemoveQueue(this);
    for (const Ref<ITaskChest>& box : boxes) {
        if (box) box->SetLock(false);
    }
}

// Collecting by a tap -------------------------------------------------------------------------------------------------

void DeliveryViewController::Describe(TypeBuilder<DeliveryViewController>& type) {
    type.Name("DeliveryViewController")
        .Base<DeliveryViewPart>()
        .Field("adsEffects", &DeliveryViewController::adsEffects)
        .Field("animator", &DeliveryViewController::animator)
        .Field("collectOnTap", &DeliveryViewController::collectOnTap);
}

void DeliveryViewController::OnBound() {
    if (const auto map = owner->GetData<ComponentMapObjectData>()) {
        // The transport component listens to the first selection instead, where it can consume the
        // tap.
        subscriptions.Add<&DeliveryViewController::OnTap>(map->OnSelectSecond, this);
    }
    Follow(DeliveryController::OnGetAdsBonus, [this] {
        for (const Ref<StateAnimator>& part : animator) {
            if (part) part->SetTrigger(adsEffects);
        }
    });
}

void DeliveryViewController::OnTap(bool isOwner) {
    if (!isOwner || owner->IsTimerInProgress()) return;
    // Boards that do not need all requests collect on a tap whatever collectOnTap says. The others
    // need the option and all their requests complete.
    if (!owner->NeedAllTaskComplete()) {
        // The orders window refuses to open while a reward waits. Collecting a frame later keeps this tap from opening
        // it over the reward's animation.
        CallNextFrame([this] { CollectDelivered(); });
    } else if (collectOnTap && owner->IsAllRequestsComplete()) {
        CollectDelivered();
    }
}

void DeliveryViewController::CollectDelivered() {
    // Goes from the last request to the first. With Complete, Pending, Complete it collects the
    // third, skips the second and collects the first.
    for (const Shared<QuestInfo>& request : owner->GetTasks() | std::views::reverse) {
        if (DeliveryRequests::Is(request, QuestState::Complete)) DeliveryController::GetReward(*owner, request);
    }
}

// Signs of a waiting reward -------------------------------------------------------------------------------------------

void PresentBoxController::Describe(TypeBuilder<PresentBoxController>& type) {
    type.Name("ViewControllers.Box.PresentBoxController")
        .Base<DeliveryViewPart>()
        .Field("presentBox", &PresentBoxController::presentBox);
}

// A vehicle may park before the reward is ready, so both events are followed.
void PresentBoxController::OnBound() {
    Follow(DeliveryController::OnTransportInPark, [this] { Refresh(); });
    Follow(DeliveryController::OnTimerFinished, [this] { Refresh(); });
    // A frame later the handlers of this event have run, so the refresh sees the board after the
    // collection.
    Follow(DeliveryController::OnGetReward, [this] { CallNextFrame([this] { Refresh(); }); });
    Refresh();
}

void PresentBoxController::Refresh() const {
    presentBox->SetActive(owner->IsTimerFinished() && owner->IsWaitTakeReward());
}

void DeliveryBubbleController::Describe(TypeBuilder<DeliveryBubbleController>& type) {
    type.Name("DeliveryBubbleController")
        .Base<DeliveryViewPart>()
        .Field("presentIcon", &DeliveryBubbleController::presentIcon);
}

void DeliveryBubbleController::OnBound() {
    Follow(DeliveryController::OnTransportInPark, [this] { Refresh(); });
    Follow(DeliveryController::OnTimerFinished, [this] { Refresh(); });
    Follow(DeliveryController::OnGetReward, [this] { Refresh(); });
    Refresh();
}

// The group is added and removed, because the visibility of the whole node belongs to the heads-up display.
void DeliveryBubbleController::Refresh() const {
    constexpr const char* GroupKey = "reward";
    const Ref<BubbleNode> node = Bubbles::GetBubbleNode(*owner);
    if (!node) return;
    // A removed group may still be found under its key, so it is treated as absent below.
    const Ref<BubbleGroup> shown = node->GroupFind(GroupKey);
    // The group is added only when absent and removed only when present, so repeated events leave
    // at most one bubble.
    if (!owner->IsWaitTakeReward()) {
        if (shown) shown->RemoveGroup();
    } else if (!shown || shown->IsRemoved()) {
        const Ref<BubbleIcon> bubble = ExBubbleIcon::Icon(node->GroupAdd(GroupKey), presentIcon, BubbleType::Drop);
        const auto map = owner->GetData<ComponentMapObjectData>();
        // A click on the bubble selects the map object, so it takes the same path as a tap on the
        // board. Without a map object the bubble is only a sign.
        if (bubble && map)
            ExBubbleButton::AddOnClick(*bubble, Bind<&ComponentMapObjectData::OnObjectSelect>(map.Get()));
    }
}

// The sign ------------------------------------------------------------------------------------------------------------

void DeliveryRequestCountView::Describe(TypeBuilder<DeliveryRequestCountView>& type) {
    type.Name("DeliveryRequestCountView")
        .Base<DeliveryViewPart>()
        .Field("orderCount", &DeliveryRequestCountView::orderCount)
        .Field("numbers", &DeliveryRequestCountView::numbers);
}

void DeliveryRequestCountView::OnBound() {
    Follow(DeliveryController::OnGenerate, [this] { Refresh(); });
    Follow(DeliveryController::OnRequestComplete, [this] { Refresh(); });
    Follow(DeliveryController::OnDropRequest, [this] { Refresh(); });
    Refresh();
}

void DeliveryRequestCountView::Refresh() const {
    // The number of slots, empty ones included, is the index itself: three slots ask for index 3,
    // so numbers starts with the sprite for zero.
    orderCount->SetSprite(ExList::GetClamped(numbers, static_cast<int>(owner->Requests.size())));
}

}  // namespace Tolvar::SDK
