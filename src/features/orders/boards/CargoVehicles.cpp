/*
 * Turns the start and end of a vehicle's route into looks and sound: a ship swaps its sailing and
 * mooring effects, a helicopter ramps its propellers and plays its engine. The route handlers are
 * told which vehicle an event concerns, so both classes compare it with themselves before touching
 * their own parts. For the helicopter, the route also picks a slow or an instant change, which is
 * then carried out by one routine at a time. OnCreate must have stored the full propeller values
 * before SetPower scales them.
 */
#include "orders/boards/CargoVehicles.h"

#include <cmath>

#include "engine/particles/Particles.h"
#include "engine/time/Time.h"
#include "presentation/animators/WiggleObject.h"
#include "presentation/sound/AudioObject.h"
#include "presentation/sound/Sound.h"
#include "presentation/tweeners/Rotator.h"
#include "units/vehicles/VehiclePath.h"

namespace Tolvar::SDK {

namespace {

constexpr float HelicopterFadeSeconds = 0.25f;

}  // namespace

void ShipViewController::Describe(TypeBuilder<ShipViewController>& type) {
    type.Name("ShipViewController")
        .Base<VehicleViewController>()
        .Field("wiggleObject", &ShipViewController::wiggleObject)
        .Field("waves", &ShipViewController::waves)
        .Field("circles", &ShipViewController::circles);
}

// Events of other vehicles still reach the base class; only the ship's own look is filtered.
// IsMove is asked after the base call, so the look follows the state in which that call leaves the
// ship.
void ShipViewController::StartPath(VehicleViewController& vehicle, VehiclePath& route) {
    VehicleViewController::StartPath(vehicle, route);
    if (&vehicle == this) ShowSailing(IsMove());
}

void ShipViewController::StopPath(VehicleViewController& vehicle, VehiclePath& route) {
    VehicleViewController::StopPath(vehicle, route);
    if (&vehicle == this) ShowSailing(false);
}

void ShipViewController::ShowSailing(bool isSailing) const {
    if (wiggleObject) wiggleObject->ToggleWiggle(!isSailing);
    if (waves) waves->SetActive(isSailing);
    if (circles) circles->SetActive(!isSailing);
}

// HelicopterViewController --------------------------------------------------------------------------------------------

void HelicopterViewController::Propeller::Describe(TypeBuilder<Propeller>& type) {
    type.Field("Rotator", &Propeller::Rotator).Field("Particles", &Propeller::Particles);
}

void HelicopterViewController::Describe(TypeBuilder<HelicopterViewController>& type) {
    type.Name("HelicopterViewController")
        .Base<TimelineVehicleViewController>()
        .Field("returnPath", &HelicopterViewController::returnPath)
        .Field("audioClip", &HelicopterViewController::audioClip)
        .Field("propellers", &HelicopterViewController::propellers)
        .Field("startDuration", &HelicopterViewController::startDuration)
        .Field("stopDuration", &HelicopterViewController::stopDuration);
}

// The full values are read only once; after a flight the components hold those of the stopped propeller.
void HelicopterViewController::OnCreate() {
    TimelineVehicleViewController::OnCreate();
    for (Propeller& propeller : propellers) {
        propeller.RotationFullSpeed = propeller.Rotator->RotationSpeed;
        propeller.EmissionRate = propeller.Particles->Rate();
    }
}

void HelicopterViewController::OnEnable() {
    TimelineVehicleViewController::OnEnable();
    for (const Propeller& propeller : propellers) {
        propeller.Rotator->SetEnabled(false);
        propeller.Particles->Stop();
        propeller.Particles->Clear();
        propeller.Particles->GetObject().SetActive(false);
    }
}

void HelicopterViewController::StartPath(VehicleViewController& vehicle, VehiclePath& route) {
    if (&vehicle != this) return;
    // Starting on returnPath means leaving the far end, so the power jumps. Any other route counts
    // as a take-off at home and ramps over startDuration.
    StartPath(returnPath == &route);
    TimelineVehicleViewController::StartPath(vehicle, route);
}

void HelicopterViewController::StopPath(VehicleViewController& vehicle, VehiclePath& route) {
    if (&vehicle != this) return;
    TimelineVehicleViewController::StopPath(vehicle, route);
    // The test is the reverse of the one in StartPath, because here the route has just ended:
    // returnPath ends at home. With the default durations, that landing takes 3 seconds and one at
    // the far end 0.
    StopPath(returnPath != &route);
}

void HelicopterViewController::StartPath(bool isInstant) {
    StartSound(isInstant ? HelicopterFadeSeconds : -1);
    animationRoutine.Stop();
    animationRoutine = Start(StartPropellers(isInstant ? 0 : startDuration));
}

void HelicopterViewController::StopPath(bool isInstant) {
    StopSound(isInstant ? HelicopterFadeSeconds : -1);
    // A routine that is still running would go on writing speeds and rates against the new one. In
    // StartPath, this also cancels a pending switch-off that would hide the particles of
    // propellers already turning again.
    animationRoutine.Stop();
    animationRoutine = Start(DisablePropellers(isInstant ? 0 : stopDuration));
}

void HelicopterViewController::StartSound(float fadeIn) {
    const Ref<AudioObject> sound = audioClip.empty() ? nullptr : Sound::Play(audioClip, {.parent = &GetObject()});
    if (sound && fadeIn >= 0) sound->FadeIn(fadeIn);
}

void HelicopterViewController::StopSound(float fadeOut) const {
    if (!audioClip.empty()) Sound::Stop(audioClip, fadeOut);
}

void HelicopterViewController::SetPower(float share) const {
    for (const Propeller& propeller : propellers) {
        propeller.Rotator->RotationSpeed = propeller.RotationFullSpeed * share;
        propeller.Particles->SetRate(propeller.EmissionRate * share);
    }
}

Routine<> HelicopterViewController::ChangePower(float from, float to, float duration) {
    const double start = Time::Now();
    for (double passed = 0; passed < duration; passed = Time::Now() - start) {
        SetPower(std::lerp(from, to, static_cast<float>(passed / duration)));
        co_await Frame();
    }
    SetPower(to);
}

Routine<> HelicopterViewController::StartPropellers(float duration) {
    constexpr float IdlePower = 0.3f;
    for (const Propeller& propeller : propellers) {
        propeller.Rotator->SetEnabled(true);
        propeller.Particles->GetObject().SetActive(true);
        propeller.Particles->Play();
    }
    co_await ChangePower(IdlePower, 1, duration);
}

Routine<> HelicopterViewController::DisablePropellers(float duration) {
    constexpr double SettleSeconds = 0.5;
    co_await ChangePower(1, 0, duration);
    for (const Propeller& propeller : propellers) {
        propeller.Rotator->SetEnabled(false);
        propeller.Particles->Stop();
    }
    // The objects stay active for half a second after the particles are told to stop, even when
    // the power drop itself was instant.
    co_await Seconds(SettleSeconds);
    for (const Propeller& propeller : propellers) propeller.Particles->GetObject().SetActive(false);
}

}  // namespace Tolvar::SDK
