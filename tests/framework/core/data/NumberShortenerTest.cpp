/*
 * Checks the short form of large numbers: digits are grouped below a million, and from there on
 * three leading digits and a suffix remain.
 */
#include "core/data/NumberShortener.h"

#include "core/TestCore.h"

namespace Tolvar::SDK {
namespace {

TEST(NumberShortener, CutsAndNeverRounds) {
    struct Case {
        double count;
        const char* text;
    };
    TestCore core;
    // Digits are cut, so 999999999 stays at 999M, and trailing zeros go: 10.04M becomes 10M.
    // Letter suffixes start at 1e15 and advance every three powers of ten: 1e90 is 25 steps on,
    // "zz", and 1e93 begins "Aa". Past "Cq" the suffixes run out and question marks appear.
    for (const Case& c : {Case{-5, "0"},
                          Case{0.5, "0"},
                          Case{999, "999"},
                          Case{1000, "1 000"},
                          Case{999999.9, "999 999"},
                          Case{1e6, "1M"},
                          Case{1.15e6, "1.15M"},
                          Case{1234567, "1.23M"},
                          Case{12345678, "12.3M"},
                          Case{10.04e6, "10M"},
                          Case{123456789, "123M"},
                          Case{999999999, "999M"},
                          Case{1e9, "1B"},
                          Case{1e15, "1aa"},
                          Case{2.5e18, "2.5bb"},
                          Case{1e90, "1zz"},
                          Case{1e93, "1Aa"},
                          Case{1e297, "1Cq"},
                          Case{1e300, "1???"},
                          Case{std::nan(""), "0"},
                          Case{1 / 0.0, "???"}}) {
        EXPECT_EQ(ToStringShortened(c.count), c.text);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
