/*
 * Runs the stages that wait for something in the game and those that change it, and checks when
 * they complete, what they change and what is undone afterwards. Conditions are tried with an
 * event that must not count and then with one that must. Actions are played against the two
 * bakeries and judged by entities, job queues and items. A lesson that has passed its stages still
 * waits at "end", so its locks and blocks last until it is stopped.
 */
#include "engine/device/DeviceStandIn.h"
#include "entities/production/ComponentJobQueue.h"
#include "progression/stages/Tutorials.h"
#include "tutorial/TestLessons.h"

namespace Tolvar::SDK {
namespace {

class LessonStages : public testing::Test, public TestLessons {
protected:
    static ComponentJobQueueData& Jobs(const Ref<EntityBase>& entity) {
        return *entity->GetData<ComponentJobQueueData>();
    }
    static double Held(std::string_view item) { return PlayerItems::Current()->ItemCount(item); }
};

TEST(LessonConditions, WaitForTheirEventAndIgnoreOthers) {
    using Act = void (*)(TestLessons&);
    struct Case {
        const char *type, *fields;
        Act ignored, awaited;
    };
    // In each row the first action must leave the lesson waiting and the second must complete it.
    // Where all targets have to follow, the first bakery alone is not enough. For the item count
    // the match is exact: 3 wood is not 2, and taking one away makes it so. Experience does not
    // count as something collected, but wood does.
    const Case cases[] = {
        {"TutorialConditionAnyclick", "", [](TestLessons&) {},
         [](TestLessons&) { GameCamera::OnPreClick.Raise(false); }},
        {"TutorialConditionEntityDestroyed", "", [](TestLessons& t) { t.Make("tree").Destroy(); },
         [](TestLessons& t) { t.second->Destroy(); }},
        {"TutorialConditionEntityGot", R"("Entity": "entities#tree", "Count": 3)",
         [](TestLessons& t) { t.Make("tree", {}, {.isComplete = false}); }, [](TestLessons& t) { t.Make("tree"); }},
        {"TutorialConditionEntityState", R"("TargetState": "AWAY", "AnyIsFine": false)",
         [](TestLessons& t) { t.first->StateChange(EntityState::AWAY); },
         [](TestLessons& t) { t.second->StateChange(EntityState::AWAY); }},
        {"TutorialConditionJobCheck", R"("OneIsEnough": false)",
         [](TestLessons& t) { t.first->GetData<ComponentJobQueueData>()->AddJob(TestItems::Record("bread")); },
         [](TestLessons& t) { t.second->GetData<ComponentJobQueueData>()->AddJob(TestItems::Record("bread")); }},
        {"TutorialConditionAnyCollected", "", [](TestLessons& t) { t.Give("experience", 1); },
         [](TestLessons& t) { t.Give("wood", 1); }},
        {"TutorialConditionsOnItemCollected", R"("ItemData": "items#wood", "Count": 2)",
         [](TestLessons& t) { t.Give("wood", 1); }, [](TestLessons& t) { t.Give("wood", 1); }},
        {"TutorialConditionsOnItemCount", R"("ItemData": "items#wood", "Count": 2)",
         [](TestLessons& t) { t.Give("wood", 3); }, [](TestLessons& t) { t.Give("wood", -1); }},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.type);
        // A new town for each case keeps items and entities of one row out of the next.
        TestLessons town;
        const Tutorial& lesson = town.Play(c.type, c.fields);
        c.ignored(town);
        town.Step(3);
        EXPECT_FALSE(town.IsThrough(lesson));
        c.awaited(town);
        town.Step(3);
        EXPECT_TRUE(town.IsThrough(lesson));
    }
}

// Two bakeries stand in the town, no wood is held and level 0 is no hurdle, so the lesson runs
// through all four conditions within Play. Level 9 is out of reach and holds the other lesson.
TEST_F(LessonStages, CompleteAtOnceIfTheConditionHolds) {
    EXPECT_TRUE(IsThrough(Play(
        {Do("TutorialConditionEntityGot", R"("Entity": "entities#bakery", "Count": 2)"),
         Do("TutorialConditionsOnItemCount", R"("ItemData": "items#wood", "conditionType": "Less")"),
         Do("TutorialConditionCustomParameter"),
         Do("TutorialConditionOnUnlocked", R"("condition": {"type": "UnlockConditionLevel", "requiredLevel": 0})")})));
    EXPECT_FALSE(IsThrough(
        Play("TutorialConditionOnUnlocked", R"("condition": {"type": "UnlockConditionLevel", "requiredLevel": 9})")));
}

TEST_F(LessonStages, UndoTheirChangesWhenTheLessonEnds) {
    Tutorial& lesson =
        Play({Do("TutorialActionBlockEntity"), Do("TutorialActonVisibility", R"("Forced": true)"),
              Do("TutorialActionSaveAllow"),
              Do("TutorialActionSpawn",
                 R"("SpawnType": "GameObject", "Object": "views/tree", "Count": 2, "SetTarget": true)")});
    // A copy of the list, so that the references can still be checked after the lesson is stopped.
    // They turn null when their objects are destroyed.
    const auto spawned = lesson.TargetLists().UI;
    ASSERT_EQ(spawned.size(), 2u);
    EXPECT_FALSE(first->GetData<ComponentMapObjectData>()->IsClickable());
    // Even a direct request creates no view while the entity is hidden.
    EXPECT_FALSE(first->ViewObjectCreate());
    EXPECT_THAT(Player::GetSaveBlockerList(), testing::HasSubstr("SaveAllowBlockers: lesson1"));
    lesson.Stop();
    Step();
    EXPECT_TRUE(first->GetData<ComponentMapObjectData>()->IsClickable());
    EXPECT_TRUE(first->ViewObject());
    EXPECT_THAT(Player::GetSaveBlockerList(), testing::Not(testing::HasSubstr("SaveAllowBlockers")));
    EXPECT_FALSE(spawned[0] || spawned[1]);
}

TEST_F(LessonStages, LiftOnlyWhatTheirOwnRootHasSet) {
    Play({Do("TutorialActionBlockEntity"), Do("TutorialActionSetClickable", R"("IsClickable": "Yes")")});
    EXPECT_TRUE(first->GetData<ComponentMapObjectData>()->IsClickable());
    Tutorial& hiding = Play("TutorialActonVisibility", R"("Forced": true)");
    // This lesson hides the view as well and then shows it again, which takes back only its own
    // hiding. The view stays hidden until the first lesson stops too.
    Play({Do("TutorialActonVisibility", R"("Forced": true)"),
          Do("TutorialActonVisibility", R"("Forced": true, "IsVisible": true)")});
    EXPECT_FALSE(first->ViewObject());
    hiding.Stop();
    EXPECT_TRUE(first->ViewObject());
}

TEST_F(LessonStages, PassALockOnInOrderOfArrival) {
    const auto lock = [this]() -> Tutorial& { return Play("TutorialActionInterlock"); };
    // The declarations run from left to right, which sets the order of arrival.
    Tutorial &holder = lock(), &quitter = lock(), &next = lock(), &last = lock();
    EXPECT_TRUE(IsThrough(holder));
    // Leaving the queue while waiting must not hand the lock on, since the holder still has it.
    quitter.Stop();
    EXPECT_FALSE(IsThrough(next));
    holder.Stop();
    EXPECT_TRUE(IsThrough(next));
    EXPECT_FALSE(IsThrough(last));
    // A release from a lesson that does not hold the lock passes it on as well, here from "next"
    // to "last".
    Play("TutorialActionInterlock", R"("isRelease": true)");
    EXPECT_TRUE(IsThrough(last));
}

TEST_F(LessonStages, KeepALessonWeakUntilItsConditionsEnd) {
    Tutorial& lesson =
        Play({Waiting("level"), Do("TutorialActionConditionsEnd"), Waiting("strong"), Do("TutorialActionSave")});
    // While the stage that ends the conditions has not been reached, the lesson is not counted as
    // played.
    EXPECT_EQ(Tutorials::PlayCount(&lesson), 0);
    Named(lesson, "level").Complete();
    EXPECT_EQ(Tutorials::PlayCount(&lesson), 1);
    int saves = 0;
    Player::OnSaved.Add(&lesson, [&] { ++saves; });
    Named(lesson, "strong").Complete();
    EXPECT_EQ(saves, 1);
    // The callback refers to the local counter, so the lesson it is bound to is destroyed while
    // the counter still exists.
    lesson.GetObject().DestroyNow();
}

TEST_F(LessonStages, AbandonAQuestWithoutItsReward) {
    WriteActs("acts",
              {{Do("TutrorialActionSkipOnPlatform"), Waiting("talk"), Do("TutorialActionAbandon"), Instant("never")}});
    Install(R"("a": {"id": 1, "holder": "acts", "Reward": ["items#coin 4"]})");
    ASSERT_EQ(RunningNames(), "a");
    Named(*Running("a"), "talk").Complete();
    Step(3);
    EXPECT_EQ(RunningNames(), "");
    // The journal holds only the start and end of "talk", so the stage after the abandonment was
    // not reached.
    EXPECT_EQ(TakeJournal(), "+talk-talk");
    EXPECT_EQ(Held("coin"), 0);
}

TEST_F(LessonStages, DestroyTheFirstTargetEvenIfTheyDontWait) {
    EXPECT_TRUE(IsThrough(Play("TutorialActionDestroy")));
    // The lesson is already through while the entity is still there, as it goes away only after
    // some time.
    EXPECT_TRUE(first);
    RunFor(1);
    EXPECT_FALSE(first);
    ASSERT_TRUE(second);
    // The first target is gone by now, so the same stage takes the second, the first one that is
    // left.
    const Tutorial& waiting = Play("TutorialActionDestroy", R"("WaitForAnimation": true)");
    EXPECT_FALSE(IsThrough(waiting));
    RunFor(1);
    EXPECT_TRUE(IsThrough(waiting));
    EXPECT_FALSE(second);
}

TEST_F(LessonStages, MoveAndSpawnEntities) {
    Play("TutorialActionSetPosition", R"("FirstEntityAsRoot": true, "Position": [0, 0, 3])");
    // The first bakery serves as the origin, so the second ends up 3 units beyond it along z
    // instead of at an absolute place.
    EXPECT_LT((second->Position() - first->Position() - Vec3(0, 0, 3)).Length(), 0.01f);
    Make("tree");
    Tutorial& lesson = Play("TutorialActionSpawn",
                            R"("Entity": "entities#tree", "Count": 2, "SetTarget": true, "Position": [4, 0, 5])");
    // The tree made above counts towards the 2, so only one more is spawned. Both become targets
    // and both stand at the given position.
    EXPECT_EQ(Registry().GetEntities(*TestEntities::Record("tree")).size(), 2u);
    ASSERT_EQ(lesson.TargetLists().Entities.size(), 2u);
    for (const Ref<EntityBase>& tree : lesson.TargetLists().Entities) EXPECT_EQ(tree->Position(), Vec3(4, 0, 5));
}

TEST_F(LessonStages, DriveJobQueues) {
    Jobs(first).AddJob(TestItems::Record("bread"));
    // The bakery with a job is dropped from the targets, and only the idle one is left.
    EXPECT_EQ(Play("TutorialActionJobDrop").TargetLists().Entities, std::vector{second});
    Play({Do("TutorialActionJobAdd", R"("Job": "items#bread", "InstantFinished": false)"),
          Do("TutorialActionPartialSpeedup"), Do("TutorialActionPartialSpeedup", R"("timeLeft": 200)")});
    EXPECT_EQ(Jobs(first).GetJobs().size(), 1u);
    // The first speed-up brings the 300 seconds of the bread down to 90. The second asks for 200
    // left, which would lengthen the job, so it changes nothing.
    EXPECT_EQ(Jobs(second).Timer(), 90);
    Play("TutorialActionJobComplete", R"("CollectDrop": true)");
    EXPECT_FALSE(Jobs(first).GotJob() || Jobs(second).GotJob());
    // Both jobs are finished, but only one loaf fits into the storage, so the other stays in the
    // second bakery.
    EXPECT_EQ(Held("bread"), 1);
    EXPECT_TRUE(Jobs(second).GotDrop()) << "the default storage has room for one item";
}

TEST_F(LessonStages, GiveSetAndTakeItems) {
    struct Case {
        const char* mode;
        int count, held;
    };
    // The amount carries over from case to case. Set takes wood away to get from 5 to 3 and adds
    // some to get from 3 to 4. Removing 10 from 4 stops at 0.
    for (const Case& c : {Case{"Add", 5, 5}, Case{"Set", 3, 3}, Case{"Set", 4, 4}, Case{"Remove", 10, 0}}) {
        Play("TutorialActionGiveItem", fmt::format(R"("mode": "{}", "Items": ["items#wood {}"])", c.mode, c.count));
        EXPECT_EQ(Held("wood"), c.held) << c.mode << " " << c.count;
    }
}

TEST_F(LessonStages, ChangeTheStateOfTheTargetsThatStillExist) {
    const Tutorial& waiting = Play("TutorialConditionEntityState", R"("TargetState": "AWAY")");
    Tutorial& lesson = Play({Waiting("talk"), Do("TutorialActionChangeState", R"("NewState": "AWAY")")});
    // The target disappears before its state is to be changed. Its loss alone must not satisfy the
    // waiting lesson, and the empty reference must not stop the other one from changing the second
    // bakery.
    first->Destroy();
    Step(2);
    EXPECT_FALSE(IsThrough(waiting));
    Named(lesson, "talk").Complete();
    Step(2);
    EXPECT_TRUE(IsThrough(lesson));
    EXPECT_TRUE(IsThrough(waiting));
}

TEST_F(LessonStages, GoOnIfWhatTheyActOnIsMissing) {
    // This town has no shop, no sound manager and no entity that can be hidden.
    for (const char* type : {"TutorialActionOpenShop", "TutorialActionChangeMusic", "TutorialActionEntityDailyToggle"})
        EXPECT_TRUE(IsThrough(Play(type))) << type;
}

TEST_F(LessonStages, VibrateAndReportAnEvent) {
    DeviceStandIn device;
    // Empties what was reported before, so that the check below sees only the output of these
    // stages.
    TakeInfo();
    EXPECT_TRUE(IsThrough(
        Play({Do("TutorialActionVibrate"), Do("TutorialActionSendStatisticEvent", R"("eventName": "met_baker")")})));
    Step(3);
    EXPECT_THAT(device.calls, testing::ElementsAre("Vibrate"));
    EXPECT_THAT(TakeInfo(), testing::HasSubstr("met_baker"));
}

}  // namespace
}  // namespace Tolvar::SDK
