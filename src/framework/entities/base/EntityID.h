#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/Core.h"
#include "entities/base/PackedLayoutPosition.h"

namespace Tolvar::SDK {

/// Identifies an entity in saves. Its 16 bits hold a local number, a "default" flag (placed by a designer) and a
/// "global" flag (exists in all scenes). The value 0 means that no id is assigned.
class EntityID {
public:
    static constexpr int MaxLocalID = 16383;

    struct Flags {
        bool isDefault = false, isGlobal = false;
    };

    constexpr EntityID() = default;
    constexpr explicit EntityID(uint16_t packedValue) : packed(packedValue) {}
    /// Throws if `localId` exceeds `MaxLocalID`.
    EntityID(int localId, Flags flags);

    constexpr uint16_t GetValue() const { return packed; }
    constexpr int GetID() const { return idMask.Get(packed); }
    constexpr bool GetDefault() const { return defaultMask.Get(packed) != 0; }
    constexpr bool GetGlobal() const { return globalMask.Get(packed) != 0; }

    // These return a copy with one part replaced. `SetID` throws if `localId` exceeds `MaxLocalID`.

    [[nodiscard]] constexpr EntityID SetID(int localId) const {
        return EntityID(idMask.Set(packed, static_cast<uint32_t>(localId)));
    }
    [[nodiscard]] constexpr EntityID SetDefault(bool value) const { return EntityID(defaultMask.Set(packed, value)); }
    [[nodiscard]] constexpr EntityID SetGlobal(bool value) const { return EntityID(globalMask.Set(packed, value)); }

    // These compare a single part.

    constexpr bool IsSameID(EntityID other) const { return idMask.Compare(packed, other.packed); }
    constexpr bool IsSameDefault(EntityID other) const { return defaultMask.Compare(packed, other.packed); }
    constexpr bool IsSameGlobal(EntityID other) const { return globalMask.Compare(packed, other.packed); }

    std::string AsText() const;
    /// Returns the binary digits without leading zeros.
    std::string AsBinary() const;

    auto operator<=>(const EntityID&) const = default;

private:
    static constexpr PackedLayoutPosition_USHORT idMask{14, 1}, defaultMask{1, 0}, globalMask{1, 15};

    uint16_t packed = 0;
};

}  // namespace Tolvar::SDK

template<>
struct std::hash<Tolvar::SDK::EntityID> {
    size_t operator()(Tolvar::SDK::EntityID id) const noexcept { return id.GetValue(); }
};
