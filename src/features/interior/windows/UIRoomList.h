#pragma once

#include "gui/windows/WindowBase.h"
#include "interior/rooms/InteriorController.h"

namespace Engine {
class Button;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class EntityData;
class GUIList;
class InteriorView;
class ModeSwitcher;
class UIValueSlider;

/// Shows the player's rooms one at a time, and opens the one shown or gives its waiting reward.
class UIRoomList : public WindowBase {
public:
    static void Describe(TypeBuilder<UIRoomList>& type);

    enum class RoomState : uint8_t { Ready, Completed, Locked, Loading, Error };

    void Refresh();
    void NextRoom() { TurnTo(roomIndex + 1); }
    void PrevRoom() { TurnTo(roomIndex - 1); }
    void ShowRoom();

protected:
    virtual InteriorController::RoomList GetRoomList() const { return InteriorController::Current()->Rooms(); }
    /// Refuses to open without any room.
    bool TryOpen() override { return !GetRoomList().empty(); }
    void OnOpen() override;
    void OnClose() override { currentRoom = nullptr; }

private:
    void TurnTo(int index);
    void OnRoomLoaded(const Shared<IRoom>& room, bool isSuccess);
    void SetRoomMode(RoomState state) const;
    bool CanEnter() const { return InteriorController::Current()->Availiable() && currentRoom->IsUnlock(); }

    Ref<Button> showButton;
    Ref<Label> nameRoom;
    Ref<Label> description;
    Ref<UIValueSlider> progressSlider;
    Ref<ModeSwitcher> stateSwitch;
    Ref<InteriorView> preview;
    Ref<Button> leftArrow, rightArrow;
    Ref<GUIList> points;

    Shared<IRoom> currentRoom;
    int currentProgress = 0;
    InteriorController::RoomList roomList;
    int roomIndex = 0;
};

/// Lists only the rooms of the building that is selected on the map.
class UIEntityRoomList final : public UIRoomList {
public:
    static void Describe(TypeBuilder<UIEntityRoomList>& type);

    struct RoomListSettings {
        static void Describe(TypeBuilder<RoomListSettings>& type);

        std::vector<Ref<RoomData>> RoomDatas;
        Ref<SDK::EntityData> EntityData;
    };

private:
    InteriorController::RoomList GetRoomList() const override;

    std::vector<RoomListSettings> roomSettings;
};

}  // namespace Tolvar::SDK
