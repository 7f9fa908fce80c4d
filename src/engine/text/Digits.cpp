/*
 * Splits a number into its significant digits and the place of the decimal point: 12.5 becomes
 * "125" with point 2. Construction and rounding both end in DropZeros, so zero has a single form,
 * with count and point 0 and no sign.
 */
#include "engine/text/Digits.h"

#include <charconv>
#include <cmath>
#include <iterator>

namespace Engine {

Digits::Digits(uint64_t magnitude, bool isNegative) : negative(isNegative) {
    count = point = static_cast<int>(std::to_chars(digits, std::end(digits), magnitude).ptr - digits);
    DropZeros();
}

Digits::Digits(double value, int significant) : negative(std::signbit(value)) {
    // Fast path: most numbers become integers when multiplied by a million. The rounding error of the product is too
    // small to affect 15 digits.
    constexpr int Places = 6;
    const double scaled = std::abs(value) * 1e6;
    if (significant == OfDouble && scaled >= 1 && scaled < 1e15 &&
        scaled == static_cast<double>(static_cast<int64_t>(scaled))) {
        count = static_cast<int>(std::to_chars(digits, std::end(digits), static_cast<int64_t>(scaled)).ptr - digits);
        // 0.05 is scaled to 50000, whose 5 digits give point 5 - 6 = -1.
        point = count - Places;
        DropZeros();
        return;
    }
    char text[32];
    const char* end =
        std::to_chars(text, std::end(text), std::abs(value), std::chars_format::scientific, significant - 1).ptr;
    digits[0] = text[0];
    // The text looks like "1.25e+01", so the decimal point at index 1 is skipped.
    for (int i = 1; i < significant; i++) digits[i] = text[i + 1];
    const char* exponent = text + significant + 2;
    // std::from_chars doesn't accept a plus sign.
    std::from_chars(exponent + (*exponent == '+' ? 1 : 0), end, point);
    count = significant;
    // Exponent 0 already means one digit before the point.
    point++;
    DropZeros();
}

void Digits::DropZeros() {
    while (count > 0 && digits[count - 1] == '0') count--;
    if (count > 0) return;
    point = 0;
    negative = false;
}

void Digits::RoundTo(int places) {
    const int kept = point + places;
    if (kept >= count) return;
    // If `kept` is negative, the number is below half a unit of the last place and becomes 0.
    const bool up = kept >= 0 && digits[kept] >= '5';
    count = kept > 0 ? kept : 0;
    if (up) {
        while (count > 0 && digits[count - 1] == '9') count--;
        if (count > 0) {
            digits[count - 1]++;
        } else {
            digits[count++] = '1';
            // 9.99 to one place loses its nines and becomes "1" with point 2, which is 10. With
            // nothing kept, 0.06 becomes "1" with point 0, which is 0.1.
            point = kept > 0 ? point + 1 : 1 - places;
        }
    }
    DropZeros();
}

}  // namespace Engine
