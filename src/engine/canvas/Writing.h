#pragma once

#include <string>

#include "engine/canvas/Font.h"
#include "engine/types/Type.h"

namespace Engine {

struct GraphicMesh;

/// A string and its formatting; the base shared by Label and WorldLabel.
class Writing {
public:
    virtual ~Writing() = default;

    const std::string& Text() const { return text; }
    virtual void SetText(std::string newText);
    /// None means the standard font.
    Ref<Font> GetFont() const { return font; }
    void SetFont(Ref<Font> newFont) { Set(font, newFont); }
    float FontSize() const { return fontSize; }
    void SetFontSize(float size) { Set(fontSize, size); }
    /// If `size` is above 0, the text shrinks until it fits, but not below that size.
    void SetSmallestFontSize(float size) { Set(smallestFontSize, size); }
    void SetStyle(bool isBold, bool isItalic);
    float LineSpacing() const { return lineSpacing; }
    void SetLineSpacing(float spacing) { Set(lineSpacing, spacing); }
    TextAlignment GetAlignment() const { return alignment; }
    void SetAlignment(TextAlignment newAlignment) { Set(alignment, newAlignment); }
    /// Returns whether markup tags are interpreted. Turn it off for text typed by players.
    bool HasMarkup() const { return markup; }
    void SetMarkup(bool hasMarkup) { Set(markup, hasMarkup); }
    struct Overflow {
        bool wraps;  // lines wrap at the rectangle's width
        bool cuts;   // lines below the rectangle are omitted
    };
    void SetOverflow(Overflow overflow);

    /// The width at which no line has to wrap.
    float PreferredWidth() const;
    float HeightAt(float width) const;
    /// Returns the possible caret positions when the text is laid out in `box`.
    std::vector<CaretStop> CaretStops(const Rectangle& box) const;

protected:
    template<class T>
    static void DescribeFields(TypeBuilder<T>& type) {
        type.Field("text", &Writing::text)
            .Field("font", &Writing::font)
            .Field("fontSize", &Writing::fontSize)
            .Field("smallestFontSize", &Writing::smallestFontSize)
            .Field("bold", &Writing::bold)
            .Field("italic", &Writing::italic)
            .Field("lineSpacing", &Writing::lineSpacing)
            .Field("alignment", &Writing::alignment)
            .Field("markup", &Writing::markup)
            .Field("wraps", &Writing::wraps)
            .Field("cuts", &Writing::cuts);
    }

    virtual void OnWritingChanged() = 0;

    /// Returns whether the text must be typeset again because its scale changed or the glyph atlas was cleared. While
    /// the text is being scaled or moved, it keeps its glyphs until it comes to rest, unless they would look blurred.
    bool HasAged(float pixelsPerUnit, float usualPixelsPerUnit);
    /// Typesets the text in `box` and appends four vertices per visible character to `mesh`.
    void Write(const Rectangle& box, Color color, GraphicMesh& mesh);
    float PixelsPerUnit() const { return lettersFor; }

private:
    template<class T>
    void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        OnWritingChanged();
    }
    TextFormat Format(Color color) const;

    std::string text;
    Ref<Font> font;
    float fontSize = 24, smallestFontSize = 0, lineSpacing = 1;
    bool bold = false, italic = false, markup = true, wraps = true, cuts = false;
    TextAlignment alignment = TextAlignment::MiddleCenter;

    struct SetText letters;
    float lettersFor = 0, lastSeen = 0;  // pixels per unit
};

}  // namespace Engine
