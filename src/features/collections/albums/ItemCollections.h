#pragma once

#include <vector>

#include "collections/albums/CollectionDatabase.h"

namespace Tolvar::SDK {

class EntityCollections;

/// The player's progress in one collection.
class ItemCollections final : public Counted {
public:
    ItemCollections(CollectionData& record, EntityCollections& owner);

    const CollectionData& Data() const { return *data; }
    /// Returns how often the collection has been completed.
    int Completed() const { return completedCount; }
    bool ReachedCompleteLimit() const { return !data->IsInfinite() && completedCount >= data->MaxCount(); }
    bool IsActive() const { return isActive; }
    /// Returns the goal items that the player has seen.
    const std::vector<Ref<ItemData>>& Known() const { return knownItems; }

    /// Returns whether the collection is active and the player holds all its items. It ignores the limit.
    bool CanComplete() const;
    /// Returns the number of goal entries that the player holds in full.
    int CurrentProgress() const;
    /// Pays the rewards and takes the items if the record says so. Returns false if the collection isn't ready or has
    /// reached its limit.
    bool TryComplete();

    void DisableCollection();
    void EnableCollection();

    /// Notes a change of the inventory by the signed amount `change`.
    void CheckItems(int id, double change);
    /// Marks the newly received items as seen, if the player still holds them.
    void FlushPendingItems();
    void CheckForAlreadyHavingKnownItems();

    Shared<JsonObject> Serialize() const;
    /// The caller has chosen the record by the saved "name".
    void Deserialize(const Shared<JsonObject>& saved);

private:
    Ref<CollectionData> data;
    Ref<EntityCollections> manager;
    int completedCount = 0;
    bool isActive = true;
    std::vector<Ref<ItemData>> knownItems;
    std::vector<Ref<ItemData>> pendingItems;  // received before the first completion, and not seen yet
};

}  // namespace Tolvar::SDK
