#pragma once

#include <span>
#include <vector>

#include "engine/canvas/LayoutItem.h"
#include "engine/fonts/TextSetter.h"

namespace Engine {

/// Room between the edges of a rectangle and what lies inside.
struct Padding {
    static void Describe(TypeBuilder<Padding>& type);

    float left = 0, right = 0, top = 0, bottom = 0;

    bool operator==(const Padding&) const = default;
};

using Alignment = TextAlignment;

/// Arranges the children of its object. Heirs say how much room these need together and where each one goes; both are
/// asked first for the horizontal, then for the vertical axis.
class LayoutGroup : public Component, public ILayoutWish {
public:
    static void Describe(TypeBuilder<LayoutGroup>& type);

    void SetPadding(const Padding& newPadding) { Set(padding, newPadding); }
    Alignment GetAlignment() const { return alignment; }
    void SetAlignment(Alignment newAlignment) { Set(alignment, newAlignment); }

    LayoutWish Wish(Axis axis) const override { return wishes[static_cast<int>(axis)]; }

    void OnEnable() override;
    void OnDisable() override;
    void OnFilled() override { NoteChange(); }

protected:
    /// A child to be arranged, with what it asks for along the axis at hand.
    struct Child {
        Rect* rect;
        LayoutWish wish;
    };
    /// In order, without the inactive and the ignored ones.
    std::span<const Child> Children() const { return children; }

    /// The room for all children, padding included.
    virtual LayoutWish Measure(Axis axis) = 0;
    virtual void Arrange(Axis axis) = 0;

    float Length(Axis axis) const;
    /// From the left or upper edge.
    float PaddingBefore(Axis axis) const { return axis == Axis::Horizontal ? padding.left : padding.top; }
    float PaddingOf(Axis axis) const;
    /// 0: at the left or upper edge, 1: at the other.
    float AlignmentAlong(Axis axis) const;
    /// Where something of this length begins, seen from the left or upper edge.
    float Start(Axis axis, float length) const;
    /// Puts a child so far from the left or upper edge.
    static void Put(const Child& child, Axis axis, float start, float length);

    template<class T>
    void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        NoteChange();
    }

private:
    friend class Layout;

    void Collect();
    void NoteChange();

    Padding padding;
    Alignment alignment = Alignment::UpperLeft;

    std::vector<Child> children;
    LayoutWish wishes[2];
};

}  // namespace Engine
