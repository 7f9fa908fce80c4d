#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// A date and time of day, split into fields.
struct CalendarTime {
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;

    bool operator==(const CalendarTime&) const = default;
};

/// A point in time, in ticks of 100 ns since the start of year 1. It doesn't record whether it is UTC or local time.
///
/// Texts follow a pattern of d, M, yy or yyyy, H or h (12 hours), m, s and tt (AM or PM); a doubled letter means two
/// digits, other characters stand for themselves.
struct DateTime {
    static constexpr int64_t TicksPerSecond = 10'000'000, UnixStart = 62'135'596'800;
    static constexpr std::string_view General = "M/d/yyyy h:mm:ss tt";

    int64_t ticks = 0;

    static constexpr DateTime FromSeconds(int64_t sinceYearOne) { return {sinceYearOne * TicksPerSecond}; }
    static constexpr DateTime FromUnix(int64_t seconds) { return FromSeconds(UnixStart + seconds); }
    /// Returns nothing if the date or time is invalid.
    static std::optional<DateTime> From(const CalendarTime& time);
    static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern);
    /// Parses common US formats, or year-month-day with an optional time. Fractions of seconds are dropped.
    static std::optional<DateTime> Parse(std::string_view text);

    constexpr int64_t Seconds() const { return ticks / TicksPerSecond; }
    constexpr int64_t UnixSeconds() const { return (ticks - UnixStart * TicksPerSecond) / TicksPerSecond; }
    CalendarTime Calendar() const;
    std::string ToText(std::string_view pattern = General) const;

    constexpr DateTime PlusSeconds(int64_t seconds) const { return {ticks + seconds * TicksPerSecond}; }
    auto operator<=>(const DateTime&) const = default;
};

}  // namespace Engine
