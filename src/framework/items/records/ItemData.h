#pragma once

#include <string>
#include <vector>

#include "core/database/Database.h"
#include "core/Interfaces.h"
#include "items/inventory/DisplayType.h"
#include "items/records/ItemDescription.h"
#include "items/records/Rarity.h"

namespace Engine {
class Template;
}

namespace Tolvar::SDK {

class Player;

/// Settings shared by all items of a category (a database folder).
class ItemCategorySettings final : public DatabaseSettings {
public:
    static void Describe(TypeBuilder<ItemCategorySettings>& type);

    bool IsSeed = false;
    bool IsUnique = false;
    /// A missing currency opens the bank instead of being offered for gems.
    bool IsCurrency = false;
    /// The display type used for changes made with DisplayType::Normal.
    DisplayType DropEffect = DisplayType::Normal;
    /// Used for items that have no descriptions of their own.
    ItemDescription::Map DefaultDescriptions;
};

/// One kind of item.
class ItemData final : public DatabaseEntryOf<ItemCategorySettings>, public ILeveled {
public:
    static void Describe(TypeBuilder<ItemData>& type);

    /// How the item counts towards a storage's capacity.
    enum class WeightMode { Normal, SingleSlot, Weightless, Unstorable };

    /// Listeners may change the result in the flag.
    static StaticEvent<const ItemData&, bool&> OnCanBeProduced, OnProductionLocked;

    /// Base price of one item in coins; for the gem, its exchange rate. GamePricing computes what the player pays.
    double BasicPrice = 1;
    int BasicTime = 1;  // seconds
    double ExpOnUse = 0;
    /// Bit i is set if the item has the database's tag i. The database computes it from the tag names.
    uint32_t TagMask = 0;
    WeightMode Weight = WeightMode::Normal;
    Ref<Template> objectTemplate;

    /// Returns the player level from which the item can be produced.
    int Level() const override { return level; }
    /// Returns the icon shown while the item flies to its storage.
    const Ref<Sprite>& IconDrop() const { return iconDrop ? iconDrop : Icon(); }
    /// Returns the price in gems.
    double HardPrice() const;
    bool GotTag(std::string_view tag) const;
    std::vector<std::string> TagList() const;
    Rarity GetRarity() const;
    bool CanBeProduced(const Player& player) const;
    const ItemDescription::Map& Descriptions() const { return descriptions; }

    /// These return the capacity used by `count` items, and its change when `added` are added. Both return 0 for null
    /// data.
    static double WeightGet(const Ref<ItemData>& data, double count);
    static double WeightAdd(const Ref<ItemData>& data, double count, double added);
    static double WeightRemove(const Ref<ItemData>& data, double count, double removed);

private:
    friend class ItemDatabase;

    int level = 0;
    Ref<Sprite> iconDrop;
    std::vector<std::string> tags;
    ItemDescription::Map descriptions;
};

}  // namespace Tolvar::SDK
