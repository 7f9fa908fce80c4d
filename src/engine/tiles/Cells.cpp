/*
 * Gives the cell types their field tables for content files and grows boxes of cells. The tables
 * pair each name with the offset of its number, in the order in which the files hold them.
 */
#include "engine/tiles/Cells.h"

#include <algorithm>
#include <cstddef>

namespace Engine {

namespace {

constexpr Field Cell3Parts[] = {{"x", FieldTraits<int>::Kind, offsetof(Cell3, x)},
                                {"y", FieldTraits<int>::Kind, offsetof(Cell3, y)},
                                {"z", FieldTraits<int>::Kind, offsetof(Cell3, z)}};
constexpr Field CellRectParts[] = {{"x", FieldTraits<int>::Kind, offsetof(CellRect, x)},
                                   {"y", FieldTraits<int>::Kind, offsetof(CellRect, y)},
                                   {"width", FieldTraits<int>::Kind, offsetof(CellRect, width)},
                                   {"height", FieldTraits<int>::Kind, offsetof(CellRect, height)}};

}  // namespace

// constinit makes these ready before any dynamic initialization runs.
constinit const NumbersKind FieldTraits<Cell3>::Kind{Cell3Parts};
constinit const NumbersKind FieldTraits<CellRect>::Kind{CellRectParts};

void CellBox::Describe(TypeBuilder<CellBox>& type) {
    type.Field("position", &CellBox::position).Field("size", &CellBox::size);
}

CellBox CellBox::Including(Cell3 cell) const {
    // The position of an empty box must not stretch the result.
    if (Count() == 0) return {cell, {1, 1, 1}};
    const Cell3 end = End();
    const Cell3 low{std::min(position.x, cell.x), std::min(position.y, cell.y), std::min(position.z, cell.z)};
    // The end is exclusive, hence the + 1. A single cell at (2, 2, 0) including (5, 1, 0) gives
    // position (2, 1, 0) and size (4, 2, 1).
    const Cell3 high{std::max(end.x, cell.x + 1), std::max(end.y, cell.y + 1), std::max(end.z, cell.z + 1)};
    return {low, high - low};
}

}  // namespace Engine
