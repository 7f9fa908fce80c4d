#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

/// Names an entity in saves, in 16 bits: a number, whether designers placed it in the scene, and whether it exists in
/// all scenes. 0 stands for none yet.
class EntityID {
public:
    static constexpr int MaxLocalID = 16383;

    constexpr EntityID() = default;
    constexpr explicit EntityID(uint16_t packedValue) : packed(packedValue) {}
    /// Throws when the number is too large.
    EntityID(int localId, bool isDefault, bool isGlobal);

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
