/*
 * Lets the player browse rooms one at a time. OnOpen chooses the room to start with, the arrows
 * move through TurnTo, and TurnTo calls Refresh, which fills the labels and starts loading the
 * preview. The state stays at Loading until OnRoomLoaded replaces it. The main button leads to
 * ShowRoom, which opens the room or hands out a reward that still waits. UIEntityRoomList feeds
 * the same flow with the rooms set up for the selected building.
 */
#include "interior/windows/UIRoomList.h"

#include <algorithm>

#include "core/localisation/ExLocalization.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/base/EntityBase.h"
#include "entities/map/MapObject.h"
#include "gui/lists/GUIList.h"
#include "gui/lists/GUIModeItem.h"
#include "gui/sliders/UIValueSlider.h"
#include "gui/windows/GUIManager.h"
#include "interior/views/InteriorView.h"
#include "interior/windows/UIInteriorWindow.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void UIRoomList::Describe(TypeBuilder<UIRoomList>& type) {
    type.Base<WindowBase>()
        .Field("showButton", &UIRoomList::showButton)
        .Field("nameRoom", &UIRoomList::nameRoom)
        .Field("description", &UIRoomList::description)
        .Field("progressSlider", &UIRoomList::progressSlider)
        .Field("stateSwitch", &UIRoomList::stateSwitch)
        .Field("preview", &UIRoomList::preview)
        .Field("leftArrow", &UIRoomList::leftArrow)
        .Field("rightArrow", &UIRoomList::rightArrow)
        .Field("points", &UIRoomList::points);
}

void UIRoomList::OnOpen() {
    // Refresh sets points by index and removes none, so a list shorter than the last one would
    // keep surplus points.
    if (points) points->Clear();
    // The list is fetched once per opening and then kept, so that roomIndex keeps its meaning
    // while the player browses.
    roomList = GetRoomList();
    const InteriorController& interiors = *InteriorController::Current();
    // The searches run in order of urgency, and a later one runs only if those before it found
    // nothing. If all three fail, the window starts at index 0.
    Shared<IRoom> first = interiors.GetRoomWithCompletableAction(&roomList);
    if (!first) first = interiors.GetRoomWithPresent(&roomList);
    if (!first) first = interiors.GetUncompletedRoom(&roomList);
    TurnTo(first ? static_cast<int>(std::ranges::find(roomList, first.Get(), &Shared<IRoom>::Get) - roomList.begin())
                 : 0);
    subscriptions.Add<&UIRoomList::ShowRoom>(showButton->OnClick, this);
    subscriptions.Add<&UIRoomList::NextRoom>(rightArrow->OnClick, this);
    subscriptions.Add<&UIRoomList::PrevRoom>(leftArrow->OnClick, this);
}

void UIRoomList::TurnTo(int index) {
    // An index outside the list changes nothing. With three rooms, NextRoom at index 2 asks for 3
    // and the third room stays.
    if (index < 0 || index >= std::ssize(roomList)) return;
    roomIndex = index;
    currentRoom = roomList[index];
    Refresh();
}

void UIRoomList::Refresh() {
    if (!currentRoom) return;
    const RoomData& data = *currentRoom->Data();
    nameRoom->SetText(ExLocalization::Localize(data.Name()));
    if (description) {
        // A room that can't be entered has its own text, whose key is the room's name with a
        // suffix: "attic" looks up "attic_locked".
        description->SetText(CanEnter() ? data.Description.Text() : ExLocalization::Localize(data.Name() + "_locked"));
    }
    // OnRoomLoaded and ShowRoom use this stored count, so both judge the room by the progress
    // shown here.
    currentProgress = currentRoom->GetFinishedCount();
    // This has to precede LoadRoom. If the callback came during that call, setting Loading
    // afterwards would overwrite the result.
    SetRoomMode(RoomState::Loading);
    preview->LoadRoom(currentRoom, Bind<&UIRoomList::OnRoomLoaded>(this));
    if (progressSlider) progressSlider->Set(currentProgress, static_cast<double>(data.stages.size()));

    const int count = static_cast<int>(roomList.size());
    if (points && count > 1) {
        for (int i = 0; i < count; ++i) points->GetItem<GUIModeItem>(i)->SetDisplayMode(i == roomIndex ? 1 : 0);
    }
    // An arrow is hidden where TurnTo would refuse. With a single room, both are.
    leftArrow->GetObject().SetActive(roomIndex > 0);
    rightArrow->GetObject().SetActive(roomIndex < count - 1);
}

void UIRoomList::SetRoomMode(RoomState state) const {
    // A switcher may have fewer modes than RoomState has values. With three modes, Loading (3) and
    // Error (4) are shown as Ready.
    if (stateSwitch) stateSwitch->SetMode(static_cast<int>(state) < stateSwitch->Count() ? state : RoomState::Ready);
}

void UIRoomList::OnRoomLoaded(const Shared<IRoom>& room, bool isSuccess) {
    // The player may have turned to another room or closed the window during loading. A late
    // result must not change the state of the room now shown.
    if (room.Get() != currentRoom.Get()) return;
    if (!isSuccess) return SetRoomMode(RoomState::Error);
    // Completion is tested before access, so a finished room appears as completed even if it can't
    // be entered now.
    if (currentProgress >= std::ssize(room->Data()->stages)) return SetRoomMode(RoomState::Completed);
    SetRoomMode(CanEnter() ? RoomState::Ready : RoomState::Locked);
}

void UIRoomList::ShowRoom() {
    if (!currentRoom || !CanEnter()) return;
    // Closing the window clears currentRoom, so a copy keeps the room alive for the rest of the
    // method.
    const Shared<IRoom> room = currentRoom;
    // A waiting reward takes precedence over entering. If it can be given, this window closes and
    // opens again once the reward reports its end. Otherwise it stays open and is refreshed.
    if (room->RewardCollected(currentProgress)) {
        GUIManager::GetWindow<UIInteriorWindow>()->Open(room->Data());
    } else if (room->GiveReward(&GetObject(), Action<>(this, [this] { Open(); }))) {
        Close();
    } else {
        Refresh();
    }
}

void UIEntityRoomList::RoomListSettings::Describe(TypeBuilder<RoomListSettings>& type) {
    type.Field("RoomDatas", &UIEntityRoomList::RoomListSettings::RoomDatas)
        .Field("EntityData", &UIEntityRoomList::RoomListSettings::EntityData);
}

void UIEntityRoomList::Describe(TypeBuilder<UIEntityRoomList>& type) {
    type.Base<UIRoomList>().Field("roomSettings", &UIEntityRoomList::roomSettings);
}

InteriorController::RoomList UIEntityRoomList::GetRoomList() const {
    InteriorController::RoomList rooms;
    const auto* selected = dynamic_cast<const MapObject*>(Map::CurrentSelected());
    const Ref<EntityBase> building = selected != nullptr && selected->View() ? selected->View()->Entity() : nullptr;
    // An empty list makes TryOpen refuse, so the window stays shut without a selected building or
    // an entry for it.
    if (!building) return rooms;
    // Entries are matched by the address of their EntityData, not by content, and the first match
    // wins.
    const auto settings = std::ranges::find_if(
        roomSettings, [&](const RoomListSettings& entry) { return entry.EntityData == &building->EntityData(); });
    if (settings == roomSettings.end()) return rooms;
    for (const Ref<RoomData>& data : settings->RoomDatas) {
        // Room data for which the controller finds no room is skipped. The others keep their
        // configured order.
        if (Shared<IRoom> room = InteriorController::Current()->GetRoomByRoomData(data))
            rooms.push_back(std::move(room));
    }
    return rooms;
}

}  // namespace Tolvar::SDK
