#pragma once

#include "engine/math/Math.h"
#include "items/stacks/Item.h"

// The parts that a room's record is made of.

namespace Tolvar::SDK {

/// Says where one sprite of a variant is drawn.
struct ItemPart {
    std::string item, slot, image;
    Vec3 position;
    Vec2 size;

    static void Describe(TypeBuilder<ItemPart>& type);
};

/// One look of an item.
struct ItemVariant {
    std::string name;
    std::vector<ItemPart> parts;
    std::string icon;  // the name of a sprite in the room's atlas

    const std::vector<ItemPart>& Parts() const { return parts; }
    static void Describe(TypeBuilder<ItemVariant>& type);
};

/// A piece of a room, such as the floor or a sofa.
struct RoomItem {
    std::string name;
    std::vector<ItemVariant> variants;
    std::string appearEffect;

    bool GotVariant(std::string_view variant) const;
    static void Describe(TypeBuilder<RoomItem>& type);
};

/// A drawable part of a room.
struct RoomSlot {
    std::string part, item;

    RoomSlot() = default;
    explicit RoomSlot(std::string_view spriteName) { ParceSlot(spriteName); }
    RoomSlot(std::string_view spriteName, std::string& variant) { variant = ParceSlot(spriteName); }

    /// Fills the slot from a sprite name of the form ITEM_VARIANT[_PART], such as "Sofa Big_v2_p1", and returns the
    /// variant. If the name has no variant, logs an error and returns "error".
    std::string ParceSlot(std::string_view spriteName);
    /// Converts to lower case and replaces blanks with underscores.
    static std::string CleanName(std::string_view name);
    static void Describe(TypeBuilder<RoomSlot>& type);
};

/// Names a level of a group.
struct RoomStageSimple {
    std::string name;
    int level = 0;

    std::string DisplayName() const;
    static void Describe(TypeBuilder<RoomStageSimple>& type);
};

/// Items that are renovated together, level by level. Name a group after the item whose look the player chooses.
struct RoomItemGroup {
    enum class ItemState { Broken, Empty, Repaired, Upgraded, ForcedVariant };
    enum class LockType { price, video };

    struct ItemUpgrade {
        std::string item;
        ItemState change = ItemState::Broken;
        std::string forcedVariant;

        static void Describe(TypeBuilder<ItemUpgrade>& type);
    };
    struct ItemLevel {
        std::vector<ItemUpgrade> itemStates;
        std::vector<RoomStageSimple> prerequisites;
        Ref<Sprite> icon;

        static void Describe(TypeBuilder<ItemLevel>& type);
    };
    struct LockedStepVariant {
        std::string variant;
        LockType lockType = LockType::price;
        Shared<Item> price;

        static void Describe(TypeBuilder<LockedStepVariant>& type);
    };

    std::string name;
    std::vector<std::string> itemList;
    std::vector<ItemLevel> levels;  // level 1 comes first
    std::vector<LockedStepVariant> lockedVariants;
    Vec2 bubbleNode{0, 0}, cameraNode{0.5f, 0.5f};
    int mainBubbleIndex = 0;

    /// Returns whether the player chooses the look of `item` at some level of this group.
    bool ControlsItemVariants(std::string_view item) const;
    /// Returns null unless the variant has to be unlocked.
    const LockedStepVariant* ItemVariantUnlock(std::string_view variant) const;
    Ref<Sprite> mainIcon() const;
    static void Describe(TypeBuilder<RoomItemGroup>& type);
};

/// A paid step of the renovation. It completes the level `level` of the group `name`.
struct RoomStage {
    std::string name;
    int level = 0;
    std::string nameTag = {};
    bool useSounds = false;
    std::string soundOnStageCompleteTag = {};
    bool useDelayOnStageComplete = false;
    float delayOnComplete = 0;  // seconds until the new looks are applied
    bool skippableStage = false;
    std::string completedStagePrerequisite = {};
    ItemList price = {}, stepReward = {};

    static void Describe(TypeBuilder<RoomStage>& type);
};

/// A reward that is due when `stepCount` stages are finished.
struct RoomReward {
    int stepCount = 0;
    ItemList items;

    static void Describe(TypeBuilder<RoomReward>& type);
};

/// A variant of an item that the player has unlocked.
struct VariantUnlock {
    std::string item, variant;

    Shared<JsonObject> Serialize() const;
    void Deserialize(const Shared<JsonObject>& saved);
    bool operator==(const VariantUnlock&) const = default;
};

/// Returns the first record with this name, or null.
template<class T>
const T* FindRoomRecord(const std::vector<T>& records, std::string_view name) {
    for (const T& record : records) {
        if (record.name == name) return &record;
    }
    return nullptr;
}

}  // namespace Tolvar::SDK
