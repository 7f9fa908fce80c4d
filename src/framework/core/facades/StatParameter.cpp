/*
 * Converts parameter values between numbers and text. The setters write text that the numeric
 * getters can parse back, and reading ignores blanks around it.
 */
#include "core/facades/StatParameter.h"

#include <fmt/format.h>
#include <charconv>
#include <string_view>

namespace Tolvar::SDK {

namespace {

std::string_view WithoutBlanks(std::string_view text) {
    constexpr std::string_view Blanks = " \t\n\v\f\r";
    const size_t first = text.find_first_not_of(Blanks);
    return first == std::string_view::npos ? "" : text.substr(first, text.find_last_not_of(Blanks) - first + 1);
}

template<class Number>
Number ParseOrZero(std::string_view text) {
    text = WithoutBlanks(text);
    // from_chars accepts no leading plus, so one is dropped: "+5" gives 5. "+-5" keeps its plus
    // and so gives 0 instead of -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // Text behind the number and an overflow both give 0: "12abc" is 0, not 12.
    return error == std::errc() && end == text.data() + text.size() ? number : 0;
}

}  // namespace

bool StatParameter::HasName() const { return !WithoutBlanks(Name).empty(); }
bool StatParameter::HasValue() const { return !WithoutBlanks(Value).empty(); }

int64_t StatParameter::AsLong() const { return ParseOrZero<int64_t>(Value); }
double StatParameter::AsDouble() const { return ParseOrZero<double>(Value); }

void StatParameterLong::SetLong(int64_t value) { Value = std::to_string(value); }
void StatParameterDouble::SetDouble(double value) { Value = fmt::format("{}", value); }

}  // namespace Tolvar::SDK
