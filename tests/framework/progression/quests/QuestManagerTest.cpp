/*
 * Drives the quest manager through a test fixture and checks which quests run, what they pay and
 * what survives a save and a load. The tests install a small set of quests, move them along by
 * giving items, completing named stages or passing time, and then read the running quests, the
 * items held or the journal of stages. A quest made by Simple asks for 2 wood and pays 10 coins,
 * which is where progress such as "1/2" and the coin totals come from. Many tests reload midway,
 * since a restored quest must neither pay twice nor lose its progress.
 */
#include "progression/quests/QuestManager.h"

#include "progression/quests/QuestActionPutReward.h"
#include "progression/TestQuests.h"

namespace Tolvar::SDK {
namespace {

// An objective of the kind "Bring" takes its 2 wood away when the reward is paid.
const std::string BringWood = R"("type": "QuestLogicCollect", "QuestKind": "Bring", "Item": "items#wood 2")";

TEST(QuestManager, StartsQuestsByLevelRequirementsAndLimit) {
    TestQuests test;
    test.Install(test.Simple("late", 1, R"("Level": 3)") + "," + test.Simple("a", 2) + "," +
                     test.Simple("after", 3, R"("RequiredQuests": ["#a"])") + "," + test.Simple("b", 4) + "," +
                     test.Simple("outgrown", 5, R"("Level": 2, "LevelBinding": true)"),
                 R"({"category": "story", "MaxActive": 2})");
    // "late" waits for level 3 and "after" waits for "a", so the two places that MaxActive allows
    // go to "a" and "b".
    EXPECT_EQ(test.RunningNames(), "a b");
    EXPECT_FALSE(test.Claim("a"));

    test.Give("wood", 2);
    EXPECT_TRUE(test.Claim("a"));
    // The claim frees a place, and "after", whose requirement has just been met, takes it.
    EXPECT_EQ(test.RunningNames(), "b after");
    EXPECT_TRUE(QuestProgress::IsComplete(test.Get(), 2));
    EXPECT_TRUE(QuestProgress::IsPlaying(test.Get(), 3));
    EXPECT_EQ(QuestProgress::GetState(test.Get(), 99), QuestProgress::State::Unknown);

    test.Claim("b");
    test.Get().SetLevel(3);
    // Claiming "b" left a place empty because no other quest qualified. At level 3 "late" does,
    // and fills it.
    Player::OnLevelUpAnimationCall(test.Get(), 3);
    EXPECT_EQ(test.RunningNames(), "after late");
    // Level 3 is past the level that "outgrown" is bound to, so it counts as complete but pays
    // nothing: the 20 coins are 10 each from "a" and "b".
    EXPECT_TRUE(test.Manager().IsComplete(test.Quest("outgrown")));
    EXPECT_EQ(test.Held("coin"), 20);
}

TEST(QuestManager, OffersQuestsOneAtATime) {
    TestQuests test;
    test.Install(test.Simple("a", 1) + "," + test.Simple("b", 2) + "," + test.Simple("c", 3),
                 R"({"category": "story", "MaxActive": 2, "UseQuestPending": true})");
    std::string offered;
    QuestManager::OnQuestPending.Add(&test.Get(), [&](QuestData& quest) { offered += quest.Name(); });
    EXPECT_EQ(test.RunningNames(), "");
    EXPECT_TRUE(test.Manager().QuestPendingBegin());
    // "a" was offered during Install, before the handler was added. Accepting it brings the next
    // offer, so only "b" is recorded.
    EXPECT_EQ(offered, "b");

    test.Reload();
    EXPECT_EQ(test.RunningNames(), "a");
    EXPECT_TRUE(test.Manager().QuestPendingBegin());
    // The call before this one accepted "b". With two quests running MaxActive is reached, so "c"
    // isn't on offer and there is nothing to begin.
    EXPECT_FALSE(test.Manager().QuestPendingBegin());
    EXPECT_NE(test.TakeLog().find("Trying to begin NULL quest!"), std::string::npos);
}

TEST(QuestManager, WaitsForTheCoolDownBetweenStarts) {
    TestQuests test;
    test.Install(test.Simple("a", 1) + "," + test.Simple("b", 2) + "," + test.Simple("c", 3),
                 R"({"category": "story", "Timeout": 60})");
    // Completing a quest this way pays its 10 coins without a claim and starts the wait of 60
    // seconds. After 59 nothing may begin, and one second later "b" does.
    test.Manager().MarkComplete(test.Quest("a"));
    EXPECT_EQ(test.Held("coin"), 10);
    test.PassTime(59);
    test.Step(3, 1);
    EXPECT_EQ(test.RunningNames(), "");
    test.PassTime(1);
    test.Step(3, 1);
    EXPECT_EQ(test.RunningNames(), "b");

    test.Manager().MarkComplete(test.Quest("b"));
    // Measured against the old time, the wait would now last 3600 + 60 = 3660 seconds. Passing
    // just 60 has to be enough.
    test.PassTime(-3600);
    test.Step(3, 1);
    test.PassTime(60);
    test.Step(3, 1);
    EXPECT_EQ(test.RunningNames(), "c") << "a clock that is set back doesn't prolong the wait";
}

TEST(QuestManager, SkipsAQueuedQuestThatWasCompletedMeanwhile) {
    TestQuests test;
    test.Install(test.Simple("a", 1) + "," + test.Simple("b", 2) + "," + test.Simple("c", 3),
                 R"({"category": "story", "Timeout": 60})");
    // Completing "a" queues "b" for the end of the wait, and "b" is then completed too. When the
    // wait is over, the queued start must be passed over in favour of "c".
    for (const char* quest : {"a", "b"}) test.Manager().MarkComplete(test.Quest(quest));
    test.PassTime(60);
    test.Step(3, 1);
    EXPECT_EQ(test.RunningNames(), "c");
}

TEST(QuestManager, PaysTheMissingExperienceEvenWithoutAClaim) {
    TestQuests test;
    test.AddDatabase("PlayerExperience",
                     R"({"type": "PlayerExperience", "levels": [{"experience": "101"}], "automaticLevelUp": false})");
    test.Install(R"("a": {"id": 1, "Reward": ["items#experience 0"], "objectives": [
        {"type": "QuestLogicCollect", "Item": "items#wood 2"}]})");
    test.Manager().MarkComplete(test.Quest("a"));
    // The reward names 0 experience, which is replaced by what the player still lacks. The only
    // level in the table asks for 101 and none is held, so all 101 are paid.
    EXPECT_EQ(test.Held("experience"), 101);
}

TEST(QuestManager, PaysExactlyOnceWhereverTheGameIsReloaded) {
    for (int reloadAfter = 0; reloadAfter < 5; ++reloadAfter) {
        SCOPED_TRACE(reloadAfter);
        TestQuests test;
        test.Install(test.Simple("a", 1, "", BringWood) + "," + test.Simple("b", 2, R"("RequiredQuests": ["#a"])"));
        // Together with the reload these cover an untouched quest, one with 1 of 2 wood, one whose
        // reward is pending, one just paid, and one whose follow-up work has had ten steps to run.
        const std::function<void()> steps[] = {
            [] {},
            [&] { test.Give("wood", 1); },
            [&] { test.Give("wood", 4); },
            [&] { EXPECT_TRUE(test.Manager().GetReward(test.Running("a"))); },
            [&] { test.Step(10); },
        };
        for (int i = 0; i < 5; ++i) {
            steps[i]();
            if (i == reloadAfter) test.Reload();
        }
        EXPECT_EQ(test.RunningNames(), "b");
        EXPECT_EQ(test.Held("coin"), 10);
        // 5 wood were given and 2 brought, which leaves 3. Paying twice would show as 20 coins,
        // and taking the items twice as 1 wood.
        EXPECT_EQ(test.Held("wood"), 3);
        EXPECT_TRUE(test.Manager().GetRewardsPending().empty());
    }
}

TEST(QuestManager, KeepsTheProgressOfAQuestThatCantBegin) {
    // One save passes through three versions of the same quest. The second has no objectives and
    // can't begin, yet the save made with it must still carry the progress for the third.
    ProfileDictionary profile;
    for (const char* const version : {"whole", "without its objectives", "mended"}) {
        SCOPED_TRACE(version);
        TestQuests test;
        const bool isBroken = version == std::string_view("without its objectives");
        if (isBroken) test.AllowErrors("action order");
        test.Install(isBroken ? R"("a": {"id": 1})" : test.Simple("a", 1));
        if (!profile.empty()) test.Load(profile);
        // Wood is given in the first round only, so the "1/2" in the last round can come from
        // nowhere but the save.
        if (profile.empty()) test.Give("wood", 1);
        if (isBroken) {
            EXPECT_EQ(test.RunningNames(), "");
        } else {
            EXPECT_EQ(test.Progress("a"), "1/2");
        }
        profile = test.Save();
    }
}

TEST(QuestManager, LabelsObjectivesByQuestAndActForStatistics) {
    TestQuests test;
    test.Install(test.Simple("a", 12));
    // The label joins the quest's id, 12, the index of its act, 0, and the objective's own text.
    EXPECT_EQ(test.Running("a")->Active()->logic[0]->instanceName(), "12_0_Collect: wood");
}

TEST(QuestManager, AClaimBeforeTheRewardStagePaysAndTakesNothing) {
    TestQuests test;
    test.WriteActs("acts",
                   {{test.Stage("QuestLogicCollect", "bring", R"("QuestKind": "Bring", "Item": "items#wood 2")"),
                     test.Waiting("talk"), test.Stage("QuestActionPutReward", "reward")}});
    test.Install(R"("a": {"id": 1, "holder": "acts", "Reward": ["items#coin 4", "items#coin 6"]})");
    test.Give("wood", 4);
    // The claim is accepted although "talk" still stands before the reward stage, but neither the
    // coins nor the 2 wood may move yet.
    EXPECT_TRUE(test.Claim("a"));
    EXPECT_EQ(test.Held("coin"), 0);
    EXPECT_EQ(test.Held("wood"), 4);

    test.Named(*test.Running("a"), "talk").Complete();
    ItemList paid;
    EXPECT_TRUE(test.Manager().GetReward(test.Running("a"), &paid));
    EXPECT_EQ(Names(paid), "coin x10");
    // A repeated claim also succeeds, but it pays nothing. The list is replaced and not added to,
    // so it ends up empty. In the first call the two coin entries, 4 and 6, came out as one of 10.
    EXPECT_TRUE(test.Manager().GetReward(test.Running("a"), &paid));
    EXPECT_EQ(Names(paid), "");
    EXPECT_EQ(test.Held("coin"), 10);
    EXPECT_EQ(test.Held("wood"), 2);
}

TEST(QuestManager, PlaysActsInOrderAndCountsForLaterOnes) {
    TestQuests test;
    test.WriteActs("acts",
                   {{test.Waiting("intro")},
                    {test.Instant("again"), test.Stage("QuestLogicCollect", "wood", R"("Item": "items#wood 3")"),
                     test.Stage("QuestActionPutReward", "reward", R"("CollectMode": "AutoOpen")")},
                    {test.Waiting("outro")}});
    test.Install(R"("a": {"id": 1, "holder": "acts", "Reward": ["items#coin 10"]})");
    // The wood arrives during "intro", an act before the one that asks for it, and must still
    // count there as 2 of 3.
    test.Give("wood", 2);
    test.Named(*test.Running("a"), "intro").Complete();
    // Emptied here, so that the next entries can come only from the reload. It plays the current
    // act again from its first stage, while the 2 wood already counted are kept.
    test.TakeJournal();
    test.Reload();
    EXPECT_EQ(test.TakeJournal(), "+again-again");
    EXPECT_EQ(test.Progress("a"), "2/3");

    test.Give("wood", 1);  // Without a quest window, AutoOpen claims by itself.
    EXPECT_EQ(test.Held("coin"), 10);
    test.Step(10);
    // The reward was paid in the middle act and the quest goes on after it. Ending the last act
    // must complete the quest without paying a second time.
    test.Named(*test.Running("a"), "outro").Complete();
    EXPECT_TRUE(test.Manager().IsComplete(test.Quest("a")));
    EXPECT_EQ(test.Held("coin"), 10);
}

TEST(QuestManager, ClaimsARewardByItselfOnlyIfThereIsRoom) {
    TestQuests test;
    test.Fill(*PlayerItems::Current(), R"({"storages": [{"storageName": "barn", "defaultSize": {"valueBase": 10}}]})");
    PlayerItems::Current()->InitCacheForced();
    test.WriteActs("acts", {{test.Stage("QuestLogicCollect", "wood", R"("Item": "items#wood 2")"),
                             test.Stage("QuestActionPutReward", "reward", R"("CollectMode": "AutoComplete")")}});
    test.Install(R"("a": {"id": 1, "holder": "acts", "Reward": ["items#bread 9"]})");
    test.Give("wood", 2);
    // The barn holds 10. The 2 wood and 9 bread would need 11, so the reward stage doesn't claim
    // by itself.
    EXPECT_EQ(test.Held("bread"), 0);
    // Removing the wood makes room for the 9 bread. The objective stays met although its items are
    // gone, so the claim still works.
    test.Give("wood", -2);
    EXPECT_TRUE(test.Claim("a"));
    EXPECT_EQ(test.Held("bread"), 9);
}

TEST(QuestManager, EasyModePutsTheRewardStageLast) {
    TestQuests test;
    test.WriteActs("acts",
                   {{test.Stage("QuestActionPutReward", "reward"),
                     test.Stage("QuestLogicCollect", "wood", R"("Item": "items#wood 2")")}},
                   R"("easyMode": true)");
    test.Install(R"("a": {"id": 1, "holder": "acts", "Reward": ["items#coin 10"]})");
    // The reward stage is listed first and would have a reward waiting at once if it ran in that
    // order. The empty list shows that it comes after the collecting.
    EXPECT_TRUE(test.Manager().GetRewardsPending().empty());
    test.Give("wood", 2);
    EXPECT_TRUE(test.Claim("a"));
    EXPECT_EQ(test.Held("coin"), 10);
    EXPECT_TRUE(test.Manager().IsComplete(test.Quest("a")));
}

TEST(QuestManager, ASkippedObjectiveReachesTheRewardAfterALoad) {
    TestQuests test;
    test.Install(test.Simple("a", 1));
    const QuestActions::Objective objective = test.Running("a")->Active()->GetObjectives().at(0);
    EXPECT_EQ(objective.ScalePrice(3), 3);
    // No wood is ever given in this test, so the coins at the end prove that the skip itself was
    // saved and restored.
    objective.Skip();
    test.Reload();
    test.Claim("a");
    EXPECT_EQ(test.Held("coin"), 10);
}

TEST(QuestManager, TheLimitsHoldBackNoRestoredQuest) {
    TestQuests test;
    test.Install(test.Simple("a", 1) + "," + test.Simple("b", 2));
    test.Give("wood", 1);
    // Lowered only after both quests have begun. If restoring a quest counted as starting one, "b"
    // would be held back by the limit of 1.
    test.Manager().MaxQuestsActive = 1;
    test.Reload();
    EXPECT_EQ(test.RunningNames(), "a b");
    EXPECT_EQ(test.Progress("b"), "1/2");
}

TEST(QuestManager, AnActThatWaitsForItsTargetIsNotSavedAsPassed) {
    TestQuests test;
    test.WriteActs("acts", {{test.Stage("TutorialActionSetTargetDynamic", "find")}});
    test.Install(R"("a": {"id": 1, "holder": "acts", "Reward": ["items#coin 10"]})");
    // The stage is still looking for its target. If the save counted its act as passed, the load
    // would find no act left, complete the quest and pay the 10 coins.
    test.Reload();
    EXPECT_EQ(test.RunningNames(), "a");
    EXPECT_EQ(test.Held("coin"), 0);
}

TEST(QuestManager, AQuestIsNotTakenForStoppedWhileTheProfileLoads) {
    TestQuests test;
    test.WriteActs("acts", {{test.Stage("TutorialOnCondition", "wait", R"("isTrue": false,
                                "condition": {"type": "ConditionQuestPlaying", "QuestId": 2})"),
                             test.Instant("after")}});
    test.Install(R"("a": {"id": 1, "holder": "acts"},)" + test.Simple("b", 2));
    // "wait" ends when quest 2 is not playing, which is also how things look while quest 1 is
    // restored and quest 2 isn't yet. The empty journal shows that "after" didn't run on that.
    test.Reload();
    EXPECT_EQ(test.TakeJournal(), "");
    test.Manager().MarkComplete(test.Quest("b"));
    EXPECT_EQ(test.TakeJournal(), "+after-after");
}

TEST(QuestManager, RestoresAllGroupsBeforeAnyBeginsSomethingNew) {
    TestQuests test;
    test.Install(test.Simple("a", 1) + "," + test.Simple("b", 2) + "," + test.Simple("c", 3),
                 R"({"Key": "one", "quests": ["quests#a"]},
                    {"Key": "two", "quests": ["quests#b", "quests#c"], "MaxActive": 2})");
    ProfileDictionary profile = test.Save();
    // Puts "a" into group one and "b" into group two, each in its first act. Group two has a
    // second place free, so if it filled up before "a" was back, "c" would take a place within the
    // total limit of 2.
    profile["qm"] = R"({"one": {"s": [{"_i": 1, "s": 0}]}, "two": {"s": [{"_i": 2, "s": 0}]}})";
    test.Manager().MaxQuestsActive = 2;
    test.Load(profile);
    EXPECT_EQ(test.RunningNames(), "a b");
}

TEST(QuestManager, ReadsDamagedAndOlderSaves) {
    struct Case {
        const char *name, *section, *running;
        double coins;
    };
    for (const Case& c : {
             // Ids that match no quest and entries of the wrong type are dropped, and the group
             // starts with "a" as in a new game.
             Case{"unknown ids", R"({"qst": {"c": [77, "x", 1e30, -4], "s": [5, {"_i": 77}, {}]}, "_cmp": [77]})", "a",
                  0},
             Case{"wrong kinds", R"({"qst": {"c": 1, "s": [{"_i": 2, "s": -3, "da": [7, 7, {"d": 1}]}]}})", "b", 0},
             Case{"listed twice", R"({"qst": {"s": [{"_i": 2, "s": 0}, {"_i": 2, "s": 9}]}})", "b", 0},
             Case{"past the end", R"({"qst": {"s": [{"_i": 1, "s": 9}]}})", "b", 10},
             Case{"past the end and paid", R"({"qst": {"s": [{"_i": 1, "s": 9, "cmp": true}]}})", "b", 0},
             Case{"custom order", R"({"qst": {"o": [2, 1]}})", "b", 0},
         }) {
        SCOPED_TRACE(c.name);
        TestQuests test;
        test.Install(test.Simple("a", 1) + "," + test.Simple("b", 2), R"({"category": "story"})");
        // Starts from a real save, so that the quest section is the only part that differs from a
        // valid profile.
        ProfileDictionary profile = test.Save();
        profile["qm"] = c.section;
        test.Load(profile);
        test.TakeLog();
        EXPECT_EQ(test.RunningNames(), c.running);
        EXPECT_EQ(test.Held("coin"), c.coins);
    }
}

TEST(QuestManager, SavesSceneGroupsInTheSceneSection) {
    TestQuests test;
    // The empty last argument leaves the quests without a group of their own, so they run only
    // through the scene's group "town" added below.
    test.Install(test.Simple("a", 1) + "," + test.Simple("b", 2), "");
    const auto scene = MakeShared<SceneQuests>();
    test.Fill(*scene, R"({"groups": [{"Key": "town", "quests": ["quests#a", "quests#b"]}]})");
    SceneData::Set(QuestManager::SceneDataKey, scene);
    test.Reload();
    test.Manager().MarkComplete(test.Quest("a"));
    test.Give("wood", 1);
    ProfileDictionary profile = test.Save();
    // The completed "a" is kept only as its id in "c". The running "b" keeps its act, 0, and the 1
    // wood counted so far.
    EXPECT_EQ(
        Json::Read(profile["qm_town"]),
        Json::Read(R"({"town": {"c": [1], "s": [{"s": 0, "da": [{"d": [{"p": 1}], "h": 102, "l": 0}], "_i": 2}]}})"));

    // Elsewhere, a profile without the list of completed quests gets it from the scene sections.
    profile["qm"] = "{}";
    // With the scene's group gone there is nothing for "b" to run in, although its state is still
    // in the profile.
    SceneData::Set(QuestManager::SceneDataKey, {});
    test.Load(profile);
    EXPECT_EQ(test.RunningNames(), "");
    EXPECT_TRUE(test.Manager().IsComplete(test.Quest("a")));
}

TEST(QuestManager, DisablingStopsAllQuestsWithoutCompletingThem) {
    TestQuests test;
    test.Install(test.Simple("a", 1) + "," + test.Simple("b", 2));
    test.Give("wood", 2);
    // The 2 wood have met both objectives, so both rewards are waiting to be claimed. Stopping the
    // quests must drop them without paying.
    test.Manager().SetQuestsEnabled(false);
    EXPECT_EQ(test.RunningNames(), "");
    EXPECT_TRUE(test.Manager().GetRewardsPending().empty());
    EXPECT_EQ(test.Held("coin"), 0);
}

TEST(QuestDatabase, ReportsQuestsThatRequireThemselves) {
    TestQuests test;
    test.Install(test.Simple("a", 1, R"("RequiredQuests": ["#b"])") + "," +
                 test.Simple("b", 2, R"("RequiredQuests": ["#a"])") + "," +
                 test.Simple("c", 3, R"("RequiredQuests": ["#a"])"));
    const std::string log = test.TakeLog();
    EXPECT_NE(log.find("quests#a: the quest requires itself"), std::string::npos);
    // "a" and "b" require each other. "c" depends on that circle but isn't part of it, so it must
    // not be reported.
    EXPECT_EQ(log.find("quests#c"), std::string::npos);
}

TEST(QuestManager, AnOfferThatWasCompletedMeanwhileMakesRoomForTheNext) {
    TestQuests test;
    test.Install(test.Simple("a", 1, R"("UsePending": true)") + "," + test.Simple("b", 2), R"({"category": "story"})");
    test.Manager().MarkComplete(test.Quest("a"));
    // The only offer was "a", which is complete by now, so there is nothing to accept. "b" doesn't
    // use UsePending and begins without being offered.
    EXPECT_FALSE(test.Manager().QuestPendingBegin());
    EXPECT_EQ(test.RunningNames(), "b");
}

TEST(QuestManager, ACutsceneHoldsBackOtherQuests) {
    TestQuests test;
    test.WriteActs("acts", {{test.Stage("TutorialActionSetWeak", "weak"), test.Stage("TutorialActionCtrl", "block"),
                             test.Waiting("talk")},
                            {test.Waiting("work")}});
    test.Install(R"("film": {"id": 1, "holder": "acts"},)" + test.Simple("b", 2));
    EXPECT_EQ(test.RunningNames(), "film");
    // This ends the first act, the one with the blocking stage. "film" goes on with "work", so it
    // is the passing of that act and not the end of the quest that lets "b" begin.
    test.Named(*test.Running("film"), "talk").Complete();
    EXPECT_EQ(test.RunningNames(), "film b");
}

TEST(QuestManager, ProgressSurvivesAVisitToAnotherTown) {
    TestQuests test;
    test.Install(test.Simple("a", 1));
    test.Give("wood", 1);
    test.Finish(Player::Create().LoadProfile({{"ver", "1.5"}}));
    ASSERT_FALSE(Player::IsAtHome());
    // Saving while away must leave the progress made at home as it was. The reload then has to
    // bring back the 1 wood already counted.
    test.Save();
    test.Reload();
    EXPECT_EQ(test.Progress("a"), "1/2");
    test.Give("wood", 1);
    EXPECT_TRUE(test.Claim("a"));
    EXPECT_EQ(test.Held("coin"), 10);
}

}  // namespace
}  // namespace Tolvar::SDK
