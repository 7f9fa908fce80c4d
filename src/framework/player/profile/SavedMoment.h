#pragma once

#include <string>

#include "core/Core.h"
#include "engine/time/WallClock.h"

namespace Tolvar::SDK {

/// Converts local times to and from their saved form: UTC ticks with the top bit set for "local". The saved value means
/// the same instant in every time zone.
class SavedMoment {
public:
    static std::string Now() { return Write(WallClock::Now().Local()); }
    static std::string Write(DateTime local) {
        const WallTime now = WallClock::Now();
        const int64_t universal = now.universal.ticks + (local.ticks - now.Local().ticks);
        return std::to_string(static_cast<int64_t>(Local | static_cast<uint64_t>(universal)));
    }
    /// Returns the saved moment in local time, or the current time if the value is invalid.
    static DateTime Read(int64_t saved) {
        const auto bits = static_cast<uint64_t>(saved);
        const DateTime moment{static_cast<int64_t>(bits & Ticks)};
        const WallTime now = WallClock::Now();
        if (moment > *DateTime::From({.year = 9999})) return now.Local();
        return (bits & Local) != 0 ? now.ToLocal(moment) : moment;
    }
    /// Returns whether the clock has been set back since the given local time. A time more than a day ahead comes from
    /// a clock that was wrong then, so it doesn't count.
    static bool IsAhead(DateTime moment) {
        const DateTime now = WallClock::Now().Local();
        return now < moment && moment < now.PlusSeconds(86'400);
    }

private:
    static constexpr uint64_t Local = 1ull << 63, Ticks = (1ull << 62) - 1;
};

}  // namespace Tolvar::SDK
