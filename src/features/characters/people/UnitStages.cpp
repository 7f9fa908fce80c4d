/*
 * Runs tutorial stages that walk units or change their settings. A walking stage looks for units
 * on its targets in turn, hands each one to the subclass's Send, and puts those that accept on
 * waitList. If it has to wait, a stop handler takes units off the list, and the stage completes
 * when the list is empty. The other stages set one property on the matching components of their
 * targets and complete at once.
 */
#include "characters/people/UnitStages.h"

#include <algorithm>

#include "characters/people/TutorialActionMoveReactor.h"
#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "presentation/behaviours/BezierPath.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/TownUnit.h"

namespace Tolvar::SDK {

namespace {

/// Returns the components of class T on the views of the stage's entity targets and on its object targets.
template<class T>
std::vector<Ref<T>> ComponentsOfTargets(TutorialStage& stage) {
    std::vector<Ref<T>> found;
    const auto add = [&](const Ref<SceneObject>& object) {
        // Targets without a view object or without the component are skipped, so the result can be
        // shorter than the target lists, or empty.
        if (const Ref<T> component = object ? object->Find<T>() : nullptr) found.push_back(component);
    };
    for (const Ref<EntityBase>& entity : stage.GetTargets()) add(entity->ViewGameObject());
    std::ranges::for_each(stage.UITargets(), add);
    return found;
}

}  // namespace

// Moving --------------------------------------------------------------------------------------------------------------

void TutorialActionMoveBase::Describe(TypeBuilder<TutorialActionMoveBase>& type) {
    type.Base<TutorialAction>()
        .Field("FirstTargetOnly", &TutorialActionMoveBase::FirstTargetOnly)
        .Field("WaitForComplete", &TutorialActionMoveBase::WaitForComplete);
}

void TutorialActionMoveBase::Begin() {
    waitList.clear();
    MoveTargets();
    // If no unit was found or each one refused, no stop would ever arrive to complete the stage,
    // so it completes here.
    if (!WaitForComplete || waitList.empty()) return Complete();
    // Subscribing last ignores the stops that end the units' previous walks.
    for (const Ref<Unit>& unit : waitList) {
        subscriptions.Add<&TutorialActionMoveBase::StopChecker>(unit->OnStop, this);
    }
}

void TutorialActionMoveBase::MoveTargets() {
    for (const Ref<EntityBase>& entity : GetTargets()) {
        BeforeMove(*entity);
        // A unit that refuses the walk still counts as found, so with FirstTargetOnly a refusal
        // doesn't pass the turn to the next target.
        if (Move(entity->ViewGameObject()) && FirstTargetOnly) return;
    }
    // With FirstTargetOnly, object targets are reached only when no entity target had a unit. The
    // loop runs over a copy, which stays valid if a move changes the list.
    for (const Ref<SceneObject>& object : std::vector(UITargets())) {
        if (Move(object) && FirstTargetOnly) return;
    }
}

bool TutorialActionMoveBase::Move(const Ref<SceneObject>& object) {
    const Ref<Unit> unit = object ? object->FindBelow<Unit>(Search::All) : nullptr;
    if (!unit) return false;
    if (Send(*unit)) {
        waitList.push_back(unit);
    } else {
        // A unit that refused is not on the wait list, so StopChecker won't report its end.
        AfterMove(*unit);
    }
    return true;
}

// Unsubscribes first, so that a walk started by AfterMove can't lead back here when it stops. The
// erase drops each entry of the unit, even if two targets led to the same one.
void TutorialActionMoveBase::StopChecker(Unit& unit) {
    subscriptions.Remove<&TutorialActionMoveBase::StopChecker>(unit.OnStop, this);
    std::erase(waitList, &unit);
    AfterMove(unit);
    if (waitList.empty()) Complete();
}

void TutorialActionMove::Describe(TypeBuilder<TutorialActionMove>& type) {
    type.Base<TutorialActionMoveBase>()
        .Constant("Name", "Visual/MoveUnit")
        .Field("Target", &TutorialActionMove::Target)
        .Field("AreaSize", &TutorialActionMove::AreaSize);
}

void TutorialActionMove::BeforeMove(EntityBase& entity) {
    if (auto* const reactor = dynamic_cast<TutorialActionMoveReactor*>(&entity)) reactor->TutorialMoveBegin();
}

bool TutorialActionMove::Send(Unit& unit) {
    // Only an AreaSize of exactly zero gives a plain walk to Target. A size of 2 by 0 already
    // makes the unit wander.
    return AreaSize == Vec2() ? unit.Move(Target) : unit.MoveAround(Target, AreaSize, Unit::Space::Parent);
}

void TutorialActionMove::AfterMove(Unit& unit) {
    const Ref<EntityView> view = unit.View();
    // Only the unit is known here, so the reactor is reached through its view. Units without a
    // view, or whose entity is no reactor, are skipped.
    if (auto* const reactor = view ? dynamic_cast<TutorialActionMoveReactor*>(view->Entity().Get()) : nullptr) {
        reactor->TutorialMoveEnd();
    }
}

void TutorialActionMovePath::Describe(TypeBuilder<TutorialActionMovePath>& type) {
    type.Base<TutorialActionMoveBase>()
        .Constant("Name", "Visual/MoveUnitPath")
        .Field("Path", &TutorialActionMovePath::Path);
}

void TutorialActionMovePath::Begin() {
    // Send dereferences Path, so a missing one must be caught before any unit is looked up.
    if (Path) return TutorialActionMoveBase::Begin();
    Log::Error("Path not specified!");
    Complete();
}

bool TutorialActionMovePath::Send(Unit& unit) { return unit.Move(*Path); }

// Settings of units ---------------------------------------------------------------------------------------------------

void TutorialActionReverseUnit::Describe(TypeBuilder<TutorialActionReverseUnit>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Visual/FaceDirection")
        .Field("IsReversed", &TutorialActionReverseUnit::IsReversed);
}

void TutorialActionReverseUnit::Begin() {
    for (const auto& appearance : ComponentsOfTargets<UnitAppearance>(*this)) appearance->SetReverted(IsReversed);
    Complete();
}

void TutorialActionUnitNavigation::Describe(TypeBuilder<TutorialActionUnitNavigation>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/UnitNavigationMode")
        .Field("UseNavigator", &TutorialActionUnitNavigation::UseNavigator);
}

void TutorialActionUnitNavigation::Begin() {
    for (const auto& unit : ComponentsOfTargets<TownUnit>(*this)) unit->MoveAroundWithNavigator = UseNavigator;
    Complete();
}

void TutorialActionUnitSpeed::Describe(TypeBuilder<TutorialActionUnitSpeed>& type) {
    type.Base<TutorialAction>().Constant("Name", "Misc/UnitSetSpeed").Field("Speed", &TutorialActionUnitSpeed::Speed);
}

void TutorialActionUnitSpeed::Begin() {
    for (const auto& unit : ComponentsOfTargets<Unit>(*this)) unit->Speed = Speed;
    Complete();
}

}  // namespace Tolvar::SDK
