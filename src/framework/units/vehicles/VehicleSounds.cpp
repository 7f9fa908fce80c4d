/*
 * Listens to the shared start and finish events while enabled, and plays the matching sound when
 * the vehicle named sits on the same object. `OnDisable` must mirror `OnEnable`, since the static
 * events outlive the component.
 */
#include "units/vehicles/VehicleSounds.h"

#include "core/runtime/AudioController.h"
#include "engine/scene/SceneObject.h"
#include "units/vehicles/VehicleViewController.h"

namespace Tolvar::SDK {

void VehicleSounds::Describe(TypeBuilder<VehicleSounds>& type) {
    type.Name("Tolvar.SDK.World.VehicleSounds")
        .Base<Component>()
        .Field("startSound", &VehicleSounds::startSound)
        .Field("finishSound", &VehicleSounds::finishSound);
}

void VehicleSounds::OnEnable() {
    VehicleController::OnStart.Add<&VehicleSounds::PlayStart>(this);
    VehicleController::OnFinished.Add<&VehicleSounds::PlayFinish>(this);
}

void VehicleSounds::OnDisable() {
    VehicleController::OnStart.Remove<&VehicleSounds::PlayStart>(this);
    VehicleController::OnFinished.Remove<&VehicleSounds::PlayFinish>(this);
}

void VehicleSounds::Play(const VehicleViewController& vehicle, const std::string& sound) const {
    // The events report other vehicles too, so the objects are compared first. An empty id means
    // silence.
    if (&vehicle.GetObject() == &GetObject() && !sound.empty()) AudioController::Play(sound, GetObject().Position());
}

}  // namespace Tolvar::SDK
