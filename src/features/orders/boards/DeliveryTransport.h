#pragma once

#include <string>
#include <vector>

#include "orders/boards/CargoTransport.h"
#include "orders/boards/DeliveryViewPart.h"

namespace Tolvar::SDK {

/// Chooses the routes of a board's vehicle.
class DeliveryTransportController {
public:
    struct Routes {
        static void Describe(TypeBuilder<Routes>& type);

        Ref<VehiclePath> PathOut, PathIn;
    };

    /// Returns an action that sends the vehicle for the rest of the board's trip. The route is that of the request's
    /// giver, or a random one if `request` is null. Without routes the vehicle takes its own.
    static Action<> Send(EntityDelivery& board, const std::vector<Routes>& routes, const Ref<ICargoTransport>& vehicle,
                         const QuestInfo* request);
    static void OnRepaired(const EntityDelivery& board, ICargoTransport& vehicle, bool comeInOnRepair);
};

/// Connects a board with its vehicle: sends it, reports its return, and handles taps while it is away. Every board
/// needs one, because only the vehicle's return makes rewards ready.
class DeliveryTransportViewController : public DeliveryViewPart {
public:
    static void Describe(TypeBuilder<DeliveryTransportViewController>& type);

    const Ref<ICargoTransport>& Vehicle() const { return vehicle; }
    bool needAllTaskComplete() const { return owner->NeedAllTaskComplete(); }

    /// Queues the vehicle's start. Without a delay it waits until no window is open.
    void Send();
    /// Charges gems for the rest of the trip.
    void SpeedUp();
    /// Returns true if the tap is consumed, so that the board's window stays closed.
    virtual bool OnTap(bool isOwner);

private:
    void OnBound() override;
    void ResumeTrip();
    void HandleReturn();
    void HandleInstantComplete();
    void HandleReset();
    void HandleTransportInPark();
    void HandleGetReward(EntityDelivery& board, QuestInfo& request);
    Ref<SceneObject> VehicleObject() const;

    Ref<ICargoTransport> vehicle;
    std::vector<DeliveryTransportController::Routes> routes;
    bool comeInOnRepair = true, regenerateOnReturn = true;
    bool skipOnTapInteractionExceptSpeedUp = false;  // Set it if the board's window shows the trip itself.
    int delayBeforeStartVehicle = 0;                 // seconds
    StringLocale progressTitleTag = "delivery_progress_title", transportComeInTag = "vehicle_coming";
    bool usePuffOnInstantComplete = true;
    std::string effectName = "Puff";
    DisplayType displayType = DisplayType::Hidden;

    /// Why an empty vehicle is on its way to the board. One that is to be sent leaves again as soon as it has parked.
    enum class Approach { None, ToBeLoaded, ToBeSent };
    Approach approach = Approach::None;
    bool isSpeedUp = false;
    bool isBack = false;  // The vehicle has reported its return, possibly before the board's arrival time.
};

}  // namespace Tolvar::SDK
