#pragma once

#include <string>
#include <vector>

#include "engine/events/Subscriptions.h"
#include "units/vehicles/Vehicle.h"

namespace Engine {
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

class Carriage;
class EntityDelivery;

/// A vehicle that stays away until its owner summons it. If the owner is an order board, it pulls one carriage for each
/// of the board's slots.
class Train final : public Vehicle {
public:
    static void Describe(TypeBuilder<Train>& type);

    /// Raised when the train has gone out of sight.
    Event<> OnAwayEvent;

    /// Returns null unless the owner is an order board.
    Ref<EntityDelivery> TrainOwner() const;
    /// Returns all carriages that have been made, including the inactive ones that are kept for reuse.
    const std::vector<Ref<Carriage>>& Carriages() const { return carriages; }

    /// An animated change shows or hides the carriages one by one, each with a puff.
    enum class Change { Instant, Animated };
    void SetCarriageCount(int count, Change change);
    void InitCarriages(Change change);
    void ResetCarriagePositions();

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnCreate() override;
    void OnDestroy() override;

private:
    void OnPathBegin(const PathData& path) override;
    void OnAway() override;
    void OnReturn() override;

    void AddCarriage();
    void PlaceCarriage(size_t index);
    /// Returns whether the carriage's state changed.
    bool EnableCarriage(size_t index, bool isOn, Change change);
    Routine<> SetCarriageCountSmooth(size_t count);
    void ShowMoving(bool isOn) const;

    Ref<StateAnimator> anim;  // optional; its parameter "IsMoving" follows the motion
    std::string train;        // the id of the sound that plays on arrival
    Ref<SceneObject> carriageParent, carriageFollowPoint;
    Ref<Carriage> defaultCarriage;
    Vec3 carriageSpacing{1, 0, 0};

    std::vector<Ref<Carriage>> carriages;
    RoutineRef<> setCountRoutine;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
