/*
 * Rebuilds the fog mask and its mesh when the tile map's version changes. The opacities of the
 * tiles are summed per column of cells, blurred and written to the red channel, and the same
 * pixels decide the shape of the mesh. While the size stays the same, the existing texture is
 * overwritten. A new size creates a new texture and hands it to the targets.
 */
#include "land/overlays/FogMask.h"

#include <algorithm>

#include "engine/gpu/Pixels.h"
#include "engine/gpu/Shader.h"
#include "engine/tiles/CellMask.h"
#include "engine/types/TypeBuilder.h"

namespace Tolvar::SDK {

namespace {

// The puffs are drawn once into a texture. Computing them for each pixel in each frame would take most of the time of a
// foggy view.
Owned<Texture> DrawPuffs() {
    constexpr int Side = 512;
    Gpu::Texture picture(Side, Side, {.wrap = Gpu::Wrap::Repeat});
    Gpu::Pass({.target = &picture}).Draw({.shader = &Gpu::Shader::Find("puffs")}, picture.Area());
    return MakeOwned<Texture>(std::move(picture));
}

}  // namespace

void FogMask::Describe(TypeBuilder<FogMask>& type) {
    type.Name("FogMask").Base<Component>().Field("tilemap", &FogMask::tilemap).Field("targets", &FogMask::targets);
}

void FogMask::OnViewUpdate() {
    // The exchange stores the new version while the old one is compared, so an unchanged tile map
    // costs no rebuild.
    if (!tilemap || std::exchange(builtVersion, tilemap->Version()) == tilemap->Version()) return;
    const CellBox& area = tilemap->CellBounds();
    if (area.Count() == 0) return;

    std::vector<float> density(static_cast<size_t>(area.size.x) * static_cast<size_t>(area.size.y));
    for (const Cell3 cell : tilemap->UsedCells()) {
        const Cell3 place = cell - area.position;
        // The index leaves out z, so tiles on different levels add up in one pixel. Two tiles of
        // opacity 0.6 give 1.2, which is capped at 1.
        float& here = density[static_cast<size_t>(place.x + place.y * area.size.x)];
        here = std::min(here + tilemap->GetColor(cell).a, 1.0f);
    }
    density = CellMask::Blur(density, area.size, 1);
    Gpu::Pixels pixels(area.size.x, area.size.y, Gpu::PixelFormat::Rgba8, {0, 0, 0, 255});
    // Each pixel has four bytes, and red is the first. Adding 0.5 rounds to the nearest value: a
    // density of 0.5 becomes 128.
    for (size_t i = 0; i < density.size(); ++i) pixels.bytes[i * 4] = static_cast<uint8_t>(density[i] * 255 + 0.5f);

    const Vec3 corner = tilemap->CellToWorld(area.position);
    if (!mesh) mesh = MakeOwned<Mesh>();
    CellMask::Cover(*mesh, pixels, corner, {0, 0, 0, 0});
    // The targets already hold this texture, so new contents reach them without setting it again.
    if (mask && mask->Width() == pixels.width && mask->Height() == pixels.height) return mask->Picture().Write(pixels);

    mask = MakeOwned<Texture>(Gpu::Texture(pixels));
    if (!puffs) puffs = DrawPuffs();
    for (const Ref<MeshView>& target : targets) {
        target->SetMesh(mesh);
        target->Values().Set(Gpu::ShaderValue::Name("fogMask"), mask);
        target->Values().Set({Gpu::ShaderValue::Name("fogMaskCorner"), corner});
        target->Values().Set(Gpu::ShaderValue::Name("fogPuffs"), puffs);
    }
}

}  // namespace Tolvar::SDK
