#include "engine/drawing/Texture.h"

#include "engine/drawing/Material.h"
#include "engine/files/Files.h"
#include "engine/types/Type.h"

namespace Engine {

void Texture::Describe(TypeBuilder<Texture>& type) { type.Name("Texture").Base<Asset>(); }

// Mipmaps are needed because the map is seen at many zoom levels.
Texture::Texture(const std::string& path)
    : picture(Gpu::Texture::FromFile(Files::ReadBytes(path), {.mipmaps = true})) {}

void Texture::Draw(const Texture& source, const Material& material, const Rectangle& uv) {
    Gpu::Pass({.target = &picture}).Draw(material.Paint(&source.picture), picture.Area(), uv);
}

}  // namespace Engine
