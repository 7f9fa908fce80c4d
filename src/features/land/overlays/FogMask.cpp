#include "land/overlays/FogMask.h"

#include <algorithm>

#include "engine/gpu/Pixels.h"
#include "engine/types/TypeBuilder.h"

namespace Tolvar::SDK {

void FogMask::Describe(TypeBuilder<FogMask>& type) {
    type.Name("FogMask").Base<Component>().Field("tilemap", &FogMask::tilemap).Field("targets", &FogMask::targets);
}

void FogMask::OnViewUpdate() {
    if (!tilemap || std::exchange(builtVersion, tilemap->Version()) == tilemap->Version()) return;
    const CellBox& area = tilemap->CellBounds();
    if (area.Count() == 0) return;

    Gpu::Pixels pixels(area.size.x, area.size.y, Gpu::PixelFormat::Rgba8, {0, 0, 0, 255});
    for (const Cell3 cell : tilemap->UsedCells()) {
        const Cell3 place = cell - area.position;
        uint8_t& red = pixels.bytes[static_cast<size_t>(place.x + place.y * area.size.x) * 4];
        red = static_cast<uint8_t>(std::min(red + tilemap->GetColor(cell).a * 255 + 0.5f, 255.0f));
    }
    if (mask && mask->Width() == pixels.width && mask->Height() == pixels.height) return mask->Picture().Write(pixels);

    mask = MakeOwned<Texture>(Gpu::Texture(pixels));
    for (const Ref<Drawable>& target : targets) {
        target->Values().Set(Gpu::ShaderValue::Name("fogMask"), mask);
        target->Values().Set({Gpu::ShaderValue::Name("fogMaskCorner"), tilemap->CellToWorld(area.position)});
    }
}

}  // namespace Tolvar::SDK
