/*
 * Tests that a map keeps its members in order of insertion and finds them by name at any size. The
 * first test follows the order through replacing, removing and adding again; the second one grows
 * and thins out a large map, searching it after each insertion.
 */
#include "engine/values/ValueMap.h"

#include "engine/TestEngine.h"
#include "engine/values/Json.h"

namespace Engine {
namespace {

TEST(ValueMap, KeepsTheOrderOfInsertion) {
    const TestEngine engine;
    // The second "b" replaces the value but keeps the first place, so two members remain.
    ValueMap map{{"b", 1}, {"a", 2}, {"b", 3}};
    EXPECT_EQ(map.Count(), 2u);
    EXPECT_EQ(map.begin()->name.View(), "b");
    EXPECT_EQ(map.Get("b"), Value(3));
    EXPECT_TRUE(map.Remove("b"));
    EXPECT_FALSE(map.Remove("b"));
    // A removed name that is set again goes to the end.
    map.Set("b", 4);
    EXPECT_EQ(map.begin()->name.View(), "a");
    EXPECT_EQ(map.Find("c"), nullptr);
    EXPECT_EQ(map.Get("c"), Value());
}

// Small maps are searched one by one, large ones by an index that must follow every change.
TEST(ValueMap, FindsAllAtAnySize) {
    const TestEngine engine;
    ValueMap map;
    const auto name = [](int i) { return "a name that is longer than others " + std::to_string(i); };
    for (int i = 0; i < 500; ++i) {
        map.Set(name(i), i);
        ASSERT_EQ(map.Get(name(i / 2)), Value(i / 2)) << i;
        // The name of the next round must not be found yet.
        ASSERT_EQ(map.Find(name(i + 1)), nullptr) << i;
    }
    for (int i = 0; i < 500; i += 2) ASSERT_TRUE(map.Remove(name(i)));
    // The even numbers were removed, so just the odd ones may be found.
    for (int i = 0; i < 500; ++i) ASSERT_EQ(map.Find(name(i)) != nullptr, i % 2 == 1) << i;
    map.Clear();
    EXPECT_EQ(map.Find(name(1)), nullptr);
}

}  // namespace
}  // namespace Engine
