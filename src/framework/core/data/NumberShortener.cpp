#include "core/data/NumberShortener.h"

#include <fmt/format.h>

#include <array>
#include <cmath>

#include "core/data/General.h"
#include "engine/text/NumberText.h"

namespace Tolvar::SDK {

namespace {

// "", K, M, B, T, then aa to zz, Aa to Az, Ba to Bz and Ca to Cq.
std::string Suffix(size_t thousands) {
    static constexpr std::array<const char*, 5> First{"", "K", "M", "B", "T"};
    if (thousands < First.size()) return First[thousands];
    const size_t index = thousands - First.size();
    if (index >= 95) return "???";
    const char letter = static_cast<char>('a' + index % 26);
    return {index < 26 ? letter : static_cast<char>('A' + index / 26 - 1), letter};
}

}  // namespace

std::string SpacedNumber(double count) {
    if (!(count >= 1)) return "0";
    std::string text = fmt::format("{:.0f}", std::floor(count));
    const std::string separator = General::DoubleSpaceSymbol();
    for (size_t place = text.size(); place > 3;) text.insert(place -= 3, separator);
    return text;
}

std::string ShortenNumber(double count) {
    if (!(count >= 1)) return "0";
    if (std::isinf(count)) return "???";
    if (count < General::DoubleShortenMinValue()) return SpacedNumber(count);
    // With 15 digits, a number such as 1e90 doesn't show that a double can only approximate it.
    char buffer[24];
    const std::string_view exact(buffer, fmt::format_to(buffer, "{:.14e}", std::floor(count)));
    const std::string digits{exact[0], exact[2], exact[3]};
    const size_t power = *ParseInteger<size_t>(exact.substr(exact.find('e') + 1));
    if (power < 3) return digits.substr(0, power + 1);
    const size_t whole = power % 3 + 1;
    std::string text = digits;
    if (whole < 3) {
        text.insert(whole, ".");
        text.erase(text.find_last_not_of('0') + 1);
        if (text.ends_with('.')) text.pop_back();
    }
    return text + Suffix(power / 3);
}

}  // namespace Tolvar::SDK
