/*
 * Lets a group of tourists appear at the airport, limited by its free places and by the kinds not
 * yet in town. SpawnTourists starts the routine Spawn, which picks the group once and then creates
 * its members with random pauses between them. The handle in `spawning` prevents a second group
 * meanwhile and lets a change of player stop the first.
 */
#include "town/visitors/TouristsSpawner.h"

#include <algorithm>

#include "core/runtime/Effects.h"
#include "engine/chance/Random.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "town/transport/EntityAirport.h"
#include "town/visitors/EntityTourist.h"
#include "units/walking/UnitPathPosition.h"

namespace Tolvar::SDK {

constinit Ref<TouristsSpawner> TouristsSpawner::instance;

void TouristsSpawner::Describe(TypeBuilder<TouristsSpawner>& type) {
    type.Name("TouristsSpawner")
        .Base<Component>()
        .Field("touristsData", &TouristsSpawner::touristsData)
        .Field("insideCooldown", &TouristsSpawner::insideCooldown)
        .Field("airportEntace", &TouristsSpawner::airportEntace);
}

void TouristsSpawner::OnCreate() {
    instance = this;
    // A group must not go on appearing in the next profile, nor send off the plane of a visited town.
    subscriptions.Add(Player::OnUnload, this, [this] { spawning.Stop(); });
    subscriptions.Add(Player::OnActiveChanged, this, [this] { spawning.Stop(); });
}

int TouristsSpawner::InsideCooldown() const {
    return insideCooldown.EvaluateToInt({{"L", static_cast<double>(Player::Active()->Level())}});
}

int TouristsSpawner::ExistingTouristsCount() {
    const auto isStaying = [](const EntityTourist& tourist) { return !tourist.IsCompleted(); };
    return static_cast<int>(PlayerEntities::Current()->FindAll<EntityTourist>(isStaying).size());
}

int TouristsSpawner::FreePlaces() {
    const Ref<EntityAirport> airport = PlayerEntities::Current()->FindFirst<EntityAirport>();
    // With a capacity of 4 and 3 tourists staying, 1 place is left. The lower bound of 0 matters
    // because Spawn casts the result to size_t, where a negative number would become huge.
    return airport ? std::max(airport->GetCapacity() - ExistingTouristsCount(), 0) : 0;
}

std::vector<Ref<EntityData>> TouristsSpawner::GetUnusedEntities() const {
    std::vector<Ref<EntityData>> kinds = touristsData;
    // Tourists on their way out still block their kind here, although ExistingTouristsCount no
    // longer counts them.
    std::erase_if(kinds, [](const auto& kind) { return !kind || PlayerEntities::Current()->GetEntity(*kind); });
    return kinds;
}

void TouristsSpawner::SpawnTourists() {
    if (!spawning.IsRunning()) spawning = Start(Spawn());
}

Routine<> TouristsSpawner::Spawn() {
    std::vector<Ref<EntityData>> kinds = GetUnusedEntities();
    Random::Shared().Shuffle(kinds);
    // Cutting the list after the shuffle makes the group random: 5 kinds and 2 places leave 2
    // random kinds.
    kinds.resize(std::min(kinds.size(), static_cast<size_t>(FreePlaces())));
    const Vec3 entrance = airportEntace ? airportEntace->Center() : GetObject().Position();
    for (size_t i = 0; i < kinds.size(); ++i) {
        if (i > 0) co_await Seconds(Random::Shared().Whole(1, 4));
        const Ref<EntityBase> tourist =
            EntityBase::Create(kinds[i], entrance, {.controller = PlayerEntities::Current()});
        tourist->StateChange(EntityState::QUEST);
        Effects::PlayPuff(entrance);
    }
    // Also raised for an empty group, but not if the routine was stopped during a pause.
    OnSpawnCompleted.Raise();
}

}  // namespace Tolvar::SDK
