/*
 * Keeps an order board's slots, counters and deadlines, answers questions about them, and saves
 * and restores them. Init sizes the slots and passes events on to DeliveryController, which checks
 * the board again after a request in one of its slots changes state. The formulas take the
 * player's level, and some also the send counters, so their results can change between calls.
 * Deserialize rebuilds the slots from the saved list and fills those it can't restore with
 * placeholders.
 */
#include "orders/boards/EntityDelivery.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/extensions/ExList.h"
#include "core/runtime/Delay.h"
#include "engine/drawing/Sprite.h"
#include "items/payment/GamePricing.h"
#include "items/tasks/TaskDatabase.h"
#include "items/tasks/Tasks.h"
#include "orders/boards/DeliveryController.h"
#include "orders/boards/DeliveryRequests.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void DeliveryTarget::Describe(TypeBuilder<DeliveryTarget>& type) {
    type.Field("Name", &DeliveryTarget::Name)
        .Field("Image", &DeliveryTarget::Image)
        .Field("TaskId", &DeliveryTarget::TaskId)
        .Field("MaxTasks", &DeliveryTarget::MaxTasks)
        .Field("Level", &DeliveryTarget::Level);
}

const DeliveryTarget* IHaveDeliveryTarget::TargetOf(const Shared<QuestInfo>& request) const {
    const std::vector<DeliveryTarget>& targets = GetDeliveryTargets();
    return request && ExList::IsInRange(targets, request->questGiver) ? &targets[request->questGiver] : nullptr;
}

void EntityDelivery::Describe(TypeBuilder<EntityDelivery>& type) {
    type.Name("EntityDelivery")
        .Base<EntityBase>()
        .Field("deliveryTargets", &EntityDelivery::deliveryTargets)
        .Field("boxCount", &EntityDelivery::boxCount)
        .Field("firstFreeReward", &EntityDelivery::firstFreeReward)
        .Field("firstInstantSend", &EntityDelivery::firstInstantSend)
        .Field("needAllTaskComplete", &EntityDelivery::needAllTaskComplete)
        .Field("canAddOversizeItems", &EntityDelivery::canAddOversizeItems)
        .Field("useAvailableTime", &EntityDelivery::useAvailableTime)
        .Field("clearActiveRequests", &EntityDelivery::clearActiveRequests)
        .Field("rewardDisplayType", &EntityDelivery::rewardDisplayType)
        .Field("timeout", &EntityDelivery::timeout)
        .Field("deliveryTime", &EntityDelivery::deliveryTime)
        .Field("availableTimeout", &EntityDelivery::availableTimeout)
        .Field("useUniqueRequests", &EntityDelivery::useUniqueRequests)
        .Field("numCycles", &EntityDelivery::numCycles)
        .Field("rewardModificator", &EntityDelivery::rewardModificator)
        .Field("bonusLootbox", &EntityDelivery::bonusLootbox)
        .Field("tasksToBonus", &EntityDelivery::tasksToBonus)
        .Field("characterTag", &EntityDelivery::characterTag);
}

// Life cycle ----------------------------------------------------------------------------------------------------------

void EntityDelivery::Init() {
    EntityBase::Init();
    Requests.assign(BoxCount(), nullptr);
    // AfterLoadInit needs a loaded player. If loading is still under way, it waits for the event,
    // which is static and so is filtered for this board's own player.
    if (Player()->Loaded()) {
        DeliveryController::AfterLoadInit(*this);
    } else {
        subscriptions.Add(SDK::Player::OnAfterLoaded, this, [this](SDK::Player& player) {
            if (Player() == &player) DeliveryController::AfterLoadInit(*this);
        });
    }
    subscriptions.Add(SDK::Player::OnDaysPlayedChanged, this, [this](SDK::Player& player) {
        if (Player() == &player) SendCountToday = 0;
    });

    if (needAllTaskComplete) {
        // The shared pointer is a temporary that holds the blank request only for the length of
        // the call, so a handler must not keep a plain reference to it.
        subscriptions.Add(DeliveryController::OnAllRequestComplete, this,
                          [this](EntityDelivery& sender) { ForwardRequestComplete(sender, *MakeShared<QuestInfo>()); });
    } else {
        subscriptions.Add<&EntityDelivery::ForwardRequestComplete>(DeliveryController::OnRequestComplete, this);
    }
    subscriptions.Add(QuestInfo::OnStateChange, this, [this](QuestInfo& request) {
        // HasRequest drops changes of requests that are in none of this board's slots. The check
        // goes through Delay::Call instead of running inside the state change that caused it.
        if (HasRequest(request)) Delay::Call(Action(this, [this] { DeliveryController::CheckState(*this); }));
    });
}

void EntityDelivery::Deinit() {
    // The subscriptions go first, so that nothing OnBeforeDestroy sets off can come back through
    // these handlers.
    subscriptions.Clear();
    DeliveryController::OnBeforeDestroy(*this);
}

void EntityDelivery::ForwardRequestComplete(EntityDelivery& sender, QuestInfo& request) {
    // Both base classes have an event of this name, so each is raised by its qualified name to
    // reach the subscribers of either interface.
    ITaskUserEx::OnRequestComplete.RaiseAndLog(DeliveryController::LogTag, sender, request);
    IOnRequestCompleteController::OnRequestComplete.RaiseAndLog(DeliveryController::LogTag, sender, request);
}

void EntityDelivery::HandleLevelUp(SDK::Player& player) { DeliveryController::OnLevelUp(*this, player); }

void EntityDelivery::HandleRepaired(EntityBase& repaired) { DeliveryController::OnRepaired(*this, repaired); }

// Formulas ------------------------------------------------------------------------------------------------------------

int EntityDelivery::BoxCount() const {
    // The lower bound matters because the result is used as a vector size: a formula that gives -1
    // yields 0 slots instead of a huge unsigned number. The count follows the current level, so it
    // can differ from Requests.size() after a level-up.
    return std::max(boxCount.EvaluateToInt({{"L", static_cast<double>(Player()->Level())}}), 0);
}

int EntityDelivery::TasksToBonus() const {
    return tasksToBonus.EvaluateToInt({{"L", static_cast<double>(Player()->Level())}});
}

int EntityDelivery::Evaluate(const Expression& formula) const {
    // Formulas can use L for the player's level, S for all sends and ST for today's sends.
    return formula.EvaluateToInt({{"L", static_cast<double>(Player()->Level())},
                                  {"S", static_cast<double>(SendCount)},
                                  {"ST", static_cast<double>(SendCountToday)}});
}

int EntityDelivery::Evaluate(const std::vector<Expression>& formulas, int otherwise) const {
    // Past the end of the list, the last formula keeps applying: with three formulas, a
    // DroppedRequests of 1 picks the second, and 5 picks the third.
    return formulas.empty() ? otherwise : Evaluate(formulas[std::min<size_t>(DroppedRequests, formulas.size() - 1)]);
}

double EntityDelivery::RewardFactor() const {
    if (!rewardModificator || !rewardModificator->IsActive()) return 1;
    return PlayerEffects::Current()->GetEffectValue(*rewardModificator);
}

Shared<Item> EntityDelivery::GetSpeedUpPrice() const {
    // The price is worked out from the seconds left at this moment, so a stored price goes out of
    // date as the trip goes on.
    return MakeShared<Item>(Item::Gem(), GamePricing::SpeedUpPrice(SecondsTillArrival()));
}

Ref<TaskData> EntityDelivery::DefaultRequestGenerator() const {
    return deliveryTargets.empty() ? nullptr : TaskDatabase::GetGenerator(deliveryTargets.front().TaskId);
}

// Queries -------------------------------------------------------------------------------------------------------------

int EntityDelivery::CountRequests(QuestState requestState) const {
    return static_cast<int>(std::ranges::count_if(
        Requests, [&](const Shared<QuestInfo>& request) { return DeliveryRequests::Is(request, requestState); }));
}

bool EntityDelivery::HasRequest(const QuestInfo& request) const {
    // Compares addresses, so an equal copy of a request does not count as being on the board.
    return std::ranges::count(Requests, &request, &Shared<QuestInfo>::Get) > 0;
}

bool EntityDelivery::AreSlotsEmpty() const {
    return std::ranges::none_of(Requests, [](const Shared<QuestInfo>& request) { return static_cast<bool>(request); });
}

bool EntityDelivery::IsAllRequestsComplete() const {
    // Null slots and placeholders never hold back the vehicle, and Active requests always do. A
    // request in the state None holds it back only on a board that sends each request separately.
    const auto isDone = [this](const Shared<QuestInfo>& request) {
        if (!request || request->questGiver == -1) return true;
        return request->State() == QuestState::None ? needAllTaskComplete : request->State() != QuestState::Active;
    };
    // The comparison is with BoxCount, not with the slots present. With a null slot, a Pending and
    // a None request and a count of 3, a board that needs all gets 3 and returns true; otherwise
    // it gets 2 and returns false. If the count rises to 4 before Requests grows, the result is
    // false.
    return std::ranges::count_if(Requests, isDone) == BoxCount();
}

bool EntityDelivery::IsSomeRequestsComplete() const {
    return CountRequests(QuestState::Pending) + CountRequests(QuestState::Complete) > 0;
}

bool EntityDelivery::IsWaitRequests() const {
    return CountRequests(QuestState::Active) + CountRequests(QuestState::None) > 0;
}

// This is not IsWaitRequests: with one Active and one Pending request, that returns true and this
// returns false.
bool EntityDelivery::IsWaitAnyRequests() const { return !IsSomeRequestsComplete(); }

bool EntityDelivery::IsWaitTakeReward() const { return CountRequests(QuestState::Complete) > 0; }

bool EntityDelivery::IsWaitArrive() const { return !IsWaitRequests() && !IsWaitTakeReward(); }

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityDelivery::Serialize() {
    const auto requests = MakeShared<JsonArray>();
    for (const Shared<QuestInfo>& request : Requests) {
        // Null slots are left out, so positions are not kept: A, null, B is saved as A, B, and B
        // comes back in the second slot.
        if (request) requests->push_back(DeliveryRequests::Save(*request));
    }

    const Shared<JsonObject> saved = EntityBase::Serialize();
    // Deserialize reads these same keys, so renaming one loses that value from existing saves.
    saved->Set("dr", std::to_string(DroppedRequests));
    saved->Set("art", std::to_string(arriveTime.End()));
    saved->Set("avt", std::to_string(availableTime.End()));
    saved->Set("ft", wasFirstTasks);
    saved->Set("sc", SendCount);
    saved->Set("rew", requests);
    saved->Set("sct", SendCountToday);
    saved->Set("tpr", TasksCurrent);
    return saved;
}

void EntityDelivery::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    DroppedRequests = JSONHelper::Get<uint8_t>(saved, "dr");
    availableTime = Deadline(JSONHelper::Get<int64_t>(saved, "avt"));
    wasFirstTasks = JSONHelper::Get(saved, "ft", false);
    SendCount = JSONHelper::GetCount(saved, "sc");
    // The daily count holds only for the day of the save; after a change of date it starts again
    // from 0.
    SendCountToday = Player()->IsDateChanged() ? 0 : JSONHelper::GetCount(saved, "sct");
    arriveTime = Deadline(JSONHelper::Get<int64_t>(saved, "art"));
    TasksCurrent = JSONHelper::Get<uint8_t>(saved, "tpr");

    // The size comes from the current formula, not from the save. With 3 slots and 5 saved
    // entries, the last two are not loaded.
    Requests.assign(BoxCount(), nullptr);
    const Shared<JsonArray> entries = JSONHelper::GetList(saved, "rew");
    // An empty list leaves all slots null, whereas a list that is merely too short gets
    // placeholders for the rest.
    if (entries->empty()) return;
    // Testing before decrementing lets the unsigned index run from the last slot to 0 and also
    // copes with zero slots.
    for (size_t slot = Requests.size(); slot-- > 0;) {
        const Shared<JsonObject> entry = slot < entries->size() ? JSONHelper::GetRecord((*entries)[slot]) : nullptr;
        const Shared<QuestInfo> request = entry ? DeliveryRequests::Load(entry) : nullptr;
        // A request without any items is what remains of a premade task that the designers have removed.
        if (request && request->questGiver != -1 && DeliveryRequests::HasItems(request)) {
            DeliveryRequests::Register(request, *Tasks::Get(Player()));
            Requests[slot] = request;
        } else {
            Requests[slot] = MakePlaceholder();
            // Raised once for each replaced slot, after that slot is filled. Handlers see the
            // lower slots still null, because the loop runs downward.
            OnGenerateTasks.RaiseAndLog(DeliveryController::LogTag, *this);
        }
    }
}

Shared<QuestInfo> EntityDelivery::MakePlaceholder() const {
    const Ref<TaskData> generator = DefaultRequestGenerator();
    // A board without delivery targets has no generator and gets a blank request instead.
    const Shared<QuestInfo> placeholder = generator ? generator->Generate() : MakeShared<QuestInfo>();
    // The placeholder is not in a slot yet, so the state handler in Init ignores it.
    placeholder->SetState(QuestState::None);
    return placeholder;
}

}  // namespace Tolvar::SDK
