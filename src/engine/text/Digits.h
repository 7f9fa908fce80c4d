#pragma once

#include <concepts>
#include <cstdint>

namespace Engine {

/// The significant decimal digits of a number, from which all formats are built.
struct Digits {
    static constexpr int OfDouble = 15, OfFloat = 7;

    template<std::integral Integer>
    explicit Digits(Integer value) : Digits(value < 0 ? 0 - static_cast<uint64_t>(value) : value, value < 0) {}
    /// Both take finite numbers only.
    explicit Digits(double value) : Digits(value, OfDouble) {}
    explicit Digits(float value) : Digits(static_cast<double>(value), OfFloat) {}

    bool IsWhole() const { return count <= point; }
    /// Returns the digit at the position 10^power.
    char At(int power) const {
        const int index = point - 1 - power;
        return index >= 0 && index < count ? digits[index] : '0';
    }
    /// Rounds half away from zero: 0.125 to two places is 0.13.
    void RoundTo(int places);

    bool negative = false;
    int count = 0;  // without zeros at the end; 0 for the number 0
    int point = 0;  // how many digits stand before the decimal point; below 0 for numbers below 0.1
    char digits[20] = {};

private:
    Digits(uint64_t magnitude, bool isNegative);
    Digits(double value, int significant);
    void DropZeros();
};

}  // namespace Engine
