/*
 * Plays a lesson with two lootbox stages: an ID that isn't in the database is passed over, while a
 * known box holds the lesson until it is collected.
 */
#include "progression/stages/TutorialActionOpenLootbox.h"

#include "progression/TestStages.h"

namespace Tolvar::SDK {
namespace {

TEST(TutorialActionOpenLootbox, SkipsAnUnknownBoxAndWaitsUntilAKnownOneIsCollected) {
    TestStages town;
    town.AddDatabase("lootboxes", R"({"type": "LootboxData", "lootboxes": [{"id": 0}]})");
    Tutorial& lesson = town.Lesson({town.Stage("TutorialActionOpenLootbox", "unknown", R"("lootbox": 9)"),
                                    town.Stage("TutorialActionOpenLootbox", "known"), town.Waiting("next")});
    Action<> collect;
    // The callback is kept and not called, so the test decides when the box counts as collected.
    LootboxController::OnOpen.Add(&lesson, [&](const LootboxOpening& opening) { collect = opening.onCollected; });
    lesson.Begin();
    town.Step(3);
    ASSERT_TRUE(collect.IsLiving());
    EXPECT_EQ(town.TakeJournal(), "");
    collect();
    town.Step(3);
    EXPECT_EQ(town.TakeJournal(), "+next");
}

}  // namespace

}  // namespace Tolvar::SDK
