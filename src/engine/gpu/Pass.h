#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "engine/gpu/ShaderValue.h"
#include "engine/math/Math.h"

namespace Engine::Gpu {

class Mesh;
class Shader;
class Texture;
struct Vertex;

enum class BlendFactor : uint8_t { Zero = 0, One = 1, DestinationColor = 2, OneMinusSourceAlpha = 10 };

/// The blend factors for the premultiplied source pixel and the destination pixel.
struct Blend {
    BlendFactor source = BlendFactor::One, destination = BlendFactor::OneMinusSourceAlpha;

    bool operator==(const Blend&) const = default;
};

inline constexpr Blend NormalBlend, AdditiveBlend{BlendFactor::One, BlendFactor::One};

/// The render state for triangles. Draws with equal state share a draw call unless a draw between them overlaps the
/// later one. With the standard shader and no values, the textures may differ if the window joins them.
struct Paint {
    const Texture* texture = nullptr;  // none: plain white
    Shader* shader = nullptr;          // none: the standard one, "sprite"
    std::span<const ShaderValue> values = {};
    std::span<const ShaderValue> ownValues = {};  // these win over `values`
    Blend blend = {};
    std::optional<Rectangle> clip = {};  // in pixels of the target
    Color color = {};                    // the colours of the vertices are multiplied by it
    /// Viewed at an angle, like the ground; sampled more softly to avoid aliasing.
    bool isSlanted = false;
};

struct PassOptions {
    std::optional<Matrix4> view = {};    // none: one unit is one pixel, from the lower left
    Texture* target = nullptr;           // none: the window
    std::optional<Rectangle> area = {};  // the part of the target to draw into, in pixels
    std::optional<Color> clear = {};
    std::span<const ShaderValue> values = {};  // for all that is drawn; a paint's own values win
};

/// A render pass into the window or a texture, drawn in call order. Work is submitted when the pass ends, so textures,
/// meshes and shaders must live until then. Passes may be nested.
class Pass {
public:
    explicit Pass(const PassOptions& options);
    Pass(const Pass&) = delete;
    Pass& operator=(const Pass&) = delete;
    ~Pass();

    void Draw(const Paint& paint, std::span<const Vertex> vertices, std::span<const uint32_t> indices);
    /// A rectangle with a part of the texture.
    void Draw(const Paint& paint, const Rectangle& place, const Rectangle& uv = {{0, 0}, {1, 1}}, Color8 color = {});
    /// All of a mesh, or `count` of its indices from `first` on.
    void Draw(const Paint& paint, const Mesh& mesh, const Matrix4& placement = {}, int first = 0, int count = -1);

    /// Returns the total number of draw calls issued by all passes.
    static int CallsSoFar();

    struct Batch;

private:
    bool Aim() const;
    void Issue(const Batch& batch) const;
    void Flush();

    static inline Pass* innermost = nullptr;

    PassOptions options;
    Pass* outer;
};

}  // namespace Engine::Gpu
