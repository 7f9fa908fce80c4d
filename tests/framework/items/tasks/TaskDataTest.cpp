/*
 * Checks how a generator turns its settings, its lists and the player's state into a quest with
 * requested items and rewards. Each test writes a database with the single generator "board",
 * loads it through TestTasks and compares the names and counts that come out. Draws are random, so
 * the lists either leave one possible result or the test checks a rule that holds for each draw.
 * The last test covers the caching of parsed lists and their weights.
 */
#include "items/tasks/TaskData.h"

#include "items/tasks/TestTasks.h"

namespace Tolvar::SDK {
namespace {

// Bread costs 20 and cake 50; wood costs 250 and needs level 3.
std::string OneGenerator(const char* settings, const char* fields) {
    // Doubled braces are literal ones for fmt. The fields follow a comma and so must not be empty,
    // while the settings may be.
    return fmt::format(R"({{"all/": {{"settings": {{{}}}, "board": {{"id": 0, {}}}}}}})", settings, fields);
}

// With one item in each list the draw is certain, and the exact counts can be expected.
constexpr const char* BreadOnly = R"("RequestList": {"SourceList": [{"Items": ["items#bread"]}]},
    "RewardList": {"SourceList": [{"Items": ["items#axe"], "Visibility": "Mystery"}]})";
constexpr const char* AllFood = R"("RequestList": {"SourceList": [{"MaxCount": 9, "Items": [{"TagMask": ["food"]}]}]},
    "RewardList": {"SourceList": [{"Items": ["items#axe"]}]})";

TEST(TaskData, SizesCountsAndRewardsByTheFormulas) {
    struct Case {
        const char *name, *settings, *tasks, *rewards;
    };
    for (const Case& c : {
             // Bread costs 20, so a budget of 50 asks for 2.5, which rounds to 2, and a budget of
             // 1 still asks for one. A unit price of P / 2 = 10 gives 5. A unit price of zero
             // cannot be divided by and gives one as well. An ItemDropProbability below zero keeps
             // item rewards out, and 1 makes them certain.
             Case{"half rounds to even", R"("TaskPrice": 50, "ItemDropProbability": -1)", "bread x2", ""},
             Case{"at least one", R"("TaskPrice": 1, "ItemDropProbability": -1)", "bread x1", ""},
             Case{"own unit price", R"("TaskPrice": 50, "TaskPositionPrice": "P / 2", "ItemDropProbability": -1)",
                  "bread x5", ""},
             Case{"a price of zero", R"("TaskPositionPrice": 0, "ItemDropProbability": -1)", "bread x1", ""},
             Case{"a task that is just large enough", R"("TaskSize": 1, "TaskPrice": 50, "ItemDropProbability": -1)",
                  "bread x2", ""},
             Case{"no budget", R"("TaskSize": 0.5, "ItemDropProbability": 1)", "", "axe x1, Mystery"},
             Case{"currencies use the requested count, and zero is left out",
                  R"("TaskPrice": 80, "ItemDropProbability": "P - 81", "CurrencyRewards": [{"Type": "items#coin"},
                     {"Type": "items#gem", "PriceFormula": 0.4},
                     {"Type": "items#experience", "PriceFormula": "E * C", "Visibility": "Hidden"}])",
                  "bread x4", "coin x80, Normal, experience x16, Hidden"},
             Case{"a small reward is given once", R"("TaskSize": 0, "ItemDropProbability": 1, "RewardItemCount": 0.4)",
                  "", "axe x1, Mystery"},
             Case{"or not at all", R"("TaskSize": 0, "ItemDropProbability": 1, "RewardItemCount": 0.4,
                                      "RewardRemoveZeroCountItem": true)",
                  "", ""},
         }) {
        SCOPED_TRACE(c.name);
        TestTasks test(OneGenerator(c.settings, BreadOnly));
        const Shared<QuestInfo> quest = test.Generator("board")->Generate();
        EXPECT_EQ(Names(quest->TaskItems()), c.tasks);
        EXPECT_EQ(Names(quest->RewardItems()), c.rewards);
        // A quest that asks for nothing is still Active.
        EXPECT_EQ(quest->State(), QuestState::Active);
    }
}

TEST(TaskData, CustomArgumentsOverrideTheGeneratorsButNotTheLevel) {
    TestTasks test(
        OneGenerator(R"("TaskItemCount": "K + L")",
                     R"("Arguments": {"K": 2}, "RequestList": {"SourceList": [{"Items": ["items#bread"]}]})"));
    // K from the caller replaces the generator's 2, but L stays at the player's level 1: 5 + 1 =
    // 6, and without the arguments 2 + 1 = 3.
    const Expression::Arg custom[] = {{"K", 5}, {"L", 50}};
    EXPECT_EQ(Names(test.Generator("board")->Generate(custom)->TaskItems()), "bread x6");
    EXPECT_EQ(Names(test.Generator("board")->Generate()->TaskItems()), "bread x3");
}

TEST(TaskData, GenerateMultiGivesEachItemItsOwnRewards) {
    TestTasks test(OneGenerator(
        R"("TaskPrice": 200, "ItemDropProbability": 1, "CurrencyRewards": [{"Type": "items#coin", "PriceFormula": "P"}])",
        AllFood));
    std::vector<std::string> tasks;
    for (const Shared<QuestInfo>& quest : test.Generator("board")->GenerateMulti()) {
        tasks.push_back(Names(quest->TaskItems()) + ": " + Names(quest->RewardItems()));
    }
    // The budget of 200 is split over the two foods, 100 each: 100 / 20 = 5 breads and 100 / 50 =
    // 2 cakes. P is the price of one piece, hence 20 and 50 coins. The order depends on the draw.
    EXPECT_THAT(tasks, testing::UnorderedElementsAre("bread x5: coin x20, Normal, axe x1, Normal",
                                                     "cake x2: coin x50, Normal, axe x1, Normal"));

    // With cake as the one item the budget is not split: 200 / 50 = 4.
    EXPECT_EQ(Names(test.Generator("board")->GenerateMulti(test.Record("cake")).at(0)->TaskItems()), "cake x4");
    // The generator cannot ask for wood, and the result is null rather than an empty quest.
    EXPECT_FALSE(test.Generator("board")->Generate(test.Record("wood"), TaskData::Split::Together));
    EXPECT_THAT(TaskDatabase::Instance()->GetProducers(test.Record("axe")), testing::SizeIs(1));
    // Producers are found by their rewards; the generator asks for cake but does not give it.
    EXPECT_THAT(TaskDatabase::Instance()->GetProducers(test.Record("cake")), testing::IsEmpty());
}

TEST(TaskData, DrawsRespectGroupCountsDuplicatesAndTagLimits) {
    struct Case {
        const char *name, *list;
        size_t drawn;
    };
    // The tag limit lets one food through, so bread or cake comes with the axe. In the last case
    // the player is at level 1: wood needs 3, the cake's group needs 2, and a weight of 0 is not
    // drawn.
    for (const Case& c : {
             Case{"group count",
                  R"("SourceList": [{"MaxCount": 2, "Items": ["items#bread", "items#cake", "items#axe"]}])", 2},
             Case{"no duplicates", R"("SourceList": [{"MaxCount": 3, "Items": ["items#bread"]}])", 1},
             Case{"duplicates", R"("SourceList": [{"MaxCount": 3, "AllowDuplicates": true, "Items": ["items#bread"]}])",
                  3},
             Case{"tag limit over groups", R"("Limitations": [{"TagMask": ["food"]}], "SourceList":
                      [{"Items": ["items#bread"]}, {"Items": ["items#cake"]}, {"Items": ["items#axe"]}])",
                  2},
             Case{"levels and weights", R"("SourceList": [{"Items": ["items#wood"]},
                      {"minLevel": 2, "Items": ["items#cake"]}, {"Weight": 0, "Items": ["items#bread"]}])",
                  0},
         }) {
        SCOPED_TRACE(c.name);
        // A size of 9 leaves room for more tasks than a case can draw, so that the rules of the
        // list decide the number.
        TestTasks test(OneGenerator(R"("TaskSize": 9)", fmt::format(R"("RequestList": {{{}}})", c.list).c_str()));
        for (int run = 0; run < 20; ++run) EXPECT_EQ(test.Generator("board")->Generate()->Tasks.size(), c.drawn);
    }
}

TEST(TaskData, ReusesAParseForThreeSecondsAndWeightsUntilTheCountChanges) {
    TestTasks test(OneGenerator("", AllFood));
    WeightedItemList& list = test.Generator("board")->RequestList;
    const Expression weight = "1 + C";
    const auto totalAfter = [&](int seconds) {
        test.PassTime(seconds);
        test.Step();
        return list.GetTotalWeight(weight);
    };
    EXPECT_EQ(totalAfter(0), 2);
    test.Add("bread", 3);
    // The weights are now 1 + 3 for bread and 1 for cake, but the parse is three seconds old and
    // still in use. One second later it is renewed and gives 5.
    EXPECT_EQ(totalAfter(3), 2);
    EXPECT_EQ(totalAfter(1), 5);
    test.Add("cake", 1);
    EXPECT_EQ(totalAfter(4), 6);

    const WeightedItemList::ParsedList& parsed = list.ParseListCached(weight);
    // The weights lie end to end: bread covers 0 up to 4 and cake 4 to 6. The upper end still
    // belongs to the last item, so a draw of exactly MaxWeight finds one.
    EXPECT_EQ(parsed.FindAt(3.9)->Item, test.Record("bread"));
    EXPECT_EQ(parsed.FindAt(4)->Item, test.Record("cake"));
    EXPECT_EQ(parsed.FindAt(parsed.MaxWeight)->Item, test.Record("cake"));
}

}  // namespace
}  // namespace Tolvar::SDK
