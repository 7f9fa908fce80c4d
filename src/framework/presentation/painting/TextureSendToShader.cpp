/*
 * Writes a painter's texture, and a matrix if a property is named for it, to the shader values of
 * one drawable or to the global ones. Init remembers the painter and sends both, and DeInit
 * replaces them with no texture and a default matrix. Nothing here watches the painter, so after
 * it moves, ApplyCurrent must be called again.
 */
#include "presentation/painting/TextureSendToShader.h"

#include "engine/drawing/Drawing.h"
#include "presentation/painting/IPaintedTextureProvider.h"

namespace Tolvar::SDK {

void TextureSendToShader::Describe(TypeBuilder<TextureSendToShader>& type) {
    type.Name("Tolvar.SDK.TexturePainter.TextureSendToShader")
        .Field("OptionalTarget", &TextureSendToShader::OptionalTarget)
        .Field("TextureProperty", &TextureSendToShader::TextureProperty)
        .Field("MatrixProperty", &TextureSendToShader::MatrixProperty);
}

void TextureSendToShader::Init(IPaintedTextureProvider& painter) {
    owner = &painter;
    ApplyCurrent();
}

void TextureSendToShader::DeInit(IPaintedTextureProvider&) {
    Apply(nullptr, GotMatrix() ? std::optional(Matrix4()) : std::nullopt);
    owner = nullptr;
}

void TextureSendToShader::Apply(Ref<Texture> texture, const std::optional<Matrix4>& matrix) const {
    // An id of 0 means that no target was chosen, whereas a destroyed one keeps its id.
    const bool isForAll = OptionalTarget.Id() == 0;
    if (!isForAll && !OptionalTarget) return;  // the target was destroyed; don't fall back to globals
    ShaderValues& values = isForAll ? Drawing::Globals() : OptionalTarget->Values();
    values.Set(Gpu::ShaderValue::Name(TextureProperty), texture);
    if (matrix) values.Set({Gpu::ShaderValue::Name(MatrixProperty), *matrix});
}

void TextureSendToShader::ApplyCurrent() const {
    if (owner) Apply(owner->GetTexture(), CalculateMatrix());
}

std::optional<Matrix4> TextureSendToShader::CalculateMatrix() const {
    if (!GotMatrix()) return {};
    // At least 1, to avoid dividing by zero without a painter or height. At a height of 256, a
    // local x of 64 becomes 0.5 + 64 / 256 = 0.75.
    const float share = 1 / static_cast<float>(std::max(owner ? owner->Height() : 0, 1));
    const Matrix4 toTexture = Matrix4::Placement({0.5f, 0.5f, 0}, {}, {share, share, 1});
    const auto* painter = dynamic_cast<const Component*>(owner.Get());
    // A painter outside the scene has no transform, so world positions count as local ones.
    if (painter == nullptr) return toTexture;

    const SceneObject& object = painter->GetObject();
    const Quaternion rotation = object.LocalRotation();
    const Vec3 degrees = rotation.ToEuler();
    const float tilt = std::cos(degrees.x * DegreesToRadians);
    // Nothing can be stretched back that lies flat, as on the ground.
    if (std::abs(tilt) < 1e-3f) return toTexture * object.ToLocal();
    // These apply from right to left: local positions are turned like the object, stretched in
    // height, then turned back about z. At 60 degrees about x, the cosine of 0.5 halves the
    // height, and 1 / 0.5 doubles it again.
    const Matrix4 turned = Matrix4::Placement({}, rotation, {1, 1, 1}),
                  stretched = Matrix4::Placement({}, {}, {1, 1 / tilt, 1}),
                  upright = Matrix4::Placement({}, Quaternion::Euler({0, 0, -degrees.z}), {1, 1, 1});
    return toTexture * upright * stretched * turned * object.ToLocal();
}

}  // namespace Tolvar::SDK
