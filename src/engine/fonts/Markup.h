#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"

namespace Engine {

struct TextStyle {
    Color8 color;
    float size = 0;
    bool bold = false, italic = false, underlined = false;

    bool operator==(const TextStyle&) const = default;
};

/// Takes the tags out of a text: <b>, <i>, <u>, <size=30>, <color=#RRGGBB>, <color=#RRGGBBAA> and <color=red>, each
/// closed by its name or the end of the text. Whatever else looks like a tag is text.
class Markup {
public:
    struct Span {
        uint32_t begin;   // in the plain text; it reaches to the next span
        uint32_t source;  // the same place in the text with tags
        TextStyle style;
    };

    /// Parses `text`. If `tagged` is false, tags are treated as ordinary text.
    void Read(std::string_view text, const TextStyle& style, bool tagged);

    /// At least one span, the first from 0.
    std::span<const Span> Spans() const { return spans; }
    std::string_view Plain() const { return plain; }

private:
    struct OpenTag {
        std::string_view name;
        TextStyle outside;
    };

    /// The length of the tag at the start of the text, or 0.
    size_t ReadTag(std::string_view text, TextStyle& style);

    std::string plain;
    std::vector<Span> spans;
    std::vector<OpenTag> open;
};

}  // namespace Engine
