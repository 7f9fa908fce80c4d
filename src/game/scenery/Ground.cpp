/*
 * Turns rows of letters into one mesh of textured quads, with a margin around the grid. OnCreate
 * walks over the cells, AddTile picks a sprite and its rotation from the neighbouring letters, and
 * AddSprite appends the quad to the shared vertex and triangle lists, which then fill the mesh.
 * Tagging is separate: TagCells runs when the map raises OnRegionsBake. Cells count from the near
 * left corner, while rows start at the far edge.
 */
#include "game/scenery/Ground.h"

#include "engine/drawing/MeshView.h"
#include "engine/scene/SceneObject.h"
#include "world/map/Map.h"

namespace Game {

using Tolvar::SDK::Map;
using Tolvar::SDK::Node;

namespace {

/// Maps an index outside the grid to the two outermost cells alternately, so that patterns and streets continue.
size_t Inside(int place, int count) {
    // Below the grid, -1 gives 1 and -2 gives 0. With a count of 10, 10 gives 8 and 11 gives 9, so
    // a pattern with a period of two runs on unbroken.
    const int edge = place < 0 ? 0 : count - 2;
    return static_cast<size_t>(place < 0 || place >= count ? std::max(edge + ((place - edge) & 1), 0) : place);
}

}  // namespace

void Ground::Tile::Describe(TypeBuilder<Tile>& type) {
    type.Field("sprite", &Tile::sprite)
        .Field("turn", &Tile::turn)
        .Field("tag", &Tile::tag)
        .Field("joins", &Tile::joins)
        .Field("end", &Tile::end)
        .Field("bend", &Tile::bend)
        .Field("tee", &Tile::tee)
        .Field("cross", &Tile::cross)
        .Field("inner", &Tile::inner);
}

void Ground::Describe(TypeBuilder<Ground>& type) {
    type.Base<Component>()
        .Companion<MeshView>()
        .Field("rows", &Ground::rows)
        .Field("tiles", &Ground::tiles)
        .Field("margin", &Ground::margin);
}

Cell Ground::Size() const {
    return {rows.empty() ? 0 : static_cast<int>(rows[0].size()), static_cast<int>(rows.size())};
}

char Ground::LetterAt(Cell cell) const {
    const Cell size = Size();
    // Flips the order: with 5 rows, y = 0 reads rows[4]. There must be at least one row.
    const std::string& row = rows[rows.size() - 1 - Inside(cell.y, size.y)];
    const size_t column = Inside(cell.x, size.x);
    // The first row sets the width, so a shorter row reads as blanks at its end.
    return column < row.size() ? row[column] : ' ';
}

const Ground::Tile* Ground::TileAt(Cell cell) const {
    const auto found = tiles.find(std::string(1, LetterAt(cell)));
    return found != tiles.end() ? &found->second : nullptr;
}

Vec3 Ground::PlaceOf(Cell cell) const {
    const Cell size = Size();
    // Centres the grid on the object's origin. With a width of 10, column 0 lies at -4.5 and
    // column 9 at 4.5.
    return {static_cast<float>(cell.x) + 0.5f - static_cast<float>(size.x) / 2, 0,
            static_cast<float>(cell.y) + 0.5f - static_cast<float>(size.y) / 2};
}

void Ground::OnCreate() {
    if (rows.empty()) return;
    mesh = MakeOwned<Mesh>();
    material = MakeOwned<Material>();
    const Cell size = Size();
    for (int y = -margin; y < size.y + margin; ++y) {
        for (int x = -margin; x < size.x + margin; ++x) {
            // A letter without a tile leaves a gap in the mesh.
            if (const Tile* tile = TileAt({x, y})) AddTile({x, y}, *tile);
        }
    }
    mesh->Fill(std::exchange(vertices, {}), {std::exchange(triangles, {})});
    const Ref<MeshView> view = Find<MeshView>();
    view->SetSortingLayer(SortingLayer::Ground);
    view->SetMaterial(material);
    view->SetMesh(mesh);
    Map::OnRegionsBake.Add<&Ground::TagCells>(this);
}

void Ground::AddTile(Cell cell, const Tile& tile) {
    if (tile.joins.empty()) {
        if (tile.sprite) AddSprite(cell, *tile.sprite, tile.turn);
        return;
    }
    // Both lists run clockwise, starting from the far side and from the near left corner.
    constexpr Cell Sides[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}}, Corners[] = {{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
    // A tile joins its own kind only if `joins` contains its own letter. LetterAt also answers in
    // the margin, so roads run on across the edge.
    const auto goesOn = [&](Cell side) { return tile.joins.find(LetterAt(cell + side)) != std::string::npos; };
    unsigned open = 0;  // One bit per side.
    for (unsigned side = 0; side < 4; ++side) open |= goesOn(Sides[side]) ? 1u << side : 0;

    const auto turn = [](unsigned quarters) { return static_cast<float>(quarters) * 90; };
    // With all four sides open, the first missing corner in list order sets the rotation: near
    // left gives 0 degrees, far right 180.
    for (unsigned turns = 0; turns < 4 && open == 0b1111 && tile.inner; ++turns) {
        if (!goesOn(Corners[turns])) return AddSprite(cell, *tile.inner, turn(turns));
    }
    // The bits name the open sides of each piece before rotation: 1 is far, 2 right, 4 near and 8
    // left. The bend 0b0011 thus joins far and right.
    const std::pair<unsigned, const Sprite*> pieces[] = {{0b0001, tile.end.Get()},
                                                         {0b0101, tile.sprite.Get()},
                                                         {0b0011, tile.bend.Get()},
                                                         {0b0111, tile.tee.Get()},
                                                         {0b1111, tile.cross.Get()}};
    for (const auto& [sides, piece] : pieces) {
        for (unsigned turns = 0; turns < 4; ++turns) {
            // Rotates the four bits in a ring. One turn makes the bend 0b0110, right and near, and
            // three make it 0b1001, far and left.
            const unsigned turned = (sides << turns | sides >> (4 - turns)) & 0b1111;
            if (turned == open && piece != nullptr) return AddSprite(cell, *piece, turn(turns));
        }
    }
}

void Ground::AddSprite(Cell cell, const Sprite& sprite, float turn) {
    constexpr Vec2 Corners[] = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
    // The first sprite sets the texture for the whole mesh, so the sprites of one ground must
    // share a picture.
    if (!material->GetTexture()) material->SetTexture(sprite.Picture());
    const Rectangle trim = sprite.Trim(), uv = sprite.Uv();
    const Quaternion rotation = Quaternion::Euler({0, turn, 0});
    // Taken before the corners are added, so that the indices below point at this quad. The second
    // quad gets 4, 5, 6 and 4, 6, 7.
    const auto first = static_cast<uint32_t>(vertices.size());
    for (const Vec2 corner : Corners) {
        // Measures from the pivot and converts pixels to units. An untrimmed sprite of 100 pixels,
        // at 100 per unit with a central pivot, spans -0.5 to 0.5.
        const Vec2 place =
            (trim.position + trim.size * corner - sprite.Size() * sprite.Pivot()) / sprite.PixelsPerUnit();
        vertices.push_back(
            {.position = PlaceOf(cell) + rotation * Vec3{place.x, 0, place.y}, .uv = uv.position + uv.size * corner});
    }
    for (const uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) triangles.push_back(first + corner);
}

void Ground::TagCells() const {
    const Cell size = Size();
    for (int y = 0; y < size.y; ++y) {
        for (int x = 0; x < size.x; ++x) {
            const Tile* const tile = TileAt({x, y});
            // PlaceOf is relative to this object, so its position is added to find the node. The
            // margin gets no tags.
            Node* const node = Map::Instance()->At(GetObject().Position() + PlaceOf({x, y}));
            if (node != nullptr && tile != nullptr && tile->tag != Node::Tag::Normal) node->SetTags(tile->tag);
        }
    }
}

}  // namespace Game
