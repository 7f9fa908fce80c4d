#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

namespace Tolvar::SDK {

/// Describes one bit field of a packed 32-bit value.
struct PackedLayoutPosition_UINT {
    /// `size` is from 1 to 31 bits, and `size + offset` is at most 32.
    constexpr PackedLayoutPosition_UINT(int size, int offset)
        : maxValue(static_cast<int32_t>((1u << size) - 1)),
          bitOffset(static_cast<uint8_t>(offset)),
          maskSelect(static_cast<uint32_t>(maxValue) << offset) {}

    /// Returns `pack` with the field replaced by `value`; a bool counts as 1 or 0. Throws if the value doesn't fit.
    [[nodiscard]] constexpr uint32_t Set(uint32_t pack, uint32_t value) const {
        if (value > static_cast<uint32_t>(maxValue))
            throw std::out_of_range("Maximum value is " + std::to_string(maxValue));
        return (pack & ~maskSelect) | value << bitOffset;
    }
    constexpr uint32_t Get(uint32_t pack) const { return (pack & maskSelect) >> bitOffset; }
    /// Returns whether both packs hold the same value in this field.
    constexpr bool Compare(uint32_t a, uint32_t b) const { return Get(a) == Get(b); }

    int32_t maxValue;
    uint8_t bitOffset;
    uint32_t maskSelect;
};

}  // namespace Tolvar::SDK
