/*
 * Counts a label's number upwards in a routine that starts with a pause of 0.3 seconds. Show also
 * stores each value in number, so a CountTo that interrupts a count goes on from there.
 * SetWithoutAnimation stops the routine first, or its next step would overwrite the label.
 */
#include "presentation/animators/CounterTextAnimated.h"

#include <algorithm>

#include "core/data/NumberShortener.h"
#include "engine/canvas/Label.h"
#include "engine/routines/Wait.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/NumberText.h"

namespace Tolvar::SDK {

void CounterTextAnimated::Describe(TypeBuilder<CounterTextAnimated>& type) {
    type.Name("Tolvar.SDK.CounterTextAnimated")
        .Base<Component>()
        .Field("round", &CounterTextAnimated::round)
        .Operation("CountTo", &CounterTextAnimated::CountTo);
}

void CounterTextAnimated::Set(double previous, double value, Action<Label&> onAfterAnimation) {
    Restart(counting, Count(previous, value, std::move(onAfterAnimation)));
}

void CounterTextAnimated::SetWithoutAnimation(int value) {
    counting.Stop();
    number = value;
    Find<Label>()->SetText(NumberText(value).ToString());
}

Routine<> CounterTextAnimated::Count(double from, double to, Action<Label&> onDone) {
    constexpr double AnimationTime = 0.65, StepTime = 0.01;
    co_await Seconds(0.3);
    // A rise of 650 gives steps of 10; a rise of 20 gives 0.31, raised to 1, so it ends sooner.
    const double step = std::max(1.0, (to - from) * StepTime / AnimationTime);
    for (double next = from; next <= to; next += step) {
        Show(next);
        co_await Seconds(StepTime);
    }
    // Steps can miss the target, and a decrease skips the loop.
    Show(to);
    if (onDone) onDone(*Find<Label>());
}

void CounterTextAnimated::Show(double newNumber) {
    number = newNumber;
    Find<Label>()->SetText(round ? ToStringShortened(number) : NumberText(number).ToString());
}

}  // namespace Tolvar::SDK
