#pragma once

#include <cstdint>

#include "core/Core.h"

namespace Tolvar::SDK {

/// Returns freed memory to the operating system, at most once every two seconds.
class GCF {
public:
    /// Collects now. One second after a collection the request is deferred; within the same second it is dropped.
    static void Collect();
    /// Calls Collect after one second of game time.
    static void CollectLate();
    /// Returns the Clocks::time of the last collection.
    static int64_t LastCleanTime() { return lastCleanTime; }
    static void Reset() { lastCleanTime = 0; }

private:
    static inline int64_t lastCleanTime = 0;
};

}  // namespace Tolvar::SDK
