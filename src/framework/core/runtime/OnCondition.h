#pragma once

#include "core/runtime/Condition.h"
#include "engine/scene/Component.h"
#include "engine/types/DesignerEvent.h"

namespace Tolvar::SDK {

/// Switches its object on and off with a condition, and does what a designer wired up.
class OnCondition final : public Component {
public:
    static void Describe(TypeBuilder<OnCondition>& type);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void Apply();

    Shared<ICondition> condition;
    bool activate = true;
    DesignerEvent action, actionOnTrue, actionOnFalse;
};

}  // namespace Tolvar::SDK
