#pragma once

#include <cstdint>
#include <memory>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/math/Math.h"

namespace Engine {

class FontFace;
struct GlyphLook;
struct GlyphPicture;

/// A pixel rectangle. The left and top edges are inclusive, the right and bottom edges exclusive.
struct PixelArea {
    int left = 0, top = 0, right = 0, bottom = 0;

    bool IsEmpty() const { return left >= right || top >= bottom; }
};

/// A greyscale texture (0 outside a glyph, 255 inside) into which glyphs are rasterised on first use.
class GlyphAtlas {
public:
    struct Glyph {
        int width = 0, height = 0;      // 0 for a space
        int left = 0, top = 0;          // of the upper left corner, from the pen and upwards from the baseline
        Vec2 uvStart = {}, uvEnd = {};  // upper left and lower right corner; (0, 0) is where the pixels begin
    };

    explicit GlyphAtlas(int side = 2048);
    ~GlyphAtlas();

    /// Returns the glyph, or null if the atlas is full. The pointer is valid until the next call.
    const Glyph* Find(const FontFace& face, uint32_t glyph, GlyphLook look);
    /// Returns the texture coordinates of a fully opaque spot, used to draw lines.
    Vec2 SolidPoint() const { return solidPoint; }

    /// Removes all glyphs. All texts must then be typeset again.
    void Clear();
    /// Counts the calls of Clear. Texts from an earlier generation have invalid texture coordinates.
    uint32_t Generation() const { return generation; }

    int Side() const { return side; }
    const uint8_t* Pixels() const { return pixels.data(); }
    /// Returns the area that has changed since the last call.
    PixelArea TakeChanges() { return std::exchange(changed, {}); }

private:
    struct Packing;

    /// Returns false when there is no room.
    bool Keep(const GlyphPicture& picture, Glyph& glyph);

    int side;
    std::vector<uint8_t> pixels;
    std::unique_ptr<Packing> packing;
    std::unordered_map<uint64_t, Glyph> glyphs;
    PixelArea changed;
    Vec2 solidPoint;
    uint32_t generation = 0;
};

}  // namespace Engine
