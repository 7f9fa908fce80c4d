/*
 * Runs a train's cycle: the player fills its requests at the station, TakeRewards pays for the
 * finished set and sends it off, and CallIn later draws new requests and brings it back.
 * NextArriveTime carries the state: it is set on departure and stays set until Generate clears it.
 * The wait timer, a speed-up and Resume all lead to CallIn. The vehicle is only the picture of
 * this and is null without a view, so the state has to advance without it.
 */
#include "town/transport/EntityTrain.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/ComponentRepairable.h"
#include "items/payment/Payment.h"
#include "items/tasks/Tasks.h"
#include "player/effects/EffectData.h"
#include "player/profile/Player.h"
#include "town/transport/EntityRailway.h"
#include "town/transport/RailwayViews.h"
#include "town/transport/Train.h"

namespace Tolvar::SDK {

// With constinit the events are initialised before any dynamic initialiser runs, so code that
// subscribes during start-up can't meet an unconstructed one.
constinit StaticEvent<EntityTrain&> EntityTrain::OnGlobalCollectReward;
constinit StaticEvent<> EntityTrain::OnAvaliableChanged;

void EntityTrain::Describe(TypeBuilder<EntityTrain>& type) {
    type.Name("EntityTrain")
        .Base<EntityBase>()
        .Field("IsBought", &EntityTrain::IsBought)
        .Field("Level", &EntityTrain::Level)
        .Field("Price", &EntityTrain::Price)
        .Field("requestGenerator", &EntityTrain::requestGenerator)
        .Field("autoCompleteFirstQuest", &EntityTrain::autoCompleteFirstQuest)
        .Field("doubleReward", &EntityTrain::doubleReward);
}

void EntityTrain::Init() {
    constexpr uint8_t ClickPriority = 5;
    EntityBase::Init();
    if (const auto map = GetData<ComponentMapObjectData>()) {
        map->SetDraggable(false);
        map->IsClickableSet(this, false, ClickPriority);
    }
    // Level-ups matter only while the level is too low. RefreshTrain removes the listener once the
    // train is unlocked, and Deinit does so at the latest.
    if (Player()->Level() < Level) SDK::Player::OnLevelUp.Add<&EntityTrain::RefreshTrain>(this);
}

void EntityTrain::Deinit() { SDK::Player::OnLevelUp.Remove<&EntityTrain::RefreshTrain>(this); }

// State ---------------------------------------------------------------------------------------------------------------

Ref<EntityRailway> EntityTrain::Railway() const {
    // The search is repeated until a railway is found, so a train may be created before its
    // railway.
    if (!entityRailway) entityRailway = Controller()->FindFirst<EntityRailway>();
    return entityRailway;
}

bool EntityTrain::doubleRewardActive() const {
    const Ref<EffectData> effect = EffectDatabase::GetEntryByName(doubleReward);
    return effect && effect->IsActive();
}

bool EntityTrain::IsOwn() const { return Player() == SDK::Player::Current(); }

bool EntityTrain::IsAtStation() const { return vehicle && vehicle->Available() && !vehicle->IsGoingOut(); }

bool EntityTrain::IsUnlocked() const { return Railway() && Railway()->IsRepaired() && Player()->Level() >= Level; }

bool EntityTrain::IsAllCompleted() const {
    // A null slot counts as not completed, but an empty list counts as completed. TakeRewards
    // depends on the difference.
    return std::ranges::all_of(Requests, [](const auto& request) { return request && request->IsComplete(); });
}

bool EntityTrain::HasAnyRequest() const {
    return std::ranges::any_of(Requests, [](const auto& request) { return static_cast<bool>(request); });
}

bool EntityTrain::IsReward() const { return IsOwn() && IsAllCompleted(); }

ItemList EntityTrain::RewardItems() const {
    ItemList items;
    for (const Shared<QuestInfo>& request : Requests) {
        if (request) AddItemsToListWithoutDuplicates(request->RewardItems(), items);
    }
    return items;
}

Ref<TaskData> EntityTrain::GetTaskGenerator() const { return TaskDatabase::GetGenerator(requestGenerator); }

// The player's actions ------------------------------------------------------------------------------------------------

void EntityTrain::Unlock() {
    if (IsBought || Player()->Level() < Level) return;
    const Action<> accepted(this, [this] {
        // Set before CallIn, because Generate does nothing for a train that isn't bought.
        IsBought = true;
        CallIn();
    });
    Payment::Pay(ItemLight::AsItems(Price), accepted, {}, EntityData().Settings().PaymentTag, ViewGameObject().Get());
}

void EntityTrain::FillRequest(const Shared<QuestInfo>& request) {
    // A request is open only while this very object is in the list. Generate and TakeRewards
    // replace or empty the slots, so a payment that is accepted afterwards is recognised as late.
    const auto isOpen = [this, request] {
        return request && !request->IsComplete() && std::ranges::count(Requests, request) > 0;
    };
    if (!IsOwn() || !isOpen()) return;
    const Action<> accepted(this, [request, isOpen] {
        // The request may have ended while the player looked at the offer to buy the missing items.
        if (!isOpen()) {
            PlayerItems::Current()->AddItems(request->TaskItems(), nullptr, ProcessMethod::NoCheck);
            return;
        }
        request->SetState(QuestState::Pending);  // A chest plays its loading on this state.
        Tasks::Current()->QuestComplete(request);
    });
    Payment::Pay(request->TaskItems(), accepted, {}, EntityData().Settings().PaymentTag);
}

void EntityTrain::TakeRewards() {
    if (!IsBought || !IsReward() || NextArriveTime.IsSet()) return;
    const double factor = doubleRewardActive() ? 2 : 1;
    // Doubled before the storage check, so 5 items need room for 10 while the effect is active. If
    // they don't fit, nothing is paid or sent, and the player can try again.
    const ItemList rewards = Item::Process(RewardItems(), [&](Item& item) { item.SetCount(item.Count() * factor); });
    PlayerItems& inventory = *PlayerItems::Current();
    if (!inventory.CanAddItems(rewards)) return inventory.StorageRequestUpgrade(rewards);

    // The train is sent first: if a listener saves the game, the rewards must not be offered again.
    TrySend();
    inventory.AddItems(rewards, ViewGameObject().Get(), ProcessMethod::NoCheck, DisplayType::Fountain);
    // The requests are still listed here, so listeners can read what was collected. One that calls
    // TrySend now adds no second departure, because SendTrain stops at a set NextArriveTime.
    OnCollectReward.Raise(Bind<&EntityTrain::TrySend>(this));
    OnGlobalCollectReward.Raise(*this);
    // Set to null instead of cleared: an empty list would count as completed, and IsReward would
    // be true again.
    std::ranges::fill(Requests, nullptr);
}

void EntityTrain::SpeedUp() {
    if (NextArriveTime.IsSet()) NextArriveTime = SpedUp;
    // If the vehicle is still leaving, this only draws the new requests. OnAwayEvent then runs
    // Resume, which brings it in.
    CallIn();
}

// Requests ------------------------------------------------------------------------------------------------------------

void EntityTrain::Generate() {
    if (!IsBought || !Railway()) return;
    NextArriveTime = {};
    Tasks& tasks = *Tasks::Get(Player());
    // The list is emptied before the old requests are cancelled, so that anything reacting to a
    // cancellation doesn't find them in it.
    for (const Shared<QuestInfo>& old : std::exchange(Requests, {})) {
        if (old && !old->IsComplete()) tasks.QuestCancel(old);
    }
    if (const Shared<QuestInfo> premade = tasks.GetPremade(GetTaskGenerator())) {
        SplitPremade(premade);
    } else {
        Requests = tasks.AddQuests(GetTaskGenerator(), Railway()->TaskCount());
        for (const Shared<QuestInfo>& request : Requests) request->SetState(QuestState::Active);
    }
    OnGenerate.Raise();
    // All trains share SendCount, so this applies only while it is still 0. Raising it afterwards
    // keeps the next set from completing itself too.
    if (!autoCompleteFirstQuest || Railway()->SendCount != 0) return;
    for (const Shared<QuestInfo>& request : Requests) tasks.QuestComplete(request, Tasks::Notify::Silent);
    ++Railway()->SendCount;
}

// Each item becomes a request with an equal number of the rewards. Those left over are not paid.
void EntityTrain::SplitPremade(const Shared<QuestInfo>& premade) {
    Tasks& tasks = *Tasks::Get(Player());
    auto reward = premade->Rewards.begin();
    for (const Shared<QuestTask>& item : premade->Tasks) {
        // With 7 rewards and 3 items, each request gets 7 / 3 = 2, the first one taking rewards 0
        // and 1. Dividing inside the loop avoids a division by zero when there are no items.
        const auto share = std::ssize(premade->Rewards) / std::ssize(premade->Tasks);
        const auto request = MakeShared<QuestInfo>();
        request->ID = premade->ID;
        request->OwnerID = premade->OwnerID;
        request->Tasks = {item};
        request->Rewards.assign(reward, reward + share);
        reward += share;
        Requests.push_back(request);
        tasks.AddQuest(request);
    }
    tasks.QuestComplete(premade, Tasks::Notify::Silent);
}

// Leaving and coming back ---------------------------------------------------------------------------------------------

void EntityTrain::TrySend() {
    // A completed set starts a timed absence, and one with open requests keeps the train where it
    // is. If only null slots are left, the vehicle leaves but no timer starts.
    if (IsAllCompleted()) {
        SendTrain();
    } else if (HasAnyRequest()) {
        return;
    } else if (vehicle) {
        vehicle->Send();
    }
    OnAvaliableChanged.Raise();
}

void EntityTrain::SendTrain() {
    if (NextArriveTime.IsSet() || !Railway()) return;
    // Raised before Cooldown reads it: going from 0 to 1, the railway's default formula gives 60 +
    // 1 * 60 = 120 seconds.
    ++Railway()->SendCount;
    NextArriveTime = Deadline::In(Railway()->Cooldown());
    if (vehicle) vehicle->Send();
    StartWaitTimer();
}

void EntityTrain::StartWaitTimer() {
    if (ViewObject()) ViewObject()->Restart(waitRoutine, WaitForArrival());
}

Routine<> EntityTrain::WaitForArrival() {
    co_await Frame();
    while (NextArriveTime.IsRunning()) co_await Seconds(1);
    // Dropped first, because CallIn stops the wait timer, and here that timer is the routine still
    // running.
    waitRoutine = {};
    CallIn();
}

void EntityTrain::Resume() {
    if (!IsBought || !IsUnlocked()) return;
    // Another player's train is called in even if its time is still running, and CallIn then
    // leaves its requests alone.
    if (IsOwn() && NextArriveTime.IsRunning()) return StartWaitTimer();
    CallIn();
}

// A train that is still leaving finishes its way out first, and is resumed from there.
void EntityTrain::CallIn() {
    StopWaitTimer();
    // A set time leads to new requests whether it is over or not, so callers must have decided
    // that the wait has ended. A train without requests, such as one just bought, gets its set
    // here too.
    if (IsOwn() && (NextArriveTime != Deadline() || !HasAnyRequest())) Generate();
    if (vehicle && !vehicle->IsMoving()) vehicle->Summon();
}

void EntityTrain::RefreshTrain(SDK::Player& player) {
    // Both a level-up and the railway's repair lead here. If the level comes first, the train is
    // still locked and the listener stays.
    if (Player() != &player || !IsUnlocked()) return;
    SDK::Player::OnLevelUp.Remove<&EntityTrain::RefreshTrain>(this);
    if (const auto view = GetViewComponentInChildren<EntityTrainView>()) view->RefreshBubble();
    Resume();
}

// The view ------------------------------------------------------------------------------------------------------------

Ref<SceneObject> EntityTrain::ViewObjectInstantiate(const SDK::EntityData& shown) {
    const Ref<SceneObject> object = EntityBase::ViewObjectInstantiate(shown);
    // Found before OnViewEnable runs its part, which subscribes to the vehicle's events and may
    // summon it.
    vehicle = object ? object->FindBelow<Train>(Search::All) : nullptr;
    return object;
}

void EntityTrain::OnViewEnable() {
    Resume();
    viewSubscriptions.Add(ComponentRepairable::OnRepaired, this, [this](EntityBase& repaired) {
        if (Railway().Get() == &repaired) RefreshTrain(*Player());
    });
    if (!vehicle) return;
    viewSubscriptions.Add<&EntityTrain::Resume>(vehicle->OnAwayEvent, this);
    viewSubscriptions.Add(vehicle->OnReturnEvent, this, [this] {
        OnThisAvailable.Raise();
        OnAvaliableChanged.Raise();
    });
}

void EntityTrain::OnViewDisable() {
    StopWaitTimer();
    viewSubscriptions.Clear();
    vehicle = nullptr;
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityTrain::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    const auto records = MakeShared<JsonArray>();
    for (const Shared<QuestInfo>& request : Requests) {
        // Collected requests are null and are left out, so a train that is away saves an empty
        // array, and the saved time alone tells that it is due back.
        if (request) records->push_back(request->Serialize());
    }
    saved->Set("b", IsBought);
    saved->Set("a", NextArriveTime.End());
    saved->Set("tr", records);
    return saved;
}

void EntityTrain::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    IsBought = JSONHelper::Get(saved, "b", false);
    NextArriveTime = Deadline(JSONHelper::Get<int64_t>(saved, "a", 0));
    if (const auto records = JSONHelper::FindList(saved, "tr")) {
        Requests.clear();
        Tasks& tasks = *Tasks::Get(Player());
        for (const Value& record : *records) {
            const Shared<JsonObject> fields = JSONHelper::GetRecord(record);
            if (!fields) continue;
            // The task store would restore each part of a split premade task as the whole task.
            const Shared<QuestInfo> request = Requests.emplace_back(MakeShared<QuestInfo>());
            request->Deserialize(fields);
            // A completed request keeps its place, because IsAllCompleted and RewardItems still
            // need it, but it isn't added to the open tasks.
            if (request->IsComplete()) continue;
            tasks.AddQuest(request);
            // Without any task there is nothing to deliver, so the request is completed at once.
            if (request->Tasks.empty()) tasks.QuestComplete(request);
        }
    }
    OnGenerate.Raise();
}

}  // namespace Tolvar::SDK
