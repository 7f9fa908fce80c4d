#pragma once

#include "core/runtime/Condition.h"
#include "engine/scene/Component.h"
#include "engine/types/DesignerEvent.h"

namespace Tolvar::SDK {

/// Activates and deactivates its object according to a condition, and raises the configured designer events.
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
