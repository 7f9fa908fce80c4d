/*
 * Registers the handles for collectables in general and for presents, which take their rules from
 * CollectableHandleOf.
 */
#include "exploring/finds/CollectableHandles.h"

#include "engine/types/TypeBuilder.h"

namespace Tolvar::SDK {

void InteractionHandleCollectable::Describe(TypeBuilder<InteractionHandleCollectable>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.InteractionHandleCollectable").Base<InteractionHandle>();
}

void InteractionHandlePresents::Describe(TypeBuilder<InteractionHandlePresents>& type) {
    type.Name("Tolvar.SDK.PlayerAvatar.InteractionHandlePresents").Base<InteractionHandle>();
}

// Keeps the tool price from the shared rules and only adds whether the present opens for an ad.
InteractionPayment InteractionHandlePresents::GetPaymentData(EntityPresent& present) {
    InteractionPayment payment = CollectableHandleOf::GetPaymentData(present);
    payment.forAd = present.OpenForAd();
    return payment;
}

}  // namespace Tolvar::SDK
