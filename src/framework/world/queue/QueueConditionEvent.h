#pragma once

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

/// Holds back queued calls while any map event keeps the player busy.
class QueueConditionEvent final : public Delay::Condition {
public:
    /// Reports that `owner` began or ceased to keep the player busy. An owner counts once, and not after its death.
    /// Only this call wakes the queue, so an owner must also report when it is disabled or destroyed.
    static void SetBusy(const Tracked& owner, bool isBusy);

    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;
};

}  // namespace Tolvar::SDK
