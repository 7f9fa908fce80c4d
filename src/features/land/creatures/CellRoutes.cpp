/*
 * Plans walking routes over the map grid. The constructor runs a breadth-first search from the
 * start point and notes, for each cell it reaches, the cell it came from. `Reaches` reads those
 * notes, and `To` follows them back from a goal, keeping the cells where a straight walk would be
 * blocked. The search runs once, so cells that change later need a new instance.
 */
#include "land/creatures/CellRoutes.h"

#include <algorithm>

#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

size_t SlotOf(const Node& node) { return static_cast<size_t>(node.NodeInGridIndex()); }

}  // namespace

CellRoutes::CellRoutes(Vec3 newStart, Filter newFilter) : start(newStart), filter(std::move(newFilter)) {
    Map& map = *Map::Instance();
    previous.resize(map.GetNodes().size());
    const Node* const first = map.At(start);
    // With a start off the map no cell counts as reached.
    if (first == nullptr) return;
    previous[SlotOf(*first)] = first;
    ReusedList<const Node*> queue;
    queue.push_back(first);
    for (size_t i = 0; i < queue.size(); ++i) {
        // Cells are queued in order of distance, so the first visit to a cell has the fewest
        // steps. `Reaches` doubles as the visited mark.
        for (const Cell offset : {Cell{-1, 0}, Cell{1, 0}, Cell{0, 1}, Cell{0, -1}}) {
            const Node* const next = map.At(queue[i]->Position + offset);
            if (next == nullptr || Reaches(*next) || !CanEnter(next)) continue;
            previous[SlotOf(*next)] = queue[i];
            queue.push_back(next);
        }
    }
}

bool CellRoutes::CanEnter(const Node* node) const {
    return node != nullptr && node->Walkable() && node->GetObject() == nullptr && filter(*node);
}

bool CellRoutes::Reaches(const Node& goal) const { return previous[SlotOf(goal)] != nullptr; }

// Check `Reaches` first: an unreached goal has no predecessor to follow.
std::vector<Vec3> CellRoutes::To(const Node& goal) const {
    std::vector<Vec3> corners{goal.WorldPosition()};
    for (const Node* node = &goal; previous[SlotOf(*node)] != node; node = previous[SlotOf(*node)]) {
        const Vec3 here = node->WorldPosition();
        // The last corner has no clear line to the next cell towards the start, so the route must
        // turn here.
        if (here != corners.back() && !IsClear(corners.back(), previous[SlotOf(*node)]->WorldPosition())) {
            corners.push_back(here);
        }
    }
    // The route was planned from the centre of the first cell.
    if (!IsClear(start, corners.back())) corners.push_back(Map::Instance()->At(start)->WorldPosition());
    return corners;
}

bool CellRoutes::IsClear(Vec3 from, Vec3 to) const {
    // A unit turns shortly before it reaches a corner, so the line needs a margin.
    constexpr float Margin = 0.35f, Step = 0.2f;
    // The added step prevents a division by zero when both points coincide. A distance of 0.5
    // gives 2 + 1 = 3 steps, hence four tested points.
    const int steps = static_cast<int>(Distance(from, to) / Step) + 1;
    for (int i = 0; i <= steps; ++i) {
        const Vec3 point = Lerp(from, to, static_cast<float>(i) / static_cast<float>(steps));
        for (const Vec3 side : {Vec3{1, 0, 1}, Vec3{1, 0, -1}, Vec3{-1, 0, 1}, Vec3{-1, 0, -1}}) {
            if (!CanEnter(Map::Instance()->At(point + side * Margin))) return false;
        }
    }
    return true;
}

}  // namespace Tolvar::SDK
