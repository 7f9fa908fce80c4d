#pragma once

#include "core/Core.h"

namespace Tolvar::SDK {

/// The priority of a queued action; higher ones run first. Usually written as Delay::Priority.
enum class DelayPriority : int {
    Minimum = -3,
    VeryLow = -2,
    Low = -1,
    Normal = 0,
    High = 1,
    VeryHigh = 2,
    Maximum = 3,
};

}  // namespace Tolvar::SDK
