/*
 * Defines triggers that tell listeners through an event that an action is due. The public Init,
 * DeInit and Reset of ActionTrigger forward to protected hooks, and a subclass calls InvokeTrigger
 * when its moment comes. The timed trigger adds a clock deadline and saved state.
 */
#pragma once

#include <string>

#include "core/data/ISerializable.h"
#include "core/runtime/Deadline.h"
#include "engine/events/Event.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// Raises an event whenever an action is due.
class IActionTrigger : public Counted {
public:
    virtual Event<>& OnTriggered() = 0;
    // May raise the event before it returns, so listeners that must not miss it are added first.
    virtual void Init() = 0;
    virtual void DeInit() = 0;
    virtual void Reset() = 0;
};

class ActionTrigger : public IActionTrigger {
public:
    static void Describe(TypeBuilder<ActionTrigger>& type);

    Event<>& OnTriggered() override { return triggered; }
    void Init() override { OnInit(); }
    void DeInit() override { OnDeInit(); }
    void Reset() override { OnReset(); }

protected:
    // The hooks are empty so that a subclass overrides only those it needs.
    virtual void OnInit() {}
    virtual void OnDeInit() {}
    virtual void OnReset() {}
    void InvokeTrigger() { triggered.Raise(); }

private:
    Event<> triggered;
};

class ActionTriggerSerializable : public ActionTrigger, public ISerializable<> {};

/// Fires at a fixed interval of clock time, but only once after a long absence. The last firing time is saved.
class ActionTriggerTimePeriod final : public ActionTriggerSerializable {
public:
    static void Describe(TypeBuilder<ActionTriggerTimePeriod>& type);

    int64_t TriggerInterval() const { return triggerEverySeconds; }
    int64_t LastTriggeredTime() const { return lastTriggeredTime; }
    Deadline NextTime() const { return Deadline(lastTriggeredTime) + triggerEverySeconds; }

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void OnInit() override;
    void OnDeInit() override;
    void OnReset() override;

private:
    void Check();

    std::string triggerName = "Time Period Action Trigger";
    // The interval is a described field; the last firing isn't, and is kept through Serialize
    // instead.
    int64_t triggerEverySeconds = 0, lastTriggeredTime = 0;
};

}  // namespace Tolvar::SDK
