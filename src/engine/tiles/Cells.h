#pragma once

#include <functional>

#include "engine/math/Math.h"
#include "engine/types/FieldTraits.h"

namespace Engine {

/// A cell of a tile map, or an offset or a size in cells. `z` is the layer. Content files hold it as [x, y, z].
struct Cell3 {
    int x = 0, y = 0, z = 0;

    Cell3 operator+(Cell3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    Cell3 operator-(Cell3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    bool operator==(const Cell3&) const = default;
};

/// A rectangle of cells. Content files hold it as [x, y, width, height].
struct CellRect {
    int x = 0, y = 0, width = 0, height = 0;

    bool Contains(Cell cell) const { return cell.x >= x && cell.x < x + width && cell.y >= y && cell.y < y + height; }
    bool operator==(const CellRect&) const = default;
};

/// A box of cells on one or several layers.
struct CellBox {
    static void Describe(TypeBuilder<CellBox>& type);

    Cell3 position, size;

    /// The corner opposite to `position`. It is not part of the box.
    Cell3 End() const { return position + size; }
    size_t Count() const {
        if (size.x <= 0 || size.y <= 0 || size.z <= 0) return 0;
        return static_cast<size_t>(size.x) * static_cast<size_t>(size.y) * static_cast<size_t>(size.z);
    }
    /// Returns the cell with this index in block order: x changes fastest, then y, then z.
    Cell3 CellAt(size_t index) const {
        const auto i = static_cast<int>(index);
        return position + Cell3{i % size.x, i / size.x % size.y, i / size.x / size.y};
    }
    /// Returns the smallest box that holds this one and `cell`.
    CellBox Including(Cell3 cell) const;
    bool operator==(const CellBox&) const = default;
};

template<>
struct FieldTraits<Cell3> {
    static const NumbersKind Kind;
};
template<>
struct FieldTraits<CellRect> {
    static const NumbersKind Kind;
};

}  // namespace Engine

template<>
struct std::hash<Engine::Cell3> {
    size_t operator()(Engine::Cell3 cell) const noexcept {
        return static_cast<size_t>(cell.x) + static_cast<size_t>(cell.y) * 1021 + static_cast<size_t>(cell.z) * 1048573;
    }
};
