#pragma once

#include "engine/events/Subscriptions.h"
#include "items/stacks/Item.h"
#include "player/conditions/VCReactor.h"

namespace Tolvar::SDK {

/// Adds up what a player spent on rooms that a new version has replaced.
class RoomProgressCompensator final : public Component {
public:
    static void Describe(TypeBuilder<RoomProgressCompensator>& type);

    struct StageInfo {
        std::string name, variant;  // an empty variant stands for the item's base step
        bool isLocked = false;
        ItemList price;

        static void Describe(TypeBuilder<StageInfo>& type);
    };
    struct RoomInfo {
        std::string name;
        int steps = 0;
        ItemList reward;
        std::vector<StageInfo> stages;

        static void Describe(TypeBuilder<RoomInfo>& type);
    };

    /// Adds the worth of a saved room, which may be null. Returns false if the room isn't one of the replaced ones.
    bool TryAdd(std::string_view roomName, const Shared<JsonObject>& saved);
    /// Returns the sum, with counts rounded up.
    ItemList GetCompensation() const;
    void Clear() { compensation.clear(); }

private:
    void AddLook(const RoomInfo& room, std::string_view item, bool hasLook);
    void AddPrice(const ItemList& price);

    std::vector<RoomInfo> legacyRooms;
    ItemList videoPrice;  // paid in place of an empty price

    ItemList compensation;
};

/// Resets the replaced rooms in a profile from before the target version, and pays the player back.
class VCRoomRemaster final : public Component {
public:
    static void Describe(TypeBuilder<VCRoomRemaster>& type);

    bool IsTargetVersion() const { return VCReactor::IsCrossed(targetVersion, Player::Current()->VersionLoaded()); }

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    void SerializationConverter(const Player::SavedSections& saved);
    void CompensateProgress(JsonObject& section);
    void PayBack(Player& player);

    GameVersion targetVersion;
    std::string titleTag = "information", textTag = "text_upd_room", itemsTag = "text_upd_room_1",
                buttonTag = "collect";
    Ref<RoomProgressCompensator> compensator;  // by default the one on the same object

    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
