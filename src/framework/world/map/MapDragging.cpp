#include "core/extensions/FlagScope.h"
#include "core/runtime/Messages.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "player/profile/Player.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

/// The part of Map that lifts, drags and drops objects.
namespace Tolvar::SDK {

constinit StaticEvent<MapControlMode> Map::OnModeChanged;
constinit StaticEvent<IMapObject&, bool&> Map::IsDragAllowed;
constinit StaticEvent<IMapObject*&> Map::OnValidateDragObject;
constinit StaticEvent<IMapObject&> Map::OnDragStart, Map::OnDragFinalize;
constinit StaticEvent<const Map::DragProgress&> Map::OnDragCellProgress;
constinit StaticEvent<IMapObject&, bool&> Map::OnDragEnd, Map::OnDragConfirm, Map::BeforeDragConfirm;
constinit StaticEvent<bool&, bool> Map::BeforeDragCancel;
constinit StaticEvent<bool> Map::OnConfirmUIRequested;
constinit StaticEvent<SceneObject&, float> Map::OnLongPressProgress;
constinit StaticEvent<> Map::OnLongPressEnd;

MapControlMode Map::CurrentMode() { return instance ? instance->currentMode : MapControlMode::Normal; }
IMapObject* Map::DraggedObject() { return CurrentMode() == MapControlMode::Drag ? CurrentSelected() : nullptr; }
Vec3 Map::DraggedObjectPositionOrigin() { return instance ? instance->dragOrigin : Vec3(); }
bool Map::DraggedObjectFlipOrigin() { return instance && instance->flipOrigin; }
Vec3 Map::DraggedObjectLastAllowedPoint() { return instance ? instance->lastAllowedPoint : Vec3(); }

void Map::SetMode(MapControlMode newMode) {
    if (std::exchange(currentMode, newMode) != newMode) OnModeChanged.Raise(newMode);
}

// Long presses --------------------------------------------------------------------------------------------------------

bool Map::IsDragAvailable() { return dragEnabled && (!dragUnlockCondition || dragUnlockCondition->IsUnlocked()); }

bool Map::CanLift(IMapObject& object) {
    const auto* draggable = dynamic_cast<const IMapObjectDraggable*>(&object);
    if (!IsDragAvailable() || draggable == nullptr || !draggable->Draggable()) return false;
    bool isAllowed = true;
    IsDragAllowed.Raise(object, isAllowed);
    return isAllowed;
}

bool Map::CameraOnClickBeginCharge() {
    Ref<SceneObject> target = lastTarget;
    const bool isVisit = !Player::IsAtHome();
    if (!target || isVisit || currentMode == MapControlMode::Drag) return false;
    if (!GameCamera::CheckClickAllowed(target, true) || !target) return false;
    const Ref<IClickChargeable> pressed = target->FindAbove<IClickChargeable>();
    if (!pressed) return false;
    auto* const object = dynamic_cast<IMapObject*>(pressed.Get());
    if (object != nullptr && !CanLift(*object)) return false;
    longPressTarget = pressed;
    return true;
}

// Shows no progress while the press could still be a tap.
void Map::CameraOnClickCharging(float progress) {
    constexpr float Tap = 0.2f;
    if (longPressTarget && progress >= Tap) {
        OnLongPressProgress.Raise(longPressTarget->GetObject(), (progress - Tap) / (1 - Tap));
    }
}

void Map::CameraOnClickCharged() {
    if (longPressTarget) longPressTarget->OnTapCharged();
}

void Map::CameraOnClickEndCharge() {
    if (longPressTarget) OnLongPressEnd.Raise();
    longPressTarget = nullptr;
}

// Dragging ------------------------------------------------------------------------------------------------------------

void Map::StartDrag(IMapObject& object) { StartDrag(object, dragConfirmed, dragCancelled); }

void Map::StartDrag(IMapObject& requested, Action<> onDragConfirm, Action<> onDragCancel) {
    // Flipping the object back during a cancel requests a new drag; ignore that request.
    if (isPuttingBack) return;
    IMapObject* validated = &requested;
    OnValidateDragObject.Raise(validated);
    if (validated == nullptr) return Log::Info("Invalid drag object");
    const Ref<IMapObject> object = validated;
    if (currentSelected != object) {
        DeselectCurrentMapObject(true);
        if (currentSelected || !object) return;
    }
    if (currentMode != MapControlMode::Drag) {
        dragStartTime = Time::Now();
        dragOrigin = lastAllowedPoint = object->GetObject().Position();
        flipOrigin = object->IsFlipped();
        SetMode(MapControlMode::Drag);
        if (auto* draggable = dynamic_cast<IMapObjectDraggable*>(object.Get())) draggable->OnDragStart();
    }
    SelectMapObject(*object);
    dragConfirmed = std::move(onDragConfirm);
    dragCancelled = std::move(onDragCancel);
    SnapToNavGrid(*object);
    DragProcess(*object);
    // A waiting object that is grabbed again drops at once; one that is only flipped keeps waiting.
    if (Input::IsHeld()) isAsking = false;
    Restart(drag, Carry());
}

// The dragged object can be destroyed at any time, even while it awaits confirmation.
void Map::OnUpdate() {
    if (currentMode == MapControlMode::Drag && !currentSelected) DragCancel(true);
}

Routine<> Map::Carry() {
    constexpr double SlideSeconds = 0.15;
    const Ref<IMapObject> object = currentSelected;
    // A view that follows the object would run away with it.
    if (const Ref<GameCamera>& camera = GameCamera::Instance()) camera->StopFollow();
    OnDragStart.Raise(*object);

    // An object that the player has pressed keeps the offset at which it was grabbed. Any other object, such as a new
    // building, slides to where the finger doesn't hide it; that offset is larger for small objects and when zoomed
    // out.
    const SceneObject& body = object->GetObject();
    // A yard can also be grabbed by one of its animals.
    const bool isGrabbed = lastTarget && (lastTarget == &body || lastTarget->IsBelow(body));
    const Vec2 pressedAt = Input::Position();
    const Vec3 shape = object->GetSize(true), grabbed = object->GetObject().Position() - GameCamera::PointMouse();
    const Vec3 aboveFinger =
        GameCamera::PointHeightOffset(std::max(2.5f - (shape.y + (shape.x + shape.z) / 2) / 4, 1.0f));
    const double startTime = Time::Now();
    // A second finger doesn't take over the drag when the first is lifted.
    const int finger = Input::IsHeld() ? Input::Touches().front().finger : -1;
    while (object && Input::IsHeld() && Input::Touches().front().finger == finger) {
        if (Input::IsOnScreen()) {
            const float zoomShare = 1 - 0.85f * (1 - GameCamera::Instance()->GetZoom());
            const float way = Clamp01(static_cast<float>((Time::Now() - startTime) / SlideSeconds));
            const Vec3 wanted = GameCamera::PointMouse() + Lerp(grabbed, aboveFinger * zoomShare, isGrabbed ? 0 : way);
            const Vec3 place = SnapToNavGrid(wanted, object->GetSize(false), object->IsFlipped());
            if (place != object->GetObject().Position()) {
                object->GetObject().SetPosition(place);
                DragProcess(*object);
            }
        }
        if (Input::Position() != pressedAt) GameCamera::Instance()->DoScreenBorderScroll();
        co_await Frame();
    }
    if (object) Drop(*object);
    if (object) KeepInSight(*object);
}

// The buttons above a lifted object must not lie under the counters and a lesson's speech at the top, or under the
// quests at the side.
void Map::KeepInSight(IMapObject& object) {
    const Ref<GameCamera>& camera = GameCamera::Instance();
    if (!camera) return;
    const Vec2 size = Screen::Size();
    const bool isAsking = instance->isAsking, isLesson = isAsking && GameCamera::IsRestricted(Restrictions::UI);
    Vec2 margin = isAsking ? Vec2(200, HeightOfButtons) * Canvas::ScaleOn(size) : Vec2();
    if (isLesson) margin.y = std::max(margin.y, GameCamera::HeightOfSpeech());
    const Vec2 low{std::max(size.x * 0.05f, margin.x), size.y * 0.05f};
    const Vec2 high{size.x - low.x, size.y - std::max(size.y * 0.15f, margin.y)};
    const Vec3 place = object.GetObject().Position(), top = place + Up * (isAsking ? object.GetSize(true).y : 0);
    const Vec3 foot = GameCamera::Camera()->WorldToScreen(place), head = GameCamera::Camera()->WorldToScreen(top);
    if (foot.x < low.x || foot.x > high.x || foot.y < low.y || head.y > high.y) {
        camera->Show(object.GetObject());
        if (isLesson) camera->MakeRoomForSpeech();
    }
}

void Map::DragProcess(IMapObject& object) {
    const std::vector<Node*> nodes = GetNodesInArea(GetBoundingBox(object));
    allow = CheckFreeSpace(object, nodes);
    ObjectPut(object);
    if (allow) {
        lastAllowedPoint = object.GetObject().Position();
        Messages::Hide();
    } else {
        Messages::Show(dragNotAllowedTag.Text());
    }
    OnDragCellProgress.Raise({object, nodes, allow});
}

// Dropping ------------------------------------------------------------------------------------------------------------

// Called when the finger is lifted.
void Map::Drop(IMapObject& object) {
    constexpr double Accident = 0.25;
    bool asks = alwaysShowDragConfirm || isAsking || Input::WasCancelled() ||
                (dragStartTime >= 0 && Time::Now() <= dragStartTime + Accident);
    // Lifting an object without moving it is how the player reaches the buttons that flip it and put it away.
    if (dragStartTime >= 0 && object.GetObject().Position() == dragOrigin) asks = true;
    dragStartTime = -1;
    // An object that is only flipped while it waits hasn't been dropped anew.
    if (!isAsking) OnDragEnd.Raise(object, asks);
    isAsking = asks && OnConfirmUIRequested;
    if (isAsking) {
        OnConfirmUIRequested.Raise(true);
    } else {
        DeselectCurrentMapObject(false);
    }
}

bool Map::DragAccept(bool forced) {
    const Ref<IMapObject> object = currentSelected;
    if (currentMode != MapControlMode::Drag || !object) return true;
    if (!allow) {
        Vec3 place;
        allow = FindFreeSpace(*object, object->GetObject().Position(), place);
        if (allow) object->GetObject().SetPosition(place);
    }
    OnDragConfirm.Raise(*object, allow);
    bool isAgreed = true;
    if (allow) {
        BeforeDragConfirm.Raise(*object, isAgreed);
        if (!isAgreed && !forced) return false;
        DragFinalize(true);
        return true;
    }
    BeforeDragCancel.Raise(isAgreed, true);
    if (!isAgreed && !forced) {
        isAsking = true;
        Messages::Show(dragNotAllowedTag.Text());
        OnConfirmUIRequested.Raise(true);
        return false;
    }
    dragOrigin = lastAllowedPoint;
    return DragCancel(forced);
}

bool Map::DragCancel(bool forced) {
    if (currentMode != MapControlMode::Drag) return true;
    bool isAgreed = true;
    BeforeDragCancel.Raise(isAgreed, false);
    if (!isAgreed && !forced) return false;
    if (const Ref<IMapObject> object = currentSelected) {
        const FlagScope puttingBack(isPuttingBack);
        object->SetFlipped(flipOrigin);
        object->GetObject().SetPosition(dragOrigin);
    }
    DragFinalize(false);
    return true;
}

void Map::DragFinalize(bool isConfirmed) {
    const Ref<IMapObject> object = currentSelected;
    Messages::Hide();
    isAsking = false;
    OnConfirmUIRequested.Raise(false);
    drag.Stop();
    if (object) {
        ObjectPut(*object);
        if (auto* draggable = dynamic_cast<IMapObjectDraggable*>(object.Get())) draggable->OnDragEnd();
    }
    SetMode(MapControlMode::Normal);
    DeselectCurrentMapObject(true);
    // Clear the callbacks first, because a listener may start the next drag.
    const Action<> done = std::exchange(isConfirmed ? dragConfirmed : dragCancelled, {});
    dragConfirmed = dragCancelled = {};
    if (object) OnDragFinalize.Raise(*object);
    if (done) done();
}

void Map::BeforePlayerLoad(Player& player, bool isFirstLoad) {
    if (player.IsCurrent() && isFirstLoad) return;
    DragCancel(true);
    DeselectCurrentMapObject(false);
}

// Cancels the drag on a scene change, ignoring vetoes.
RoutineRef<> Map::BeforeSceneLoad(const std::string&, bool isOther) {
    if (isOther) DragCancel(true);
    return {};
}

bool QueueConditionMap::IsValid() const { return Map::CurrentMode() != MapControlMode::Drag; }
void QueueConditionMap::Subscribe() { Map::OnModeChanged.Add<&QueueConditionMap::Check>(this); }
void QueueConditionMap::Unsubscribe() { Map::OnModeChanged.Remove<&QueueConditionMap::Check>(this); }

void QueueConditionMap::Check(MapControlMode mode) const {
    if (mode != MapControlMode::Drag) CallConditionModified();
}

}  // namespace Tolvar::SDK
