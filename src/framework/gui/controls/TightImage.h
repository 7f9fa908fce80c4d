#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/canvas/MeshEffect.h"

namespace Engine {
class Image;
class Sprite;
}  // namespace Engine

namespace Engine::Gpu {
struct Pixels;
}

namespace Tolvar::SDK {

/// Cuts the transparent corners off the mesh of the image on its object, so that fewer pixels are drawn. The outline is
/// measured by reading the texture back whenever the sprite changes, so use it for large pictures that stay the same.
class SpriteOutline final : public MeshEffect {
public:
    static void Describe(TypeBuilder<SpriteOutline>& type) { type.Base<MeshEffect>(); }

    /// Finds the outline of the visible pixels in the `source` area. If there are none, the mesh stays whole.
    void Measure(const Gpu::Pixels& pixels, const Rectangle& source);
    void EditMesh(GraphicMesh& mesh) override;

private:
    /// A line in texture coordinates, and the side of it that is kept.
    struct Edge {
        Vec2 point, inside;
    };

    Ref<Sprite> measured;
    std::vector<Edge> edges;
};

/// Makes an image draw the outline of its sprite instead of a rectangle.
class TightImage final : public Component {
public:
    static void Describe(TypeBuilder<TightImage>& type);

    void OnEnable() override;

private:
    Ref<Image> spriteHolder;
};

}  // namespace Tolvar::SDK
