/*
 * Computes each rectangle from its parent's and keeps it in step with the object's local position,
 * which other code may also set. Place does the main work: it takes in such a move through
 * ReadPosition, writes the resulting position, and continues with the children if the area has
 * changed. Setters that keep the anchored position read it before they touch anchors or pivot.
 * Canvas and Layout are told about changes that concern them.
 */
#include "engine/canvas/Rect.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"

namespace Engine {

void Rect::Describe(TypeBuilder<Rect>& type) {
    type.Name("Rect")
        .Base<Component>()
        .Field("lowerAnchor", &Rect::lowerAnchor)
        .Field("upperAnchor", &Rect::upperAnchor)
        .Field("pivot", &Rect::pivot)
        .Field("anchoredPosition", &Rect::anchoredPosition)
        .Field("size", &Rect::sizeAgainstAnchors)
        .Field("clips", &Rect::clips);
}

Rect* Rect::Of(const SceneObject* object) { return object != nullptr ? object->Find<Rect>().Get() : nullptr; }

// The formula ---------------------------------------------------------------------------------------------------------

const Rectangle& Rect::ParentArea() const {
    static constexpr Rectangle Nothing;
    const Rect* parent = Of(GetObject().Parent());
    return parent != nullptr ? parent->area : Nothing;
}

// A parent area at (-100, -50) of size 200 × 100 with both anchors at (1, 1) gives (100, 50), its
// upper right corner.
Vec2 Rect::Origin(const Rectangle& around) const {
    return around.position + (lowerAnchor + pivot * (upperAnchor - lowerAnchor)) * around.size;
}

// An unchanged version means that nobody has moved the object since the last look, and the cached
// value holds. Otherwise the local position wins, and the anchored position is derived from it.
void Rect::ReadPosition() const {
    const SceneObject& object = GetObject();
    if (positionSeen == object.LocalPositionVersion()) return;
    positionSeen = object.LocalPositionVersion();
    // After reparenting, the position is relative to the new parent.
    if (parentSeen != object.Parent()) origin = Origin(ParentArea());
    const Vec3 place = object.LocalPosition();
    anchoredPosition = Vec2{place.x, place.y} - origin;
}

void Rect::Place() {
    // Must run before origin is replaced, because a position set from outside is still relative to
    // the old origin.
    ReadPosition();
    SceneObject& object = GetObject();
    const Rectangle& around = ParentArea();
    parentSeen = object.Parent();
    origin = Origin(around);
    const Vec2 place = origin + anchoredPosition;
    const Vec3 old = object.LocalPosition();
    if (place.x != old.x || place.y != old.y) {
        object.SetLocalPosition({place.x, place.y, old.z});
        // Without this, the next ReadPosition would take our own write for a move from outside.
        positionSeen = object.LocalPositionVersion();
    }

    const Vec2 size = sizeAgainstAnchors + (upperAnchor - lowerAnchor) * around.size, oldSize = area.size;
    // Puts the pivot at (0, 0): a size of 200 × 100 with pivot (0.5, 0) has its lower left at
    // (-100, 0).
    const Rectangle newArea{-pivot * size, size};
    // Children depend on this area alone, so the recursion can end here. If only the position
    // changed, they move along with the object.
    if (newArea == area) return;
    area = newArea;
    if (size != oldSize) Layout::NoteResized(*this);
    for (const SceneObject* child : object.Children()) {
        if (Rect* rect = Of(child)) rect->Place();
    }
}

// Places the object by its anchored position, ignoring its current position.
void Rect::PlaceByAnchors() {
    // With the position marked as seen, ReadPosition returns at once and cannot overwrite the
    // anchored position.
    positionSeen = GetObject().LocalPositionVersion();
    Place();
}

// Writing -------------------------------------------------------------------------------------------------------------

void Rect::SetAnchors(Vec2 lower, Vec2 upper) {
    ReadPosition();
    lowerAnchor = lower;
    upperAnchor = upper;
    Place();
}

void Rect::SetPivot(Vec2 newPivot) {
    ReadPosition();
    pivot = newPivot;
    Place();
}

Vec2 Rect::AnchoredPosition() const {
    ReadPosition();
    return anchoredPosition;
}

void Rect::SetAnchoredPosition(Vec2 position) {
    anchoredPosition = position;
    PlaceByAnchors();
}

void Rect::SetSizeAgainstAnchors(Vec2 size) {
    if (sizeAgainstAnchors == size) return;
    sizeAgainstAnchors = size;
    Place();
    Layout::Mark(GetObject());
}

void Rect::SetSize(Vec2 size) { SetSizeAgainstAnchors(size - (upperAnchor - lowerAnchor) * ParentArea().size); }

// Unlike SetSize, this does not call Layout::Mark. With anchors 0 and 1 in a parent 200 wide, a
// length of 150 stores -50.
void Rect::Resize(Axis axis, float length) {
    float Vec2::* const along = Along(axis);
    sizeAgainstAnchors.*along = length - (upperAnchor - lowerAnchor).*along * ParentArea().size.*along;
    Place();
}

void Rect::SetInset(Edge edge, float inset, float length) {
    // Only one axis is replaced below, so the other must be up to date first.
    ReadPosition();
    const bool isUpper = edge == Edge::Right || edge == Edge::Top;
    float Vec2::* const along = Along(edge == Edge::Left || edge == Edge::Right ? Axis::Horizontal : Axis::Vertical);
    lowerAnchor.*along = upperAnchor.*along = isUpper ? 1 : 0;
    sizeAgainstAnchors.*along = length;
    // With inset 10, length 40 and pivot 0.5, the result is 30 from the left edge and -30 from the
    // right.
    anchoredPosition.*along = isUpper ? -inset - length * (1 - pivot.*along) : inset + length * pivot.*along;
    Place();
}

std::array<Vec3, 4> Rect::Corners() const {
    const Matrix4& world = GetObject().ToWorld();
    return {world.Point({area.Left(), area.Bottom(), 0}), world.Point({area.Left(), area.Top(), 0}),
            world.Point({area.Right(), area.Top(), 0}), world.Point({area.Right(), area.Bottom(), 0})};
}

void Rect::SetClips(bool isClipping) {
    clips = isClipping;
    Canvas::NoteTreeChange();
}

// Hooks ---------------------------------------------------------------------------------------------------------------

void Rect::OnFilled() {
    PlaceByAnchors();
    Canvas::NoteTreeChange();
    Layout::Mark(GetObject());
}

void Rect::OnEnable() {
    Place();
    Canvas::NoteTreeChange();
    Layout::NoteEnabled(*this);
}

void Rect::OnDisable() {
    Canvas::NoteTreeChange();
    Layout::NoteDisabled(*this);
}

void Rect::OnParentChanged() {
    // If the local position was not written since the last look, the anchored position carries
    // over to the new parent.
    Place();
    Canvas::NoteTreeChange();
}

void Rect::OnChildrenChanged() {
    Canvas::NoteTreeChange();
    Layout::Mark(GetObject());
}

}  // namespace Engine
