#pragma once

#include <string>
#include <vector>

#include "core/data/ISerializable.h"
#include "core/runtime/Messages.h"
#include "engine/types/Type.h"
#include "items/records/ItemData.h"

namespace Tolvar::SDK {

/// So much of something: coins, bread, experience. The type in which storages hold, prices ask and rewards give.
///
/// Two items are == when they are of the same kind, however many there are.
class Item : public ILabeledIcon, public ISerializable<> {
public:
    static void Describe(TypeBuilder<Item>& type);
    static constexpr int NoID = -1;

    Item() = default;
    Item(int itemId, double itemCount) : id(itemId), count(itemCount) {}
    Item(const Ref<ItemData>& data, double itemCount) : id(data ? data->ID() : NoID), count(itemCount) {}
    explicit Item(const Shared<JsonObject>& saved) { Item::Deserialize(saved); }
    /// An id without a record becomes none.
    Item(const Item& other) : Item(other.Data(), other.count) {}
    Item& operator=(const Item&) = delete;

    int ID() const { return id; }
    void SetID(int newId) { id = newId; }
    double Count() const { return count; }
    void SetCount(double newCount) { count = newCount; }
    /// None for an id without a record, which may come from a save.
    const Ref<ItemData>& Data() const { return Get(id); }
    void SetData(const Ref<ItemData>& data) { id = data ? data->ID() : NoID; }
    virtual void CopyFrom(const Item& source);
    Shared<Item> Clone() const { return MakeShared<Item>(*this); }

    Ref<Sprite> Icon() const override;
    /// The count as it is shown: "1.25M".
    std::string Label() const override;
    /// What it takes of a storage's room.
    double Weight() const { return ItemData::WeightGet(Data(), count); }
    std::string Name() const;
    /// For logs.
    virtual std::string ToString() const;

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

    static const Ref<ItemData>& Get(int id);
    static Ref<ItemData> Experience();
    static Ref<ItemData> Coin();
    static Ref<ItemData> Gem();
    static Ref<ItemData> Candy();
    static int ExperienceID() { return IDOf(Experience()); }
    static int CoinID() { return IDOf(Coin()); }
    static int GemID() { return IDOf(Gem()); }
    static int CandyID() { return IDOf(Candy()); }

    bool IsSameType(const Item& other) const { return Data() == other.Data(); }
    /// Of the same id, and as many.
    bool IsIdentical(const Item& other) const;
    friend bool operator==(const Item& a, const Item& b) { return a.IsSameType(b); }
    /// Changes this one; an error in the log when the other is of another kind.
    Item& operator+=(const Item& other);
    Item& operator-=(const Item& other);

private:
    static int IDOf(const Ref<ItemData>& data) { return data ? data->ID() : NoID; }

    int id = NoID;
    double count = 1;
};

/// Prices, rewards, the contents of a storage.
using ItemList = std::vector<Shared<Item>>;

double BoostValue(double value, float boost);
/// Each one grown by that part of itself. With `clone`, copies are, and the given ones stay as they were.
Shared<Item> BoostItem(Shared<Item> item, float boost, bool clone);
ItemList BoostItems(ItemList items, float boost, bool clone);

/// Adds to the entry of the same kind, or appends a copy.
void AddItemsToListWithoutDuplicates(const Item& item, ItemList& list);
void AddItemsToListWithoutDuplicates(const ItemList& items, ItemList& list);

}  // namespace Tolvar::SDK
