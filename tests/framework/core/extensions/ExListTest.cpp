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
        EXPECT_EQ(ExList::First(c.list, std::greater(), "none"), c.list.empty() ? "none" : "c");
        EXPECT_EQ(ExList::GetRandom(c.list, "none") == "none", c.list.empty());
    }
}

TEST(ExList, SearchesFromTheEnd) {
    const Letters list{"x", "a", "y", "a", "z"};
    EXPECT_EQ(ExList::IndexOf(list, "a"), 3);
    EXPECT_EQ(ExList::IndexOf(list, "b"), -1);
    EXPECT_EQ(ExList::IndexOf(list, [](const std::string& item) { return item < "y"; }), 3);
    EXPECT_TRUE(ExList::Contains(list, "x"));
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

}  // namespace
}  // namespace Tolvar::SDK
