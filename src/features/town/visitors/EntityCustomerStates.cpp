// The parts of EntityCustomer that react to its states, and walk and animate it.

#include "core/runtime/Effects.h"
#include "engine/chance/Random.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/views/ComponentAnimator.h"
#include "items/tasks/Tasks.h"
#include "player/profile/Player.h"
#include "presentation/sound/Sound.h"
#include "town/visitors/CustomerSpawner.h"
#include "town/visitors/EntityCustomer.h"
#include "units/walking/TownUnit.h"
#include "units/walking/UnitPathPosition.h"

namespace Tolvar::SDK {

// The view ------------------------------------------------------------------------------------------------------------

Ref<SceneObject> EntityCustomer::ViewObjectInstantiate(const SDK::EntityData& shown) {
    if (Player() != SDK::Player::Active() || (ShowRequired && !ShowRequired->IsUnlocked())) return nullptr;
    if (CurrentEntityState() == EntityState::AWAY && AwayInvisible) return nullptr;
    if (CurrentEntityState() == EntityState::MOVE_IN && !CanTakeQuest()) {
        // Going back to AWAY reaches StayAway, which queues the timer even without a view, so the
        // customer can try again later.
        StateChange(EntityState::AWAY);
        return nullptr;
    }
    return EntityNPC::ViewObjectInstantiate(shown);
}

// A customer who has a request or is coming for one keeps the place, for example while the player visits a friend.
void EntityCustomer::OnViewDisable() {
    animation.Stop();
    EntityNPC::OnViewDisable();
    // A destroyed customer is skipped because Destroy decides itself, by isClearing, whether to
    // free the place.
    if (Quest() || CurrentEntityState() == EntityState::MOVE_IN || IsDestroyed()) return;
    CustomerSpawner::FreePosition(*this, CustomerSpawner::PoolUse::Free);
}

// States --------------------------------------------------------------------------------------------------------------

EntityState EntityCustomer::OnStateChanged(EntityState requested) {
    using enum EntityState;
    if (!ViewObject()) return requested;
    // NONE leaves the choice to the customer. While initializing, it takes up QUEST or AWAY at
    // once; later it has to walk there, so the same choice gives MOVE_IN or MOVE_OUT_SAD.
    if (requested == NONE) {
        if (Quest() || CanTakeQuest()) return IsInitializing() ? QUEST : MOVE_IN;
        return IsInitializing() ? AWAY : MOVE_OUT_SAD;
    }
    const bool needsPlace = requested == QUEST || requested == MOVE_IN;
    if (!needsPlace || CustomerSpawner::IsActive(*this) || CanTakeQuest()) return requested;
    // Without a place, a customer who is AWAY stays so, and one in another state, for example
    // MOVE_IN when QUEST is requested, walks off as MOVE_OUT_SAD.
    return CurrentEntityState() == AWAY ? AWAY : MOVE_OUT_SAD;
}

void EntityCustomer::OnAfterStateChanged(EntityState from, EntityState to) {
    using enum EntityState;
    // AWAY comes before the view check because a customer without a view needs the timer to
    // return. In the other states, a visible customer has its queued call removed.
    if (to == AWAY) return StayAway();
    if (!ViewObject()) return;
    StopTimer();
    animation.Stop();
    if (to == IDLE || to == STATIC) return StandStill();
    if (to == MOVE || to == QUEST) return WaitWithQuest(from);
    if (to == ATTACK) return StandWithQuest();
    if (to == MOVE_IN) return WalkIn();
    // Only the step from QUEST to MOVE_OUT counts as happy; a customer turned back from MOVE_IN
    // just walks off.
    if (to == MOVE_OUT || to == MOVE_OUT_SAD) WalkOut(from == QUEST && to == MOVE_OUT);
}

void EntityCustomer::StandStill() {
    DropQuest();
    SetBusyWalking(false);
    EnabledLocalAvoidance(false);
    StopMoving();
}

void EntityCustomer::WaitWithQuest(EntityState from) {
    if (!Quest()) GenerateQuest();
    SetBusyWalking(false);
    EnabledLocalAvoidance(true);
    Ref<UnitPathPosition> place;
    if (IsInitializing() && questPath && !questPath->Nodes().empty()) {
        // A customer who appears already waiting is put at one of the least used points, so that
        // those who appear together spread out over questPath.
        const UnitPath::Places free = questPath->GetLeastUsers();
        place = Random::Shared().Pick(free);
        SetViewObjectWorldPosition(place->GetRandomPoint());
    }
    Wander(questPath, place);
    if (place) unit->SetUsedPoint(place);
    // The bell and the event mark an arrival: going from MOVE_IN to QUEST raises them, going from
    // MOVE to QUEST doesn't, unless the customer is initializing.
    if (from != EntityState::AWAY && from != EntityState::MOVE_IN && !IsInitializing()) return;
    Sound::Play("bell");
    OnArrived.Raise(*this);
}

void EntityCustomer::StandWithQuest() {
    // StandStill drops the current request, so it must run before the new one is added.
    // CanTakeQuest isn't asked here, which lets GiveQuest work whatever the timer and the pool
    // say.
    StandStill();
    SetQuest(Tasks::Get(Player())->AddQuest(GetTaskGenerator()));
    CustomerSpawner::TakePosition(*this, CustomerSpawner::PoolUse::Free);
    OnArrived.Raise(*this);
    RemindOfQuest();
}

void EntityCustomer::StayAway() {
    StartTimer();
    DropQuest();
    if (!ViewObject()) return;
    if (IsInitializing()) {
        const Ref<UnitPathPosition> place = walkPath ? walkPath->GetRandom() : nullptr;
        if (place) SetViewObjectWorldPosition(place->GetRandomPoint());
        // Only a customer who is initializing has to be sent along walkPath here; one who walked
        // out is already on it.
        if (!AwayInvisible) Wander(walkPath, place);
    }
    if (!AwayInvisible) return;
    if (!IsInitializing()) PlayPuff();
    ViewObjectDestroy();
}

void EntityCustomer::WalkIn() {
    if (IsInitializing()) PlayPuff();
    // The place is taken at the start of the walk and not on arrival, so that it can't go to
    // someone else in the meantime.
    CustomerSpawner::TakePosition(*this, CustomerSpawner::PoolUse::Counted);
    SetBusyWalking(true);
    EnabledLocalAvoidance(false);
    Wander(questPath);
}

void EntityCustomer::WalkOut(bool isHappy) {
    DropQuest();
    SetBusyWalking(true);
    EnabledLocalAvoidance(false);
    // The happy branch needs no Wander because Animate ends with StartMoving, which picks walkPath
    // in MOVE_OUT.
    isHappy ? PlayHappy() : Wander(walkPath);
}

// Walking -------------------------------------------------------------------------------------------------------------

void EntityCustomer::SetPath(Shared<UnitPath> whileWaiting, Shared<UnitPath> whileAway) {
    questPath = std::move(whileWaiting);
    walkPath = std::move(whileAway);
}

// A customer on the way in or out takes no taps.
void EntityCustomer::SetBusyWalking(bool isBusy) {
    constexpr uint8_t ClickPriority = 5;
    if (map()) isBusy ? map()->IsClickableSet(this, false, ClickPriority) : map()->IsClickableReset(this);
}

void EntityCustomer::EnabledLocalAvoidance(bool isOn) const {
    // The setter takes the opposite sense, hence the negation. A unit that isn't a TownUnit is
    // left alone.
    if (auto* const walker = dynamic_cast<TownUnit*>(unit.Get())) walker->SetLocalAvoidaneDisabled(!isOn);
}

void EntityCustomer::Wander(const Shared<UnitPath>& path, const Ref<UnitPathPosition>& first) const {
    if (unit && path) unit->MoveAround(path, first);
}

bool EntityCustomer::CanMove() const { return EntityNPC::CanMove() && CurrentEntityState() != EntityState::ATTACK; }

void EntityCustomer::StartMoving() {
    using enum EntityState;
    if (!unit || unit->IsMoving() || !CanMove()) return;
    const EntityState now = CurrentEntityState();
    if (now == QUEST || now == MOVE_IN) Wander(questPath);
    if (now == AWAY || now == MOVE_OUT || now == MOVE_OUT_SAD) Wander(walkPath);
}

void EntityCustomer::OnStop(Unit& stopped) {
    using enum EntityState;
    const auto isOn = [this](const Shared<UnitPath>& path) { return path && path->GetOverlapping(Position()); };
    // The state is read once, so a change to QUEST in the next line doesn't affect the check after
    // it. A stop away from the path leaves the state as it is.
    const EntityState now = CurrentEntityState();
    if (now == MOVE_IN && isOn(questPath)) StateChange(QUEST);
    if ((now == MOVE_OUT || now == MOVE_OUT_SAD) && isOn(walkPath)) StateChange(AWAY);
    if (!CanMove()) StopMoving();
    EntityNPC::OnStop(stopped);
}

// Animations ----------------------------------------------------------------------------------------------------------

void EntityCustomer::PlayPuff() const { Effects::PlayPuff(Position() + Up * (map() ? map()->MapSize().y / 2 : 0)); }

void EntityCustomer::PlayAnimation(const char* name) {
    if (ViewObject() && ViewGameObject()->IsActiveInScene()) ViewObject()->Restart(animation, Animate(name));
}

// The routine keeps `name` as a pointer across its waits, so the text must outlive it, as a string
// literal does.
Routine<> EntityCustomer::Animate(const char* name) {
    co_await Frame();
    StopMoving();
    co_await Frame();
    if (anim) anim->SwitchToState(std::string_view(name));
    co_await Frame();
    // Waits for the rest of the current run and the length of two more: an animation of 2 seconds
    // that has just begun gives 2 + 2 * 2 = 6 seconds.
    if (anim) co_await Seconds(anim->TimeTillAnimationEnd() + 2 * anim->AnimationLength());
    StartMoving();
}

}  // namespace Tolvar::SDK
