#pragma once

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

/// What queued calls may wait for, as bits.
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

/// Queued calls that wait for any of the common conditions.
class ExQueueConditions {
public:
    /// Start-up hook, before the first scene: calls that don't say for what they wait, wait for Default.
    static void InitDefaults() { Delay::Defaults() = GetElements(QueueConditions::Default); }

    static Delay::Conditions GetElements(QueueConditions which);
    static void CallInQueue(Action<> action, QueueConditions which, const OwnerKey& owner = {},
                            Delay::Priority priority = {});
    static bool CheckQueueValid(QueueConditions which) { return Delay::CheckQueueValid(GetElements(which)); }
};

}  // namespace Tolvar::SDK
