/*
 * Gathers shore sprites from tile maps and turns them into one mesh per map. Each TiledShorePart
 * registers its cell or loose sprite through the static Add, which collects the data per map in a
 * list shared by all components. The delayed MeshesCreate takes that list, and MeshCreate removes
 * the listed tiles, builds the geometry and puts it on a new child object. The flag `started`
 * separates the two phases: registrations count only while it is false, and OnDestroy resets it.
 */
#include "world/tiles/TiledShore.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "engine/tiles/SpriteArea.h"
#include "engine/tiles/TilemapRenderer.h"
#include "engine/types/Copier.h"

namespace Tolvar::SDK {

namespace {

// Collects the rectangles of many sprites in one pair of buffers, so that they end up in a single
// mesh.
struct ShoreGeometry {
    /// Appends the rectangle of a sprite and returns its vertices, whose tangents are left to the caller.
    std::span<Gpu::MeshVertex> Add(const Sprite& sprite, Vec3 centre, const Matrix4& matrix) {
        const Rectangle area = LocalAreaOf(sprite), uv = sprite.Uv();
        // Up cross Right points against Forward: an unturned sprite gets the normal (0, 0, -1).
        // Mirroring one axis reverses it.
        const Vec3 normal = Cross(matrix.Direction(Up), matrix.Direction(Right)).Normalized();
        const auto first = static_cast<uint32_t>(vertices.size());
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{1, 0}, Vec2{1, 1}, Vec2{0, 1}}) {
            const Vec2 place = area.position + area.size * corner;
            vertices.push_back({.position = centre + matrix.Direction({place.x, place.y, 0}),
                                .uv = uv.position + uv.size * corner,
                                .normal = normal});
        }
        // Two triangles for each sprite, offset by the vertices already present: the first sprite
        // uses 0, 2, 1 and 0, 3, 2, the second 4, 6, 5 and 4, 7, 6.
        for (const uint32_t corner : {0u, 2u, 1u, 0u, 3u, 2u}) indices.push_back(first + corner);
        // The span is valid only until the next Add, which may move the vertices.
        return std::span(vertices).subspan(first);
    }

    std::vector<Gpu::MeshVertex> vertices;
    std::vector<uint32_t> indices;
};

}  // namespace

constinit std::vector<TiledShore::ShoreData> TiledShore::pending;

void TiledShore::TileDirections::Describe(TypeBuilder<TileDirections>& type) {
    type.Field("Sprites", &TileDirections::Sprites).Field("Direction", &TileDirections::Direction);
}

void TiledShore::Describe(TypeBuilder<TiledShore>& type) {
    type.Name("Tolvar.SDK.Tilemaps.TiledShore")
        .Base<Component>()
        .Field("directions", &TiledShore::directions)
        .Field("material", &TiledShore::material);
}

// The build waits for the scheduler, because the tile maps spawn their shore parts when they start.
void TiledShore::OnStart() { Delay::Call(Bind<&TiledShore::MeshesCreate>(this)); }

void TiledShore::OnDestroy() {
    started = false;
    MeshesClear();
}

TiledShore::ShoreData& TiledShore::GetShoreData(Tilemap& tilemap) {
    // The returned reference lasts only until the next new map is registered, since that can move
    // the entries.
    const auto found = std::ranges::find(pending, Ref(&tilemap), &ShoreData::Tilemap);
    if (found != pending.end()) return *found;
    // A scene without a TiledShore leaves its registrations behind.
    std::erase_if(pending, [](const ShoreData& data) { return !data.Tilemap; });
    return pending.emplace_back(ShoreData{&tilemap});
}

void TiledShore::Add(Tilemap& tilemap, Cell3 position) {
    if (started) return;
    // The sprite and the transform are read now, because MeshCreate empties the cell before it
    // uses them.
    GetShoreData(tilemap).Positions.push_back({position, tilemap.GetSprite(position), tilemap.GetTransform(position)});
}

void TiledShore::Add(Tilemap& tilemap, Ref<Sprite> sprite, Vec3 position, const Matrix4& matrix) {
    if (!started) GetShoreData(tilemap).Sprites.push_back({sprite, position, matrix});
}

Quaternion TiledShore::GetIsoRotation(const Matrix4& matrix) {
    const bool flipsX = matrix.Direction(Right).x < 0, flipsY = matrix.Direction(Up).y < 0;
    if (!flipsX && !flipsY) return {};
    // Mirroring one picture axis swaps the ground axes. With only x mirrored, the half turn around
    // (-1, 0, -1) takes the direction (1, 0, 0) to (0, 0, 1); with only y mirrored, it becomes (0,
    // 0, -1).
    const Vec3 axis = flipsX && flipsY ? Forward : flipsY ? Vec3{1, 0, -1} : Vec3{-1, 0, -1};
    return Quaternion::AxisAngle(axis.Normalized(), 180);
}

const TiledShore::TileDirections* TiledShore::GetTileDirections(const Ref<Sprite>& sprite) const {
    // A new entry lists one null sprite by default, which a cell without a sprite would otherwise
    // match.
    if (!sprite) return nullptr;
    for (size_t i = directions.size(); i-- > 0;) {
        if (std::ranges::count(directions[i].Sprites, sprite) > 0) return &directions[i];
    }
    return nullptr;
}

void TiledShore::MeshesCreate() {
    // Set before the build, so that anything that registers during it is ignored.
    started = true;
    // Taking the list leaves `pending` empty, so a second call builds nothing twice.
    for (const ShoreData& data : std::exchange(pending, {})) {
        if (data.Tilemap) MeshCreate(*data.Tilemap, data);
    }
}

void TiledShore::MeshCreate(Tilemap& tilemap, const ShoreData& shoreData) {
    const Matrix4 toWorld = tilemap.GetObject().ToWorld();
    const Matrix4 spritePlane = toWorld * Matrix4::Placement({}, tilemap.Orientation(), {1, 1, 1});
    ShoreGeometry geometry;
    Ref<Sprite> firstSprite;
    for (const PointData& point : shoreData.Positions) {
        const TileDirections* const entry = GetTileDirections(point.Sprite);
        // Tiles whose sprite has no direction entry stay in the tile map.
        if (entry == nullptr) continue;
        tilemap.SetTile(point.Position, nullptr);
        if (!firstSprite) firstSprite = point.Sprite;
        // Half a cell leads from the corner to the middle: cell (3, -2) gives (3.5, -1.5). The
        // layer is dropped.
        const Vec3 middle{static_cast<float>(point.Position.x) + 0.5f, static_cast<float>(point.Position.y) + 0.5f, 0};
        const Vec3 centre = toWorld.Point(tilemap.LayoutGrid().CellToLocal(middle));
        const Vec3 tangent = entry->GetDirection(GetIsoRotation(point.Matrix));
        for (auto& vertex : geometry.Add(*point.Sprite, centre, spritePlane * point.Matrix)) vertex.tangent = tangent;
    }
    // Loose sprites alone make no mesh, because the texture comes from the first listed tile.
    if (!firstSprite) return Log::Error("Empty mesh!");
    for (const SpriteData& loose : shoreData.Sprites) {
        if (!loose.Sprite) continue;
        for (auto& vertex : geometry.Add(*loose.Sprite, loose.Position, loose.Matrix)) {
            vertex.tangent = loose.Matrix.Direction(vertex.position.Normalized());
        }
    }

    // A copy of the material takes the texture, so the shared one keeps its own.
    ShoreMesh shore{nullptr, MakeOwned<Mesh>(), material ? CopyOf(*material) : MakeOwned<Material>()};
    shore.mesh->Fill(std::move(geometry.vertices), {std::move(geometry.indices)});
    // One texture serves the whole mesh, so all sprites of a map have to lie on the same picture.
    shore.material->SetTexture(firstSprite->Picture());
    SceneObject& object = SceneObject::Create(fmt::format("Shore ({})", tilemap.Name()));
    // The vertices are already world positions, so the place of the parent must not be added to
    // them.
    object.SetParent(&GetObject(), SceneObject::Keep::WorldPlace);
    shore.view = &object.Add<MeshView>();
    shore.view->SetMesh(shore.mesh);
    shore.view->SetMaterial(shore.material);
    if (const Ref<TilemapRenderer> renderer = tilemap.Find<TilemapRenderer>()) {
        // The mesh takes over the sorting of the tile map, to be drawn where its tiles were.
        shore.view->SetSortingLayer(renderer->GetSortingLayer());
        shore.view->SetSortingOrder(renderer->SortingOrder());
    }
    meshes.push_back(std::move(shore));
}

void TiledShore::MeshesClear() {
    // The meshes and materials are owned by the list taken here and are released with it after the
    // loop. A view may already be gone by then.
    for (const ShoreMesh& shore : std::exchange(meshes, {})) {
        if (shore.view) shore.view->GetObject().Destroy();
    }
}

void TiledShorePart::Describe(TypeBuilder<TiledShorePart>& type) {
    type.Name("Tolvar.SDK.Tilemaps.TiledShorePart")
        .Base<Component>()
        .Field("mode", &TiledShorePart::mode)
        .Field("shoreRenderer", &TiledShorePart::shoreRenderer);
}

void TiledShorePart::Init(Cell3 position, Tilemap& tilemap) {
    if (mode == Mode::Tile) {
        TiledShore::Add(tilemap, position);
        GetObject().Destroy();
    } else if (shoreRenderer) {
        SceneObject& loose = shoreRenderer->GetObject();
        // The sprite and its placement must be read before the object is destroyed below.
        TiledShore::Add(tilemap, shoreRenderer->GetSprite(), loose.Position(), loose.ToWorld());
        loose.Destroy();
    }
}

}  // namespace Tolvar::SDK
