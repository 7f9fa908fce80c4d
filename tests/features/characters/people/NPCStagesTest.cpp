/*
 * Runs tutorial stages and quest objectives that act on characters and checks when they complete.
 * RunCharacterStage puts the stage under test into a short lesson, hands it its targets and
 * returns it, so the tests can change the town and ask again whether it is complete. The
 * TaskObjectives tests instead install a quest in the town, complete requests or collect a reward,
 * and read how the quest responds. Several stages must finish at once when there is nothing to act
 * on, since a stage that never completes would hold up its lesson.
 */
#include "characters/people/TestPeople.h"
#include "progression/achievements/AchievementManager.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/TownUnit.h"

namespace Tolvar::SDK {

namespace {

/// Runs one stage on `targets`.
TutorialStage& RunCharacterStage(TestPeople& town, const char* type, const std::string& fields,
                                 std::vector<Ref<EntityBase>> targets = {}) {
    // The waiting stage "start" holds the lesson back until the targets are set after Begin, and
    // "end" keeps it from finishing as soon as the tested stage completes.
    Tutorial& lesson = town.Lesson({town.Waiting("start"), town.Stage(type, "tested", fields), town.Waiting("end")});
    lesson.Begin();
    lesson.TargetLists().Entities = std::move(targets);
    town.Named(lesson, "start").Complete();
    return town.Named(lesson, "tested");
}

}  // namespace

TEST(UnitStages, MoveSendsTheFirstUnitAndHandsItBack) {
    TestPeople town;
    auto& house = town.Put<EntityBase>("house", {-9, 0, -9});
    auto &ann = town.Put("ann"), &bob = town.Put("bob");
    bob.StopMoving();
    // The house has no unit, so ann counts as the first. Bob was stopped beforehand, so that a
    // movement of his would show that the stage reached him too.
    const auto& stage = RunCharacterStage(town, "TutorialActionMove", R"("Target": [6, 0, 6])", {&house, &ann, &bob});
    EXPECT_FALSE(bob.GetUnit()->IsMoving());
    // At speed 4 one step covers half a unit, more than the 0.3 allowed below. The loop must
    // therefore stop at the step that completes the stage, before ann walks on.
    for (int i = 0; i < 100 && !stage.IsComplete(); ++i) town.Step(1, 1.0 / 8);
    EXPECT_LT(Distance(ann.Position(), Vec3(6, 0, 6)), 0.3f);
    EXPECT_TRUE(ann.GetUnit()->IsMoving()) << "the citizen resumes its own walk";
    // Without a single unit among the targets the stage completes at once.
    EXPECT_TRUE(RunCharacterStage(town, "TutorialActionMove", "", {&house}).IsComplete());
}

TEST(UnitStages, MovePathIgnoresTheStopOfThePreviousWalk) {
    TestPeople town;
    auto& npc = town.Put<EntityNPC>("npc");
    town.Write("curve.json",
               R"({"object": {"components": [{"type": "BezierPath", "Nodes": ["#a", "#b", "#c"]}], "children": [
        {"key": "a"}, {"key": "b", "position": [1, 0, 0]}, {"key": "c", "position": [2, 0, 0]}]}})");
    // This walk is still under way when the stage starts, and the stop of the old walk must not
    // pass for the end of the path.
    npc.GetUnit()->Move(Vec3(-9, 0, 0));
    const auto& stage = RunCharacterStage(town, "TutorialActionMovePath", R"("Path": "curve")", {&npc});
    EXPECT_FALSE(stage.IsComplete());
    town.RunFor(5);
    EXPECT_TRUE(stage.IsComplete());

    // A disabled unit can't follow the path, and a missing path gives nothing to follow, so both
    // stages complete at once instead of blocking the lesson.
    npc.GetUnit()->SetEnabled(false);
    EXPECT_TRUE(RunCharacterStage(town, "TutorialActionMovePath", R"("Path": "curve")", {&npc}).IsComplete());
    EXPECT_TRUE(RunCharacterStage(town, "TutorialActionMovePath", "", {&npc}).IsComplete());
    EXPECT_EQ(town.TakeLog(), "Path not specified!");
}

TEST(UnitStages, MoveWaitsForTheFirstRestOfAWanderer) {
    // Declared before the town so that it outlives the handler that holds a reference to it.
    bool isFirstRest = false;
    TestPeople town;
    auto& npc = town.Put<EntityNPC>("npc");
    const auto& stage = RunCharacterStage(town, "TutorialActionMove", R"("AreaSize": [2, 2])", {&npc});
    npc.GetUnit()->OnStop.Add(&npc, [&] { isFirstRest = true; });
    while (!isFirstRest) {
        ASSERT_FALSE(stage.IsComplete());
        town.Step();
    }
    EXPECT_TRUE(stage.IsComplete());
    EXPECT_TRUE(npc.GetUnit()->IsMoveRoutineActive()) << "it goes on wandering";
}

TEST(UnitStages, AdjustTheUnitsOfTheirTargets) {
    TestPeople town;
    auto& npc = town.Put<EntityNPC>("npc");
    // The house comes first and has no unit; the stages must pass over it and still reach the npc.
    const std::vector<Ref<EntityBase>> targets{&town.Put<EntityBase>("house"), &npc};
    auto& unit = dynamic_cast<TownUnit&>(*npc.GetUnit());
    unit.Move(Vec3(9, 0, 0));
    RunCharacterStage(town, "TutorialActionUnitSpeed", R"("Speed": 3)", targets);
    RunCharacterStage(town, "TutorialActionUnitNavigation", R"("UseNavigator": false)", targets);
    RunCharacterStage(town, "TutorialActionReverseUnit", "", targets);
    RunCharacterStage(town, "TutorialActionNPCStopMove", "", targets);
    EXPECT_EQ(unit.Speed, 3);
    EXPECT_FALSE(unit.MoveAroundWithNavigator);
    EXPECT_TRUE(unit.Appearance()->Reverted());
    EXPECT_FALSE(unit.IsMoving());
}

TEST(NPCStages, WaitForAReadyAndForACompletedQuest) {
    TestPeople town;
    auto& ann = town.Put("ann");
    const auto& ready = RunCharacterStage(town, "TutorialConditionQuestDone", "", {&ann});
    EXPECT_FALSE(ready.IsComplete());
    town.Give("bread", 1);
    EXPECT_TRUE(ready.IsComplete());

    const auto& done = RunCharacterStage(town, "TutorialConditionCitizenQuestDone", "", {&ann});
    // A rejected quest doesn't satisfy this condition, unlike a completed one.
    ann.TryRejectQuest();
    EXPECT_FALSE(done.IsComplete());
    ann.TakeQuest();
    ann.TryCompleteQuest();
    EXPECT_TRUE(done.IsComplete());

    RunCharacterStage(town, "TutorialActionNPCResetQuest", "", {&ann});
    EXPECT_TRUE(ann.Quest());
    EXPECT_TRUE(RunCharacterStage(town, "TutorialConditionQuestDone", "").IsComplete());
    EXPECT_EQ(town.TakeLog(), "No targets selected. Can't select a quest");
}

TEST(NPCStages, GiveQuestAsksForWhatThePlayerHoldsAndSparesPremadeQuests) {
    TestPeople town;
    auto &idler = town.Put("idler"), &ann = town.Put("ann"), &bob = town.Put("bob");
    ann.GiveQuest(Tasks::Current()->AddQuest(town.Generator("gifts")));
    const Shared<QuestInfo> premade = ann.Quest();
    town.Give("wood", 3);
    RunCharacterStage(town, "TutorialActionGiveQuest", R"("RequiredQuests": 2, "RandomQuestCategory": "goods")");
    EXPECT_EQ(ann.Quest(), premade);
    // Bob's request names one wood, which the player holds, while the idler has no generators and
    // gets nothing.
    EXPECT_EQ(Names(bob.Quest()->TaskItems()), TestItems::Some("wood", 1)->ToString());
    EXPECT_FALSE(idler.Quest());
    EXPECT_EQ(town.Held("wood"), 3);
}

TEST(TaskObjectives, CompleteTasksCountsItsGeneratorAcrossALoad) {
    TestPeople town;
    town.Install(town.Simple("help", 1, "", R"("type": "QuestLogicCompleteTasks", "Target": "tasks#bread",
                                               "Count": 2, "IgnoreTimeouts": true)"));
    auto& ann = town.Put("ann");
    const Ref<QuestLogic> logic = town.Running("help")->Active()->GetObjectives().at(0).Owner;
    EXPECT_FALSE(logic->IsProgressReady());
    town.Give("bread", 1);
    // Progress is ready while the player holds what a matching request asks for, so taking the
    // loaf away reverts it.
    EXPECT_TRUE(logic->IsProgressReady());
    town.Give("bread", -1);
    EXPECT_FALSE(logic->IsProgressReady());

    // A task from another generator must leave the count at zero; ann's makes it 1/2, and bob's
    // after the load 2/2.
    Tasks::Current()->QuestComplete(Tasks::Current()->AddQuest(town.Generator("gifts")));
    ann.TryCompleteQuest();
    EXPECT_TRUE(ann.Quest()) << "the next task comes at once";
    town.Reload();
    EXPECT_EQ(town.Progress("help"), "1/2");
    town.Put("bob").TryCompleteQuest();
    EXPECT_TRUE(town.Claim("help"));
}

TEST(TaskObjectives, ATaskThatACharacterStillHoldsIsNotCompletedForFree) {
    TestPeople town;
    town.Install(town.Simple("help", 1, "", R"("type": "QuestLogicCompleteTasks", "Target": "tasks#bread",
                                               "Count": 2, "IgnoreTimeouts": true)"));
    auto& ann = town.Put("ann");
    const Shared<QuestInfo> second = Tasks::Current()->AddQuest(town.Generator("bread"));
    // Ann holds both requests. Completing the first makes the count 1, and the second moves up
    // instead of being counted along with it.
    ann.SetQuests({ann.Quest(), second});
    ann.TryCompleteQuest();
    EXPECT_EQ(town.Progress("help"), "1/2");
    EXPECT_EQ(ann.Quest(), second);
}

TEST(TaskObjectives, FeedMobsQueueCallsOneVisitorAtATime) {
    TestPeople town;
    town.Install(
        town.Simple("queue", 1, "", R"("type": "QuestFeedMobsQueue", "MobQueue": ["entities#ann", "entities#bob"])"));
    const auto visitor = [&] {
        town.Step(3);
        EXPECT_LE(town.Registry().FindAll<EntityCitizen>().size(), 1u);
        return town.Registry().FindFirst<EntityCitizen>();
    };
    EXPECT_EQ(visitor()->Name(), "ann");
    visitor()->TryCompleteQuest();
    EXPECT_TRUE(visitor()->IsWaitingForQuest());
    town.Reload();
    // The place in the queue is saved, so after the load bob is there and not ann again.
    EXPECT_EQ(visitor()->Name(), "bob");
    visitor()->TryCompleteQuest();
    EXPECT_FALSE(visitor());
    EXPECT_TRUE(town.Claim("queue"));
}

TEST(TaskObjectives, AVisitorHasARequestHoweverManyCitizensHaveOne) {
    TestPeople town;
    // These citizens use up the whole limit of customers; the visitor must get a request beyond
    // it.
    for (size_t i = 0; i < EntityCitizen::MaxCustomers; ++i) EXPECT_TRUE(town.Put("bob").Quest());
    town.Install(town.Simple("queue", 1, "", R"("type": "QuestFeedMobsQueue", "MobQueue": ["entities#ann"])"));
    town.Step(3);
    const Ref<EntityBase> visitor = town.Registry().GetEntity(*TestEntities::Record("ann"));
    ASSERT_TRUE(visitor);
    EXPECT_TRUE(dynamic_cast<EntityCitizen&>(*visitor).Quest());
}

TEST(TaskObjectives, AchievementObjectivesWaitForTheLastReward) {
    TestPeople town;
    town.AddDatabase("achievements", R"({"type": "AchievementDatabase", "records": {
        "helper": {"id": 1, "levels": [{"goal": 1, "reward": ["items#coin 1"]}]}}})");
    town.Fill(*AchievementManager::Current(), R"({"achievementIds": [1]})");
    town.WriteActs("acts", {{town.Stage("QuestLogicDoAchievement", "finish"),
                             town.Stage("QuestLogicAchievementCollect", "collect"), town.Waiting("end")}});
    town.Install(R"("medals": {"id": 1, "holder": "acts"})");
    const Component& quest = *town.Running("medals");
    // Reaching the goal is not enough: both stages wait until the reward has been taken from the
    // achievement.
    AchievementManager::Current()->Increment(1, 1);
    EXPECT_FALSE(town.Named(quest, "collect").IsComplete());
    EXPECT_FALSE(town.Named(quest, "finish").IsComplete());
    AchievementManager::Current()->GetAchievement(1)->GetReward();
    town.Step(3);
    EXPECT_TRUE(town.Named(quest, "end").IsPlaying());
}

}  // namespace Tolvar::SDK
