/*
 * Draws text in the world from a mesh in local space, which is kept until the text, its color, its
 * scale on screen or the glyph atlas changes. Changes only set flags: the size is measured when
 * next asked for, and the mesh is rebuilt in Draw.
 */
#include "engine/canvas/WorldLabel.h"

#include "engine/drawing/Camera.h"

namespace Engine {

void WorldLabel::Describe(TypeBuilder<WorldLabel>& type) {
    type.Name("WorldLabel").Base<Drawable>().Field("color", &WorldLabel::color);
    DescribeFields(type);
}

void WorldLabel::SetColor(Color newColor) {
    color = newColor;
    meshIsOld = true;
}

void WorldLabel::OnWritingChanged() {
    meshIsOld = sizeIsOld = true;
    SortAnew();
}

Vec2 WorldLabel::Size() const {
    if (sizeIsOld) {
        sizeIsOld = false;
        const float width = PreferredWidth();
        size = {width, HeightAt(width)};
    }
    return size;
}

Bounds WorldLabel::WorldBounds() const {
    // Depending on the alignment, the text may extend to any side of the origin.
    return Bounds{{}, {Size().x * 2, Size().y * 2, 0}}.Through(GetObject().ToWorld());
}

void WorldLabel::Draw(Gpu::Pass& pass, const Camera& camera) {
    const Matrix4& world = GetObject().ToWorld();
    const float height = Size().y;
    // The scale comes from projecting two points: a text 2 units high that spans 60 pixels has 30
    // pixels per unit.
    const Vec3 foot = camera.WorldToScreen(world.Point({})), head = camera.WorldToScreen(world.Point({0, height, 0}));
    const float pixelsPerUnit = height > 0 ? Vec2{head.x - foot.x, head.y - foot.y}.Length() / height : 0;
    // HasAged records the scale on each call, so it must come first; after a true meshIsOld it
    // would be skipped.
    if (HasAged(pixelsPerUnit, pixelsPerUnit) || meshIsOld) {
        meshIsOld = false;
        mesh.Clear();
        Write({}, color, mesh);
    }
    static std::vector<Gpu::Vertex> vertices;
    vertices.assign(mesh.vertices.begin(), mesh.vertices.end());
    for (Gpu::Vertex& vertex : vertices) vertex.position = world.Point(vertex.position);
    // Picture must follow Write, so that newly added glyphs are uploaded.
    pass.Draw(Paint(&Lettering::Picture()), vertices, mesh.indices);
}

}  // namespace Engine
