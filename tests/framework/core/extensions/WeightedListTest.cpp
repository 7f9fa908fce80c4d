/*
 * Checks how a weighted list and the number pairs pick values. The draw is tested through
 * GetRandomIndexAt, which takes the share of the total weight as an argument and so gives a fixed
 * answer, while GetRandom is tested where the outcome can hardly vary. One test fills the same
 * types from JSON through ReadFields, which needs a TestCore to collect the log.
 */
#include "core/extensions/WeightedList.h"

#include "core/extensions/Pairs.h"
#include "core/TestCore.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"

namespace Tolvar::SDK {
namespace {

TEST(WeightedList, DrawsByWeight) {
    struct Case {
        std::vector<float> weights;
        float share;
        int index;
    };
    // The share is multiplied out over the total weight: with {1, 0, 1}, 0.5 lands on 1.0, where
    // the first entry ends, and the empty second one is passed over, giving 2. A share of 1 still
    // gives the last entry with weight, and -1 means there is nothing to draw.
    for (const Case& c : {Case{{1, 0, 1}, 0, 0}, Case{{1, 0, 1}, 0.4999f, 0}, Case{{1, 0, 1}, 0.5f, 2},
                          Case{{1, 3}, 0.2499f, 0}, Case{{1, 3}, 0.25f, 1}, Case{{1, 3}, 1, 1}, Case{{1, 3, 0}, 1, 1},
                          Case{{0, 2}, 0, 1}, Case{{0, 0}, 0.5f, -1}, Case{{}, 1, -1}}) {
        WeightedList<int> list;
        for (const float weight : c.weights) list.Add(0, weight);
        EXPECT_EQ(list.GetRandomIndexAt(c.share), c.index) << testing::PrintToString(c.weights) << " at " << c.share;
    }
}

TEST(WeightedList, DrawsFromTheChangedList) {
    WeightedList<char> list{{'a', 1}, {'b', 1}};
    EXPECT_EQ(list.GetRandomIndexAt(0.6f), 1);
    list.Add('a', 8);
    // The weights are now 1, 1 and 8, so 0.6 of 10 is 6 and falls into the third entry.
    EXPECT_EQ(list.GetRandomIndexAt(0.6f), 2);
    // With 'a' in the list twice, the later one goes: 'a' is still at index 0 afterwards, and 0.6
    // of 2 is 1.2, inside 'b'.
    EXPECT_TRUE(list.Remove('a'));
    EXPECT_EQ(list.GetRandomIndexAt(0.6f), 1);
    EXPECT_EQ(list.IndexOf('a'), 0);
    EXPECT_FALSE(list.Remove('c'));
}

struct Prizes final : Counted {
    static void Describe(TypeBuilder<Prizes>& type) {
        type.Field("prizes", &Prizes::prizes).Field("wait", &Prizes::wait).Field("count", &Prizes::count);
    }

    WeightedList<std::string> prizes;
    FloatPair wait;
    IntPair count;
};

TEST(WeightedList, ComesFromDesignerDataLikePairs) {
    TestCore core;
    Type::Of<Prizes>();
    const auto wheel = MakeShared<Prizes>();
    FieldContext context;
    ReadFields(*wheel,
               *Json::Read(R"({ "prizes": [ { "value": "bread" }, { "value": "cake", "weight": 0 } ],
                                        "wait": [0.5, 2], "count": [2, 5] })")
                    .Map(),
               context);
    EXPECT_EQ(core.TakeLog(), "");
    ASSERT_EQ(wheel->prizes.size(), 2u);
    // An entry without a weight can still be drawn, and cake weighs 0, so the result is certain.
    EXPECT_EQ(wheel->prizes.GetRandom("none"), "bread");
    EXPECT_EQ(wheel->wait, (FloatPair{0.5f, 2}));
    EXPECT_EQ(wheel->count, (IntPair{2, 5}));
}

TEST(Pairs, DrawWithinTheirEnds) {
    const IntPair whole{2, 5};
    std::set<int> drawn;
    for (int i = 0; i < 1000; ++i) drawn.insert(whole.GetRandom());
    // The upper end is left out of a whole-number draw, although InRange accepts it.
    EXPECT_EQ(drawn, (std::set{2, 3, 4}));
    EXPECT_TRUE(whole.InRange(5));
    EXPECT_FALSE(whole.InRange(6));
    EXPECT_EQ((IntPair{3, 3}.GetRandom()), 3);
    for (int i = 0; i < 100; ++i) EXPECT_TRUE((FloatPair{-1, 2}.InRange(FloatPair{-1, 2}.GetRandom())));
}

}  // namespace
}  // namespace Tolvar::SDK
