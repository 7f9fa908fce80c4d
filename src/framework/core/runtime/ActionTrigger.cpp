/*
 * Fires when a set number of clock seconds has passed since the last firing. OnInit subscribes to
 * the clock's tick, and each tick runs Check against the deadline from NextTime.
 */
#include "core/runtime/ActionTrigger.h"

#include <algorithm>

#include "core/runtime/Clocks.h"

namespace Tolvar::SDK {

void ActionTrigger::Describe(TypeBuilder<ActionTrigger>&) {}

void ActionTriggerTimePeriod::Describe(TypeBuilder<ActionTriggerTimePeriod>& type) {
    type.Name("Tolvar.SDK.ActionTriggerTimePeriod")
        .Base<ActionTrigger>()
        .Field("TriggerName", &ActionTriggerTimePeriod::triggerName)
        .Field("triggerEverySeconds", &ActionTriggerTimePeriod::triggerEverySeconds);
}

void ActionTriggerTimePeriod::OnInit() {
    Clocks::OnTick.Add<&ActionTriggerTimePeriod::Check>(this);
    // An interval that has already run out fires here, without waiting for a tick.
    Check();
}

void ActionTriggerTimePeriod::OnDeInit() { Clocks::OnTick.Remove<&ActionTriggerTimePeriod::Check>(this); }

void ActionTriggerTimePeriod::OnReset() { lastTriggeredTime = Clocks::time; }

void ActionTriggerTimePeriod::Check() {
    if (NextTime().IsRunning()) return;
    // With an interval of 60 and a last firing at 100, a check at 400 fires once and the next is
    // due at 460. The time is set first so that listeners see the new deadline.
    lastTriggeredTime = Clocks::time;
    InvokeTrigger();
}

// Stored as a string, because JSON readers may lose the last digits of a number.
Shared<JsonObject> ActionTriggerTimePeriod::Serialize() const {
    auto saved = MakeShared<JsonObject>();
    saved->Set("ltt", std::to_string(lastTriggeredTime));
    return saved;
}

void ActionTriggerTimePeriod::Deserialize(const Shared<JsonObject>& saved) {
    // Must run before Init, or OnInit checks against the old value.
    lastTriggeredTime = saved ? saved->Get("ltt").To<int64_t>() : 0;
}

}  // namespace Tolvar::SDK
