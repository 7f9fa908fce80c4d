/*
 * Finds what lies under the pointer and turns presses into taps and selections.
 * CameraOnClickValidate stores the pick in lastTarget, and CameraOnClick then acts on it, so they
 * have to run in that order. Picking tries physics shapes before map cells, and lastTarget,
 * lastCell and currentDepth let repeated presses reach objects that lie behind others. Selection
 * goes through currentSelected; during a drag, deselecting becomes an attempt to drop the object,
 * which can be refused.
 */
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "player/profile/Player.h"
#include "world/camera/GameCamera.h"
#include "world/map/Foreground.h"
#include "world/map/LayersManager.h"
#include "world/map/Map.h"

/// The part of Map that picks and selects objects.
namespace Tolvar::SDK {

namespace {

// Maximum raycast distances.
constexpr float ClickerReach = 500, ColliderReach = 2000;

Ray PointerRay() { return GameCamera::Camera()->ScreenRay(Input::Position()); }

/// Returns the enabled T components of `object` or of its nearest ancestor that has any.
template<class T>
std::vector<Ref<T>> FindEnabledAbove(const SceneObject* object) {
    std::vector<Ref<T>> found;
    // An object whose matching components are all disabled doesn't end the climb; its parent is
    // tried next.
    for (; object != nullptr && found.empty(); object = object->Parent()) {
        for (Component* component : object->Components()) {
            if (!component->IsEnabled()) continue;
            if (T* cast = Type::Cast<T>(component)) found.emplace_back(cast);
        }
    }
    return found;
}

Ref<SceneObject> ObjectOf(const IMapObject* object) { return object != nullptr ? &object->GetObject() : nullptr; }

/// While taps are restricted, returns the front object at this point that may be tapped. What isn't allowed doesn't
/// stand in the way of what is.
Ref<SceneObject> ExemptObjectAt(Vec2 screenPoint) {
    // Null means that there is no exception here, and the callers go on with their normal search.
    if (!GameCamera::IsRestricted(Restrictions::Clicks)) return nullptr;
    const Ray ray = GameCamera::Camera()->ScreenRay(screenPoint);
    const uint32_t layers = LayersManager::clicker() | LayersManager::clickable() | LayersManager::area();
    for (const RayHit& hit : Physics::RaycastAll(ray, layers, ColliderReach)) {
        if (GameCamera::IsExempt(&hit.shape->GetObject())) return &hit.shape->GetObject();
    }
    // Objects that are picked through cells have no shape to hit, so look for them separately.
    const std::vector<Ref<SceneObject>> objects = Map::GetObjectsAt(screenPoint);
    const auto found = std::ranges::find_if(objects, &GameCamera::IsExempt);
    return found != objects.end() ? *found : nullptr;
}

}  // namespace

constinit StaticEvent<Ref<SceneObject>, bool> Map::OnClick;
constinit StaticEvent<IMapObject&> Map::OnObjectClick, Map::OnObjectSelect, Map::OnObjectDeselect;

// What is under the pointer -------------------------------------------------------------------------------------------

Ref<SceneObject> Map::GetScreenPointCollider() {
    const Ray ray = PointerRay();
    std::vector<RayHit> hits = Physics::RaycastAll(ray, LayersManager::clicker(), ClickerReach);
    // A hit on the clicker layer hides the other layers completely, however near their shapes are.
    if (hits.empty()) {
        hits = Physics::RaycastAll(ray, LayersManager::clickable() | LayersManager::area(), ColliderReach);
    }
    if (hits.empty()) return nullptr;
    for (const RayHit& hit : hits) {
        // Prefer a shape other than the last target, so that presses on two overlapping colliders
        // A and B give A, B, A. The last target is returned again if nothing else was hit.
        if (!instance || instance->lastTarget != &hit.shape->GetObject()) return &hit.shape->GetObject();
    }
    return &hits.front().shape->GetObject();
}

Ref<SceneObject> Map::GetScreenPointMapObject(int depth) {
    return instance ? ObjectOf(instance->GetObject(GameCamera::PointRaycast(PointerRay()), depth)) : nullptr;
}

Ref<SceneObject> Map::GetScreenPointObject(int depth) { return GetObjectAt(Input::Position(), depth); }

// Doesn't read lastTarget, so the answer for a point doesn't depend on earlier presses, unlike
// GetScreenPointCollider.
Ref<SceneObject> Map::GetObjectAt(Vec2 screenPoint, int depth) {
    if (const Ref<SceneObject> exempt = ExemptObjectAt(screenPoint)) return exempt;
    const Ray ray = GameCamera::Camera()->ScreenRay(screenPoint);
    std::optional<RayHit> hit = Physics::Raycast(ray, LayersManager::clicker(), ClickerReach);
    if (!hit) hit = Physics::Raycast(ray, LayersManager::clickable() | LayersManager::area(), ColliderReach);
    if (hit) return &hit->shape->GetObject();
    return instance ? ObjectOf(instance->GetObject(GameCamera::PointRaycast(ray), depth)) : nullptr;
}

std::vector<Ref<SceneObject>> Map::GetScreenPointObjects(int depth) { return GetObjectsAt(Input::Position(), depth); }

std::vector<Ref<SceneObject>> Map::GetObjectsAt(Vec2 screenPoint, int depth) {
    const Ray ray = GameCamera::Camera()->ScreenRay(screenPoint);
    std::vector<Ref<SceneObject>> objects;
    for (const RayHit& hit : Physics::RaycastAll(ray, LayersManager::clickable(), ClickerReach)) {
        objects.emplace_back(&hit.shape->GetObject());
    }
    // Without a map, the colliders are the whole answer.
    if (!instance) return objects;
    for (const IMapObject* object : instance->GetObjects(GameCamera::PointRaycast(ray), depth)) {
        objects.push_back(ObjectOf(object));
    }
    return objects;
}

bool Map::PointRayContainsObject(const SceneObject& object) {
    return std::ranges::any_of(GetScreenPointObjects(), [&](const Ref<SceneObject>& found) {
        // A hit on a child counts as a hit on the object itself.
        return found == &object || found->IsBelow(object);
    });
}

bool Map::IsCursorOverSelection() {
    const IMapObject* selected = CurrentSelected();
    return selected != nullptr && PointRayContainsObject(selected->GetObject());
}

// Repeated presses at one place cycle through the objects there: first a collider, then those that cover the cell.
// After a pause, the cycle restarts at the front object. An object in the foreground comes before all but bubbles.
Ref<SceneObject> Map::GetScreenPointObjectAuto() {
    // This return and the next one leave the cell, the time and the depth of the cycle untouched.
    if (const Ref<SceneObject> exempt = ExemptObjectAt(Input::Position())) return lastTarget = exempt;
    if (const Ref<SceneObject> front = Foreground::Object();
        front && PointRayContainsObject(*front) &&
        !Physics::Raycast(PointerRay(), LayersManager::clicker(), ClickerReach)) {
        return lastTarget = front;
    }
    const Cell cell = World2Map(GameCamera::PointRaycast(PointerRay()));
    constexpr double Later = 2;
    // The exchange yields the previous press time while storing the new one. Presses at 10 and
    // 11.5 continue the cycle; one at 14 is 2.5 later and restarts it.
    const bool isLater = Time::Now() - std::exchange(lastPressTime, Time::Now()) > Later;
    // The exchange has to stay on the left of the ||, or a late press would skip it and lastCell
    // would keep the old cell.
    if (cell != std::exchange(lastCell, cell) || isLater) {
        lastTarget = nullptr;
        currentDepth = 0;
    }
    if (const Ref<SceneObject> collider = GetScreenPointCollider()) {
        currentDepth = 0;
        if (collider != lastTarget || !enableOrderedClicksForColliders) return lastTarget = collider;
        // The same collider was hit again, so move on to the cells. Clearing lastTarget lets the
        // loop accept whatever is at depth 0. With collider A above cell object B, presses give A,
        // B, A.
        lastTarget = nullptr;
    }
    // The depth is kept between presses. With X at depth 0 and Y at depth 1, the first press gives
    // X. The second skips X and gives Y. The third skips Y, finds nothing at depth 2 and leaves
    // the loop.
    for (;; ++currentDepth) {
        const Ref<SceneObject> object = GetScreenPointMapObject(currentDepth);
        if (!object) break;
        if (object != lastTarget) return lastTarget = object;
    }
    currentDepth = 0;
    return lastTarget = GetScreenPointObject();
}

// Presses and taps ----------------------------------------------------------------------------------------------------

bool Map::CameraOnClickValidate() {
    // Called for its effect on lastTarget, which the checks below and CameraOnClick read.
    GetScreenPointObjectAuto();
    const bool isVisit = !Player::IsAtHome();
    // IsCursorOverSelection comes last and also ensures that there is a selection to dereference
    // below.
    if (!lastTarget || isVisit || currentMode != MapControlMode::Drag || !IsCursorOverSelection()) return true;
    // Resume dragging the object that awaits confirmation.
    StartDrag(*currentSelected);
    return false;
}

void Map::CameraOnClick(bool clicksAllowed) {
    // Listeners hear of the press before it is handled, even if it hit nothing or clicks aren't
    // allowed.
    OnClick.Raise(lastTarget, clicksAllowed);
    if (currentMode == MapControlMode::Drag) {
        // The player may have forgotten an object that is off the screen, and nothing else can be tapped.
        return cancelDragOnTap ? DeselectCurrentMapObject(false) : KeepInSight(*currentSelected);
    }
    // Work on a copy, so that lastTarget keeps the pick whatever CheckClickAllowed does with its
    // argument.
    Ref<SceneObject> target = lastTarget;
    if (GameCamera::CheckClickAllowed(target, false) && target) {
        Tap(*target);
    } else if (clicksAllowed) {
        // A tap that was refused while clicks are restricted leaves the selection alone.
        DeselectUnlessIn(target);
    }
}

void Map::Tap(SceneObject& target) {
    // A listener in the first loop may destroy the target. The second search then starts from null
    // and finds nothing.
    const Ref<SceneObject> tapped = &target;
    // Selecting comes before OnTap, so a tap handler already sees the new selection. The two
    // searches climb separately and may stop at different ancestors.
    for (const Ref<IMapObject>& object : FindEnabledAbove<IMapObject>(&target)) {
        if (!object || !object->IsClickable()) continue;
        OnObjectClick.Raise(*object);
        // Check again, because the event may have destroyed the object.
        if (object) SelectMapObject(*object);
    }
    for (const Ref<IClickable>& clickable : FindEnabledAbove<IClickable>(tapped.Get())) {
        if (!clickable) continue;
        const auto* object = dynamic_cast<const IMapObject*>(clickable.Get());
        // A clickable that isn't a map object has no IsClickable to ask, so it is tapped
        // regardless.
        if (object == nullptr || object->IsClickable()) clickable->OnTap();
    }
}

// The selection -------------------------------------------------------------------------------------------------------

IMapObject* Map::CurrentSelected() { return instance ? instance->currentSelected.Get() : nullptr; }

void Map::SelectMapObject(IMapObject& object) {
    if (CurrentSelected() == &object) return;
    const Ref<IMapObject> selected = &object;
    DeselectCurrentMapObject(true);
    // The old object may have refused to go, or a listener may have selected another; either one
    // keeps its place.
    if (currentSelected) return;
    currentSelected = selected;
    if (auto* selectable = dynamic_cast<IMapObjectSelectable*>(selected.Get())) selectable->Select();
    if (selected) OnObjectSelect.Raise(*selected);
}

void Map::DeselectCurrentMapObject(bool forced) {
    if (!currentSelected) return;
    if (currentMode == MapControlMode::Drag) {
        // Dropping deselects the object, and may select another.
        DragAccept(forced);
        return;
    }
    const Ref<IMapObject> selected = currentSelected;
    if (auto* selectable = dynamic_cast<IMapObjectSelectable*>(selected.Get())) selectable->Deselect();
    if (selected) OnObjectDeselect.Raise(*selected);
    // The selection stays set while the handlers run. Clear it only if they haven't replaced it.
    if (currentSelected == selected) currentSelected = nullptr;
}

void Map::DeselectUnlessIn(const Ref<SceneObject>& target) {
    if (!currentSelected) return;
    const SceneObject& selected = currentSelected->GetObject();
    // A tap on nothing deselects, while a tap on the selected object or a child of it keeps the
    // selection.
    if (!target || (target != &selected && !target->IsBelow(selected))) DeselectCurrentMapObject(true);
}

}  // namespace Tolvar::SDK
