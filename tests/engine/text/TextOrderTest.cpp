/*
 * Shuffles a list with a fixed seed and expects TextBefore to sort it back.
 */
#include "engine/text/TextOrder.h"

#include <gmock/gmock.h>
#include <algorithm>
#include <random>
#include <string>
#include <vector>

using namespace Engine;

TEST(TextOrder, SortsLikeAnIndex) {
    // Case and accents only break ties: "Ab" stands before "abc", and "ёлка" before "ель" because
    // ё first counts as е.
    const std::vector<std::string> sorted = {"",    " a",    "_a",    "1",    "10",  "2",   "a",     "A",
                                             "á",   "a b",   "a-b",   "ab",   "Ab",  "abc", "co-op", "coop",
                                             "cop", "zebra", "Zebra", "ёлка", "ель", "ива", "йод",   "Яма"};
    std::vector<std::string> names = sorted;
    std::shuffle(names.begin(), names.end(), std::mt19937(3));
    std::sort(names.begin(), names.end(), TextBefore);
    EXPECT_THAT(names, testing::ElementsAreArray(sorted));
}
