#pragma once

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

/// Blocks queued calls during a visit to another town, and while the own one is loading.
class QueueConditionHome final : public Delay::Condition {
public:
    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;

private:
    void CheckHome() const { CallConditionModified(); }
};

}  // namespace Tolvar::SDK
