/*
 * Tests bits through the underlying type, since a scoped enumeration has no & of its own.
 */
#pragma once

#include <type_traits>

/// Tests on enumerations whose members are bits.
namespace Tolvar::SDK::ExEnum {

template<class E>
constexpr bool HasAllFlags(E value, E flags) {
    using Bits = std::underlying_type_t<E>;
    // Empty flags pass, as 0 == 0.
    return (static_cast<Bits>(value) & static_cast<Bits>(flags)) == static_cast<Bits>(flags);
}

template<class E>
constexpr bool HasAnyFlags(E value, E flags) {
    using Bits = std::underlying_type_t<E>;
    // Empty flags fail here, unlike in HasAllFlags.
    return (static_cast<Bits>(value) & static_cast<Bits>(flags)) != 0;
}

}  // namespace Tolvar::SDK::ExEnum
