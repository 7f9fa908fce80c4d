/*
 * Walks UTF-8 text one code point at a time and builds conversion, case change and UTF-16
 * measurement on that walk. Next reads the input and hands non-ASCII bytes to NextWide; Append
 * writes code points back. An invalid byte reads as one U+FFFD and advances the position by one,
 * so the loops always end.
 */
#include "engine/text/Utf8.h"

#include "engine/text/Utf16.h"

#include <utf8proc.h>

namespace Engine::Utf8 {

namespace {

constexpr size_t UnitsOf(char32_t letter) { return letter > 0xFFFF ? 2 : 1; }

// Decoding and encoding again replaces invalid bytes even if `convert` changes nothing, which is
// all that Repair needs. The result may outgrow the reserved size, as one invalid byte becomes
// three.
template<class Convert>
std::string ConvertLetters(std::string_view text, Convert convert) {
    std::string result;
    result.reserve(text.size());
    for (size_t at = 0; at < text.size();) Append(result, convert(Next(text, at)));
    return result;
}

char32_t Lower(char32_t letter) {
    if (letter < 0x80) return letter >= 'A' && letter <= 'Z' ? letter + 32 : letter;
    return static_cast<char32_t>(utf8proc_tolower(static_cast<utf8proc_int32_t>(letter)));
}

char32_t Upper(char32_t letter) {
    if (letter < 0x80) return letter >= 'a' && letter <= 'z' ? letter - 32 : letter;
    return static_cast<char32_t>(utf8proc_toupper(static_cast<utf8proc_int32_t>(letter)));
}

}  // namespace

char32_t NextWide(std::string_view text, size_t& position) {
    utf8proc_int32_t letter = -1;
    const auto* bytes = reinterpret_cast<const utf8proc_uint8_t*>(text.data()) + position;
    // The remaining length keeps a sequence that is cut off at the end from being read past the
    // text; it counts as invalid.
    const auto length = utf8proc_iterate(bytes, static_cast<utf8proc_ssize_t>(text.size() - position), &letter);
    position += length > 0 ? static_cast<size_t>(length) : 1;
    return length > 0 ? static_cast<char32_t>(letter) : Damaged;
}

void Append(std::string& text, char32_t letter) {
    if (letter < 0x80) {
        text += static_cast<char>(letter);
        return;
    }
    // Surrogate halves have no valid UTF-8 form. FromUtf16 relies on this for halves without a
    // partner.
    if (letter > 0x10FFFF || Utf16::IsHighHalf(letter) || Utf16::IsLowHalf(letter)) letter = Damaged;
    utf8proc_uint8_t bytes[4];
    const auto length = utf8proc_encode_char(static_cast<utf8proc_int32_t>(letter), bytes);
    text.append(reinterpret_cast<const char*>(bytes), static_cast<size_t>(length));
}

size_t FindDamage(std::string_view text) {
    for (size_t at = 0; at < text.size();) {
        const size_t start = at;
        // A genuine U+FFFD takes three bytes, so a step of one byte marks real damage.
        if (Next(text, at) == Damaged && at == start + 1) return start;
    }
    return std::string_view::npos;
}

std::string Repair(std::string_view text) {
    return ConvertLetters(text, [](char32_t letter) { return letter; });
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    for (size_t at = 0; at < text.size();) {
        const char32_t letter = Next(text, at);
        // U+1F600, for example, becomes 0xD83D and 0xDE00.
        if (letter > 0xFFFF) units += static_cast<char16_t>(Utf16::HighHalf(letter));
        units += static_cast<char16_t>(letter > 0xFFFF ? Utf16::LowHalf(letter) : letter);
    }
    return units;
}

std::string FromUtf16(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    for (size_t i = 0; i < units.size(); i++) {
        char32_t letter = units[i];
        if (Utf16::IsHighHalf(letter) && i + 1 < units.size() && Utf16::IsLowHalf(units[i + 1])) {
            letter = Utf16::Join(letter, units[++i]);
        }
        Append(text, letter);
    }
    return text;
}

size_t Length16(std::string_view text) {
    size_t units = 0;
    for (size_t at = 0; at < text.size();) units += UnitsOf(Next(text, at));
    return units;
}

// Units are counted from the start of the text, so a pair split by `first` is skipped whole and
// its second half still uses up one of `count`. With one emoji followed by "ab", `first` 1 and
// `count` 2, the skip ends at unit 2, the limit is 3, and the result is "a".
std::string_view Cut16(std::string_view text, size_t first, size_t count) {
    size_t unit = 0, start = 0;
    while (start < text.size() && unit < first) unit += UnitsOf(Next(text, start));

    // Without this test, the default `count` would overflow when added to `first`.
    const size_t limit = count < std::string_view::npos - first ? first + count : std::string_view::npos;
    size_t end = start;
    while (end < text.size()) {
        size_t next = end;
        unit += UnitsOf(Next(text, next));
        if (unit > limit) break;
        end = next;
    }
    return text.substr(start, end - start);
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view Blanks = " \t\r\n";
    const size_t first = text.find_first_not_of(Blanks);
    return first == std::string_view::npos ? "" : text.substr(first, text.find_last_not_of(Blanks) + 1 - first);
}

std::string ToLower(std::string_view text) { return ConvertLetters(text, Lower); }
std::string ToUpper(std::string_view text) { return ConvertLetters(text, Upper); }

std::string Capitalize(std::string_view text) {
    // Next reads a byte without checking the length.
    if (text.empty()) return {};
    size_t rest = 0;
    std::string result;
    Append(result, Upper(Next(text, rest)));
    // These bytes are copied undecoded, so invalid ones stay, unlike in ToUpper.
    return result.append(text.substr(rest));
}

}  // namespace Engine::Utf8
