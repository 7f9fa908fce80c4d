#pragma once

#include <string>
#include <vector>

#include "engine/events/Subscriptions.h"
#include "entities/views/IEntityView.h"
#include "orders/boards/CargoVehicles.h"

namespace Tolvar::SDK {

class EntityAirport;

/// A plane whose propellers spin up and down with its flights, and which rocks while it is parked.
class AirplaneViewController final : public VehicleViewController {
public:
    static void Describe(TypeBuilder<AirplaneViewController>& type);

    /// Raised when the plane has landed.
    Event<> OnReturn;

    bool isAvailable() const { return !IsMove() && isParking; }

    /// Puts the plane at the start of its approach and flies it in.
    void Summon();
    void Send();
    /// Puts the plane at the end of its way out.
    void PutInEndPoint();

    void StartPath(VehicleViewController& vehicle, VehiclePath& route) override;
    void StopPath(VehicleViewController& vehicle, VehiclePath& route) override;
    void OnCreate() override;

private:
    using Propeller = HelicopterViewController::Propeller;

    void SetParking(bool isOn);
    void SetPower(double share) const;
    Routine<> SpinUp();
    Routine<> SpinDown();

    std::vector<Propeller> propellers;
    Ref<VehiclePath> pathOut, pathIn;
    Ref<WiggleObject> wiggleObject;

    bool isParking = false;
    RoutineRef<> propellersRoutine;
};

/// Turns the airport's events into flights of its plane, and handles taps on the airport.
class AirportViewController final : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<AirportViewController>& type);

    static constexpr const char* BubbleGroupKey = "tourists";

    void Init(EntityBase& entity, const EntityData& data) override;
    /// Lets the tourists out of a parked plane, or opens the airport's window during a flight. Always consumes the tap.
    bool OnSelect(bool isCurrentPlayer);

private:
    void Summon();
    void SpeedUp();
    void ShowBubble();
    void HideBubble();

    std::string comingBackTag = "plane_comes", unavailibaleSpawn = "spawn_unavailiable";
    Ref<AirplaneViewController> vehicle;

    Ref<EntityAirport> owner;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
