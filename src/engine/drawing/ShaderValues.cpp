/*
 * Stores shader values by name. A texture is held twice: as a reference in `pictures` and as an
 * entry in `values` whose pointer ForCard fills in. Each picture must have an entry of its name,
 * because ForCard writes to the one it finds.
 */
#include "engine/drawing/ShaderValues.h"

#include <algorithm>

#include "engine/drawing/Texture.h"

namespace Engine {

void ShaderValues::Set(const Gpu::ShaderValue& value) {
    // A picture left under this name would overwrite the new value's texture in the next ForCard.
    std::erase_if(pictures, [&](const Picture& picture) { return picture.name == value.name; });
    const auto old = std::ranges::find(values, value.name, &Gpu::ShaderValue::name);
    if (old != values.end()) {
        *old = value;
    } else {
        values.push_back(value);
    }
}

void ShaderValues::Set(int name, Ref<Texture> texture) {
    // Must come before the push_back, since this Set erases pictures of the same name.
    Set({name, static_cast<const Gpu::Texture*>(nullptr)});
    pictures.push_back({name, texture});
}

const Gpu::ShaderValue* ShaderValues::Find(int name) const {
    const auto all = ForCard();
    const auto found = std::ranges::find(all, name, &Gpu::ShaderValue::name);
    return found != all.end() ? &*found : nullptr;
}

void ShaderValues::Clear() {
    values.clear();
    pictures.clear();
}

std::vector<Ref<Texture>> ShaderValues::Textures() const {
    std::vector<Ref<Texture>> textures;
    for (const Picture& picture : pictures) textures.push_back(picture.texture);
    return textures;
}

std::span<const Gpu::ShaderValue> ShaderValues::ForCard() const {
    // The pointers are renewed at each call, because a texture may have been destroyed since the
    // last one.
    for (const Picture& picture : pictures) {
        std::ranges::find(values, picture.name, &Gpu::ShaderValue::name)->texture =
            picture.texture ? &picture.texture->Picture() : nullptr;
    }
    return values;
}

}  // namespace Engine
