#pragma once

namespace Tolvar::SDK {

/// How a change of the inventory is shown.
enum class DisplayType {
    Normal,     // as set for the item's category
    Popup,      // also shown in a window
    DoNotShow,  // only the counters change
    Hidden,     // nothing changes on the screen: the caller shows it in its own way
    Drop,
    Message,
    Fountain
};

/// How to handle items that don't fit into a storage.
enum class ProcessMethod {
    Truncate,    // add what fits
    Reject,      // add nothing
    NoCheck,     // add everything
    FreeUpgrade  // upgrade the storage for free
};

}  // namespace Tolvar::SDK
