/*
 * Keeps a grid of flags in step with the state of the areas, and holds back the views of entities
 * on land that can't be seen yet. InitGrid opens every cell, and SetFlagsArea then narrows or
 * widens the cells of single areas. When an area reports a change, its own cells are updated at
 * once, while its neighbours and the waiting entities are handled by Revisit, after a running load
 * if there is one. The lists of changed areas and hidden entities carry the work between these
 * steps.
 */
#include "land/areas/AreaLocking.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "land/areas/AreaManager.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

/// Returns the area under `entity` if it is an ordinary locked one.
Ref<Area> LockedAreaUnder(const EntityBase& entity) {
    const Ref<Area> area = AreaManager::FindArea(entity.Position());
    // A blocker, an open area and land without an area all give null, so the two checks below
    // treat entities there as visible and available.
    return area && area->Mode == Area::AreaMode::Normal && !area->Unlocked() ? area : nullptr;
}

}  // namespace

constinit Ref<AreaLocking> AreaLocking::instance;
constinit StaticEvent<const NodeFlagsChange&> AreaLocking::OnFlagsChanged;

void AreaLocking::Describe(TypeBuilder<AreaLocking>& type) { type.Name("AreaLocking").Base<Component>(); }

void AreaLocking::OnCreate() {
    instance = this;
    subscriptions.Add<&AreaLocking::OnUnlocked>(Area::OnGlobalUnlocked, this);
    subscriptions.Add<&AreaLocking::InitGrid>(Map::OnGridInitialized, this);
    subscriptions.Add<&AreaLocking::OnVisibilityConfirm>(EntityBase::OnVisibilityConfirm, this);
    subscriptions.Add<&AreaLocking::OnBeforeLoaded>(Player::OnBeforeLoad, this);
    // The map may have been set up before this component was created, and then its event has
    // already passed.
    if (Map::IsInitialized()) InitGrid();
}

// Cells ---------------------------------------------------------------------------------------------------------------

void AreaLocking::InitGrid() {
    Map& map = *Map::Instance();
    size = map.Size();
    nodes = std::vector<AreaNode>(map.GetNodes().size());
    for (int index = 0; AreaNode & node : nodes) {
        node.Index = index;
        node.MapNode = map.At(index++);
    }
    // New cells start with no flags, so this raises a change for each of them. Areas that are
    // locked take flags away later through SetFlagsArea.
    for (AreaNode& node : nodes) SetFlags(node, NodeFlags::All, false);

    isBlocked.assign(nodes.size(), false);
    if (!AreaManager::Instance()) return;
    for (const Ref<Area>& blocker : AreaManager::Instance()->Blockers()) {
        for (const int index : blocker->NodeIndices()) isBlocked[static_cast<size_t>(index)] = true;
    }
}

bool AreaLocking::IsInRange(Cell position) const { return Map::IsInBounds(position, size); }

AreaLocking::AreaNode* AreaLocking::GetNodeInfo(Cell position) {
    // Relies on the map numbering its cells row by row, as Pos2Index does: in a grid 10 cells
    // wide, (3, 2) has the index 3 + 2 * 10 = 23.
    return IsInRange(position) ? &nodes[static_cast<size_t>(Pos2Index(position))] : nullptr;
}

std::vector<AreaLocking::AreaNode*> AreaLocking::GetNodesInArea(Cell position, Cell extent) {
    std::vector<AreaNode*> found;
    if (nodes.empty()) return found;
    // The map takes the last cell rather than the extent, hence the -1: position (2, 3) with
    // extent (2, 2) ends at (3, 4).
    for (const Node* node : Map::Instance()->GetNodesInArea(position, position + extent + Cell{-1, -1})) {
        found.push_back(GetNodeInfo(node->Position));
    }
    return found;
}

bool AreaLocking::SetFlags(AreaNode& node, NodeFlags flags, bool add) {
    if (add) flags |= node.Flags;
    // The exclusive or leaves the flags that differ. Adding Available to a cell that is Visible
    // gives both flags and a change of Available alone. The new flags are stored before the events
    // are raised, so handlers that read the cell see its new state.
    const NodeFlags changed = flags ^ std::exchange(node.Flags, flags);
    if (changed == NodeFlags::None) return false;
    node.OnFlagsChanged.Raise(flags, changed);
    OnFlagsChanged.Raise({node.MapNode->Position, flags, changed});
    return true;
}

void AreaLocking::SetFlagsArea(const Area& area) {
    if (area.Mode != Area::AreaMode::Normal || nodes.empty()) return;
    const NodeFlags flags = area.Unlocked() ? NodeFlags::All : area.IsClickable ? NodeFlags::Visible : NodeFlags::None;
    for (const Node* mapNode : Map::Instance()->GetNodesInArea(area.ZoneBorder())) {
        AreaNode& node = *GetNodeInfo(mapNode->Position);
        // The box of an area can cover cells that a blocker holds. Those keep the flags they have.
        if (!isBlocked[static_cast<size_t>(node.Index)]) SetFlags(node, flags, false);
    }
}

// Entities ------------------------------------------------------------------------------------------------------------

bool AreaLocking::CheckVisible(const EntityBase& entity) {
    const Ref<Area> area = LockedAreaUnder(entity);
    return !area || area->IsClickable;
}

bool AreaLocking::CheckAvailiable(const EntityBase& entity) { return !LockedAreaUnder(entity); }

bool AreaLocking::OnVisibilityConfirm(EntityBase& entity) {
    if (CheckVisible(entity)) return true;
    // Revisit calls this too, so an entity that is still out of sight puts itself back on the
    // list. The check keeps it there only once.
    if (std::ranges::count(hiddenEntities, Ref(&entity)) == 0) hiddenEntities.emplace_back(&entity);
    return false;
}

void AreaLocking::OnBeforeLoaded() {
    hiddenEntities.clear();
    unclickableEntities.clear();
}

void AreaLocking::OnUnlocked(Area& area) {
    SetFlagsArea(area);
    if (std::ranges::count(changedAreas, Ref(&area)) == 0) changedAreas.emplace_back(&area);
    if (!PlayerEntities::Loading()) {
        // While entities are loading, one routine waits for the end and serves all the areas that
        // changed until then.
        Revisit();
    } else if (!revisit.IsRunning()) {
        revisit = Start(RevisitAfterShowing());
    }
}

Routine<> AreaLocking::RevisitAfterShowing() {
    while (PlayerEntities::Loading()) co_await Frame();
    Revisit();
}

void AreaLocking::Revisit() {
    for (const Ref<Area>& area : std::exchange(changedAreas, {})) {
        if (!area) continue;
        // Flags depend on IsClickable as well as on the lock, so the areas around a changed one
        // are worked out again.
        for (const Ref<Area>& neighbour : area->Neighbours) SetFlagsArea(*neighbour);
    }
    // The list is emptied before the loop because OnVisibilityConfirm appends to it. Looping over
    // the member itself would break when it grows.
    for (const Ref<EntityBase>& entity : std::exchange(hiddenEntities, {})) {
        if (!entity || entity->IsDestroyed() || !OnVisibilityConfirm(*entity)) continue;
        entity->ViewObjectCreate();
        if (const auto data = entity->GetData<ComponentMapObjectData>(); data && !CheckAvailiable(*entity)) {
            // An entity on a clickable locked area is shown but mustn't react to taps. Passing
            // this as the key lets the reset below withdraw exactly this block.
            data->IsClickableSet(this, false, 255);
            unclickableEntities.push_back(entity);
        }
    }
    std::erase_if(unclickableEntities, [this](const Ref<EntityBase>& entity) {
        if (!entity || entity->IsDestroyed()) return true;
        if (!CheckAvailiable(*entity)) return false;
        // The data needs no check, since only entities that have it are put on this list.
        entity->GetData<ComponentMapObjectData>()->IsClickableReset(this);
        return true;
    });
}

}  // namespace Tolvar::SDK
