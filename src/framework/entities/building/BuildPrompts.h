#pragma once

#include "engine/events/Action.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

namespace BuildPrompts {

/// Shows the dialog that asks for the last parts of a finished building. It offers a video for the first material that
/// the player lacks, and its main button calls `pay`.
void AskForFinalizePrice(const ItemList& price, const std::string& paymentTag, Action<> pay);

}  // namespace BuildPrompts

}  // namespace Tolvar::SDK
