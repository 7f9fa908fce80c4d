/*
 * Runs once at start: it reads the tile map into an array of ones for water and zeros for the
 * rest, blurs it, and hands the resulting mask and a covering mesh to the view. Array, mask and
 * mesh all use the same cell area.
 */
#include "game/scenery/Shoreline.h"

#include <algorithm>

#include "engine/drawing/Material.h"
#include "engine/drawing/MeshView.h"
#include "engine/tiles/CellMask.h"
#include "engine/tiles/Tilemap.h"

namespace Game {

void Shoreline::Describe(TypeBuilder<Shoreline>& type) {
    type.Name("Game.Shoreline").Base<Component>().Field("water", &Shoreline::water);
}

void Shoreline::OnStart() {
    const Ref<Tilemap> tilemap = Find<Tilemap>();
    CellBox area = tilemap->CellBounds();
    // One layer is enough for a flat mask, and it lets a cell's x and y serve as its pixel.
    area.size.z = 1;
    if (area.Count() == 0) return;

    std::vector<float> cells(area.Count());
    for (size_t i = 0; i < cells.size(); ++i) cells[i] = tilemap->GetTile(area.CellAt(i)) == water.Get() ? 1 : 0;
    // The wide blur starts from the narrow one.
    const std::vector<float> narrow = CellMask::Blur(cells, area.size, 2), wide = CellMask::Blur(narrow, area.size, 10);
    Gpu::Pixels pixels(area.size.x, area.size.y);
    for (size_t i = 0; i < cells.size(); ++i) {
        // The area may start at negative cells: with a start of -5, cell -3 becomes pixel 2.
        const Cell3 pixel = area.CellAt(i) - area.position;
        pixels.Set(pixel.x, pixel.y, ToColor8({narrow[i], wide[i], 0, 1}));
    }
    mask = MakeOwned<Texture>(Gpu::Texture(pixels));
    mesh = MakeOwned<Mesh>();
    const Vec3 corner = tilemap->CellToWorld(area.position);
    MeshView& view = *Find<MeshView>();
    // A material without this value, or with zero, has no beaches. The green limit then rises from
    // 34 to 255.
    const Gpu::ShaderValue* const beach = view.GetMaterial()->Values().Find(Gpu::ShaderValue::Name("beach"));
    const bool hasBeaches = beach != nullptr && beach->numbers[0] > 0;
    // From these values on, the shader draws sand.
    CellMask::Cover(*mesh, pixels, corner, {44, static_cast<uint8_t>(hasBeaches ? 34 : 255), 0, 0});

    view.SetMesh(mesh);
    view.Values().Set(Gpu::ShaderValue::Name("waterMask"), mask);
    view.Values().Set({Gpu::ShaderValue::Name("waterMaskCorner"), corner});
}

}  // namespace Game
