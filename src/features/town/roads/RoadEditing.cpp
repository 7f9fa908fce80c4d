/*
 * Lets the player lay a road by dragging a flag, confirm or cancel the edit in a price window, and
 * delete a run of cells through a bubble. A purchase reaches the controller, which finds the road
 * by its entity, switches its edit mode on and tries the first cell. While the road is drawing,
 * the flag turns pointer movement into strokes of new cells, and the window updates its price with
 * each added point. Deletion goes from the offered bubble to a confirmation window and then to the
 * road's own routine.
 */
#include "town/roads/RoadEditing.h"

#include <algorithm>

#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/input/Input.h"
#include "engine/math/Rounding.h"
#include "entities/base/EntityBase.h"
#include "gui/toasts/SoaringText.h"
#include "gui/windows/GUIManager.h"
#include "hud/bubbles/UIConfirmAction.h"
#include "items/stacks/Item.h"
#include "player/profile/Player.h"
#include "town/roads/RoadBase.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/BubbleNode.h"
#include "world/bubbles/Bubbles.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

namespace {

constexpr float FlagHeight = 0.6f, DeleteBubbleHeight = 2;
constexpr const char* DeleteGroup = "del";

/// Tries the cells along a stroke, in steps along x and z so that a fast or diagonal stroke leaves no gaps.
void DrawStroke(RoadBase& road, Vec3 from, Vec3 to) {
    constexpr int StepsPerCell = 4, MostSteps = 400;
    // A stroke of 2.5 cells gives about 2.5 * 4 + 1 = 11 steps, so each is shorter than a quarter
    // of a cell until the upper limit is reached. The added 1 also gives a stroke without length
    // one step, which avoids a division by zero and tries the cell under the pointer.
    const int steps = std::clamp(ToInt(Distance(from, to) / road.CellSize().x * StepsPerCell) + 1, 1, MostSteps);
    const Vec3 step = (to - from) / static_cast<float>(steps);
    for (int i = 0; i < steps; ++i) {
        from.x += step.x;
        road.TryCreatePoint(from);
        from.z += step.z;
        road.TryCreatePoint(from);
    }
}

}  // namespace

// The flag ------------------------------------------------------------------------------------------------------------

void RoadFlag::Describe(TypeBuilder<RoadFlag>& type) {
    type.Base<Component>().Field("defaultPosition", &RoadFlag::defaultPosition).Field("road", &RoadFlag::road);
}

void RoadFlag::OnEnable() {
    if (!road) road = GetObject().FindAbove<RoadBase>();
    GameCamera::OnScrollBegin.Add<&RoadFlag::BeginDrag>(this);
}

void RoadFlag::OnDisable() { GameCamera::OnScrollBegin.Remove<&RoadFlag::BeginDrag>(this); }

void RoadFlag::MoveToCenter() { GetObject().SetPosition(road->CurrentPoint()->PointToWorld3D() + Up * FlagHeight); }

void RoadFlag::MoveToDefault() {
    MoveToCenter();
    GetObject().SetPosition(GetObject().Position() + defaultPosition);
}

// The drag runs on the road, because a new cell may hide this flag while the finger is still down.
void RoadFlag::BeginDrag() {
    // Only a press on this very flag starts a drag, and a running drag is not started twice.
    if (!road || !road->IsDrawing() || drag.IsRunning() || Map::GetScreenPointCollider() != &GetObject()) return;
    drag = road->Start(Drag(this));
}

Routine<> RoadFlag::Drag(Ref<RoadFlag> flag) {
    GameCamera::Block(flag, Restrictions::Move);
    // The flag can vanish between two frames, so it is tested before each use. While the pointer
    // is off the screen, `last` keeps its value, and the next stroke starts where the pointer was
    // last seen.
    for (Vec3 last = GameCamera::PointMouse(); flag && flag->road->IsDrawing() && Input::IsHeld(); co_await Frame()) {
        if (!Input::IsOnScreen()) continue;
        const Vec3 pointer = GameCamera::PointMouse();
        DrawStroke(*flag->road, std::exchange(last, pointer), pointer);
    }
    if (flag) GameCamera::Unblock(flag);
}

// The window ----------------------------------------------------------------------------------------------------------

void UIRoadEdit::Describe(TypeBuilder<UIRoadEdit>& type) {
    type.Name("Tolvar.SDK.Road.UIRoadEdit")
        .Base<WindowBase>()
        .Field("priceImage", &UIRoadEdit::priceImage)
        .Field("priceText", &UIRoadEdit::priceText)
        .Operation("Confirm", &UIRoadEdit::Confirm)
        .Operation("Cancel", &UIRoadEdit::Cancel);
}

void UIRoadEdit::Init(RoadBase& road, Action<> onConfirm, Action<> onCancel) {
    roadBase = &road;
    confirm = std::move(onConfirm);
    cancel = std::move(onCancel);
    RefreshPrice();
    subscriptions.Add<&UIRoadEdit::RefreshPrice>(road.OnPointAdded, this);
}

void UIRoadEdit::RefreshPrice() {
    const Shared<Item> price = roadBase->GetPrice();
    priceImage->SetSprite(price->Icon());
    priceText->SetText(std::to_string(ToInt(price->Count())));
}

void UIRoadEdit::Confirm() {
    // Dismiss empties both callbacks, so the answer has to be copied first. OnClose then finds no
    // cancel callback, and a confirmed edit is not cancelled as well.
    const Action<> answer = confirm;
    Dismiss();
    if (answer) answer();
}

void UIRoadEdit::Dismiss() {
    confirm = cancel = {};
    CloseForced();
}

void UIRoadEdit::OnOpen() {
    priceImage->GetObject().SetActive(true);
    // The handler agrees only to this window, which is how the others are kept from opening.
    subscriptions.Add(CanOpenGlobal, this, [this](WindowBase& window) { return &window == this; });
}

void UIRoadEdit::OnClose() {
    priceImage->GetObject().SetActive(false);
    confirm = {};
    // The member is emptied before the call, so a callback that closes the window again cannot run
    // twice.
    if (const Action<> answer = std::exchange(cancel, {})) answer();
}

// The controller ------------------------------------------------------------------------------------------------------

void RoadsBuildingController::Describe(TypeBuilder<RoadsBuildingController>& type) {
    type.Base<Component>()
        .Field("deleteRoadTag", &RoadsBuildingController::deleteRoadTag)
        .Field("deleteSprite", &RoadsBuildingController::deleteSprite)
        .Field("BubbleNode", &RoadsBuildingController::bubbleNode);
}

void RoadsBuildingController::OnCreate() {
    roads = GetObject().FindAllBelow<RoadBase>(Search::All);
    subscriptions.Add<&RoadsBuildingController::OnClickBeginCharge>(GameCamera::OnClickBeginCharge, this);
    subscriptions.Add<&RoadsBuildingController::DeleteModeActivated>(RoadBase::OnDeleteModeActivated, this);
    subscriptions.Add<&RoadsBuildingController::StartEditMode>(ShoppingController::OnCustomBuild, this);
    // A load replaces the cells, also those of the offered run.
    subscriptions.Add(Player::OnBeforeLoad, this, [this] { HideOffer(); });
}

bool RoadsBuildingController::StartEditMode(const ShoppingController::BuildRequest& request) {
    if (!Player::IsAtHome()) return false;
    for (const Ref<RoadBase>& road : roads) {
        if (!road || road->RoadEntity() != &request.entity.EntityData()) continue;
        GUIManager::CloseWindow<UIConfirmAction>();  // The edit changes which stretch is selected.
        HideOffer();
        road->EditModeOn();
        // The purchase counts as taken over even if the road has refused the edit mode.
        if (!road->IsEditMode()) return true;
        road->TryCreatePoint(request.entity.ViewObjectPosition());
        // The cells of a road have their own grid, so there may be no room although the player dropped it on free
        // ground.
        if (road->UnconfirmedPoints().empty()) SoaringText::Show(Language::Get("DragNotAllowed"), 2.5f);
        return true;
    }
    return false;
}

void RoadsBuildingController::DeleteModeActivated(RoadBase& road) {
    if (!bubbleNode) return;
    deletedRoad = &road;
    // The bubble floats above the road's current cell, so that cell must be set before the event
    // is raised.
    bubbleNode->GetObject().SetPosition(road.CurrentPoint()->PointToWorld3D() + Up * DeleteBubbleHeight);
    const Ref<BubbleIcon> bubble =
        ExBubbleIcon::Icon(bubbleNode->GroupAdd(DeleteGroup), deleteSprite, BubbleType::Button);
    if (!bubble) return;
    ExBubbleButton::AddOnClick(*bubble, Bind<&RoadsBuildingController::AskToDelete>(this));
    deleteButton = &bubble->GetObject();
}

// Returns false, because true would turn every press on the map into a long press.
bool RoadsBuildingController::OnClickBeginCharge() {
    // While the question is open, a press elsewhere leaves the offer alone, because DeleteModeOff
    // removes it when the window closes.
    if (deleteButton && !isDeleteMode && Map::GetScreenPointObject() != deleteButton) HideOffer();
    return false;
}

void RoadsBuildingController::HideOffer() {
    // Several paths lead here, and only the first one after an offer does the work. A set button
    // also implies that bubbleNode exists, since DeleteModeActivated tests it first.
    if (!std::exchange(deleteButton, nullptr)) return;
    bubbleNode->GroupRemove(DeleteGroup);
    SelectionHighlight::HideArea();
}

void RoadsBuildingController::AskToDelete() {
    const Ref<UIConfirmAction> window = isDeleteMode ? nullptr : GUIManager::OpenWindow<UIConfirmAction>();
    if (!window || !window->IsOpened()) return;
    isDeleteMode = true;
    // The road is captured by value, so a later offer cannot change which road this answer
    // deletes. It is tested again when the player answers, as it may be gone by then.
    const auto remove = [this, road = deletedRoad] {
        if (road) Start(road->Delete());
    };
    window->Init({this, remove}, {}, deleteRoadTag);
    window->OnThisClosed.Add<&RoadsBuildingController::DeleteModeOff>(this);
}

void RoadsBuildingController::DeleteModeOff() {
    // AskToDelete adds this handler for each question, so it is taken off again after each answer.
    GUIManager::GetWindow<UIConfirmAction>()->OnThisClosed.Remove<&RoadsBuildingController::DeleteModeOff>(this);
    isDeleteMode = false;
    HideOffer();
}

}  // namespace Tolvar::SDK
