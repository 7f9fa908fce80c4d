#pragma once

#include "engine/time/DateTime.h"

#include <concepts>
#include <initializer_list>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>

namespace Engine {

/// An argument for Format. Strings are referenced, not copied.
class FormatArgument {
public:
    FormatArgument(std::string_view text) : value(text) {}
    FormatArgument(const std::string& text) : value(std::string_view(text)) {}
    FormatArgument(const char* text) : value(std::string_view(text)) {}
    template<std::signed_integral Integer>
    FormatArgument(Integer number) : value(static_cast<int64_t>(number)) {}
    template<std::unsigned_integral Integer>
    FormatArgument(Integer number) : value(static_cast<uint64_t>(number)) {}
    FormatArgument(float number) : value(number) {}
    FormatArgument(double number) : value(number) {}
    FormatArgument(DateTime time) : value(time) {}

    /// Appends the value. `style` is the part after the colon in "{0:N0}", or empty for the default format.
    void AppendTo(std::string& text, std::string_view style) const;

private:
    std::variant<std::string_view, int64_t, uint64_t, float, double, DateTime> value;
};

class FormatError : public std::runtime_error {
public:
    using runtime_error::runtime_error;
};

/// Fills a pattern: Format("{0} of {1:N0}", {3, 12000}) is "3 of 12,000", and doubled braces are single ones.
///
/// Numbers take N, F and D with a number of digits (1,234.50, 1234.50, 0042) or a mask such as 0.00 and #,##0.#; times
/// take a pattern of DateTime. Throws a FormatError when the pattern and the arguments don't fit.
std::string Format(std::string_view pattern, std::span<const FormatArgument> arguments);
std::string Format(std::string_view pattern, std::initializer_list<FormatArgument> arguments);

}  // namespace Engine
