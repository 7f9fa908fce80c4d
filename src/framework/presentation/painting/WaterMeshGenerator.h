#pragma once

#include "engine/scene/Component.h"
#include "presentation/painting/IPaintedTextureProvider.h"

namespace Tolvar::SDK {

/// Passes a painted control texture to the shader of a water mesh.
class WaterMeshGenerator final : public Component {
public:
    static void Describe(TypeBuilder<WaterMeshGenerator>& type);

    Ref<IPaintedTextureProvider> Provider() const { return textureProvider; }
    Ref<Texture> GetTexture() const { return textureProvider ? textureProvider->GetTexture() : nullptr; }
    void SendToShader();
    /// Only logs that meshes can't be generated; they are loaded from files.
    void UpdateMesh();

    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateIfUsed(Ref<Texture> changed);

    Ref<IPaintedTextureProvider> textureProvider;
    bool autoUpdate = true;
};

}  // namespace Tolvar::SDK
