#pragma once

#include <span>
#include <vector>

#include "engine/gpu/ShaderValue.h"
#include "engine/objects/Ref.h"

namespace Engine {

class Texture;

/// Named values for shaders: those of a material, of one drawable alone, or of the whole picture.
/// `Gpu::ShaderValue::Name` gives the number of a name.
class ShaderValues {
public:
    void Set(const Gpu::ShaderValue& value);
    /// Sets a texture. If it is destroyed later, the shader gets white.
    void Set(int name, Ref<Texture> texture);
    const Gpu::ShaderValue* Find(int name) const;
    void Clear();
    std::vector<Ref<Texture>> Textures() const;

    /// Returns the values for a `Gpu::Pass`. The span is valid until the next change.
    std::span<const Gpu::ShaderValue> ForCard() const;

private:
    struct Picture {
        int name;
        Ref<Texture> texture;
    };

    mutable std::vector<Gpu::ShaderValue> values;
    std::vector<Picture> pictures;
};

}  // namespace Engine
