/*
 * Keeps an item as an id and a count and looks its record up in ItemDatabase on each use, so an
 * item can exist without a record. Arithmetic and merging work on items with the same record and
 * change counts in place. Lists hold shared pointers, so cloning decides whose items the free
 * functions change.
 */
#include "items/stacks/Item.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/data/NumberShortener.h"
#include "engine/drawing/Sprite.h"
#include "engine/log/Log.h"
#include "items/records/ItemDatabase.h"

namespace Tolvar::SDK {

void Item::Describe(TypeBuilder<Item>& type) {
    type.Name("Tolvar.SDK.Items.Item").Field("_id", &Item::id).Field("count", &Item::count);
}

// Goes through the record, so an id without one becomes NoID.
void Item::CopyFrom(const Item& source) {
    SetData(source.Data());
    count = source.count;
}

Ref<Sprite> Item::Icon() const { return Data() ? Data()->Icon() : nullptr; }
std::string Item::Label() const { return ToStringShortened(count); }
std::string Item::Name() const { return Data() ? Data()->Name() : fmt::format("NULL ({})", id); }
std::string Item::ToString() const { return Name() + " x" + Label(); }

Shared<JsonObject> Item::Serialize() const {
    return MakeShared<JsonObject>(
        std::initializer_list<JsonObject::Member>{{"n", id}, {"c", Value(count).To<std::string>()}});
}

void Item::Deserialize(const Shared<JsonObject>& saved) {
    id = JSONHelper::Get(saved, "n", NoID);
    // Serialize writes the count as a string. A save without a count gives 0, not the 1 of a
    // default item.
    count = JSONHelper::Get(saved, "c", 0.0);
}

const Ref<ItemData>& Item::Get(int id) {
    // Static, because the function returns a reference and needs a null record that outlives the
    // call.
    static constinit const Ref<ItemData> none;
    const Ref<ItemDatabase> database = ItemDatabase::Instance();
    return database ? database->Get(id) : none;
}

namespace {

Ref<ItemData> Special(const Ref<ItemData>& (ItemDatabase::*role)() const) {
    const Ref<ItemDatabase> database = ItemDatabase::Instance();
    return database ? ((*database).*role)() : nullptr;
}

}  // namespace

Ref<ItemData> Item::Experience() { return Special(&ItemDatabase::Exp); }
Ref<ItemData> Item::Coin() { return Special(&ItemDatabase::BasicCurrency); }
Ref<ItemData> Item::Gem() { return Special(&ItemDatabase::BankCurrency); }
Ref<ItemData> Item::Candy() { return Special(&ItemDatabase::SecondaryCurrency); }

// Compares raw ids, unlike ==, for which two unknown ids are equal because both records are null.
// Counts of 10 and 10.4 match, 10 and 10.5 don't.
bool Item::IsIdentical(const Item& other) const { return id == other.id && std::abs(count - other.count) < 0.5; }

Item& Item::operator+=(const Item& other) {
    if (*this == other) {
        count += other.count;
    } else {
        Log::Error("Can't add {} to {}", other.Name(), Name());
    }
    return *this;
}

Item& Item::operator-=(const Item& other) {
    if (*this == other) {
        count -= other.count;
    } else {
        Log::Error("Can't remove {} from {}", other.Name(), Name());
    }
    return *this;
}

// A count of 10 with a boost of 0.5 becomes 15; a boost of 0 or less changes nothing.
double BoostValue(double value, float boost) { return boost > 0 ? value + boost * value : value; }

Shared<Item> BoostItem(Shared<Item> item, float boost, bool clone) {
    if (clone) item = item->Clone();
    item->SetCount(BoostValue(item->Count(), boost));
    return item;
}

// The vector is a copy but its pointers are shared, so without `clone` the caller's items change,
// and one that is listed twice is boosted twice.
ItemList BoostItems(ItemList items, float boost, bool clone) {
    for (Shared<Item>& item : items) item = BoostItem(item, boost, clone);
    return items;
}

void AddItemsToListWithoutDuplicates(const Item& item, ItemList& list) {
    const auto same = std::ranges::find_if(list, [&](const Shared<Item>& entry) { return *entry == item; });
    if (same != list.end()) {
        **same += item;
    } else {
        // A copy, because later additions to this entry would otherwise change the caller's item.
        list.push_back(item.Clone());
    }
}

void AddItemsToListWithoutDuplicates(const ItemList& items, ItemList& list) {
    for (const Shared<Item>& item : items) AddItemsToListWithoutDuplicates(*item, list);
}

}  // namespace Tolvar::SDK
