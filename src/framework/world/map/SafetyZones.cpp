/*
 * Keeps two tables in step: the cells in each object's ring, and the objects whose rings cover
 * each cell. Init ties them to the map's events, so they fill and empty as objects come and go.
 * GetSafetyObjects reads only the second table; the first exists so that removal knows which cells
 * to clear.
 */
#include "world/map/SafetyZones.h"

#include <unordered_map>
#include <unordered_set>

#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

// Nodes are identified by their index in the grid.
struct SafetyTables {
    std::unordered_map<Ref<IMapObject>, std::unordered_set<int>> safetyZoneNodes;
    std::unordered_map<int, std::vector<Ref<IMapObject>>> objectsOnGrid;
};

SafetyTables& Zones() {
    static SafetyTables tables;
    return tables;
}

}  // namespace

void SafetyZones::Init() {
    // Grid indices mean nothing in a new grid, so the tables are emptied whenever one is
    // initialized.
    Map::OnGridInitialized.Add<&SafetyZones::Reset>();
    Map::OnObjectAdd.Add<&SafetyZones::SafetyAdd>();
    Map::OnObjectRemove.Add<&SafetyZones::SafetyRemove>();
}

void SafetyZones::Reset() { Zones() = {}; }

std::vector<IMapObject*> SafetyZones::GetSafetyObjects(const Node& node) {
    std::vector<IMapObject*> objects;
    if (!Map::IsInitialized()) return objects;
    const auto slot = Zones().objectsOnGrid.find(node.NodeInGridIndex());
    if (slot == Zones().objectsOnGrid.end()) return objects;
    for (const Ref<IMapObject>& object : slot->second) {
        if (object) objects.push_back(object.Get());
    }
    return objects;
}

void SafetyZones::SafetyAdd(IMapObject& object) {
    const auto* safety = dynamic_cast<const IMapObjectSafety*>(&object);
    if (safety == nullptr || !safety->UseSafety()) return;
    std::unordered_set<int>& ring = Zones().safetyZoneNodes[&object];
    for (const Node* node : Map::Instance()->GetNodesAroundArea(Map::GetBoundingBox(object))) {
        const int index = node->NodeInGridIndex();
        // The set filters repeats, so adding an object twice doesn't list it twice on a cell.
        if (ring.insert(index).second) Zones().objectsOnGrid[index].emplace_back(&object);
    }
}

void SafetyZones::SafetyRemove(IMapObject& object) {
    // Extracting drops the entry but keeps its cells and key alive for the loop. The recorded
    // cells are used instead of the current box, so removal also works after the object has moved.
    const auto ring = Zones().safetyZoneNodes.extract(&object);
    if (ring.empty()) return;
    for (const int index : ring.mapped()) std::erase(Zones().objectsOnGrid[index], ring.key());
}

}  // namespace Tolvar::SDK
