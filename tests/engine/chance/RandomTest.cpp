/*
 * Checks the random generator in two ways. `AtEnd` forges a state whose next draw is the lowest or
 * the highest possible, which tests the limits of each range exactly. The other tests draw many
 * times from fixed seeds, so their counts are the same in each run and the tolerances cannot fail
 * by chance.
 */
#include "engine/chance/Random.h"

#include <gmock/gmock.h>
#include <algorithm>
#include <array>
#include <bit>
#include <numeric>

using namespace Engine;

namespace {

/// A generator whose next 64 bits are all 0 or all 1: the ends of every range.
Random AtEnd(bool high) {
    // Undoes what Next makes of its state: times 5, turned by 7, times 9.
    const uint64_t product = (high ? ~uint64_t{0} : 0) * 0x8E38E38E38E38E39;
    // The next draw depends on the second word alone. The others are just not zero, as a state of
    // zeros would never change.
    return std::bit_cast<Random>(std::array<uint64_t, 4>{1, std::rotr(product, 7) * 0xCCCCCCCCCCCCCCCD, 2, 3});
}

}  // namespace

TEST(Random, ReachesTheEndsItPromises) {
    // The checks below mean nothing unless the forged states work, hence the assertions.
    ASSERT_EQ(AtEnd(false).Next(), 0u);
    ASSERT_EQ(AtEnd(true).Next(), ~uint64_t{0});

    EXPECT_EQ(AtEnd(false).Unit(), 0);
    EXPECT_EQ(AtEnd(true).Unit(), 1);
    EXPECT_LT(AtEnd(true).UnitBelowOne(), 1);
    EXPECT_EQ(AtEnd(false).Between(0.3f, -1e6f), 0.3f);
    EXPECT_EQ(AtEnd(true).Between(0.3f, -1e6f), -1e6f);
    struct Case {
        int first, end, lastDrawn;
    };
    constexpr int Smallest = std::numeric_limits<int>::min(), Largest = std::numeric_limits<int>::max();
    // The end itself is not drawn, also when counting down: 5 to 2 gives 5, 4 or 3. An empty range
    // gives its first number. The last case spans more than an `int` can hold.
    for (const Case& c : {Case{2, 5, 4}, Case{5, 2, 3}, Case{4, 4, 4}, Case{Smallest, Largest, Largest - 1}}) {
        EXPECT_EQ(AtEnd(false).Whole(c.first, c.end), c.first);
        EXPECT_EQ(AtEnd(true).Whole(c.first, c.end), c.lastDrawn);
    }
}

TEST(Random, DrawsEvenly) {
    Random random(1);
    std::array<int, 10> counts{};
    for (int i = 0; i < 100'000; i++) counts[static_cast<size_t>(random.Whole(0, 10))]++;
    EXPECT_THAT(counts, testing::Each(testing::AllOf(testing::Gt(9'500), testing::Lt(10'500))));
}

TEST(Random, GoesBackToWhereItWas) {
    Random random("town");
    random.Next();
    const Random saved = random;
    const uint64_t drawn = random.Next();
    random = saved;
    EXPECT_EQ(random.Next(), drawn);
    EXPECT_NE(Random("town"), Random("Town"));
}

TEST(Random, ShufflesEverythingAndLosesNothing) {
    std::vector<int> list(5);
    std::iota(list.begin(), list.end(), 0);
    Random random(2);
    std::array<int, 5> firsts{};
    for (int i = 0; i < 5000; i++) {
        random.Shuffle(list);
        firsts[static_cast<size_t>(list[0])]++;
    }
    EXPECT_THAT(firsts, testing::Each(testing::Gt(850)));
    EXPECT_THAT(list, testing::UnorderedElementsAre(0, 1, 2, 3, 4));
}

TEST(Random, StaysInsideItsAreas) {
    Random random(3);
    const Bounds box{{5, 0, -5}, {2, 0, 8}};
    int inner = 0;
    for (int i = 0; i < 10'000; i++) {
        ASSERT_TRUE(box.Contains(random.InBox(box)));
        const float distance = random.InCircle(2).Length();
        ASSERT_LE(distance, 2.0001f);
        // Half the radius holds a quarter of the area. Drawing the radius evenly would put about
        // 5000 points here.
        inner += distance < 1;
    }
    EXPECT_NEAR(inner, 2500, 200) << "a quarter of the area";
}
