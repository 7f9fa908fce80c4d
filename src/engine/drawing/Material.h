#pragma once

#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/gpu/Pass.h"

namespace Engine {

/// How a surface is painted: a shader by name with its values. Objects share it; who changes it for one alone makes a
/// copy, or gives that one values of its own.
class Material : public Asset {
public:
    static void Describe(TypeBuilder<Material>& type);

    /// Later queues are drawn over earlier ones of the same layer and order.
    int Queue() const { return queue; }
    void SetQueue(int newQueue) { queue = newQueue; }
    const std::string& ShaderName() const { return shaderName; }
    void SetShader(std::string name);
    Gpu::Blend Blend() const { return blend; }
    void SetBlend(Gpu::Blend newBlend) { blend = newBlend; }

    void Set(const Gpu::ShaderValue& value);
    const Gpu::ShaderValue* Find(int name) const;
    std::span<const Gpu::ShaderValue> Values() const { return values; }

    Gpu::Shader* Shader() const;

private:
    std::string shaderName = "sprite";
    std::vector<Gpu::ShaderValue> values;
    Gpu::Blend blend;
    int queue = 0;
    mutable Gpu::Shader* shader = nullptr;
};

}  // namespace Engine
