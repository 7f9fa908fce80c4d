/*
 * Draws coloured tiles under a map object to show which cells it can occupy. ShowCollisions and
 * ShowRing only set a target colour and shape in a fixed grid of tiles. The Fade routine then
 * moves the visible colours towards those targets frame by frame and rebuilds the mesh, until all
 * tiles have arrived. Hiding works the same way, with transparent targets.
 */
#include "world/map/CollisionHighlight.h"

#include "engine/drawing/MeshView.h"
#include "engine/drawing/Sprite.h"
#include "engine/math/Rounding.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

void CollisionHighlight::Describe(TypeBuilder<CollisionHighlight>& type) {
    type.Name("Tolvar.SDK.World.CollisionHighlight")
        .Base<Component>()
        .Companion<MeshView>()
        .Field("normalColor", &CollisionHighlight::normalColor)
        .Field("collisionColor", &CollisionHighlight::collisionColor)
        .Field("bonusColor", &CollisionHighlight::bonusColor)
        .Field("cells", &CollisionHighlight::cells)
        .Field("lerpColorSpeed", &CollisionHighlight::lerpColorSpeed);
}

void CollisionHighlight::OnCreate() {
    mesh = MakeOwned<Mesh>();
    Find<MeshView>()->SetMesh(mesh);
    Map::OnDragCellProgress.Add(this,
                                [this](const Map::DragProgress& drag) { ShowCollisions(drag.object, drag.nodes); });
    Map::OnModeChanged.Add<&CollisionHighlight::NoteMode>(this);
}

void CollisionHighlight::OnDisable() {
    // Clears the picture at once, without a fade.
    tiles = {};
    FillMesh();
}

void CollisionHighlight::NoteMode(MapControlMode mode) {
    if (mode == MapControlMode::Normal) HideCollisions();
}

void CollisionHighlight::Show(IMapObject& object, bool withRing) {
    ShowCollisions(object, Map::Instance()->GetNodesInArea(Map::GetBoundingBox(object)), withRing);
}

void CollisionHighlight::ShowCollisions(IMapObject& object, const std::vector<Node*>& nodes, bool withRing) {
    const Bounds box = Map::SnapToNavGrid(Map::GetBoundingBox(object));
    const Vec3 first = box.Minimum();
    // The origin lies Margin cells before the box, because SetTile adds Margin to both indexes to
    // make room for the ring.
    GetObject().SetPosition({first.x - Margin, GetObject().Position().y, first.z - Margin});

    // Sends the old tiles towards transparency first. The fade waits a frame before it reads the
    // targets, so tiles set again below don't flicker.
    HideCollisions();
    const int width = RoundToInt(box.size.x), depth = RoundToInt(box.size.z);
    // Nodes are matched to cells by their index alone, so a box of 2 by 3 needs exactly 6. With
    // another count, only the hiding takes effect.
    if (std::ssize(nodes) != width * depth) return;
    // The nodes are ordered from the highest column and row to the lowest.
    size_t next = nodes.size();
    for (int column = 0; column < width; ++column) {
        for (int row = 0; row < depth; ++row) {
            // In a box of 2 by 3, the first cell takes node 5 and the last takes node 0.
            const Color color = Map::NodeIsAvailable(object, *nodes[--next]) ? normalColor : collisionColor;
            const bool isRight = column == width - 1, isFar = row == depth - 1;
            // With a ring around it, the box keeps square corners, so that no gaps open between
            // the two.
            const bool isCorner = !withRing && (column == 0 || isRight) && (row == 0 || isFar);
            const Quarter quarter = !isCorner ? Quarter::Fill : nodes.size() == 1 ? Quarter::Single : Quarter::Corner;
            SetTile(column, row, color, quarter, column == 0, row == 0);
        }
    }
    if (withRing) ShowRing(width, depth);
}

void CollisionHighlight::ShowRing(int width, int depth) {
    for (int column = -Margin; column < width + Margin; ++column) {
        for (int row = -Margin; row < depth + Margin; ++row) {
            if (column >= 0 && column < width && row >= 0 && row < depth) continue;
            // Skip the outermost corners; their neighbours are rounded instead.
            const int fromSides = std::min(column + Margin, width + Margin - 1 - column) +
                                  std::min(row + Margin, depth + Margin - 1 - row);
            if (fromSides == 0) continue;
            // A sum of 1 occurs only right beside a skipped corner, where one distance is 0 and
            // the other 1. The halves of the box decide which way the rounding faces.
            SetTile(column, row, bonusColor, fromSides == 1 ? Quarter::Corner : Quarter::Fill, column < width / 2,
                    row < depth / 2);
        }
    }
}

void CollisionHighlight::HideCollisions() {
    for (Tile& tile : tiles) tile.target = tile.now.WithAlpha(0);
    // A running fade is kept, since it reads the targets anew in each frame.
    if (!fade.IsRunning()) fade = Start(Fade());
}

void CollisionHighlight::SetTile(int column, int row, Color color, Quarter quarter, bool isLeft, bool isNear) {
    column += Margin;
    row += Margin;
    // Cells beyond the grid are dropped, so a very large object is highlighted only in part.
    if (column >= GridSize || row >= GridSize) return;
    Tile& tile = tiles[static_cast<size_t>(row * GridSize + column)];
    // An invisible tile takes the new hue at once, so only its opacity fades in and its former
    // colour doesn't show.
    if (tile.now.a == 0) tile.now = color.WithAlpha(0);
    tile.target = color;
    tile.quarter = quarter;
    // Counts quarter turns in the order of the mesh corners: near left 0, near right 1, far right
    // 2, far left 3.
    tile.turns = isNear ? (isLeft ? 0 : 1) : (isLeft ? 3 : 2);
}

Routine<> CollisionHighlight::Fade() {
    bool isOver = false;
    while (!isOver) {
        co_await Frame();
        const float share = Clamp01(static_cast<float>(Time::Delta()) * lerpColorSpeed);
        isOver = true;
        for (Tile& tile : tiles) {
            tile.now = Lerp(tile.now, tile.target, share);
            if (tile.now == tile.target) {
                tile.now = tile.target;  // avoid rounding errors
            } else {
                isOver = false;
            }
        }
        FillMesh();
    }
}

void CollisionHighlight::FillMesh() {
    constexpr Vec2 Corners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    // The UVs are in the same order, starting at the rounded corner.
    constexpr Vec2 InQuarter[] = {{0, 1}, {1, 1}, {1, 0}, {0, 0}};
    constexpr Vec2 Quarters[] = {{0, 0.5f}, {0.5f, 0.5f}, {0, 0}};
    // Without a sprite, the tiles use the whole texture.
    const Rectangle picture = cells ? cells->Uv() : Rectangle{{0, 0}, {1, 1}};

    std::vector<Gpu::MeshVertex> vertices;
    std::vector<uint32_t> triangles;
    for (size_t i = 0; i < tiles.size(); ++i) {
        const Tile& tile = tiles[i];
        if (tile.now.a <= 0) continue;
        const Vec2 start{static_cast<float>(i % GridSize) - 0.5f, static_cast<float>(i / GridSize) - 0.5f};
        const auto first = static_cast<uint32_t>(vertices.size());
        for (size_t corner = 0; corner < 4; ++corner) {
            const Vec2 place = start + Corners[corner];
            // Turns the picture by shifting the UVs: with one turn, corner 1 gets index (1 + 4 -
            // 1) % 4 = 0, the rounded corner. Adding 4 keeps the unsigned index from wrapping
            // below zero.
            const Vec2 uv =
                Quarters[static_cast<size_t>(tile.quarter)] + InQuarter[(corner + 4 - tile.turns) % 4] * 0.5f;
            vertices.push_back({.position = {place.x, 0, place.y},
                                .color = ToColor8(tile.now),
                                .uv = picture.position + picture.size * uv});
        }
        for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
    }
    mesh->Fill(std::move(vertices), {std::move(triangles)});
}

}  // namespace Tolvar::SDK
