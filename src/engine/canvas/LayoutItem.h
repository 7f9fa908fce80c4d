#pragma once

#include "engine/canvas/Rect.h"

namespace Engine {

/// What an object asks of the row, column or grid that it is in, along one axis: never less than the minimum, the
/// preferred size where there is room, and of what is left over a part by its flexibility.
struct LayoutWish {
    float minimum = 0, preferred = 0, flexible = 0;

    bool operator==(const LayoutWish&) const = default;
};

/// A component that knows how much room its object needs: a text, a picture, a row. Of several the largest wish counts.
class ILayoutWish {
public:
    virtual ~ILayoutWish() = default;
    virtual LayoutWish Wish(Axis axis) const = 0;
};

/// Overrules what the other components of its object ask for, or makes the object as large as these ask.
class LayoutItem : public Component {
public:
    static void Describe(TypeBuilder<LayoutItem>& type);

    /// Below 0: as the others wish.
    virtual LayoutWish Wish(Axis axis) const;
    void SetMinimum(Vec2 size) { Set(minimum, size); }
    void SetPreferred(Vec2 size) { Set(preferred, size); }
    void SetFlexible(Vec2 shares) { Set(flexible, shares); }

    /// Whether rows, columns and grids leave it where it is.
    bool IsIgnored() const { return ignored; }
    void SetIgnored(bool isIgnored) { Set(ignored, isIgnored); }
    /// Whether it takes its preferred size along the axis wherever nothing else decides that.
    bool Fits(Axis axis) const { return axis == Axis::Horizontal ? fitsWidth : fitsHeight; }
    void SetFits(bool width, bool height);

    /// What the object asks for, all in all.
    static LayoutWish WishOf(const SceneObject& object, Axis axis);

    void OnEnable() override;
    void OnDisable() override;
    void OnFilled() override { NoteChange(); }

private:
    template<class T>
    void Set(T& field, T value) {
        if (field == value) return;
        field = value;
        NoteChange();
    }
    void NoteChange();

    Vec2 minimum{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
    bool ignored = false, fitsWidth = false, fitsHeight = false;
};

}  // namespace Engine
