#include "engine/text/NumberText.h"

#include "engine/text/Digits.h"
#include "engine/text/Utf8.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

namespace Engine {

namespace {

char* WriteNumber(char* to, std::string_view text) { return std::copy(text.begin(), text.end(), to); }

char* WritePlain(char* to, const Digits& number) {
    if (number.point <= 0) {
        to = WriteNumber(to, "0.");
        to = std::fill_n(to, -number.point, '0');
        return std::copy_n(number.digits, number.count, to);
    }
    for (int i = 0; i < std::max(number.count, number.point); i++) {
        if (i == number.point) *to++ = '.';
        *to++ = i < number.count ? number.digits[i] : '0';
    }
    return to;
}

char* WriteWithExponent(char* to, const Digits& number) {
    *to++ = number.digits[0];
    if (number.count > 1) *to++ = '.';
    to = std::copy_n(number.digits + 1, number.count - 1, to);
    const int exponent = number.point - 1;
    to = WriteNumber(to, exponent < 0 ? "E-" : "E+");
    if (std::abs(exponent) < 10) *to++ = '0';
    return std::to_chars(to, to + 3, std::abs(exponent)).ptr;
}

template<class Float>
char* WriteGeneral(char* to, Float value, int significant) {
    const Float firstTooLong = significant == Digits::OfDouble ? Float(1e15) : Float(1e7);
    if (std::abs(value) < firstTooLong && value == static_cast<Float>(static_cast<int64_t>(value))) {
        return std::to_chars(to, to + 20, static_cast<int64_t>(value)).ptr;
    }
    if (std::isnan(value)) return WriteNumber(to, "NaN");
    if (std::isinf(value)) return WriteNumber(to, value < 0 ? "-Infinity" : "Infinity");
    const Digits number(value);
    if (number.negative) *to++ = '-';
    const bool isPlain = number.point > -4 && number.point <= significant;
    return isPlain ? WritePlain(to, number) : WriteWithExponent(to, number);
}

}  // namespace

NumberText::NumberText(double value) : end(WriteGeneral(text, value, Digits::OfDouble)) {}
NumberText::NumberText(float value) : end(WriteGeneral(text, value, Digits::OfFloat)) {}

std::optional<double> ParseDouble(std::string_view text) {
    if (text.starts_with('+')) text.remove_prefix(text.starts_with("+-") ? 0 : 1);
    const char* end = text.data() + text.size();
    const size_t first = text.starts_with('-') ? 1 : 0;
    // Rejects the words "inf" and "nan", which the standard library would accept.
    if (first >= text.size() || (text[first] != '.' && (text[first] < '0' || text[first] > '9'))) return std::nullopt;

    double value = 0;
    const auto [stop, error] = std::from_chars(text.data(), end, value);
    if (stop != end) return std::nullopt;
    if (error == std::errc()) return value;
    // The largest double, written with 15 digits, is a little larger than itself: it must still be read back.
    constexpr double Largest = std::numeric_limits<double>::max();
    return std::clamp(std::strtod(std::string(text).c_str(), nullptr), -Largest, Largest);
}

std::optional<double> ParseGroupedDouble(std::string_view text) {
    text = Utf8::Trim(text);
    const size_t whole = std::min(text.find_first_of(".eE"), text.size());
    if (text.starts_with(',') || text.substr(0, whole).find(',') == std::string_view::npos) return ParseDouble(text);
    std::string plain(text);
    plain.erase(std::remove(plain.begin(), plain.begin() + static_cast<std::ptrdiff_t>(whole), ','),
                plain.begin() + static_cast<std::ptrdiff_t>(whole));
    return ParseDouble(plain);
}

}  // namespace Engine
