#pragma once

#include "core/Core.h"
#include "engine/events/Action.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

/// Counts the number in the label beside it up to a new one.
class CounterTextAnimated final : public Component {
public:
    static void Describe(TypeBuilder<CounterTextAnimated>& type);

    /// After a short while. A smaller number shows without counting. The action is not called when something else is
    /// set meanwhile.
    void Set(double previous, double value, Action<Label&> onAfterAnimation = {});
    /// From the number that shows now.
    void CountTo(double value) { Set(number, value); }
    void SetWithoutAnimation(int value);

private:
    Routine<> Count(double from, double to, Action<Label&> onDone);
    void Show(double newNumber);

    bool round = true;  // large numbers are shortened
    double number = 0;
    RoutineRef<> counting;
};

}  // namespace Tolvar::SDK
