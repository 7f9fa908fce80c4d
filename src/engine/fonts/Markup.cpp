/*
 * Splits a tagged text into plain text and spans of equal style. Read copies the text between tags
 * and hands each '<' to ReadTag, which changes the running style and keeps a stack of open tags,
 * or returns 0 to have the '<' kept as text. Each span records its start in both texts, so
 * positions can be mapped back to the source.
 */
#include "engine/fonts/Markup.h"

#include <charconv>

namespace Engine {

namespace {

constexpr std::pair<std::string_view, uint32_t> ColorNames[] = {
    {"aqua", 0x00FFFF},   {"black", 0x000000}, {"blue", 0x0000FF},   {"brown", 0xA52A2A},   {"gray", 0x808080},
    {"green", 0x008000},  {"grey", 0x808080},  {"lime", 0x00FF00},   {"magenta", 0xFF00FF}, {"maroon", 0x800000},
    {"navy", 0x000080},   {"olive", 0x808000}, {"orange", 0xFFA500}, {"purple", 0x800080},  {"red", 0xFF0000},
    {"silver", 0xC0C0C0}, {"teal", 0x008080},  {"white", 0xFFFFFF},  {"yellow", 0xFFFF00},
};

// Succeeds only if the number takes up the whole text: "12px" and an empty text fail.
bool ReadNumber(std::string_view text, auto& number, int base = 10) {
    const char* end = text.data() + text.size();
    const auto [rest, error] = std::from_chars(text.data(), end, number, base);
    return error == std::errc() && rest == end;
}

/// As red, green, blue and opacity from the highest byte down.
bool ReadColor(std::string_view text, uint32_t& color) {
    if (text.starts_with('#')) {
        if (!ReadNumber(text.substr(1), color, 16)) return false;
        // The size includes the '#'. "#FF8000" becomes 0xFF8000FF, which is fully opaque.
        if (text.size() == 7) color = color << 8 | 0xFF;
        return text.size() == 7 || text.size() == 9;
    }
    for (const auto& [name, value] : ColorNames) {
        if (name == text) {
            color = value << 8 | 0xFF;
            return true;
        }
    }
    return false;
}

}  // namespace

void Markup::Read(std::string_view text, const TextStyle& base, bool tagged) {
    plain.clear();
    spans.assign(1, {0, 0, base});
    open.clear();
    TextStyle style = base;
    for (size_t at = 0; at < text.size();) {
        const size_t tag = tagged ? text.find('<', at) : text.npos;
        plain += text.substr(at, tag - at);
        if (tag == text.npos) break;

        const size_t length = ReadTag(text.substr(tag), style);
        at = tag + length;
        // Only the '<' is taken as text and reading resumes right behind it, so "<<b>" still finds
        // its tag.
        if (length == 0) {
            plain += '<';
            ++at;
            continue;
        }
        // Adjacent tags leave no empty spans, so the starts strictly increase. "<b><i>x" yields a
        // single span with begin 0 and source 6.
        if (spans.back().begin == plain.size()) spans.pop_back();
        spans.push_back({static_cast<uint32_t>(plain.size()), static_cast<uint32_t>(at), style});
    }
}

size_t Markup::ReadTag(std::string_view text, TextStyle& style) {
    constexpr size_t LongestTag = 32;
    const size_t end = text.substr(0, LongestTag).find('>');
    if (end == text.npos) return 0;
    const std::string_view tag = text.substr(1, end - 1);

    if (tag.starts_with('/')) {
        // Tags must close in reverse order of opening. In "<b><i></b>" the last tag remains text.
        if (open.empty() || open.back().name != tag.substr(1)) return 0;
        style = open.back().outside;
        open.pop_back();
        return end + 1;
    }

    const std::string_view name = tag.substr(0, tag.find('='));
    // The minimum covers tags without '='. "size=30" gives "30", and "b" gives an empty value.
    const std::string_view value = tag.substr(std::min(name.size() + 1, tag.size()));
    const TextStyle outside = style;
    if (tag == "b") {
        style.bold = true;
    } else if (tag == "i") {
        style.italic = true;
    } else if (tag == "u") {
        style.underlined = true;
    } else if (name == "size") {
        int size = 0;
        if (!ReadNumber(value, size) || size <= 0) return 0;
        style.size = static_cast<float>(size);
    } else if (name == "color") {
        uint32_t color = 0;
        if (!ReadColor(value, color)) return 0;
        // Opacity multiplies, so what a transparent tag hides stays hidden whatever colours are inside.
        const uint32_t opacity = ((color & 0xFF) * style.color.a + 127) / 255;
        // Adding 127 rounds the product to the nearest value: 128 within 128 gives 64.
        style.color = {static_cast<uint8_t>(color >> 24), static_cast<uint8_t>(color >> 16),
                       static_cast<uint8_t>(color >> 8), static_cast<uint8_t>(opacity)};
    } else {
        return 0;
    }
    // `name` points into the text being read, so the stack is of use only during Read.
    open.push_back({name, outside});
    return end + 1;
}

}  // namespace Engine
