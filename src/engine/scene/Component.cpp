/*
 * Connects a component with its object, the lifecycle and the routine scheduler. Enabling and
 * destruction go to Lifecycle, which calls the hooks, and routines go to Routines with this
 * component as their host.
 */
#include "engine/scene/Component.h"

#include "engine/routines/Routines.h"
#include "engine/scene/Lifecycle.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

void Component::Describe(TypeBuilder<Component>& type) {
    type.Field("enabled", &Component::enabled).Operation("SetEnabled", &Component::SetEnabled);
}

const std::string& Component::Name() const { return object != nullptr ? object->Name() : Object::Name(); }

void Component::SetName(std::string newName) { object->SetName(std::move(newName)); }

void Component::SetEnabled(bool newEnabled) {
    if (enabled == newEnabled) return;
    enabled = newEnabled;
    // Refresh reads the new flag, so it must be set before.
    Lifecycle::Refresh(*this);
}

bool Component::IsActiveAndEnabled() const { return enabled && object != nullptr && object->IsActiveInScene(); }

void Component::Begin(Shared<RoutineState> routine) {
    hasRoutines = true;
    Routines::Start(std::move(routine), *this);
}

void Component::Restart(RoutineRef<>& slot, Routine<> routine) {
    slot.Stop();
    // If the component is inactive, the old routine is still stopped and the slot becomes empty.
    slot = Start(std::move(routine));
}

void Component::StopAll() {
    if (!hasRoutines) return;
    // Cleared first, so that a routine started during the stopping sets it again.
    hasRoutines = false;
    Routines::StopAll(*this);
}

void Component::Destroy() {
    if (marked) return;
    marked = true;
    Lifecycle::MarkForDestruction(*this);
}

void Component::DestroyNow() { Lifecycle::Destroy(*this); }

}  // namespace Engine
