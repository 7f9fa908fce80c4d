#pragma once

#include <string>
#include <string_view>

/// Text is UTF-8 everywhere. Where lengths, cuts and escapes count 16-bit units, a letter outside the first 65,536
/// counts as two. Damaged bytes never fail: each reads as U+FFFD.
namespace Engine::Utf8 {

inline constexpr char32_t Damaged = 0xFFFD;

char32_t NextWide(std::string_view text, size_t& position);

/// The letter at a position, which moves behind it.
inline char32_t Next(std::string_view text, size_t& position) {
    const auto byte = static_cast<unsigned char>(text[position]);
    if (byte >= 0x80) return NextWide(text, position);
    position++;
    return byte;
}

void Append(std::string& text, char32_t letter);

/// The place of the first damaged byte, or npos.
size_t FindDamage(std::string_view text);
std::string Repair(std::string_view text);

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);
size_t Length16(std::string_view text);
/// Up to `count` units from `first` on. A letter of two units that lies across an edge is left out.
std::string_view Cut16(std::string_view text, size_t first, size_t count = std::string_view::npos);

/// Without the blanks and line ends around it.
std::string_view Trim(std::string_view text);
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
/// The first letter upper-cased, the rest as it is.
std::string Capitalize(std::string_view text);

}  // namespace Engine::Utf8
