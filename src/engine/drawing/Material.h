#pragma once

#include <map>
#include <string>

#include "engine/assets/Asset.h"
#include "engine/drawing/ShaderValues.h"
#include "engine/gpu/Pass.h"

namespace Engine {

/// How a surface is painted: a shader by name with its values. Objects share it; who changes it for one alone makes a
/// copy, or gives that one values of its own.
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
    /// What it paints where the drawable has no picture of its own, as meshes; none: plain white.
    Ref<Texture> GetTexture() const { return texture; }
    void SetTexture(Ref<Texture> newTexture) { texture = newTexture; }
    ShaderValues& Values() { return values; }
    const ShaderValues& Values() const { return values; }

    Gpu::Paint Paint(const Gpu::Texture* ofDrawable = nullptr) const;

    void OnFilled() override;

private:
    std::string shaderName = "sprite";
    mutable Gpu::Shader* shader = nullptr;  // found when first painted with
    Ref<Texture> texture;
    ShaderValues values;
    Gpu::BlendFactor sourceBlend = Gpu::NormalBlend.source, destinationBlend = Gpu::NormalBlend.destination;
    int queue = 0;

    // The values as files hold them.
    std::map<std::string, std::vector<float>> numbers;
    std::map<std::string, Ref<Texture>> textures;
};

}  // namespace Engine
