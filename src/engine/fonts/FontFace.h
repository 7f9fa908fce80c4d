#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"

struct FT_FaceRec_;
struct FT_LibraryRec_;
struct hb_blob_t;
struct hb_buffer_t;
struct hb_font_t;

namespace Engine {

class FontFace;

/// A glyph and its position in a word. Lengths are in ems; multiply them by the font size to get units.
struct ShapedGlyph {
    const FontFace* face;  // the requested font, or the fallback that has the glyph
    uint32_t glyph;
    uint32_t offset;  // of the letter's first byte in the word
    float advance;
    Vec2 shift;
};

/// Rasterisation settings for a glyph, with quarter-pixel precision.
struct GlyphLook {
    int quarterSize = 0;   // the em size in quarter pixels
    int quarterShift = 0;  // to the right, 0 to 3
    bool bold = false, italic = false;

    bool operator==(const GlyphLook&) const = default;
};

/// A drawn glyph, row by row from the top.
struct GlyphPicture {
    const uint8_t* pixels = nullptr;
    int width = 0, height = 0, pitch = 0;
    int left = 0, top = 0;  // of the upper left corner, from the pen and upwards from the baseline
};

/// A scalable font, with fallback fonts for characters that it lacks.
class FontFace {
public:
    /// The strength of synthetic bold in ems. A bold glyph is wider by this amount.
    static constexpr float ExtraBoldness = 1 / 30.0f;

    /// `file` is a path or the bare name of an installed font. Throws std::runtime_error where there is no such font.
    /// The fallbacks are asked in order and must live as long as the font.
    explicit FontFace(const std::string& file, std::vector<const FontFace*> fallbacks = {});
    ~FontFace();

    /// Returns an id that, unlike an address, is never reused.
    uint32_t Id() const { return id; }

    float Ascent(float size) const { return ascent * size; }
    float LineHeight(float size) const { return lineHeight * size; }
    float UnderlinePlace(float size) const { return underlinePlace * size; }
    float UnderlineThickness(float size) const { return underlineThickness * size; }
    /// Returns the width of the text on one line, including trailing spaces.
    float Width(std::string_view text, float size) const;

    /// Shapes a word into glyphs in writing order; unknown characters become boxes. Results are cached. The span is
    /// valid until the next call.
    std::span<const ShapedGlyph> Shape(std::string_view word) const;

    /// Rasterises a glyph. The result is valid until the next call, and empty for a space.
    GlyphPicture Draw(uint32_t glyph, GlyphLook look) const;

private:
    struct ShapedWord {
        std::string text;
        std::vector<ShapedGlyph> glyphs;
    };
    template<class T, class Result = void>
    using Handle = std::unique_ptr<T, Result (*)(T*)>;

    const FontFace& FaceFor(char32_t character) const;
    void ShapeAnew(ShapedWord& word) const;
    void ShapeRun(const FontFace& face, std::vector<ShapedGlyph>& glyphs) const;

    uint32_t id;
    std::vector<const FontFace*> fallbacks;
    Handle<hb_blob_t> data;
    Handle<hb_font_t> shaper;
    Handle<hb_buffer_t> buffer;
    Handle<FT_LibraryRec_, int> library;
    Handle<FT_FaceRec_, int> drawer;
    float unitsPerEm = 0;
    float ascent = 0, lineHeight = 0, underlinePlace = 0, underlineThickness = 0;

    // A cache indexed by the word's hash. A colliding word reuses the slot's memory, so ever-changing texts such as
    // counters neither grow the cache nor allocate.
    mutable std::array<ShapedWord, 1024> words;
};

}  // namespace Engine
