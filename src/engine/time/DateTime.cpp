/*
 * Converts between ticks, calendar fields and text. Calendar fields go through a count of days
 * since the first day of year 1, so that std::chrono settles month lengths and leap years. ToText
 * and Parse both split the pattern with TakeField and therefore agree on its fields. Parse
 * consumes the text in step with the pattern, collects numbers in a CalendarTime and leaves the
 * final range check to From.
 */
#include "engine/time/DateTime.h"

#include "engine/text/Utf8.h"

#include <fmt/format.h>
#include <array>
#include <chrono>

namespace Engine {

namespace {

constexpr int64_t SecondsPerDay = 86'400;
constexpr std::chrono::sys_days FirstDay = std::chrono::year(1) / 1 / 1;

/// A letter and how often it stands there: "yyyy" is one field, so is each other character.
struct Field {
    char letter;
    size_t width;
};

// The pattern must not be empty. "yyyy-M" yields y with width 4, then '-' with width 1, then M
// with width 1. When the run reaches the end, the search returns npos, which the minimum turns
// into the remaining length.
Field TakeField(std::string_view& pattern) {
    const char letter = pattern.front();
    const size_t width = std::min(pattern.find_first_not_of(letter), pattern.size());
    const bool isField = std::string_view("dMyHhmst").find(letter) != std::string_view::npos;
    const Field field{letter, isField ? width : 1};
    pattern.remove_prefix(field.width);
    return field;
}

/// A number of the width that its field asks for; a single letter takes one digit or two.
bool TakeNumber(std::string_view& text, size_t width, int& number) {
    // "M" accepts both "3" and "12", while "yyyy" stops after four digits and leaves a fifth in
    // the text, where the next field has to match it.
    const size_t most = width == 1 ? 2 : width;
    size_t digits = 0;
    number = 0;
    while (digits < most && digits < text.size() && text[digits] >= '0' && text[digits] <= '9') {
        number = number * 10 + (text[digits++] - '0');
    }
    text.remove_prefix(digits);
    // Too few digits fail, so "mm" rejects "5", and a single letter still needs one digit.
    return digits >= width;
}

}  // namespace

std::optional<DateTime> DateTime::From(const CalendarTime& time) {
    const auto isWithin = [](int value, int low, int high) { return value >= low && value <= high; };
    const auto date = std::chrono::year(time.year) / time.month / time.day;
    // The plain numbers are checked as well as the date, because the chrono types are narrower
    // than int and could turn a number far out of range into a valid one. ok() then rejects days
    // that the month lacks, such as 30 February.
    if (!isWithin(time.year, 1, 9999) || !isWithin(time.month, 1, 12) || !isWithin(time.day, 1, 31) || !date.ok() ||
        !isWithin(time.hour, 0, 23) || !isWithin(time.minute, 0, 59) || !isWithin(time.second, 0, 59)) {
        return std::nullopt;
    }
    // 01:00:00 on the second day of year 1 gives 1 * 86400 + 3600 = 90000 seconds.
    const int64_t days = (std::chrono::sys_days(date) - FirstDay).count();
    return FromSeconds(days * SecondsPerDay + time.hour * 3600 + time.minute * 60 + time.second);
}

CalendarTime DateTime::Calendar() const {
    const auto since = std::chrono::seconds(Seconds());
    // Rounding down instead of towards zero keeps the second of the day in 0 to 86399 even before
    // year 1: -1 second is day -1, second 86399.
    const auto days = std::chrono::floor<std::chrono::days>(since);
    const std::chrono::year_month_day date(FirstDay + days);
    // 45296 seconds into the day become 12:34:56.
    const auto second = static_cast<int>((since - days).count());
    return {static_cast<int>(date.year()),
            static_cast<int>(static_cast<unsigned>(date.month())),
            static_cast<int>(static_cast<unsigned>(date.day())),
            second / 3600,
            second / 60 % 60,
            second % 60};
}

std::string DateTime::ToText(std::string_view pattern) const {
    const CalendarTime time = Calendar();
    std::string text;
    while (!pattern.empty()) {
        const Field field = TakeField(pattern);
        // The width only pads with zeros and never cuts: 3 becomes "3" for M and "03" for MM, and
        // 12 stays "12" for both.
        const auto add = [&](int number) { fmt::format_to(std::back_inserter(text), "{:0{}}", number, field.width); };
        switch (field.letter) {
            case 'y':
                add(field.width <= 2 ? time.year % 100 : time.year);
                break;
            case 'M':
                add(time.month);
                break;
            case 'd':
                add(time.day);
                break;
            case 'H':
                add(time.hour);
                break;
            case 'h':
                // Maps 0 to 12, 12 to 12 and 13 to 1, since a 12-hour clock has no hour 0.
                add((time.hour + 11) % 12 + 1);
                break;
            case 'm':
                add(time.minute);
                break;
            case 's':
                add(time.second);
                break;
            case 't':
                text += time.hour < 12 ? "AM" : "PM";
                break;
            default:
                text += field.letter;
        }
    }
    return text;
}

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern) {
    // Fields that the pattern lacks keep their defaults, so a pattern with only a date gives
    // midnight.
    CalendarTime time;
    // Kept apart until the whole pattern is read, because the marker usually follows the hour that
    // it changes.
    std::optional<bool> afternoon;
    while (!pattern.empty()) {
        const Field field = TakeField(pattern);
        bool fits = true;
        switch (field.letter) {
            case 'y':
                fits = TakeNumber(text, field.width, time.year);
                // Short years belong to the 2000s: "99" is read as 2099.
                if (field.width <= 2) time.year += 2000;
                break;
            case 'M':
                fits = TakeNumber(text, field.width, time.month);
                break;
            case 'd':
                fits = TakeNumber(text, field.width, time.day);
                break;
            case 'H':
                fits = TakeNumber(text, field.width, time.hour);
                break;
            case 'h':
                // Checked here because From would accept 0 and 13 to 23 as hours of a 24-hour
                // clock.
                fits = TakeNumber(text, field.width, time.hour) && time.hour >= 1 && time.hour <= 12;
                break;
            case 'm':
                fits = TakeNumber(text, field.width, time.minute);
                break;
            case 's':
                fits = TakeNumber(text, field.width, time.second);
                break;
            case 't':
                // Setting bit 32 turns an ASCII capital into its small letter, so "PM", "pm" and
                // "Pm" all match.
                fits = text.size() >= 2 && (text[1] | 32) == 'm' && ((text[0] | 32) == 'a' || (text[0] | 32) == 'p');
                if (fits) afternoon = (text[0] | 32) == 'p';
                text.remove_prefix(fits ? 2 : 0);
                break;
            default:
                fits = !text.empty() && text.front() == field.letter;
                text.remove_prefix(fits ? 1 : 0);
        }
        if (!fits) return std::nullopt;
    }
    // The text must be used up as well. Otherwise "yyyy-M-d" would match a date with a time and
    // drop the time.
    if (!text.empty()) return std::nullopt;
    // 12 AM becomes 0, 12 PM stays 12 and 3 PM becomes 15.
    if (afternoon) time.hour = time.hour % 12 + (*afternoon ? 12 : 0);
    return From(time);
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
    text = Utf8::Trim(text);
    // This has to come before the search for a fraction, which accepts only digits up to the end:
    // "06:07:08.25Z" first loses the Z, then ".25".
    if (text.ends_with('Z')) text.remove_suffix(1);
    const size_t point = text.find('.');
    if (point != std::string_view::npos && text.find_first_not_of("0123456789", point + 1) == std::string_view::npos) {
        text = text.substr(0, point);
    }
    // The first pattern that fits the whole text wins. Slashes mean month first, so "3/4/2024" is
    // 4 March. The capital T is no field letter and stands for itself.
    for (const std::string_view pattern :
         {General, std::string_view("yyyy-M-d H:mm:ss"), std::string_view("yyyy-M-dTH:mm:ss"),
          std::string_view("yyyy-M-d"), std::string_view("M/d/yyyy"), std::string_view("M/d/yyyy h:mm tt"),
          std::string_view("M/d/yyyy H:mm:ss"), std::string_view("M/d/yyyy H:mm")}) {
        if (const auto time = Parse(text, pattern)) return time;
    }
    return std::nullopt;
}

}  // namespace Engine
