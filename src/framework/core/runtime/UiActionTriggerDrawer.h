#pragma once

#include "core/runtime/ActionTrigger.h"
#include "engine/scene/Component.h"

namespace Engine {
class Label;
}

namespace Tolvar::SDK {

/// Shows the state of an action trigger, from Init to DeInit.
class UiActionTriggerDrawerBase : public Component {
public:
    bool IsInitialized() const { return isInitialized; }
    virtual void Init(Shared<IActionTrigger> trigger);
    virtual void DeInit() { isInitialized = false; }

protected:
    Shared<IActionTrigger> currentTrigger;

private:
    bool isInitialized = false;
};

/// Shows how long it takes until a periodic trigger fires.
class UiTimePeriodActionTriggerDrawer final : public UiActionTriggerDrawerBase {
public:
    static void Describe(TypeBuilder<UiTimePeriodActionTriggerDrawer>& type);

    /// Throws unless `trigger` is an ActionTriggerTimePeriod.
    void Init(Shared<IActionTrigger> trigger) override;
    void DeInit() override;

private:
    void ShowTimeLeft();

    Ref<Label> timerText;
    Shared<ActionTriggerTimePeriod> timePeriodTrigger;
};

}  // namespace Tolvar::SDK
