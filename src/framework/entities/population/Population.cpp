/*
 * Keeps running totals of people and limit for the current player by sorting entities into an
 * active and an inactive tracker. Deserialize subscribes to the entity events and walks the
 * entities that already exist; from then on every event ends in Recount, which moves an entity
 * between the trackers when its state calls for it. Each tracker remembers what an entity added,
 * so that it can be taken out again without reading the record. Changes go through MarkDirty,
 * which merges them into one delayed notification.
 */
#include "entities/population/Population.h"

#include "core/runtime/Delay.h"
#include "entities/population/ComponentPopulations.h"
#include "entities/population/IActivatable.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<Population&> Population::OnValuesGlobalChanged;

void Population::Describe(TypeBuilder<Population>& type) {
    type.Name("Population")
        .Base<PlayerStored<Population>>()
        .Constant(Optional, true)
        .Field("limitStart", &Population::limitStart);
}

int Population::GetValue(const Ref<Player>& player) {
    const Ref<Population> population = player ? Get(player) : Current();
    return population ? population->Value() : 0;
}

Population::PopulationInfo Population::IncompletePopulationInfo() {
    return Current() ? Current()->inactiveEntities.sum : PopulationInfo();
}

int Population::ValueWith(const EntityData& record) {
    return (Current() ? Current()->TotalValue() : 0) + ComponentPopulations::GetPopulationAddInfo(record.ID());
}

// Inactive people count against the limit, but inactive limit doesn't raise it. With a limit of
// 100, 80 active and 15 inactive people, a record that adds 5 fits and one that adds 6 doesn't.
bool Population::HasRoomFor(const EntityData& record) {
    return !Current() || ComponentPopulations::GetPopulationAddInfo(record.ID()) == 0 ||
           ValueWith(record) <= Current()->Limit();
}

// Tracking ------------------------------------------------------------------------------------------------------------

int Population::EntityTracker::Count(int recordId) const {
    const auto found = trackedCount.find(recordId);
    return found != trackedCount.end() ? found->second : 0;
}

// The entity must not be tracked here yet: emplace would keep the old share, while the count and
// the sum would still grow.
void Population::EntityTracker::Add(EntityID entity, const Share& share) {
    trackedIDs.emplace(entity, share);
    ++trackedCount[share.recordId];
    sum = sum + share.added;
}

// The entity must be tracked here, because extracting a missing key yields an empty node that has
// no mapped value.
Population::EntityTracker::Share Population::EntityTracker::Remove(EntityID entity) {
    const Share share = trackedIDs.extract(entity).mapped();
    --trackedCount[share.recordId];
    sum = sum + PopulationInfo{-share.added.Value, -share.added.Limit};
    return share;
}

// The entities may be read before or after this section. Loading sets their completion flags without raising the
// event for a change, so each entity is counted again once it has been read.
void Population::Deserialize(const Shared<JsonObject>&) {
    if (!GetPlayer()->IsCurrent()) return;
    // Dropping the old subscriptions and sums first keeps a second load from counting or
    // subscribing twice.
    Unload();
    tracking.Add<&Population::Track>(EntityBase::OnEntityCreate, this);
    tracking.Add<&Population::Forget>(EntityBase::OnEntityDestroy, this);
    tracking.Add<&Population::Recount>(EntityBase::OnIsCompleteChanged, this);
    tracking.Add<&Population::Recount>(EntityBase::OnTemporaryFlagChanged, this);
    tracking.Add<&Population::Recount>(EntityBase::OnDeserialize, this);
    for (const Shared<EntityBase>& entity : PlayerEntities::Get(GetPlayer())->GetEntities()) Track(*entity);
    MarkDirty();
}

void Population::Unload() {
    tracking.Clear();
    activeEntities = inactiveEntities = {};
}

void Population::Track(EntityBase& entity) {
    Recount(entity);
    if (auto* switchable = dynamic_cast<IActivatable*>(&entity)) {
        // The event carries no arguments, so the lambda has to remember which entity was switched.
        tracking.Add(switchable->OnActiveStateChanged(), this, [this, &entity] { Recount(entity); });
    }
}

void Population::Forget(EntityBase& entity, bool isClearing) {
    if (!isClearing) Recount(entity);
}

// Compares the tracker the entity belongs in with the one that holds it. Repeated calls without a
// change of tracker therefore do nothing, which lets several events report the same entity.
void Population::Recount(EntityBase& entity) {
    const auto data = ComponentPopulations::TryGetData(entity.EntityData());
    if (entity.Player() != GetPlayer()) return;
    const auto* switchable = dynamic_cast<const IActivatable*>(&entity);
    const bool counts = data && !entity.IsDestroyed() && !entity.IsTemporary();
    const bool isActive = entity.IsComplete() && (switchable == nullptr || switchable->IsActive());
    const EntityID id = entity.GetEntityID();

    EntityTracker* const wanted = !counts ? nullptr : isActive ? &activeEntities : &inactiveEntities;
    EntityTracker* const actual = activeEntities.trackedIDs.contains(id)     ? &activeEntities
                                  : inactiveEntities.trackedIDs.contains(id) ? &inactiveEntities
                                                                             : nullptr;
    if (wanted == actual) return;
    if (actual != nullptr) {
        const EntityTracker::Share share = actual->Remove(id);
        // Whichever active entity leaves, the limit loses the last step of the record's table.
        if (actual == &activeEntities) {
            // The count is already reduced here. With steps {50, 30} and two active entities,
            // removing the one that added 50 leaves a sum of 30; the last step is 30, so 50 - 30
            // is added back and the remaining entity accounts for 50.
            const int lastStep =
                ComponentPopulations::GetPopulationLimitInfo(share.recordId, GetActiveCount(share.recordId));
            activeEntities.sum.Limit += share.added.Limit - lastStep;
        }
    }
    if (wanted != nullptr) {
        const int recordId = entity.EntityData().ID();
        wanted->Add(id, {recordId, {data->AddPopulation, data->GetPopulationLimitInfo(GetActiveCount(recordId))}});
    }
    MarkDirty();
}

void Population::MarkDirty() {
    if (std::exchange(isDirty, true)) return;
    const auto update = [self = Ref(this)] {
        if (!self) return;
        // Reset before the events are raised, so that a change made by a listener schedules
        // another update.
        self->isDirty = false;
        self->OnValuesChanged.Raise();
        OnValuesGlobalChanged.Raise(*self);
    };
    Delay::Call(Action<>(this, update));
}

}  // namespace Tolvar::SDK
