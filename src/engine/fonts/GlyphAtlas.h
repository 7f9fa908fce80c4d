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

/// Whole pixels from the left and top edge up to, not including, the right and bottom one.
struct PixelArea {
    int left = 0, top = 0, right = 0, bottom = 0;

    bool IsEmpty() const { return left >= right || top >= bottom; }
};

/// One grey picture (0 outside a letter, 255 inside) with every glyph on the screen, drawn when first asked for.
class GlyphAtlas {
public:
    struct Glyph {
        int width = 0, height = 0;      // 0 for a space
        int left = 0, top = 0;          // of the upper left corner, from the pen and upwards from the baseline
        Vec2 uvStart = {}, uvEnd = {};  // upper left and lower right corner; (0, 0) is where the pixels begin
    };

    explicit GlyphAtlas(int side = 2048);
    ~GlyphAtlas();

    /// None when the picture is full. Valid until the next call.
    const Glyph* Find(const FontFace& face, uint32_t glyph, GlyphLook look);
    /// The middle of a spot that is inside all over, for lines.
    Vec2 SolidPoint() const { return solidPoint; }

    /// Starts afresh, so all texts have to be set again.
    void Clear();
    /// Counts the fresh starts: a text set in an earlier generation points at other letters now.
    uint32_t Generation() const { return generation; }

    int Side() const { return side; }
    const uint8_t* Pixels() const { return pixels.data(); }
    /// What has been drawn since the last call.
    PixelArea TakeChanges() { return std::exchange(changed, {}); }

private:
    struct Packing;

    /// False when there is no room.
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
