#pragma once

#include <algorithm>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Varies the animator on the same object: periodically sets its parameter "random" to a number from 0 to 1 and then
/// sets the trigger "switch".
class RandomAnimator final : public Component {
public:
    static void Describe(TypeBuilder<RandomAnimator>& type);

    /// Returns the approximate number of seconds between changes, at least 2.
    float TriggerInterval() const { return triggerInterval; }
    void SetTriggerInterval(float seconds) { triggerInterval = std::max(2.0f, seconds); }

    void OnEnable() override;

private:
    Routine<> Vary();

    float triggerInterval = 2;
};

}  // namespace Tolvar::SDK
