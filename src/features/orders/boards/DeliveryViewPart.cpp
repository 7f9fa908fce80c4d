/*
 * Binds a view component to its board and, on destruction, drops its subscriptions and queued
 * calls.
 */
#include "orders/boards/DeliveryViewPart.h"

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

void DeliveryViewPart::Init(EntityBase& entity, const EntityData&) {
    if (owner) return;
    owner = dynamic_cast<EntityDelivery*>(&entity);
    if (owner) OnBound();
}

void DeliveryViewPart::OnDestroy() {
    subscriptions.Clear();
    Delay::RemoveQueue(this);
}

// Lets the header's template reach Delay without including it.
void DeliveryViewPart::PostCall(Action<> call) { Delay::Call(std::move(call)); }

}  // namespace Tolvar::SDK
