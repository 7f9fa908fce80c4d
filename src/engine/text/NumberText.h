#pragma once

#include <charconv>
#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// Formats a number without allocating: `text += NumberText(2.5)`.
///
/// A double shows 15 digits and a float 7, without zeros at the end; very large and small ones read 1E+15 and 1E-05.
class NumberText {
public:
    template<std::integral Integer>
    explicit NumberText(Integer value) : end(std::to_chars(text, std::end(text), value).ptr) {}
    explicit NumberText(double value);
    explicit NumberText(float value);
    NumberText(const NumberText&) = delete;
    NumberText& operator=(const NumberText&) = delete;

    operator std::string_view() const { return {text, end}; }
    std::string ToString() const { return {text, end}; }

private:
    char text[24];
    const char* end;
};

/// Parses an optionally signed integer. Returns nothing unless the whole string is one and it fits the type.
template<std::integral Integer>
std::optional<Integer> ParseInteger(std::string_view text) {
    if (text.starts_with('+')) text.remove_prefix(text.starts_with("+-") ? 0 : 1);
    Integer value;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return value;
}

/// Parses a whole string such as -12, 0.5 or 1E+15. Overflow gives the largest double.
std::optional<double> ParseDouble(std::string_view text);
/// Like ParseDouble, but accepts thousands separators (commas) and surrounding whitespace.
std::optional<double> ParseGroupedDouble(std::string_view text);

}  // namespace Engine
