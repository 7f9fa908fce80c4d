#include "engine/text/Format.h"

#include "engine/text/Digits.h"
#include "engine/text/NumberText.h"
#include "engine/text/Split.h"

#include <algorithm>
#include <cmath>

namespace Engine {

namespace {

/// How a number is to look, whichever way the pattern says it.
struct NumberStyle {
    int leastWhole = 1, leastPlaces = 0, mostPlaces = 0;
    bool isGrouped = false;
};

int CountOf(std::string_view text, char letter) { return static_cast<int>(std::ranges::count(text, letter)); }

/// "N2", "F1" or "D4": a letter and a number of digits.
std::optional<NumberStyle> ReadLetterStyle(std::string_view style) {
    const int given = style.size() > 1 ? ParseInteger<int>(style.substr(1)).value_or(-1) : -2;
    if (given == -1 || given > 99) return std::nullopt;
    const int places = given < 0 ? 2 : given;
    switch (style.front() | 32) {
        case 'n':
            return NumberStyle{1, places, places, true};
        case 'f':
            return NumberStyle{1, places, places, false};
        case 'd':
            return NumberStyle{std::max(given, 1), 0, 0, false};
        default:
            return std::nullopt;
    }
}

/// "#,##0.0#": a 0 is always shown, a # only when it counts.
std::optional<NumberStyle> ReadMask(std::string_view style) {
    const auto [whole, places] = SplitAt(style, '.');
    if (whole.find_first_not_of("#0,") != std::string_view::npos) return std::nullopt;
    if (places.find_first_not_of("#0") != std::string_view::npos) return std::nullopt;
    return NumberStyle{CountOf(whole, '0'), CountOf(places, '0'), static_cast<int>(places.size()),
                       CountOf(whole, ',') > 0};
}

void AppendStyled(std::string& text, Digits number, const NumberStyle& style) {
    number.RoundTo(style.mostPlaces);
    if (number.negative) text += '-';
    for (int power = std::max(number.point, style.leastWhole) - 1; power >= 0; power--) {
        text += number.At(power);
        if (style.isGrouped && power > 0 && power % 3 == 0) text += ',';
    }
    const int places = std::max(style.leastPlaces, number.count - number.point);
    if (places > 0) text += '.';
    for (int place = 1; place <= places; place++) text += number.At(-place);
}

template<class Number>
void AppendNumber(std::string& text, Number number, std::string_view style) {
    if constexpr (std::floating_point<Number>) {
        if (!std::isfinite(number)) style = {};
    }
    if (style.empty()) {
        text += NumberText(number);
        return;
    }
    const bool isMask = std::string_view("#0,.").find(style.front()) != std::string_view::npos;
    const auto numberStyle = isMask ? ReadMask(style) : ReadLetterStyle(style);
    const Digits digits(number);
    if (!numberStyle) throw FormatError("no style for numbers: " + std::string(style));
    if ((style.front() | 32) == 'd' && !digits.IsWhole()) throw FormatError("D is for whole numbers only");
    AppendStyled(text, digits, *numberStyle);
}

void AppendValue(std::string& text, std::string_view value, std::string_view) { text += value; }
void AppendValue(std::string& text, DateTime value, std::string_view style) {
    text += value.ToText(style.empty() ? DateTime::General : style);
}
template<class Number>
void AppendValue(std::string& text, Number value, std::string_view style) {
    AppendNumber(text, value, style);
}

}  // namespace

void FormatArgument::AppendTo(std::string& text, std::string_view style) const {
    std::visit([&](const auto& held) { AppendValue(text, held, style); }, value);
}

std::string Format(std::string_view pattern, std::span<const FormatArgument> arguments) {
    const auto fail = [&](const char* reason) {
        throw FormatError(std::string(reason) + " in \"" + std::string(pattern) + '"');
    };
    std::string text;
    for (size_t at = 0; at < pattern.size(); at++) {
        const char letter = pattern[at];
        if (letter != '{' && letter != '}') {
            text += letter;
        } else if (at + 1 < pattern.size() && pattern[at + 1] == letter) {
            text += letter;
            at++;
        } else {
            const size_t end = pattern.find('}', at);
            if (letter == '}' || end == std::string_view::npos) fail("a single brace");
            const auto [number, style] = SplitAt(pattern.substr(at + 1, end - at - 1), ':');
            const auto index = ParseInteger<size_t>(number);
            if (!index || *index >= arguments.size()) fail("no value for a field");
            arguments[*index].AppendTo(text, style);
            at = end;
        }
    }
    return text;
}

std::string Format(std::string_view pattern, std::initializer_list<FormatArgument> arguments) {
    return Format(pattern, std::span(arguments.begin(), arguments.size()));
}

}  // namespace Engine
