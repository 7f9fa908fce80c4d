#pragma once

#include <string>
#include <vector>

#include "core/data/ISerializable.h"
#include "core/runtime/Messages.h"
#include "engine/types/Type.h"
#include "items/records/ItemData.h"

namespace Tolvar::SDK {

/// An amount of one kind of item, such as coins, bread or experience. Used for storage contents, prices and rewards.
///
/// Operator == compares only the kind, not the count.
class Item : public ILabeledIcon, public ISerializable<> {
public:
    static void Describe(TypeBuilder<Item>& type);
    static constexpr int NoID = -1;

    Item() = default;
    Item(int itemId, double itemCount) : id(itemId), count(itemCount) {}
    Item(const Ref<ItemData>& data, double itemCount) : id(data ? data->ID() : NoID), count(itemCount) {}
    explicit Item(const Shared<JsonObject>& saved) { Item::Deserialize(saved); }
    /// An id that has no record is copied as NoID.
    Item(const Item& other) : Item(other.Data(), other.count) {}
    Item& operator=(const Item&) = delete;

    int ID() const { return id; }
    void SetID(int newId) { id = newId; }
    double Count() const { return count; }
    void SetCount(double newCount) { count = newCount; }
    /// Returns the record, or null for an unknown id, which can come from a save.
    const Ref<ItemData>& Data() const { return Get(id); }
    void SetData(const Ref<ItemData>& data) { id = data ? data->ID() : NoID; }
    virtual void CopyFrom(const Item& source);
    Shared<Item> Clone() const { return MakeShared<Item>(*this); }
    /// Returns copies of `items`, each of which has been passed to `operation`, from the last to the first.
    template<class F>
    static std::vector<Shared<Item>> Process(std::vector<Shared<Item>> items, F&& operation) {
        for (auto item = items.rbegin(); item != items.rend(); ++item) {
            *item = (*item)->Clone();
            operation(**item);
        }
        return items;
    }

    Ref<Sprite> Icon() const override;
    /// Returns the count formatted for display, such as "1.25M".
    std::string Label() const override;
    /// Returns the storage capacity that this amount uses.
    double Weight() const { return ItemData::WeightGet(Data(), count); }
    std::string Name() const;
    /// Returns a description for logs.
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
    /// Returns whether both the id and the count are equal.
    bool IsIdentical(const Item& other) const;
    friend bool operator==(const Item& a, const Item& b) { return a.IsSameType(b); }
    /// These change the count. They log an error if `other` is a different kind of item.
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
/// Increases each count by the fraction `boost`. With `clone`, returns boosted copies and leaves the originals
/// unchanged.
Shared<Item> BoostItem(Shared<Item> item, float boost, bool clone);
ItemList BoostItems(ItemList items, float boost, bool clone);

/// Adds to the entry of the same kind, or appends a copy.
void AddItemsToListWithoutDuplicates(const Item& item, ItemList& list);
void AddItemsToListWithoutDuplicates(const ItemList& items, ItemList& list);

}  // namespace Tolvar::SDK
