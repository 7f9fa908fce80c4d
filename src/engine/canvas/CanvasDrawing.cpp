/*
 * Turns the object tree below a canvas into a flat list of parts and draws it. Collect stores the
 * graphics in drawing order, each with the index of a group that chains the masks, opacities and
 * nested canvases around it. PlaceParts brings groups and parts into canvas space, BuildMeshes
 * rebuilds stale meshes of seen parts, and Draw transforms the vertices to world space. Placement
 * must come before building, because building reads the visibility and scale found there. Change
 * counters let PlaceParts return early while nothing has changed.
 */
#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Opacity.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Material.h"
#include "engine/log/Log.h"
#include "engine/math/Rounding.h"

namespace Engine {

namespace {

Vec2 Flat(Vec3 point) { return {point.x, point.y}; }

// Areas that don't meet give a size of zero rather than a negative one: spans 0 to 10 and 20 to 30
// give 20 - 20.
Rectangle Common(const Rectangle& a, const Rectangle& b) {
    const Vec2 low{std::max(a.Left(), b.Left()), std::max(a.Bottom(), b.Bottom())};
    const Vec2 high{std::min(a.Right(), b.Right()), std::min(a.Top(), b.Top())};
    return {low, {std::max(high.x - low.x, 0.0f), std::max(high.y - low.y, 0.0f)}};
}

}  // namespace

// Placements ----------------------------------------------------------------------------------------------------------

Rectangle Canvas::Placement::Around(const Rectangle& area) const {
    // Adds up how far both half axes reach in x and y. An area of 100 x 40 turned by 90 degrees
    // has a reach of (20, 50), so its box is 40 x 100.
    const Vec2 half = area.size * 0.5f, middle = Point(area.Center());
    const Vec2 reach{std::abs(right.x * half.x) + std::abs(up.x * half.y),
                     std::abs(right.y * half.x) + std::abs(up.y * half.y)};
    return {middle - reach, reach * 2};
}

bool Canvas::Placement::Covers(const Rectangle& area, Vec2 point) const {
    // The determinant of the two axes. It is zero if the object is flattened to a line or point,
    // which can't be hit and would cause a division by zero below.
    const float size = right.x * up.y - right.y * up.x;
    if (size == 0) return false;
    const Vec2 away = point - origin;
    // Solves Point() backwards. With axes (2, 0) and (0, 2) and origin (10, 10), canvas point (30,
    // 20) becomes (10, 5) in the object.
    return area.Contains({(away.x * up.y - away.y * up.x) / size, (right.x * away.y - right.y * away.x) / size});
}

// Parts ---------------------------------------------------------------------------------------------------------------

int Canvas::AddGroup(const Group& group) {
    groups.push_back(group);
    return static_cast<int>(groups.size()) - 1;
}

// Group 0 is the root with no outer group. Opacities on ancestors are chained next, since they
// fade this canvas too; their order doesn't matter because the values are multiplied.
void Canvas::Collect() {
    groups.clear();
    parts.clear();
    folders.clear();
    int group = AddGroup({.outer = -1});
    for (const SceneObject* above = GetObject().Parent(); above != nullptr; above = above->Parent()) {
        const Ref<Opacity> veil = above->Find<Opacity>();
        if (veil && veil->IsEnabled()) group = AddGroup({.outer = group, .veil = veil.Get()});
    }
    Collect(GetObject(), group);
}

// Visits an object before its children, so parts end up in drawing order and an outer group always
// has a lower index than its inner ones.
void Canvas::Collect(const SceneObject& object, int group) {
    const Rect* rect = Rect::Of(&object);
    const size_t first = parts.size();
    for (Component* component : object.Components()) {
        if (auto* canvas = Type::Cast<Canvas>(component); canvas != nullptr && canvas != this) {
            // Such a canvas takes its whole subtree out of this one. Graphics listed before it on
            // the same object have already been added, so they are dropped again.
            if (!canvas->IsEnabled() || canvas->ownOrder) return parts.resize(first);
            group = AddGroup({.outer = group, .canvas = canvas});
        } else if (!component->IsEnabled()) {
            continue;
        } else if (auto* veil = Type::Cast<Opacity>(component)) {
            group = AddGroup({.outer = group, .veil = veil});
        } else if (auto* graphic = Type::Cast<Graphic>(component); graphic != nullptr && rect != nullptr) {
            // The group is filled in after the loop, because an Opacity or canvas later in the
            // component list also applies to this graphic.
            parts.push_back({.graphic = graphic, .rect = rect, .group = 0});
        }
    }
    for (size_t i = first; i < parts.size(); ++i) parts[i].group = group;
    // A mask doesn't clip graphics on its own object, so their shadows may extend beyond it.
    if (rect != nullptr && rect->Clips()) group = AddGroup({.outer = group, .mask = rect});
    const std::span<SceneObject* const> children = object.Children();
    // A single child has no order that could change, so only objects with several children are
    // remembered.
    if (rect == nullptr && children.size() > 1) folders.push_back({&object, {children.begin(), children.end()}});
    for (const SceneObject* child : children) {
        if (child->IsActive()) Collect(*child, group);
    }
}

// Every frame ------------------------------------------------------------------------------------------------------

uint64_t Canvas::ChangesNow() { return SceneObject::ChangesOfAll() + treeChanges + lookChanges; }

// Compares the remembered children in order, so a mere swap of siblings counts as a change. A
// folder whose object is gone also makes the parts old.
bool Canvas::HasOldParts() const {
    const auto hasChanged = [](const Folder& folder) {
        return !folder.object || !std::ranges::equal(folder.object->Children(), folder.children);
    };
    return collectedAt != treeChanges || std::ranges::any_of(folders, hasChanged);
}

void Canvas::PlaceParts() {
    if (placedAt == ChangesNow()) return;
    placedAt = ChangesNow();
    if (HasOldParts()) {
        collectedAt = treeChanges;
        Collect();
    }
    const Matrix4 toCanvas = GetObject().ToLocal();
    // Groups go first, and in index order: each reads its finished outer group, and the parts read
    // the finished groups.
    for (Group& group : groups) Place(group, toCanvas);
    for (Part& part : parts) Place(part, toCanvas);
}

// Takes the x axis, y axis and position from the world matrix and drops their depth on the canvas.
// On an unturned canvas, an unscaled object turned by 60 degrees about its y axis gets a `right`
// of length 0.5.
Canvas::Placement Canvas::PlacementOf(const SceneObject& object, const Matrix4& toCanvas) {
    const Matrix4& world = object.ToWorld();
    return {Flat(toCanvas.Direction({world.m[0], world.m[1], world.m[2]})),
            Flat(toCanvas.Direction({world.m[4], world.m[5], world.m[6]})),
            Flat(toCanvas.Point({world.m[12], world.m[13], world.m[14]}))};
}

void Canvas::Place(Group& group, const Matrix4& toCanvas) const {
    // The root keeps its defaults: unmasked, with opacity 1.
    if (group.outer < 0) return;
    const Group& outside = groups[static_cast<size_t>(group.outer)];
    // Nested opacities multiply, so 0.5 within 0.5 gives 0.25.
    group.opacity = outside.opacity * (group.veil != nullptr ? Clamp01(group.veil->Value()) : 1);
    group.isMasked = outside.isMasked;
    group.area = outside.area;
    if (group.mask == nullptr) return;
    group.place = PlacementOf(group.mask->GetObject(), toCanvas);
    // A rotated mask clips to its axis-aligned bounds; hit tests use its exact shape.
    const Rectangle own = group.place.Around(group.mask->Area());
    group.area = group.isMasked ? Common(group.area, own) : own;
    group.isMasked = true;
}

void Canvas::Place(Part& part, const Matrix4& toCanvas) const {
    const Group& group = groups[static_cast<size_t>(part.group)];
    part.place = PlacementOf(part.graphic->GetObject(), toCanvas);
    const auto isInside = [&](const Rectangle& area) {
        return !group.isMasked || part.place.Around(area).Overlaps(group.area);
    };
    // The extent comes from the last build and covers content that overhangs the rect, such as
    // shadows. The rect lets a graphic count as seen before its first build. A fully faded part is
    // unseen and gets no mesh.
    part.isSeen = group.opacity > 0 && (isInside(part.rect->Area()) || isInside(part.graphic->extent));
}

bool Canvas::Shows(const Graphic& graphic) {
    // The loop below may read `outer` directly, because StandsAlone returns false only after
    // Outer() has refreshed it.
    Ref<Canvas> canvas = Around(graphic.GetObject());
    while (canvas && !canvas->StandsAlone()) canvas = canvas->outer;
    if (!canvas || !canvas->IsOn() || !graphic.IsVisible()) return false;
    canvas->PlaceParts();
    const auto part = std::ranges::find(canvas->parts, &graphic, &Part::graphic);
    if (part == canvas->parts.end() || !part->isSeen) return false;
    const Group& group = canvas->groups[static_cast<size_t>(part->group)];
    const Rectangle whole = part->place.Around(graphic.extent);
    const Rectangle shown = group.isMasked ? Common(whole, group.area) : whole;
    return shown.size.x > 0 && shown.size.y > 0;
}

void Canvas::BuildMeshes() {
    // Stored because IsSharp needs the same factor later, when drawing.
    scaleFactor = ScaleFactor();
    for (const Part& part : parts) {
        // Unseen parts keep their stale mark and are rebuilt once they come into view.
        if (!part.isSeen) continue;
        Graphic& graphic = *part.graphic;
        const Rectangle& area = part.rect->Area();
        // An object at half size on a canvas with factor 1.5 is asked about 0.75 pixels per unit.
        const bool hasAged = graphic.HasAged(part.place.up.Length() * scaleFactor, scaleFactor);
        if (hasAged || graphic.meshIsOld || graphic.builtFor != area) Guard(&graphic, [&] { graphic.Rebuild(area); });
    }
    UpdateBounds();
}

// Must follow the rebuilds, since they set the extents. Sorting is requested only if the bounds
// really differ.
void Canvas::UpdateBounds() {
    const auto boxOf = [](const Rectangle& area) {
        const Vec2 middle = area.Center();
        return Bounds{{middle.x, middle.y, 0}, {area.size.x, area.size.y, 0}};
    };
    Bounds all = boxOf(Rect::Of(&GetObject())->Area());
    if (!camera) {  // a canvas with its own camera is always visible
        for (const Part& part : parts) {
            if (part.isSeen) all = all.Including(boxOf(part.place.Around(part.graphic->extent)));
        }
    }
    const Bounds now = all.Through(GetObject().ToWorld());
    if (now == bounds) return;
    bounds = now;
    SortAnew();
}

// Drawing -------------------------------------------------------------------------------------------------------------

void Canvas::Draw(Gpu::Pass& pass, const Camera& from) {
    // A nested canvas without its own order is drawn as part of the outer one.
    if (!StandsAlone() || !IsOn()) return;
    // A canvas with its own or an inherited camera appears in that camera only; a world canvas
    // passes for every camera.
    if (const Ref<Camera> own = OwnCamera(); own && own != &from) return;
    if (placedAt != ChangesNow()) {  // something has changed since the canvas step
        PlaceParts();
        BuildMeshes();
    }
    // Static to reuse the storage between parts and frames. Each part overwrites it, so Draw must
    // not run on two threads at once.
    static std::vector<Gpu::Vertex> vertices;
    const Matrix4& world = GetObject().ToWorld();
    for (const Part& part : parts) {
        const GraphicMesh& mesh = part.graphic->Mesh();
        if (!part.isSeen || mesh.indices.empty()) continue;
        const Group& group = groups[static_cast<size_t>(part.group)];

        const auto toWorld = [&](Vec2 direction) { return world.Direction({direction.x, direction.y, 0}); };
        const Vec3 right = toWorld(part.place.right), up = toWorld(part.place.up);
        Vec3 origin = world.Point({part.place.origin.x, part.place.origin.y, 0});
        // Moves the origin to a whole pixel. If it falls on x = 10.3 at 1.5 pixels per unit, it
        // shifts by -0.3 / 1.5 = -0.2 units along `right`.
        if (IsSharp(part)) {
            const Vec3 pixel = from.WorldToScreen(origin);
            const float length = 1 / part.graphic->SharpAt();
            origin +=
                right * ((std::round(pixel.x) - pixel.x) * length) + up * ((std::round(pixel.y) - pixel.y) * length);
        }
        // A scale of 256 suits the shift by 8 below: full opacity keeps alpha 255 exactly, and
        // opacity 0.5 turns 200 into 200 * 128 / 256 = 100.
        const int opacity = RoundToInt(group.opacity * 256);
        vertices.assign(mesh.vertices.begin(), mesh.vertices.end());
        for (Gpu::Vertex& vertex : vertices) {
            vertex.position = origin + right * vertex.position.x + up * vertex.position.y;
            vertex.color.a = static_cast<uint8_t>(vertex.color.a * opacity >> 8);
        }
        Gpu::Paint paint = part.graphic->GetMaterial()->Paint(&part.graphic->Picture());
        if (group.isMasked) paint.clip = OnScreen(group.area, from);
        pass.Draw(paint, vertices, mesh.indices);
    }
}

// Returns whether the part's mesh was built for the current pixel scale.
bool Canvas::IsSharp(const Part& part) const {
    constexpr float Tolerance = 0.03f;
    const float wanted = part.graphic->SharpAt();
    // Zero means that the graphic needs no pixel alignment; it also must not reach the division
    // below.
    if (wanted == 0) return false;
    const Vec2 right = part.place.right * (scaleFactor / wanted), up = part.place.up * (scaleFactor / wanted);
    // Turned or rescaled parts fail too. A scale error of 1% on both axes sums to 0.02 and passes,
    // while 2% gives 0.04 and fails.
    return (right - Vec2{1, 0}).Length() + (up - Vec2{0, 1}).Length() < Tolerance;
}

Rectangle Canvas::OnScreen(const Rectangle& area, const Camera& from) const {
    const Matrix4& world = GetObject().ToWorld();
    const Vec2 a = Flat(from.WorldToScreen(world.Point({area.Left(), area.Bottom(), 0})));
    const Vec2 b = Flat(from.WorldToScreen(world.Point({area.Right(), area.Top(), 0})));
    // Minimum and absolute difference keep the rectangle valid if the canvas appears mirrored on
    // the screen.
    return {{std::min(a.x, b.x), std::min(a.y, b.y)}, {std::abs(a.x - b.x), std::abs(a.y - b.y)}};
}

}  // namespace Engine
