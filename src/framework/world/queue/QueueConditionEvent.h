#pragma once

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

/// TODO(map-events): Placeholder; never blocks. It should block queued calls while a map event keeps the player busy.
class QueueConditionEvent final : public Delay::Condition {
public:
    bool IsValid() const override { return true; }
    void Subscribe() override {}
    void Unsubscribe() override {}
};

}  // namespace Tolvar::SDK
