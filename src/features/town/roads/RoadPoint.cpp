/*
 * Places one road cell in the world and decides whether a road may lie there. Positions are kept
 * relative to the road's object and converted on demand, while the map nodes under the cell are
 * looked up on first use and cached. The availability and overlap checks both read that cache, so
 * a cell has to be moved through SetPointToWorld3D, which drops it.
 */
#include "town/roads/RoadPoint.h"

#include <algorithm>

#include "entities/map/MapObject.h"
#include "land/areas/AreaManager.h"
#include "town/roads/RoadBase.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

// A MapObject keeps roads off its nodes unless a RoadBase is found below it. A null object or one
// of another type fails the cast and doesn't block.
bool BlocksRoads(const IMapObject* object) {
    return dynamic_cast<const MapObject*>(object) != nullptr && !object->GetObject().FindBelow<RoadBase>(Search::All);
}

}  // namespace

void RoadPointSettings::Describe(TypeBuilder<RoadPointSettings>& type) {
    type.Field("Name", &RoadPointSettings::Name)
        .Field("Type", &RoadPointSettings::Type)
        .Field("sprite", &RoadPointSettings::sprite)
        .Field("rotateRight", &RoadPointSettings::rotateRight)
        .Field("rotateLeft", &RoadPointSettings::rotateLeft)
        .Field("flipX", &RoadPointSettings::flipX)
        .Field("flipY", &RoadPointSettings::flipY);
}

void RoadPoint::Describe(TypeBuilder<RoadPoint>& type) {
    type.Name("Tolvar.SDK.Road.RoadPoint")
        .Field("Point", &RoadPoint::Point)
        .Field("IsCross", &RoadPoint::IsCross)
        .Field("NotDeleted", &RoadPoint::NotDeleted)
        .Field("Type", &RoadPoint::Type);
}

RoadPoint::RoadPoint(RoadBase& road, Vec2 point, bool isCross, bool notDeleted)
    : Road(&road), Point(point), IsCross(isCross), NotDeleted(notDeleted) {}

Vec2 RoadPoint::PointToWorld() const {
    const Vec3 origin = Road->GetObject().LocalPosition();
    return Point + Vec2{origin.x, origin.z};
}

Vec3 RoadPoint::PointToWorld3D() const {
    const Vec2 centre = PointToWorld();
    return {centre.x, 0, centre.y};
}

void RoadPoint::SetPointToWorld3D(Vec3 position) {
    const Vec3 local = position - Road->GetObject().LocalPosition();
    Point = {local.x, local.z};
    hasCachedNodes = false;
}

// The rectangle starts at its lowest corner: with Point (2, 3) and cells of 1 by 1, that is (1.5,
// 2.5).
Rectangle RoadPoint::GetPointRect() const { return {Point - Road->CellSize() * 0.5f, Road->CellSize()}; }

const RoadPointSettings* RoadPoint::GetPointSetting(std::span<const RoadPointSettings> settings) const {
    if (settings.empty()) return nullptr;
    // The first entry wins if a type is listed twice. The result points into `settings`, so it
    // lives only as long as the caller's array.
    const auto found = std::ranges::find(settings, Type, &RoadPointSettings::Type);
    return found != settings.end() ? &*found : &settings.front();
}

const std::vector<Node*>& RoadPoint::GetPointNodes() const {
    if (!Map::IsInitialized()) {
        cachedNodes.clear();
        hasCachedNodes = false;
    } else if (!std::exchange(hasCachedNodes, true)) {
        // Reached only when the flag was still false, because std::exchange returns the old value
        // while setting it.
        const Vec2 size = Road->CellSize();
        cachedNodes = Map::Instance()->GetNodesInArea(Bounds{PointToWorld3D(), {size.x, 1, size.y}});
    }
    return cachedNodes;
}

bool RoadPoint::IsNodeAvailiable(const Node& node) {
    const int area = AreaManager::AreaGet(&node);
    if (area == -1 || !node.Walkable() || !AreaManager::GetUnlocked(area)) return false;
    // The list holds only tappable objects, so the footprint is checked separately.
    return !BlocksRoads(node.GetObject()) &&
           std::ranges::none_of(node.GetObjects(node.WorldPosition(), 0), BlocksRoads);
}

// Without nodes, as before the map is initialised, all_of gives true.
bool RoadPoint::IsAvailible() const {
    return std::ranges::all_of(GetPointNodes(), [](const Node* node) { return IsNodeAvailiable(*node); });
}

bool RoadPoint::NodesContainPoint(const RoadPoint& other) const {
    const std::vector<Node*>& own = GetPointNodes();
    return std::ranges::find_first_of(own, other.GetPointNodes()) != own.end();
}

}  // namespace Tolvar::SDK
