#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

class AnimatorEventReciever;
class ModeSwitcher;
class VehiclePath;
class VehicleViewController;

/// The vehicle of an order board. Wherever a path is null, the vehicle takes its own.
class ICargoTransport {
public:
    virtual ~ICargoTransport() = default;

    /// Raised when the vehicle is back, when it has been unloaded, and when it has been loaded and departs.
    Event<> OnReturn, OnUnload, OnLoad;
    /// Raised by a tap on the standing vehicle.
    Event<> OnTransportTap;

    /// Puts the vehicle in its park at once, as if it had just returned.
    virtual void PutInPark(bool withCargo) = 0;
    /// Brings the vehicle in so that it arrives in `seconds`, or as soon as it can.
    virtual void Summon(bool withCargo, int seconds, const Ref<VehiclePath>& wayIn) = 0;
    /// Loads the vehicle and sends it on a round trip of `seconds`.
    virtual void Send(int seconds, const Ref<VehiclePath>& wayOut, const Ref<VehiclePath>& wayIn) = 0;
    virtual void SpeedUp() = 0;
    virtual void ChangeArriveTime(int seconds) = 0;
    virtual bool IsMoving() const = 0;
    /// Shows the vehicle empty.
    virtual void UnLoad() = 0;
};

/// Drives a `VehicleViewController` out and back, and shows its load through the modes of a switcher. The modes `Cargo`
/// and `Empty` must play clips that raise the events `finishLoading` and `finishUnloading`; the trip waits for them.
class CargoTransportViewController final : public Component, public ICargoTransport, public IClickable {
public:
    static void Describe(TypeBuilder<CargoTransportViewController>& type);

    enum class CargoState : uint8_t { Empty, Cargo, Reward };

    CargoState Cargo() const;
    void SetCargo(CargoState state);
    /// Returns whether the vehicle stands in its park.
    bool isAvailable() const;

    void PutInPark(bool withCargo) override;
    void Summon(bool withCargo, int seconds, const Ref<VehiclePath>& wayIn) override;
    void Send(int seconds, const Ref<VehiclePath>& wayOut, const Ref<VehiclePath>& wayIn) override;
    void SpeedUp() override;
    void ChangeArriveTime(int seconds) override;
    bool IsMoving() const override;
    void UnLoad() override;
    void OnTap() override;

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }
    void OnDestroy() override;

private:
    VehiclePath& pathOut() const;
    VehiclePath& pathIn() const;
    void SummonBack();
    void SummonNow(bool withCargo);
    void HandleAnimationEvent(const std::string& eventName);
    void HandleFinished(VehicleViewController& finished, VehiclePath& path);
    void ReachFarEnd();
    void Park();

    Ref<ModeSwitcher> cargoSwitcher;
    Ref<AnimatorEventReciever> eventReciever;
    std::string finishLoading = "finishLoading", finishUnloading = "finishUnloading";
    Ref<VehicleViewController> vehicle;
    bool UnloadOnReturn = true;  // If set, the return is reported after the unloading.
    bool WarpOnSend = false;
    Ref<VehiclePath> defaultPathOut, defaultPathIn;

    Ref<VehiclePath> customPathOut, customPathIn;
    bool isSummoned = false, isParking = true, isSpeedUp = false, isInLoad = false;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
