/*
 * Ties an object's active state and some designer events to a condition. OnCreate initialises and
 * observes it, and OnDestroy undoes this in reverse order.
 */
#include "core/runtime/OnCondition.h"

#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void OnCondition::Describe(TypeBuilder<OnCondition>& type) {
    type.Name("Tolvar.SDK.OnCondition")
        .Base<Component>()
        .Field("condition", &OnCondition::condition)
        .Field("activate", &OnCondition::activate)
        .Field("action", &OnCondition::action)
        .Field("actionOnTrue", &OnCondition::actionOnTrue)
        .Field("actionOnFalse", &OnCondition::actionOnFalse);
}

void OnCondition::OnCreate() {
    if (!condition) return;
    condition->Init();
    // Observed until OnDestroy, even while the object is inactive, so that the condition can
    // activate it again.
    condition->OnChanged().Add<&OnCondition::Apply>(this);
    // Applies the initial value without waiting for a change.
    Apply();
}

void OnCondition::OnDestroy() {
    if (!condition) return;
    condition->OnChanged().Remove<&OnCondition::Apply>(this);
    condition->DeInit();
}

void OnCondition::Apply() {
    const bool value = condition->IsTrue();
    if (activate) GetObject().SetActive(value);
    action.Raise(value);
    (value ? actionOnTrue : actionOnFalse).Raise();
}

}  // namespace Tolvar::SDK
