/*
 * Runs the room window, a second window for a single stage, and the layout of picture and panel.
 * UIInteriorWindow loads a room, shows bubbles for its steps, hands a tapped stage to the control
 * panel and returns to the bubbles when the panel asks to close. UIInteriorSelectVariantWindow
 * opens for a tapped stage, uses the same kind of panel and restores the room's bubbles on
 * closing. RoomScreenLayout gives the picture the larger scale it can get and the panel the rest.
 */
#include "interior/windows/UIInteriorWindow.h"

#include <algorithm>

#include "engine/canvas/Rect.h"
#include "engine/canvas/widgets/Button.h"
#include "interior/rooms/InteriorController.h"
#include "interior/rooms/InteriorViewController.h"
#include "interior/views/InteriorView.h"
#include "interior/views/RoomEffectsSpawner.h"
#include "interior/windows/InteriorBubbles.h"
#include "interior/windows/UIInteriorControlPanel.h"
#include "interior/windows/UIProgressPanel.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

constinit StaticEvent<> UIInteriorWindow::OnRoomLoadedGlobal;

void UIInteriorWindow::Describe(TypeBuilder<UIInteriorWindow>& type) {
    type.Base<WindowBase>()
        .Field("roomView", &UIInteriorWindow::roomView)
        .Field("bubbles", &UIInteriorWindow::bubbles)
        .Field("modeSwitcher", &UIInteriorWindow::modeSwitcher)
        .Field("_progressPanel", &UIInteriorWindow::progressPanel)
        .Field("_effectsSpawner", &UIInteriorWindow::effectsSpawner)
        .Field("remake", &UIInteriorWindow::remake)
        .Field("close", &UIInteriorWindow::close)
        .Field("controlPanel", &UIInteriorWindow::controlPanel);
}

void UIInteriorWindow::Open(const Ref<RoomData>& data) {
    // An empty price makes listeners such as RoomSupplies forget the items of the previous room
    // while the new one loads.
    OnPriceUpdate.Raise(*this, {});
    currentRoom = InteriorController::Current()->GetRoomByRoomData(data);
    if (!currentRoom) return Close();
    // A window that is already open goes on and just changes its room.
    if (!IsOpened() && !Open()) return;
    OnClose();  // ends the work on the previous room
    // The close button must also work while the room is loading, and if that fails.
    subscriptions.Add<&UIInteriorWindow::Leave>(close->OnClick, this);
    subscriptions.Add<&UIInteriorWindow::OnRoomLoaded>(roomView->OnRoomLoad, this);
    roomView->LoadRoom(currentRoom);
}

void UIInteriorWindow::OnRoomLoaded() {
    // Taken off at once, so that a further load event doesn't set up the room a second time.
    subscriptions.Remove<&UIInteriorWindow::OnRoomLoaded>(roomView->OnRoomLoad, this);
    repeat = false;
    currentRoom->FirstOpen();
    effectsSpawner->Initialize(*currentRoom);
    progressPanel->Init(*currentRoom);
    subscriptions.Add<&UIInteriorWindow::ToggleRepeat>(remake->OnClick, this);
    subscriptions.Add<&UIInteriorWindow::OpenVariant>(bubbles->OnOfferVariantSelect, this);
    subscriptions.Add<&UIInteriorWindow::OnBackPress>(controlPanel->OnNeedClose, this);
    subscriptions.Add<&UIInteriorWindow::Leave>(progressPanel->OnRewardCollected, this);
    subscriptions.Add<&UIInteriorWindow::FollowStageDelay>(InteriorViewController::OnStageDelay, this);
    progressPanel->Show();
    InteriorViewController::CallDrawRoom(*currentRoom);
    ShowBubbles();
    // Raised last, when the bubbles and the panels are already set up.
    OnRoomLoadedGlobal.Raise();
}

void UIInteriorWindow::OnClose() {
    isInStage = false;
    controlPanel->DeInit();
    effectsSpawner->DeInitialize();
    remake->GetObject().SetActive(false);
    SetMode(InteriorWindowMode::AllHide);
}

void UIInteriorWindow::ShowBubbles(bool isRepeat) {
    if (!currentRoom) return;
    SetMode(isRepeat ? InteriorWindowMode::Repeat : InteriorWindowMode::Bubbles);
    // The button for repeating stages is shown only if the room has some to repeat.
    remake->GetObject().SetActive(!currentRoom->GetRepeatable().empty());
    UpdatePrice();
}

void UIInteriorWindow::SetMode(InteriorWindowMode mode) {
    modeSwitcher->SetMode(mode);
    // Returns before currentRoom is used, so OnClose also works when Open found no room.
    if (mode == InteriorWindowMode::AllHide) return bubbles->HideSteps();
    bubbles->OfferSteps(*currentRoom, mode == InteriorWindowMode::Repeat);
}

void UIInteriorWindow::UpdatePrice() {
    if (OnPriceUpdate.IsEmpty()) return;
    ItemList price;
    // Merges the prices of all next steps, so an item that two stages cost is listed once.
    for (const RoomStage* stage : currentRoom->GetNextSteps()) AddItemsToListWithoutDuplicates(stage->price, price);
    OnPriceUpdate.Raise(*this, price);
}

void UIInteriorWindow::OpenVariant(IRoom& room, const RoomStage& stage) {
    // Set first, so that FollowStageDelay ignores stage delays while the panel is in use.
    isInStage = true;
    SetMode(InteriorWindowMode::AllHide);
    remake->GetObject().SetActive(false);
    controlPanel->Init(room, stage);
}

// Also ends a stage delay for FollowStageDelay. Selecting no stage drops a look that was tried but
// not confirmed, and `repeat` brings back the kind of bubbles shown before.
void UIInteriorWindow::OnBackPress() {
    isInStage = false;
    controlPanel->DeInit();
    progressPanel->Show();
    currentRoom->SelectVariant(nullptr, "");
    ShowBubbles(repeat);
}

void UIInteriorWindow::FollowStageDelay(IRoom& room, bool isWaiting) {
    // Delays of other rooms don't concern this window, and during a stage the bubbles are hidden
    // already.
    if (&room != currentRoom.Get() || isInStage) return;
    if (isWaiting) return bubbles->HideSteps();
    OnBackPress();
}

void UIInteriorSelectVariantWindow::Describe(TypeBuilder<UIInteriorSelectVariantWindow>& type) {
    type.Base<WindowBase>()
        .Field("roomView", &UIInteriorSelectVariantWindow::roomView)
        .Field("bubbles", &UIInteriorSelectVariantWindow::bubbles)
        .Field("controlPanel", &UIInteriorSelectVariantWindow::controlPanel);
}

// A closed window is inactive, so it can't wait for OnCreate to subscribe.
void UIInteriorSelectVariantWindow::OnFilled() {
    WindowBase::OnFilled();
    if (!bubbles) return;
    // Removing first keeps a repeated OnFilled from subscribing twice, which would open the stage
    // two times per tap.
    bubbles->OnOfferVariantSelect.Remove<&UIInteriorSelectVariantWindow::OpenStage>(this);
    bubbles->OnOfferVariantSelect.Add<&UIInteriorSelectVariantWindow::OpenStage>(this);
}

void UIInteriorSelectVariantWindow::OpenStage(IRoom& stageRoom, const RoomStage& stage) {
    // Set before Open, because OnClose uses the room without a check.
    room = Shared<IRoom>(&stageRoom);
    if (!Open()) return;
    bubbles->SetEnabled(false);  // The room offers its steps again when a stage's delay ends, but this window is open.
    subscriptions.Add(controlPanel->OnNeedClose, this, [this] { Close(); });
    controlPanel->Init(stageRoom, stage);
}

// Drops the look that was only tried and draws the room again without it. The bubbles must be
// enabled before they can offer steps, and they do so only if the view controller wants them
// shown.
void UIInteriorSelectVariantWindow::OnClose() {
    controlPanel->DeInit();
    room->SelectVariant(nullptr, "");
    InteriorViewController::CallDrawRoom(*room);
    bubbles->SetEnabled(true);
    if (InteriorViewController::BubbleShow()) bubbles->OfferSteps(*room, false);
}

void RoomScreenLayout::Describe(TypeBuilder<RoomScreenLayout>& type) {
    type.Base<Component>()
        .Field("area", &RoomScreenLayout::area)
        .Field("room", &RoomScreenLayout::room)
        .Field("panel", &RoomScreenLayout::panel)
        .Field("supplies", &RoomScreenLayout::supplies)
        .Field("panelSize", &RoomScreenLayout::panelSize)
        .Field("visibleSize", &RoomScreenLayout::visibleSize);
}

void RoomScreenLayout::OnEnable() {
    // `supplies` may be absent; the other three are needed by Arrange.
    if (!area || !room || !panel) return;
    Find<Rect>()->OnResized.Add<&RoomScreenLayout::Arrange>(this);
    Arrange();
}

void RoomScreenLayout::OnDisable() {
    if (const Ref<Rect> rect = Find<Rect>()) rect->OnResized.Remove<&RoomScreenLayout::Arrange>(this);
}

// Tries the panel beside and below the picture. For a window of 2000x1000, a panelSize of 500x400
// and a visibleSize of 1000x1000, beside leaves 1500x1000 and scale 1, below leaves 2000x600 and
// scale 0.6, so the panel goes beside.
void RoomScreenLayout::Arrange() {
    const Vec2 whole = Find<Rect>()->Size(), beside = whole - Vec2{panelSize.x, 0},
               above = whole - Vec2{0, panelSize.y};
    // The smaller ratio lets visibleSize fit in both directions. Neither part of visibleSize may
    // be zero.
    const auto scaleIn = [this](Vec2 left) { return std::min(left.x / visibleSize.x, left.y / visibleSize.y); };
    const bool isWide = scaleIn(beside) >= scaleIn(above);
    const Vec2 left = isWide ? beside : above;
    // A window smaller than the panel would give a scale of zero or less, which would hide or
    // mirror the picture.
    const float scale = std::max(0.1f, scaleIn(left));
    room->GetObject().SetLocalScale({scale, scale, 1});
    // The panel also takes the space that the picture leaves free.
    const Vec2 filled = room->Size() * scale;
    // Beside the panel the width is cut to the picture, otherwise the full width is kept and the
    // height is cut. With 1500 left and a picture 1200 wide, the area gets 1200 and the panel 800
    // of 2000.
    const Vec2 shown{isWide ? std::min(left.x, filled.x) : whole.x, std::min(left.y, filled.y)};
    area->SetSize(shown);
    // Makes up for a picture lower than the window: 900 of 1000 gives an offset of -50.
    area->SetAnchoredPosition({0, isWide ? (shown.y - whole.y) / 2 : 0});
    // Follows the picture's width and keeps its own height.
    if (supplies) supplies->SetSize({shown.x, supplies->Size().y});
    panel->SetSize(isWide ? Vec2{whole.x - shown.x, whole.y} : Vec2{whole.x, whole.y - shown.y});
}

}  // namespace Tolvar::SDK
