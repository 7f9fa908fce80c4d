/*
 * Spawns entities or scene objects and can make them the stage's new targets. Begin empties the
 * target lists, one of the two spawn methods fills them again, and the restrictions are updated
 * last. Entities go through Prepare, whether they are new or were already there. Scene objects are
 * copies of a template, tied to the root's run.
 */
#include "tutorial/stages/TutorialActionSpawn.h"

#include "engine/assets/Template.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "entities/base/EntityBase.h"
#include "entities/registry/PlayerEntities.h"
#include "progression/stages/StageRun.h"
#include "progression/stages/StageTargets.h"

namespace Tolvar::SDK {

void TutorialActionSpawn::Describe(TypeBuilder<TutorialActionSpawn>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Entities/Spawn")
        .Field("SpawnType", &TutorialActionSpawn::SpawnType)
        .Field("SetTarget", &TutorialActionSpawn::SetTarget)
        .Field("Entity", &TutorialActionSpawn::Entity)
        .Field("Object", &TutorialActionSpawn::Object)
        .Field("Count", &TutorialActionSpawn::Count)
        .Field("Position", &TutorialActionSpawn::Position)
        .Field("Rotation", &TutorialActionSpawn::Rotation)
        .Field("ForcePosition", &TutorialActionSpawn::ForcePosition)
        .Field("SetState", &TutorialActionSpawn::SetState)
        .Field("State", &TutorialActionSpawn::State)
        .Field("IgnoreExisting", &TutorialActionSpawn::IgnoreExisting);
}

std::string TutorialActionSpawn::Autoname() const {
    // Names just the source that `SpawnType` selects. With GameObject and no `Object` it gives
    // "Spawn: Null GameObject", even if `Entity` is set.
    if (SpawnType == Option::Entity) return "Spawn: " + (Entity ? Entity->Name() : "Null Entity");
    return "Spawn: " + (Object ? Object->Root().Name() : "Null GameObject");
}

void TutorialActionSpawn::Begin() {
    // The lists are cleared before spawning because the spawn methods append to them.
    if (SetTarget) {
        Targets().clear();
        UITargets().clear();
    }
    if (SpawnType == Option::Entity && Entity) {
        SpawnEntities();
    } else if (SpawnType == Option::GameObject && Object) {
        SpawnObjects();
    } else {
        Log::Error("The stage on {} has nothing to spawn", GetObject().Name());
    }
    // Has to follow the spawning, so that the restrictions see the final lists. It also runs when
    // nothing could be spawned, since the lists are empty then.
    if (SetTarget) TargetLists().UpdateRestrictions();
    Complete();
}

void TutorialActionSpawn::SpawnEntities() {
    std::vector<Ref<EntityBase>> existing;
    if (!IgnoreExisting) existing = PlayerEntities::Current()->GetEntities(*Entity);
    // Creates only what is missing. With `Count` 3 and two existing entities, `i` starts at 2 and
    // one is created. With five existing, none is created, and all five are still moved and
    // prepared below.
    for (size_t i = existing.size(); i < Count; ++i) {
        if (const Ref<EntityBase> entity = EntityBase::Create(Entity, Position)) Prepare(*entity);
    }
    // Existing entities come after the new ones in the target list, so a new one is the first
    // target if any was created.
    for (const Ref<EntityBase>& entity : existing) {
        if (!entity) continue;
        entity->SetViewObjectPosition(Position);
        Prepare(*entity);
    }
}

void TutorialActionSpawn::Prepare(EntityBase& entity) {
    if (SetTarget) Targets().emplace_back(&entity);
    // The state is set before the view is created, and the world position after it, when there is
    // a view to move.
    if (SetState) entity.StateChange(State);
    entity.ViewObjectCreate();
    if (ForcePosition) entity.SetViewObjectWorldPosition(Position);
}

void TutorialActionSpawn::SpawnObjects() {
    for (int i = 0; i < Count; ++i) {
        const Ref<SceneObject> copy = &Object->Spawn({.position = Position, .rotation = Quaternion::Euler(Rotation)});
        // The copies outlive this stage and go when the root's run ends. The Ref is tested because
        // a copy may have been destroyed earlier.
        RootRun().AtEnd(copy, [copy] {
            if (copy) copy->Destroy();
        });
        if (SetTarget) UITargets().push_back(copy);
    }
}

}  // namespace Tolvar::SDK
