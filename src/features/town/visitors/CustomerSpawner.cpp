/*
 * Limits how many customers are served at once and how fast new requests appear. Held places
 * (activePool) and free requests (currentQuestPool) together count against QuestPoolSize, and a
 * cooldown starts only while their sum is below it. Changes through SetCurrentQuestPool raise
 * OnQuestPoolChanged, whose handler here starts the cooldown and hands out quests, so a refill
 * leads to the next one. Loading adds the refills that fell due in the meantime, and RestoreNPC
 * makes sure that each configured customer exists.
 */
#include "town/visitors/CustomerSpawner.h"

#include <algorithm>
#include <ranges>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "player/profile/PlayerData.h"
#include "town/visitors/EntityCustomer.h"
#include "units/walking/UnitPathPosition.h"

namespace Tolvar::SDK {

namespace {

constexpr const char* CustomerSection = "cswn";

// The default size "floor(3 + L*0.1)" gives 3 at level 5 and 5 at level 25.
int EvaluateForLevel(const Expression& formula) {
    return formula.EvaluateToInt({{"L", static_cast<double>(Player::Active()->Level())}});
}

}  // namespace

constinit Ref<CustomerSpawner> CustomerSpawner::instance;
constinit StaticEvent<int> CustomerSpawner::OnQuestPoolChanged;

void UnitPathInfo::Describe(TypeBuilder<UnitPathInfo>& type) {
    type.Field("Unit", &UnitPathInfo::Unit)
        .Field("Path", &UnitPathInfo::Path)
        .Field("CustomQuestPoint", &UnitPathInfo::CustomQuestPoint);
}

void CustomerSpawner::Describe(TypeBuilder<CustomerSpawner>& type) {
    type.Name("CustomerSpawner")
        .Base<Component>()
        .Field("maxCustomers", &CustomerSpawner::maxCustomers)
        .Field("customerCategory", &CustomerSpawner::customerCategory)
        .Field("questPoolSize", &CustomerSpawner::questPoolSize)
        .Field("questPoolCooldown", &CustomerSpawner::questPoolCooldown)
        .Field("PlayerBase", &CustomerSpawner::PlayerBase)
        .Field("Pathes", &CustomerSpawner::Pathes)
        .Operation("AddLackingNPC", &CustomerSpawner::AddLackingNPC);
}

void CustomerSpawner::OnCreate() {
    instance = this;
    if (PlayerBase) PlayerBase->Init();
    for (const UnitPathInfo& info : Pathes) {
        if (info.Path) info.Path->Init();
        if (info.CustomQuestPoint) info.CustomQuestPoint->Init();
    }
    subscriptions.Add(OnQuestPoolChanged, this, [this] {
        // The cooldown starts first, because handing out quests can change the pool and raise this
        // event again.
        StartCooldown();
        EntityCustomer::GiveQuests();
    });
    subscriptions.Add<&CustomerSpawner::RestoreNPC>(Player::OnLoaded, this);
    subscriptions.Add(Player::OnUnload, this, [this](Player& player) {
        // Unloading another player, such as the owner of a visited town, must not clear the local
        // pool.
        if (player.IsCurrent()) Clear();
    });
}

void CustomerSpawner::OnEnable() {
    whileEnabled.Add<&CustomerSpawner::FillData>(EntityBase::OnEntityCreate, this);
    whileEnabled.Add(Player::OnLevelUp, this, [this](Player& player) {
        if (player.IsCurrent()) OnPlayerLeveled();
    });
    const auto read = [this](Player& player, const Value& section) {
        if (player.IsCurrent()) Deserialize(section);
    };
    PlayerData::SerializationSubscribe(CustomerSection,
                                       PlayerData::SerializatorDelegate(this, [this](Player&) { return Serialize(); }),
                                       PlayerData::DeserializatorDelegate(this, read), PlayerData::Pass::Early);
}

void CustomerSpawner::OnDisable() {
    whileEnabled.Clear();
    PlayerData::SerializationUnsubscribe(CustomerSection);
}

// The pool ------------------------------------------------------------------------------------------------------------

int CustomerSpawner::QuestPoolSize() { return instance ? EvaluateForLevel(instance->questPoolSize) : 0; }

int CustomerSpawner::QuestPoolCooldown() { return instance ? EvaluateForLevel(instance->questPoolCooldown) : 0; }

void CustomerSpawner::SetCurrentQuestPool(int count) {
    // The new count is stored before the event is raised, so handlers read the current value.
    // Setting the same count raises nothing, which also ends chains of handlers.
    if (instance && std::exchange(instance->currentQuestPool, count) != count) OnQuestPoolChanged.Raise(count);
}

Deadline CustomerSpawner::QuestPoolUpdateTime() {
    // The deadline stays in its field after the routine has stopped, so it counts only while the
    // routine runs.
    return instance && instance->cooldownRoutine.IsRunning() ? instance->questPoolUpdateTime : Deadline();
}

void CustomerSpawner::StartCooldown() {
    if (IsFull() || cooldownRoutine.IsRunning()) return;
    // A deadline that is still running is kept, so a loaded countdown goes on where it was and
    // doesn't start over.
    if (questPoolUpdateTime.IsOver()) questPoolUpdateTime = Deadline::In(QuestPoolCooldown());
    cooldownRoutine = Start(Refill());
}

Routine<> CustomerSpawner::Refill() {
    // Waiting a frame lets StartCooldown store the routine before the code below clears it, even
    // if the deadline is already over.
    co_await Frame();
    while (questPoolUpdateTime.IsRunning()) co_await Seconds(1);
    // This must come before the pool changes: StartCooldown, called by the event's handler,
    // returns early while a routine is running.
    cooldownRoutine = {};
    // Checked again, because the pool may have filled up during the wait.
    if (!IsFull()) SetCurrentQuestPool(currentQuestPool + 1);  // This starts the next cooldown.
}

void CustomerSpawner::OnPlayerLeveled() {
    constexpr int LongestWait = 60;
    if (currentQuestPool < QuestPoolSize()) SetCurrentQuestPool(currentQuestPool + 1);
    // If there is still room after the request given at once, the next one comes within 60
    // seconds: a wait of 200 seconds drops to 60, one of 40 stays. A running Refill reads the
    // deadline every second, so it needs no restart.
    if (currentQuestPool < QuestPoolSize())
        questPoolUpdateTime = std::min(questPoolUpdateTime, Deadline::In(LongestWait));
    StartCooldown();
}

// Places --------------------------------------------------------------------------------------------------------------

bool CustomerSpawner::IsActive(const EntityBase& entity) {
    return instance && std::ranges::count(instance->activePool, &entity, &Ref<EntityBase>::Get) > 0;
}

bool CustomerSpawner::CanTakePosition(const EntityBase& entity, PoolUse use) {
    return (use == PoolUse::Free || CurrentQuestPool() > 0) && ActiveCount() < MaxCustomers() && !IsActive(entity);
}

// The pool is the local player's, so the customers of a visited town never take from it.
void CustomerSpawner::TakePosition(EntityBase& entity, PoolUse use) {
    if (!instance || IsActive(entity) || entity.Player() != Player::Current()) return;
    // The place is taken before the pool shrinks, so the handlers see a steady sum. With a size of
    // 3 and 3 free requests, it becomes 2 free and 1 held: still full, and no cooldown starts.
    instance->activePool.emplace_back(&entity);
    if (use == PoolUse::Counted) SetCurrentQuestPool(std::max(CurrentQuestPool() - 1, 0));
}

void CustomerSpawner::FreePosition(const EntityBase& entity, PoolUse use) {
    if (!IsActive(entity)) return;
    std::erase_if(instance->activePool, [&](const Ref<EntityBase>& holder) { return holder.Get() == &entity; });
    if (use == PoolUse::Counted) return SetCurrentQuestPool(CurrentQuestPool() + 1);
    // The free count hasn't changed, so SetCurrentQuestPool would raise nothing. Handlers still
    // need to hear of the free place, and the smaller sum may call for a cooldown.
    OnQuestPoolChanged.Raise(CurrentQuestPool());
}

// The customers -------------------------------------------------------------------------------------------------------

void CustomerSpawner::FillData(EntityBase& entity) {
    auto* const customer = dynamic_cast<EntityCustomer*>(&entity);
    if (customer == nullptr) return;
    for (const UnitPathInfo& info : Pathes) {
        if (info.Unit != &entity.EntityData()) continue;
        // A custom point without any positions counts as none, and the customer waits at
        // PlayerBase.
        const bool hasOwnPoint = info.CustomQuestPoint && !info.CustomQuestPoint->IsEmtpy();
        return customer->SetPath(hasOwnPoint ? info.CustomQuestPoint : PlayerBase, info.Path);
    }
}

void CustomerSpawner::RestoreNPC(Player& player) {
    const Ref<PlayerEntities> registry = PlayerEntities::Get(&player);
    for (const UnitPathInfo& info : Pathes) {
        if (!info.Unit) continue;
        const std::vector<Ref<EntityBase>> existing = registry->GetEntities(*info.Unit);
        if (existing.empty()) {
            // Without a usable path, the customer is created at the default Vec3().
            const Ref<UnitPathPosition> start = info.Path ? info.Path->GetRandom() : nullptr;
            EntityBase::Create(info.Unit, start ? start->GetRandomPoint() : Vec3(), {.controller = registry});
            Log::Warning("Found missing NPC {}. Restoring.", info.Unit->Name());
        }
        // Goes from the last entity to the first and keeps the default ones. `left` drops with
        // each other entity, so the first in the list survives if none is default: of three, the
        // third and second are destroyed, and the count reaches 0 at the first.
        size_t left = existing.size();
        for (const Ref<EntityBase>& entity : existing | std::views::reverse) {
            if (entity->IsDefault() || --left < 1) continue;
            Log::Warning("Removing extra NPC of type {}", info.Unit->Name());
            entity->Destroy();
        }
    }
}

void CustomerSpawner::AddLackingNPC() {
    for (const Ref<EntityData>& kind : EntityDatabase::Instance()->Entries()) {
        if (kind->Category() != customerCategory.Hash()) continue;
        // Kinds that already have an entry are skipped, so running this again adds no duplicates.
        if (std::ranges::count(Pathes, kind, &UnitPathInfo::Unit) == 0) Pathes.emplace_back().Unit = kind;
    }
}

// Saving --------------------------------------------------------------------------------------------------------------

void CustomerSpawner::Clear() {
    activePool.clear();
    cooldownRoutine.Stop();
}

// The count includes the requests of the customers who hold a place. They take them from the pool again on loading.
Value CustomerSpawner::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    if (questPoolUpdateTime.IsRunning()) saved->Set("t", questPoolUpdateTime.End());
    // With 1 free request and 2 customers holding places, this saves 3.
    saved->Set("c", currentQuestPool + ActiveCount());
    return saved;
}

void CustomerSpawner::Deserialize(const Value& section) {
    Clear();
    const Shared<JsonObject> saved = JSONHelper::GetRecord(section);
    const int size = std::max(QuestPoolSize(), 0);
    // Without a saved count the pool starts full. The clamp also covers a size that has shrunk
    // since saving.
    currentQuestPool = std::clamp(JSONHelper::Get(saved, "c", size), 0, size);
    questPoolUpdateTime = Deadline(JSONHelper::Get<int64_t>(saved, "t", 0));
    // Catches up on the time away. With a cooldown of 300 seconds and a deadline 700 seconds ago,
    // three requests are added if there is room, and the deadline ends up 200 seconds ahead. A
    // full pool ends the loop early.
    while (currentQuestPool < size && questPoolUpdateTime.IsSet() && questPoolUpdateTime.IsOver()) {
        ++currentQuestPool;
        questPoolUpdateTime += QuestPoolCooldown();
    }
    StartCooldown();
}

}  // namespace Tolvar::SDK
