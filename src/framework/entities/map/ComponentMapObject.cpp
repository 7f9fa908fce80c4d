/*
 * Gives entities their footprint on the map and turns taps on them into selection events. OnInit
 * copies the folder's settings into per-entity fields, so one entity can differ from the rest. The
 * scene's `MapObject` is held just while the view is shown: setters store a value first and
 * forward it if there is a `MapObject`, and OnViewEnable replays the stored state. A tap passes
 * through two stages of listeners, the first of which can claim it, and a list of votes decides
 * whether the object is clickable.
 */
#include "entities/map/ComponentMapObject.h"

#include "core/extensions/ExVectors.h"
#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "entities/map/NodeCheckers.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "world/camera/GameCamera.h"
#include "world/map/Foreground.h"
#include "world/map/SelectionHighlight.h"

namespace Tolvar::SDK {

// `constinit` makes the events ready before dynamic initialisation starts, so static objects
// elsewhere can subscribe whatever their order.
constinit StaticEvent<bool(ComponentMapObjectData&, bool)> ComponentMapObjectData::OnSelectFirstGlobal;
constinit StaticEvent<ComponentMapObjectData&, bool> ComponentMapObjectData::OnSelectSecondGlobal;

// Controller ----------------------------------------------------------------------------------------------------------

void ComponentMapObject::Describe(TypeBuilder<ComponentMapObject>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentMapObject").Base<ComponentController>();
}

// ComponentData::OnViewEnable adds this type to views that lack it. The override in the data class
// relies on that when it uses its `MapObject` without a null check.
std::vector<const Type*> ComponentMapObject::GetRequiredComponents() const { return {&Type::Of<MapObject>()}; }

std::optional<Vec3> ComponentMapObject::GetSize(const EntityData& data) {
    const auto footprint = data.GetData<ComponentMapObjectData>();
    return footprint ? std::optional(footprint->Size()) : std::nullopt;
}

// Reads the record, so a size given to this entity with SetMapSize has no effect on the result.
std::optional<Vec3> ComponentMapObject::GetSize(const EntityBase& entity) { return GetSize(entity.EntityData()); }

std::optional<Bounds> ComponentMapObject::GetBounds(const EntityData& data, Vec3 position, bool isFlipped) {
    const std::optional<Vec3> size = GetSize(data);
    if (!size) return {};
    return Bounds{position, ExVectors::FlipXZ(*size, isFlipped)};
}

// The flip is an argument and isn't read from the entity, so a caller can ask about an orientation
// that hasn't been applied.
std::optional<Bounds> ComponentMapObject::GetBounds(const EntityBase& entity, bool isFlipped) {
    return GetBounds(entity.EntityData(), entity.ViewObjectPosition(), isFlipped);
}

// Settings ------------------------------------------------------------------------------------------------------------

void ComponentMapObjectSettings::Describe(TypeBuilder<ComponentMapObjectSettings>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentMapObjectSettings")
        .Base<ComponentSettings>()
        .Field("isDynamic", &ComponentMapObjectSettings::IsDynamic)
        .Field("useSafety", &ComponentMapObjectSettings::UseSafety)
        .Field("draggable", &ComponentMapObjectSettings::Draggable)
        .Field("raiseWhenDrag", &ComponentMapObjectSettings::RaiseWhenDrag)
        .Field("unclickableByNode", &ComponentMapObjectSettings::UnclickableByNode)
        .Field("focusOnTap", &ComponentMapObjectSettings::FocusOnTap)
        .Field("specifyEntrance", &ComponentMapObjectSettings::SpecifyEntrance)
        .Field("storeable", &ComponentMapObjectSettings::Storeable)
        .Field("sellable", &ComponentMapObjectSettings::Sellable)
        .Field("nodeCheckerMask", &ComponentMapObjectSettings::nodeCheckerMask);
}

void ComponentMapObjectSettings::SetNodeCheckerMask(int mask) {
    // `std::exchange` returns the old mask, so the cached checkers are dropped just when the mask
    // really changes. GetNodeCheckers rebuilds them on its next call.
    if (std::exchange(nodeCheckerMask, mask) != mask) ResetCheckers();
}

const std::vector<const INodeChecker*>& ComponentMapObjectSettings::GetNodeCheckers() const {
    // The optional tells a list that is empty from one that hasn't been built, so the result for a
    // mask of 0 is cached too.
    if (nodeCheckers) return *nodeCheckers;
    nodeCheckers.emplace();
    const auto& all = NodeCheckers::All();
    for (size_t i = 0; i < all.size(); ++i) {
        // Bit i selects checker i, and a negative mask selects them all. The expression reads as
        // (mask >> (i % 32)) & 1, so a mask of 5 picks checkers 0 and 2 of the first 32, and index
        // 32 wraps round to bit 0.
        if (nodeCheckerMask < 0 || (nodeCheckerMask >> i % 32 & 1) != 0) nodeCheckers->push_back(all[i].Get());
    }
    return *nodeCheckers;
}

// Per-entity data -----------------------------------------------------------------------------------------------------

void ComponentMapObjectData::Describe(TypeBuilder<ComponentMapObjectData>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentMapObjectData")
        .Base<ComponentData>()
        .Field("size", &ComponentMapObjectData::size)
        .Field("tentHeight", &ComponentMapObjectData::tentHeight)
        .Field("entrancePosition", &ComponentMapObjectData::entrancePosition)
        .Field("preEntrancePosition", &ComponentMapObjectData::preEntrancePosition)
        .Field("allowOtherPlayerClicks", &ComponentMapObjectData::allowOtherPlayerClicks);
}

void ComponentMapObjectData::OnInit() {
    UseSettings(Settings());
    // SetFlipped changes `isFlipped` alone, so `isFlippedDefault` keeps the orientation the entity
    // started with.
    isFlipped = isFlippedDefault = PlayerEntities::GetOriginalFlipped(Entity()->GetEntityID());
}

// The values are copied, so a later change to the settings object doesn't reach this entity until
// the method runs again.
void ComponentMapObjectData::UseSettings(const ComponentMapObjectSettings& settings) {
    usedSettings = &settings;
    IsDynamic = settings.IsDynamic;
    UseSafety = settings.UseSafety;
    Storeable = settings.Storeable;
    Sellable = settings.Sellable;
    RaiseWhenDrag = settings.RaiseWhenDrag;
    UnclickableByNode = settings.UnclickableByNode;
    FocusOnTap = settings.FocusOnTap;
    isDraggable = settings.Draggable;
}

void ComponentMapObjectData::OnViewEnable(SceneObject& shown) {
    // Must come first: it sets the view that GetComponent searches and adds a missing `MapObject`.
    ComponentData::OnViewEnable(shown);
    mapObject = GetComponent<MapObject>();
    mapObject->Init(*this);
    mapObject->SetDraggable(isDraggable);
    UpdateClickable();
    // Replays the stored flip with snapping turned off, unlike SetFlipped, which leaves that
    // option at its default.
    mapObject->SetFlipped(isFlipped, {.snapToGrid = false});
}

void ComponentMapObjectData::OnViewDisable() {
    ComponentData::OnViewDisable();
    mapObject = nullptr;
}

Vec3 ComponentMapObjectData::GetSize(bool applyFlip) const {
    const Vec3 own = customMapSize.value_or(size);
    return ExVectors::FlipXZ(own, applyFlip && isFlipped);
}

void ComponentMapObjectData::SetMapSize(Vec3 newSize) {
    customMapSize = newSize;
    // A size equal to the record's is stored as no override, so `customMapSize` has a value just
    // when the two differ.
    if (newSize == size) customMapSize.reset();
}

void ComponentMapObjectData::SetFlipped(bool flipped, bool applyToMap) {
    isFlipped = flipped;
    if (mapObject) mapObject->SetFlipped(flipped, {.applyToMap = applyToMap});
}

void ComponentMapObjectData::SetDraggable(bool draggable) {
    isDraggable = draggable;
    if (mapObject) mapObject->SetDraggable(draggable);
}

// Taps ----------------------------------------------------------------------------------------------------------------

void ComponentMapObjectData::OnObjectSelect() {
    const Shared self(this);  // A listener may destroy the entity.
    if (FocusOnTap && mapObject && GameCamera::Instance()) {
        if (IsDynamic) {
            GameCamera::Instance()->Follow(mapObject->GetObject());
        } else {
            GameCamera::Instance()->Show(mapObject->GetObject());
        }
    }
    // The game also selects objects by itself, such as the next field after a speed-up.
    if (mapObject && SelectionHighlight::Instance())
        SelectionHighlight::Instance()->ShowHighlight(*mapObject, IsDynamic);
    // Show what the player has selected behind a building, such as an animal or a lamp. Larger objects would seem to
    // stand in front of it.
    if (const Vec3 cells = MapSize(); mapObject && cells.x <= 1 && cells.z <= 1)
        Foreground::Bring(mapObject->GetObject());
    Pump();
    // The camera, highlight and pump effects have run by now, so another player's object still
    // reacts visibly. What is held back, unless `allowOtherPlayerClicks` is set, is the
    // notification of listeners.
    const bool isCurrent = Entity()->Player() == Player::Current();
    if (!isCurrent && !allowOtherPlayerClicks) return;
    const bool isTaken = OnSelectFirst.Any(isCurrent);
    // The global event comes first in the condition so that its listeners are asked even if a
    // local one has taken the tap. With the operands swapped, `||` would skip them.
    if (OnSelectFirstGlobal.Any(*this, isCurrent) || isTaken) return;
    OnSelectSecond.Raise(isCurrent);
    // A listener of OnSelectSecond may have destroyed the entity. `self` keeps this object alive
    // long enough to check.
    if (Entity() && !Entity()->IsDestroyed()) OnSelectSecondGlobal.Raise(*this, isCurrent);
}

void ComponentMapObjectData::IsClickableSet(const Ref<const Tracked>& blocker, bool clickable, uint8_t priority) {
    // Each blocker has one vote. A repeated call overwrites it in place, so it keeps its position
    // in the list, which decides ties in UpdateClickable.
    const auto vote = std::ranges::find(votes, blocker, &ClickableInfo::blocker);
    if (vote != votes.end()) {
        *vote = {blocker, clickable, priority};
    } else {
        votes.push_back({blocker, clickable, priority});
    }
    UpdateClickable();
}

void ComponentMapObjectData::IsClickableReset(const Ref<const Tracked>& blocker) {
    std::erase_if(votes, [&](const ClickableInfo& vote) { return vote.blocker == blocker; });
    UpdateClickable();
}

void ComponentMapObjectData::UpdateClickable() {
    // Without votes the object is clickable. Otherwise the highest priority wins, and among equals
    // the one later in the list. Votes of true at 1, false at 3 and true at 2 give false; another
    // true at 3, added at the end, gives true.
    isClickable = true;
    int highest = 0;
    for (const ClickableInfo& vote : votes) {
        if (vote.priority < highest) continue;
        highest = vote.priority;
        isClickable = vote.isClickable;
    }
    // While the view is hidden the result is just stored; OnViewEnable calls this method again to
    // apply it.
    if (mapObject) mapObject->SetClickable(isClickable);
}

// Effects -------------------------------------------------------------------------------------------------------------

void ComponentMapObjectData::Pump() const {
    // Effects requested while the view is hidden are dropped, not replayed later as the stored
    // state is.
    if (mapObject) mapObject->Pump();
}

void ComponentMapObjectData::StartSquash(const Ref<SceneObject>& part) const {
    if (mapObject) mapObject->StartSquash(part);
}

void ComponentMapObjectData::StopSquash(const Ref<SceneObject>& part) const {
    if (mapObject) mapObject->StopSquash(part);
}

}  // namespace Tolvar::SDK
