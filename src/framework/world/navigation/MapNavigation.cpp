/*
 * Turns the tags of the map's cells into boxes and has the surface build a mesh from them.
 * `GatherSources` asks the enabled collectors that affect the surface's agent type for their boxes
 * and listens to them, so that a later change sets `isModified` and `OnUpdate` can start a
 * rebuild. `Bake` builds at once and keeps its mesh for `OnDestroy`. `Recalculate` builds over
 * several frames through `Rebuild`, or at once if the component is inactive, and `Report` passes
 * the outcome to the waiting callback.
 */
#include "world/navigation/MapNavigation.h"

#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit Ref<MapNavigation> MapNavigation::instance;
constinit StaticEvent<std::vector<Bounds>&> MapNavigation::OnFindAreas;

void MapNavigation::Describe(TypeBuilder<MapNavigation>& type) {
    type.Name("Tolvar.SDK.World.MapNavigation")
        .Base<NavMeshCollector>()
        .Order(-400)  // It starts right after the map, so that units find the mesh when they start.
        .Field("tags", &MapNavigation::tags)
        .Field("allowRuntimeRecalculation", &MapNavigation::allowRuntimeRecalculation)
        .Field("markAreas", &MapNavigation::markAreas)
        .Field("areasTag", &MapNavigation::areasTag);
}

void MapNavigation::OnCreate() {
    instance = this;
    surface = &GetObject().FindOrAdd<NavSurface>();
}

void MapNavigation::OnStart() {
    // The grid may be ready before this component starts, and then its event has already passed.
    if (Map::IsInitialized()) Bake();
    Map::OnGridInitialized.Add<&MapNavigation::Bake>(this);
}

void MapNavigation::OnUpdate() {
    // `GatherSources` clears the flag when a build begins, so a change during a rebuild stays
    // noted and starts another one afterwards.
    if (isModified && allowRuntimeRecalculation && !IsRecalculating()) Recalculate();
}

void MapNavigation::OnDisable() {
    NavMeshCollector::OnDisable();
    // The stopped routine never reaches `SetData`, so the old mesh stays in use and a waiting
    // callback gets false.
    rebuild.Stop();
    Report(false);
}

void MapNavigation::OnDestroy() {
    if (surface) surface->SetData(std::move(sourceNavMesh));
    // Another instance may have registered itself in the meantime, and it must stay registered.
    if (instance == this) instance = nullptr;
}

// Building ------------------------------------------------------------------------------------------------------------

void MapNavigation::Bake() {
    sourceNavMesh = surface->Build(GatherSources());
    surface->SetData(sourceNavMesh);
}

void MapNavigation::Recalculate(Action<bool> onComplete) {
    // Without an instance `AllowRuntimeRecalculation` is false, so `*instance` is valid after this
    // check.
    if (!AllowRuntimeRecalculation() || IsRecalculating()) {
        if (onComplete) onComplete(false);
        return;
    }
    MapNavigation& self = *instance;
    self.onRebuilt = std::move(onComplete);
    if (self.IsActiveAndEnabled()) {
        self.rebuild = self.Start(self.Rebuild());
    } else {  // No routine can run here.
        self.surface->SetData(self.surface->Build(self.GatherSources()));
        self.Report(true);
    }
}

Routine<> MapNavigation::Rebuild() {
    Shared<NavMesh> mesh = co_await surface->BuildGradually(GatherSources());
    surface->SetData(std::move(mesh));
    rebuild = {};  // The callback may ask for the next rebuild.
    Report(true);
}

void MapNavigation::Report(bool succeeded) {
    // The member is emptied before the call, so a callback that starts the next rebuild can store
    // its own callback there.
    if (const Action<bool> callback = std::exchange(onRebuilt, {})) callback(succeeded);
}

// Sources -------------------------------------------------------------------------------------------------------------

std::vector<NavBox> MapNavigation::GatherSources() {
    // Cleared before collecting, so that a change from here on counts for the next build.
    isModified = false;
    std::vector<Ref<NavMeshCollector>> collectors = activeModifiers();
    std::erase(collectors, Ref<NavMeshCollector>(this));
    // This component is added even if it is disabled and so not in the list, because `Recalculate`
    // also builds while it is inactive.
    collectors.insert(collectors.begin(), this);

    std::vector<NavBox> sources;
    for (const Ref<NavMeshCollector>& collector : collectors) {
        if (!collector || !collector->AffectsAgentType(surface->AgentType())) continue;
        // Removing first keeps one subscription for each collector, however many builds there are.
        collector->OnModified.Remove<&MapNavigation::NoteModified>(this);
        collector->OnModified.Add<&MapNavigation::NoteModified>(this);
        collector->Collect(*surface, sources);
    }
    return sources;
}

std::optional<int> MapNavigation::GetNavigationTag(Node::Tag tag) const {
    const auto listed = tags.find(tag);
    const int area = listed != tags.end() ? listed->second : 0;
    return area >= 0 ? std::optional(area) : std::nullopt;
}

// Later boxes win, so the order goes from general to specific: the floor of the whole map, plots,
// regions and single cells.
void MapNavigation::Collect(const NavSurface& target, std::vector<NavBox>& sources) {
    if (!Map::IsInitialized()) return;
    Map& map = *Map::Instance();
    const auto addCells = [&](Cell first, Cell count, std::optional<int> area) {
        const Vec3 size{static_cast<float>(count.x), 0, static_cast<float>(count.y)};
        // The position of the first cell counts as its middle. One cell needs no offset, while 3
        // by 2 cells move the centre by (1, 0, 0.5).
        if (area) sources.push_back({map.Map2World(first) + (size - Vec3{1, 0, 1}) / 2, size, *area});
    };

    if (target.DefaultArea() != NavBox::NotWalkable) addCells({}, map.Size(), target.DefaultArea());
    if (const std::optional<int> area = GetNavigationTag(areasTag); markAreas && area) {
        std::vector<Bounds> plots;
        OnFindAreas.Raise(plots);
        for (const Bounds& plot : plots) sources.push_back({plot.center, plot.size, *area});
    }
    for (const Map::Region& region : map.Regions()) {
        if (region.tags > Node::Tag::Blocked) continue;
        addCells({region.x, region.y}, {region.width, region.height}, GetNavigationTag(region.tags));
    }
    // This includes blocked cells, because painted water is blocked without any region.
    for (const Node& node : map.GetNodes()) {
        // Normal cells add nothing, so that they keep the area of the region or plot around them.
        if (node.Tags() != Node::Tag::Normal) addCells(node.Position, {1, 1}, GetNavigationTag(node.Tags()));
    }
}

}  // namespace Tolvar::SDK
