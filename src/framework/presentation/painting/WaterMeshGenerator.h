#pragma once

#include "engine/scene/Component.h"
#include "presentation/painting/IPaintedTextureProvider.h"

namespace Tolvar::SDK {

/// Gives the mesh of a water its painted texture, which tells the shader what is where.
class WaterMeshGenerator final : public Component {
public:
    static void Describe(TypeBuilder<WaterMeshGenerator>& type);

    Ref<IPaintedTextureProvider> Provider() const { return textureProvider; }
    Ref<Texture> GetTexture() const { return textureProvider ? textureProvider->GetTexture() : nullptr; }
    void SendToShader();
    /// Only says that it can't: meshes come from files.
    void UpdateMesh();

    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateIfUsed(Ref<Texture> changed);

    Ref<IPaintedTextureProvider> textureProvider;
    bool autoUpdate = true;
};

}  // namespace Tolvar::SDK
