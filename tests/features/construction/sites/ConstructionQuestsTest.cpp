/*
 * Checks quest objectives and a tutorial stage that wait for buildings to be finished or upgraded.
 * The tests install quests from JSON, make or upgrade entities and compare the progress text. What
 * matters is the order: something done before Install counts only for an objective with
 * instantComplete, while later changes are counted as they happen.
 */
#include "construction/Types.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "progression/TestQuests.h"

namespace Tolvar::SDK {

namespace {

class ConstructionQuestsTest : public testing::Test, public TestQuests {
protected:
    ConstructionQuestsTest()
        : TestQuests(R"({"all/": {
            "settings": {"componentSettings": {"UPG": {"UpgradeCount": 2}}},
            "house": {"id": 1},
            "mill": {"id": 2, "components": {"UPG": {"Upgrades": [
                {"Upgrade": {"type": "UpgradeIncreasePrice"}}, {"Upgrade": {"type": "UpgradeIncreasePrice"}}]}}}}})",
                     RegisterConstructionTypes) {}
};

TEST_F(ConstructionQuestsTest, AStandingBuildingCountsOnlyIfTheDesignerSaysSo) {
    const std::string objective = R"("type": "QuestConstructionComplete", "EntityType": "entities#house")";
    Make("house");
    Save();
    Install(Simple("any", 1, "", objective + R"(, "instantComplete": true)") + "," + Simple("new", 2, "", objective));
    Step(10);
    EXPECT_EQ(Progress("any"), "1/1");
    // The building is made unfinished and then completed, so that the objective sees the change
    // itself. A mill is the wrong type and adds nothing.
    Make("mill", {}, {.isComplete = false}).SetComplete(true);
    EXPECT_EQ(Progress("new"), "0/1");
    Make("house", {}, {.isComplete = false}).SetComplete(true);
    Save();
    Reload();
    EXPECT_EQ(Progress("new"), "1/1");
}

TEST_F(ConstructionQuestsTest, OnlyTheWantedUpgradeCounts) {
    Install(Simple("second", 1, "", R"("type": "QuestLogicDoUpgrade", "UpgradeIndex": 1)"));
    Step(10);
    const auto upgrades = ComponentUpgradesData::Of(Make("mill"));
    // UpgradeIndex counts from 0, so index 1 is the second upgrade: the first one leaves 0/1 and
    // the next makes 1/1.
    for (const char* progress : {"0/1", "1/1"}) {
        upgrades->TakeUpgrade(upgrades->NextUpgrade());
        EXPECT_EQ(Progress("second"), progress);
    }
    EXPECT_TRUE(Claim("second"));
}

TEST_F(ConstructionQuestsTest, AnEarlierUpgradeCountsOnlyIfTheDesignerSaysSo) {
    const auto upgrades = ComponentUpgradesData::Of(Make("mill"));
    upgrades->TakeUpgrade(upgrades->NextUpgrade());
    Save();
    const std::string objective = R"("type": "QuestLogicDoUpgrade")", instant = R"(, "instantComplete": true)";
    // The upgrade already taken has index 0. It satisfies "any", is too early for "new", and is
    // the wrong one for "second" despite its instantComplete.
    Install(Simple("any", 1, "", objective + instant) + "," + Simple("new", 2, "", objective) + "," +
            Simple("second", 3, "", objective + instant + R"(, "UpgradeIndex": 1)"));
    Step(10);
    EXPECT_EQ(Progress("any"), "1/1");
    EXPECT_EQ(Progress("new"), "0/1");
    EXPECT_EQ(Progress("second"), "0/1");
}

TEST_F(ConstructionQuestsTest, ALessonWaitsForTheUpgradeLevelOfItsTarget) {
    EntityBase& mill = Make("mill");
    Tutorial& lesson =
        Lesson({Waiting("start"), Stage("TutorialConditionUpgradeLevel", "wait", R"("level": 2)"), Waiting("end")});
    lesson.Begin();
    // The target is set while "start" still holds the lesson, so the waiting stage finds the mill
    // when its turn comes. Level 2 needs both upgrades, so the first leaves the lesson in "wait".
    lesson.TargetLists().Entities = {&mill};
    Named(lesson, "start").Complete();
    const auto upgrades = ComponentUpgradesData::Of(mill);
    for (const char* stage : {"wait", "end"}) {
        upgrades->TakeUpgrade(upgrades->NextUpgrade());
        EXPECT_EQ(lesson.Stage()->name(), stage);
    }
}

TEST_F(ConstructionQuestsTest, ACustomDescriptionGetsTheNumberOfTheUpgrade) {
    Install(Simple("third", 1, "", R"("type": "QuestLogicDoUpgrade", "UpgradeIndex": 2,
                                      "useCustomDescription": true, "customDescription": "own")"));
    Step(10);
    // The text shows the index plus one: 2 becomes 3. No mill has been made, so the description
    // doesn't depend on a building.
    EXPECT_EQ(Running("third")->Active()->GetObjectives().at(0).Text, "#!#own#!#, 3");
}

}  // namespace

}  // namespace Tolvar::SDK
