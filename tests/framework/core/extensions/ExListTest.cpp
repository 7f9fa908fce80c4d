/*
 * Checks list, map and grid helpers, many of which answer a bad position or a missing item with a
 * fallback. The editing test runs one list through a chain of changes, so a step there builds on
 * the result of those before it. Which end a helper searches from differs, and it matters when
 * items repeat.
 */
#include "core/extensions/ExList.h"

#include <gtest/gtest.h>

#include <string>

#include "core/extensions/ExDictionary.h"

namespace Tolvar::SDK {
namespace {

using Letters = std::vector<std::string>;

TEST(ExList, ReadsWithAFallback) {
    struct Case {
        Letters list;
        int index;
        const char *item, *clamped;
    };
    for (const Case& c :
         {Case{{"a", "b", "c"}, 1, "b", "b"}, Case{{"a", "b", "c"}, -1, "none", "a"},
          Case{{"a", "b", "c"}, 3, "none", "c"}, Case{{}, 0, "none", "none"}, Case{{}, -1, "none", "none"}}) {
        SCOPED_TRACE(c.index);
        EXPECT_EQ(ExList::Get(c.list, c.index, "none"), c.item);
        EXPECT_EQ(ExList::GetClamped(c.list, c.index, "none"), c.clamped);
        EXPECT_EQ(ExList::First(c.list, "none"), c.list.empty() ? "none" : "a");
        EXPECT_EQ(ExList::Last(c.list, "none"), c.list.empty() ? "none" : "c");
        // With an order given, First yields the item that this order puts first: c for greater.
        EXPECT_EQ(ExList::First(c.list, std::greater(), "none"), c.list.empty() ? "none" : "c");
        EXPECT_EQ(ExList::GetRandom(c.list, "none") == "none", c.list.empty());
    }
}

TEST(ExList, SearchesFromTheEnd) {
    const Letters list{"x", "a", "y", "a", "z"};
    EXPECT_EQ(ExList::IndexOf(list, "a"), 3);
    EXPECT_EQ(ExList::IndexOf(list, "b"), -1);
    // Both x and a are below y; the search from the end meets the second a first.
    EXPECT_EQ(ExList::IndexOf(list, [](const std::string& item) { return item < "y"; }), 3);
    EXPECT_TRUE(ExList::Contains(list, "x"));
    // One match is enough: b is absent, but z is there.
    EXPECT_TRUE(ExList::Contains(list, Letters{"b", "z"}));
    EXPECT_FALSE(ExList::Contains(list, Letters{"b", "c"}));
}

TEST(ExList, AddsOnce) {
    std::vector<int> list{1};
    for (const int number : {2, 1, 2, 3}) ExList::AddOnce(list, number);
    EXPECT_EQ(list, (std::vector{1, 2, 3}));
}

TEST(ExDictionary, GivesTheFallbackAndAddsNothing) {
    const std::map<std::string, int> prices{{"bread", 5}};
    EXPECT_EQ(ExDictionary::GetOrDefault(prices, "bread", 7), 5);
    EXPECT_EQ(ExDictionary::GetOrDefault(prices, "cake", 7), 7);
    EXPECT_EQ(ExDictionary::GetOrDefault(prices, "cake"), 0);
}

TEST(ExList, StepsAroundTheEnds) {
    const std::vector<int> list{1, 2, 3, 2, 4};
    // The repeated 2 is taken at its first place, between 1 and 3. The missing 9 gets the last
    // item as previous and the first one as next.
    for (const auto& [current, previous, next] : {std::tuple(1, 4, 2), {2, 1, 3}, {4, 2, 1}, {9, 4, 1}}) {
        EXPECT_EQ(ExList::GetPrev(list, current), previous) << current;
        EXPECT_EQ(ExList::GetNext(list, current), next) << current;
    }
    EXPECT_EQ(ExList::GetNext(std::vector<int>(), 1), 0);
}

TEST(ExList, EditsInPlace) {
    std::vector<std::string> list{"a", "b", "c", "b"};
    // Remove drops the last b in a copy and leaves the list alone. JoinSafe puts a separator after
    // the last item too.
    EXPECT_EQ(ExList::JoinSafe(ExList::Remove(list, "b"), ","), "a,b,c,");
    // Exchange and Replace take the first match. The list goes from a,b,c,b to b,a,c,b, stays so
    // when one item is missing, then becomes x,a,c,b, then x,a,c,b,y and at last x,a,y,b,c.
    ExList::Exchange(list, "a", "b");
    ExList::Exchange(list, "a", "missing");
    ExList::Replace(list, "b", "x");
    ExList::Set(list, 4, "y");
    ExList::ExchangeAt(list, 2, 4);
    EXPECT_EQ(ExList::GetOrInsert(list, 1, "z"), "a");
    // An index equal to the size appends, as 4 did above; 6 would leave a gap after five items.
    EXPECT_THROW(ExList::Set(list, 6, "z"), std::out_of_range);
    EXPECT_EQ(ExList::JoinSafe(list, ""), "xaybc");
    EXPECT_EQ(ExList::JoinSafe(std::vector<std::string>(), ","), "[empty]");

    const std::vector<std::vector<int>> grid{{1, 2}, {3, 4}};
    EXPECT_EQ(ExList::Get(grid, 1, 0, -1), 3);
    EXPECT_EQ(ExList::Get(grid, 0, 2, -1), -1);
    EXPECT_FALSE(ExList::IsInRange(grid, 2, 0));
}

}  // namespace
}  // namespace Tolvar::SDK
