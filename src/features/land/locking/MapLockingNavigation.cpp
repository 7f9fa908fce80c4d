/*
 * Gives the navigation build one box for each cell that isn't available yet, which closes it to
 * walkers. A change in that layer of the lock grid requests a rebuild, and each collection reads
 * the current flags again, so no cell state is kept here. The preview asks the obstacle mask
 * instead.
 */
#include "land/locking/MapLockingNavigation.h"

#include "engine/scene/Scene.h"
#include "engine/types/TypeBuilder.h"
#include "land/locking/MapLocking.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void MapLockingNavigation::Describe(TypeBuilder<MapLockingNavigation>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapLockingNavigation")
        .Base<NavMeshCollector>()
        .Field("runtimeOnly", &MapLockingNavigation::runtimeOnly)
        .Field("navigationTag", &MapLockingNavigation::navigationTag);
}

void MapLockingNavigation::OnStart() {
    MapLocking::OnFlagsSubscribe(Bind<&MapLockingNavigation::OnAvailable>(this));
    // Cells that opened before the subscription send no further event, so one rebuild is requested
    // at once.
    CallModified();
}

// The navigation gathers the reports of one frame, and rebuilds again if one arrives during a rebuild.
void MapLockingNavigation::OnAvailable(const NodeFlagsChange& change) {
    // A cell that only becomes visible stays closed to walkers and needs no rebuild.
    if (HasAll(change.changed, NodeFlags::Available)) CallModified();
}

void MapLockingNavigation::Collect(const NavSurface&, std::vector<NavBox>& sources) {
    if (!Map::IsInitialized() || !MapLocking::Instance()) return;
    for (MapLocking::INode& node : MapLocking::Instance()->GetAllNodes()) {
        if (!node.IsAvailable()) sources.push_back({node.MapNode->WorldPosition(), {1, 0, 1}, navigationTag});
    }
}

void MapLockingNavigation::CollectPreview(std::vector<NavBox>& sources) const {
    // `Instance()` is null without a loaded profile, so the component is looked up in the scene.
    const Ref<MapLocking> grid = Scenes::FindFirst<MapLocking>();
    if (runtimeOnly || !Map::IsInitialized() || !grid || !grid->ObstacleMask()) return;
    for (const Node& node : Map::Instance()->GetNodes()) {
        if (grid->ObstacleMask()->GetObstacleMask(node) != NodeFlags::None) continue;
        sources.push_back({node.WorldPosition(), {1, 0, 1}, navigationTag});
    }
}

}  // namespace Tolvar::SDK
