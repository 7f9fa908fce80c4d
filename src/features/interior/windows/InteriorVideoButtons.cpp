/*
 * Shows video buttons that depend on the state of a room. InteriorVideoButton appears when a
 * tapped stage lacks an item, remembers the room and the stage, and checks them again after each
 * change of the player's items until it can hide. UIRoomDependentVideoButton instead ties its
 * readiness to the room on screen and refreshes when the viewed room changes.
 */
#include "interior/windows/InteriorVideoButtons.h"

#include <algorithm>

#include "core/runtime/Delay.h"
#include "interior/rooms/InteriorViewController.h"
#include "interior/windows/InteriorBubbles.h"
#include "interior/windows/UIInteriorControlPanel.h"
#include "interior/windows/UIInteriorWindow.h"
#include "items/inventory/PlayerItems.h"
#include "items/records/ItemDatabase.h"

namespace Tolvar::SDK {

void InteriorVideoButton::Describe(TypeBuilder<InteriorVideoButton>& type) {
    type.Base<UIVideoButton>()
        .Field("bubbles", &InteriorVideoButton::bubbles)
        .Field("controlPanel", &InteriorVideoButton::controlPanel);
}

// Hides itself at the end, so the button stays out of sight until a stage is tapped.
void InteriorVideoButton::OnCreate() {
    UIVideoButton::OnCreate();
    if (bubbles) bubbles->OnOfferVariantSelect.Add<&InteriorVideoButton::Offer>(this);
    if (controlPanel) controlPanel->OnNeedClose.Add<&InteriorVideoButton::Hide>(this);
    WindowBase::OnClosed.Add<&InteriorVideoButton::WindowBaseOnClosed>(this);
    // A stage is paid before it is applied, so the answer is right only in the next frame.
    PlayerItems::ItemsUpdatedEventGlobal.Add(this, [this] {
        if (GetObject().IsActive()) Delay::Call(Action<>(Bind<&InteriorVideoButton::OfferAgain>(this)));
    });
    Hide();
}

// Picks the first item of the price that isn't a currency and that the player can't pay in full.
// If 3 are needed and 1 is there, the video still offers 1, and OfferAgain repeats the offer while
// some are lacking.
void InteriorVideoButton::Offer(IRoom& room, const RoomStage& stage) {
    const auto missing = std::ranges::find_if(stage.price, [](const Shared<Item>& item) {
        return !item->Data()->Settings().IsCurrency && !PlayerItems::Current()->CanRemoveItem(*item);
    });
    if (missing == stage.price.end() || room.StepPaid(stage)) return Hide();
    offeredRoom = Shared<IRoom>(&room);
    offeredStage = &stage;
    GetObject().SetActive(true);
    Init(MakeShared<Item>((*missing)->ID(), 1), {});
}

void InteriorVideoButton::OfferAgain() {
    // The button may have been hidden during the frame of delay. Offer sets the room and the stage
    // before it activates the object, so both are there when it is active.
    if (GetObject().IsActive()) Offer(*offeredRoom, *offeredStage);
}

void InteriorVideoButton::WindowBaseOnClosed(WindowBase& window) {
    // The event reports other windows too, and their closing must not end the offer.
    if (Type::Cast<UIInteriorWindow>(&window) != nullptr) Hide();
}

void UIRoomDependentVideoButton::Describe(TypeBuilder<UIRoomDependentVideoButton>& type) {
    type.Base<VideoRotatingButton>().Field("roomData", &UIRoomDependentVideoButton::roomData);
}

void UIRoomDependentVideoButton::OnCreate() {
    VideoRotatingButton::OnCreate();
    InteriorViewController::OnRoomWasView.Add(this, [this] { RefreshRotating(); });
}

bool UIRoomDependentVideoButton::IsReady() const {
    const Ref<IRoomScreen>& screen = InteriorViewController::Screen;
    const Shared<IRoom> room = screen ? screen->CurrentRoom() : nullptr;
    // Without a room on screen, or with an empty roomData, the button isn't ready.
    return room && std::ranges::count(roomData, room->Data()) > 0 && VideoRotatingButton::IsReady();
}

}  // namespace Tolvar::SDK
