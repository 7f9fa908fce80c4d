#pragma once

namespace Tolvar::SDK {

/// How a change of the inventory is shown.
enum class DisplayType {
    Normal,     // as the item's folder says
    Popup,      // in a window too
    DoNotShow,  // only the counters move
    Hidden,     // and without a sound
    Drop,
    Message,
    Fountain
};

/// What becomes of items that a storage has no room for.
enum class ProcessMethod {
    Truncate,    // what fits is added
    Reject,      // nothing is
    NoCheck,     // all of it is
    FreeUpgrade  // the storage grows
};

}  // namespace Tolvar::SDK
