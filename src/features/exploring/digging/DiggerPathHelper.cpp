/*
 * Finds a way between two points over the nodes of the map and raises it through Map::OnShowRoute
 * as world positions. An empty route is raised first, so an early return leaves the old path
 * cleared, and a second raise carries the new points.
 */
#include "exploring/digging/DiggerPathHelper.h"

#include <ranges>

#include "engine/types/TypeBuilder.h"
#include "exploring/guidance/MazeBorder.h"
#include "world/map/Map.h"
#include "world/navigation/AstarPathFinder.h"

namespace Tolvar::SDK {

void DiggerPathHelper::Describe(TypeBuilder<DiggerPathHelper>& type) {
    type.Base<Component>()
        .Field("mazeBorder", &DiggerPathHelper::mazeBorder)
        .Field("start", &DiggerPathHelper::start)
        .Operation("DrawPath", &DiggerPathHelper::DrawPathTo);
}

void DiggerPathHelper::DrawPathTo(SceneObject& target) {
    DrawPath((start ? *start : GetObject()).Position(), target.Position());
}

bool DiggerPathHelper::DrawPath(Vec3 startPoint, Vec3 targetPoint) {
    Map::OnShowRoute.Raise({});
    if (!Map::IsInitialized()) return false;
    // The points needn't lie exactly on a node: the first one found in a small box around each is
    // used.
    const std::vector<Node*> starts = Map::Instance()->GetNodesInArea(Bounds{startPoint, {1, 1, 1}});
    const std::vector<Node*> targets = Map::Instance()->GetNodesInArea(Bounds{targetPoint, {1, 1, 1}});
    if (starts.empty() || targets.empty()) return false;

    std::vector<Node*> obstacles = mazeBorder ? mazeBorder->MapNodes() : std::vector<Node*>();
    // A start on the border would otherwise be an obstacle to its own path.
    std::erase(obstacles, starts.front());
    const std::vector<Node*> path = AstarPathFinder::Calculate(*starts.front(), *targets.front(), obstacles);
    if (path.empty()) return false;

    std::vector<Vec3> points;
    // Calculate's order is turned round: a result of C, B, A is raised as A, B, C.
    for (const Node* node : path | std::views::reverse) points.push_back(node->WorldPosition());
    Map::OnShowRoute.Raise(points);
    return true;
}

}  // namespace Tolvar::SDK
