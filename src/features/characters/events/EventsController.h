#pragma once

#include <unordered_set>

#include "engine/graphs/Blackboard.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

class MapEvent;

/// Saves the global blackboard and, for each scene, the state of its map events.
class EventsController : public PlayerStored<EventsController> {
public:
    static constexpr const char* NameShort = "evc";
    static constexpr const char* NameFull = "Events";
    static void Describe(TypeBuilder<EventsController>& type);

    /// Returns the global blackboard of the player whose town is shown, or null while there is no player.
    static Ref<Engine::Blackboard> Blackboard() { return Active() ? Active()->bb : nullptr; }

    /// Stores the variables of `board` under `key`, unless it has none.
    static void WriteVariables(const Engine::Blackboard& board, JsonObject& section, const char* key);
    /// Replaces the variables of `board` with those under `key`, or with `defaults` if they are missing or damaged.
    static void ReadVariables(Engine::Blackboard& board, const Shared<JsonObject>& section, const char* key,
                              const std::string& defaults);

    /// Gives `event` its saved state, unless it has received it since the last load.
    void RestoreOnce(MapEvent& event);
    /// Remembers the state of an event that may be gone by the next save.
    void Keep(const MapEvent& event);

    SerializationSystem GetSerializationSystem() const override { return SerializationSystem::MultiScene; }
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    Shared<JsonObject> SerializeScene() override;
    void DeserializeScene(const Shared<JsonObject>& saved) override;

    void OnCreate() override;

protected:
    /// Returns the entry that is saved for an event, or none if it has no state.
    virtual Value WriteEvent(const MapEvent& event) const;
    /// Gives an event its entry, which is none if the profile has no entry for it.
    virtual void ReadEvent(MapEvent& event, const Value& saved) const;

private:
    Ref<Engine::Blackboard> bb;
    std::string defaultState;
    Shared<JsonObject> sections = MakeShared<JsonObject>();  // by guid, including those of events that don't exist now
    std::unordered_set<Ref<MapEvent>> restored;
};

}  // namespace Tolvar::SDK
