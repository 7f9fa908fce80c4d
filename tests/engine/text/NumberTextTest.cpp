/*
 * Pins how numbers turn into text and back. Tables hold the edges of rounding and of the exponent
 * form, and a random run compares the result with the C library's. The parsers must return nullopt
 * rather than a number read from just a part of the text.
 */
#include "engine/text/NumberText.h"

#include <gtest/gtest.h>
#include <bit>
#include <cmath>
#include <random>

using namespace Engine;

TEST(NumberText, ShowsDoublesWithFifteenDigits) {
    struct Case {
        double value;
        const char* text;
    };
    // Rounding comes before the choice of form: 999999999999999.9 rounds up to 10^15, which has
    // sixteen digits and so turns into 1E+15, while 99999999999999.99 becomes a 1 with fourteen
    // zeros and stays plain.
    for (const Case& c :
         {Case{0, "0"}, Case{-0.0, "0"}, Case{3, "3"}, Case{2.5, "2.5"}, Case{-100, "-100"},
          Case{1.0 / 3, "0.333333333333333"}, Case{0.1 + 0.2, "0.3"}, Case{0.0001, "0.0001"}, Case{1e-5, "1E-05"},
          Case{-1.25e-7, "-1.25E-07"}, Case{999999999999999, "999999999999999"}, Case{1e15, "1E+15"},
          Case{1.5e20, "1.5E+20"}, Case{99999999999999.99, "100000000000000"}, Case{999999999999999.9, "1E+15"},
          Case{1e-300, "1E-300"}, Case{INFINITY, "Infinity"}, Case{-INFINITY, "-Infinity"}, Case{NAN, "NaN"}}) {
        EXPECT_EQ(NumberText(c.value).ToString(), c.text);
    }
}

TEST(NumberText, ShowsFloatsWithSevenDigits) {
    struct Case {
        float value;
        const char* text;
    };
    for (const Case& c : {Case{0.1f, "0.1"}, Case{12345678, "1.234568E+07"}, Case{9999999, "9999999"},
                          Case{10000000, "1E+07"}, Case{1.0f / 3, "0.3333333"}, Case{123.456f, "123.456"}}) {
        EXPECT_EQ(NumberText(c.value).ToString(), c.text);
    }
}

// The C library writes the same form, slowly.
TEST(NumberText, AgreesWithTheCLibrary) {
    std::mt19937_64 random(7);
    for (int i = 0; i < 20000; i++) {
        // Random bits reach extreme exponents, while the other value has at most three decimals
        // and lies between 0 and 99999.999.
        const auto anything = std::bit_cast<double>(random());
        const double usual = static_cast<double>(random() % 100'000'000) / 1000;
        for (const double value : {anything, usual}) {
            if (!std::isfinite(value)) continue;
            char expected[64];
            std::snprintf(expected, sizeof expected, "%.15G", value);
            ASSERT_EQ(NumberText(value).ToString(), expected);
            // Narrowing can overflow to infinity or end in zero. The C library writes these as INF
            // and, for a negative zero, -0, which are not the forms expected here.
            if (!std::isfinite(static_cast<float>(value)) || static_cast<float>(value) == 0) continue;
            std::snprintf(expected, sizeof expected, "%.7G", static_cast<double>(static_cast<float>(value)));
            ASSERT_EQ(NumberText(static_cast<float>(value)).ToString(), expected);
        }
    }
}

TEST(NumberText, ShowsAllWholeNumbers) {
    EXPECT_EQ(NumberText(std::numeric_limits<int64_t>::min()).ToString(), "-9223372036854775808");
    EXPECT_EQ(NumberText(std::numeric_limits<uint64_t>::max()).ToString(), "18446744073709551615");
    // A uint8_t is a character type to C++, but must show as a number.
    EXPECT_EQ(NumberText(static_cast<uint8_t>(7)).ToString(), "7");
}

TEST(ParseInteger, TakesTheWholeTextOrNothing) {
    EXPECT_EQ(ParseInteger<int>("-12"), -12);
    EXPECT_EQ(ParseInteger<int>("+12"), 12);
    EXPECT_EQ(ParseInteger<int64_t>("9223372036854775807"), std::numeric_limits<int64_t>::max());
    EXPECT_EQ(ParseInteger<uint8_t>("255"), 255);
    // The type is uint8_t, so 256 is too large and -1 too small, though both are well-formed.
    for (const char* wrong :
         {"", "-", "+", "+-1", "--1", "1-2", "12ab", " 1", "1 ", "1.0", "1,000", "0x1", "256", "-1"}) {
        EXPECT_EQ(ParseInteger<uint8_t>(wrong), std::nullopt) << wrong;
    }
}

TEST(ParseDouble, TakesTheWholeTextOrNothing) {
    struct Case {
        const char* text;
        double value;
    };
    constexpr double Largest = std::numeric_limits<double>::max();
    // Overflow ends at the largest double. The fifteen-digit text of that very number is rounded
    // up past it, so it could not be read back otherwise.
    for (const Case& c : {Case{"0.1", 0.1}, Case{"-12", -12}, Case{"+1.5E+20", 1.5e20}, Case{"1E-05", 1e-5},
                          Case{"1.79769313486232E+308", Largest}, Case{"-1e999", -Largest}, Case{"1e-999", 0}}) {
        EXPECT_EQ(ParseDouble(c.text), c.value) << c.text;
    }
    for (const char* wrong : {"", "-", "+-1", "1e", "1.2.3", "inf", "nan", "-nan", "0x10", "1,5", " 1", "1 "}) {
        EXPECT_EQ(ParseDouble(wrong), std::nullopt) << wrong;
    }
}

TEST(ParseGroupedDouble, TakesWhatPeopleWrite) {
    EXPECT_EQ(ParseGroupedDouble(" 1,234,567.5 "), 1234567.5);
    EXPECT_EQ(ParseGroupedDouble("-12"), -12);
    EXPECT_EQ(ParseGroupedDouble("1.5,5"), std::nullopt);
    EXPECT_EQ(ParseGroupedDouble(",5"), std::nullopt);
}
