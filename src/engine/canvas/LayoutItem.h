#pragma once

#include "engine/canvas/Rect.h"

namespace Engine {

/// An object's desired size on one axis: the minimum, the preferred size if there is room, and its weight when leftover
/// space is distributed.
struct LayoutWish {
    float minimum = 0, preferred = 0, flexible = 0;

    bool operator==(const LayoutWish&) const = default;
};

/// A component that reports its object's desired size, such as a label, image or row. The largest of several wins.
class ILayoutWish {
public:
    virtual ~ILayoutWish() = default;
    virtual LayoutWish Wish(Axis axis) const = 0;
};

/// Overrides the desired size that the object's other components report, or resizes the object to fit them.
class LayoutItem : public Component {
public:
    static void Describe(TypeBuilder<LayoutItem>& type);

    /// Returns the overrides. A negative value leaves that size to the other components.
    virtual LayoutWish Wish(Axis axis) const;
    void SetMinimum(Vec2 size) { Set(minimum, size); }
    void SetPreferred(Vec2 size) { Set(preferred, size); }
    void SetFlexible(Vec2 shares) { Set(flexible, shares); }

    /// Returns whether layout groups skip this object.
    bool IsIgnored() const { return ignored; }
    void SetIgnored(bool isIgnored) { Set(ignored, isIgnored); }
    /// Returns whether the object resizes itself to its preferred size on this axis when no group controls it.
    bool Fits(Axis axis) const { return axis == Axis::Horizontal ? fitsWidth : fitsHeight; }
    void SetFits(bool width, bool height);

    /// Returns the object's desired size, combined from all its components.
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
