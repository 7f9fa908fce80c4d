#include "world/navigation/AstarPathFinder.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

/// The state of one node during a search, with the best known path to it.
struct PathNode {
    std::optional<double> extraCost;
    Node* parent = nullptr;
    double pathCost = 0, approximatedFinalCost = 0;
    int length = 0;  // The number of nodes on the path; 0 until the node is reached.
    bool isPassed = false;
};

/// The open set. Equally good nodes are taken in the order of their slots, and a new node takes the slot that was freed
/// last. This order decides which of several equally cheap paths the player sees.
class PendingNodes {
public:
    void Clear() {
        slots.clear();
        freed.clear();
    }

    void Add(Node& node) {
        if (freed.empty()) return slots.push_back(&node);
        *(slots.begin() + freed.back()) = &node;
        freed.pop_back();
    }

    /// Removes and returns the node with the lowest price, or returns null.
    Node* TakeBest(const auto& priceOf) {
        auto best = slots.end();
        for (auto slot = slots.begin(); slot != slots.end(); ++slot) {
            if (*slot != nullptr && (best == slots.end() || priceOf(**slot) < priceOf(**best))) best = slot;
        }
        if (best == slots.end()) return nullptr;
        freed.push_back(best - slots.begin());
        return std::exchange(*best, nullptr);
    }

private:
    std::vector<Node*> slots;
    std::vector<std::ptrdiff_t> freed;
};

double GetHeuristicPathLength(Cell from, Cell to) { return std::abs(from.x - to.x) + std::abs(from.y - to.y); }

[[noreturn]] void RefuseDuplicate(const Node& node) {
    throw std::invalid_argument(fmt::format("Duplicate key: node ({}, {})", node.Position.x, node.Position.y));
}

}  // namespace

std::vector<Node*> AstarPathFinder::Calculate(Node& start, const Node& target, std::span<Node* const> obstacles,
                                              std::span<const Cost> costs) {
    constexpr Cell NeighboursTemplate[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    static std::vector<PathNode> states;
    static PendingNodes pending;
    Map& map = *Map::Instance();
    states.assign(map.GetNodes().size(), {});
    pending.Clear();
    const auto stateOf = [&](const Node& node) -> PathNode& {
        return states[static_cast<size_t>(map.Map2Index(node.Position))];
    };

    for (const Node* obstacle : obstacles) {
        if (std::exchange(stateOf(*obstacle).isPassed, true) || obstacle == &start) RefuseDuplicate(*obstacle);
    }
    for (const auto& [node, cost] : costs) {
        if (std::exchange(stateOf(*node).extraCost, cost)) RefuseDuplicate(*node);
    }

    // Longer paths get a small bonus, so that the search follows one route instead of widening.
    const double heuristicScalePerLength =
        -0.01 / std::max(GetHeuristicPathLength(start.Position, target.Position), 1.0);
    stateOf(start).length = 1;
    pending.Add(start);
    while (Node* node = pending.TakeBest([&](const Node& each) { return stateOf(each).approximatedFinalCost; })) {
        if (node == &target) {
            std::vector<Node*> path;
            for (; node != nullptr; node = stateOf(*node).parent) path.push_back(node);
            std::ranges::reverse(path);
            return path;
        }
        PathNode& current = stateOf(*node);
        current.isPassed = true;
        for (const Cell offset : NeighboursTemplate) {
            Node* neighbour = map.At(node->Position + offset);
            if (neighbour == nullptr || stateOf(*neighbour).isPassed) continue;
            PathNode& next = stateOf(*neighbour);
            const double pathCost = current.pathCost + (1 + next.extraCost.value_or(0));
            if (next.length == 0) {
                pending.Add(*neighbour);
            } else if (pathCost >= next.pathCost) {
                continue;
            }
            const double estimate =
                GetHeuristicPathLength(neighbour->Position, target.Position) + heuristicScalePerLength * current.length;
            next = {next.extraCost, node, pathCost, pathCost + estimate, current.length + 1};
        }
    }
    return {};
}

}  // namespace Tolvar::SDK
