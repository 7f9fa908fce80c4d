/*
 * Turns a stored guid into a blackboard and back. The two reserved guids stand for the global
 * blackboard and for Self; other text is looked up among the enabled events on each call, so the
 * result can change as events come and go. SetBoard stores the guid first, because UpdateScene
 * resolves it again to find the scene.
 */
#include "characters/events/EventReference.h"

#include "characters/events/EventsController.h"
#include "engine/scene/Scene.h"

namespace Tolvar::SDK {

void EventReference::Describe(TypeBuilder<EventReference>& type) {
    type.Field("GUID", &EventReference::GUID)
        .Field("Scene", &EventReference::Scene)
        .Field("Self", &EventReference::Self);
}

Ref<Blackboard> EventReference::GetBlackboard(std::string_view guid) const {
    if (guid.empty()) return nullptr;
    if (guid == GlobalRef) return EventsController::Blackboard();
    if (guid == SelfRef) return Self;
    return MapEvent::FindByGUID(guid);
}

std::string EventReference::GetGUID(const Ref<Blackboard>& board) const {
    if (!board) return {};
    const Ref<MapEvent> event = Cast<MapEvent>(board);
    return std::string(!event ? GlobalRef : board == Self ? SelfRef : event->GUID());
}

void EventReference::SetBoard(const Ref<Blackboard>& board) {
    GUID = GetGUID(board);
    UpdateScene();
}

void EventReference::UpdateScene() {
    // A guid that resolves to nothing, such as that of a disabled event, leaves Scene empty.
    const Ref<Engine::Scene> scene = Board() ? Board()->GetObject().GetScene() : nullptr;
    Scene = scene ? scene->Name() : "";
}

std::string EventReference::ToString() const {
    if (!IsDefined()) return "none";
    return (Board() ? Board()->Name() : "[" + GUID + "]") + " from " + Scene;
}

void EventProvider::Describe(TypeBuilder<EventProvider>& type) {
    type.Base<Component>().Field("eventGuid", &EventProvider::eventGuid).Property("Event", &EventProvider::GetEvent);
}

}  // namespace Tolvar::SDK
