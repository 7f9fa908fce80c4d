/*
 * Lets tutorials, achievements and quests drive delivery boards or wait for them. The tutorial
 * actions act on vehicles or a board and complete at once. The tutorial conditions also complete
 * at once if their target is missing; otherwise they wait for an event, some after a check that
 * the goal is not already met. DeliveryController raises its events for every board, so the
 * handlers compare the reporting board with their own. The quest counts requests from its
 * beginning and saves that count.
 */
#include "orders/boards/DeliveryStages.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/extensions/ExList.h"
#include "engine/log/Log.h"
#include "entities/map/ExShow.h"
#include "entities/registry/PlayerEntities.h"
#include "items/inventory/PlayerItems.h"
#include "orders/boards/CargoTransport.h"
#include "orders/boards/DeliveryController.h"
#include "units/vehicles/VehicleController.h"
#include "units/vehicles/VehiclePath.h"
#include "units/vehicles/VehicleViewController.h"

namespace Tolvar::SDK {

// Vehicles ------------------------------------------------------------------------------------------------------------

void TutorialActionDeliveryCall::Describe(TypeBuilder<TutorialActionDeliveryCall>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Transport/DeliveryCall")
        .Field("callType", &TutorialActionDeliveryCall::callType);
}

void TutorialActionDeliveryCall::Begin() {
    for (const Ref<EntityBase>& entity : GetTargets()) Call(entity->ViewGameObject());
    // Looping over a copy keeps the iteration valid even if a call changes the interface targets.
    for (const Ref<SceneObject>& object : std::vector(UITargets())) Call(object);
    Complete();
}

void TutorialActionDeliveryCall::Call(const Ref<SceneObject>& object) const {
    const Ref<ICargoTransport> vehicle = object ? object->FindBelow<ICargoTransport>(Search::All) : nullptr;
    if (!vehicle) return;
    if (callType == CallType::Send) return vehicle->Send(0, nullptr, nullptr);
    // The first argument is true only for SummonReward, so SummonEmpty brings an unloaded vehicle.
    vehicle->Summon(callType == CallType::SummonReward, 0, nullptr);
}

void TutorialConditionCargoArrived::Describe(TypeBuilder<TutorialConditionCargoArrived>& type) {
    type.Base<TutorialCondition>().Constant("Name", "Conditions/Transport/CargoArrived");
}

void TutorialConditionCargoArrived::Begin() {
    const Ref<EntityDelivery> delivery = GetTarget<EntityDelivery>();
    if (!delivery) return Complete();
    // The ID is captured by value, because the handler runs after Begin has returned.
    Listen(DeliveryController::OnTransportInPark, [this, id = delivery->ID()](EntityDelivery& board) {
        if (board.ID() == id) Complete();
    });
}

void TutorialConditionVehicleStop::Describe(TypeBuilder<TutorialConditionVehicleStop>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Conditions/Transport/VehicleIsStop")
        .Field("completeIfAlreadyStop", &TutorialConditionVehicleStop::completeIfAlreadyStop);
}

void TutorialConditionVehicleStop::Begin() {
    Ref<VehicleViewController> vehicle;
    for (const Ref<SceneObject>& object : UITargets()) {
        if (object && !vehicle) vehicle = object->Find<VehicleViewController>();
    }
    // If completeIfAlreadyStop is off, a vehicle that already stands still has to finish another
    // route first.
    if (!vehicle || (completeIfAlreadyStop && !vehicle->IsMove())) return Complete();
    Listen(VehicleController::OnFinished, [this, vehicle](VehicleViewController& finished) {
        if (vehicle == &finished) Complete();
    });
}

// Boards --------------------------------------------------------------------------------------------------------------

void TutorialActionInstantCompleteDelivery::Describe(TypeBuilder<TutorialActionInstantCompleteDelivery>& type) {
    type.Name(
            "TolvarSDK.LocalModules.Quests.Defaults.Quests.Entities.MultiDelivery."
            "TutorialActionInstantCompleteDelivery")
        .Base<TutorialAction>()
        .Constant("Name", "Entities/InstantCompleteDelivery")
        .Field("_multiDelivery", &TutorialActionInstantCompleteDelivery::multiDelivery);
}

void TutorialActionInstantCompleteDelivery::Begin() {
    const Ref<EntityBase> entity = multiDelivery ? PlayerEntities::Current()->GetEntity(*multiDelivery) : nullptr;
    // A cast of null gives null, so an unset field, an absent board or an entity of another type
    // just completes the stage.
    if (auto* board = dynamic_cast<EntityDelivery*>(entity.Get())) DeliveryController::InstantComplete(*board);
    Complete();
}

void TutorialConditionBoardCollected::Describe(TypeBuilder<TutorialConditionBoardCollected>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Behaviour/EntityBoard_CheckState")
        .Field("State", &TutorialConditionBoardCollected::State);
}

std::string TutorialConditionBoardCollected::Autoname() const {
    return "Board Check States: " + Value(State).To<std::string>();
}

void TutorialConditionBoardCollected::Begin() {
    const Ref<EntityDelivery> board = GetTarget<EntityDelivery>();
    if (!board) {
        Log::Error("Board not found");
        return Complete();
    }
    // Completes at once if the goal is already met, since the event may have passed before the
    // stage began. Otherwise the first event of the same board completes it. The inner handler
    // copies the ID, because this lambda is gone by then.
    const auto await = [this, id = board->ID()](bool isMet, auto& event) {
        if (isMet) return Complete();
        Listen(event, [this, id](EntityDelivery& reporter) {
            if (reporter.ID() == id) Complete();
        });
    };
    // The check is also needed after Begin has returned, so it holds its own reference and tests
    // that the board still exists. Empty slots and requests in state None never count.
    const auto isOrderReady = [board] {
        return board && std::ranges::any_of(board->Requests, [](const Shared<QuestInfo>& request) {
                   return request && request->State() != QuestState::None && request->Ready();
               });
    };
    switch (State) {
        case Mode::OrderReady:
            return CompleteWhen(PlayerItems::OnGlobalItemsUpdate, isOrderReady);
        case Mode::GotReward:
            return await(board->IsTimerFinished(), DeliveryController::OnTransportInPark);
        case Mode::RewardCollected:
        case Mode::IsWait:
            return await(board->IsWaitAnyRequests(), DeliveryController::OnGetReward);
        case Mode::QuestDone:
        case Mode::IsRun:
            // Only IsRun accepts a trip that is already under way. QuestDone waits for a new
            // hand-over.
            if (State == Mode::IsRun && board->arriveTime.IsSet()) return Complete();
            // The trip begins just after this event, so the next stage waits for one frame to find it running.
            return Listen(DeliveryController::OnRequestComplete, [this, board](EntityDelivery& reporter) {
                if (board == &reporter) CompleteDelayed(-1);
            });
    }
}

// Achievements and quests ---------------------------------------------------------------------------------------------

void AchievementConditionMultidelivery::Describe(TypeBuilder<AchievementConditionMultidelivery>& type) {
    type.Base<AchievementCondition>()
        .Constant("Name", "Achievements/MultiDeliveryDone")
        .Constant("Description", "Выполнены все заказы в доставке.")
        .Field("entities", &AchievementConditionMultidelivery::entities);
}

void AchievementConditionMultidelivery::Begin() {
    Listen(DeliveryController::OnAllRequestComplete, [this](EntityDelivery& board) {
        // Entries are compared by the address of their data, so an empty entry matches no board. A
        // board listed twice still adds a single step, because the count is only tested against
        // zero.
        if (board.leftLoaded && std::ranges::count(entities, &board.EntityData(), &Ref<EntityData>::Get) > 0)
            CompleteWith(1);
    });
}

void QuestLogicFillOrders::Describe(TypeBuilder<QuestLogicFillOrders>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/FillOrders")
        .Field("Board", &QuestLogicFillOrders::Board)
        .Field("Count", &QuestLogicFillOrders::Count);
}

void QuestLogicFillOrders::OnQuestBegin() {
    QuestLogic::OnQuestBegin();
    // Counting starts with the quest, not with its objective, so earlier requests are kept. With
    // Count at 3, the third request makes filled 3 and reports true, and a fourth no longer passes
    // the check.
    ListenUntilEnd(DeliveryController::OnRequestComplete, [this](EntityDelivery& board) {
        if (Board == &board.EntityData() && filled < Count) ReportProgress(++filled >= Count);
    });
}

void QuestLogicFillOrders::OnObjectiveStart() {
    // The goal may already be reached by requests counted before the objective began or restored
    // from a save.
    if (filled >= Count) Complete();
}

std::optional<QuestLogic::Info> QuestLogicFillOrders::GetObjectivesInfo() {
    return Info{this, Language::Get("QuestFillOrders"), static_cast<double>(filled), static_cast<double>(Count),
                Board ? Board->Icon() : nullptr};
}

void QuestLogicFillOrders::Show() {
    if (Board) ExShow::ShowObject(this, *Board);
}

Shared<JsonObject> QuestLogicFillOrders::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    saved->Set("c", filled);
    return saved;
}

void QuestLogicFillOrders::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    // A save without this entry starts from zero. Count is not saved here, so a changed Count
    // applies to running quests too.
    filled = JSONHelper::Get(saved, "c", 0);
}

}  // namespace Tolvar::SDK
