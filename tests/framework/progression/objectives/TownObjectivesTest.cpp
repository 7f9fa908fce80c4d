/*
 * Plays town objectives, achievement conditions and an unlock condition as stages of short
 * tutorials, with real entities on the map. Play begins a stage and returns it; the test then
 * builds, pays or repairs and asks the same stage for its progress, readiness and completion. The
 * stages react to events of the entities and the wallet, except that population needs a few steps
 * to catch up. Each Play call makes a new tutorial, so stages from earlier calls go on counting
 * beside it.
 */
#include "progression/objectives/TownObjectives.h"

#include "entities/building/EntityBuildingController.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/repair/IUnlockable.h"
#include "items/inventory/PlayerItems.h"
#include "progression/achievements/AchievementConditionKinds.h"
#include "progression/objectives/RepairObjectives.h"
#include "progression/TestStages.h"

namespace Tolvar::SDK {
namespace {

// An entity that can be repaired without the repair component, for the objective that works
// through IUnlockable.
class BrokenAviary final : public EntityBase, public IUnlockable {
public:
    static void Describe(TypeBuilder<BrokenAviary>& type) { type.Name("BrokenAviary").Base<EntityBase>(); }

    int GetUnlockLevel() const override { return 1; }
    bool IsRepaired() const override { return isRepaired; }
    ItemList GetPrice() const override { return {TestItems::Some("coin", 10)}; }
    Event<IUnlockable&>& OnRepaired() override { return repaired; }
    void Repair() {
        // The flag is set before the event, so a listener that asks IsRepaired gets true.
        isRepaired = true;
        repaired.Raise(*this);
    }

private:
    bool isRepaired = false;
    Event<IUnlockable&> repaired;
};

class TownObjectivesTest : public testing::Test, public TestStages {
protected:
    TownObjectivesTest()
        : TestStages(R"({
            "homes/": {"settings": {"category": "homes"},
                "house": {"id": 1, "components": {"Population": {"AddPopulation": 10}, "SHOP": {"packs": [
                    {"price": "items#coin 50", "maxCount": 1}, {"price": "items#coin 120"}]}}},
                "hut": {"id": 2}},
            "well": {"id": 3, "components": {"Repairable": {"isRepairable": true,
                "repairingDataPacks": [{"StartPrice": ["items#coin 5"]}]}}},
            "aviary": {"id": 4, "behaviour": {"type": "BrokenAviary"}}})",
                     [] {
                         // The types must be known before the records are read, as the aviary
                         // names BrokenAviary as its behaviour.
                         RegisterProgressionTypes();
                         Type::Register<BrokenAviary>();
                     }) {}

    /// Begins a stage as the only one of a tutorial.
    template<class T = QuestLogic>
    T& Play(const std::string& type, const std::string& fields) {
        // The stage has begun when it is returned, so the town as it is at the call is what the
        // objective starts from.
        Tutorial& lesson = Lesson({Stage(type, "goal", fields)});
        lesson.Begin();
        return Named<T>(lesson, "goal");
    }
    static void GiveCoins(double count) { PlayerItems::Current()->AddItem(*Some("coin", count)); }
    // Makes a building that is chosen but not yet bought: incomplete and temporary until
    // BuildStart takes it over.
    static EntityBase& Pick(const char* record) {
        EntityBase& entity = Make(record, {}, {.isComplete = false});
        entity.SetTemporary(true);
        return entity;
    }
    static void Repair(EntityBase& well) { ComponentRepairable::RepairComplete(well); }
};

TEST_F(TownObjectivesTest, ARelativeCountIsFixedAtTheBeginningAndSaved) {
    Make("house");
    Make("hut");
    // A negative count is relative: with two homes standing, -2 asks for two more, so the target
    // is 4.
    const std::string fields = R"("SelectionType": "ByCategory", "Category": "homes", "Count": -2)";
    QuestLogic& build = Play("QuestLogicBuild", fields);
    Make("hut", {}, {.isComplete = false}).SetComplete(true);
    EntityBase& site = Make("house", {}, {.isComplete = false});
    // The new hut makes 3. The unfinished house doesn't count, as IncludeIncomplete isn't set.
    EXPECT_EQ(build.GetObjectivesInfo()->progress, 3);

    // Started now, with three homes, the same data would give 3 + 2 = 5. The save must bring back
    // the 4.
    QuestLogic& restored = Play("QuestLogicBuild", fields);
    restored.Deserialize(build.Serialize());
    EXPECT_EQ(restored.GetObjectivesInfo()->MaxProgress, 4);
    EXPECT_FALSE(build.IsComplete());
    site.SetComplete(true);
    EXPECT_TRUE(build.IsComplete());
}

TEST_F(TownObjectivesTest, ASiteCountsOncePaidForAndReadinessFollowsThePrice) {
    QuestLogic& build = Play("QuestLogicBuild", R"("Data": "entities#house", "Count": 2, "IncludeIncomplete": true)");
    EXPECT_FALSE(build.IsProgressReady());
    // The first pack costs 50, so the objective turns ready exactly at its price.
    GiveCoins(50);
    EXPECT_TRUE(build.IsProgressReady());
    EntityBase& picked = Pick("house");
    // A temporary building isn't paid for and doesn't count, even with IncludeIncomplete.
    EXPECT_EQ(build.GetObjectivesInfo()->progress, 0);
    EntityBuildingController::BuildStart(picked, {.seconds = 60});
    // The 50 pack may be bought once, so the next price is 120 and the coins don't reach it.
    GiveCoins(1);
    EXPECT_FALSE(build.IsProgressReady()) << "the second house costs more";
    EntityBuildingController::BuildStart(Pick("house"), {.seconds = 60});
    EXPECT_TRUE(build.IsComplete());
}

TEST_F(TownObjectivesTest, ThePopulationTargetIsAShareOfTheRoom) {
    const std::string fields = R"("Objectives": [{"Koef": 0.25}], "RewardPerMan": ["items#coin 0.5"])";
    Make("house");
    QuestLogic& grow = Play("QuestLogicIncreasePopulation", fields);
    EXPECT_EQ(grow.GetCost(), 23);
    // 23 people at 0.5 coins are 11.5, which becomes 12.
    EXPECT_EQ(Names(grow.GetBonusReward()), "coin x12");
    // Saved while 10 people live here, so it holds the target from the beginning.
    const Shared<JsonObject> saved = grow.Serialize();
    for (int i = 0; i < 3; ++i) {
        // Populations of 10, 20 and 30 don't meet the target; the fourth house brings 40.
        EXPECT_FALSE(grow.IsComplete());
        Make("house");
        Step(3);
    }
    EXPECT_TRUE(grow.IsComplete());

    Tutorial& lesson = Lesson({Stage("QuestLogicIncreasePopulation", "goal", fields)});
    // The state is restored before Begin, so the stage compares the 40 people with the old target
    // and ends at once, and the lesson with it.
    Named<QuestLogic>(lesson, "goal").Deserialize(saved);
    lesson.Begin();
    EXPECT_FALSE(lesson.IsPlaying()) << "the restored target is already met";
    // With a share of only 0.1 and 40 people already here, the stage asks to be abandoned.
    EXPECT_TRUE(Play("QuestLogicIncreasePopulation", R"("Objectives": [{"Koef": 0.1}])").ShouldAbandon());
}

TEST_F(TownObjectivesTest, AchievementsSeeThePaidPriceAndThePopulation) {
    auto& spent = Play<AchievementCondition>("AchievementConditionSpent", R"("categories": ["homes"])");
    auto& people = Play<AchievementCondition>("AchievementConditionPopulation", "");
    // The empty options give no building time, so the house stands and its 10 people arrive within
    // the steps below. The amount spent is the pack's price of 50.
    EntityBuildingController::BuildStart(Pick("house"), {});
    Step(3);
    EXPECT_EQ(spent.Steps, 50);
    EXPECT_EQ(people.Steps, 10);
}

TEST_F(TownObjectivesTest, ARepairIsReadyWhileItCanBePaid) {
    auto& aviary = dynamic_cast<BrokenAviary&>(Make("aviary"));
    QuestLogic& repair = Play("QuestLogicRepairEntity", R"("Target": "entities#aviary")");
    // An empty text means that the objective's data has no fault.
    EXPECT_EQ(repair.GetObjectivesCorrect(), "");
    EXPECT_FALSE(repair.IsProgressReady());
    GiveCoins(10);
    EXPECT_TRUE(repair.IsProgressReady());
    // The stage must hear of this through OnRepaired.
    aviary.Repair();
    EXPECT_TRUE(repair.IsComplete());
    // No event comes for an aviary that is already repaired, so the new stage has to check the
    // state when it begins.
    EXPECT_TRUE(Play("QuestLogicRepairEntity", R"("Target": "entities#aviary")").IsComplete());
}

TEST_F(TownObjectivesTest, ARepairOfSomethingElseIsAbandoned) {
    Make("hut");
    // No aviary is made here, and the hut is neither an IUnlockable nor has repair data. Each row
    // leads to its own warning, and the stage completes as abandoned so that the tutorial can go
    // on.
    for (const auto& [type, target, warning] : {
             std::tuple{"QuestLogicRepairEntity", "aviary", "Entity aviary not found in scene!"},
             {"QuestLogicRepairEntity", "hut", "Entity hut does not implement"},
             {"QuestLogicRepairEntitySecond", "hut", "Entity hut does not contain ComponentRepairableData!"},
         }) {
        QuestLogic& repair = Play(type, fmt::format(R"("Target": "entities#{}")", target));
        EXPECT_TRUE(repair.IsComplete() && repair.ShouldAbandon()) << warning;
        // Each row takes the log, so a warning from the row before can't satisfy the check.
        EXPECT_THAT(TakeLog(), testing::HasSubstr(warning));
    }
}

TEST_F(TownObjectivesTest, AnyWellMeetsTheObjectiveButTheConditionNeedsAllThatItLists) {
    EntityBase &first = Make("well"), &second = Make("well");
    QuestLogic& repair = Play("QuestLogicRepairEntitySecond", R"("Target": "entities#well")");
    const auto condition = MakeShared<UnlockConditionRepairingEntity>();
    // Besides the two wells the list names a hut, which can't be repaired, and 9999, which belongs
    // to no entity made here. Neither may block the unlock.
    Fill(*condition,
         fmt::format(R"({{"RepairableEntities": [{}, {}, {}, 9999]}})", first.ID(), second.ID(), Make("hut").ID()));
    int unlocks = 0;
    condition->OnUnlocked().Add(&repair, [&] { ++unlocks; });
    // False means that the condition isn't met yet and will report through OnUnlocked.
    EXPECT_FALSE(condition->Init(Ref<Tracked>()));
    EXPECT_FALSE(repair.IsComplete());

    // The objective names a record, so either well will do. The condition names ids and still
    // waits for the first one.
    Repair(second);
    EXPECT_TRUE(repair.IsComplete());
    EXPECT_TRUE(repair.GetObjectivesInfo()->IsComplete());
    EXPECT_FALSE(condition->IsUnlocked());
    Repair(first);
    EXPECT_EQ(unlocks, 1);
}

TEST(QuestLogicDeliveryStart, ReportsWhereTheObsoleteStageIsAndLetsTheNextOneRun) {
    TestStages test;
    test.Lesson({test.Stage("QuestLogicDeliveryStart", "obsolete"), test.Instant("next")}).Begin();
    // The obsolete stage ends by itself and leaves the journal to "next". The log names the
    // lesson, so its data can be found.
    EXPECT_EQ(test.TakeJournal(), "+next-next");
    EXPECT_THAT(test.TakeLog(), testing::HasSubstr("lesson1"));
}

}  // namespace
}  // namespace Tolvar::SDK
