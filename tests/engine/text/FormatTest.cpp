/*
 * Fills patterns with one argument at a time and compares the text exactly, then checks that unfit
 * patterns throw instead of giving some text.
 */
#include "engine/text/Format.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Format, FillsPatterns) {
    const DateTime time = *DateTime::From({2024, 3, 9, 14, 5, 7});
    struct Case {
        const char* pattern;
        FormatArgument argument;
        const char* text;
    };
    // Halves round away from zero, judged by the short decimal form: 1.005 gives 1.01 though the
    // double lies slightly below it. What rounds to zero loses its minus sign, so -0.0004 gives
    // 0.00. Doubled braces stand for one brace, # drops a digit that isn't needed where 0 keeps
    // it, and text such as 9.5M passes a number format unchanged.
    for (const Case& c : {Case{"{0} of {0}", 3, "3 of 3"},
                          Case{"{{{0}}}", "a", "{a}"},
                          Case{"{0}", 1e15, "1E+15"},
                          Case{"{0}", 0.1f, "0.1"},
                          Case{"{0:N0}", 1234567.5, "1,234,568"},
                          Case{"{0:N0}", 999, "999"},
                          Case{"{0:N}", -1234, "-1,234.00"},
                          Case{"{0:F1}", 0.25, "0.3"},
                          Case{"{0:F0}", 0.5, "1"},
                          Case{"{0:F0}", 0.4, "0"},
                          Case{"{0:F2}", 9.999, "10.00"},
                          Case{"{0:F2}", 0.005, "0.01"},
                          Case{"{0:F2}", 0.0004, "0.00"},
                          Case{"{0:F2}", -0.0004, "0.00"},
                          Case{"{0:D2}", 7, "07"},
                          Case{"{0:D2}", -123, "-123"},
                          Case{"{0:0.00}", 5.5, "5.50"},
                          Case{"{0:0.00}", 1.005, "1.01"},
                          Case{"{0:0.##}", 5.5, "5.5"},
                          Case{"{0:0.##}", 5, "5"},
                          Case{"{0:#,##0.0}", 12345.67, "12,345.7"},
                          Case{"{0:000}", 7, "007"},
                          Case{"{0:N0}", "9.5M", "9.5M"},
                          Case{"{0:N0}", UINT64_MAX, "18,446,744,073,709,551,615"},
                          Case{"{0}", time, "3/9/2024 2:05:07 PM"},
                          Case{"{0:HH:mm}", time, "14:05"}}) {
        SCOPED_TRACE(c.pattern);
        EXPECT_EQ(Format(c.pattern, {c.argument}), c.text);
    }
    // The numbers choose the arguments, whatever their order in the pattern.
    EXPECT_EQ(Format("{1}/{0}", {1, "b"}), "b/1");
}

TEST(Format, ThrowsWhenThePatternDoesNotFit) {
    // The argument is 2.5, so {1} has nothing to refer to, and D2 fails because it takes whole
    // numbers only; most others are malformed themselves.
    for (const char* pattern :
         {"{1}", "{0", "0}", "{", "{}", "{-1}", "{a}", "{0:Q}", "{0:N-1}", "{0:0.0x}", "{0:D2}"}) {
        EXPECT_THROW(Format(pattern, {2.5}), FormatError) << pattern;
    }
}
