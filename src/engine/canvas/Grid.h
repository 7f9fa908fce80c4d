#pragma once

#include "engine/canvas/LayoutGroup.h"

namespace Engine {

/// Arranges the children of its object in cells of one size.
class Grid : public LayoutGroup {
public:
    /// The corner of the first cell.
    enum class Corner { UpperLeft, UpperRight, LowerLeft, LowerRight };
    /// Which dimension is fixed; the other follows from the number of children.
    enum class Count { AsFits, Columns, Rows };

    static void Describe(TypeBuilder<Grid>& type);

    void SetCellSize(Vec2 size) { Set(cellSize, size); }
    void SetSpacing(Vec2 newSpacing) { Set(spacing, newSpacing); }
    void SetCount(Count what, int newCount = 2);
    /// Sets whether rows or columns are filled first.
    void SetDirection(Axis axis) { Set(direction, axis); }
    void SetCorner(Corner newCorner) { Set(corner, newCorner); }

    void OnFilled() override;

protected:
    /// The cell size and spacing used for layout. Subclasses may scale them.
    virtual Vec2 CellSize() const { return cellSize; }
    virtual Vec2 Spacing() const { return spacing; }

    LayoutWish Measure(Axis axis) override;
    void Arrange(Axis axis) override;

private:
    /// Returns the number of columns and rows.
    Cell Shape() const;
    int Fitting(Axis axis) const;
    /// Returns the length of `cells` adjacent cells.
    float LengthOf(int cells, Axis axis) const;

    Vec2 cellSize{100, 100}, spacing;
    Count counted = Count::AsFits;
    int count = 2;
    Axis direction = Axis::Horizontal;
    Corner corner = Corner::UpperLeft;
};

}  // namespace Engine
