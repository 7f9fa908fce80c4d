/*
 * Builds and edits a list of indexed triangles. A quad shares its four vertices between two
 * triangles, so anything that adds triangles must note the size of the vertex array before it
 * grows. Cut writes the index list anew and appends vertices on the cutting line, while Append
 * moves the other mesh's indices behind the vertices already here.
 */
#include "engine/canvas/GraphicMesh.h"

#include <algorithm>

namespace Engine {

namespace {

// Blends all vertex attributes alike, so a new corner on an edge keeps the picture and the colour
// gradient in place. A share of 0 gives `a` and 1 gives `b`.
Gpu::Vertex Between(const Gpu::Vertex& a, const Gpu::Vertex& b, float share) {
    return {Lerp(a.position, b.position, share), ToColor8(Lerp(ToColor(a.color), ToColor(b.color), share)),
            Lerp(a.uv, b.uv, share)};
}

}  // namespace

void GraphicMesh::Clear() {
    vertices.clear();
    indices.clear();
}

// Call this before adding the vertices, because the current vertex count becomes the first index.
// With 8 vertices present, it adds the triangles 8, 9, 10 and 8, 10, 11.
void GraphicMesh::AddQuadIndices() {
    const auto first = static_cast<uint32_t>(vertices.size());
    indices.insert(indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void GraphicMesh::AddQuad(const Rectangle& place, const Rectangle& uv, Color8 color) {
    AddQuadIndices();
    vertices.push_back({{place.Left(), place.Bottom(), 0}, color, {uv.Left(), uv.Bottom()}});
    vertices.push_back({{place.Right(), place.Bottom(), 0}, color, {uv.Right(), uv.Bottom()}});
    vertices.push_back({{place.Right(), place.Top(), 0}, color, {uv.Right(), uv.Top()}});
    vertices.push_back({{place.Left(), place.Top(), 0}, color, {uv.Left(), uv.Top()}});
}

Rectangle GraphicMesh::Extent() const {
    if (vertices.empty()) return {};
    // Starting from a real vertex instead of zero keeps the origin out of the bounds.
    Vec3 low = vertices.front().position, high = low;
    for (const Gpu::Vertex& vertex : vertices) {
        low = {std::min(low.x, vertex.position.x), std::min(low.y, vertex.position.y), 0};
        high = {std::max(high.x, vertex.position.x), std::max(high.y, vertex.position.y), 0};
    }
    return {{low.x, low.y}, {high.x - low.x, high.y - low.y}};
}

void GraphicMesh::Cut(Vec2 pointOnLine, Vec2 inside) {
    static std::vector<uint32_t> old;  // kept, so that a moving bar allocates nothing
    // The swap also hands the old buffer's capacity to `indices`, which is then refilled from
    // empty.
    old.swap(indices);
    indices.clear();
    const auto distance = [&](uint32_t index) {
        const Vec3 place = vertices[index].position;
        return Dot(Vec2{place.x, place.y} - pointOnLine, inside);
    };
    for (size_t triangle = 0; triangle < old.size(); triangle += 3) {
        // Cutting a triangle with one line leaves at most four corners: two kept ones and two new
        // ones on the line.
        uint32_t kept[4];
        size_t count = 0;
        for (size_t i = 0; i < 3; ++i) {
            const uint32_t a = old[triangle + i], b = old[triangle + (i + 1) % 3];
            const float ofA = distance(a), ofB = distance(b);
            if (ofA >= 0) kept[count++] = a;
            if ((ofA >= 0) == (ofB >= 0)) continue;
            kept[count++] = static_cast<uint32_t>(vertices.size());
            // The signs differ here, so the divisor can't be zero. Distances of 3 and -1 give a
            // share of 3 / 4, which is the point where the distance is 0.
            vertices.push_back(Between(vertices[a], vertices[b], ofA / (ofA - ofB)));
        }
        // The kept corners are in their original order, so a fan from the first one preserves the
        // winding. A triangle that is wholly outside has no corners and adds nothing.
        for (size_t i = 2; i < count; ++i) indices.insert(indices.end(), {kept[0], kept[i - 1], kept[i]});
    }
}

void GraphicMesh::Append(const GraphicMesh& other) {
    const auto base = static_cast<uint32_t>(vertices.size());
    vertices.insert(vertices.end(), other.vertices.begin(), other.vertices.end());
    for (const uint32_t index : other.indices) indices.push_back(base + index);
}

}  // namespace Engine
