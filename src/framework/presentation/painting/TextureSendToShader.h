#pragma once

#include <optional>
#include <string>

#include "engine/drawing/Drawable.h"
#include "presentation/painting/ITexturePainterTarget.h"

namespace Tolvar::SDK {

/// Passes a painter's texture and its world-to-texture matrix to shaders, either for one drawable or as global values.
class TextureSendToShader final : public ITexturePainterTarget {
public:
    static void Describe(TypeBuilder<TextureSendToShader>& type);

    void Init(IPaintedTextureProvider& painter) override;
    void DeInit(IPaintedTextureProvider& painter) override;

    void Apply(Ref<Texture> texture, const std::optional<Matrix4>& matrix = {}) const;
    void ApplyCurrent() const;
    /// Returns the matrix. One texture pixel is one local unit of the painter's object, which is at the texture's
    /// centre.
    std::optional<Matrix4> CalculateMatrix() const;
    bool GotMatrix() const { return !MatrixProperty.empty(); }

    Ref<Drawable> OptionalTarget;
    std::string TextureProperty = "_PainterTexture";
    std::string MatrixProperty = "_PainterTransform";  // empty: no matrix

private:
    Ref<IPaintedTextureProvider> owner;
};

}  // namespace Tolvar::SDK
