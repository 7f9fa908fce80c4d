/*
 * Lets the player draw and delete road cells. While a road is being edited, taps add cells that
 * become part of the road at once but stay in `unconfirmedPoints` until ConfirmChanges has been
 * paid; CancelChanges takes them out again. With no edit running, a tap selects a run of cells,
 * which Delete can then remove. The static `edited` names the one road being edited, and
 * `isPaying` stops drawing while the payment is open.
 */
#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/MapObject.h"
#include "entities/shop/ComponentShop.h"
#include "gui/windows/GUIManager.h"
#include "hud/bubbles/UIConfirmAction.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"
#include "town/roads/RoadBase.h"
#include "town/roads/RoadEditing.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

constinit StaticEvent<int> RoadBase::OnRoadBuyed;
constinit StaticEvent<> RoadBase::OnChanged;
constinit StaticEvent<RoadBase&> RoadBase::OnDeleteModeActivated;

void RoadBase::EditModeOn() {
    // The other road's unpaid cells are removed while `edited` still points to it, since its
    // AbortEdit does nothing otherwise.
    if (edited) edited->CancelChanges();
    edited = this;
    currentPoint = nullptr;
    const Ref<UIRoadEdit> window = GUIManager::OpenWindow<UIRoadEdit>();
    if (!window) return;
    // A window that exists but didn't open gives the player no way to confirm or cancel, so the
    // edit ends at once.
    if (!window->IsOpened()) return CancelChanges();
    window->Init(*this, {this, [this] { ConfirmChanges(false); }}, {this, [this] { CancelChanges(); }});
}

void RoadBase::EditModeOff() {
    for (const Ref<RoadFlag>& flag : flags) {
        if (flag) flag->GetObject().SetActive(false);
    }
    AbortEdit();
}

// Leaves the edit mode without touching the cells, and closes the window if it is still open.
void RoadBase::AbortEdit() {
    if (!IsEditMode()) return;
    // Cleared before the window is dismissed, so that a call back into AbortEdit stops at the
    // check above.
    edited = nullptr;
    isPaying = false;
    if (const Ref<UIRoadEdit> window = GUIManager::GetOpened<UIRoadEdit>()) window->Dismiss();
}

void RoadBase::ShowFlagsAtDefault() const {
    for (const Ref<RoadFlag>& flag : flags) {
        flag->GetObject().SetActive(true);
        flag->MoveToDefault();
    }
}

bool RoadBase::MapOnIsNodeAvailable(const IMapObject& object, const Node& node) const {
    const auto* placed = dynamic_cast<const MapObject*>(&object);
    // Only an object whose record is this road's own shop entry is held to the road's rule; for
    // others this handler has no objection.
    if (placed == nullptr || !placed->Data() || roadEntity != &placed->Data()->Entity()->EntityData()) return true;
    return RoadPoint::IsNodeAvailiable(node);
}

void RoadBase::GameCameraOnClick(bool clicksAllowed) {
    if (!clicksAllowed || !Player::IsAtHome() || Player::Current()->Level() < requiredLevelForEditing) return;
    if (!Map::GetScreenPointObjects().empty()) return;
    // During the payment IsDrawing is false but `edited` is still set, so a tap then neither adds
    // a cell nor selects one.
    if (IsDrawing()) return TryCreatePoint(GameCamera::PointMouse());
    // A tap that draws another road, ends a drag or hits a bubble doesn't select this road. While the player is asked
    // whether to remove a stretch, that one stays marked.
    if (edited || Map::CurrentMode() == MapControlMode::Drag || Map::GetScreenPointCollider()) return;
    if (GUIManager::IsWindowOpened<UIConfirmAction>()) return;
    SelectRoadPart(GameCamera::PointMouse());
    if (currentPoint && !currentPoint->NotDeleted) OnDeleteModeActivated.Raise(*this);
}

// Adding cells --------------------------------------------------------------------------------------------------------

Shared<RoadPoint> RoadBase::NewPointAt(Vec3 position) {
    const Vec2 centre = Snap(position);
    return HavePoint(centre) ? nullptr : MakeShared<RoadPoint>(*this, centre);
}

void RoadBase::AddUnconfirmed(const Shared<RoadPoint>& point) {
    currentPoint = point;
    // Listed as unconfirmed before AddPoint raises OnPointAdded, so that handlers already see the
    // cell as unpaid.
    unconfirmedPoints.push_back(point);
    AddPoint(point);
}

void RoadBase::TryCreatePoint(Vec3 position) {
    const Shared<RoadPoint> point = NewPointAt(position);
    if (!point || !Accept(*point)) return;
    AddUnconfirmed(point);
    CheckCross(*point);
    // Needs the new cell in place, because the pieces of its neighbours change along with its own.
    ReBuild();
    RefreshFlags();
}

void RoadBase::TryCreatePointOnScreen(Vec2 screenPoint) {
    if (IsDrawing()) TryCreatePoint(GameCamera::PointScreen2World(screenPoint));
}

Shared<Item> RoadBase::GetPrice() const {
    const Ref<ComponentShopData> shop = roadEntity ? roadEntity->GetData<ComponentShopData>() : nullptr;
    const EntityBuildData* pack = shop ? shop->GetPack() : nullptr;
    if (pack == nullptr || !pack->Item.data) return MakeShared<Item>(Item::Coin(), 0);
    const Shared<Item> price = pack->Item.AsItem();
    // The pack's price applies to one cell: a price of 50 and 3 paid cells make 150.
    return MakeShared<Item>(price->Data(), price->Count() * CountPaidCells());
}

void RoadBase::ConfirmChanges(bool forced) {
    if (!forced) {
        // A second confirmation during a running payment returns here, so the player isn't charged
        // twice. AbortEdit resets the flag.
        if (std::exchange(isPaying, true)) return;
        Payment::Pay(*GetPrice(), {this, [this] { ConfirmChanges(true); }}, {this, [this] { CancelChanges(); }},
                     roadEntity ? roadEntity->Settings().PaymentTag : std::string(), &GetObject());
        return;
    }
    // Must come before the list is cleared, since CountPaidCells counts its entries.
    OnRoadBuyed.Raise(CountPaidCells());
    // Emptying the list is what makes the cells confirmed. It precedes the rebuild because only
    // confirmed cells tag their nodes.
    unconfirmedPoints.clear();
    EditModeOff();
    ReBuildAll();
    OnChanged.Raise();
}

void RoadBase::CancelChanges() {
    for (const Shared<RoadPoint>& point : std::exchange(unconfirmedPoints, {})) RemovePoint(point);
    EditModeOff();
    // The confirmed cells are unchanged, so roads that depend on this one need no rebuild.
    ReBuild();
}

// Deleting cells ------------------------------------------------------------------------------------------------------

void RoadBase::SelectRoadPart(Vec3 position) {
    currentPoint = GetRoadPoint(position);
    const Cells line = GetLine(currentPoint);
    if (line.empty() || !SelectionHighlight::Instance()) return;
    Bounds centres{currentPoint->PointToWorld3D(), {}};
    for (const Shared<RoadPoint>& point : line) centres = centres.Including(point->PointToWorld3D());
    // The bounds enclose only the centres, so one cell size is added for the outer halves: centres
    // at x 0, 1 and 2 with width 1 span 2 and are shown as 3.
    SelectionHighlight::Instance()->ShowHighlight(centres.center, centres.size + Vec3{CellWidth, 0, CellHeight});
}

Routine<> RoadBase::Delete() {
    const Ref<RoadBase> road = this;  // The routine runs on another component, which may outlive the road.
    co_await Frame();
    if (!road) co_return;
    // GetLine collects the whole run before the first removal, as missing neighbours would alter
    // its result. If no cell is current the run is empty and nothing is removed.
    for (const Shared<RoadPoint>& point : GetLine(std::exchange(currentPoint, nullptr))) RemovePoint(point);
    ReBuildAll();
    OnChanged.Raise();
}

}  // namespace Tolvar::SDK
