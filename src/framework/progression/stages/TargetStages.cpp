/*
 * Edits, tests and waits on the entity and interface target lists that stages share through their
 * root. The actions change a list, then call UpdateRestrictions so that the restrictions follow
 * the new contents, and complete within Begin. The conditions only read the lists: one repeats its
 * test on updates, one tests a single time, and one subscribes to taps. Earlier stages must have
 * filled the lists, because nothing here adds a target.
 */
#include "progression/stages/TargetStages.h"

#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "progression/stages/StageTargets.h"

namespace Tolvar::SDK {

void TutorialActionClearTarget::Describe(TypeBuilder<TutorialActionClearTarget>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Targets/Clear")
        .Constant("Description", "Сбрасывает список целей.")
        .Field("ClearEntities", &TutorialActionClearTarget::ClearEntities)
        .Field("ClearUIs", &TutorialActionClearTarget::ClearUIs);
}

void TutorialActionClearTarget::Begin() {
    if (ClearEntities) Targets().clear();
    if (ClearUIs) UITargets().clear();
    TargetLists().UpdateRestrictions();
    Complete();
}

void TutorialActionDropSecondaryTargets::Describe(TypeBuilder<TutorialActionDropSecondaryTargets>& type) {
    type.Base<TutorialAction>().Constant("Name", "Targets/DropSecondary");
}

void TutorialActionDropSecondaryTargets::Begin() {
    // The size check matters, because resize(1) on an empty list would add a null entry instead of
    // leaving it empty.
    if (Targets().size() > 1) Targets().resize(1);
    TargetLists().UpdateRestrictions();
    Complete();
}

void TutorialActionDropUnclikable::Describe(TypeBuilder<TutorialActionDropUnclikable>& type) {
    type.Base<TutorialAction>().Constant("Name", "Targets/DropUnclickable");
}

void TutorialActionDropUnclikable::Begin() {
    // Null entries and entities without ComponentMapObjectData go too, since neither can be
    // tapped. The remaining targets keep their order, so the first one left becomes the primary
    // target.
    std::erase_if(Targets(), [](const Ref<EntityBase>& entity) {
        const auto place = entity ? entity->GetData<ComponentMapObjectData>() : nullptr;
        return !place || !place->IsClickable();
    });
    TargetLists().UpdateRestrictions();
    Complete();
}

void TutorialConditionTargetActive::Describe(TypeBuilder<TutorialConditionTargetActive>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/TargetActive")
        .Field("AnyIsFine", &TutorialConditionTargetActive::AnyIsFine)
        .Field("inverted", &TutorialConditionTargetActive::inverted);
}

void TutorialConditionTargetActive::Begin() {
    EnableUpdate();
    // Testing here as well lets the stage complete at once when the targets are already in the
    // wanted state.
    StageUpdate();
}

void TutorialConditionTargetActive::StageUpdate() {
    if (IsMet()) Complete();
}

bool TutorialConditionTargetActive::IsMet() {
    // Counts the entries in the wanted state, where a null entry, an inactive object or an entity
    // without a view counts as hidden. With one active object, one inactive object and one entity
    // without a view, the count is 1, or 2 if `inverted` is set. Either is enough with
    // `AnyIsFine`, but otherwise all 3 must match. Empty lists give 0 == 0, so the condition is
    // met.
    size_t counting = 0;
    for (const Ref<SceneObject>& object : UITargets()) counting += (object && object->IsActiveInScene()) != inverted;
    for (const Ref<EntityBase>& entity : Targets()) counting += (entity && entity->ViewObject()) != inverted;
    return (AnyIsFine && counting > 0) || counting == UITargets().size() + Targets().size();
}

void TutorialConditionTargetNumber::Describe(TypeBuilder<TutorialConditionTargetNumber>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/TargetCount")
        .Field("CountTargets", &TutorialConditionTargetNumber::CountTargets)
        .Field("CountUITargets", &TutorialConditionTargetNumber::CountUITargets)
        .Field("CheckType", &TutorialConditionTargetNumber::CheckType)
        .Field("Value", &TutorialConditionTargetNumber::Value);
}

void TutorialConditionTargetNumber::Begin() {
    const size_t number = (CountTargets ? Targets().size() : 0) + (CountUITargets ? UITargets().size() : 0);
    // The cast keeps the comparison signed, so a negative `Value` isn't turned into a huge
    // unsigned number. With 3 targets and `Value` 2, More and MoreEqual pass and the other kinds
    // fail.
    if (Passes(static_cast<int>(number))) Complete();
}

bool TutorialConditionTargetNumber::Passes(int number) const {
    switch (CheckType) {
        case Kind::Less:
            return number < Value;
        case Kind::More:
            return number > Value;
        case Kind::Equal:
            return number == Value;
        case Kind::LessEqual:
            return number <= Value;
        case Kind::MoreEqual:
            return number >= Value;
    }
    return false;
}

void TutorialStageClickEntity::Describe(TypeBuilder<TutorialStageClickEntity>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/OnEntityClick")
        .Constant("Description", "Ждёт нажатия на любую из целей.")
        .Field("HighPriority", &TutorialStageClickEntity::HighPriority);
}

void TutorialStageClickEntity::Begin() {
    // Without this exit there would be nothing to subscribe to, and the stage would wait forever.
    if (Targets().empty()) return Complete();
    TargetLists().Allow(this, Restrictions::None, StageTargets::Kinds::Entities);
    // Subscribes to each target separately, so one tap on any of them completes the stage. Targets
    // without map data are passed over.
    for (const Ref<EntityBase>& entity : GetTargets()) {
        const auto place = entity->GetData<ComponentMapObjectData>();
        if (!place) continue;
        if (HighPriority) {
            Listen(place->OnSelectFirst, [this](bool isOwn) {
                Complete();
                return isOwn;
            });
        } else {
            CompleteOn(place->OnSelectSecond);
        }
    }
}

// Uses the same key, `this`, that Begin passed to Allow.
void TutorialStageClickEntity::End() { GameCamera::Disallow(this); }

// Calls End as well, so that the permission doesn't outlive a stage destroyed while it waits.
void TutorialStageClickEntity::OnDestroy() {
    TutorialCondition::OnDestroy();
    End();
}

}  // namespace Tolvar::SDK
