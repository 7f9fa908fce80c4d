#pragma once

#include "characters/events/MapEvent.h"

namespace Tolvar::SDK {

/// The base of nodes that ask about the quests of a map event. It offers the value output "Got Quest".
class EventQuestNode : public GraphNode {
public:
    static void Describe(TypeBuilder<EventQuestNode>& type);

protected:
    EventQuestNode() = default;

    /// Returns the input "event", or the event that runs the graph if that input isn't set.
    Ref<MapEvent> Target() const;

private:
    bool HasQuest() const;

    GraphParameter<Ref<MapEvent>> target;
};

/// Checks whether a quest objective is waiting for goods at an event.
class GotQuest final : public EventQuestNode {
public:
    bool HasInput() const override { return false; }
    std::vector<std::string> Outputs() const override { return {}; }
};

/// Takes the goods that objectives ask for at an event, and continues through "Complete" or "Failed". The objectives'
/// stages end when the graph does.
class EventQuestHandle final : public EventQuestNode {
public:
    static void Describe(TypeBuilder<EventQuestHandle>& type);

    std::vector<std::string> Outputs() const override { return {"Complete", "Failed"}; }

private:
    void Enter() override { Continue(HandOver() ? "Complete" : "Failed"); }
    bool HandOver();
    void CompleteObjectives();
    int ActiveQuestID() const;

    std::vector<Action<>> completions;
    Subscriptions subscriptions;
};

/// Marks the point of a graph up to which the avatar may cancel the event. A graph without one can't be cancelled.
class Cancelable final : public GraphNode {
public:
    /// Returns whether the flow has passed the node in this run.
    bool IsReached() const { return isReached; }

private:
    void OnGraphStarted() override { isReached = false; }
    void Enter() override;

    bool isReached = false;
};

}  // namespace Tolvar::SDK
