#pragma once

#include <span>
#include <utility>
#include <vector>

#include "core/Core.h"

namespace Tolvar::SDK {

class Node;

/// Finds the cheapest chain of edge-adjacent cells of the current map. It knows nothing of tags or objects: the caller
/// says what is in the way. Walking units use the navigation mesh instead.
class AstarPathFinder {
public:
    /// A node and the extra price of entering it; every step costs 1 anyway.
    using Cost = std::pair<Node*, double>;

    /// Returns the nodes from `start` to `target`, both included, or an empty list if there is no path. Throws
    /// `std::invalid_argument` if a node is listed twice in one of the lists, or if `start` is an obstacle.
    static std::vector<Node*> Calculate(Node& start, const Node& target, std::span<Node* const> obstacles,
                                        std::span<const Cost> costs = {});
};

}  // namespace Tolvar::SDK
