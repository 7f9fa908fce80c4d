/*
 * Decides when a customer may come, hands it its request and keeps its place in CustomerSpawner in
 * step with both. OnTimer, reached through the delay queue, GiveQuests or a newly unlocked
 * QuestRequired, starts a visit by changing the state to MOVE_IN, and the handling of the QUEST
 * state later calls GenerateQuest. CompleteQuest sets the next deadline, gives back the place and
 * sends the customer off. The deadline in nextTimer outlives the queued call, so that call can be
 * removed and queued again without changing the wait.
 */
#include "town/visitors/EntityCustomer.h"

#include <cmath>

#include "core/data/JSONHelper.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/chance/Random.h"
#include "engine/log/Log.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/views/ComponentAnimator.h"
#include "items/tasks/Tasks.h"
#include "player/profile/Player.h"
#include "town/visitors/CustomerSpawner.h"
#include "units/walking/UnitPathPosition.h"

namespace Tolvar::SDK {

void EntityCustomer::Describe(TypeBuilder<EntityCustomer>& type) {
    type.Name("EntityCustomer")
        .Base<EntityNPC>()
        .Field("generator", &EntityCustomer::generator)
        .Field("AwayInvisible", &EntityCustomer::AwayInvisible)
        .Field("ShowRequired", &EntityCustomer::ShowRequired)
        .Field("QuestRequired", &EntityCustomer::QuestRequired);
}

void EntityCustomer::Init() {
    EntityNPC::Init();
    anim = GetData<ComponentAnimatorData>();
    if (map()) map()->FocusOnTap = false;
    // Only a condition that Init doesn't find fulfilled is worth waiting for. The callback leaves
    // an existing view alone, and the puff is shown only if a new one was made.
    if (ShowRequired && !ShowRequired->Init(Player())) {
        subscriptions.Add(ShowRequired->OnUnlocked(), this, [this] {
            if (Player()->Loaded() && !ViewObject() && ViewObjectCreate()) PlayPuff();
        });
    }
    if (QuestRequired && !QuestRequired->Init(Player())) {
        subscriptions.Add(QuestRequired->OnUnlocked(), this, [this] {
            if (Player()->Loaded()) OnTimer();
        });
    }
}

void EntityCustomer::Destroy(EntityDestruction destruction) {
    if (IsDestroyed()) return;
    // Keeps the object alive to the end of the function, even if EntityNPC::Destroy lets go of the
    // last other reference.
    const Shared self(this);
    subscriptions.Clear();
    if (ShowRequired) ShowRequired->Unsubscribe();
    if (QuestRequired) QuestRequired->Unsubscribe();
    EntityNPC::Destroy(destruction);
    StopTimer();
    if (!destruction.isClearing) CustomerSpawner::FreePosition(*this, CustomerSpawner::PoolUse::Free);
}

// The request ---------------------------------------------------------------------------------------------------------

Ref<TaskData> EntityCustomer::GetTaskGenerator() const { return TaskDatabase::GetGenerator(generator); }

bool EntityCustomer::IsWaitingForQuest() const {
    const bool isWaiting = CurrentEntityState() == EntityState::QUEST || CurrentEntityState() == EntityState::ATTACK;
    return isWaiting && Quest() && CustomerSpawner::IsActive(*this);
}

// A customer who already has a place passes without asking for another, so one who walked in still
// passes on reaching QUEST.
bool EntityCustomer::CanTakeQuest() const {
    return nextTimer.IsOver() && (!QuestRequired || QuestRequired->IsUnlocked()) &&
           Player() == SDK::Player::Current() &&
           (CustomerSpawner::IsActive(*this) ||
            CustomerSpawner::CanTakePosition(*this, CustomerSpawner::PoolUse::Counted));
}

// Each customer who comes changes the pool, which calls this function again, so each step checks the conditions.
void EntityCustomer::GiveQuests() {
    if (!SDK::Player::IsAtHome() || !SDK::Player::Current()->Loaded()) return;
    std::vector<Ref<EntityCustomer>> customers = PlayerEntities::Current()->FindAll<EntityCustomer>();
    Random::Shared().Shuffle(customers);
    for (const Ref<EntityCustomer>& customer : customers) {
        // CanMove is false in ATTACK, so a customer who stands with a request isn't made to walk
        // in.
        if (customer && customer->CanTakeQuest() && customer->CanMove()) customer->OnTimer();
    }
}

void EntityCustomer::GenerateQuest() {
    if (!CanTakeQuest()) return;
    DropQuest();
    if (!GetTaskGenerator()) return Log::Error("[EntityCustomer: {}] Task Generator is null!", Name());
    SetQuest(Tasks::Get(Player())->AddQuest(GetTaskGenerator()));
    CustomerSpawner::TakePosition(*this, CustomerSpawner::PoolUse::Counted);
}

void EntityCustomer::DropQuest() {
    CancelQuest();
    SetQuest(nullptr);
}

void EntityCustomer::GiveQuest(const Shared<QuestInfo>&) {
    const bool isStanding = CurrentEntityState() == EntityState::STATIC || CurrentEntityState() == EntityState::IDLE;
    StopTimer();
    StopMoving();
    nextTimer = {};
    if (map()) map()->IsClickableReset(this);
    if (CustomerSpawner::CurrentQuestPool() == 0) CustomerSpawner::SetCurrentQuestPool(1);
    // WaitWithQuest makes a request only if there is none, so the old one has to go before the
    // state changes.
    DropQuest();
    StateChange(isStanding ? EntityState::ATTACK : EntityState::QUEST);
}

void EntityCustomer::CompleteQuest(const Shared<QuestInfo>& quest, bool isCanceled) {
    // StartTimer queues nothing without a deadline, so that is set first. With a view, the state
    // change below removes the queued call again, and StayAway queues it anew for the same
    // deadline.
    ResetTimer();
    StartTimer();
    EntityNPC::CompleteQuest(quest, isCanceled);
    CustomerSpawner::FreePosition(*this, CustomerSpawner::PoolUse::Free);
    StateChange(CurrentEntityState() == EntityState::ATTACK ? EntityState::IDLE : EntityState::MOVE_OUT);
}

// The timer -----------------------------------------------------------------------------------------------------------

int EntityCustomer::QuestWaitTime() {
    // A quarter of the cooldown, rounded to the nearest whole number, with halves going to the
    // even one by default: 180 gives 45, and 90 gives 22.5 and so 22.
    return static_cast<int>(std::nearbyint(CustomerSpawner::QuestPoolCooldown() * 0.25));
}

void EntityCustomer::ResetTimer() { nextTimer = Deadline::In(QuestWaitTime()); }

void EntityCustomer::StartTimer() {
    if (nextTimer.IsSet()) {
        Delay::CallInQueueAt(nextTimer, Bind<&EntityCustomer::OnTimer>(this), this, Delay::Conditions());
    }
}

void EntityCustomer::StopTimer() { Delay::RemoveQueue(this); }

// A customer who cannot get a request stays where it is until the pool changes.
void EntityCustomer::OnTimer() {
    if (CustomerSpawner::IsActive(*this) || !CanTakeQuest()) return;
    // Only a customer without a view is moved to a random point of walkPath; a visible one sets
    // off from where it is, so it doesn't jump.
    const Ref<UnitPathPosition> start = walkPath && !ViewObject() ? walkPath->GetRandom() : nullptr;
    if (start) SetViewObjectWorldPosition(start->GetRandomPoint());
    // The state changes before the view is made because ViewObjectInstantiate returns null for an
    // invisible customer who is still AWAY.
    StateChange(EntityState::MOVE_IN);
    ViewObjectCreate();
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityCustomer::Serialize() {
    const Shared<JsonObject> saved = EntityNPC::Serialize();
    if (nextTimer.IsRunning()) saved->Set("nxt", nextTimer.End());
    return saved;
}

void EntityCustomer::Deserialize(const Shared<JsonObject>& saved) {
    using enum CustomerSpawner::PoolUse;
    // The versions that saved a single "qst" didn't count it in the saved pool.
    const bool isLegacy = saved->Get("qst").Map() != nullptr;
    nextTimer = Deadline(isLegacy ? Clocks::time : JSONHelper::Get(saved, "nxt", Clocks::time));
    EntityNPC::Deserialize(saved);
    saved->Remove("qst");
    if (!Quest()) return;
    // A restored request needs a place as well. If none is left, the request is dropped, so
    // loading can't overfill the pool.
    if (!CustomerSpawner::CanTakePosition(*this, Free)) return DropQuest();
    CustomerSpawner::TakePosition(*this, isLegacy ? Free : Counted);
}

}  // namespace Tolvar::SDK
