/*
 * Gives free heap memory back through malloc_trim, limited by the clock seconds that have passed
 * since the last collection.
 */
#include "core/runtime/GCF.h"

#include <malloc.h>

#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

void GCF::Collect() {
    const int64_t passed = Clocks::time - lastCleanTime;
    if (passed == 1) CollectLate();
    if (passed < 2) return;
    lastCleanTime = Clocks::time;
    malloc_trim(0);
}

void GCF::CollectLate() {
    Delay::CallIn([] { Collect(); }, 1);
}

}  // namespace Tolvar::SDK
