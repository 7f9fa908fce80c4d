#pragma once

#include <span>
#include <vector>

#include "engine/canvas/LayoutItem.h"
#include "engine/fonts/TextSetter.h"

namespace Engine {

/// The space between the edges of a rectangle and its contents.
struct Padding {
    static void Describe(TypeBuilder<Padding>& type);

    float left = 0, right = 0, top = 0, bottom = 0;

    bool operator==(const Padding&) const = default;
};

using Alignment = TextAlignment;

/// The base of components that arrange their object's children. Subclasses implement Measure and Arrange, which are
/// called for the horizontal axis first and then for the vertical one.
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
    /// A child to arrange, with its desired size on the current axis.
    struct Child {
        Rect* rect;
        LayoutWish wish;
    };
    /// Returns the children in order, except inactive and ignored ones.
    std::span<const Child> Children() const { return children; }

    /// Returns the size needed for all children, including padding.
    virtual LayoutWish Measure(Axis axis) = 0;
    virtual void Arrange(Axis axis) = 0;

    float Length(Axis axis) const;
    /// Returns the left or top padding.
    float PaddingBefore(Axis axis) const { return axis == Axis::Horizontal ? padding.left : padding.top; }
    float PaddingOf(Axis axis) const;
    /// Returns the alignment as a fraction: 0 is left or top, 1 is right or bottom.
    float AlignmentAlong(Axis axis) const;
    /// Returns the offset from the left or top edge at which content of this length starts.
    float Start(Axis axis, float length) const;
    /// Places a child `start` units from the left or top edge and sets its length.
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
