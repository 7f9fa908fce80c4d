/*
 * Moves the global variables and the state of map events to and from JSON. DeserializeScene copies
 * the saved sections and restores the events that exist; an event that appears later asks for its
 * section through RestoreOnce. Keep writes an event back into the sections, and SerializeScene
 * lays the present state of the restored events over a copy of them. The set of restored events
 * ties this together, since it decides who may still read a section and who may replace one.
 */
#include "characters/events/EventsController.h"

#include "characters/events/MapEvent.h"
#include "core/data/JSONHelper.h"
#include "engine/scene/Scene.h"

namespace Tolvar::SDK {

namespace {

/// Returns the events of all loaded scenes: the disabled ones, and then the enabled ones in order of enabling.
std::vector<Ref<MapEvent>> AllMapEvents() {
    std::vector<Ref<MapEvent>> all = Scenes::FindAll<MapEvent>(Search::All);
    // Enabled events are dropped here because the registry adds them below; otherwise they would
    // be listed twice.
    std::erase_if(all, [](const Ref<MapEvent>& event) { return event->IsActiveAndEnabled(); });
    all.insert(all.end(), MapEvent::Events().begin(), MapEvent::Events().end());
    return all;
}

}  // namespace

void EventsController::Describe(TypeBuilder<EventsController>& type) {
    type.Name("Tolvar.SDK.Events.EventsController").Base<PlayerStored<EventsController>>();
}

void EventsController::OnCreate() {
    bb = &GetObject().FindOrAdd<Engine::Blackboard>();
    defaultState = bb->Variables().ToText();
}

void EventsController::WriteVariables(const Engine::Blackboard& board, JsonObject& section, const char* key) {
    // A text of three characters or fewer counts as empty and leaves the key unset, which lets the
    // callers return null.
    constexpr size_t ShortestWithVariables = 4;
    if (const std::string text = board.Variables().ToText(); text.size() >= ShortestWithVariables)
        section.Set(key, text);
}

void EventsController::ReadVariables(Engine::Blackboard& board, const Shared<JsonObject>& section, const char* key,
                                     const std::string& defaults) {
    if (!board.Variables().FromText(JSONHelper::Get(section, key, defaults))) board.Variables().FromText(defaults);
}

Shared<JsonObject> EventsController::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    WriteVariables(*bb, *saved, "gb");
    return saved->Count() > 0 ? saved : nullptr;
}

void EventsController::Deserialize(const Shared<JsonObject>& saved) { ReadVariables(*bb, saved, "gb", defaultState); }

void EventsController::RestoreOnce(MapEvent& event) {
    if (restored.emplace(&event).second) ReadEvent(event, sections->Get(event.GUID()));
}

Value EventsController::WriteEvent(const MapEvent& event) const {
    const Shared<JsonObject> saved = event.Serialize();
    return saved ? Value(saved) : Value();
}

void EventsController::ReadEvent(MapEvent& event, const Value& saved) const {
    event.Deserialize(JSONHelper::GetRecord(saved));
}

void EventsController::Keep(const MapEvent& event) {
    // An event that no longer has any state must lose its old section, so removal doesn't depend
    // on the new one.
    sections->Remove(event.GUID());
    if (const Value section = WriteEvent(event); !section.IsNone()) sections->Set(event.GUID(), section);
}

Shared<JsonObject> EventsController::SerializeScene() {
    std::vector<Ref<MapEvent>> events = AllMapEvents();
    // An event that hasn't received its saved state yet keeps its section.
    std::erase_if(events, [this](const Ref<MapEvent>& event) { return !restored.contains(event); });
    const auto saved = MakeShared<JsonObject>(*sections);
    // Removal finishes before writing starts, so an event without state can't delete what another
    // with the same guid has just written.
    for (const Ref<MapEvent>& event : events) saved->Remove(event->GUID());
    for (const Ref<MapEvent>& event : events) {
        if (const Value section = WriteEvent(*event); !section.IsNone()) saved->Set(event->GUID(), section);
    }
    return saved;
}

void EventsController::DeserializeScene(const Shared<JsonObject>& saved) {
    sections = saved ? MakeShared<JsonObject>(*saved) : MakeShared<JsonObject>();
    // Without this, RestoreOnce would skip the events that were restored by the previous load.
    restored.clear();
    for (const Ref<MapEvent>& event : AllMapEvents()) RestoreOnce(*event);
}

}  // namespace Tolvar::SDK
