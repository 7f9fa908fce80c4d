#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/assets/AssetReference.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A reference to a deliverable texture that has an identity, so that it can be one of a material's owners.
class AssetReferenceTexture final : public Counted, public AssetReference<Texture> {
public:
    explicit AssetReferenceTexture(std::string id) : AssetReference(std::move(id)) {}
};

/// Replaces the main textures of materials with delivered ones. A material gets its original texture back when the
/// last of its owners lets go.
class TextureSwapUtility {
public:
    using Reference = Shared<AssetReferenceTexture>;
    using CompleteDelegate = Action<bool>;

    /// Loads the texture, puts it into the material, and reports to `onComplete` whether that worked. If `swapTo` is
    /// loaded or loading already, it only reports success.
    static void SwapTextureInMaterial(Ref<Material> material, Reference swapTo, CompleteDelegate onComplete = {});
    /// Does nothing unless `swapTo` is loaded or loading.
    static void ReleaseTexture(const Ref<Material>& material, const Reference& swapTo);
    static void Reset() { modifiedMaterials.clear(); }

private:
    struct MaterialInfo {
        Ref<Material> material;
        Ref<Texture> OriginalTexture;
        std::vector<Reference> Owners;
    };
    enum class Use { Begins, Ends };

    static Routine<bool> Swap(Ref<Material> material, Reference swapTo);
    static void UpdateInfo(Material& material, const Reference& swapTo, Use use);

    static inline std::vector<MaterialInfo> modifiedMaterials;
};

/// Shows a delivered texture in a material while it is enabled.
class TextureSwapper final : public Component {
public:
    static void Describe(TypeBuilder<TextureSwapper>& type);

    void OnCreate() override { swapTo = MakeShared<AssetReferenceTexture>(key); }
    void OnEnable() override { TextureSwapUtility::SwapTextureInMaterial(material, swapTo); }
    void OnDisable() override { TextureSwapUtility::ReleaseTexture(material, swapTo); }

private:
    Ref<Material> material;
    std::string key;
    TextureSwapUtility::Reference swapTo;
};

}  // namespace Tolvar::SDK
