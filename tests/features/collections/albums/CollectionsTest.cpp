/*
 * Checks the rules of the museum's collections without their windows: handing in, limits, known
 * pieces, the bonus track, tutorial stages and the custom components that react to changes of the
 * stock. The tests set counts with Own, hand in with TryComplete and compare the item counts that
 * result. Many of them call Reload in between, which shows that progress is saved and that nothing
 * is paid or announced a second time after a load. Museum(), Lunch() and Tools() look up the
 * current museum at the call, so they stay usable after a reload.
 */
#include "collections/albums/CollectionComponents.h"
#include "collections/albums/CollectionHooks.h"
#include "collections/TestMuseum.h"
#include "entities/repair/ComponentRepairable.h"
#include "progression/stages/Tutorial.h"

namespace Tolvar::SDK {

namespace {

TEST(Collections, AreHandedInWithinTheirLimitsAndSurviveALoad) {
    TestMuseum test;
    int announced = 0;
    EntityCollections::OnCollectionCanCompleted.Add(&test.Items(), [&] { ++announced; });
    test.Own("bread", 2);
    EXPECT_FALSE(test.Lunch().TryComplete());
    test.Own("cake", 2);
    // The name is found regardless of case, since the record is called "lunch".
    EXPECT_TRUE(test.Museum().CanComplete("LUNCH"));
    EXPECT_TRUE(test.Lunch().TryComplete());
    EXPECT_EQ(announced, 1) << "removals announce nothing";
    EXPECT_EQ(test.Count("bread"), 0);
    EXPECT_EQ(test.Count("cake"), 1);

    test.Own("axe", 1);
    // The axe is kept, so one is enough for both completions. They use up the maxCount of 2, and
    // the third attempt after the reload must fail.
    EXPECT_TRUE(test.Tools().TryComplete() && test.Tools().TryComplete());
    test.Lunch().DisableCollection();
    test.Reload();
    EXPECT_FALSE(test.Tools().TryComplete());
    // Lunch paid 10 coins and the two completions of tools paid 1 each.
    EXPECT_EQ(test.Count("coin"), 12);
    EXPECT_EQ(test.Lunch().Known().size(), 2u);
    test.GatherLunch();
    // The pieces are there, so what stops the completion is the disabling done before the reload,
    // which must have been saved.
    EXPECT_FALSE(test.Lunch().CanComplete());
    test.Lunch().EnableCollection();
    announced = 0;
    test.Own("cake", 5);
    EXPECT_EQ(announced, 1) << "the records from before the load no longer listen";
}

TEST(Collections, KnowAPieceOnlyIfItIsStillHeldWhenSeen) {
    TestMuseum test;
    test.GatherLunch();
    test.Own("bread", 0);
    EXPECT_TRUE(test.Lunch().Known().empty());
    // Gathered pieces wait until this call before they become known. The bread has been given away
    // by then, so the cake alone is left to be learned.
    test.Museum().FlushPendingItems();
    EXPECT_THAT(test.Lunch().Known(), testing::ElementsAre(TestItems::Record("cake")));
}

TEST(Collections, TheBonusTrackRepeatsAndPaysNothingWithABadThreshold) {
    struct Case {
        int first, second;
        std::vector<double> gems;
    };
    // The numbers are gem totals after successive lunches. With thresholds 2 and 4 the second pays
    // 1 and the fourth 10, then the track starts over: the sixth makes 12 and the eighth 22. With
    // 0 and 2 even the valid threshold pays nothing.
    for (const Case& c : {Case{2, 4, {0, 1, 1, 11, 11, 12, 12, 22, 22}}, Case{0, 2, {0, 0, 0}}, Case{-1, 0, {0, 0}}}) {
        SCOPED_TRACE(c.first);
        // Doubled braces are literal ones for fmt. The forest bonus of 100 gems must stay unpaid,
        // because lunch belongs to the home category.
        TestMuseum test(fmt::format(R"("rewards": [{{"completedCount": {}, "rewards": ["items#gem 1"]}},
            {{"completedCount": {}, "rewards": ["items#gem 10"]}},
            {{"completedCount": 1, "forCategories": ["forest"], "rewards": ["items#gem 100"]}}])",
                                    c.first, c.second));
        size_t announced = 0;
        EntityCollections::OnCollectionCompleted.Add(&test.Items(), [&] { ++announced; });
        for (const double gems : c.gems) {
            test.GatherLunch();
            test.Lunch().TryComplete();
            test.Reload();
            // Checking again right after a load must not repeat a bonus that was already paid.
            test.Museum().CheckBonusRewards(Database::GetCategoryHash("home"));
            EXPECT_EQ(test.Count("gem"), gems);
        }
        EXPECT_EQ(announced, c.gems.size());
    }
}

TEST(Collections, TakenBonusesDoNotLeakIntoAnotherProfile) {
    TestMuseum test(R"("rewards": [{"completedCount": 1}])");
    test.GatherLunch();
    test.Lunch().TryComplete();
    ASSERT_TRUE(test.Museum().Rewards()[0]->IsTaken());
    // Both museums are made from the same record, so a taken mark left on something they share
    // would show up in the second one.
    test.Load({});
    test.Make("museum");
    EXPECT_FALSE(test.Museum().Rewards()[0]->IsTaken());
}

TEST(Collections, ALessonGivesABoxAndWaitsForItsCollection) {
    TestMuseum test;
    test.Write("lesson.json", R"({"object": {"components": [{"type": "Tutorial", "SavegameKey": "sets"}], "children": [
        {"components": [{"type": "TutorialConditionGiveLootbox", "lootbox": 0},
                        {"type": "TutorialConditionWaitCollectionForComplete", "collection": [0]}]}]}})");
    SceneObject& lesson = Assets::Get<Template>("lesson")->Spawn();
    lesson.Find<Tutorial>()->Begin();
    test.Step(3);
    EXPECT_EQ(test.Count("coin"), 5);
    const auto waiting = lesson.FindBelow<TutorialConditionWaitCollectionForComplete>();
    // The axe makes tools ready, but the stage waits for id 0, which is lunch. Being able to
    // complete it is enough; the test doesn't hand it in.
    test.Own("axe", 1);
    ASSERT_TRUE(waiting->IsPlaying());
    test.GatherLunch();
    test.Step(3);
    // The reference can be empty once the stage has ended, so it is tested before use.
    EXPECT_FALSE(waiting && waiting->IsPlaying());
}

// The museum is looked up after the reload, because the load replaces the objects that existed
// before it.
void RepairMuseum(TestMuseum& test) {
    test.Reload();
    test.Museum().GetData<ComponentRepairableData>()->SetRepaired(true);
}

TEST(CollectionComponents, PayForTaggedItemsOncePerChange) {
    TestMuseum test(R"("customComponents": [
        {"type": "CCGiveItemsForCollecting", "TagMask": 1, "targetCount": 5, "rewards": ["items#gem", "items#cake 5"]}])");
    test.Reload();
    test.Own("bread", 9);
    EXPECT_EQ(test.Count("gem"), 0) << "the museum is still broken";
    RepairMuseum(test);
    test.Own("wood", 9);
    // From 9 to 13 is 4 of the 5 needed, and the wood must not count. The progress survives the
    // reload, so one more bread pays.
    test.Own("bread", 13);
    test.Reload();
    EXPECT_EQ(test.Count("gem"), 0);
    test.Own("bread", 14);
    EXPECT_EQ(test.Count("gem"), 1) << "the cakes count too, but must not pay again by themselves";
}

TEST(CollectionComponents, PayWhenEveryItemWasSpentUpToTheLargestRequest) {
    TestMuseum test(R"("customComponents": [
        {"type": "CCGiveItemsForSpending", "requests": ["items#wood 3", "items#coin 5"], "rewards": ["items#gem"]}])");
    RepairMuseum(test);
    test.Own("wood", 10);
    test.Own("coin", 10);
    test.Own("wood", 7);
    // Three wood and five coins are spent, which covers both requests as written. The largest
    // request, 5, applies to both items, so two more wood are needed.
    test.Own("coin", 5);
    test.Reload();
    EXPECT_EQ(test.Count("gem"), 0);
    test.Own("wood", 5);
    test.Own("wood", 0);
    EXPECT_EQ(test.Count("gem"), 1);
}

TEST(CollectionComponents, ConvertOnlyWholeSetsThatWereHeldAtTheStart) {
    struct Case {
        const char *name, *request;
        int boxes;
        double coinsLeft;
    };
    // With 25 coins, a price of 10 gives two sets. In the second case 10 coins remain at the end,
    // enough for another set, yet no third box opens. Two kinds are limited by the scarcer one: 3
    // wood at 2 a set allow one, although the coins would do for five.
    for (const Case& c : {Case{"two sets", R"("items": ["items#coin 10"], "lootbox": 1)", 2, 5},
                          Case{"the box refills the set", R"("items": ["items#coin 10"], "lootbox": 0)", 2, 10},
                          Case{"two kinds", R"("items": ["items#coin 5", "items#wood 2"], "lootbox": 1)", 1, 20},
                          Case{"takes nothing", R"("items": ["items#coin 0"], "lootbox": 1)", 0, 25},
                          Case{"no record", R"("items": ["items#coin 10"], "lootbox": 9)", 0, 25}}) {
        SCOPED_TRACE(c.name);
        TestMuseum test(
            fmt::format(R"("customComponents": [{{"type": "CCPayItemForLootbox", "settings": [{{{}}}]}}])", c.request));
        test.Reload();
        int boxes = 0;
        LootboxController::OnOpen.Add(&test.Items(), [&] { ++boxes; });
        test.Own("wood", 3);
        test.Own("coin", 25);
        EXPECT_EQ(boxes, c.boxes);
        EXPECT_EQ(test.Count("coin"), c.coinsLeft);
    }
}

TEST(CollectionComponents, ConvertWhatArrivedWhileTheMuseumWasNotLoaded) {
    TestMuseum test(R"("customComponents": [
        {"type": "CCPayItemForLootbox", "settings": [{"items": ["items#coin 10"], "lootbox": 1}]}])");
    test.Load({});
    // The coins arrive before the museum exists and don't change afterwards, so the component has
    // to look at the stock itself. Two sets of 10 leave 5.
    test.Own("coin", 25);
    test.Make("museum");
    test.Reload();
    EXPECT_EQ(test.Count("coin"), 5);
}

}  // namespace

}  // namespace Tolvar::SDK
