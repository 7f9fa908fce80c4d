#pragma once

#include <algorithm>
#include <compare>
#include <limits>

#include "core/runtime/Clocks.h"
#include "engine/values/Value.h"

namespace Tolvar::SDK {

/// The end of a wait, as a second of `Clocks::time`. Everything that takes a known time holds one: production, builds,
/// trips, cooldowns, offers. A wait never lasts longer than planned, because that clock doesn't go back.
///
/// `Delay::CallInQueueAt` makes a call when it is over, and a routine can await `Until` with `IsOver`.
class Deadline {
public:
    /// No deadline: it isn't set, and it is over.
    constexpr Deadline() = default;
    /// Takes a second of `Clocks::time`, for example from a save. Some owners give -1 a meaning of their own. Limits
    /// other values that no wait could reach, so that sums can't overflow.
    constexpr explicit Deadline(int64_t second) : end(std::clamp<int64_t>(second, -1, Latest)) {}
    static Deadline In(int64_t seconds) { return Deadline(Clocks::time + std::clamp(seconds, -Latest, Latest)); }
    static constexpr Deadline Never() { return Deadline(Latest); }

    Deadline& operator+=(int64_t seconds) { return *this = Deadline(end + std::clamp(seconds, -Latest, Latest)); }
    Deadline& operator-=(int64_t seconds) { return *this += -std::max(seconds, -Latest); }
    Deadline operator+(int64_t seconds) const { return Deadline(*this) += seconds; }
    /// Makes it end now, or keeps it if it is over.
    void Finish() { end = std::min(end, Clocks::time); }

    bool IsSet() const { return end > 0; }
    bool IsOver() const { return Clocks::time >= end; }
    bool IsRunning() const { return !IsOver(); }
    int SecondsLeft() const {
        return static_cast<int>(std::clamp<int64_t>(end - Clocks::time, 0, std::numeric_limits<int>::max()));
    }
    /// Returns the second of `Clocks::time` at which it ends. Saves hold this number.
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
