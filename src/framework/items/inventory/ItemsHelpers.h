#pragma once

#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK::ItemsHelpers {

/// The inventory of any player, also of one who is visited.
inline Ref<PlayerItems> Items(const Ref<Player>& player) { return PlayerItems::Get(player); }

}  // namespace Tolvar::SDK::ItemsHelpers
