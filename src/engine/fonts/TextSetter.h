#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/fonts/Markup.h"
#include "engine/math/Math.h"

namespace Engine {

class FontFace;
class GlyphAtlas;

enum class TextAlignment {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

/// Typesetting options. Lengths are in the units of the text's box.
struct TextFormat {
    const FontFace* font = nullptr;  // null selects the setter's default font
    float size = 24;
    float smallestSize = 0;  // above 0, the text shrinks in whole steps down to this size until it fits its box
    bool bold = false, italic = false;
    bool markup = true;  // off for whatever a player typed
    bool wraps = true;   // at the box's width; otherwise lines end where the text says so
    bool cuts = false;   // leaves out lines that don't fit the box's height
    float lineSpacing = 1;
    TextAlignment alignment = TextAlignment::UpperLeft;
    Color8 color = {};
};

struct TextVertex {
    Vec2 position;
    Color8 color = {};
    Vec2 uv;
};

struct TextLine {
    float left = 0, right = 0, baseline = 0;
};

/// A typeset text, ready to draw. Reuse the object between changes to avoid allocations.
struct SetText {
    /// Four for each visible character in the order of writing: upper left, upper right, lower right, lower left.
    /// Spaces and cut lines have none. Behind them, four for each underlined stretch.
    std::vector<TextVertex> vertices;
    /// For each visible character the place of its first byte in the text, tags counted.
    std::vector<uint32_t> characters;
    std::vector<TextLine> lines;
    float size = 0;  // smaller than asked for where the text had to shrink
    /// The atlas generation at typesetting time. If the atlas has a newer one, the text must be typeset again.
    uint32_t generation = 0;
};

/// Where a caret can stand: before a letter, or behind the last one.
struct CaretStop {
    uint32_t source = 0;  // the letter's first byte
    Vec2 position;        // on the baseline
};

/// Lays out text as lines of glyphs from an atlas. Line breaks don't depend on the screen resolution.
class TextSetter {
public:
    TextSetter(GlyphAtlas& glyphAtlas, const FontFace& standardFont) : atlas(glyphAtlas), defaultFont(standardFont) {}

    /// Typesets `text` in `box`. Glyphs are rasterised for `pixelsPerUnit` and aligned to whole pixels from the box's
    /// origin. Keep that value constant during brief scale or move animations.
    void Set(std::string_view text, const TextFormat& format, const Rectangle& box, float pixelsPerUnit,
             SetText& result);

    /// The width at which no line has to wrap.
    float PreferredWidth(std::string_view text, const TextFormat& format);
    /// The height of all lines in a box of this width.
    float HeightAt(float width, std::string_view text, const TextFormat& format);
    /// Returns the caret positions in text order. There is always at least one.
    std::vector<CaretStop> FindStops(std::string_view text, const TextFormat& format, const Rectangle& box);

private:
    // Lengths are in ems of the text, so that trying another size costs no new shaping.
    struct Letter {
        enum Kind : uint8_t { Ink, Space, LineFeed };

        const FontFace* face = nullptr;
        uint32_t glyph = 0;
        uint32_t source = 0;
        uint32_t span = 0;
        float advance = 0;
        Vec2 shift = {};
        float scale = 1;
        Kind kind = Ink;
        bool startsWord = false;
    };
    struct Line {
        size_t begin, end;  // without the spaces at its end
        float width;
        float baseline, bottom;  // down from the top of the text
    };
    /// In pixels.
    struct Stroke {
        float left, right, top, thickness;
        Color8 color;
    };

    const TextStyle& StyleOf(const Letter& letter) const { return markup.Spans()[letter.span].style; }
    void Read(std::string_view text, const TextFormat& wanted);
    void ReadWord(std::string_view word, uint32_t offset);
    /// Breaks the text into lines. Returns false if a word had to be split.
    bool BreakLines(float width);
    void AddLine(size_t begin, size_t end);
    bool Fits(float size, Vec2 room);
    float FittingSize(Vec2 room);
    /// Returns the left end of the line's baseline in `box`, given the total `height` of the text.
    Vec2 StartOf(const Line& line, float height, const Rectangle& box, float size) const;
    /// Returns false if the atlas was full.
    bool Place(const Rectangle& box, float pixelsPerUnit, SetText& result);
    bool PlaceLetter(const Letter& letter, Vec2 pen, float em, SetText& result);
    void Underline(const Letter& letter, Vec2 pen, float em);

    GlyphAtlas& atlas;
    const FontFace& defaultFont;

    // The state of the text being typeset.
    TextFormat format;
    Markup markup;
    std::vector<Letter> letters;
    std::vector<Line> lines;
    std::vector<Stroke> underlines;
};

}  // namespace Engine
