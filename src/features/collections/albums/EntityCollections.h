#pragma once

#include <vector>

#include "collections/albums/CollectionsRewardData.h"
#include "collections/albums/ItemCollections.h"
#include "engine/events/Subscriptions.h"
#include "entities/base/EntityBase.h"
#include "itemgui/lootboxes/ICollectionLootbox.h"

namespace Tolvar::SDK {

enum class CollectionIconStatus { NotAvailable, Available };
enum class CollectionStatus { NotCompleted, CanBeCompleted };

/// The entity, such as a museum, that keeps the player's progress in all collections. It also owns the bonus track and
/// the lootboxes that are sold with the collections.
class EntityCollections final : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityCollections>& type);

    struct ItemUpdate {
        ItemCollections& collection;
        const Ref<ItemData>& item;
        bool forward;  // true if the item was received
    };
    /// Raised after a completion, and after the bonus that it has earned was collected.
    static StaticEvent<ItemCollections&> OnCollectionCompleted;
    static StaticEvent<ItemCollections&> OnCollectionDisabled, OnCollectionEnabled;
    /// Raised for every change of a goal item.
    static StaticEvent<const ItemUpdate&> OnCollectionUpdated;
    /// Raised for every receipt of a goal item after which the collection can be completed.
    static StaticEvent<ItemCollections&> OnCollectionCanCompleted;

    /// Returns the current player's entity, or none if the scene has none.
    static Ref<EntityCollections> Current();

    const std::vector<Shared<ItemCollections>>& Collections() const { return localDataItems; }
    const CollectionBonuses& Rewards() const { return rewards; }
    const ICollectionLootbox::List& Lootboxes() const { return lootboxes; }

    int GlobalCompletedCount() const;
    /// Counts the completions of one category and of the collections without a category.
    int GlobalCompletedCount(int category) const;
    /// Returns the bonuses of this category and those of all categories.
    CollectionBonuses CurrentRewardsByCategory(int categoryId) const;
    /// Ignores the case of the collection's name.
    bool CanComplete(std::string_view name) const;
    bool AnyCanComplete() const;

    /// Adds progress records for the collections that have none.
    void CheckForNewData();
    void FlushPendingItems();
    /// Hands the first bonus of the category that is due to the player. Returns false if none is due.
    bool CheckBonusRewards(int category);
    /// Announces a completion, at once or when the bonus that it has earned is collected.
    void CollectionComplete(ItemCollections& collection);
    /// Announces the completion that was held back for a bonus, if there is one.
    void CallOnCollectionCompleted();

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void Init() override;
    void Deinit() override { subscriptions.Clear(); }
    void Subscribe();
    Ref<ItemCollections> FindProgress(const Ref<CollectionData>& record) const;

    CollectionBonuses rewards;
    ICollectionLootbox::List lootboxes;

    std::vector<Shared<ItemCollections>> localDataItems;
    bool initLaunch = true;    // The progress records haven't been created yet.
    bool needToFlush = false;  // The bonus track starts again with the next completion.
    Ref<ItemCollections> last;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
