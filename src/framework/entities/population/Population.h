#pragma once

#include <unordered_map>

#include "engine/events/Subscriptions.h"
#include "entities/base/EntityID.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

class EntityBase;
class EntityData;

/// How many people live in the town, and how many may. Both numbers are summed over the player's entities, so nothing
/// is saved. Entities that are under construction or switched off are summed separately as inactive.
class Population final : public PlayerStored<Population> {
public:
    static constexpr const char* NameShort = "ppl";
    static constexpr const char* NameFull = "Population";
    static void Describe(TypeBuilder<Population>& type);

    struct PopulationInfo {
        int Value = 0, Limit = 0;

        bool isFilled() const { return Value != 0 || Limit != 0; }
        PopulationInfo operator+(PopulationInfo other) const { return {Value + other.Value, Limit + other.Limit}; }
        bool operator==(const PopulationInfo&) const = default;
    };

    /// Raised in the frame after a change, once for any number of changes, and after every load.
    Event<> OnValuesChanged;
    static StaticEvent<Population&> OnValuesGlobalChanged;

    /// Returns the population of `player`, by default of the current one.
    static int GetValue(const Ref<Player>& player = {});
    /// Returns what the current player's inactive entities will add.
    static PopulationInfo IncompletePopulationInfo();
    /// Returns the current player's total population with one more entity of `record`.
    static int ValueWith(const EntityData& record);
    /// Returns whether one more entity of `record` fits the limit. A record that adds no people always fits.
    static bool HasRoomFor(const EntityData& record);

    int Value() const { return activeEntities.sum.Value; }
    int Limit() const { return limitStart + activeEntities.sum.Limit; }
    int InactiveValue() const { return inactiveEntities.sum.Value; }
    int InactiveLimit() const { return inactiveEntities.sum.Limit; }
    int TotalValue() const { return Value() + InactiveValue(); }
    int TotalLimit() const { return Limit() + InactiveLimit(); }
    int LimitStart() const { return limitStart; }

    // The number of counted entities of a record.
    int GetActiveCount(int recordId) const { return activeEntities.Count(recordId); }
    int GetInactiveCount(int recordId) const { return inactiveEntities.Count(recordId); }
    int GetTotalCount(int recordId) const { return GetActiveCount(recordId) + GetInactiveCount(recordId); }

    void Deserialize(const Shared<JsonObject>& saved) override;
    void Unload() override;
    void OnDestroy() override { Unload(); }

private:
    /// A set of entities, each with what it added to the sum.
    struct EntityTracker {
        struct Share {
            int recordId;
            PopulationInfo added;
        };

        int Count(int recordId) const;
        void Add(EntityID entity, const Share& share);
        /// Returns the entity's share, which is no longer part of the sum.
        Share Remove(EntityID entity);

        std::unordered_map<EntityID, Share> trackedIDs;
        std::unordered_map<int, int> trackedCount;  // by record id
        PopulationInfo sum;
    };

    void Track(EntityBase& entity);
    void Recount(EntityBase& entity);
    void Forget(EntityBase& entity, bool isClearing);
    void MarkDirty();

    int limitStart = 100;

    EntityTracker activeEntities, inactiveEntities;
    Subscriptions tracking;
    bool isDirty = false;
};

}  // namespace Tolvar::SDK
