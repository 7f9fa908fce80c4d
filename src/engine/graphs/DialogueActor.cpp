/*
 * Registers the fields of the simplest actor and resets the change marks of an actor's state.
 */
#include "engine/graphs/DialogueActor.h"

#include "engine/scene/SceneObject.h"

namespace Engine {

void DialogueActor::Describe(TypeBuilder<DialogueActor>& type) {
    type.Base<Component>()
        .Field("actorName", &DialogueActor::actorName)
        .Field("portrait", &DialogueActor::portrait)
        .Field("color", &DialogueActor::color);
}

Ref<SceneObject> DialogueActor::ActorObject() const { return &GetObject(); }

// The values stay. A tracked value missing here would keep reporting its old change.
void DialogueActorState::BeginBatch() {
    visible.BeginBatch();
    name.BeginBatch();
    expression.BeginBatch();
    position.BeginBatch();
    active.BeginBatch();
}

}  // namespace Engine
