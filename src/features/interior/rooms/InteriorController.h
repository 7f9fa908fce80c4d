#pragma once

#include <unordered_map>

#include "interior/rooms/IRoom.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

/// Owns and saves the player's rooms, one for each record of the RoomDatabase.
class InteriorController final : public PlayerStored<InteriorController>, public PlayerItems::IItemRequester {
public:
    static constexpr const char* NameShort = "room";
    static constexpr const char* NameFull = "Interiors";
    static void Describe(TypeBuilder<InteriorController>& type);

    using RoomList = std::vector<Shared<IRoom>>;
    struct Reward {
        IRoom& room;
        const ItemList& items;
        Action<> onComplete;
        int ordinal;  // 1 for the room's first reward
    };

    static StaticEvent<const IRoom::Unlock&> OnVariantUnlocked;
    /// Raised only when the look of an item really changes.
    static StaticEvent<const IRoom::Pick&> OnVariantPicked;
    static StaticEvent<const Reward&> OnRoomCollectReward;
    static StaticEvent<IRoom&> OnRoomFirstOpen;
    static StaticEvent<> OnNotEnoughMoney;

    /// Returns the rooms in database order.
    const RoomList& Rooms() const { return rooms; }
    Shared<IRoom> GetRoomByRoomData(const Ref<RoomData>& data) const;
    Shared<IRoom> GetRoomByName(std::string_view roomName) const;
    /// Returns whether the player's level is high enough for the interior.
    bool Availiable() const;

    // These return the first matching room of `among`, by default of all rooms.

    /// Finds a room that offers a stage that the player can pay.
    Shared<IRoom> GetRoomWithCompletableAction(const RoomList* among = nullptr) const;
    /// Finds a room with an uncollected reward at exactly its number of finished stages.
    Shared<IRoom> GetRoomWithPresent(const RoomList* among = nullptr) const;
    Shared<IRoom> GetUncompletedRoom(const RoomList* among = nullptr) const;

    /// Returns what the unlocked rooms still need, assuming that stages are finished in list order.
    double GetItemRequested(int id) const override;
    Event<>& OnRequestsChanged() override { return onRequestsChanged; }
    void RefreshItemRequested();

    void OnActivated() override;
    void OnDeactivated() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    /// Reports groups that aren't named after an item whose look they control.
    bool LaunchPadTest() override;

private:
    Shared<IRoom> FindRoom(const RoomList* among, const std::function<bool(const IRoom&)>& matches) const;

    int level = 7;

    RoomList rooms;
    std::unordered_map<int, double> requestedCache;
    Event<> onRequestsChanged;
};

}  // namespace Tolvar::SDK
