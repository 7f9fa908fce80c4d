/*
 * Builds the material on the first Get and hands out the same one until Dispose, so each Get
 * changes the blend factors for everyone who still holds the reference.
 */
#include "presentation/painting/MaterialCache.h"

namespace Tolvar::SDK {

Material& MaterialCache::Get(Gpu::BlendFactor source, Gpu::BlendFactor destination) {
    if (!material) material = Create(path);
    material->SetBlend({source, destination});
    return *material;
}

Owned<Material> MaterialCache::Create(const std::string& shaderPath, Gpu::BlendFactor source,
                                      Gpu::BlendFactor destination) {
    Owned<Material> made = MakeOwned<Material>();
    made->SetShader(shaderPath);
    made->SetBlend({source, destination});
    return made;
}

}  // namespace Tolvar::SDK
