#pragma once

#include <unordered_set>

#include "items/inventory/DisplayType.h"
#include "items/inventory/UpgradeableValue.h"
#include "items/inventory/ValueByTag.h"
#include "player/effects/EffectData.h"

namespace Tolvar::SDK {

class PlayerItems;

/// A container with limited capacity, such as a barn, silo or purse. Filters decide which items it holds.
class Storage : public Counted {
public:
    static void Describe(TypeBuilder<Storage>& type);

    /// Raised to offer the player an upgrade of the storage.
    static StaticEvent<Storage&> OnUpgradeRequested;
    /// Raised after an upgrade, with the object that requested it, which may be null.
    static StaticEvent<Storage&, Ref<SceneObject>> OnStorageUpdate;

    /// Returns the name that identifies the storage in saves.
    const std::string& StorageName() const { return storageName; }
    const Ref<Sprite>& StorageIcon() const { return storageIcon; }
    const Ref<PlayerItems>& Owner() const { return owner; }
    /// The ids of the items that belong here.
    const std::unordered_set<int>& FilteredItems() const { return filteredItems; }

    /// Returns the stored entries themselves. Callers must not modify them.
    const ItemList& GetItems() const { return items; }
    /// Returns null if the storage has never held the item.
    Shared<Item> GetItem(int id) const;
    Shared<Item> GetItem(std::string_view name) const;
    /// Returns the entry, creating it with a count of 0 if necessary.
    Item& GetItemForced(int id);

    double CurrentAmount() const { return currentAmount; }
    double Size() const { return ActiveSize().Value(); }
    /// Returns the limit for additions, which is one more than the nominal size.
    double MaxCapacity() const { return Size() + 1; }
    double NextSize() const { return ActiveSize().NextValue(); }
    bool Unlimited() const;
    bool BonusIsActive() const;
    bool IsFull() const { return !Unlimited() && currentAmount >= Size(); }
    int StorageLevel() const { return ActiveSize().Level(); }
    /// Sets the level of both the normal and the boosted size.
    void SetStorageLevel(int level);
    ItemList UpgradePrice() const { return ActiveSize().UpgradePrice(); }
    UpgradeableValue& ActiveSize() const { return BonusIsActive() ? *bonusSize : *defaultSize; }
    const UpgradeableValue& GetBonusSize() const { return *bonusSize; }

    bool Add(int id, double count, ProcessMethod method);
    bool CanAdd(int id, double count, ProcessMethod method);
    bool Remove(int id, double count);
    bool CanRemove(int id, double count) const;
    void Clear();
    /// Returns the storage's entry in the saved inventory.
    Shared<JsonObject> Serialize() const;

    void RequestUpgrade() { OnUpgradeRequested.Raise(*this); }
    /// Pays for the next level. Returns false and does nothing if the player can't afford it.
    bool TryUpgrade(SceneObject* object, const Action<>& onUpgrade);

private:
    friend class PlayerItems;

    Ref<PlayerItems> owner;
    std::string storageName;
    Ref<Sprite> storageIcon;
    std::vector<ItemFilter> filters;
    ItemList items;
    std::unordered_set<int> filteredItems;
    double currentAmount = 0;
    Shared<UpgradeableValue> defaultSize = MakeShared<UpgradeableValue>(), bonusSize = MakeShared<UpgradeableValue>();
    Ref<EffectData> unlimitedEffect, bonusEffect;
};

}  // namespace Tolvar::SDK
