/*
 * Covers cells greedily: the lowest uncovered cell of the leftmost column starts a rectangle,
 * which then takes whole strips of uncovered cells beside or above it. Cells leave `Uncovered` as
 * they are taken, so no two rectangles overlap and the loops end when the set is empty.
 * `CombineLinear` only widens and then stacks matching rows, while `CombineExpansion` grows both
 * ways.
 */
#include "world/navigation/RectangularDecomposition.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <stdexcept>

namespace Tolvar::SDK::RectangularDecomposition {

namespace {

/// The cells that no rectangle covers yet, ordered by column and then by row.
class Uncovered {
public:
    explicit Uncovered(std::span<const Cell> points) {
        // The set drops duplicate points.
        for (const Cell point : points) cells.emplace(point.x, point.y);
    }

    bool IsEmpty() const { return cells.empty(); }
    bool Contains(int x, int y) const { return cells.contains({x, y}); }

    Box TakeFirst() {
        // The set must not be empty, which both loops check before each call.
        const auto [x, y] = cells.extract(cells.begin()).value();
        return {x, y, 1, 1};
    }

    /// Takes the cells of `strip` if all of them are uncovered.
    bool Take(const Box& strip) {
        const int count = strip.width * strip.height;
        const auto cell = [&](int i) { return std::pair(strip.x + i % strip.width, strip.y + i / strip.width); };
        // All cells are checked before the first is erased, so a refused strip leaves the set
        // unchanged.
        for (int i = 0; i < count; ++i) {
            if (!cells.contains(cell(i))) return false;
        }
        for (int i = 0; i < count; ++i) cells.erase(cell(i));
        return true;
    }

    // The box grows only if the strip was taken. The comparison merely turns the new width into
    // true.
    bool Widen(Box& box) { return Take({box.x + box.width, box.y, 1, box.height}) && ++box.width > 0; }
    bool Heighten(Box& box) { return Take({box.x, box.y + box.height, box.width, 1}) && ++box.height > 0; }

private:
    std::set<std::pair<int, int>> cells;
};

}  // namespace

std::vector<Box> Combine(std::span<const Cell> points, Algorithm algorithm) {
    if (points.empty()) return {};
    if (algorithm == Algorithm::Linear) return CombineLinear(points);
    if (algorithm == Algorithm::Expansion) return CombineExpansion(points);
    throw std::invalid_argument(fmt::format("Unknown algorithm: {}", static_cast<int>(algorithm)));
}

std::vector<Box> CombineLinear(std::span<const Cell> points) {
    std::vector<Box> boxes;
    for (Uncovered cells(points); !cells.IsEmpty();) {
        Box row = cells.TakeFirst();
        while (cells.Widen(row)) {
        }
        // Rows with the same start come one after another, from the bottom up.
        Box* below = boxes.empty() ? nullptr : &boxes.back();
        // The cells (0,0), (1,0), (0,1) and (1,1) give two rows of width 2, which become one box
        // of 2 by 2. Without (1,1) the upper row has width 1 and stays a box of its own.
        if (below != nullptr && below->x == row.x && below->width == row.width && below->y + below->height == row.y) {
            ++below->height;
        } else {
            boxes.push_back(row);
        }
    }
    return boxes;
}

std::vector<Box> CombineExpansion(std::span<const Cell> points) {
    std::vector<Box> boxes;
    for (Uncovered cells(points); !cells.IsEmpty();) {
        Box& box = boxes.emplace_back(cells.TakeFirst());
        for (bool widens = true, heightens = true; widens || heightens;) {
            // A direction that failed once is given up for good. Growing the other way only
            // lengthens its strip, which would still contain the missing cell.
            widens = widens && cells.Widen(box);
            heightens = heightens && cells.Heighten(box);
        }
    }
    return boxes;
}

Box GetBounds(std::span<const Cell> points) {
    if (points.empty()) return {};
    const auto [left, right] = std::ranges::minmax(points, {}, &Cell::x);
    const auto [bottom, top] = std::ranges::minmax(points, {}, &Cell::y);
    // Both ends are included, hence the 1: columns 2 to 5 give a width of 4.
    return {left.x, bottom.y, right.x - left.x + 1, top.y - bottom.y + 1};
}

}  // namespace Tolvar::SDK::RectangularDecomposition
