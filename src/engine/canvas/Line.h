#pragma once

#include "engine/canvas/LayoutGroup.h"

namespace Engine {

/// What Row and Column share: children one after the other.
///
/// Along the line a child gets minimum + m × (preferred - minimum) + q × flexible, with m and q the same for all: m
/// shares out the room up to the preferred sizes, q what is left of it.
class Line : public LayoutGroup {
public:
    static void Describe(TypeBuilder<Line>& type);

    float Spacing() const { return spacing; }
    void SetSpacing(float newSpacing) { Set(spacing, newSpacing); }
    /// Along these axes the children get the sizes they ask for; otherwise they keep their own.
    void SetSizes(bool width, bool height);
    /// Along these axes every child is flexible.
    void SetExpands(bool width, bool height);

protected:
    explicit Line(Axis newDirection) : direction(newDirection) {}

    LayoutWish Measure(Axis axis) override;
    void Arrange(Axis axis) override;

    bool Sizes(Axis axis) const { return axis == Axis::Horizontal ? sizesWidth : sizesHeight; }
    /// What counts of a child's wishes.
    LayoutWish Asked(const Child& child, Axis axis) const;
    /// Gives a child a part of the line: one that keeps its size stands inside it as the line is aligned.
    void PutInto(const Child& child, Axis axis, float start, float length) const;

private:
    void ArrangeAlong();
    void ArrangeAcross(Axis axis);

    const Axis direction;
    float spacing = 0;
    bool sizesWidth = false, sizesHeight = false, expandsWidth = false, expandsHeight = false;
};

}  // namespace Engine
