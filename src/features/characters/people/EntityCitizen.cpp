/*
 * Hands out quests to citizens and ties a citizen's state to its walking. After a profile load,
 * OfferQuests lets the citizens take quests in random order. Later, the end of a quest calls
 * StartTimer, and DoTimer gives one quest per deadline to a random citizen that can take it. A
 * citizen with a quest is listed in `customers` until CompleteQuest takes it out. That list,
 * `nextTimer` and `timer` are static, so all citizens share one limit and one clock.
 */
#include "characters/people/EntityCitizen.h"

#include <algorithm>

#include "core/extensions/FlagScope.h"
#include "core/runtime/Delay.h"
#include "engine/chance/Random.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "items/tasks/TaskDatabase.h"
#include "items/tasks/Tasks.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void EntityCitizen::Describe(TypeBuilder<EntityCitizen>& type) {
    type.Name("EntityCitizen")
        .Base<EntityNPC>()
        .Field("generators", &EntityCitizen::generatorIds)
        .Field("joyAnims", &EntityCitizen::joyAnims)
        .Field("possibleCategories", &EntityCitizen::possibleCategories);
}

void EntityCitizen::SubscribeEvents() {
    SDK::Player::OnBeforeLoad.Add<&EntityCitizen::StopTimer>();
    SDK::Player::OnAfterLoaded.Add<&EntityCitizen::OfferQuests>();
}

void EntityCitizen::Reset() {
    StopTimer();
    customers.clear();
    targetHolder.clear();
}

void EntityCitizen::Init() {
    constexpr uint8_t ClickPriority = 5;
    EntityNPC::Init();
    SetTemporary(true);
    if (map()) map()->IsClickableSet(this, true, ClickPriority);
    for (const int id : generatorIds) generators.push_back(TaskDatabase::GetGenerator(id));
    // Addition ignores the order, so citizens that list the same categories in a different order
    // get the same sum and share one list of buildings.
    for (const StringHashed& category : possibleCategories) catSum += static_cast<uint32_t>(category.Hash());
    subscriptions.Add<&EntityCitizen::WhenEntityCreate>(OnEntityCreate, this);
    subscriptions.Add(Map::OnDragCellProgress, this,
                      [this](const Map::DragProgress& drag) { CancelMoving(drag.object.GetObject()); });
}

void EntityCitizen::Destroy(EntityDestruction destruction) {
    moveOutTimer.Stop();
    pauseRoutine.Stop();
    Delay::RemoveQueue(this);
    Delay::CancelCallIn(this);
    subscriptions.Clear();
    std::erase(customers, this);
    targets.clear();
    // Both are released, since SetTarget(nullptr) moves a building to `targetPrevious` and leaves
    // it marked. GetTarget would skip a building left busy here for the other citizens too.
    for (const Ref<EntityBase>& building : {std::exchange(target, {}), std::exchange(targetPrevious, {})}) {
        if (building && !building->IsDestroyed()) building->SetCitizenTargetIsBusy(false);
    }
    EntityNPC::Destroy(destruction);
}

void EntityCitizen::OnAfterStateChanged(EntityState, EntityState to) {
    if (!ViewObject() || IsInitializing()) return;
    if (to == EntityState::IDLE) {
        StopMoving();
        TryRejectQuest();
    } else {
        StartMoving();
        if (Player()->Loaded()) TakeQuest();
    }
}

// Quests --------------------------------------------------------------------------------------------------------------

bool EntityCitizen::CanTakeQuest() const {
    return CurrentEntityState() != EntityState::IDLE && quests.empty() && customers.size() < MaxCustomers &&
           std::ranges::count(customers, this, &Ref<EntityCitizen>::Get) == 0 && Player() == SDK::Player::Current();
}

Shared<QuestInfo> EntityCitizen::MakeQuest() { return Tasks::Current()->AddQuest(MainGenerator()); }

void EntityCitizen::TakeQuest() {
    if (isTakingQuest || !CanTakeQuest()) return;
    const FlagScope taking(isTakingQuest);  // The state change calls this method again.
    // The quest is stored before the state changes, because that change starts the walk, and
    // RouteToTarget keeps a citizen outside only if `quests` already has an entry.
    SetQuest(MakeQuest());
    StateChange(EntityState::QUEST);
    AnnounceQuest();
}

void EntityCitizen::GiveQuest(const Shared<QuestInfo>& quest) {
    CancelQuest();
    SetQuest(nullptr);
    // Leaving the list first frees the citizen's own place: with 6 customers including this one,
    // CanTakeQuest then counts 5 and allows a new quest.
    std::erase(customers, this);
    if (!quest && !CanTakeQuest()) return RemindOfQuest();
    SetQuest(quest ? quest : Tasks::Current()->AddQuest(MainGenerator()));
    AnnounceQuest();
}

void EntityCitizen::AnnounceQuest() {
    if (quests.empty()) return;
    customers.emplace_back(this);
    RemindOfQuest();
}

void EntityCitizen::CompleteQuest(const Shared<QuestInfo>& quest, bool isCanceled) {
    EntityNPC::CompleteQuest(quest, isCanceled);
    std::erase(customers, this);
    StartTimer();
    if (isCanceled || !ViewObject()) return;
    ViewObject()->StopAll();
    PlayJoy();
}

// The shared timer ----------------------------------------------------------------------------------------------------

void EntityCitizen::OfferQuests(SDK::Player& player) {
    if (!player.IsCurrent()) return;
    std::vector<Ref<EntityCitizen>> citizens = PlayerEntities::Current()->FindAll<EntityCitizen>();
    // Once 6 citizens hold a quest, TakeQuest does nothing for the rest, so the order decides who
    // gets one.
    Random::Shared().Shuffle(citizens);
    for (const Ref<EntityCitizen>& citizen : citizens) {
        if (citizen) citizen->TakeQuest();
    }
}

int EntityCitizen::QuestWaitTime() {
    const double level = SDK::Player::Current()->Level();
    return static_cast<int>(Tasks::Current()->QuestWaitTime.Evaluate({{"L", level}}));
}

void EntityCitizen::StartTimer() {
    // A deadline already set is kept, so a second completion does not delay the next quest: with a
    // wait of 60 seconds, one at second 20 leaves 40.
    if (!nextTimer.IsSet()) nextTimer = Deadline::In(QuestWaitTime());
    if (!timer.IsRunning()) timer = SDK::Player::Current()->Start(DoTimer());
}

void EntityCitizen::StopTimer() {
    nextTimer = {};
    std::exchange(timer, {}).Stop();
}

// Each deadline is counted from the previous one, so after an absence the missed quests arrive in consecutive frames.
Routine<> EntityCitizen::DoTimer() {
    for (;;) {
        // This also keeps a wait time of 0 from handing out a quest inside the completion of the previous one.
        co_await Frame();
        co_await Until([] { return nextTimer.IsOver(); });
        const auto free = PlayerEntities::Current()->FindAll<EntityCitizen>(std::mem_fn(&EntityCitizen::CanTakeQuest));
        if (free.empty()) break;
        Random::Shared().Pick(free)->TakeQuest();
        if (customers.size() >= MaxCustomers) break;
        // With a wait of 60 seconds and an absence of 200, the deadlines at 60, 120 and 180 are
        // over, and the one at 240 is still waited for.
        nextTimer += QuestWaitTime();
    }
    // Otherwise the next StartTimer would find the old deadline, already over, and a quest would
    // be handed out without a wait.
    nextTimer = {};
}

}  // namespace Tolvar::SDK
