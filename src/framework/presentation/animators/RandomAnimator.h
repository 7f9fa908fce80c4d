#pragma once

#include <algorithm>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Gives the state machine beside it something to vary by: now and again a new number from 0 to 1 in "random", and then
/// the trigger "switch".
class RandomAnimator final : public Component {
public:
    static void Describe(TypeBuilder<RandomAnimator>& type);

    /// About so many seconds lie between two changes; 2 at least.
    float TriggerInterval() const { return triggerInterval; }
    void SetTriggerInterval(float seconds) { triggerInterval = std::max(2.0f, seconds); }

    void OnEnable() override;

private:
    Routine<> Vary();

    float triggerInterval = 2;
};

}  // namespace Tolvar::SDK
