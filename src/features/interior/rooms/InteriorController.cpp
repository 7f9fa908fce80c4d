/*
 * Keeps one Room per database record for a player, finds rooms by various conditions and adds up
 * the items that unlocked rooms still need. OnActivated builds the rooms, so it has to run before
 * Deserialize, which only fills rooms that exist. The room searches pass a condition to FindRoom,
 * which returns the first match or null. RefreshItemRequested rebuilds the cache behind
 * GetItemRequested after a load and, for the current player, whenever OnVariantPicked is raised.
 */
#include "interior/rooms/InteriorController.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "interior/rooms/Room.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<const IRoom::Unlock&> InteriorController::OnVariantUnlocked;
constinit StaticEvent<const IRoom::Pick&> InteriorController::OnVariantPicked;
constinit StaticEvent<const InteriorController::Reward&> InteriorController::OnRoomCollectReward;
constinit StaticEvent<IRoom&> InteriorController::OnRoomFirstOpen;
constinit StaticEvent<> InteriorController::OnNotEnoughMoney;

void InteriorController::Describe(TypeBuilder<InteriorController>& type) {
    type.Base<PlayerStored<InteriorController>>().Field("level", &InteriorController::level);
}

bool InteriorController::Availiable() const { return GetPlayer()->Level() >= level; }

Shared<IRoom> InteriorController::FindRoom(const RoomList* among,
                                           const std::function<bool(const IRoom&)>& matches) const {
    for (const Shared<IRoom>& room : among != nullptr ? *among : rooms) {
        if (matches(*room)) return room;
    }
    return nullptr;
}

Shared<IRoom> InteriorController::GetRoomByRoomData(const Ref<RoomData>& data) const {
    return FindRoom(nullptr, [&](const IRoom& room) { return room.Data() == data; });
}

Shared<IRoom> InteriorController::GetRoomByName(std::string_view roomName) const {
    return FindRoom(nullptr, [&](const IRoom& room) { return room.Data()->Name() == roomName; });
}

Shared<IRoom> InteriorController::GetRoomWithCompletableAction(const RoomList* among) const {
    const auto canPay = [](const RoomStage* stage) { return PlayerItems::Current()->CanRemoveItems(stage->price); };
    return FindRoom(among, [&](const IRoom& room) { return std::ranges::any_of(room.GetNextSteps(), canPay); });
}

Shared<IRoom> InteriorController::GetRoomWithPresent(const RoomList* among) const {
    return FindRoom(among, [](const IRoom& room) {
        // With a reward at three finished stages, a room with three matches until that reward is
        // given. A room with four doesn't match, since GetReward is then asked for four.
        const int finished = room.GetFinishedCount();
        return room.Data()->GetReward(finished) != nullptr && !room.RewardCollected(finished);
    });
}

Shared<IRoom> InteriorController::GetUncompletedRoom(const RoomList* among) const {
    return FindRoom(among, [](const IRoom& room) { return room.GetFinishedCount() < std::ssize(room.Data()->stages); });
}

double InteriorController::GetItemRequested(int id) const {
    const auto found = requestedCache.find(id);
    return found != requestedCache.end() ? found->second : 0;
}

void InteriorController::RefreshItemRequested() {
    requestedCache.clear();
    for (const Shared<IRoom>& room : rooms) {
        if (!room->IsUnlock()) continue;
        const std::vector<RoomStage>& stages = room->Data()->stages;
        // The finished count serves as the index of the first open stage. With two of five stages
        // finished, the prices at indices 2, 3 and 4 are added up.
        for (size_t i = room->GetFinishedCount(); i < stages.size(); ++i) {
            for (const Shared<Item>& item : stages[i].price) requestedCache[item->ID()] += item->Count();
        }
    }
    onRequestsChanged.Raise();
}

void InteriorController::OnActivated() {
    rooms.clear();
    if (const Ref<RoomDatabase> database = RoomDatabase::Instance()) {
        for (const Ref<RoomData>& data : database->Entries()) rooms.push_back(MakeShared<Room>(data));
    }
    if (!GetPlayer()->IsCurrent()) return;
    // Removing the handler before adding it keeps it registered once, even if OnActivated runs
    // twice without OnDeactivated in between.
    OnVariantPicked.Remove<&InteriorController::RefreshItemRequested>(this);
    OnVariantPicked.Add<&InteriorController::RefreshItemRequested>(this);
    RefreshItemRequested();
}

void InteriorController::OnDeactivated() {
    OnVariantPicked.Remove<&InteriorController::RefreshItemRequested>(this);
    rooms.clear();
}

Shared<JsonObject> InteriorController::Serialize() const {
    auto saved = MakeShared<JsonObject>();
    // Records are keyed by room name, and Deserialize looks the rooms up by it. A renamed room
    // therefore loses its saved progress.
    for (const Shared<IRoom>& room : rooms) saved->Set(room->Data()->Name(), room->Serialize());
    return saved;
}

void InteriorController::Deserialize(const Shared<JsonObject>& saved) {
    // A room without an entry in the save must not keep its earlier progress, so all are reset
    // first. Entries of unknown rooms are skipped.
    for (const Shared<IRoom>& room : rooms) room->ToDefaultState();
    if (saved) {
        for (const auto& [name, value] : *saved) {
            JSONHelper::ReadRecord(value, [&](const Shared<JsonObject>& record) {
                if (const Shared<IRoom> room = GetRoomByName(name.View())) room->Deserialize(record);
            });
        }
    }
    RefreshItemRequested();
}

bool InteriorController::LaunchPadTest() {
    bool hasErrors = false;
    const Ref<RoomDatabase> database = RoomDatabase::Instance();
    if (!database) return hasErrors;
    for (const Ref<RoomData>& data : database->Entries()) {
        for (const RoomItemGroup& group : data->itemGroups) {
            const auto isControlled = [&](const std::string& item) { return group.ControlsItemVariants(item); };
            // Room::UnlockVariant stores an unlock under each controlled item, but
            // Room::CheckItemVariantUnlock looks it up under the group's name. In a group that
            // this test reports, an unlocked variant would still count as locked.
            if (isControlled(group.name) || std::ranges::none_of(group.itemList, isControlled)) continue;
            Log::Error("Group {} of room {} isn't named after an item that it controls", group.name, data->Name());
            hasErrors = true;
        }
    }
    return hasErrors;
}

}  // namespace Tolvar::SDK
