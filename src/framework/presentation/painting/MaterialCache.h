#pragma once

#include <string>

#include "core/Core.h"
#include "engine/drawing/Material.h"
#include "engine/objects/Owned.h"

namespace Tolvar::SDK {

/// One material for drawing pictures into others with a certain shader, made when it is first needed.
class MaterialCache {
public:
    explicit MaterialCache(std::string shaderPath) : path(std::move(shaderPath)) {}

    /// The same one for every caller, set to these factors.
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
