/*
 * Keeps a condition's value and raises its event only on a real change, so subclasses may call
 * SetTrue with an unchanged value at no cost to listeners.
 */
#include "core/runtime/Condition.h"

namespace Tolvar::SDK {

void Condition::Describe(TypeBuilder<Condition>&) {}

void Condition::Init() {
    // Cleared silently, so a condition that is still true raises the event again from OnInit.
    const bool wasTrue = std::exchange(isTrue, false);
    OnInit();
    // SetTrue compared with the false set above, so it didn't report the change from true to
    // false.
    if (wasTrue && !isTrue) changed.Raise(*this);
}

void Condition::SetTrue(bool value) {
    if (isTrue == value) return;
    isTrue = value;
    changed.Raise(*this);
}

void ConditionSerializable::Describe(TypeBuilder<ConditionSerializable>& type) { type.Base<Condition>(); }

void ConditionProgressable::Describe(TypeBuilder<ConditionProgressable>& type) {
    type.Base<ConditionSerializable>()
        .Field("currentValue", &ConditionProgressable::currentValue)
        .Field("targetValue", &ConditionProgressable::targetValue);
}

void ConditionProgressable::SetCurrentValue(float value) {
    currentValue = value;
    OnProgressChanged.Raise();
}

void ConditionProgressable::SetTargetValue(float value) {
    targetValue = value;
    OnProgressChanged.Raise();
}

}  // namespace Tolvar::SDK
