#pragma once

#include <string>

#include "engine/canvas/Font.h"
#include "engine/types/Type.h"

namespace Engine {

struct GraphicMesh;

/// A text and how it is written: what labels on canvases and in the world share.
class Writing {
public:
    virtual ~Writing() = default;

    const std::string& Text() const { return text; }
    virtual void SetText(std::string newText);
    /// None: the standard one.
    Ref<Font> GetFont() const { return font; }
    void SetFont(Ref<Font> newFont) { Set(font, newFont); }
    float FontSize() const { return fontSize; }
    void SetFontSize(float size) { Set(fontSize, size); }
    /// Above 0 the text shrinks down to this size until it fits.
    void SetSmallestFontSize(float size) { Set(smallestFontSize, size); }
    void SetStyle(bool isBold, bool isItalic);
    float LineSpacing() const { return lineSpacing; }
    void SetLineSpacing(float spacing) { Set(lineSpacing, spacing); }
    TextAlignment GetAlignment() const { return alignment; }
    void SetAlignment(TextAlignment newAlignment) { Set(alignment, newAlignment); }
    /// Whether tags count as such. Off for whatever a player typed.
    bool HasMarkup() const { return markup; }
    void SetMarkup(bool hasMarkup) { Set(markup, hasMarkup); }
    /// Whether lines wrap at the width of the rectangle, and whether lines below it are left out.
    void SetOverflow(bool isWrapping, bool isCutting);

    /// The width at which no line has to wrap.
    float PreferredWidth() const;
    float HeightAt(float width) const;
    /// Where a caret can stand in the text when it fills a box.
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

    /// Whether the text should be set anew: at another number of pixels per unit, or because letters have moved in
    /// their picture. What grows or glides keeps its letters until it has come to rest.
    bool HasAged(float pixelsPerUnit, float usualPixelsPerUnit);
    /// Sets the text into a box and adds its letters to a mesh: four vertices for each visible one.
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
