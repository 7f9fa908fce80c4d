#pragma once

#include "characters/events/MapEvent.h"

namespace Tolvar::SDK {

/// Names a map event or another blackboard in content files.
struct EventReference {
    static void Describe(TypeBuilder<EventReference>& type);

    static constexpr std::string_view GlobalRef = "GLB", SelfRef = "SLF";

    /// The guid of an event, GlobalRef or SelfRef.
    std::string GUID;
    /// The name of the scene that holds the event.
    std::string Scene;
    /// The blackboard that SelfRef stands for.
    Ref<Blackboard> Self;

    bool IsDefined() const { return !GUID.empty(); }

    /// These return null for an event that isn't enabled.
    Ref<Blackboard> GetBlackboard(std::string_view guid) const;
    Ref<Blackboard> Board() const { return GetBlackboard(GUID); }
    Ref<MapEvent> GetEvent() const { return Cast<MapEvent>(Board()); }

    void SetBoard(const Ref<Blackboard>& board);
    std::string GetGUID(const Ref<Blackboard>& board) const;
    void UpdateScene();

    bool IsTarget(const Blackboard& board) const { return Board() == &board; }
    bool IsTarget(std::string_view guid) const { return Board() == GetBlackboard(guid); }

    std::string ToString() const;
};

/// A reference in a place where any blackboard may be meant, not only an event.
using BlackboardReference = EventReference;

/// Hands out the event with a given guid.
class EventProvider final : public Component {
public:
    static void Describe(TypeBuilder<EventProvider>& type);

    Ref<MapEvent> GetEvent() const { return MapEvent::FindByGUID(eventGuid); }

private:
    std::string eventGuid;
};

}  // namespace Tolvar::SDK
