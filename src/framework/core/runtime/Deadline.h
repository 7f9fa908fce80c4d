#pragma once

#include <algorithm>
#include <compare>
#include <limits>

#include "core/runtime/Clocks.h"
#include "engine/types/FieldTraits.h"

namespace Tolvar::SDK {

/// The end of a wait, as a second of `Clocks::time`. Everything that takes a known time holds one: production, builds,
/// trips, cooldowns, offers. A wait never lasts longer than planned, because that clock doesn't go back.
///
/// To be called when a deadline is over, pass it to `Delay::CallInQueueAt`; a routine awaits `Until` with `IsOver`.
class Deadline {
public:
    /// No deadline: it isn't set, and it is over.
    constexpr Deadline() = default;
    /// Takes a saved or shared second. Limits values that no wait could reach, so that sums with it can't overflow.
    constexpr explicit Deadline(int64_t second) : end(std::clamp<int64_t>(second, 0, Latest)) {}
    static Deadline In(int64_t seconds) { return Deadline(Clocks::time + std::clamp(seconds, -Latest, Latest)); }
    static constexpr Deadline Never() { return Deadline(Latest); }

    bool IsSet() const { return end > 0; }
    bool IsOver() const { return Clocks::time >= end; }
    bool IsRunning() const { return !IsOver(); }
    int SecondsLeft() const {
        return static_cast<int>(std::clamp<int64_t>(end - Clocks::time, 0, std::numeric_limits<int>::max()));
    }
    /// Returns the second of `Clocks::time` at which it ends, or 0 if it isn't set. Saves hold this number.
    int64_t End() const { return end; }

    auto operator<=>(const Deadline&) const = default;

    friend Value ToValue(const Deadline& deadline) { return deadline.end; }
    friend const char* FromValue(Deadline& deadline, const Value& value) {
        const auto second = value.TryTo<int64_t>();
        if (!second) return "a time in seconds";
        deadline = Deadline(*second);
        return nullptr;
    }

private:
    static constexpr int64_t Latest = 1'000'000'000'000;  // in about 30,000 years

    int64_t end = 0;
};

}  // namespace Tolvar::SDK
