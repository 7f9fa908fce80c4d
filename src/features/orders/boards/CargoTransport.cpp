/*
 * Moves a vehicle through a trip: load, drive out, come back with the reward, unload and park.
 * Send starts the loading and sets the timer for the return; the animation event at the end of
 * loading starts the drive, and the finished path decides between ReachFarEnd and Park. The way
 * back starts through SummonBack, called by the timer, by SpeedUp or at the far end. The flags for
 * parking, loading, summoned and sped up decide whether a call acts at once, is remembered or is
 * dropped.
 */
#include "orders/boards/CargoTransport.h"

#include "core/runtime/Delay.h"
#include "presentation/animators/AnimatorEventReciever.h"
#include "presentation/modes/ModeSwitcher.h"
#include "units/vehicles/VehicleController.h"
#include "units/vehicles/VehiclePath.h"
#include "units/vehicles/VehicleViewController.h"

namespace Tolvar::SDK {

void CargoTransportViewController::Describe(TypeBuilder<CargoTransportViewController>& type) {
    using Self = CargoTransportViewController;
    type.Name("CargoTransportViewController")
        .Base<Component>()
        .Field("_cargoSwitcher", &Self::cargoSwitcher)
        .Field("eventReciever", &Self::eventReciever)
        .Field("finishLoading", &Self::finishLoading)
        .Field("finishUnloading", &Self::finishUnloading)
        .Field("_vehicle", &Self::vehicle)
        .Field("UnloadOnReturn", &Self::UnloadOnReturn)
        .Field("WarpOnSend", &Self::WarpOnSend)
        .Field("_pathOut", &Self::defaultPathOut)
        .Field("_pathIn", &Self::defaultPathIn);
}

void CargoTransportViewController::OnEnable() {
    if (eventReciever) {
        subscriptions.Add<&CargoTransportViewController::HandleAnimationEvent>(eventReciever->onEvent, this);
    }
    subscriptions.Add<&CargoTransportViewController::HandleFinished>(VehicleController::OnFinished, this);
    // Neither Send nor the loading event clears `isParking`, so a loading transport counts as
    // parked until its vehicle starts.
    subscriptions.Add(VehicleController::OnStart, this, [this](VehicleViewController& started) {
        if (vehicle == &started) isParking = false;
    });
    isInLoad = false;
    SetCargo(CargoState::Empty);
}

// The timed calls are queued under this object and must not outlive it.
void CargoTransportViewController::OnDestroy() { Delay::RemoveQueue(this); }

VehiclePath& CargoTransportViewController::pathOut() const { return customPathOut ? *customPathOut : *defaultPathOut; }

VehiclePath& CargoTransportViewController::pathIn() const { return customPathIn ? *customPathIn : *defaultPathIn; }

CargoTransportViewController::CargoState CargoTransportViewController::Cargo() const {
    return static_cast<CargoState>(cargoSwitcher->Mode());
}

void CargoTransportViewController::SetCargo(CargoState state) {
    if (cargoSwitcher) cargoSwitcher->SetMode(state);
}

// Collecting an earlier reward must not interrupt the loading clip, because the departure waits for its event.
void CargoTransportViewController::UnLoad() {
    if (!isInLoad) SetCargo(CargoState::Empty);
}

bool CargoTransportViewController::isAvailable() const { return isParking && !vehicle->IsMove(); }

bool CargoTransportViewController::IsMoving() const { return isSpeedUp || vehicle->IsMove(); }

void CargoTransportViewController::OnTap() {
    // A transport that waits at the far end is neither parked nor loading, and can be tapped as
    // well.
    if (!IsMoving() && (isParking || !isInLoad)) OnTransportTap.Raise();
}

// The way out ---------------------------------------------------------------------------------------------------------

void CargoTransportViewController::Send(int seconds, const Ref<VehiclePath>& wayOut, const Ref<VehiclePath>& wayIn) {
    isInLoad = true;
    customPathOut = wayOut;
    customPathIn = wayIn;
    SetCargo(CargoState::Cargo);
    if (WarpOnSend) VehicleController::Warp(*vehicle, pathOut());
    // Has to follow the change of paths, because the wait is computed from their route times.
    ChangeArriveTime(seconds);
}

// The timer allows for the drive home: with 100 seconds to go and a way back of 30, the call comes
// after 70. If the way back takes as long as `seconds` or longer, the call comes after the time of
// the way out instead.
void CargoTransportViewController::ChangeArriveTime(int seconds) {
    const int64_t wayBack = pathIn().TimeForRoute();
    const int64_t wait = wayBack < seconds ? seconds - wayBack : pathOut().TimeForRoute();
    Delay::CallInQueueAt(Deadline::In(wait), Bind<&CargoTransportViewController::SummonBack>(this), this);
}

void CargoTransportViewController::HandleAnimationEvent(const std::string& eventName) {
    if (eventName == finishLoading) {
        OnLoad.Raise();
        if (!vehicle->IsMove()) VehicleController::StartPath(*vehicle, pathOut());
        // Cleared last, so that a summon made by a listener of OnLoad is remembered. With the flag
        // already cleared, SummonBack would drop it, as the vehicle still counts as parked.
        isInLoad = false;
    } else if (eventName == finishUnloading) {
        OnUnload.Raise();
        if (UnloadOnReturn) OnReturn.Raise();
    }
}

void CargoTransportViewController::HandleFinished(VehicleViewController& finished, VehiclePath& path) {
    // The event reports every vehicle, not just this one.
    if (vehicle != &finished) return;
    // The way in that the vehicle is on may have been replaced by an early `Send`.
    if (&path == &pathOut()) {
        ReachFarEnd();
    } else if (&path == &pathIn() || defaultPathIn == &path) {
        Park();
    }
}

void CargoTransportViewController::ReachFarEnd() {
    SetCargo(CargoState::Reward);
    if (isSummoned) Delay::Call(Action(this, [this] { SummonBack(); }));
}

// The way back --------------------------------------------------------------------------------------------------------

// A vehicle that is still loading or driving out remembers the call, and turns round at the far end.
void CargoTransportViewController::SummonBack() {
    // A call that finds the transport parked and idle has nothing to bring back.
    if (isParking && !isInLoad) return;
    isSummoned = true;
    if (!vehicle->IsMove() && !isInLoad) SummonNow(true);
}

void CargoTransportViewController::SummonNow(bool withCargo) {
    isParking = isInLoad = false;
    SetCargo(withCargo ? CargoState::Reward : CargoState::Empty);
    VehicleController::Warp(*vehicle, pathIn());
    VehicleController::StartPath(*vehicle, pathIn());
    // A speed-up requested on the way out also holds for the way back, as the flag lasts until
    // Park.
    if (isSpeedUp) VehicleController::SpeedUp(*vehicle);
}

// With 60 seconds and a route of 45, the vehicle is put on the way in and starts after 15. If the
// route takes 60 or more, it starts at once.
void CargoTransportViewController::Summon(bool withCargo, int seconds, const Ref<VehiclePath>& wayIn) {
    isParking = false;
    customPathIn = wayIn;
    const int64_t wait = seconds - pathIn().TimeForRoute();
    if (wait <= 0) return SummonNow(withCargo);
    VehicleController::Warp(*vehicle, pathIn());
    Delay::CallInQueueAt(Deadline::In(wait), Action(this, [this, withCargo] { SummonNow(withCargo); }), this);
}

void CargoTransportViewController::SpeedUp() {
    isSummoned = isSpeedUp = true;
    VehicleController::SpeedUp(*vehicle);
    // The timed return would otherwise summon the transport a second time.
    Delay::RemoveQueue(this);
    // While loading, `isParking` is still set, so only the flags are left behind and ReachFarEnd
    // makes the call later.
    if (!isParking) SummonBack();
    isParking = false;
}

void CargoTransportViewController::Park() {
    // The state of the trip is reset before OnReturn is raised, so a listener can call Send at
    // once without losing its new paths.
    isSpeedUp = isSummoned = false;
    isParking = true;
    customPathOut = customPathIn = nullptr;
    // With cargo, the return is reported once it has been unloaded.
    if (Cargo() == CargoState::Empty || !UnloadOnReturn) return OnReturn.Raise();
    isInLoad = false;
    SetCargo(CargoState::Empty);
}

void CargoTransportViewController::PutInPark(bool withCargo) {
    isParking = true;
    // Sets the reward as cargo, so that Park unloads it first if `UnloadOnReturn` is set.
    if (withCargo) ReachFarEnd();
    Park();
    // Park has dropped the custom paths, so this is the default way out.
    VehicleController::Warp(*vehicle, pathOut());
}

}  // namespace Tolvar::SDK
