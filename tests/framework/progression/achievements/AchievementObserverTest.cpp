/*
 * Checks how observers turn game events into steps of their achievements. Define installs the
 * achievements and Observing gives one a list of conditions and actions; the tests then cause
 * events and read Number(i).Steps(), where i is the position in the Define list. An observer works
 * through its list in order and starts again at the end.
 */
#include "progression/achievements/AchievementObserver.h"

#include "entities/building/EntityBuilder.h"
#include "entities/building/EntityBuildingController.h"
#include "items/tasks/Tasks.h"
#include "progression/achievements/TestAchievements.h"

namespace Tolvar::SDK {
namespace {

class AchievementObserverTest : public TestAchievements {
protected:
    static std::string Collect(const char* item) {
        return fmt::format(R"({{"type": "AchievementConditionCollect", "key": "{0}", "items": ["items#{0}"]}})", item);
    }
    /// Creates an entity as the shop does when the player picks it.
    static EntityBase& Pick(const char* record) {
        EntityBase& entity = Make(record, {}, {.isComplete = false});
        entity.SetTemporary(true);
        return entity;
    }
};

// A cycle adds 2 wood + 5 coins = 7 steps, all when its last condition is met. The 100 coins come
// before the wood, so they do not count, nor does the removal of 50. The reload after the second
// cycle must keep its 14 steps and let a third follow.
TEST_F(AchievementObserverTest, EveryCycleNeedsAllItsConditionsInOrder) {
    Define({Observing(Collect("wood") + ", " + Collect("coin"))});
    for (int cycle = 1; cycle <= 3; ++cycle) {
        Give("coin", 100);
        Give("wood", 2);
        Items().RemoveItem(ID("coin"), 50);
        EXPECT_EQ(Number(0).Steps(), (cycle - 1) * 7);
        Give("coin", 5);
        EXPECT_EQ(Number(0).Steps(), cycle * 7);
        if (cycle == 2) Reload();
    }
}

TEST_F(AchievementObserverTest, CountsAfterThePreparationAndDiscardsOnFailure) {
    Define({Observing(Collect("wood"), R"([{"goal": 1000}])",
                      fmt::format(R"("components": [{}, {}],
                                     "set": {{"#preparation.Stages": ["#axe"], "#failure.Stages": ["#cake"]}})",
                                  Collect("axe"), Collect("cake")))});
    // Wood given before the axe does not count, so the 2 steps below come from the second gift.
    Give("wood", 1);
    Give("axe", 1);
    Give("wood", 2);
    EXPECT_EQ(Number(0).Steps(), 2);
    // A cake discards the steps so far, so both rounds end at 3 instead of 5 and 8. Wood counts
    // again without another axe.
    for (int i = 0; i < 2; ++i) {
        Give("cake", 1);
        Give("wood", 3);
        EXPECT_EQ(Number(0).Steps(), 3);
    }
}

TEST_F(AchievementObserverTest, StopsListeningWhenItsAchievementCompletes) {
    Define({Observing(Collect("wood"), R"([{"goal": 2}])"),
            Observing(R"({"type": "AchievementConditionNextDay"})", R"([{"goal": 0}])")});
    Give("wood", 2);
    Give("wood", 2);
    EXPECT_EQ(TakeJournal(), "steps unlocked completed");
    // In these ten seconds the next-day condition is met, which completes the second achievement.
    Step(20, 0.5);
    EXPECT_EQ(TakeJournal(), "steps unlocked completed");
    EXPECT_THAT(Manager().GetObject().Children(), testing::IsEmpty());
}

TEST_F(AchievementObserverTest, AListThatNeverWaitsIsStoppedWithoutFailingTheLoad) {
    // The list holds an action but no condition to wait for, so repeating it would never end.
    Define({Observing(R"({"type": "TutorialActionSetWeak"})")});
    EXPECT_THAT(TakeLog(), testing::HasSubstr("loop without waiting"));
    EXPECT_TRUE(Get().Loaded());
    EXPECT_FALSE(Manager().GetObject().FindBelow<AchievementObserver>()->IsStarted());
}

TEST_F(AchievementObserverTest, OnlyConfirmedPurchasesCount) {
    Define({Observing(R"({"type": "AchievementConditionBuy"})"),
            Observing(R"({"type": "AchievementConditionBuild", "entities": ["entities#stall"]})"),
            Observing(R"({"type": "AchievementConditionBuyEntity", "categories": ["buildings"]})")});
    const auto counts = [] { return std::tuple(Number(0).Steps(), Number(1).Steps(), Number(2).Steps()); };
    EntityBase& declined = Pick("stall");
    EntityBuilder::OnGlobalConfirm.Raise(declined, false);
    EntityBuilder::OnGlobalBuilt.Raise(declined, false);
    EXPECT_EQ(counts(), std::tuple(0, 0, 0));
    EntityBuildingController::BuildStart(Pick("stall"), {});
    EXPECT_EQ(counts(), std::tuple(1, 1, 1));
    // The stall is bought now but takes 60 seconds to build, so the second condition stays at 1
    // while the other two rise.
    EntityBuildingController::BuildStart(Pick("stall"), {.seconds = 60});
    EXPECT_EQ(counts(), std::tuple(2, 1, 2));
    // No money is taken, so the first condition stays at 2, and an oven is no stall, so the second
    // stays at 1. As a building it still counts for the third.
    EntityBuildingController::BuildStart(Pick("oven"), {.takeMoney = false});
    EXPECT_EQ(counts(), std::tuple(2, 1, 3));
}

TEST_F(AchievementObserverTest, OnlyCollectionsThatSucceedCount) {
    Define({Observing(R"({"type": "AchievementConditionCollectFrom", "entities": ["entities#oven"],
                          "items": ["items#bread", "items#cake"]})"),
            Observing(R"({"type": "AchievementConditionCollectFrom"})"),
            Observing(R"({"type": "AchievementConditionStartProduce", "entities": ["entities#oven"]})")});
    EntityProducer &oven = Build("oven"), &bakery = Build("bakery");
    oven.StartJob();
    oven.StartJob();
    // Enabling the view again must not count the running jobs as new starts: the last check still
    // finds 2.
    oven.Jobs()->OnViewEnable(Get().GetObject());  // as after a load, while the jobs go on
    bakery.StartJob(bakery.Jobs()->GetRecipe(Kind("bread")), true);
    Wait(10);
    Wait(60);
    ASSERT_TRUE(bakery.TryCollect());
    // With 29 wood held the oven's collection fails and adds no steps. The bakery's success adds
    // none either, since the first observer names the oven.
    Give("wood", 29);
    EXPECT_FALSE(oven.TryCollect());
    EXPECT_EQ(Number(0).Steps(), 0);
    Items().RemoveItem(ID("wood"), 29);
    EXPECT_TRUE(oven.TryCollect());
    EXPECT_EQ(Number(0).Steps(), 2);
    EXPECT_EQ(Number(1).Steps(), 0);
    EXPECT_EQ(Number(2).Steps(), 2);
}

TEST_F(AchievementObserverTest, TasksCountByGeneratorOrCategory) {
    AddDatabase("tasks", R"({"type": "TaskDatabase", "records": {
        "board/": {"settings": {"category": "board"}, "van": {"id": 0}}, "ferry": {"id": 1}, "train": {"id": 2}}})");
    Define(
        {Observing(R"({"type": "AchievementConditionFulfill", "categories": ["board"], "tasks": ["tasks#ferry"]})")});
    // 0 counts by the category of its folder and 1 by its own name; 2 matches neither and 77 is
    // not in the database.
    for (const int generator : {0, 1, 2, 77}) {
        const auto task = MakeShared<QuestInfo>();
        task->OwnerID = generator;
        Tasks::Current()->CallQuestComplete(task);
    }
    EXPECT_EQ(Number(0).Steps(), 2);
}

TEST_F(AchievementObserverTest, StagesWaitForAStateAndChangeAnotherAchievement) {
    const auto addsOn = [](const char* state, int steps) {
        return fmt::format(R"({{"type": "TutorialConditionAchievementState", "id": 0, "state": "{}"}},
            {{"type": "TutorialActionAchievement", "id": 1, "action": "Increment", "steps": {}}}, )",
                           state, steps);
    };
    // No achievement has the id 77, yet that condition does not hold up the list. Ready then adds
    // 1 step, and Completed, reached with the third reward, adds 10 to make 11.
    Define({Medals, R"("levels": [{"goal": 1000}])",
            Observing(R"({"type": "TutorialConditionAchievementState", "id": 77}, )" + addsOn("Ready", 1) +
                      addsOn("Completed", 10) + R"({"type": "AchievementConditionEmpty"})")});
    Manager().Set(0, 9);
    EXPECT_EQ(Number(1).Steps(), 0);
    Manager().Set(0, 100);
    Number(0).GetReward();
    Number(0).GetReward();
    EXPECT_EQ(Number(1).Steps(), 1);
    Number(0).GetReward();
    EXPECT_EQ(Number(1).Steps(), 11);
}

}  // namespace
}  // namespace Tolvar::SDK
