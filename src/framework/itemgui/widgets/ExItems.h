#pragma once

#include "core/database/DatabaseEntry.h"

namespace Tolvar::SDK {

/// Shows the player where to get a missing item or entity.
class ExItems {
public:
    /// Closes all windows and shows the nearest instance of an entity, or a producer of an item. If there is none on
    /// the map, shows it in the shop.
    static void ShowProducerDefault(const Ref<DatabaseEntry>& entry);
};

}  // namespace Tolvar::SDK
