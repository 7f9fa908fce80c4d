#pragma once

#include <array>

#include "engine/drawing/Texture.h"

namespace Engine {

/// The nine-slice border of a sprite, in pixels of the untrimmed image.
struct SpriteBorder {
    float left = 0, bottom = 0, right = 0, top = 0;
    bool operator==(const SpriteBorder&) const = default;
};

/// A part of a texture that is shown as one picture.
///
/// Packing trims transparent edges: `Source` is the remaining area in the texture, and `Trim` its place in the
/// untrimmed image. Both are in pixels from the lower left.
class Sprite final : public Asset {
public:
    static void Describe(TypeBuilder<Sprite>& type);

    /// A sprite of a whole texture, or of a part of it.
    static Owned<Sprite> Make(Texture& texture, float pixelsPerUnit = 100, Vec2 pivot = {0.5f, 0.5f});
    static Owned<Sprite> Make(Texture& texture, const Rectangle& source, float pixelsPerUnit, Vec2 pivot,
                              const SpriteBorder& border = {});

    /// Returns the texture. Returns none, so that nothing is drawn, if it was destroyed or the atlas isn't delivered
    /// yet; in the latter case the call requests the atlas.
    Ref<Texture> Picture() const;
    const Rectangle& Source() const { return source; }
    Rectangle Trim() const { return {trim, source.size}; }
    /// The whole picture in pixels, cut-off edges included.
    Vec2 Size() const { return size; }
    Vec2 SizeInUnits() const { return size / pixelsPerUnit; }
    /// Returns the pivot as a fraction of the untrimmed image.
    Vec2 Pivot() const { return pivot; }
    float PixelsPerUnit() const { return pixelsPerUnit; }
    const SpriteBorder& Border() const { return border; }
    /// The visible part in texture coordinates.
    Rectangle Uv() const;

    /// One of the four nine-slice lines on each axis of a stretched sprite.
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
