#pragma once

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

/// Bit flags for the conditions that a queued call can wait for.
enum class QueueConditions {
    None = 0,
    DelayCondition = 1,
    Events = 2,
    NoDragging = 4,
    UIClickable = 8,
    Windows = 16,
    Default = 30,
    All = 31
};

constexpr QueueConditions operator|(QueueConditions a, QueueConditions b) {
    return static_cast<QueueConditions>(static_cast<int>(a) | static_cast<int>(b));
}

/// Queues calls that wait for a combination of the common conditions.
class ExQueueConditions {
public:
    /// Start-up hook, run before the first scene. Makes QueueConditions::Default the default for queued calls.
    static void InitDefaults() { Delay::Defaults() = GetElements(QueueConditions::Default); }

    static Delay::Conditions GetElements(QueueConditions which);
    static void CallInQueue(Action<> action, QueueConditions which, const OwnerKey& owner = {},
                            Delay::Priority priority = {});
    static bool CheckQueueValid(QueueConditions which) { return Delay::CheckQueueValid(GetElements(which)); }
};

}  // namespace Tolvar::SDK
