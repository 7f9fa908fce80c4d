#pragma once

#include <cstddef>

/// Returns the number of allocations that this thread has made so far.
size_t CountAllocations();
