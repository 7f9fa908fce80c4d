/*
 * Pins down how doubles become integers, including values that are halfway, too large, infinite or
 * not a number. One table compares three conversions on the same input, and a second test covers
 * the variant that returns nothing when the result does not fit.
 */
#include "engine/math/Rounding.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

constexpr double Infinity = std::numeric_limits<double>::infinity();
constexpr int Smallest = std::numeric_limits<int>::min(), Largest = std::numeric_limits<int>::max();

}  // namespace

// ToInt cuts towards zero and RoundToInt takes halves to the even neighbour, so 2.5 gives 2 and
// 3.5 gives 4. NarrowThenRound goes through float first: 2.50000001 becomes 2.5 and then 2, and
// 16777217 loses its last bit. Finite values beyond the range stop at its ends, but both
// infinities give the smallest int.
TEST(Rounding, WholeNumbersOfEveryKind) {
    struct Case {
        double value;
        int cut, rounded, narrowed;
    };
    for (const Case& c :
         {Case{2.5, 2, 2, 2}, Case{3.5, 3, 4, 4}, Case{-2.5, -2, -2, -2}, Case{-0.9, 0, -1, -1},
          Case{0.49999999, 0, 0, 0}, Case{2.50000001, 2, 3, 2}, Case{16777217, 16777217, 16777217, 16777216},
          Case{2147483646.5, 2147483646, 2147483646, Largest}, Case{3e9, Largest, Largest, Largest},
          Case{-3e9, Smallest, Smallest, Smallest}, Case{Infinity, Smallest, Smallest, Smallest},
          Case{-Infinity, Smallest, Smallest, Smallest}, Case{std::nan(""), 0, 0, 0}}) {
        SCOPED_TRACE(c.value);
        EXPECT_EQ(ToInt(c.value), c.cut);
        EXPECT_EQ(RoundToInt(c.value), c.rounded);
        EXPECT_EQ(NarrowThenRound(c.value), c.narrowed);
    }
}

// The range is tested after rounding: 255.4 becomes 255 and fits, while 255.5 becomes 256 and does
// not. For int64_t, -2^63 is the lowest value, but 2^63 is one too many.
TEST(Rounding, GivesNothingThatDoesNotFit) {
    EXPECT_EQ(RoundIfFits<uint8_t>(254.5), 254);
    EXPECT_EQ(RoundIfFits<uint8_t>(255.4), 255);
    EXPECT_EQ(RoundIfFits<uint8_t>(255.5), std::nullopt);
    EXPECT_EQ(RoundIfFits<uint8_t>(-0.4), 0);
    EXPECT_EQ(RoundIfFits<uint8_t>(-1), std::nullopt);
    EXPECT_EQ(RoundIfFits<int>(1e12), std::nullopt);
    EXPECT_EQ(RoundIfFits<int64_t>(-0x1p63), std::numeric_limits<int64_t>::min());
    EXPECT_EQ(RoundIfFits<int64_t>(0x1p63), std::nullopt);
    EXPECT_EQ(RoundIfFits<int64_t>(std::nan("")), std::nullopt);
}
