#pragma once

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

/// Holds queued calls while an event on the map keeps the player busy. No such event exists yet.
class QueueConditionEvent final : public Delay::Condition {
public:
    bool IsValid() const override { return true; }
    void Subscribe() override {}
    void Unsubscribe() override {}
};

}  // namespace Tolvar::SDK
