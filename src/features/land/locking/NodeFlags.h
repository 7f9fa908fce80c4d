#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

/// How far a cell has been opened. `Available` cells are open for play, and `Visible` cells are shown without fog.
enum class NodeFlags : int { None = 0, Available = 1, Visible = 2, All = 3 };

constexpr NodeFlags operator|(NodeFlags a, NodeFlags b) {
    return static_cast<NodeFlags>(static_cast<int>(a) | static_cast<int>(b));
}
constexpr NodeFlags operator&(NodeFlags a, NodeFlags b) {
    return static_cast<NodeFlags>(static_cast<int>(a) & static_cast<int>(b));
}
constexpr NodeFlags operator^(NodeFlags a, NodeFlags b) {
    return static_cast<NodeFlags>(static_cast<int>(a) ^ static_cast<int>(b));
}
/// Returns the flags of `a` that are not in `b`.
constexpr NodeFlags operator-(NodeFlags a, NodeFlags b) { return a ^ (a & b); }
constexpr NodeFlags& operator|=(NodeFlags& a, NodeFlags b) { return a = a | b; }

constexpr bool HasAll(NodeFlags flags, NodeFlags wanted) { return (flags & wanted) == wanted; }
constexpr bool HasAny(NodeFlags flags, NodeFlags wanted) { return (flags & wanted) != NodeFlags::None; }

/// A change of one cell's flags.
struct NodeFlagsChange {
    Cell position;
    NodeFlags current;
    NodeFlags changed;  // the old flags XOR the current ones
};

}  // namespace Tolvar::SDK
