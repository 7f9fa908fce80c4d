#include "game/scenery/Shoreline.h"

#include <algorithm>

#include "engine/tiles/TilemapRenderer.h"

namespace Game {

namespace {

/// Blurs the rows of a picture with binomial weights that reach `radius` pixels, and returns it transposed.
std::vector<float> BlurRowsAndTranspose(std::vector<float> picture, int width, int height, int radius) {
    std::vector<float> transposed(picture.size());
    float* const out = transposed.data();
    for (int y = 0; y < height; ++y) {
        float* const row = picture.data() + y * width;
        for (int pass = 0; pass < radius; ++pass) {
            float before = row[0];
            for (int x = 0; x < width; ++x) {
                const float own = row[x], after = x + 1 < width ? row[x + 1] : own;
                row[x] = (before + 2 * own + after) / 4;
                before = own;
            }
        }
        for (int x = 0; x < width; ++x) out[x * height + y] = row[x];
    }
    return transposed;
}

std::vector<float> Blur(const std::vector<float>& picture, Cell3 size, int radius) {
    return BlurRowsAndTranspose(BlurRowsAndTranspose(picture, size.x, size.y, radius), size.y, size.x, radius);
}

}  // namespace

void Shoreline::Describe(TypeBuilder<Shoreline>& type) {
    type.Name("Game.Shoreline").Base<Component>().Field("water", &Shoreline::water);
}

void Shoreline::OnStart() {
    const Ref<Tilemap> tilemap = Find<Tilemap>();
    CellBox area = tilemap->CellBounds();
    area.size.z = 1;
    if (area.Count() == 0) return;

    std::vector<float> cells(area.Count());
    for (size_t i = 0; i < cells.size(); ++i) cells[i] = tilemap->GetTile(area.CellAt(i)) == water.Get() ? 1 : 0;
    const std::vector<float> narrow = Blur(cells, area.size, 2), wide = Blur(narrow, area.size, 10);
    Gpu::Pixels pixels(area.size.x, area.size.y);
    for (size_t i = 0; i < cells.size(); ++i) {
        const Cell3 pixel = area.CellAt(i) - area.position;
        pixels.Set(pixel.x, pixel.y, ToColor8({narrow[i], wide[i], 0, 1}));
    }
    mask = MakeOwned<Texture>(Gpu::Texture(pixels));

    ShaderValues& values = Find<TilemapRenderer>()->Values();
    values.Set(Gpu::ShaderValue::Name("waterMask"), mask);
    values.Set({Gpu::ShaderValue::Name("waterMaskCorner"), tilemap->CellToWorld(area.position)});
}

}  // namespace Game
