#pragma once

#include "core/database/DatabaseEntry.h"

namespace Tolvar::SDK {

/// Answers a player who lacks something: where does it come from?
class ExItems {
public:
    /// Closes all windows and shows the nearest one of an entity, or what makes an item: on the map, else in the shop.
    static void ShowProducerDefault(const Ref<DatabaseEntry>& entry);
};

}  // namespace Tolvar::SDK
