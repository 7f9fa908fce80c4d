#pragma once

#include <cstddef>

/// Returns the number of allocations that this thread has made.
size_t CountAllocations();
