/*
 * Lays out children in equal cells by turning a child's position in the list into a column and a
 * row. Shape decides how many columns and rows there are, either from the fixed count or from how
 * many cells fit along the fill direction. Measure turns such counts into a desired size, and
 * Arrange puts the children at multiples of the cell size plus spacing. Arrange reads the
 * rectangle's actual length, so the size on that axis must be set before it runs.
 */
#include "engine/canvas/Grid.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Assets.h"

namespace Engine {

namespace {

// Rounds up for a positive `part`: 7 children in lines of 3 give (7 + 2) / 3 = 3 lines, and no
// children give 0.
int DivideUp(int all, int part) { return (all + part - 1) / part; }

}  // namespace

void Grid::Describe(TypeBuilder<Grid>& type) {
    type.Name("Grid")
        .Base<LayoutGroup>()
        .Field("cellSize", &Grid::cellSize)
        .Field("spacing", &Grid::spacing)
        .Field("counted", &Grid::counted)
        .Field("count", &Grid::count)
        .Field("direction", &Grid::direction)
        .Field("corner", &Grid::corner);
}

void Grid::OnFilled() {
    // Shape divides by the count, so a loaded value below 1 is corrected before the base class
    // marks the layout.
    if (count < 1) {
        Assets::Report(fmt::format("{}: count: expected 1 or more", Name()));
        count = 1;
    }
    LayoutGroup::OnFilled();
}

void Grid::SetCount(Count what, int newCount) {
    Set(counted, what);
    Set(count, std::max(newCount, 1));
}

int Grid::Fitting(Axis axis) const {
    constexpr float Tolerance = 0.001f;
    const int all = std::max(1, static_cast<int>(Children().size()));
    const float gap = Spacing().*Along(axis), step = CellSize().*Along(axis) + gap;
    // Cells without a positive step take up no further room, so all of them fit. This also avoids
    // dividing by zero.
    if (step <= 0) return all;
    // The last cell has no gap after it, so one gap is added to the room: cells of 100 with a gap
    // of 10 in a length of 320 give 330 / 110 = 3. The tolerance keeps a rounding error from
    // losing a cell that fits exactly.
    return static_cast<int>(
        Clamp((Length(axis) - PaddingOf(axis) + gap + Tolerance) / step, 1, static_cast<float>(all)));
}

Cell Grid::Shape() const {
    const int all = static_cast<int>(Children().size());
    // With AsFits, the number that fits along the fill direction is the given one: filling
    // downwards fixes the rows, filling sideways the columns. Seven children in 2 given rows make
    // 4 columns.
    const bool countsRows = counted == Count::AsFits ? direction == Axis::Vertical : counted == Count::Rows;
    const int given = counted != Count::AsFits ? count : Fitting(direction);
    return countsRows ? Cell{DivideUp(all, given), given} : Cell{given, DivideUp(all, given)};
}

float Grid::LengthOf(int cells, Axis axis) const {
    const float gap = Spacing().*Along(axis);
    // Three cells of 100 with a gap of 10 take 3 * 110 - 10 = 320. Without the check, no cells
    // would give a negative length.
    return cells > 0 ? static_cast<float>(cells) * (CellSize().*Along(axis) + gap) - gap : 0;
}

LayoutWish Grid::Measure(Axis axis) {
    const int all = static_cast<int>(Children().size());
    int least = 0, best = 0;
    if (counted != Count::AsFits) {
        least = best = axis == Axis::Horizontal ? Shape().x : Shape().y;
    } else if (axis == Axis::Horizontal) {
        least = std::min(all, 1);
        // Prefers a roughly square grid: 7 children ask for 3 columns, but a single column is
        // accepted as the minimum.
        best = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(all))));
    } else {
        // The width has been placed by the time heights are measured, so the rows follow from the
        // columns that really fit.
        least = best = DivideUp(all, Fitting(Axis::Horizontal));
    }
    return {PaddingOf(axis) + LengthOf(least, axis), PaddingOf(axis) + LengthOf(best, axis), 0};
}

void Grid::Arrange(Axis axis) {
    // When filling by columns, the column count depends on the height, which is known only now.
    if (axis == Axis::Vertical && counted == Count::AsFits && direction == Axis::Vertical) Arrange(Axis::Horizontal);
    const Cell shape = Shape();
    const bool isHorizontal = axis == Axis::Horizontal;
    const int all = static_cast<int>(Children().size());
    // This is 0 only without children, and then the loop that divides by it doesn't run.
    const int perLine = direction == Axis::Horizontal ? shape.x : shape.y;
    // A fixed count of 5 with 3 children reserves only 3 cells, so that the alignment doesn't
    // count cells that can't be filled.
    const int cells = std::min(isHorizontal ? shape.x : shape.y, all);
    const bool fromEnd = isHorizontal ? corner == Corner::UpperRight || corner == Corner::LowerRight
                                      : corner == Corner::LowerLeft || corner == Corner::LowerRight;
    const float length = CellSize().*Along(axis), step = length + Spacing().*Along(axis);
    const float start = Start(axis, LengthOf(cells, axis));
    for (int i = 0; i < all; ++i) {
        // The remainder is the place within a line and the quotient is the line. With 3 per row,
        // child 4 lands in column 1 of row 1, counted from 0.
        const int along = axis == direction ? i % perLine : i / perLine;
        // Counting from the far end mirrors the place: of 3 cells, the first child gets place 2.
        const int place = fromEnd ? cells - 1 - along : along;
        Put(Children()[static_cast<size_t>(i)], axis, start + static_cast<float>(place) * step, length);
    }
}

}  // namespace Engine
