#pragma once

#include "core/database/Database.h"
#include "core/localisation/StringLocale.h"
#include "interior/rooms/RoomRecords.h"
#include "interior/rooms/SlotEffects.h"
#include "player/content/AssetReferences.h"
#include "player/effects/EffectData.h"

namespace Tolvar::SDK {

class RoomCategorySettings final : public DatabaseSettings {
public:
    static void Describe(TypeBuilder<RoomCategorySettings>& type);

    SlotEffects effects;
    bool useScrollerMode = false;
    Ref<EffectData> freeChoisesEffectData;
};

/// The design of one room. Progress is saved under the record's name, so the name must never change.
///
/// Look-ups return the first match, or null.
class RoomData final : public DatabaseEntryOf<RoomCategorySettings> {
public:
    static void Describe(TypeBuilder<RoomData>& type);

    /// A saved look that is valid for every item.
    static constexpr std::string_view emptyVariant = "empty";

    Ref<Sprite> LockedIcon, FinishIcon;
    StringLocale Description;
    AssetReferenceSpriteAtlas atlasReference;
    std::vector<AssetReferenceSpriteAtlas> AtlasReferences;
    std::vector<std::string> Atlases;  // used unless the database enables deliverables
    std::string jsonPath;              // for authoring tools, as is importOffset
    Vec2 importOffset;
    bool DefaultUnlock = false, Is3DRoom = false;
    std::vector<RoomSlot> Slots;
    std::vector<RoomItem> Items;
    std::string defaultVariant;  // the look of an item that no stage has changed
    std::vector<RoomItemGroup> itemGroups;
    int stepChoice = 2;  // the most stages offered at once
    std::vector<RoomStage> stages;
    std::vector<RoomReward> rewards;

    const RoomItem* GetItem(std::string_view item) const { return FindRoomRecord(Items, item); }
    /// Throws if there is no such item.
    const std::vector<ItemVariant>& GetVariants(std::string_view item) const;
    const ItemVariant* GetItemVariant(std::string_view item, std::string_view variant) const;
    /// Returns the look that a repair gives: the first that isn't the default, if there is one.
    const std::string& GetMinorUpgrade(std::string_view item) const;
    const RoomItemGroup* GetGroup(std::string_view group) const { return FindRoomRecord(itemGroups, group); }
    /// Returns the first stage of the last group that lists `item`.
    const RoomStage* GetStage(std::string_view item) const;
    std::vector<std::string> GetFullPartList(std::string_view item) const;

    const ItemList* GetReward(int stepCount) const;
    /// Returns the reward nearest to the fraction `stepValue` of all stages, or null if none is within 0.1 of it.
    const ItemList* GetReward(float stepValue) const;
    /// Returns the items of all rewards after `stepCount`. `skipDuplicates` merges items of the same kind.
    ItemList GetRemainingReward(int stepCount, bool skipDuplicates) const;
};

class RoomDatabase final : public DatabaseOf<RoomDatabase, RoomData> {
public:
    static void Describe(TypeBuilder<RoomDatabase>& type);

    using CategorySettings = RoomCategorySettings;

    /// Whether the atlases are delivered instead of built in.
    bool enableDeliverables = false;

    static const SlotEffects& effects() { return Instance()->DefaultSettings().effects; }
    /// Returns the player effect during which locked variants are free.
    static Ref<EffectData> FreeChoiseEffect() { return Instance()->DefaultSettings().freeChoisesEffectData; }
    Ref<RoomData> GetByName(std::string_view roomName) const { return Get(roomName); }
};

}  // namespace Tolvar::SDK
