#pragma once

#include <string>

#include "core/Core.h"
#include "engine/drawing/Material.h"
#include "engine/objects/Owned.h"

namespace Tolvar::SDK {

/// Lazily creates and keeps one material with a given shader, for drawing textures into other textures.
class MaterialCache {
public:
    explicit MaterialCache(std::string shaderPath) : path(std::move(shaderPath)) {}

    /// Returns the shared material after setting its blend factors.
    Material& Get(Gpu::BlendFactor source = Gpu::NormalBlend.source,
                  Gpu::BlendFactor destination = Gpu::NormalBlend.destination);
    void Dispose() { material = {}; }

    static Owned<Material> Create(const std::string& shaderPath, Gpu::BlendFactor source = Gpu::NormalBlend.source,
                                  Gpu::BlendFactor destination = Gpu::NormalBlend.destination);

private:
    std::string path;
    Owned<Material> material;
};

}  // namespace Tolvar::SDK
