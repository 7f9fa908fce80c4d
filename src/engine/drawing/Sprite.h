#pragma once

#include "engine/drawing/Texture.h"
#include "engine/objects/Owned.h"

namespace Engine {

/// A part of a texture that is shown as one picture.
///
/// Packing cuts off transparent edges: `source` is what is left of them in the texture, `trim` where it lies in the
/// whole picture. Both count in pixels from the lower left.
class Sprite : public Asset {
public:
    static void Describe(TypeBuilder<Sprite>& type);

    /// None as long as its atlas has not arrived, or when the texture has died: it then draws nothing.
    Ref<Texture> Picture() const { return texture; }
    const Rectangle& Source() const { return source; }
    const Rectangle& Trim() const { return trim; }
    /// The whole picture, cut-off edges included.
    Vec2 Size() const { return size; }
    Vec2 SizeInUnits() const { return size / pixelsPerUnit; }
    /// The point that stands on the object's place, as a share of the whole picture.
    Vec2 Pivot() const { return pivot; }
    float PixelsPerUnit() const { return pixelsPerUnit; }
    /// Left, bottom, right and top edges that keep their size when the sprite is stretched.
    struct Border {
        float left = 0, bottom = 0, right = 0, top = 0;
        bool operator==(const Border&) const = default;
    };
    const Border& Edges() const { return border; }
    /// The visible part in texture coordinates.
    Rectangle Uv() const;

    /// A sprite of a whole texture, or of a part of it.
    static Owned<Sprite> Make(Texture& texture, float pixelsPerUnit = 100, Vec2 pivot = {0.5f, 0.5f});
    static Owned<Sprite> Make(Texture& texture, const Rectangle& source, float pixelsPerUnit, Vec2 pivot);

private:
    friend class Atlas;

    Ref<Texture> texture;
    Rectangle source, trim;
    Vec2 size, pivot{0.5f, 0.5f};
    Border border;
    float pixelsPerUnit = 100;
};

}  // namespace Engine
