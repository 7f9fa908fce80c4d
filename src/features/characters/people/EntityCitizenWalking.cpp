// The parts of EntityCitizen that choose a building, walk to it, and play the animations in between.

#include <algorithm>
#include <ranges>

#include "characters/people/EntityCitizen.h"
#include "core/runtime/Delay.h"
#include "engine/chance/Random.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/Unit.h"
#include "world/map/IOpenLand.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

/// Returns a random point on the outline of a rectangle around the origin that is one cell larger than `size`.
Vec3 PointAroundFootprint(Vec3 size) {
    Random& random = Random::Shared();
    // `along` picks a spot on an edge and `side` picks one of two opposite edges. For a size of 2
    // by 3 the rectangle is 3 by 4, so `along` 0.2 and `side` -0.5 give x 0.6 and z -2 if the edge
    // runs along x.
    const float along = random.Between(-0.5f, 0.5f), side = random.Whole(0, 2) == 0 ? -0.5f : 0.5f;
    const bool isAlongX = random.Whole(0, 2) == 0;
    return {(isAlongX ? along : side) * (size.x + 1), 0, (isAlongX ? side : along) * (size.z + 1)};
}

}  // namespace

// Choosing a building -------------------------------------------------------------------------------------------------

bool EntityCitizen::IsCandidate(const EntityBase& entity) const {
    return std::ranges::count(possibleCategories, entity.EntityData().Category(), &StringHashed::Hash) > 0;
}

std::vector<Ref<EntityBase>>& EntityCitizen::GetTargets(bool rebuild) {
    Ref<EntityCitizen>& holder = targetHolder[catSum];
    // An empty list counts as missing, so this citizen takes over when WhenEntityCreate or Destroy
    // has cleared the holder's list. On a rebuild the former holder's list is emptied first, which
    // leaves one filled list per `catSum`.
    if (holder && !rebuild && !holder->targets.empty()) return holder->targets;
    if (holder) holder->targets.clear();
    holder = this;
    targets = PlayerEntities::Current()->FindAll([this](const EntityBase& entity) { return IsCandidate(entity); });
    return targets;
}

void EntityCitizen::WhenEntityCreate(const EntityBase& entity) {
    if (!targets.empty() && IsCandidate(entity)) targets.clear();  // Only the holder's list has entries.
}

Ref<EntityBase> EntityCitizen::GetTarget(const Ref<EntityBase>& current) {
    // The first round uses the shared list as it is. The second searches the registry again, for
    // the case that no listed building still exists, is free and stands on open land. Null means
    // that the new search found none either.
    for (const bool rebuild : {false, true}) {
        std::vector<Ref<EntityBase>>& candidates = GetTargets(rebuild);
        Random::Shared().Shuffle(candidates);
        for (const Ref<EntityBase>& building : candidates | std::views::reverse) {
            if (!building || building->IsDestroyed() || building == current) continue;
            if (!building->CitizenTargetIsBusy() && OpenLand::IsOpen(building->Position())) return building;
        }
    }
    return nullptr;
}

void EntityCitizen::SetTarget(const Ref<EntityBase>& building) {
    // Going from A to null keeps A busy in `targetPrevious`, and the next building B then releases
    // A. Going straight from A to B releases A at once.
    if (building == target) return;
    if (target) targetPrevious = target;
    target = building;
    if (!target) return;
    // It is forgotten once released, because another citizen may then mark it.
    if (const Ref<EntityBase> released = std::exchange(targetPrevious, {})) released->SetCitizenTargetIsBusy(false);
    // Marking comes last because `building` can be the one just released: after A, null, A, the
    // opposite order would leave A free while it is the target.
    target->SetCitizenTargetIsBusy(true);
}

// Walking -------------------------------------------------------------------------------------------------------------

void EntityCitizen::OnViewEnable() {
    StartMoving();
    ViewGameObject()->SetLayer(LayersManager::clickerLayer());
}

void EntityCitizen::StartMoving() {
    if (unit && !unit->IsMoving()) StartMoving(target);
}

void EntityCitizen::StartMoving(Ref<EntityBase> destination) {
    constexpr double SecondsToRetry = 0.5;
    if (!unit || CurrentEntityState() == EntityState::IDLE) return;
    SetTarget(destination ? destination : GetTarget(target));
    ApplyOnStop();
    if (!target) {
        unit->MoveAround(ViewObjectWorldPosition(), {2, 2});
    } else if (!unit->Move(RouteToTarget())) {
        Delay::CallIn(Action(this, [this] { StartMoving(); }), SecondsToRetry, this);
    }
    if (!quests.empty() && ViewObject()) RemindOfQuest();
}

// A citizen with a quest stays outside, where the player can tap it.
std::vector<Vec3> EntityCitizen::RouteToTarget() const {
    const Ref<ComponentMapObjectData> site = target->GetData<ComponentMapObjectData>();
    if (site && site->GotEntrance()) {
        if (!quests.empty()) return {site->PreEntrancePosition()};
        return {site->PreEntrancePosition(), site->EntrancePosition()};
    }
    return {target->Position() + (site && !quests.empty() ? PointAroundFootprint(site->MapSize()) : Vec3())};
}

void EntityCitizen::StopMoving() {
    // Hello and Joy end with StartMoving, so one left running would set the citizen walking again.
    pauseRoutine.Stop();
    Delay::CancelCallIn(this);  // a refused move would be tried again
    // The listeners go before the unit is stopped, so a stop forced here is not taken for an
    // arrival, which would start a greeting or queue EnterBuilding.
    DisapplyOnStop();
    EntityNPC::StopMoving();
}

void EntityCitizen::TutorialMoveEnd() {
    if (CurrentEntityState() != EntityState::IDLE) StartMoving();
}

void EntityCitizen::CancelMoving(const SceneObject& dragged) {
    if (target && target->ViewGameObject() == &dragged) StartMoving();
}

void EntityCitizen::OnStop(Unit& stopped) {
    constexpr int SecondsAtDoor = 2;
    if (stopped.IsMoving()) return;
    EntityNPC::OnStop(stopped);
    if (quests.empty()) {
        Delay::CallInQueueAt(Deadline::In(SecondsAtDoor), Bind<&EntityCitizen::EnterBuilding>(this), this);
        return;
    }
    // The building stays busy until the next one is chosen, so GetTarget, called after the
    // greeting, passes over it and the citizen moves on to another.
    SetTarget(nullptr);
    const auto& idle = stopped.Appearance()->IdleAnimationStates();
    PlayHello(idle.empty() ? StringHashed() : Random::Shared().Pick(idle).name);
}

// Inside a building ---------------------------------------------------------------------------------------------------

void EntityCitizen::EnterBuilding() {
    // The call comes 2 seconds after the stop, and by then the citizen may be walking again, be
    // IDLE or have lost its view.
    if (!unit || unit->IsMoving() || CurrentEntityState() == EntityState::IDLE) return;
    // Without a target, the citizen rests in the open, and a building may be free by now. A citizen with a quest stays
    // outside, where the player can tap it.
    if (!target || !quests.empty()) return StartMoving();
    ViewObjectDestroy();
    // The routine runs on the player because the view is gone while the citizen is inside.
    if (!moveOutTimer.IsRunning()) moveOutTimer = Player()->Start(ExitBuildingTimer());
}

Routine<> EntityCitizen::ExitBuildingTimer() {
    co_await Seconds(Random::Shared().Between(9, 20));
    const IMapObject* const dragged = Map::DraggedObject();
    const bool isTargetInPlace = target && (dragged == nullptr || target->ViewGameObject() != &dragged->GetObject());
    if (isTargetInPlace && !ViewObject()) {
        const Ref<ComponentMapObjectData> site = target->GetData<ComponentMapObjectData>();
        // The place is read after the wait, since the building may have been moved meanwhile. It
        // is set before ViewObjectCreate, because ViewObjectInstantiate puts the new view there.
        SetViewObjectWorldPosition(site && site->GotEntrance() ? site->PreEntrancePosition() : target->Position());
    }
    ViewObjectCreate();
}

// Animations ----------------------------------------------------------------------------------------------------------

void EntityCitizen::PlayHello(const StringHashed& animation) {
    if (!ViewObject() || !ViewGameObject()->IsActiveInScene()) return;
    pauseRoutine.Stop();
    pauseRoutine = ViewObject()->Start(Hello(animation));
}

// `animation` is taken by value because the coroutine can outlive the caller's argument once it
// waits.
Routine<> EntityCitizen::Hello(StringHashed animation) {
    if (!unit) co_return;
    if (animation.IsDefined()) unit->Appearance()->TriggerState(animation.Hash());
    co_await unit->Appearance()->WaitForAnim();
    StartMoving();
}

void EntityCitizen::PlayJoy() {
    if (!ViewObject()) return;
    StopMoving();
    pauseRoutine = ViewObject()->Start(Joy());
}

Routine<> EntityCitizen::Joy() {
    if (unit && !joyAnims.empty()) unit->Appearance()->TriggerState(Random::Shared().Pick(joyAnims).Hash());
    // The pause lasts 5 seconds whether or not an animation was triggered.
    co_await Seconds(5);
    StartMoving();
}

}  // namespace Tolvar::SDK
