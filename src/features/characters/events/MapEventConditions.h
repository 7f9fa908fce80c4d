#pragma once

#include "characters/events/EventReference.h"

namespace Tolvar::SDK {

/// Becomes true when a run of an event ends, and stays true until other saved state is read.
class ConditionEventComplete final : public ConditionSerializable {
public:
    static void Describe(TypeBuilder<ConditionEventComplete>& type);

    enum class EventResultFilter { Success, Failed, Any };

    EventReference EventRef;
    /// Bit i stands for page i.
    int PageMask = -1;
    EventResultFilter Result = EventResultFilter::Any;

    /// Returns null until the condition is met.
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    void ResetCondition() override { SetTrue(isTrueSerialized = false); }

private:
    void OnInit() override;
    void OnDeInit() override { subscriptions.Clear(); }
    void HandleFinish(const MapEvent::RunResult& run);

    bool isTrueSerialized = false;
    Subscriptions subscriptions;
};

/// Compares a variable of a blackboard, as a whole number, with a value.
class ConditionEventFlag final : public Condition {
public:
    static void Describe(TypeBuilder<ConditionEventFlag>& type);

    enum class ComparisonKind { Equals, Greater, GreaterEquals, Less, LessEquals };

    BlackboardReference Board;
    std::string Name;
    int Value = 0;
    ComparisonKind Comparison = ComparisonKind::Equals;

    Ref<MapEvent> GetEvent() const { return Board.GetEvent(); }

private:
    void OnInit() override;
    void OnDeInit() override { subscriptions.Clear(); }
    void BindIfTarget(MapEvent& event);
    void BindBoard(Blackboard& board);
    void Check(const Engine::Value& value);
    bool Compare(int number) const;

    Subscriptions subscriptions;
};

/// True if one of the given pages of an event is active.
class ConditionEventPage final : public Condition {
public:
    static void Describe(TypeBuilder<ConditionEventPage>& type);

    EventReference EventRef;
    /// Bit 0 stands for the state without an active page, and bit i + 1 for page i.
    int PageMask = -1;

    bool IsPageAllowed(int index) const { return HasPageBit(PageMask, index + 1); }

private:
    void OnInit() override;
    void OnDeInit() override { subscriptions.Clear(); }
    void BindIfTarget(MapEvent& event);
    void Unbind(MapEvent& event);
    void Check(Ref<EventPage> page);

    Subscriptions subscriptions;
};

/// True if a quest objective is waiting for goods to be handed over at an event.
class ConditionGotEventQuest final : public Condition {
public:
    static void Describe(TypeBuilder<ConditionGotEventQuest>& type);

private:
    void OnInit() override;
    void OnDeInit() override { subscriptions.Clear(); }
    void Check();

    EventReference eventRef;
    Subscriptions subscriptions;
};

/// True if the route from the active scene to the scene of any current objective includes `Scene`.
class ConditionDoorGotQuest final : public Condition {
public:
    static void Describe(TypeBuilder<ConditionDoorGotQuest>& type);

    std::string Scene;

private:
    void OnInit() override;
    void OnDeInit() override { subscriptions.Clear(); }
    void Check();

    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
