/*
 * Sets text in a box as textured quads, and also measures it and finds caret positions. Read turns
 * the text into letters, BreakLines groups them into lines, and Place emits the quads. Letters and
 * lines are measured in ems of the format's size, so fitting can try other sizes without shaping
 * again. The members `format`, `letters` and `lines` are shared working state that each public
 * call fills anew, in that order.
 */
#include "engine/fonts/TextSetter.h"

#include <algorithm>
#include <limits>

#include "engine/fonts/FontFace.h"
#include "engine/fonts/GlyphAtlas.h"

namespace Engine {

namespace {

/// Larger letters are enlarged pictures of this size.
constexpr float LargestPixelSize = 200;
/// In ems: a box as wide as the preferred width holds its text in spite of rounding.
constexpr float Tolerance = 0.001f;
constexpr float Unlimited = std::numeric_limits<float>::infinity();

bool IsSpace(char c) { return c == ' ' || c == '\t' || c == '\n' || c == '\r'; }
// Every byte of a non-ASCII UTF-8 character has the high bit set and counts as a letter.
bool IsLetter(char c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c & 0x80) != 0; }

/// Lines may break after any word. A space counts as a word, and a hyphen ends one in "well-known" but not in "-5" or
/// "5-10".
size_t WordEnd(std::string_view text, size_t begin) {
    size_t end = begin + 1;
    if (IsSpace(text[begin])) return end;
    while (end < text.size() && !IsSpace(text[end])) {
        ++end;
        // The first byte is never tested, so a leading hyphen stays with its word. "well-known"
        // ends at 5, giving "well-" and "known".
        if (text[end - 1] == '-' && end < text.size() && IsLetter(text[end])) break;
    }
    return end;
}

// Adds four corners clockwise from the upper left. Positions grow upwards, whereas texture
// coordinates grow downwards.
void AddQuad(std::vector<TextVertex>& vertices, Vec2 upperLeft, Vec2 lowerRight, Color8 color, Vec2 uvStart,
             Vec2 uvEnd) {
    vertices.push_back({upperLeft, color, uvStart});
    vertices.push_back({{lowerRight.x, upperLeft.y}, color, {uvEnd.x, uvStart.y}});
    vertices.push_back({lowerRight, color, uvEnd});
    vertices.push_back({{upperLeft.x, lowerRight.y}, color, {uvStart.x, uvEnd.y}});
}

}  // namespace

void TextSetter::Set(std::string_view text, const TextFormat& wanted, const Rectangle& box, float pixelsPerUnit,
                     SetText& result) {
    Read(text, wanted);
    result.size = FittingSize(box.size);
    // Needed even after FittingSize, whose search leaves behind the lines of the last size it
    // tried.
    BreakLines(format.wraps ? box.size.x / result.size : Unlimited);
    // Place fails when the atlas is full. Clearing it invalidates the quads already made, so the
    // whole text is placed again. The generation is read afterwards to match the final
    // coordinates.
    if (!Place(box, pixelsPerUnit, result)) {
        atlas.Clear();
        Place(box, pixelsPerUnit, result);
    }
    result.generation = atlas.Generation();
}

// Breaks lines only at line feeds and takes the widest. BreakLines adds at least one line, so the
// maximum exists even for an empty text.
float TextSetter::PreferredWidth(std::string_view text, const TextFormat& wanted) {
    Read(text, wanted);
    BreakLines(Unlimited);
    return std::ranges::max(lines, {}, &Line::width).width * format.size;
}

float TextSetter::HeightAt(float width, std::string_view text, const TextFormat& wanted) {
    Read(text, wanted);
    BreakLines(format.wraps ? width / format.size : Unlimited);
    return lines.back().bottom * format.size;
}

void TextSetter::Read(std::string_view text, const TextFormat& wanted) {
    format = wanted;
    if (format.font == nullptr) format.font = &defaultFont;
    // Letter scales are divided by the format's size, so a size of zero or less is treated as an
    // empty text.
    if (format.size <= 0) text = {};
    const TextStyle style{.color = format.color, .size = format.size, .bold = format.bold, .italic = format.italic};
    markup.Read(text, style, format.markup);

    letters.clear();
    const std::string_view plain = markup.Plain();
    for (size_t begin = 0; begin < plain.size();) {
        const size_t end = WordEnd(plain, begin);
        ReadWord(plain.substr(begin, end - begin), static_cast<uint32_t>(begin));
        begin = end;
    }
}

// Shapes the word as a whole even if tags change inside it, then gives each glyph the style found
// at its byte offset.
void TextSetter::ReadWord(std::string_view word, uint32_t offset) {
    const std::span<const Markup::Span> spans = markup.Spans();
    // Continues from the last letter's span, so the search doesn't start over with each word.
    uint32_t span = letters.empty() ? 0 : letters.back().span;
    const auto add = [&](uint32_t place, Letter letter) {
        while (span + 1 < spans.size() && spans[span + 1].begin <= place) ++span;
        while (spans[span].begin > place) --span;  // some scripts run backwards
        const TextStyle& style = spans[span].style;
        letter.span = span;
        // In "ab <b>cd" the second span has begin 3 and source 6, so the "d" at 4 in the plain
        // text maps to 7.
        letter.source = spans[span].source + place - spans[span].begin;
        // With a format size of 20, a letter inside <size=30> has the scale 1.5.
        letter.scale = style.size / format.size;
        letter.advance *= letter.scale;
        letter.shift *= letter.scale;
        // Draw widens bold glyphs by this amount, and the advance has to follow or they would
        // crowd together.
        if (style.bold && letter.kind == Letter::Ink) letter.advance += FontFace::ExtraBoldness * letter.scale;
        letters.push_back(letter);
    };

    // Shape drops control characters, so a line feed has to be added by hand.
    if (word == "\n") return add(offset, {.kind = Letter::LineFeed});
    const Letter::Kind kind = IsSpace(word[0]) ? Letter::Space : Letter::Ink;
    bool first = true;
    for (const ShapedGlyph& shaped : format.font->Shape(word)) {
        add(offset + shaped.offset, {.face = shaped.face,
                                     .glyph = shaped.glyph,
                                     .advance = shaped.advance,
                                     .shift = shaped.shift,
                                     .kind = kind,
                                     .startsWord = std::exchange(first, false)});
    }
}

// Fills each line with as many words as fit in `width` ems. Returns false if a word had to be
// split, which Fits takes as a sign that the size is too large.
bool TextSetter::BreakLines(float width) {
    lines.clear();
    bool whole = true;
    size_t begin = 0, word = 0;
    float pen = 0;
    for (size_t i = 0; i < letters.size(); ++i) {
        const Letter& letter = letters[i];
        if (letter.startsWord) word = i;
        if (letter.kind == Letter::LineFeed) {
            AddLine(begin, i);
            begin = i + 1;
            pen = 0;
        } else if (letter.kind == Letter::Ink && pen + letter.advance > width + Tolerance && i > begin) {
            // Normally the current word moves to the next line. Only ink gets here, so spaces may
            // run past the edge without causing a break.
            size_t end = word;
            // The word began the line, so there is no earlier place to break and it is cut before
            // this letter. The line keeps at least one letter, which guarantees progress.
            if (word <= begin) {
                whole = false;
                end = i;
                while (end > begin + 1 && letters[end].source == letters[end - 1].source) --end;  // an accent
            }
            AddLine(begin, end);
            begin = end;
            pen = 0;
            // The loop's increment leads to `end`, so the letters moved to the new line are
            // measured again from its start.
            i = end - 1;
        } else {
            pen += letter.advance;
        }
    }
    // Added even if empty, as after a final line feed, so `lines` has a last element for the
    // callers to use.
    AddLine(begin, letters.size());
    return whole;
}

// Appends the line from `begin` to `end`, as high as its largest letter requires. Baseline and
// bottom are measured downwards from the top of the text.
void TextSetter::AddLine(size_t begin, size_t end) {
    float scale = 0;
    for (size_t i = begin; i < end; ++i) scale = std::max(scale, letters[i].scale);
    // An empty line is as high as the line feed that ends it or, at the end of the text, the one before.
    if (begin == end) scale = letters.empty() ? 1 : letters[std::min(end, letters.size() - 1)].scale;

    while (end > begin && letters[end - 1].kind == Letter::Space) --end;
    // Summed after the trailing spaces are cut off, so they don't push aligned text aside.
    float width = 0;
    for (size_t i = begin; i < end; ++i) width += letters[i].advance;

    const float ascent = format.font->Ascent(scale);
    // With an ascent of 0.8, a line height of 1 and a spacing of 1.5, the second baseline is at
    // 0.8 + 1.5 * (0.2 + 0.8) = 2.3.
    const float baseline =
        lines.empty()
            ? ascent
            : lines.back().baseline + format.lineSpacing * (lines.back().bottom - lines.back().baseline + ascent);
    lines.push_back({begin, end, width, baseline, baseline + format.font->LineHeight(scale) - ascent});
}

// Breaks the lines anew for this size, replacing those in `lines`. The room is divided by the size
// because lines are in ems.
bool TextSetter::Fits(float size, Vec2 room) {
    return BreakLines(format.wraps ? room.x / size : Unlimited) &&
           std::ranges::max(lines, {}, &Line::width).width <= room.x / size + Tolerance &&
           lines.back().bottom <= room.y / size + Tolerance;
}

float TextSetter::FittingSize(Vec2 room) {
    if (format.smallestSize <= 0 || Fits(format.size, room)) return format.size;
    // Searches whole steps above the smallest size. From 10 to 30 the steps are 0 to 19, as 30
    // itself has just failed. Step 0 is returned untested if nothing larger fits.
    int low = 0, high = static_cast<int>(std::ceil(format.size - format.smallestSize)) - 1;
    while (low < high) {
        // Rounds up, because with low 3 and high 4 a middle of 3 would set low to 3 again and
        // never end.
        const int middle = (low + high + 1) / 2;
        if (Fits(format.smallestSize + middle, room)) {
            low = middle;
        } else {
            high = middle - 1;
        }
    }
    // The minimum matters if the smallest size exceeds the normal one: the search is then skipped
    // and the normal size returned.
    return std::min(format.smallestSize + low, format.size);
}

// Alignments count row by row, three to a row: 5 gives 1 to the right and 0.5 down, the middle of
// the right edge. The result is the start of the baseline.
Vec2 TextSetter::StartOf(const Line& line, float height, const Rectangle& box, float size) const {
    const float toRight = static_cast<int>(format.alignment) % 3 * 0.5f;
    const float down = static_cast<int>(format.alignment) / 3 * 0.5f;
    return {box.Left() + (box.size.x - line.width * size) * toRight,
            box.Top() - (box.size.y - height) * down - line.baseline * size};
}

// Repeats the steps of Set up to the line breaks but needs no atlas. Stops refer to bytes of the
// text with its tags.
std::vector<CaretStop> TextSetter::FindStops(std::string_view text, const TextFormat& wanted, const Rectangle& box) {
    Read(text, wanted);
    const float size = FittingSize(box.size);
    BreakLines(format.wraps ? box.size.x / size : Unlimited);

    std::vector<CaretStop> stops;
    Vec2 pen;
    for (size_t i = 0; i < lines.size(); ++i) {
        pen = StartOf(lines[i], lines.back().bottom * size, box, size);
        const size_t end = i + 1 < lines.size() ? lines[i + 1].begin : letters.size();  // with its last spaces
        for (const Letter& letter : std::span(letters).subspan(lines[i].begin, end - lines[i].begin)) {
            // Glyphs from the same place in the source, such as a letter and its accent, share one
            // stop.
            const bool isAccent = !stops.empty() && stops.back().source == letter.source;
            if (!isAccent) stops.push_back({letter.source, pen});
            pen.x += letter.advance * size;
        }
    }
    // The stop behind the last letter. It is also the only one for an empty text.
    stops.push_back({static_cast<uint32_t>(text.size()), pen});
    return stops;
}

bool TextSetter::Place(const Rectangle& box, float pixelsPerUnit, SetText& result) {
    result.vertices.clear();
    result.characters.clear();
    result.lines.clear();
    underlines.clear();

    size_t shown = lines.size();
    while (format.cuts && shown > 0 && lines[shown - 1].bottom > box.size.y / result.size + Tolerance) --shown;
    // Lines that were cut off don't count, so the alignment applies to what is shown.
    const float height = shown > 0 ? lines[shown - 1].bottom * result.size : 0;

    // In pixels up to the last step.
    const float em = result.size * pixelsPerUnit;
    const float pixel = 1 / pixelsPerUnit;
    bool complete = true;
    for (const Line& line : std::span(lines).first(shown)) {
        const Vec2 start = StartOf(line, height, box, result.size) * pixelsPerUnit;
        // Whole pixels keep the baseline sharp. The pen then gathers fractions along the line,
        // which PlaceLetter rounds to quarters.
        Vec2 pen{std::round(start.x), std::round(start.y)};
        result.lines.push_back({pen.x * pixel, (pen.x + line.width * em) * pixel, pen.y * pixel});
        for (const Letter& letter : std::span(letters).subspan(line.begin, line.end - line.begin)) {
            // Goes on after a failure, so the result has a quad for each visible letter even if
            // the atlas is full.
            if (letter.kind == Letter::Ink) complete &= PlaceLetter(letter, pen, em, result);
            if (StyleOf(letter).underlined) Underline(letter, pen, em);
            pen.x += letter.advance * em;
        }
    }
    // Underlines come after all letters, so the first quads match `result.characters` one for one.
    for (const Stroke& stroke : underlines) {
        AddQuad(result.vertices, {stroke.left, stroke.top}, {stroke.right, stroke.top - stroke.thickness}, stroke.color,
                atlas.SolidPoint(), atlas.SolidPoint());
    }
    for (TextVertex& vertex : result.vertices) vertex.position *= pixel;
    return complete;
}

bool TextSetter::PlaceLetter(const Letter& letter, Vec2 pen, float em, SetText& result) {
    const TextStyle& style = StyleOf(letter);
    const float size = letter.scale * em;
    // A letter of 500 pixels is drawn at 200 and enlarged 2.5 times.
    const float enlarged = std::max(1.0f, size / LargestPixelSize);
    // A position of 10.6 pixels becomes 42 quarters: 42 >> 2 is pixel 10 and 42 & 3 is a shift of
    // 2, together 10.5. Negative positions work too, as -1 gives pixel -1 and shift 3.
    const int quarters = static_cast<int>(std::lround((pen.x + letter.shift.x * em) * 4));
    const GlyphAtlas::Glyph* glyph =
        atlas.Find(*letter.face, letter.glyph,
                   {.quarterSize = std::max(4, static_cast<int>(std::lround(size / enlarged * 4))),
                    .quarterShift = quarters & 3,
                    .bold = style.bold,
                    .italic = style.italic});
    // A glyph without a picture adds neither a quad nor a character, yet counts as placed.
    if (glyph != nullptr && glyph->width == 0) return true;

    // A glyph that doesn't fit in the atlas is invisible but keeps its vertices, because effects count them.
    const GlyphAtlas::Glyph shown = glyph != nullptr ? *glyph : GlyphAtlas::Glyph{};
    const Vec2 start{(quarters >> 2) + shown.left * enlarged,
                     pen.y + std::round(letter.shift.y * em) + shown.top * enlarged};
    AddQuad(result.vertices, start, start + Vec2(shown.width, -shown.height) * enlarged, style.color, shown.uvStart,
            shown.uvEnd);
    result.characters.push_back(letter.source);
    return glyph != nullptr;
}

// Extends the previous stroke where possible, so a run of letters in one style gets a single quad
// without seams.
void TextSetter::Underline(const Letter& letter, Vec2 pen, float em) {
    const float size = letter.scale * em;
    const float thickness = std::max(1.0f, std::round(format.font->UnderlineThickness(size)));
    // FreeType gives the centre of the underline, so half the thickness leads to its top edge.
    const float top = std::round(pen.y + format.font->UnderlinePlace(size) + thickness / 2);
    const float right = pen.x + letter.advance * em;
    const Color8 color = StyleOf(letter).color;
    if (!underlines.empty()) {
        Stroke& last = underlines.back();
        // The exact comparison works because Place advances the pen by the same sum that gave
        // `right`.
        if (last.right == pen.x && last.top == top && last.thickness == thickness && last.color == color) {
            last.right = right;
            return;
        }
    }
    underlines.push_back({pen.x, right, top, thickness, color});
}

}  // namespace Engine
