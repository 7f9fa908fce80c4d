#pragma once

#include "core/Core.h"
#include "engine/drawing/MeshView.h"
#include "engine/drawing/Texture.h"
#include "engine/objects/Owned.h"
#include "engine/tiles/Tilemap.h"

namespace Tolvar::SDK {

/// Turns an overlay's tile map into a texture, from which `shaders/fog.glsl` draws soft clouds in place of the tiles.
///
/// The texture has one pixel for each cell. Its red channel is the opacity of the cell's tiles on all levels together,
/// slightly blurred.
/// The clouds are drawn on a mesh that covers only the cells in and near the fog.
class FogMask final : public Component {
public:
    static void Describe(TypeBuilder<FogMask>& type);

    /// Returns the mask, or null before anything has been painted.
    Ref<Texture> Mask() const { return mask; }

    void OnViewUpdate() override;

private:
    Ref<Tilemap> tilemap;
    std::vector<Ref<MeshView>> targets;  // These get the mesh and the shader values.

    Owned<Texture> mask, puffs;
    Owned<Mesh> mesh;
    uint64_t builtVersion = 0;
};

}  // namespace Tolvar::SDK
