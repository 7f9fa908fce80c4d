#pragma once

#include "core/runtime/Delay.h"

namespace Tolvar::SDK {

/// Blocks queued calls while a window is open.
class QueueConditionWindows : public Delay::Condition {
public:
    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;

private:
    void CheckWindow() const { CallConditionModified(); }
};

}  // namespace Tolvar::SDK
