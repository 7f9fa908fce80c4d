/*
 * Checks that the achievement for bought areas counts an area that was opened behind its back, and
 * counts it once. A template derived from a shipped achievement gets the condition, the database
 * gives it two levels, and a map with three areas is built on top. Areas are then opened directly
 * or by TryUnlock(), with reloads in between.
 */
#include "land/areas/AreaStages.h"

#include "engine/assets/ContentFolders.h"
#include "engine/text/Split.h"
#include "land/TestLand.h"
#include "progression/achievements/AchievementManager.h"

namespace Tolvar::SDK {

TEST(AchievementConditionBuyArea, AlsoCountsAreasThatWereOpenedUnseen) {
    TestLand town;
    const std::string shipped(SplitAt(ContentFolders::Shipped(), ':').first);
    town.Write("observer.json", Files::ReadText(shipped + "/achievements/observer.json"));
    town.Write("landowner.json", R"({"object": {"template": "observer", "name": "landowner",
        "children": [{"components": [{"type": "AchievementConditionBuyArea"}]}]}})");
    town.AddDatabase("achievements",
                     R"({"type": "AchievementDatabase", "records": {"a": {"id": 0, "holder": "landowner",
        "levels": [{"goal": 2}, {"goal": 4, "initSteps": 2}]}}})");
    const AchievementManager& manager = *AchievementManager::Current();
    TestItems::Fill(*AchievementManager::Current(), R"({"achievementIds": [0]})");
    town.Build("........ ........ ........ ........", R"({"type": "AreaManager"})", R"(
        {"position": [-3, 0, 0], "components": [{"type": "Area", "index": 0, "Size": [2, 1, 4], "UnlockedByDefault": true}]},
        {"position": [-1, 0, 0], "components": [{"type": "Area", "index": 1, "Size": [2, 1, 4]}]},
        {"position": [1, 0, 0], "components": [{"type": "Area", "index": 2, "Size": [2, 1, 4]}]})");
    // Area 0 is unlocked by default and must not count as a step.
    EXPECT_EQ(manager.GetAchievement(0)->Steps(), 0);
    AreaManager::Instance()->Open(1);
    town.Reload();
    EXPECT_EQ(manager.GetAchievement(0)->Steps(), 1);
    // No prices are set up here, so one call opens the area. The second step reaches the goal of
    // 2, and the next level goes on from 2 instead of 0.
    AreaManager::GetArea(2)->TryUnlock();
    EXPECT_EQ(manager.GetAchievement(0)->Steps(), 2);
    EXPECT_EQ(manager.GetAchievement(0)->LevelIndex(), 1);
    town.Reload();
    EXPECT_EQ(manager.GetAchievement(0)->Steps(), 2);
}

}  // namespace Tolvar::SDK
