#pragma once

#include <span>
#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"

/// Covers a set of cells with rectangles that don't overlap. The rectangles are listed by their lower left cells,
/// column by column from the left and upwards within a column.
namespace Tolvar::SDK::RectangularDecomposition {

struct Box {
    int x = 0, y = 0, width = 0, height = 0;

    bool operator==(const Box&) const = default;
};

enum class Algorithm : int { Linear, Expansion };

/// Throws `std::invalid_argument` for an unknown algorithm, unless there are no points.
std::vector<Box> Combine(std::span<const Cell> points, Algorithm algorithm);
/// Joins cells into rows, and then stacks rows that have the same start and width.
std::vector<Box> CombineLinear(std::span<const Cell> points);
/// Grows each rectangle to the right and upwards in turn for as long as it can.
std::vector<Box> CombineExpansion(std::span<const Cell> points);
/// Returns the smallest rectangle that contains all points.
Box GetBounds(std::span<const Cell> points);

}  // namespace Tolvar::SDK::RectangularDecomposition
