#pragma once

#include <string>
#include <vector>

#include "orders/boards/DeliveryViewPart.h"
#include "units/vehicles/Vehicle.h"
#include "units/vehicles/VehicleViewController.h"

// Small components that change a vehicle's look or play a sound as it drives.

namespace Engine {
class Material;
class SpriteView;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class ModeSwitcher;

/// A carriage of an order board's vehicle. The carriages of a view stand for the board's slots, in order.
class Carriage final : public DeliveryViewPart {
public:
    static void Describe(TypeBuilder<Carriage>& type);

    enum class Mode { Idle, Moving, Loaded };

    /// Makes the carriage stand for `slot` of `board`, whatever its place in the view, and shows it empty.
    void Show(EntityDelivery& board, size_t slot);

private:
    void OnBound() override;
    void OnRequestComplete(EntityDelivery& board, QuestInfo& request);
    void OnVehicleStart(VehicleViewController& started);
    void OnVehicleFinished(VehicleViewController& finished);
    void RestartAnimator() const;

    Ref<StateAnimator> animator;
    Ref<SceneObject> gold;  // for layouts; the game doesn't read it
    std::string soundPutGood;
    Ref<VehicleViewController> vehicle;
    Ref<ModeSwitcher> modeSwitcher;

    size_t questIndex = 0;
};

/// Gives sprites one material while their `Vehicle` drives, and another while it stands.
class VehicleMaterialSwapper final : public Component, public IVehicleMoveReactor {
public:
    static void Describe(TypeBuilder<VehicleMaterialSwapper>& type);

    void PathBegin(const Vehicle::PathData&) override { Apply(MaterialMoving); }
    void PathDone(const Vehicle::PathData&) override { Apply(MaterialIdle); }
    void OnMove(SceneObject*, const Vehicle::Step&) override {}

private:
    void Apply(const Ref<Material>& material) const;

    Ref<Material> MaterialMoving, MaterialIdle;
    std::vector<Ref<SpriteView>> Renderers;
};

/// Sets mode 1 while an order board's vehicle drives, and mode 0 when it has stopped.
class VehicleViewControllerAnimator final : public DeliveryViewPart {
public:
    static void Describe(TypeBuilder<VehicleViewControllerAnimator>& type);

private:
    void OnBound() override;

    Ref<ModeSwitcher> modeSwitcher;
};

/// Plays a sound when any vehicle starts one particular route.
class VehicleSound final : public Component {
public:
    static void Describe(TypeBuilder<VehicleSound>& type);

    void OnCreate() override;

private:
    void OnVehicleStart(VehicleViewController& vehicle, VehiclePath& route);

    std::string audioClip;
    Ref<VehiclePath> path;
    float volume = 1;
};

}  // namespace Tolvar::SDK
