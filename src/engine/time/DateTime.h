#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace Engine {

/// A moment as the calendar and the clock on the wall show it.
struct CalendarTime {
    int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;

    bool operator==(const CalendarTime&) const = default;
};

/// A moment, in steps of 100 ns since the start of year 1. Whether it is universal or local time, its holder knows.
///
/// Texts follow a pattern of d, M, yy or yyyy, H or h (12 hours), m, s and tt (AM or PM); a doubled letter means two
/// digits, other characters stand for themselves.
struct DateTime {
    static constexpr int64_t TicksPerSecond = 10'000'000, UnixStart = 62'135'596'800;
    static constexpr std::string_view General = "M/d/yyyy h:mm:ss tt";

    int64_t ticks = 0;

    static constexpr DateTime FromSeconds(int64_t sinceYearOne) { return {sinceYearOne * TicksPerSecond}; }
    static constexpr DateTime FromUnix(int64_t seconds) { return FromSeconds(UnixStart + seconds); }
    /// Nothing for a day or hour that doesn't exist.
    static std::optional<DateTime> From(const CalendarTime& time);
    static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern);
    /// Any usual American form, or year-month-day with a time or without; fractions of seconds are dropped.
    static std::optional<DateTime> Parse(std::string_view text);

    constexpr int64_t Seconds() const { return ticks / TicksPerSecond; }
    constexpr int64_t UnixSeconds() const { return (ticks - UnixStart * TicksPerSecond) / TicksPerSecond; }
    CalendarTime Calendar() const;
    std::string ToText(std::string_view pattern = General) const;

    constexpr DateTime PlusSeconds(int64_t seconds) const { return {ticks + seconds * TicksPerSecond}; }
    auto operator<=>(const DateTime&) const = default;
};

}  // namespace Engine
