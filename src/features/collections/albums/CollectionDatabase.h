#pragma once

#include <string>
#include <vector>

#include "core/database/Database.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class ItemCollections;

/// The settings of a folder of collections.
class CollectionSettings final : public DatabaseSettings {
public:
    static void Describe(TypeBuilder<CollectionSettings>& type);

    /// Returns the language key of the category's title.
    const std::string& CategoryName() const { return categoryLocaleName; }

private:
    std::string categoryLocaleName;
};

/// A set of items that the player gathers and hands in for a reward.
class CollectionData final : public DatabaseEntryOf<CollectionSettings> {
public:
    static void Describe(TypeBuilder<CollectionData>& type);

    /// Returns how often the collection can be completed, or a negative number for no limit.
    int MaxCount() const { return isInfinite ? -1 : maxCount; }
    bool IsInfinite() const { return MaxCount() < 0; }
    const std::vector<ItemLight>& Requests() const { return itemsGoal; }
    const std::vector<ItemLight>& Rewards() const { return itemsRewards; }
    bool RemoveItemsAtComplete() const { return removeItemsAtComplete; }
    bool RewardCanBeDoubled() const { return rewardCanBeDoubled; }
    /// Returns the hash of the folder's category, or 0 if it has none.
    int CategoryId() const { return Category() == -1 ? 0 : Category(); }

private:
    bool isInfinite = false;
    int maxCount = 5;
    std::vector<ItemLight> itemsGoal, itemsRewards;
    bool removeItemsAtComplete = false, rewardCanBeDoubled = false;
};

class CollectionDatabase final : public DatabaseOf<CollectionDatabase, CollectionData> {
public:
    static void Describe(TypeBuilder<CollectionDatabase>& type);

    template<class T>
    struct Group {
        int category;
        std::vector<T> members;
    };

    /// Returns the records in file order. The list is empty if there is no database.
    static std::vector<Ref<CollectionData>> GetAllCollections();
    /// Ignores the case of letters. Returns none if there is no such record.
    static Ref<CollectionData> GetCollectionByName(std::string_view name);

    /// These group by category, in the order in which the categories first occur.
    static std::vector<Group<Ref<CollectionData>>> GetGroupedCollectionsData();
    static std::vector<Group<Shared<ItemCollections>>> GetGroupedCollections(
        const std::vector<Shared<ItemCollections>>& collections);
    static int CategoriesCount() { return static_cast<int>(GetGroupedCollectionsData().size()); }
};

}  // namespace Tolvar::SDK
