/*
 * Implements the bubbles that offer an interaction with a target or cancel one. Init stores the
 * target and its handle, and for an offer also the payment data, from which the displayed mode is
 * chosen. A tap runs Act and then removes the group. While it is enabled, an offer refreshes its
 * mode when the player's items change and closes when the camera scrolls.
 */
#include "characters/avatar/InteractionBubbles.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EventInteraction.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "world/bubbles/BubbleGroup.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void InteractionBubble::Init(const InteractionTarget& target, InteractionHandle& handle) {
    Target = target;
    Handle = &handle;
}

void InteractionBubble::OnTap() {
    // Once the group is removed, a further tap does nothing, so Act can't run twice for one offer.
    if (Owner() && Owner()->IsRemoved()) return;
    Act();
    RemoveGroup();
}

void InteractionBubble::RemoveGroup() {
    if (Owner() && !Owner()->IsRemoved()) Owner()->RemoveGroup();
}

// BubbleInteract ------------------------------------------------------------------------------------------------------

constinit StaticEvent<> BubbleInteract::OnNotEnoughResources;

void BubbleInteract::Describe(TypeBuilder<BubbleInteract>& type) {
    type.Base<InteractionBubble>()
        .Field("allowInteractionOnAnyItemCount", &BubbleInteract::allowInteractionOnAnyItemCount)
        .Property("Price", &BubbleInteract::Price)
        .Property("Mode", &BubbleInteract::Mode);
}

void BubbleInteract::Init(const InteractionTarget& target, InteractionHandle& handle) {
    InteractionBubble::Init(target, handle);
    InteractionPayment payment = handle.GetPaymentData(target);
    statObj = payment.paymentObject;
    statTag = payment.statTag;
    forAds = payment.forAd;
    Price.Replace(std::move(payment.price));
    // ChooseMode reads forAds and Price, so both must be filled in before this call.
    UpdateMode();
    OnInit.Raise();
}

BubbleInteract::InteractMode BubbleInteract::ChooseMode() const {
    return forAds ? InteractMode::Ad : Price.Count() == 0 ? InteractMode::Free : InteractMode::Price;
}

void BubbleInteract::Act() {
    // The bubble is gone by the time a dialog is answered, so the callback belongs to the inventory.
    const Action<> interact(PlayerItems::Current().Get(),
                            [target = Target] { EntityAvatarManager::InteractWith(target); });
    if (Price.Count() == 0) return interact();

    ItemList combined;
    AddItemsToListWithoutDuplicates(EntityAvatar::CommonPrice, combined);
    AddItemsToListWithoutDuplicates(Price.Elements(), combined);
    // The common price counts only in this check; the purchase below covers the interaction's own
    // price. Without listeners the check is skipped and the player goes straight to the purchase.
    if (OnNotEnoughResources && !PlayerItems::Current()->CanRemoveItems(combined)) return OnNotEnoughResources.Raise();

    ItemList needed;
    AddItemsToListWithoutDuplicates(Price.Elements(), needed);
    if (allowInteractionOnAnyItemCount) {
        // A price of 5 wood and 3 stone is then asked for as 1 wood and 1 stone.
        for (const Shared<Item>& item : needed) item->SetCount(1);
    }
    Payment::PurchaseShortage(needed, interact, {}, statTag, statObj.Get());
}

void BubbleInteract::OnEnable() {
    GameCamera::OnScrollBegin.Add<&BubbleInteract::HandleScroll>(this);
    PlayerItems::OnGlobalItemsUpdate.Add<&BubbleInteract::UpdateMode>(this);
    Bubble::OnEnable();
}

void BubbleInteract::OnDisable() {
    GameCamera::OnScrollBegin.Remove<&BubbleInteract::HandleScroll>(this);
    PlayerItems::OnGlobalItemsUpdate.Remove<&BubbleInteract::UpdateMode>(this);
    Bubble::OnDisable();
}

void BubbleInteract::HandleScroll() {
    if (!GameCamera::IsRestricted(Restrictions::Clicks)) RemoveGroup();
}

BubbleInteract::InteractMode BubbleInteractByType::ChooseMode() const {
    const InteractMode basic = BubbleInteract::ChooseMode();
    // Ad outranks Event, so an event that is offered for a video keeps the ad look.
    if (basic != InteractMode::Ad && TargetAs<EventInteractionHandle>(Handle)) return InteractMode::Event;
    const bool isShort = basic == InteractMode::Price && !PlayerItems::Current()->CanRemoveItems(Price.Elements());
    return isShort ? InteractMode::PriceNotEnougth : basic;
}

void BubbleCancelInteract::Act() {
    if (Handle && Handle->Owner) EntityAvatarManager::CancelInteractWith(*Handle->Owner, Target);
}

}  // namespace Tolvar::SDK
