#pragma once

#include <vector>

#include "core/data/Expression.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "entities/base/EntityData.h"

namespace Tolvar::SDK {

class EntityAirport;
class UnitPathPosition;

/// Lets a group of tourists out of the airport's plane, one by one. There is at most one tourist of each kind, so list
/// at least as many kinds as the airport's largest capacity.
class TouristsSpawner final : public Component {
public:
    static void Describe(TypeBuilder<TouristsSpawner>& type);

    static const Ref<TouristsSpawner>& Instance() { return instance; }

    /// Raised when the last tourist of a group has appeared.
    Event<> OnSpawnCompleted;

    int InsideCooldown() const;
    const Ref<UnitPathPosition>& AirportEntrace() const { return airportEntace; }
    /// Returns the number of tourists that aren't leaving.
    static int ExistingTouristsCount();
    /// Returns false if the town has as many tourists as the airport allows, or has no airport. It is also false while
    /// every kind is still in town, because the plane would leave without letting anyone out.
    bool CanSpawn() const { return FreePlaces() > 0 && !GetUnusedEntities().empty(); }
    std::vector<Ref<EntityData>> GetUnusedEntities() const;

    /// Does nothing while a group is being let out.
    void SpawnTourists();

    void OnCreate() override;

private:
    static int FreePlaces();
    Routine<> Spawn();

    static constinit Ref<TouristsSpawner> instance;

    std::vector<Ref<EntityData>> touristsData;
    Expression insideCooldown = "180";  // "L" is the player's level
    Ref<UnitPathPosition> airportEntace;

    RoutineRef<> spawning;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
