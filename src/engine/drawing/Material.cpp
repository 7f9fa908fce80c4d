/*
 * Turns a material's fields into the paint that a pass draws with. OnFilled copies a file's named
 * numbers and textures into the shader values, and Paint joins these with the shader, the blend
 * and a texture. The shader is looked up by name when a paint is first needed; SetShader drops the
 * pointer so that the next paint looks up the new name.
 */
#include "engine/drawing/Material.h"

#include <algorithm>

#include "engine/drawing/Sortable.h"
#include "engine/drawing/Texture.h"
#include "engine/gpu/Shader.h"
#include "engine/types/Type.h"

namespace Engine {

void Material::Describe(TypeBuilder<Material>& type) {
    type.Name("Material")
        .Base<Asset>()
        .Field("shader", &Material::shaderName)
        .Field("texture", &Material::texture)
        .Field("queue", &Material::queue)
        .Field("sourceBlend", &Material::sourceBlend)
        .Field("destinationBlend", &Material::destinationBlend)
        .Field("numbers", &Material::numbers)
        .Field("textures", &Material::textures);
}

void Material::OnFilled() {
    for (const auto& [name, parts] : numbers) {
        Gpu::ShaderValue value(Gpu::ShaderValue::Name(name), 0.0f);
        // Parts beyond the size of the value's array are dropped.
        std::copy_n(parts.begin(), std::min(parts.size(), value.numbers.size()), value.numbers.begin());
        values.Set(value);
    }
    // Textures come after the numbers, so a name in both maps ends up as a texture.
    for (const auto& [name, picture] : textures) values.Set(Gpu::ShaderValue::Name(name), picture);
    Sortable::SortAnew();
}

void Material::SetQueue(int newQueue) {
    queue = newQueue;
    Sortable::SortAnew();
}

void Material::SetShader(std::string name) {
    shaderName = std::move(name);
    shader = nullptr;
}

void Material::SetBlend(Gpu::Blend blend) {
    sourceBlend = blend.source;
    destinationBlend = blend.destination;
}

Gpu::Paint Material::Paint(const Gpu::Texture* ofDrawable) const {
    static const Gpu::Texture Nothing;  // a destroyed texture draws nothing, not white
    if (shader == nullptr) shader = &Gpu::Shader::Find(shaderName);
    const Gpu::Texture* const own = texture ? &texture->Picture() : texture.Id() != 0 ? &Nothing : nullptr;
    return {.texture = ofDrawable != nullptr ? ofDrawable : own,
            .shader = shader,
            .values = values.ForCard(),
            .blend = Blend()};
}

}  // namespace Engine
