#pragma once

#include "core/facades/PushNotifications.h"
#include "engine/events/Action.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

class EntityData;

namespace BuildPrompts {

/// Shows the dialog that asks for the last parts of a finished building. It offers a video for the first material that
/// the player lacks, and its main button calls `pay`.
void AskForFinalizePrice(const ItemList& price, const std::string& paymentTag, Action<> pay);
/// Returns the notification that `building` is finished, due in `seconds`. Returns nothing if that time is over
/// already.
PushNotifications::Messages NotifyWhenFinished(const EntityData& building, int64_t seconds);

}  // namespace BuildPrompts

}  // namespace Tolvar::SDK
