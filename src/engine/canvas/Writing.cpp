/*
 * Holds a text with its format and typesets it through the shared setter. Changed settings are
 * reported through OnWritingChanged, and measuring needs no scale. For drawing, HasAged has to
 * come before Write, because it chooses the scale that Write uses.
 */
#include "engine/canvas/Writing.h"

#include "engine/canvas/GraphicMesh.h"

namespace Engine {

void Writing::SetText(std::string newText) {
    if (text == newText) return;
    text = std::move(newText);
    OnWritingChanged();
}

void Writing::SetStyle(bool isBold, bool isItalic) {
    Set(bold, isBold);
    Set(italic, isItalic);
}

void Writing::SetOverflow(Overflow overflow) {
    Set(wraps, overflow.wraps);
    Set(cuts, overflow.cuts);
}

TextFormat Writing::Format(Color color) const {
    return {.font = font ? &font->Face() : nullptr,
            .size = fontSize,
            .smallestSize = smallestFontSize,
            .bold = bold,
            .italic = italic,
            .markup = markup,
            .wraps = wraps,
            .cuts = cuts,
            .lineSpacing = lineSpacing,
            .alignment = alignment,
            .color = ToColor8(color)};
}

float Writing::PreferredWidth() const { return Lettering::Setter().PreferredWidth(text, Format(White)); }

float Writing::HeightAt(float width) const { return Lettering::Setter().HeightAt(width, text, Format(White)); }

std::vector<CaretStop> Writing::CaretStops(const Rectangle& box) const {
    return Lettering::Setter().FindStops(text, Format(White), box);
}

bool Writing::HasAged(float pixelsPerUnit, float usualPixelsPerUnit) {
    constexpr float ChangeAtRest = 0.001f, VisibleChange = 0.01f, VisibleBlur = 2;
    const bool isResting = lastSeen > 0 && std::abs(pixelsPerUnit - lastSeen) <= lastSeen * ChangeAtRest;
    lastSeen = pixelsPerUnit;
    const bool isBlurred = pixelsPerUnit > lettersFor * VisibleBlur;  // also before there are any letters
    // With letters made for 10, a moving text at 12 keeps them, and one at 21 is typeset for the
    // usual scale. If 12 is seen twice in a row, the text is at rest and is typeset for 12.
    const float wanted = isResting ? pixelsPerUnit : isBlurred ? usualPixelsPerUnit : lettersFor;
    // Differences up to 1% are ignored: letters made for 99.5 also serve 100.
    const bool isOld = std::abs(wanted - lettersFor) > wanted * VisibleChange;
    if (isOld) lettersFor = wanted;
    return isOld || letters.generation != Lettering::Generation();
}

void Writing::Write(const Rectangle& box, Color color, GraphicMesh& mesh) {
    // Before HasAged has chosen a scale, nothing is added to the mesh.
    if (lettersFor <= 0) return;
    Lettering::Setter().Set(text, Format(color), box, lettersFor, letters);
    for (size_t i = 0; i < letters.vertices.size(); ++i) {
        // Four vertices form one character, so its indices are added once, before the first of
        // them.
        if (i % 4 == 0) mesh.AddQuadIndices();
        const TextVertex& vertex = letters.vertices[i];
        mesh.vertices.push_back({{vertex.position.x, vertex.position.y, 0}, vertex.color, vertex.uv});
    }
}

}  // namespace Engine
