/*
 * Shows a trigger's remaining time on a label and refreshes it on every clock tick. The derived
 * Init first drops any earlier subscription, then stores the trigger through the base, checks its
 * type, draws once and only then subscribes; DeInit ends the updates.
 */
#include "core/runtime/UiActionTriggerDrawer.h"

#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/Label.h"

namespace Tolvar::SDK {

void UiActionTriggerDrawerBase::Init(Shared<IActionTrigger> trigger) {
    currentTrigger = std::move(trigger);
    isInitialized = true;
}

void UiTimePeriodActionTriggerDrawer::Describe(TypeBuilder<UiTimePeriodActionTriggerDrawer>& type) {
    type.Name("Tolvar.SDK.UiTimePeriodActionTriggerDrawer")
        .Base<Component>()
        .Field("timerText", &UiTimePeriodActionTriggerDrawer::timerText);
}

void UiTimePeriodActionTriggerDrawer::Init(Shared<IActionTrigger> trigger) {
    DeInit();
    UiActionTriggerDrawerBase::Init(std::move(trigger));
    timePeriodTrigger = Shared(dynamic_cast<ActionTriggerTimePeriod*>(currentTrigger.Get()));
    // Throwing before the subscription below keeps ShowTimeLeft, which dereferences the trigger
    // unchecked, from ever being called on a tick with a null one.
    if (!timePeriodTrigger) throw std::invalid_argument("Invalid action trigger type.");
    ShowTimeLeft();
    Clocks::OnTick.Add<&UiTimePeriodActionTriggerDrawer::ShowTimeLeft>(this);
}

void UiTimePeriodActionTriggerDrawer::DeInit() {
    UiActionTriggerDrawerBase::DeInit();
    Clocks::OnTick.Remove<&UiTimePeriodActionTriggerDrawer::ShowTimeLeft>(this);
}

void UiTimePeriodActionTriggerDrawer::ShowTimeLeft() {
    timerText->SetText(Language::SecToTime(timePeriodTrigger->NextTime().SecondsLeft()));
}

}  // namespace Tolvar::SDK
