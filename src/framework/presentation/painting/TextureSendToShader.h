#pragma once

#include <optional>
#include <string>

#include "engine/drawing/Drawable.h"
#include "presentation/painting/ITexturePainterTarget.h"

namespace Tolvar::SDK {

/// Hands a painter's texture to shaders, with a matrix that finds a point of the world in it: to one drawable, or to
/// all that have no value of that name.
class TextureSendToShader final : public ITexturePainterTarget {
public:
    static void Describe(TypeBuilder<TextureSendToShader>& type);

    void Init(IPaintedTextureProvider& painter) override;
    void DeInit(IPaintedTextureProvider& painter) override;

    void Apply(Ref<Texture> texture, const std::optional<Matrix4>& matrix = {}) const;
    void ApplyCurrent() const;
    /// One pixel of the texture is one unit of the painter's object, whose place is in its middle.
    std::optional<Matrix4> CalculateMatrix() const;
    bool GotMatrix() const { return !MatrixProperty.empty(); }

    Ref<Drawable> OptionalTarget;
    std::string TextureProperty = "_PainterTexture";
    std::string MatrixProperty = "_PainterTransform";  // empty: no matrix

private:
    Ref<IPaintedTextureProvider> owner;
};

}  // namespace Tolvar::SDK
