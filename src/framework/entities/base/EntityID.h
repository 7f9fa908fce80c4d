#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/Core.h"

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
    constexpr int GetID() const { return (packed & IDMask) >> 1; }
    constexpr bool GetDefault() const { return (packed & DefaultMask) != 0; }
    constexpr bool GetGlobal() const { return (packed & GlobalMask) != 0; }

    std::string AsText() const;

    auto operator<=>(const EntityID&) const = default;

private:
    static constexpr uint16_t DefaultMask = 0x0001, IDMask = 0x7FFE, GlobalMask = 0x8000;

    uint16_t packed = 0;
};

}  // namespace Tolvar::SDK

template<>
struct std::hash<Tolvar::SDK::EntityID> {
    size_t operator()(Tolvar::SDK::EntityID id) const noexcept { return id.GetValue(); }
};
