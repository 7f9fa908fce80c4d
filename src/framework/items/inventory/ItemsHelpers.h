#pragma once

#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK::ItemsHelpers {

/// Returns the inventory of any player, including one being visited.
inline Ref<PlayerItems> Items(const Ref<Player>& player) { return PlayerItems::Get(player); }

}  // namespace Tolvar::SDK::ItemsHelpers
