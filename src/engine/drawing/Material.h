#pragma once

#include <map>
#include <string>

#include "engine/assets/Asset.h"
#include "engine/drawing/ShaderValues.h"
#include "engine/gpu/Pass.h"

namespace Engine {

/// A named shader and its values. Materials are shared: to change one object only, copy the material or use
/// Drawable::Values.
class Material final : public Asset {
public:
    static void Describe(TypeBuilder<Material>& type);

    /// Later queues are drawn over earlier ones of the same layer and order.
    int Queue() const { return queue; }
    void SetQueue(int newQueue);
    const std::string& ShaderName() const { return shaderName; }
    void SetShader(std::string name);
    Gpu::Blend Blend() const { return {sourceBlend, destinationBlend}; }
    void SetBlend(Gpu::Blend blend);
    /// Returns the texture for drawables without their own, such as meshes. None means white.
    Ref<Texture> GetTexture() const { return texture; }
    void SetTexture(Ref<Texture> newTexture) { texture = newTexture; }
    ShaderValues& Values() { return values; }
    const ShaderValues& Values() const { return values; }

    Gpu::Paint Paint(const Gpu::Texture* ofDrawable = nullptr) const;

    void OnFilled() override;

private:
    std::string shaderName = "sprite";
    mutable Gpu::Shader* shader = nullptr;  // looked up on first use
    Ref<Texture> texture;
    ShaderValues values;
    Gpu::BlendFactor sourceBlend = Gpu::NormalBlend.source, destinationBlend = Gpu::NormalBlend.destination;
    int queue = 0;

    // The values as files hold them.
    std::map<std::string, std::vector<float>> numbers;
    std::map<std::string, Ref<Texture>> textures;
};

}  // namespace Engine
