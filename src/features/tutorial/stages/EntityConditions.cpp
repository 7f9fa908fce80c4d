/*
 * Lets a tutorial wait on entities: for the loss of a target, for owning an entity of some record,
 * or for targets to reach a state. The ownership and state conditions test the present situation
 * in Begin before they subscribe, since events report only later changes. The destroyed condition
 * has no such test and relies on its event alone.
 */
#include "tutorial/stages/EntityConditions.h"

#include <algorithm>

#include "entities/base/EntityBase.h"
#include "entities/building/EntityBuilder.h"
#include "entities/registry/PlayerEntities.h"

namespace Tolvar::SDK {

void TutorialConditionEntityDestroyed::Describe(TypeBuilder<TutorialConditionEntityDestroyed>& type) {
    type.Base<TutorialCondition>().Constant("Name", "Conditions/EntityDestroyed");
}

void TutorialConditionEntityDestroyed::Begin() {
    // One event serves all entities, so the handler looks the destroyed one up among the targets.
    Listen(EntityBase::OnEntityDestroy, [this](EntityBase& entity, bool isClearing) {
        if (!isClearing && std::ranges::count(Targets(), Ref(&entity)) > 0) Complete();
    });
}

void TutorialConditionEntityGot::Describe(TypeBuilder<TutorialConditionEntityGot>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/EntityGot")
        .Field("Entity", &TutorialConditionEntityGot::Entity)
        .Field("Count", &TutorialConditionEntityGot::Count)
        .Field("IncludeNotComplete", &TutorialConditionEntityGot::IncludeNotComplete)
        .Field("IncludeQuest", &TutorialConditionEntityGot::IncludeQuest);
}

void TutorialConditionEntityGot::Begin() {
    const auto counts = [this](const Ref<EntityBase>& entity) {
        return entity && (IncludeNotComplete || entity->IsComplete());
    };
    // Without a record, 0 is compared with `Count`: a `Count` of 1 leads on to the listeners, a
    // `Count` of 0 completes.
    const auto owned = Entity ? std::ranges::count_if(PlayerEntities::Current()->GetEntities(*Entity), counts) : 0;
    if (owned >= Count) return Complete();
    Listen(EntityBuilder::OnGlobalBuilt, [this](EntityBase& entity, bool isBuilt) {
        if (isBuilt && &entity.EntityData() == Entity.Get()) Complete();
    });
    // An entity created unfinished is passed over unless `IncludeNotComplete` is set. It gets a
    // second chance when OnComplete runs the same test.
    const auto checkComplete = [this, counts](EntityBase& entity) {
        if (&entity.EntityData() == Entity.Get() && counts(&entity)) Complete();
    };
    Listen(EntityBase::OnEntityCreate, checkComplete);
    Listen(EntityBase::OnComplete, checkComplete);
}

void TutorialConditionEntityState::Describe(TypeBuilder<TutorialConditionEntityState>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/IsEntityState")
        .Field("TargetState", &TutorialConditionEntityState::TargetState)
        .Field("AnyIsFine", &TutorialConditionEntityState::AnyIsFine);
}

void TutorialConditionEntityState::Begin() {
    if (CheckCondition()) return Complete();
    for (const Ref<EntityBase>& entity : GetTargets()) {
        // A change of one target leads to a test of them all, because with `AnyIsFine` off the
        // others matter too.
        Listen(entity->OnStateChangedEvent, [this] {
            if (CheckCondition()) Complete();
        });
    }
}

bool TutorialConditionEntityState::CheckCondition() {
    const auto isInState = [this](const Ref<EntityBase>& entity) {
        return entity->CurrentEntityState() == TargetState;
    };
    // With no targets, any_of is false and all_of is true, so an empty list passes only when
    // `AnyIsFine` is off.
    return AnyIsFine ? std::ranges::any_of(GetTargets(), isInState) : std::ranges::all_of(GetTargets(), isInState);
}

}  // namespace Tolvar::SDK
