/*
 * Checks the calendar arithmetic of DateTime, which counts from the start of year 1, and its text
 * forms. Text with a pattern must go both ways without loss, while Parse without one accepts
 * several usual forms.
 */
#include "engine/time/DateTime.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(DateTime, CountsFromYearOne) {
    EXPECT_EQ(DateTime().Calendar(), CalendarTime());
    EXPECT_EQ(DateTime::FromUnix(0).Calendar(), (CalendarTime{1970, 1, 1}));
    EXPECT_EQ(DateTime::FromUnix(0).Seconds(), 62'135'596'800);
    // This is less than a second before 1970, where rounding down would give -1.
    EXPECT_EQ(DateTime{-1}.PlusSeconds(DateTime::UnixStart).UnixSeconds(), 0) << "cut towards zero";
    const CalendarTime leapDay{2024, 2, 29, 23, 59, 58};
    EXPECT_EQ(DateTime::From(leapDay)->UnixSeconds(), 1'709'251'198);
    EXPECT_EQ(DateTime::From(leapDay)->Calendar(), leapDay);
    // 2023 has no 29 February, years start at 1 and hours end at 23.
    for (const CalendarTime& wrong : {CalendarTime{2023, 2, 29}, CalendarTime{0, 1, 1}, CalendarTime{2023, 13, 1},
                                      CalendarTime{2023, 1, 1, 24}, CalendarTime{2023, 1, 1, 0, -1}}) {
        EXPECT_EQ(DateTime::From(wrong), std::nullopt);
    }
}

TEST(DateTime, WritesAndReadsPatterns) {
    struct Case {
        const char *pattern, *text;
        CalendarTime time;
    };
    // With tt, twelve comes before one: 12 AM is hour 0 and 12 PM is hour 12.
    for (const Case& c : {Case{"yyyy-MM-dd HH:mm:ss", "2024-03-09 04:05:06", {2024, 3, 9, 4, 5, 6}},
                          Case{"dd.MM.yy H:mm", "09.11.24 4:05", {2024, 11, 9, 4, 5, 0}},
                          Case{"M/d/yyyy h:mm:ss tt", "3/9/2024 12:05:06 AM", {2024, 3, 9, 0, 5, 6}},
                          Case{"M/d/yyyy h:mm:ss tt", "12/31/2024 12:00:00 PM", {2024, 12, 31, 12, 0, 0}},
                          Case{"M/d/yyyy h:mm:ss tt", "12/31/2024 11:00:00 PM", {2024, 12, 31, 23, 0, 0}}}) {
        SCOPED_TRACE(c.text);
        const auto time = DateTime::From(c.time);
        EXPECT_EQ(time->ToText(c.pattern), c.text);
        EXPECT_EQ(DateTime::Parse(c.text, c.pattern), time);
        EXPECT_EQ(DateTime::Parse(std::string(c.text) + " ", c.pattern), std::nullopt);
        // Without its first character the text may fail or give another time. The start of year 1
        // stands in for a failure, as no case uses it.
        EXPECT_EQ(DateTime::Parse(std::string_view(c.text).substr(1), c.pattern).value_or(DateTime()) == *time, false);
    }
    // H takes a single digit, but mm wants two.
    EXPECT_EQ(DateTime::Parse("09.11.24 4:5", "dd.MM.yy H:mm"), std::nullopt);
}

TEST(DateTime, ReadsTheUsualForms) {
    const auto day = DateTime::From({2024, 3, 9}), time = DateTime::From({2024, 3, 9, 14, 5, 7});
    // Fractions of a second are dropped, and with slashes the month comes before the day.
    for (const char* text : {"3/9/2024 2:05:07 PM", " 03/09/2024 14:05:07 ", "2024-03-09 14:05:07",
                             "2024-03-09T14:05:07.123456Z", "2024-03-09T14:05:07Z"}) {
        EXPECT_EQ(DateTime::Parse(text), time) << text;
    }
    for (const char* text : {"3/9/2024", "2024-03-09", "3/9/2024 12:00 AM"})
        EXPECT_EQ(DateTime::Parse(text), day) << text;
    for (const char* wrong : {"", "9", "13/9/2024", "2024-02-30", "3/9/2024 13:00 PM", "yesterday", "."}) {
        EXPECT_EQ(DateTime::Parse(wrong), std::nullopt) << wrong;
    }
}
