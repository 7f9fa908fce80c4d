#pragma once

#include <array>

#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

enum class Axis { Horizontal, Vertical };
enum class Edge { Left, Right, Top, Bottom };

inline float Vec2::* Along(Axis axis) { return axis == Axis::Horizontal ? &Vec2::x : &Vec2::y; }

/// Gives an object of the interface a rectangle, made of shares of its parent's rectangle and lengths in units.
///
/// Its size is the size against the anchors plus the share of the parent between the two anchors. The pivot, a point of
/// the rectangle itself, stands on the object's place: at the anchored position, seen from the same point between the
/// anchors. The object's local position is what counts: whoever sets that moves the rectangle too.
class Rect final : public Component {
public:
    static void Describe(TypeBuilder<Rect>& type);

    /// The one of an object; null when it has none.
    static Rect* Of(const SceneObject* object);

    // The anchors are shares of the parent's rectangle, from its lower left. A change of these or of the pivot keeps
    // the anchored position, so the picture moves.

    Vec2 LowerAnchor() const { return lowerAnchor; }
    Vec2 UpperAnchor() const { return upperAnchor; }
    void SetAnchors(Vec2 lower, Vec2 upper);
    Vec2 Pivot() const { return pivot; }
    void SetPivot(Vec2 newPivot);
    Vec2 AnchoredPosition() const;
    void SetAnchoredPosition(Vec2 position);
    Vec2 SizeAgainstAnchors() const { return sizeAgainstAnchors; }
    void SetSizeAgainstAnchors(Vec2 size);

    // What comes of them is right at once. Only what rows, columns and grids decide waits for the end of the frame.

    Vec2 Size() const { return area.size; }
    /// The pivot stays where it is.
    void SetSize(Vec2 size);
    /// Ties it to an edge of its parent, so far inside and so long.
    void SetInset(Edge edge, float inset, float length);

    /// In the object's own space: the pivot is its (0, 0).
    const Rectangle& Area() const { return area; }
    /// In the world, from the lower left clockwise.
    std::array<Vec3, 4> Corners() const;

    /// Whether what lies outside is cut off from everything below this object.
    bool Clips() const { return clips; }
    void SetClips(bool isClipping);

    /// Raised towards the end of a frame in which the size has changed.
    Event<> OnResized;

    /// Brings the object in line with its parent's rectangle, and what is below with its own.
    void Place();

    void OnFilled() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;
    void OnChildrenChanged() override;

private:
    friend class Layout;

    /// Where the anchored position is counted from.
    Vec2 Origin(const Rectangle& around) const;
    const Rectangle& ParentArea() const;
    void ReadPosition() const;
    void PlaceByAnchors();
    void Resize(Axis axis, float length);

    Vec2 lowerAnchor{0.5f, 0.5f}, upperAnchor{0.5f, 0.5f}, pivot{0.5f, 0.5f}, sizeAgainstAnchors{100, 100};
    bool clips = false;

    // What the object's place meant when it was last looked at.
    mutable Vec2 anchoredPosition, origin;
    mutable const SceneObject* parentSeen = nullptr;
    mutable unsigned positionSeen = 0;
    // Right below any parent at first, because the anchors are one point.
    Rectangle area{-pivot * sizeAgainstAnchors, sizeAgainstAnchors};

    bool layoutIsOld = false, isResized = false, isListed = false;  // see Layout
};

}  // namespace Engine
