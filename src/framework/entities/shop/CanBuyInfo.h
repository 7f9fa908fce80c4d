#pragma once

#include <cstdint>
#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

/// Bit flags for the reasons why the player can't buy something.
enum class CanBuyResult : uint8_t {
    Success = 0,
    FailNotBuyable = 1,
    FailInsufficientLevel = 2,
    FailLimitReached = 4,
    FailNeedParent = 8,
    FailPoplulationLimit = 16,
    FailCustom = 32
};

constexpr CanBuyResult operator|(CanBuyResult a, CanBuyResult b) {
    return static_cast<CanBuyResult>(static_cast<uint8_t>(a) | static_cast<uint8_t>(b));
}
constexpr CanBuyResult& operator|=(CanBuyResult& a, CanBuyResult b) { return a = a | b; }

/// The result of a purchase check, with a message that identifies the reason for a refusal.
struct CanBuyInfo {
    /// Uses the name of the lowest set flag as the message.
    CanBuyInfo(CanBuyResult result);
    CanBuyInfo(CanBuyResult result, std::string message) : Type(result), Message(std::move(message)) {}

    CanBuyResult Type;
    std::string Message;

    explicit operator bool() const { return Type == CanBuyResult::Success; }
};

}  // namespace Tolvar::SDK
