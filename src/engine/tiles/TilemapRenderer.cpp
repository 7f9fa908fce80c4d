/*
 * Draws the tiles of the `Tilemap` on the same object, either as one mesh or as a separate
 * drawable for each tile. Before a view is drawn, `OnViewUpdate` compares the map's counters and
 * the clock with those of the last build and calls `Rebuild` when something differs. That sorts
 * the cells if needed, turns each into a quad through `QuadOf`, and hands the quads to
 * `BuildChunk` or `BuildViews`. While quads are made, sprites without a picture and the time of
 * the next animation frame are noted, and these decide when to build again.
 */
#include "engine/tiles/TilemapRenderer.h"

#include <algorithm>

#include "engine/objects/ReusedList.h"
#include "engine/tiles/SpriteArea.h"
#include "engine/time/Time.h"

namespace Engine {

namespace {

// Two triangles over corners listed as bottom left, bottom right, top right and top left, the
// order in which `QuadOf` writes them.
constexpr uint32_t TileIndices[] = {0, 1, 2, 0, 2, 3};

Bounds BoundsOfVertices(std::span<const Gpu::Vertex> vertices) {
    if (vertices.empty()) return {};
    Vec3 low = vertices[0].position, high = low;
    for (const Gpu::Vertex& vertex : vertices) {
        const Vec3 p = vertex.position;
        low = {p.x < low.x ? p.x : low.x, p.y < low.y ? p.y : low.y, p.z < low.z ? p.z : low.z};
        high = {p.x > high.x ? p.x : high.x, p.y > high.y ? p.y : high.y, p.z > high.z ? p.z : high.z};
    }
    // Bounds are given as centre and full size.
    return {(low + high) * 0.5f, high - low};
}

}  // namespace

/// Gives one tile a place of its own in the order of drawing.
class TilemapRenderer::TileView final : public Drawable {
public:
    void Show(TilemapRenderer& newOwner, const Quad& newQuad) {
        owner = &newOwner;
        quad = newQuad;
        bounds = BoundsOfVertices(quad.corners);
        SetMaterial(owner->GetMaterial());
        SetSortingLayer(owner->GetSortingLayer());
        SetSortingOrder(owner->SortingOrder());
    }

    Bounds WorldBounds() const override { return owner ? bounds.Through(owner->GetObject().ToWorld()) : Bounds{}; }

    void Draw(Gpu::Pass& pass, const Camera&) override {
        if (!owner || !owner->tilemap || !quad.texture) return;
        std::array<Gpu::Vertex, 4> corners = quad.corners;
        // The corners are in the space of the tile map, not of this tile's object, so it is the
        // owner's transform that applies.
        for (Gpu::Vertex& corner : corners) corner.position = owner->GetObject().ToWorld().Point(corner.position);
        Gpu::Paint paint = owner->Paint(&quad.texture->Picture());
        paint.color = owner->tilemap->GetColor();
        pass.Draw(paint, corners, TileIndices);
    }

private:
    Ref<TilemapRenderer> owner;
    Quad quad;
    Bounds bounds;
};

void TilemapRenderer::Describe(TypeBuilder<TilemapRenderer>& type) {
    type.Name("TilemapRenderer")
        .Base<Drawable>()
        .Field("mode", &TilemapRenderer::mode)
        .Field("sortOrder", &TilemapRenderer::sortOrder);
}

void TilemapRenderer::SetMode(Mode newMode) {
    mode = newMode;
    // The version of a tile map starts at 1 and grows, so 0 never matches and forces a rebuild.
    builtVersion = 0;
}

void TilemapRenderer::CopySettings(const TilemapRenderer& source) {
    SetMode(source.mode);
    sortOrder = source.sortOrder;
    // `SetMode` has already forced a rebuild; this makes it sort the cells anew for the copied
    // order as well.
    sortedVersion = 0;
    SetMaterial(source.GetMaterial());
    SetSortingLayer(source.GetSortingLayer());
    SetSortingOrder(source.SortingOrder());
}

void TilemapRenderer::OnEnable() {
    Drawable::OnEnable();
    tilemap = Find<Tilemap>();
    builtVersion = sortedVersion = 0;
}

void TilemapRenderer::OnViewUpdate() {
    if (tilemap && IsOutdated()) Rebuild();
}

void TilemapRenderer::OnDisable() {
    Drawable::OnDisable();
    DestroyViews();
}

// Needs a tile map, which the caller checks. Besides a new version, a rebuild is due when an
// animation frame ends, when a sprite that had no picture has got one, or when the texture of a
// run is gone.
bool TilemapRenderer::IsOutdated() const {
    if (builtVersion != tilemap->Version() || Time::Now() >= nextFrameTime) return true;
    return std::ranges::any_of(waiting, [](const Ref<Sprite>& sprite) { return sprite && sprite->Picture(); }) ||
           std::ranges::any_of(runs, [](const Run& run) { return !run.texture; });
}

void TilemapRenderer::Rebuild() {
    builtVersion = tilemap->Version();
    // Sorting is skipped when tiles were only swapped or recoloured, since the set of cells is
    // then unchanged.
    if (std::exchange(sortedVersion, tilemap->CellsVersion()) != tilemap->CellsVersion()) SortCells();
    // Without animated tiles this stays infinite and time alone causes no rebuild. `CurrentSprite`
    // lowers it to the earliest frame change.
    nextFrameTime = std::numeric_limits<double>::infinity();
    waiting.clear();
    runs.clear();
    if (mode == Mode::Chunk) {
        // Removes views left over from the other mode. In that mode, in turn, `runs` stays empty
        // and `Draw` has nothing to do.
        DestroyViews();
        BuildChunk();
    } else {
        BuildViews();
    }
    SortAnew();
}

void TilemapRenderer::SortCells() {
    const bool fromRight = sortOrder == SortOrder::BottomRight || sortOrder == SortOrder::TopRight;
    const bool fromTop = sortOrder == SortOrder::TopLeft || sortOrder == SortOrder::TopRight;
    cells = tilemap->UsedCells();
    std::sort(cells.data(), cells.data() + cells.size(), [&](Cell3 a, Cell3 b) {
        // Lower layers come first whatever the sort order, which affects only y and x.
        if (a.z != b.z) return a.z < b.z;
        if (a.y != b.y) return fromTop ? a.y > b.y : a.y < b.y;
        return fromRight ? a.x > b.x : a.x < b.x;
    });
}

Ref<Sprite> TilemapRenderer::CurrentSprite(const TileData& data) {
    const double rate = tilemap->AnimationFrameRate() * data.animationSpeed;
    // Written as a negation so that a rate that is not a number also shows the still sprite.
    if (data.frames.empty() || !(rate > 0)) return data.sprite;
    // At 4 frames per second and time 2.6 this is frame 10, which ends at 11 / 4 = 2.75. With 3
    // frames in the loop, the sprite at index 1 is shown.
    const double frame = std::floor(Time::Now() * rate);
    nextFrameTime = std::min(nextFrameTime, (frame + 1) / rate);
    return data.frames[static_cast<size_t>(frame) % data.frames.size()];
}

TilemapRenderer::Quad TilemapRenderer::QuadOf(Cell3 position) {
    const TileData& data = tilemap->GetData(position);
    const Ref<Sprite> sprite = CurrentSprite(data);
    if (!sprite) return {};
    Quad quad{{}, sprite->Picture()};
    if (!quad.texture) {
        // Many cells may share a sprite, so it is listed once. The quad goes back without a
        // texture, which makes both builders leave the cell out.
        if (std::ranges::find(waiting, sprite) == waiting.end()) waiting.push_back(sprite);
        return quad;
    }
    const Rectangle area = LocalAreaOf(*sprite), uv = sprite->Uv();
    const Quaternion turn = tilemap->Orientation();
    // Only this corner is transformed as a point. The two edges are directions, so the tile's
    // shift enters once.
    const Vec3 first = tilemap->AnchorOf(position) + turn * data.transform.Point({area.Left(), area.Bottom(), 0});
    const Vec3 across = turn * data.transform.Direction({area.size.x, 0, 0});
    const Vec3 up = turn * data.transform.Direction({0, area.size.y, 0});
    const Color8 color = ToColor8(data.color);
    quad.corners = {{{first, color, {uv.Left(), uv.Bottom()}},
                     {first + across, color, {uv.Right(), uv.Bottom()}},
                     {first + across + up, color, {uv.Right(), uv.Top()}},
                     {first + up, color, {uv.Left(), uv.Top()}}}};
    return quad;
}

void TilemapRenderer::BuildChunk() {
    ReusedList<Gpu::Vertex> vertices;
    ReusedList<uint32_t> indices;
    vertices.reserve(cells.size() * 4);
    indices.reserve(cells.size() * 6);
    for (const Cell3 position : cells) {
        const Quad quad = QuadOf(position);
        if (!quad.texture) continue;
        // Only neighbours in the sorted order share a run, as merging others would change which
        // tile is drawn on top. Textures A, A, B, A give three runs.
        if (runs.empty() || runs.back().texture != quad.texture) {
            runs.push_back({quad.texture, static_cast<int>(indices.size()), 0});
        }
        runs.back().indexCount += 6;
        const auto first = static_cast<uint32_t>(vertices.size());
        // Each quad has 4 vertices, so the third one starts at 8 and adds 8, 9, 10, 8, 10, 11.
        for (const uint32_t index : TileIndices) indices.push_back(first + index);
        vertices.insert(vertices.end(), quad.corners.begin(), quad.corners.end());
    }
    bounds = BoundsOfVertices(vertices);
    mesh.FillWhenDrawn(vertices, indices);
}

void TilemapRenderer::BuildViews() {
    bounds = {};
    std::unordered_map<Cell3, Ref<SceneObject>> kept;
    for (const Cell3 position : cells) {
        const Quad quad = QuadOf(position);
        if (!quad.texture) continue;
        // Taking the view out of `views` means that what remains after the loop belongs to cells
        // no longer shown, and `DestroyViews` removes just those. An object that has been
        // destroyed elsewhere is null here and is created again.
        const auto old = views.extract(position);
        SceneObject& object = old && old.mapped() ? *old.mapped() : SceneObject::Create("tile", &GetObject());
        object.SetLayer(GetObject().Layer());
        object.SetLocalPosition(tilemap->AnchorOf(position));
        object.FindOrAdd<TileView>().Show(*this, quad);
        kept.emplace(position, &object);
    }
    DestroyViews();
    views = std::move(kept);
}

void TilemapRenderer::DestroyViews() {
    for (const auto& [position, object] : std::exchange(views, {})) {
        if (!object) continue;
        // This frame's destruction step may be over already, and the tile must not be drawn once more.
        object->SetActive(false);
        object->Destroy();
    }
}

void TilemapRenderer::Draw(Gpu::Pass& pass, const Camera&) {
    if (!tilemap) return;
    for (const Run& run : runs) {
        // A texture can go away after the build. Its run is passed over, and `IsOutdated` asks for
        // a rebuild.
        if (!run.texture) continue;
        Gpu::Paint paint = Paint(&run.texture->Picture());
        paint.color = tilemap->GetColor();
        pass.Draw(paint, mesh, GetObject().ToWorld(), run.firstIndex, run.indexCount);
    }
}

}  // namespace Engine
