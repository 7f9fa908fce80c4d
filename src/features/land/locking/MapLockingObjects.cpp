/// The part of MapLocking that keeps track of objects and obstacles.

#include <algorithm>
#include <unordered_set>

#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "land/locking/MapLocking.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

/// Returns the share of `cell` that the footprint of `box` covers.
float CalculateOverlapPercentage(const Bounds& box, const Rectangle& cell) {
    // Height is ignored. A box from x 0.5 to 2 and z 0 to 1 covers half of a cell that spans 0 to
    // 1 on both axes: 0.5 * 1 / 1 = 0.5.
    const Vec3 low = box.Minimum(), high = box.Maximum();
    const float across = std::min(high.x, cell.Right()) - std::max(low.x, cell.Left());
    const float along = std::min(high.z, cell.Top()) - std::max(low.z, cell.Bottom());
    return Clamp01(across * along / (cell.size.x * cell.size.y));
}

std::string NameOfLockedObject(const Tracked& object) {
    if (const auto* entity = dynamic_cast<const EntityBase*>(&object)) return entity->ToString();
    const auto* named = dynamic_cast<const Object*>(&object);
    return named != nullptr ? named->Name() : std::to_string(object.Id());
}

std::vector<Ref<Tracked>> ObjectsOf(const std::vector<MapLocking::Node::ObjectData>& entries) {
    std::vector<Ref<Tracked>> found;
    for (const MapLocking::Node::ObjectData& entry : entries) found.push_back(entry.Object);
    return found;
}

void AppendCellsAround(const Bounds& area, std::vector<int>& indices) {
    // The list may already hold some of these cells. `CheckAvailable` queues each index once, so
    // repeats do no harm.
    for (const Node* node : Map::Instance()->GetNodesAroundArea(area)) indices.push_back(node->NodeInGridIndex());
}

}  // namespace

// The objects on one cell ---------------------------------------------------------------------------------------------

float MapLocking::Node::GetFill(NodeFlags layers) const {
    // Layers are compared, not added: fills of 0.3 and 0.6 give 0.6. The sum within a layer isn't
    // capped, so overlapping objects can bring it above 1.
    float most = 0;
    for (const size_t layer : GetMaskIndexes(layers)) most = std::max(most, fill[layer]);
    return most;
}

int MapLocking::Node::GetObjectCount(NodeFlags obstacleFilter) const {
    return static_cast<int>(std::ranges::count_if(objects, [&](const ObjectData& entry) {
        // `All` needs its own test, because an object that blocks nothing shares no flag with it
        // and would not be counted.
        return obstacleFilter == NodeFlags::All || HasAny(entry.Obstacles, obstacleFilter);
    }));
}

std::vector<MapLocking::Node::ObjectData> MapLocking::Node::EnumerateObjectData(
    std::optional<NodeFlags> obstacleFilter) const {
    std::vector<ObjectData> found = objects;
    std::erase_if(found, [&](const ObjectData& entry) {
        // Unlike in `GetObjectCount`, a filter of `All` leaves out objects that block nothing.
        // Pass no filter to get those too.
        return !entry.IsObjectContainer || (obstacleFilter && !HasAny(entry.Obstacles, *obstacleFilter));
    });
    return found;
}

std::vector<Ref<Tracked>> MapLocking::Node::EnumerateObjects() const { return ObjectsOf(EnumerateObjectData()); }

std::vector<Ref<Tracked>> MapLocking::Node::EnumerateObjects(NodeFlags obstacleFilter) const {
    return ObjectsOf(EnumerateObjectData(obstacleFilter));
}

void MapLocking::Node::ObjectAdd(const ObjectData& entry) {
    // Objects that barely touch the cell add to the fill as well, although the enumerations skip
    // them.
    for (const size_t layer : GetMaskIndexes(entry.Obstacles)) fill[layer] += entry.Fill;
    objects.push_back(entry);
}

// The fill is summed from the beginning, so that rounding errors don't add up.
void MapLocking::Node::ObjectRemove(const Tracked& object) {
    fill = {};
    // The list is moved out first, since `ObjectAdd` appends to `objects` while this loop runs.
    // The remaining objects keep their order.
    for (const ObjectData& entry : std::exchange(objects, {})) {
        if (entry.Object != &object) ObjectAdd(entry);
    }
}

// Objects -------------------------------------------------------------------------------------------------------------

MapLocking::ObjectHandle* MapLocking::GetHandle(Tracked& mapObject) const {
    // The order of `handles` decides when several accept the object. Adding and removing both ask
    // here, so `IsTarget` must keep giving the same answer for an object while it is registered.
    const auto found = std::ranges::find_if(handles, [&](const auto& handle) { return handle->IsTarget(mapObject); });
    return found != handles.end() ? found->Get() : nullptr;
}

std::vector<int> MapLocking::GetObjectNodes(Tracked& mapObject) const {
    const auto found = objectLinks.find(&mapObject);
    return found != objectLinks.end() ? found->second.Nodes : std::vector<int>();
}

bool MapLocking::ObjectAdd(Tracked& mapObject) {
    ObjectHandle* const handle = GetHandle(mapObject);
    if (nodes.empty() || handle == nullptr || !handle->CanAddObject(mapObject)) return false;
    // The entry is made before the handle runs, so a nested attempt to add the same object is
    // rejected as a duplicate.
    if (!objectLinks.try_emplace(&mapObject).second) {
        Log::Error("Object {} was already added. Trying to add it again...", NameOfLockedObject(mapObject));
        return false;
    }
    const ObjectHandleResult placed = handle->OnAddObject(mapObject);
    // This sets exactly no flags, so the object starts out locked whatever state it came with.
    handle->SetObjectFlags(mapObject, NodeFlags::None, false);

    // The record is looked up only now, because the handle's code may add other objects, and a
    // rehash would invalidate an iterator kept from above.
    ObjectData& record = objectLinks[&mapObject];
    record.placed = placed;
    // With cells of 1 by 1, a quarter of the footprint is the share of a box split evenly over
    // four cells, and half of that still counts as standing on a cell. A 0.4 by 0.4 box needs 0.16
    // * 0.25 * 0.5 = 0.02. For a 3 by 3 box the threshold of 0.5 is the smaller value, which gives
    // 0.25.
    const float minFill = std::min(placed.Bounds.size.x * placed.Bounds.size.z * 0.25f, objectFillThreshold) * 0.5f;
    for (const SDK::Node* mapNode : Map::Instance()->GetNodesInArea(placed.Bounds)) {
        Node& node = GetNode(mapNode->NodeInGridIndex());
        record.Nodes.push_back(node.Index);
        if (placed.ObstacleFlags == NodeFlags::None) {
            // An object that blocks nothing has no fill, but it is listed so that the reveal can
            // unlock it.
            node.ObjectAdd({&mapObject});
        } else if (const float share = CalculateOverlapPercentage(placed.Bounds, node.WorldBounds); share > 0) {
            node.ObjectAdd({&mapObject, share, share >= minFill, placed.ObstacleFlags});
        } else {
            Log::Warning("For some reason, fill is 0");
        }
    }
    return true;
}

bool MapLocking::ObjectRemove(Tracked& mapObject) {
    ObjectHandle* const handle = GetHandle(mapObject);
    if (handle == nullptr) return false;
    // This comes before the search for a record, so an object that a handle knows but that was
    // never placed on the grid also gets its full state back.
    handle->OnRemoveObject(mapObject);
    handle->SetObjectFlags(mapObject, NodeFlags::All, false);

    // Extracting ends the registration but keeps the list of cells alive for the steps below.
    auto link = objectLinks.extract(&mapObject);
    if (!link) return true;
    auto& [indices, placed] = link.mapped();
    // The fill has to drop before the reveal starts, or the freed cells would still count as
    // blocked.
    for (const int index : indices) GetNode(index).ObjectRemove(mapObject);
    if (placed.ObstacleFlags != NodeFlags::None && Map::IsInitialized()) {
        // Cells under the object can be open too, in layers that it didn't fill, so they stay in
        // the list as possible starts.
        AppendCellsAround(placed.Bounds, indices);
        RevealFromOpen(std::move(indices), placed.ObstacleFlags);
    }
    return true;
}

// Obstacles -----------------------------------------------------------------------------------------------------------

void MapLocking::ObstacleAdd(std::span<const Cell> positions, NodeFlags flags) {
    for (const Cell position : positions) {
        // Flags that the cell already has are kept. The new obstacle only affects reveals that
        // reach the cell later.
        if (Node* node = GetNode(position)) node->ObstacleFlags |= flags;
    }
}

void MapLocking::ObstacleRemove(std::span<const Cell> positions, NodeFlags flags) {
    // Holds the cleared cells first and then each neighbour found, so that neither is listed as a
    // neighbour again.
    std::unordered_set<int> listed;
    bool isChanged = false;
    for (const Cell position : positions) {
        Node* const node = GetNode(position);
        if (node == nullptr) continue;
        isChanged |= HasAny(node->ObstacleFlags, flags);
        node->ObstacleFlags = node->ObstacleFlags - flags;
        listed.insert(node->Index);
    }
    if (!isChanged) return;
    std::vector<int> neighbours;
    // A second loop is needed, because a neighbour may itself come later in `positions`. Clearing
    // (3,3) and (4,3) gives six neighbours: the two cells are left out of each other's.
    for (const Cell position : positions) {
        for (const Cell offset : DirOffsets) {
            const Node* const node = GetNode(position + offset);
            if (node != nullptr && listed.insert(node->Index).second) neighbours.push_back(node->Index);
        }
    }
    RevealFromOpen(std::move(neighbours), flags);
}

void MapLocking::ObstacleRemove(const Bounds& area, NodeFlags flags) {
    if (nodes.empty()) return;
    for (const SDK::Node* mapNode : Map::Instance()->GetNodesInArea(area)) {
        Node& node = GetNode(mapNode->NodeInGridIndex());
        node.ObstacleFlags = node.ObstacleFlags - flags;
    }
    std::vector<int> ring;
    // The reveal enters the cleared area from outside, so the cells around it serve as starts.
    AppendCellsAround(area, ring);
    RevealFromOpen(std::move(ring), flags);
}

void MapLocking::RevealFromOpen(std::vector<int> indices, NodeFlags layers) {
    // `Flags` would be the wrong test, as obstacles that are merely shown have them too. If no
    // cell passes, nothing starts, and the freed cells wait for a later reveal to reach them.
    std::erase_if(indices, [&](int index) { return !HasAny(GetNode(index).IsUnlocked, layers); });
    CheckAvailable(indices, defaultOpenSpeed);
}

}  // namespace Tolvar::SDK
