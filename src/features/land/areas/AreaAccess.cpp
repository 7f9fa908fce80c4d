/*
 * Connects the areas of the current scene to placement, navigation and the framework's open-land
 * queries. The placement check and the open-land provider keep no land state and ask `AreaManager`
 * on each call, while the obstacle generator listens to `Area::OnGlobalUnlocked` between `Load`
 * and `Unload`. The guards on `AreaManager::Instance()` cover scenes without areas.
 */
#include "land/areas/AreaAccess.h"

#include "engine/chance/Random.h"
#include "engine/scene/Scene.h"
#include "engine/types/TypeBuilder.h"
#include "land/areas/AreaManager.h"
#include "land/locking/MapLocking.h"

namespace Tolvar::SDK {

void NodeCheckerArea::Describe(TypeBuilder<NodeCheckerArea>& type) {
    type.Name("Tolvar.SDK.Entities.NodeCheckerArea").Base<NodeCheckerBase>();
}

bool NodeCheckerArea::IsAvailable(const IMapObject&, const Node& node) const {
    return !AreaManager::Instance() || AreaManager::GetAvailable(ExAreas::AreaIndex(node));
}

// Obstacles -----------------------------------------------------------------------------------------------------------

void AreaObstacleGenerator::Describe(TypeBuilder<AreaObstacleGenerator>& type) {
    type.Name("Tolvar.SDK.World.AreaObstacleGenerator").Base<MapObstacles::IObstacleGenerator>();
}

// Subscribing alone would miss areas that are already locked, so the loop replays the current
// state of each one. A locked area passes false, which `OnUnlocked` inverts into a request for an
// obstacle.
void AreaObstacleGenerator::Load(Player&) {
    Area::OnGlobalUnlocked.Add<&AreaObstacleGenerator::OnUnlocked>(this);
    if (!AreaManager::Instance()) return;
    for (const Ref<Area>& area : AreaManager::Instance()->Areas()) OnUnlocked(*area, area->Unlocked());
}

// The event is static and the handler is bound to `this`, so the subscription has to end with the
// generator's use.
void AreaObstacleGenerator::Unload(Player&) { Area::OnGlobalUnlocked.Remove<&AreaObstacleGenerator::OnUnlocked>(this); }

// Open land -----------------------------------------------------------------------------------------------------------

Shared<OpenLandProvider> OpenLandProvider::installed;

void OpenLandProvider::Install() {
    installed = MakeShared<OpenLandProvider>();
    OpenLand::Install(installed.Get());
}

bool OpenLandProvider::IsOpen(Vec3 point) const { return AreaManager::GetUnlocked(AreaManager::AreaGet(point)); }

std::vector<OpenZone> OpenLandProvider::OpenZones() const {
    std::vector<OpenZone> zones;
    if (!AreaManager::Instance()) return zones;
    for (const Ref<Area>& area : AreaManager::Instance()->Areas()) {
        // An unlocked `Blocker` area is listed too, with the flag false, because only `Frozen`
        // sets it.
        if (area->Unlocked())
            zones.push_back({area->Index(), area->ZoneBorder(), area->Mode == Area::AreaMode::Frozen});
    }
    return zones;
}

std::optional<Vec3> OpenLandProvider::GetVisiblePoint(std::optional<int> areaIndex) const {
    const Ref<AreaManager>& manager = AreaManager::Instance();
    if (!manager || manager->Areas().empty()) return std::nullopt;
    // Falls back to locked areas while nothing is open, so `Pick` has a candidate. An area
    // requested by index is used whether it is open or not.
    const auto& candidates = manager->AreasUnlocked().empty() ? manager->Areas() : manager->AreasUnlocked();
    const Ref<Area> area = areaIndex ? AreaManager::GetArea(*areaIndex) : Random::Shared().Pick(candidates);
    return area ? std::optional(AreaManager::GetVisiblePoint(area)) : std::nullopt;
}

// The grid isn't `Instance` until the end of the load, and the avatar asks earlier than that.
std::optional<Vec3> OpenLandProvider::StartPoint() const {
    const Ref<MapLocking> grid = Scenes::FindFirst<MapLocking>();
    return grid ? std::optional(grid->StartPoint()) : std::nullopt;
}

Ref<Component> OpenLandProvider::ClosedAreaAt(Vec3 point) const {
    const Ref<Area> area = AreaManager::FindArea(point);
    return area && area->Mode == Area::AreaMode::Normal && area->EnabledForOpen() ? area : nullptr;
}

void OpenLandProvider::ShowHighlight(const Ref<Component>& area) {
    // The cast gives null for null or for a component that isn't an `Area`, and that null is
    // passed on.
    AreaManager::ShowHighlight(dynamic_cast<Area*>(area.Get()));
}

}  // namespace Tolvar::SDK
