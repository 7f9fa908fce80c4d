#pragma once

#include "core/Core.h"
#include "engine/events/Action.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

/// Animates the number in the label on the same object up to a new value.
class CounterTextAnimated final : public Component {
public:
    static void Describe(TypeBuilder<CounterTextAnimated>& type);

    /// Counts from `previous` to `value` after a short delay; a decrease is shown without counting. `onAfterAnimation`
    /// is not called if another value is set in the meantime.
    void Set(double previous, double value, Action<Label&> onAfterAnimation = {});
    /// Counts from the number that is currently shown.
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
