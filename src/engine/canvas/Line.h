#pragma once

#include "engine/canvas/LayoutGroup.h"

namespace Engine {

/// The base of Row and Column, which arrange children along one axis.
///
/// Along the line a child gets minimum + m × (preferred - minimum) + q × flexible, with the same m and q for all
/// children: m distributes space up to the preferred sizes, and q distributes the rest.
class Line : public LayoutGroup {
public:
    static void Describe(TypeBuilder<Line>& type);

    float Spacing() const { return spacing; }
    void SetSpacing(float newSpacing) { Set(spacing, newSpacing); }
    /// Sets the axes on which children are resized to their desired size instead of keeping their own.
    void SetSizes(bool width, bool height);
    /// Sets the axes on which every child is treated as flexible.
    void SetExpands(bool width, bool height);

protected:
    explicit Line(Axis newDirection) : direction(newDirection) {}

    LayoutWish Measure(Axis axis) override;
    void Arrange(Axis axis) override;

    bool Sizes(Axis axis) const { return axis == Axis::Horizontal ? sizesWidth : sizesHeight; }
    /// Returns the child's desired size after applying the size and expand settings.
    LayoutWish Asked(const Child& child, Axis axis) const;
    /// Places a child in its slot. A child that keeps its own size is aligned within the slot.
    void PutInto(const Child& child, Axis axis, float start, float length) const;

private:
    void ArrangeAlong();
    void ArrangeAcross(Axis axis);

    const Axis direction;
    float spacing = 0;
    bool sizesWidth = false, sizesHeight = false, expandsWidth = false, expandsHeight = false;
};

}  // namespace Engine
