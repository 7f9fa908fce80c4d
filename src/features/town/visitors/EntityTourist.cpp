/*
 * Walks a tourist from sight to sight while the request is open, and then to the airport.
 * StartMoving picks a sight and sends the unit there, OnStop answers the arrival with an idle
 * animation, and Hello ends by calling StartMoving again. CompleteQuest breaks this loop: the
 * tourist cheers in Joy, changes to MOVE_OUT and is destroyed at its next stop. The sight in
 * `claimed` is marked as busy, which keeps other tourists from choosing it, so it has to be freed
 * on every change of sight and on destruction.
 */
#include "town/visitors/EntityTourist.h"

#include <algorithm>

#include "core/runtime/Delay.h"
#include "core/runtime/Effects.h"
#include "engine/chance/Random.h"
#include "engine/navigation/Navigation.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "items/tasks/Tasks.h"
#include "player/profile/Player.h"
#include "town/transport/EntityAirport.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/Unit.h"
#include "world/map/IOpenLand.h"

namespace Tolvar::SDK {

namespace {

Vec3 ViewpointOf(EntityBase& sight) {
    if (auto* const chooser = dynamic_cast<ITouristSight*>(&sight)) return chooser->GetPositionNear();
    const auto site = sight.GetData<ComponentMapObjectData>();
    if (!site || site->GotEntrance()) return site ? site->PreEntrancePosition() : sight.Position();
    // The middle of a building can't be reached, and the player doesn't see who stands behind it. The camera looks
    // toward +x and +z.
    constexpr float Reach = 4;
    // The point lies half a unit beyond the corner nearest the camera. A sight at (10, 0, 20) that
    // measures 4 by 6 gives (10 - 2.5, 0, 20 - 3.5) = (7.5, 0, 16.5). If nothing walkable is
    // within Reach, the sight's own position is used.
    const Vec3 size = site->MapSize(), front = sight.Position() - Vec3{size.x + 1, 0, size.z + 1} / 2;
    return Navigation::Nearest(front, Reach).value_or(sight.Position());
}

}  // namespace

void EntityTourist::Describe(TypeBuilder<EntityTourist>& type) {
    type.Name("EntityTourist")
        .Base<EntityNPC>()
        .Field("possibleCategories", &EntityTourist::possibleCategories)
        .Field("generatorId", &EntityTourist::generatorId)
        .Field("joyAnim", &EntityTourist::joyAnim);
}

void EntityTourist::Destroy(EntityDestruction destruction) {
    const Shared self(this);
    EntityNPC::Destroy(destruction);
    Delay::CancelCallIn(this);
    // Without this, the sight would stay busy for the other tourists after this one is gone.
    FreeSight();
}

Shared<JsonObject> EntityTourist::Serialize() {
    return CurrentEntityState() == EntityState::QUEST ? EntityNPC::Serialize() : nullptr;
}

// States --------------------------------------------------------------------------------------------------------------

void EntityTourist::OnViewEnable() {
    targets = Controller()->FindAll([this](const EntityBase& entity) {
        return std::ranges::count(possibleCategories, entity.EntityData().Category(), &StringHashed::Hash) > 0;
    });
    // OnAfterStateChanged ignores changes made while initializing, so the current state is acted
    // on here, once the targets are known.
    RefreshState(CurrentEntityState());
    EntityNPC::OnViewEnable();
}

void EntityTourist::OnViewDisable() {
    pauseRoutine.Stop();
    EntityNPC::OnViewDisable();
}

void EntityTourist::OnAfterStateChanged(EntityState, EntityState to) {
    if (!IsInitializing()) RefreshState(to);
}

void EntityTourist::RefreshState(EntityState current) {
    if (!ViewObject() || !unit) return;
    if (current == EntityState::MOVE_OUT) {
        pauseRoutine.Stop();
        // Without an airport the destination is null, so the tourist heads for a free sight
        // instead and disappears there.
        StartMoving(Controller()->FindFirst<EntityAirport>());
    } else if (current == EntityState::QUEST) {
        // OnViewDisable stops the cheering, so a served tourist who is shown again starts it anew
        // and still gets to MOVE_OUT.
        if (isServed) return PlayJoy();
        Quest() ? StartMoving() : TakeQuest();
    }
}

// The request ---------------------------------------------------------------------------------------------------------

Ref<TaskData> EntityTourist::GetTaskGenerator() const { return TaskDatabase::GetGenerator(generatorId); }

void EntityTourist::TakeQuest() {
    CancelQuest();
    // The request is set before the state, so that RefreshState finds it and doesn't call
    // TakeQuest a second time.
    SetQuest(Tasks::Get(Player())->AddQuest(GetTaskGenerator()));
    if (CurrentEntityState() != EntityState::QUEST) StateChange(EntityState::QUEST);
    if (Quest()) StartMoving();
}

void EntityTourist::CompleteQuest(const Shared<QuestInfo>& quest, bool isCanceled) {
    EntityNPC::CompleteQuest(quest, isCanceled);
    isServed = true;
    SetTemporary(true);  // A tourist saved while cheering would get a second request.
    if (isCanceled || !ViewObject()) return StateChange(EntityState::MOVE_OUT);
    PlayJoy();
}

// Sights --------------------------------------------------------------------------------------------------------------

void EntityTourist::SetTarget(const Ref<EntityBase>& sight) {
    target = sight;
    if (!sight || sight == claimed) return;
    FreeSight();
    claimed = sight;
    claimed->SetCitizenTargetIsBusy(true);
}

void EntityTourist::FreeSight() {
    const Ref<EntityBase> sight = std::exchange(claimed, {});
    if (sight && !sight->IsDestroyed()) sight->SetCitizenTargetIsBusy(false);
}

Ref<EntityBase> EntityTourist::GetTarget(const Ref<EntityBase>& current) {
    // The first match after a shuffle is a random choice. After a stop, `current` is null, and the
    // sight just visited is passed over because its claim still marks it as busy.
    Random::Shared().Shuffle(targets);
    const auto found = std::ranges::find_if(targets, [&](const Ref<EntityBase>& sight) {
        return sight && !sight->IsDestroyed() && sight != current && !sight->CitizenTargetIsBusy() &&
               OpenLand::IsOpen(sight->Position());
    });
    return found != targets.end() ? *found : nullptr;
}

// Walking -------------------------------------------------------------------------------------------------------------

void EntityTourist::StartMoving() {
    if (unit && !unit->IsMoving()) StartMoving(target);
}

void EntityTourist::StartMoving(Ref<EntityBase> destination) {
    constexpr double SecondsToRetry = 0.5;
    if (!unit || CurrentEntityState() == EntityState::IDLE) return;
    SetTarget(destination ? destination : GetTarget(target));
    ApplyOnStop();
    if (!target) {
        unit->MoveAround(Position(), {2, 2});
    } else if (!unit->Move(ViewpointOf(*target))) {
        // The retry calls StartMoving without an argument, which keeps the same target and does
        // nothing if the unit is walking by then.
        Delay::CallIn(Action(this, [this] { StartMoving(); }), SecondsToRetry, this);
    }
    if (Quest()) RemindOfQuest();
}

void EntityTourist::StopMoving() {
    pauseRoutine.Stop();
    Delay::CancelCallIn(this);  // a refused move would be tried again
    DisapplyOnStop();
    EntityNPC::StopMoving();
}

void EntityTourist::OnStop(Unit& stopped) {
    EntityNPC::OnStop(stopped);
    if (IsCompleted()) return Leave();
    if (CurrentEntityState() != EntityState::QUEST) return;
    SetTarget(nullptr);
    const auto& idle = stopped.Appearance()->IdleAnimationStates();
    // Without idle animations an undefined name is passed on; Hello then triggers nothing but
    // still leads to the next sight.
    PlayHello(idle.empty() ? StringHashed() : Random::Shared().Pick(idle).name);
}

void EntityTourist::Leave() {
    Effects::PlayPuff(Position());
    Destroy();
}

// Animations ----------------------------------------------------------------------------------------------------------

void EntityTourist::PlayHello(const StringHashed& animation) {
    if (ViewObject() && ViewGameObject()->IsActiveInScene()) ViewObject()->Restart(pauseRoutine, Hello(animation));
}

// Takes the name by value because a reference might no longer be valid after the first wait.
Routine<> EntityTourist::Hello(StringHashed animation) {
    if (animation.IsDefined()) unit->Appearance()->TriggerState(animation.Hash());
    co_await Frame();  // The unit is still reporting its stop.
    co_await unit->Appearance()->WaitForAnim();
    StartMoving();
}

void EntityTourist::PlayJoy() {
    if (!ViewObject()) return;
    StopMoving();
    pauseRoutine = ViewObject()->Start(Joy());
}

Routine<> EntityTourist::Joy() {
    constexpr double SecondsOfJoy = 5;
    unit->Appearance()->TriggerState(joyAnim.Hash());
    co_await Seconds(SecondsOfJoy);
    // Cleared before the state changes, because RefreshState stops pauseRoutine on MOVE_OUT and
    // would otherwise stop this routine from within.
    pauseRoutine = {};
    StateChange(EntityState::MOVE_OUT);
}

}  // namespace Tolvar::SDK
