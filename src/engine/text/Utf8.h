#pragma once

#include <string>
#include <string_view>

/// All strings are UTF-8. Functions that count UTF-16 code units count a code point above U+FFFF as two. Invalid bytes
/// cause no error and read as U+FFFD.
namespace Engine::Utf8 {

inline constexpr char32_t Damaged = 0xFFFD;

char32_t NextWide(std::string_view text, size_t& position);

/// Decodes the code point at `position` and advances past it.
inline char32_t Next(std::string_view text, size_t& position) {
    const auto byte = static_cast<unsigned char>(text[position]);
    if (byte >= 0x80) return NextWide(text, position);
    position++;
    return byte;
}

void Append(std::string& text, char32_t letter);

/// Returns the offset of the first invalid byte, or npos.
size_t FindDamage(std::string_view text);
std::string Repair(std::string_view text);

std::u16string ToUtf16(std::string_view text);
std::string FromUtf16(std::u16string_view units);
size_t Length16(std::string_view text);
/// Returns up to `count` UTF-16 code units starting at `first`. A surrogate pair that would be split is omitted.
std::string_view Cut16(std::string_view text, size_t first, size_t count = std::string_view::npos);

/// Removes leading and trailing whitespace.
std::string_view Trim(std::string_view text);
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
/// The first letter upper-cased, the rest as it is.
std::string Capitalize(std::string_view text);

}  // namespace Engine::Utf8
