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

/// A letter's shape and its place in a word. Lengths are in ems: times the font size they are units.
struct ShapedGlyph {
    const FontFace* face;  // the font asked or the fallback that has the letter
    uint32_t glyph;
    uint32_t offset;  // of the letter's first byte in the word
    float advance;
    Vec2 shift;
};

/// How a glyph is drawn. Quarters of a pixel are as fine as an eye can tell.
struct GlyphLook {
    int quarterSize = 0;   // of the em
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

/// A font file at any size, with the fonts that stand in for letters it lacks.
class FontFace {
public:
    /// Boldness that the font itself doesn't have, in ems; a letter is that much wider.
    static constexpr float ExtraBoldness = 1 / 30.0f;

    /// `file` is a path or the bare name of an installed font. Throws std::runtime_error where there is no such font.
    /// The fallbacks are asked in order and must live as long as the font.
    explicit FontFace(const std::string& file, std::vector<const FontFace*> fallbacks = {});
    ~FontFace();

    /// Unlike an address, never used again.
    uint32_t Id() const { return id; }

    float Ascent(float size) const { return ascent * size; }
    float LineHeight(float size) const { return lineHeight * size; }
    float UnderlinePlace(float size) const { return underlinePlace * size; }
    float UnderlineThickness(float size) const { return underlineThickness * size; }
    /// The widths of the text's letters on one line, spaces at the end included.
    float Width(std::string_view text, float size) const;

    /// Glyph by glyph in the order of writing; a letter that no font has becomes a box. Words are kept, so asking
    /// again costs a look-up. Valid until the next call.
    std::span<const ShapedGlyph> Shape(std::string_view word) const;

    /// Valid until the next call; empty for a space.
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

    // A word's hash is its place: a newcomer takes over the memory of the one before, so counters that run for hours
    // neither grow the store nor allocate.
    mutable std::array<ShapedWord, 1024> words;
};

}  // namespace Engine
