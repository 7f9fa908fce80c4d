#pragma once

#include "core/Core.h"
#include "engine/drawing/Drawable.h"
#include "engine/drawing/Texture.h"
#include "engine/objects/Owned.h"
#include "engine/tiles/Tilemap.h"

namespace Tolvar::SDK {

/// Turns an overlay's tile map into a texture, from which `shaders/fog.glsl` draws soft clouds in place of the tiles.
///
/// The texture has one pixel for each cell. Its red channel is the opacity of the cell's tiles on all levels together.
class FogMask final : public Component {
public:
    static void Describe(TypeBuilder<FogMask>& type);

    /// Returns the mask, or null before anything has been painted.
    Ref<Texture> Mask() const { return mask; }

    void OnViewUpdate() override;

private:
    Ref<Tilemap> tilemap;
    std::vector<Ref<Drawable>> targets;  // These get the shader values "fogMask" and "fogMaskCorner".

    Owned<Texture> mask;
    uint64_t builtVersion = 0;
};

}  // namespace Tolvar::SDK
