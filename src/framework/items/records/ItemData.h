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

/// What holds for all items of a folder.
class ItemCategorySettings final : public DatabaseSettings {
public:
    static void Describe(TypeBuilder<ItemCategorySettings>& type);

    bool IsSeed = false;
    bool IsUnique = false;
    /// Who lacks it is sent to the bank: it isn't offered for gems.
    bool IsCurrency = false;
    /// How a change is shown when it is a Normal one.
    DisplayType DropEffect = DisplayType::Normal;
    /// Of items without descriptions of their own.
    ItemDescription::Map DefaultDescriptions;
};

/// One kind of item.
class ItemData final : public DatabaseEntryOf<ItemCategorySettings>, public ILeveled {
public:
    static void Describe(TypeBuilder<ItemData>& type);

    /// How it counts against the room of a storage.
    enum class WeightMode { Normal, SingleSlot, Weightless, Unstorable };

    /// Handlers may change the flag.
    static StaticEvent<const ItemData&, bool&> OnCanBeProduced, OnProductionLocked;

    /// Of one, in coins; of a gem, what it is worth. GamePricing tells what the player pays.
    double BasicPrice = 1;
    int BasicTime = 1;  // seconds
    double ExpOnUse = 0;
    /// Bit i: it carries tag i of the database, which makes this of the names.
    uint32_t TagMask = 0;
    WeightMode Weight = WeightMode::Normal;
    Ref<Template> objectTemplate;

    /// From which it can be produced.
    int Level() const override { return level; }
    /// Its icon on the way to the storage.
    const Ref<Sprite>& IconDrop() const { return iconDrop ? iconDrop : Icon(); }
    /// In gems.
    double HardPrice() const;
    bool GotTag(std::string_view tag) const;
    std::vector<std::string> TagList() const;
    Rarity GetRarity() const;
    bool CanBeProduced(const Player& player) const;
    const ItemDescription::Map& Descriptions() const { return descriptions; }

    /// The room that a count takes, and that a change of it takes or frees; 0 without a record.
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
