#pragma once

#include <string>
#include <vector>

#include "units/vehicles/VehicleViewController.h"

namespace Engine {
class Particles;
}  // namespace Engine

namespace Tolvar::SDK {

class Rotator3D;
class WiggleObject;

/// A ship that makes waves while it sails and rocks while it is moored.
class ShipViewController final : public VehicleViewController {
public:
    static void Describe(TypeBuilder<ShipViewController>& type);

    void StartPath(VehicleViewController& vehicle, VehiclePath& route) override;
    void StopPath(VehicleViewController& vehicle, VehiclePath& route) override;

private:
    void ShowSailing(bool isSailing) const;

    Ref<WiggleObject> wiggleObject;
    Ref<SceneObject> waves, circles;
};

/// A helicopter whose propellers spin up slowly when it takes off at home, and spin down slowly when it lands there. At
/// the far end of its trip they change at once.
class HelicopterViewController final : public TimelineVehicleViewController {
public:
    static void Describe(TypeBuilder<HelicopterViewController>& type);

    struct Propeller {
        static void Describe(TypeBuilder<Propeller>& type);

        Ref<Rotator3D> Rotator;
        Ref<Engine::Particles> Particles;
        // The values at full power, which are read from the two components.
        Vec3 RotationFullSpeed;
        float EmissionRate = 0;
    };

    void StartPath(VehicleViewController& vehicle, VehiclePath& route) override;
    void StopPath(VehicleViewController& vehicle, VehiclePath& route) override;
    void StartPath(bool isInstant);
    void StopPath(bool isInstant);
    /// A negative number of seconds means no fade-in, or the sound's own fade-out.
    void StartSound(float fadeIn);
    void StopSound(float fadeOut) const;

    void OnCreate() override;
    void OnEnable() override;

private:
    Routine<> StartPropellers(float duration);
    Routine<> DisablePropellers(float duration);
    Routine<> ChangePower(float from, float to, float duration);
    void SetPower(float share) const;

    Ref<VehiclePath> returnPath;
    std::string audioClip;  // the id of the engine's sound
    std::vector<Propeller> propellers;
    float startDuration = 3, stopDuration = 3;  // seconds
    RoutineRef<> animationRoutine;
};

}  // namespace Tolvar::SDK
