#pragma once

#include <array>

#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

enum class Axis { Horizontal, Vertical };
enum class Edge { Left, Right, Top, Bottom };

inline float Vec2::* Along(Axis axis) { return axis == Axis::Horizontal ? &Vec2::x : &Vec2::y; }

/// The rectangle of a UI object, defined by anchors in its parent's rectangle and offsets in canvas units.
///
/// The size is the distance between the two anchors plus SizeAgainstAnchors. The pivot is the point of the rectangle
/// that lies at the object's position. The anchored position is its offset from the corresponding point between the
/// anchors. Setting the object's local position moves the rectangle too.
class Rect final : public Component {
public:
    static void Describe(TypeBuilder<Rect>& type);

    /// Returns the object's Rect, or null if it has none.
    static Rect* Of(const SceneObject* object);

    // Anchors are fractions of the parent's rectangle, from its lower left. Changing them or the pivot keeps the
    // anchored position, so the rectangle moves.

    Vec2 LowerAnchor() const { return lowerAnchor; }
    Vec2 UpperAnchor() const { return upperAnchor; }
    void SetAnchors(Vec2 lower, Vec2 upper);
    Vec2 Pivot() const { return pivot; }
    void SetPivot(Vec2 newPivot);
    Vec2 AnchoredPosition() const;
    void SetAnchoredPosition(Vec2 position);
    Vec2 SizeAgainstAnchors() const { return sizeAgainstAnchors; }
    void SetSizeAgainstAnchors(Vec2 size);

    // Returns the current size. Changes apply at once, except that layout groups run at the end of the frame.

    Vec2 Size() const { return area.size; }
    /// Resizes the rectangle around its pivot.
    void SetSize(Vec2 size);
    /// Anchors the rectangle to `edge` of its parent, `inset` units inside it, and sets its size on that axis to
    /// `length`.
    void SetInset(Edge edge, float inset, float length);

    /// Returns the rectangle in local space, where the pivot is (0, 0).
    const Rectangle& Area() const { return area; }
    /// Returns the corners in world space, clockwise from the lower left.
    std::array<Vec3, 4> Corners() const;

    /// Returns whether descendants are clipped to this rectangle.
    bool Clips() const { return clips; }
    void SetClips(bool isClipping);

    /// Raised towards the end of a frame in which the size has changed.
    Event<> OnResized;

    /// Recomputes this rectangle from its parent's, and then those of its descendants.
    void Place();

    void OnFilled() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;
    void OnChildrenChanged() override;

private:
    friend class Layout;

    /// Returns the origin of the anchored position.
    Vec2 Origin(const Rectangle& around) const;
    const Rectangle& ParentArea() const;
    void ReadPosition() const;
    void PlaceByAnchors();
    void Resize(Axis axis, float length);

    Vec2 lowerAnchor{0.5f, 0.5f}, upperAnchor{0.5f, 0.5f}, pivot{0.5f, 0.5f}, sizeAgainstAnchors{100, 100};
    bool clips = false;

    // Cached values from the last time the object's position was read.
    mutable Vec2 anchoredPosition, origin;
    mutable const SceneObject* parentSeen = nullptr;
    mutable unsigned positionSeen = 0;
    // The initial value is valid under any parent, because the default anchors coincide.
    Rectangle area{-pivot * sizeAgainstAnchors, sizeAgainstAnchors};

    bool layoutIsOld = false, isResized = false, isListed = false;  // see Layout
};

}  // namespace Engine
