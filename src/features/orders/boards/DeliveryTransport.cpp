/*
 * Keeps a board's vehicle in step with its trips. Board events lead to Send, which queues the
 * start. When the vehicle reports its return, HandleReturn tells DeliveryController, and the
 * parking event lets HandleTransportInPark refill the board. Three fields carry the state between
 * these calls: approach for an empty vehicle still arriving, isSpeedUp for a trip cut short and
 * isBack for a vehicle that has returned. Events are subscribed before ResumeTrip, so that a
 * return during the resumption is heard.
 */
#include "orders/boards/DeliveryTransport.h"

#include <algorithm>

#include "core/extensions/ExList.h"
#include "core/runtime/Delay.h"
#include "core/runtime/Effects.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/repair/ComponentRepairable.h"
#include "gui/toasts/SoaringText.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"
#include "items/tasks/Tasks.h"
#include "orders/boards/DeliveryController.h"
#include "orders/boards/DeliveryRequests.h"
#include "player/profile/Player.h"
#include "units/vehicles/VehiclePath.h"

namespace Tolvar::SDK {

void DeliveryTransportController::Routes::Describe(TypeBuilder<Routes>& type) {
    type.Field("pathOut", &Routes::PathOut).Field("pathIn", &Routes::PathIn);
}

Action<> DeliveryTransportController::Send(EntityDelivery& board, const std::vector<Routes>& routes,
                                           const Ref<ICargoTransport>& vehicle, const QuestInfo* request) {
    const Routes route =
        request != nullptr ? ExList::GetClamped(routes, request->questGiver) : ExList::GetRandom(routes);
    return {&board, [&board, vehicle, route] {
                // The time is read when the action runs, not when it is made. If a trip has 60
                // seconds left and the start is delayed by 5, the vehicle gets 55.
                if (vehicle) vehicle->Send(board.SecondsTillArrival(), route.PathOut, route.PathIn);
            }};
}

void DeliveryTransportController::OnRepaired(const EntityDelivery& board, ICargoTransport& vehicle,
                                             bool comeInOnRepair) {
    if (!comeInOnRepair) return;
    const Shared<QuestInfo> first = ExList::First(board.Requests);
    // Only the first slot decides whether the vehicle comes loaded, and an empty one counts as
    // unloaded.
    vehicle.Summon(
        DeliveryRequests::Is(first, QuestState::Pending) || DeliveryRequests::Is(first, QuestState::Complete), 0,
        nullptr);
}

// DeliveryTransportViewController -------------------------------------------------------------------------------------

void DeliveryTransportViewController::Describe(TypeBuilder<DeliveryTransportViewController>& type) {
    using Self = DeliveryTransportViewController;
    type.Name("DeliveryTransportViewController")
        .Base<DeliveryViewPart>()
        .Field("_vehicle", &Self::vehicle)
        .Field("routes", &Self::routes)
        .Field("comeInOnRepair", &Self::comeInOnRepair)
        .Field("regenerateOnReturn", &Self::regenerateOnReturn)
        .Field("skipOnTapInteractionExceptSpeedUp", &Self::skipOnTapInteractionExceptSpeedUp)
        .Field("delayBeforeStartVehicle", &Self::delayBeforeStartVehicle)
        .Field("progressTitleTag", &Self::progressTitleTag)
        .Field("transportComeInTag", &Self::transportComeInTag)
        .Field("usePuffOnInstantComplete", &Self::usePuffOnInstantComplete)
        .Field("_effectName", &Self::effectName)
        .Field("_displayType", &Self::displayType);
}

void DeliveryTransportViewController::OnBound() {
    using Self = DeliveryTransportViewController;
    subscriptions.Add<&Self::HandleReturn>(vehicle->OnReturn, this);
    if (const auto repair = owner->GetData<ComponentRepairableData>(); repair && repair->IsBroken()) {
        subscriptions.Add(ComponentRepairable::OnRepaired, this, [this](EntityBase& repaired) {
            if (owner.Get() != &repaired) return;
            // Set before the summon, so that a send during the approach is put off and even an
            // immediate return finds it.
            if (comeInOnRepair) approach = Approach::ToBeLoaded;
            DeliveryTransportController::OnRepaired(*owner, *vehicle, comeInOnRepair);
        });
    }
    if (const auto map = owner->GetData<ComponentMapObjectData>()) {
        subscriptions.Add<&Self::OnTap>(map->OnSelectFirst, this);
        // A tap on the vehicle goes to the map object and so acts like a tap on the board.
        subscriptions.Add<&ComponentMapObjectData::OnObjectSelect>(vehicle->OnTransportTap, map.Get());
    }

    // A board with a single slot is full after one request, and announces the send itself.
    Follow(DeliveryController::OnRequestComplete, [this] {
        if (!needAllTaskComplete() && owner->Requests.size() > 1) Send();
    });
    Follow(DeliveryController::OnAllRequestComplete, [this] { Send(); });
    Follow(DeliveryController::OnArriveTimeChanged, [this] {
        // A vehicle that is already back has no trip to adjust, so its return is reported again
        // for the new time.
        if (isBack) return HandleReturn();
        vehicle->ChangeArriveTime(owner->SecondsTillArrival());
    });
    Follow(DeliveryController::OnInstantComplete, [this] { HandleInstantComplete(); });
    Follow(DeliveryController::OnReset, [this] { HandleReset(); });
    Follow(DeliveryController::OnTransportInPark, [this] { HandleTransportInPark(); });
    subscriptions.Add<&Self::HandleGetReward>(DeliveryController::OnGetReward, this);
    ResumeTrip();
}

void DeliveryTransportViewController::ResumeTrip() {
    if (owner->arriveTime.IsSet()) {
        vehicle->Summon(owner->IsSomeRequestsComplete(), owner->SecondsTillArrival(), nullptr);
    } else if (!needAllTaskComplete()) {
        // Collecting one reward clears the arrival time of all requests, including those still on their way.
        for (const Shared<QuestInfo>& request : owner->GetTasks()) {
            if (!DeliveryRequests::Is(request, QuestState::Pending)) continue;
            Tasks::Get(owner->Player())->QuestComplete(request, Tasks::Notify::Silent);
        }
    }
}

Ref<SceneObject> DeliveryTransportViewController::VehicleObject() const {
    // A cast to a reference throws std::bad_cast on failure, so every vehicle has to be a
    // Component as well.
    return &dynamic_cast<Component&>(*vehicle).GetObject();
}

void DeliveryTransportViewController::Send() {
    if (approach != Approach::None) {
        // The empty vehicle must park first. HandleReturn then finds ToBeSent and calls Send
        // again.
        approach = Approach::ToBeSent;
        return;
    }
    isBack = false;
    const Action<> start = DeliveryTransportController::Send(*owner, routes, vehicle, nullptr);
    // The queue is keyed by this component, which lets HandleReset and OnDestroy cancel a start
    // that has not happened yet.
    Delay::CallInQueueLate(start, this, delayBeforeStartVehicle);
}

void DeliveryTransportViewController::SpeedUp() {
    if (owner) DeliveryController::SpeedUp(*owner);
}

void DeliveryTransportViewController::HandleInstantComplete() {
    // A vehicle that has parked early won't report its return again.
    if (isBack) return HandleReturn();
    // Has to come before the vehicle's call, because a return reported from within it already
    // reads the flag.
    isSpeedUp = true;
    vehicle->SpeedUp();
    if (usePuffOnInstantComplete) Effects::PlayPuff(VehicleObject()->Position(), effectName);
}

void DeliveryTransportViewController::HandleReset() {
    // A start still waiting in the queue would send the vehicle away after the reset.
    Delay::RemoveQueue(this);
    approach = Approach::ToBeLoaded;
    vehicle->Summon(false, 0, nullptr);
}

void DeliveryTransportViewController::HandleReturn() {
    // The exchange clears approach before Send reads it; otherwise Send would only note ToBeSent
    // again and the vehicle would stay. After a speed-up the trip is already over, so the return
    // is reported instead of starting it.
    if (std::exchange(approach, Approach::None) == Approach::ToBeSent && !isSpeedUp) return Send();
    isBack = true;
    if (owner) DeliveryController::TransportInPark(*owner);
}

void DeliveryTransportViewController::HandleTransportInPark() {
    isSpeedUp = false;
    // A send at the end of the board's time may also have left nothing but cancelled requests.
    const bool isSpent =
        needAllTaskComplete() && owner->IsWaitAnyRequests() && owner->CountRequests(QuestState::Active) == 0;
    if (!regenerateOnReturn || !(owner->AreSlotsEmpty() || isSpent)) return;
    // Cleared before new requests are made, so that whatever reacts to them does not see the old
    // trip.
    owner->arriveTime = {};
    DeliveryController::GenerateRequests(*owner, true);
    vehicle->UnLoad();
}

void DeliveryTransportViewController::HandleGetReward(EntityDelivery& board, QuestInfo& request) {
    if (owner != &board) return;
    vehicle->UnLoad();
    // The effect depends on the display type and the request's state, but unloading and the reset
    // of DroppedRequests happen for every reward of this board.
    if (displayType != DisplayType::Hidden && request.State() != QuestState::None) {
        PlayerItems::EffectDelayExecute(request.RewardItems(), VehicleObject().Get(), displayType);
    }
    board.DroppedRequests = 0;
}

bool DeliveryTransportViewController::OnTap(bool isOwner) {
    constexpr float ToastSeconds = 2.5f;
    if (!isOwner) return true;
    // The condition covers two setups. With the skip option only a speed-up shows the toast;
    // without it, a vehicle that still moves while no timer is running does.
    if (skipOnTapInteractionExceptSpeedUp ? isSpeedUp : vehicle->IsMoving() && !owner->IsTimerInProgress()) {
        SoaringText::Show(transportComeInTag.Text(), ToastSeconds);
        return true;
    }
    if (!skipOnTapInteractionExceptSpeedUp && owner->IsTimerInProgress()) {
        GUIController::ShowProgress(owner, {.finishTime = owner->arriveTime,
                                            .seconds = owner->DeliveryTime(),
                                            .name = progressTitleTag.Text(),
                                            .speedUp = Bind<&DeliveryTransportViewController::SpeedUp>(this)});
    }
    return false;
}

}  // namespace Tolvar::SDK
