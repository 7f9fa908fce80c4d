#pragma once

#include <array>

#include "engine/drawing/Texture.h"

namespace Engine {

/// Edges that keep their size when a sprite is stretched, in pixels of the whole picture.
struct SpriteBorder {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool operator==(const SpriteBorder&) const = default;
};

/// A part of a texture that is shown as one picture.
///
/// Packing cuts off transparent edges: `Source` is what is left in the texture, `Trim` where that lies in the whole
/// picture. Both count in pixels from the lower left.
class Sprite final : public Asset {
public:
    static void Describe(TypeBuilder<Sprite>& type);

    /// A sprite of a whole texture, or of a part of it.
    static Owned<Sprite> Make(Texture& texture, float pixelsPerUnit = 100, Vec2 pivot = {0.5f, 0.5f});
    static Owned<Sprite> Make(Texture& texture, const Rectangle& source, float pixelsPerUnit, Vec2 pivot,
                              const SpriteBorder& border = {});

    /// None as long as its atlas has not arrived, or when the texture has died: it then draws nothing. Who looks for it
    /// has the atlas asked for.
    Ref<Texture> Picture() const;
    const Rectangle& Source() const { return source; }
    Rectangle Trim() const { return {trim, source.size}; }
    /// The whole picture in pixels, cut-off edges included.
    Vec2 Size() const { return size; }
    Vec2 SizeInUnits() const { return size / pixelsPerUnit; }
    /// The point that stands on the object's place, as a share of the whole picture.
    Vec2 Pivot() const { return pivot; }
    float PixelsPerUnit() const { return pixelsPerUnit; }
    const SpriteBorder& Border() const { return border; }
    /// The visible part in texture coordinates.
    Rectangle Uv() const;

    /// Stretched to a size, the visible part is cut along four lines on each axis, so that its edges keep their size.
    struct Cut {
        Vec2 place, uv;  // from the lower left of the whole picture, in the units of the size asked for
    };
    std::array<Cut, 4> Cuts(Vec2 stretchedSize, float unitsPerPixel) const;

private:
    friend class Atlas;

    Ref<Texture> texture;
    Rectangle source;
    Vec2 trim, size, pivot{0.5f, 0.5f};
    SpriteBorder border;
    float pixelsPerUnit = 100;
};

}  // namespace Engine
