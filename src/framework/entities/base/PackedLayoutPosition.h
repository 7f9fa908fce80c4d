#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

namespace Tolvar::SDK {

/// Describes one bit field of a packed value of the unsigned type `T`.
template<class T>
struct PackedLayoutPosition {
    /// `size` is from 1 to 31 bits, and `size + offset` is at most the number of bits of `T`.
    constexpr PackedLayoutPosition(int size, int offset)
        : maxValue(static_cast<int32_t>((1u << size) - 1)),
          bitOffset(static_cast<uint8_t>(offset)),
          maskSelect(static_cast<T>(static_cast<uint32_t>(maxValue) << offset)) {}

    /// Returns `pack` with the field replaced by `value`; a bool counts as 1 or 0. Throws if the value doesn't fit.
    [[nodiscard]] constexpr T Set(T pack, uint32_t value) const {
        if (value > static_cast<uint32_t>(maxValue))
            throw std::out_of_range("Maximum value is " + std::to_string(maxValue));
        return static_cast<T>((pack & ~maskSelect) | value << bitOffset);
    }
    constexpr T Get(T pack) const { return static_cast<T>((pack & maskSelect) >> bitOffset); }
    /// Returns whether both packs hold the same value in this field.
    constexpr bool Compare(T a, T b) const { return Get(a) == Get(b); }

    int32_t maxValue;
    uint8_t bitOffset;
    T maskSelect;
};

using PackedLayoutPosition_USHORT = PackedLayoutPosition<uint16_t>;
using PackedLayoutPosition_UINT = PackedLayoutPosition<uint32_t>;

}  // namespace Tolvar::SDK
