#pragma once

#include <unordered_set>

#include "items/inventory/DisplayType.h"
#include "items/inventory/UpgradeableValue.h"
#include "items/inventory/ValueByTag.h"
#include "player/effects/EffectData.h"

namespace Tolvar::SDK {

class PlayerItems;

/// A barn, a silo, a purse: holds the items that its filters take, as many as it has room for.
class Storage : public Counted {
public:
    static void Describe(TypeBuilder<Storage>& type);

    /// Somebody asks the player to enlarge it.
    static StaticEvent<Storage&> OnUpgradeRequested;
    /// It was enlarged; with the object that the wish came from, or none.
    static StaticEvent<Storage&, Ref<SceneObject>> OnStorageUpdate;

    /// Saves know it by this.
    const std::string& StorageName() const { return storageName; }
    const Ref<Sprite>& StorageIcon() const { return storageIcon; }
    const Ref<PlayerItems>& Owner() const { return owner; }
    /// The ids of the items that belong here.
    const std::unordered_set<int>& FilteredItems() const { return filteredItems; }

    /// The live entries: read only.
    const ItemList& GetItems() const { return items; }
    /// None when it was never held.
    Shared<Item> GetItem(int id) const;
    Shared<Item> GetItem(std::string_view name) const;
    /// Made with a count of 0 if need be.
    Item& GetItemForced(int id);

    double CurrentAmount() const { return currentAmount; }
    double Size() const { return ActiveSize().Value(); }
    /// Additions may fill one place more than there is.
    double MaxCapacity() const { return Size() + 1; }
    double NextSize() const { return ActiveSize().NextValue(); }
    bool Unlimited() const;
    bool BonusIsActive() const;
    bool IsFull() const { return !Unlimited() && currentAmount >= Size(); }
    int StorageLevel() const { return ActiveSize().Level(); }
    /// With a bonus and without.
    void SetStorageLevel(int level);
    ItemList UpgradePrice() const { return ActiveSize().UpgradePrice(); }
    UpgradeableValue& ActiveSize() const { return BonusIsActive() ? *bonusSize : *defaultSize; }
    const UpgradeableValue& GetBonusSize() const { return *bonusSize; }

    bool Add(int id, double count, ProcessMethod method);
    bool CanAdd(int id, double count, ProcessMethod method);
    bool Remove(int id, double count);
    bool CanRemove(int id, double count) const;
    void Clear();

    void RequestUpgrade() { OnUpgradeRequested.Raise(*this); }
    /// Pays for the next level; false, and nothing happens, when the player lacks a part of the price.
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
