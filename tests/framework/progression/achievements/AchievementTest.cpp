/*
 * Drives achievements through the manager, single achievements, saves and graph tasks, and checks
 * them by the journal of raised events and by the saved steps, level and last rewarded level.
 * Define loads a new profile, the test then changes steps or takes rewards, and Reload shows what
 * a save keeps. Reading the journal empties it, so an expected text covers just the events since
 * the previous read. For game services, a recording component collects the reports as text.
 */
#include "progression/achievements/GameServices.h"
#include "progression/achievements/TestAchievements.h"

#include "core/config/CurrentBundle.h"
#include "engine/graphs/Graph.h"
#include "engine/graphs/GraphTask.h"

namespace Tolvar::SDK {
namespace {

class AchievementTest : public TestAchievements {};

// The count of 120 is past the three goals 10, 50 and 100, yet one GetReward call pays one level.
// The coins therefore go 1, 11, 111 and not straight to 111.
TEST_F(AchievementTest, PaysEachRewardOnceAcrossSavesAndAFullBarn) {
    Define({Medals});
    Manager().Increment(0, 120);
    EXPECT_EQ(TakeJournal(), "steps ready");
    Reload();
    // Loading raises no event for a reward that was already announced, though it is still waiting.
    EXPECT_EQ(TakeJournal(), "");
    EXPECT_EQ(Number(0).State(), AchievementState::Unlocked);

    Number(0).GetReward();
    EXPECT_EQ(TakeJournal(), "received unlocked");
    Reload();
    EXPECT_EQ(Manager().GetRewardReadyLevel(), 1);
    Number(0).GetReward();
    TakeJournal();

    // The bread leaves no room for the 5 wood of the third reward. The reward is then refused as a
    // whole: its 100 coins aren't paid alone, no event is raised, and it can be taken once there
    // is room.
    Give("bread", 28);
    Number(0).GetReward();
    EXPECT_EQ(TakeJournal(), "");
    EXPECT_EQ(Count("coin"), 11);
    Items().RemoveItem(ID("bread"), 28);
    Number(0).GetReward();
    EXPECT_EQ(TakeJournal(), "received unlocked completed");

    Reload();
    // The last level is already paid, so this call adds no coins. A ready level of -1 means that
    // no reward is waiting.
    Number(0).GetReward();
    EXPECT_EQ(Number(0).State(), AchievementState::Completed);
    EXPECT_EQ(Manager().GetRewardReadyLevel(), -1);
    EXPECT_EQ(Count("coin"), 111);
}

TEST_F(AchievementTest, LevelsWithoutRewardPassAndTheCountRunsOnOrRestarts) {
    // The records differ in the initSteps of the second level. With 10, the goal just passed, the
    // count of 12 runs on. With 2 it restarts there, which raises a second "steps" event.
    Define({R"("levels": [{"goal": 10}, {"goal": 50, "initSteps": 10}])",
            R"("levels": [{"goal": 10}, {"goal": 50, "initSteps": 2}])"});
    Manager().Set(0, 12);
    EXPECT_EQ(TakeJournal(), "steps unlocked");
    EXPECT_EQ(StateOf(0), "12 1 0");
    Manager().Set(1, 12);
    EXPECT_EQ(TakeJournal(), "steps unlocked steps");
    EXPECT_EQ(StateOf(1), "2 1 0");
    // Discard takes the count back to the initSteps of the current level, from 12 to 10, and keeps
    // the level.
    Manager().Discard(0);
    EXPECT_EQ(StateOf(0), "10 1 0");
}

TEST_F(AchievementTest, PassingALevelEarlyKeepsEveryReward) {
    Define({R"("levels": [{"goal": 10}, {"goal": 50, "reward": ["items#coin"]}])", Medals, Medals});
    // Level 0 has no reward, so Unlock passes it at once. The next level names no initSteps and
    // starts at 0.
    Manager().Unlock(0);
    EXPECT_EQ(StateOf(0), "0 1 0");
    Number(1).GetReward();
    EXPECT_EQ(StateOf(1), "10 1 0");
    TakeJournal();
    // With a reward on the level, Unlock stops at "ready" and doesn't pass it, or the reward would
    // be lost.
    Manager().Unlock(2);
    EXPECT_EQ(TakeJournal(), "steps ready");
    EXPECT_TRUE(Number(2).IsRewardReady());
}

TEST_F(AchievementTest, AnEndlessOneFollowsItsFormulasAndItsCountDoesNotOverflow) {
    Define({R"("isUnlimited": true, "endlessSetting": {"goalExpression": "10 + L * 5",
                "rewards": [{"Item": "items#coin", "count": "1 + L"}]})"});
    // L counts from 0, so the goals passed are 10, 15 and 20 and the rewards 1 + 2 + 3 = 6 coins.
    // The fourth goal is 10 + 3 * 5 = 25.
    for (int i = 0; i < 3; ++i) {
        Number(0).Unlock();
        Number(0).GetReward();
    }
    Reload();
    EXPECT_EQ(Number(0).MaxSteps(), 25);
    EXPECT_EQ(Count("coin"), 6);
    Number(0).Increment(INT32_MAX);
    // A plain int sum would overflow here; the count stays at its maximum.
    Number(0).Increment(INT32_MAX);
    EXPECT_EQ(Number(0).Steps(), INT32_MAX);
}

TEST_F(AchievementTest, AnAutomaticRewardThatCountsForItselfIsCollectedOnce) {
    Define({Observing(R"({"type": "AchievementConditionCollect", "items": ["items#coin"]})",
                      R"([{"goal": 10, "reward": ["items#coin 5"]}, 
                          {"goal": 20, "initSteps": 10, "reward": ["items#coin 7"]}, {"goal": 99, "initSteps": 20}])")});
    // The 10 coins meet the first goal while automatic collection is still off, so the reward
    // waits until the reload.
    Give("coin", 10);
    Fill(Manager(), R"({"autoCollectReward": true})");
    Reload();
    EXPECT_EQ(Count("coin"), 15) << "a reward that was waiting is paid by the load";
    // The 7 coins paid at 20 are collected items too, so the count becomes 27. That is below the
    // third goal of 99, and the payment doesn't trigger another one.
    Manager().Set(0, 20);
    EXPECT_EQ(Count("coin"), 22);
    EXPECT_EQ(StateOf(0), "27 2 1");
}

TEST_F(AchievementTest, ReadsOldAndDamagedSaves) {
    AllowErrors("The save is damaged");
    Define({Medals, Medals});
    struct Case {
        const char *name, *section, *state;
    };
    for (const Case& c : {
             // In the flat layout the id is part of the key: _p holds the steps, _l the level and
             // _r whether that level is paid. Level 1 gives a rewarded level of 1 if paid and 0 if
             // not. Without _l the entry is ignored.
             Case{"flat layout", R"({"1_p": 4, "1_l": 1, "1_r": true})", "4 1 1"},
             Case{"flat, not paid", R"({"1_p": 4, "1_l": 1})", "4 1 0"},
             Case{"flat, no level", R"({"1_p": 4})", "0 0 -1"},
             Case{"out of range", R"({"list": [{"id": 1, "data": {"id": 1, "stp": 3, "lvl": 7, "rew": 9}}]})", "3 0 2"},
             Case{"another id inside", R"({"list": [{"id": 1, "data": {"id": 99, "stp": 3}}]})", "3 0 -1"},
             Case{"twice", R"({"list": [{"id": 1, "data": {"stp": 3}}, {"id": 1, "data": {"stp": 4}}]})", "3 0 -1"},
             Case{"rubbish", R"({"list": [7, null, {"id": 1}, {"id": 42, "data": {"stp": 3}}]})", "0 0 -1"},
         }) {
        SCOPED_TRACE(c.name);
        // One manager reads the sections in turn, so nothing may remain from the case before: the
        // third case must show 0 steps after one that had 4.
        Manager().Deserialize(Json::Read(c.section).To<Shared<JsonObject>>());
        Manager().Init();
        EXPECT_EQ(StateOf(1), c.state);
        EXPECT_EQ(Manager().Achievements().size(), 2u);
        EXPECT_EQ(Number(1).Order, 1);
    }
}

class RecordingGameServices final : public Component, public IGameServices {
public:
    static void Describe(TypeBuilder<RecordingGameServices>& type) { type.Base<Component>(); }
    bool IsSignedIn() const override { return isSignedIn; }
    void ReportProgress(const std::string& id, double percent) override {
        reports += fmt::format("{}={} ", id, percent);
    }

    bool isSignedIn = false;
    std::string reports;
};

TEST_F(AchievementTest, ReportsToGameServicesWhatIsNotHidden) {
    // The entry for FAKE comes first, so a report under "other" would show that the platform was
    // not compared.
    const auto level = [](int goal, const char* id) {
        return fmt::format(
            R"({{"goal": {}, "socialId": {{"collations": [{{"id": "other", "platform": "FAKE"}}, {{"id": "{}", "platform": {}}}]}}}})",
            goal, id, static_cast<int>(CurrentBundle::platform()));
    };
    Define({fmt::format(R"("levels": [{}, {}])", level(4, "first"), level(8, "second")),
            fmt::format(R"("isHidden": true, "levels": [{}])", level(4, "secret"))});
    auto& services = SceneObject::Create("services").Add<RecordingGameServices>();
    GameServices::Install(&services);
    // Nobody is signed in yet, so this step is missing from the reports.
    Manager().Set(0, 1);
    services.isSignedIn = true;
    Manager().Set(0, 3);
    Manager().Set(1, 3);
    // Five steps pass the goal of 4. The first level is reported at 100 percent, and the next one
    // starts at 0 of 8 because it has no initSteps.
    Manager().Set(0, 5);
    EXPECT_EQ(std::exchange(services.reports, {}), "first=75 first=100 second=0 ");
    // A hidden achievement sent nothing at 3 of 4 steps, but it is reported once it is complete.
    // The reload then reports the reached levels again.
    Manager().Set(1, 4);
    Reload();
    EXPECT_EQ(services.reports, "secret=100 first=100 second=0 secret=100 ");
}

TEST_F(AchievementTest, GraphTasksChangeTheirAchievementAndSucceedEvenForAnUnknownOne) {
    Define({Medals, R"("levels": [{"goal": 10, "initSteps": 1}, {"goal": 50, "initSteps": 10}])"});
    const Owned<FlowGraph> graph = MakeOwned<FlowGraph>();
    struct Case {
        const char *type, *fields, *state;
    };
    // The rows build on each other: 4 steps, plus 3 is 7, then Set lowers them to 5. Discard goes
    // back to the initSteps of 1, and the unknown id 99 changes nothing.
    for (const Case& c : {Case{"SetAchievement", R"({"id": 1, "steps": 4})", "4 0 -1"},
                          {"IncrementAchievement", R"({"id": 1, "steps": 3})", "7 0 -1"},
                          {"SetAchievement", R"({"id": 1, "steps": 5})", "5 0 -1"},
                          {"DiscardAchievement", R"({"id": 99})", "5 0 -1"},
                          {"DiscardAchievement", R"({"id": 1})", "1 0 -1"},
                          {"UnlockAchievement", R"({"id": 1})", "10 1 0"}}) {
        SCOPED_TRACE(std::string(c.type) + c.fields);
        const Shared<Counted> task = Type::Find(c.type)->MakeCounted();
        Fill(*task, c.fields);
        EXPECT_EQ(dynamic_cast<ActionTask&>(*task).Execute(*graph), TaskStatus::Success);
        EXPECT_EQ(StateOf(1), c.state);
    }
    EXPECT_EQ(StateOf(0), "0 0 -1");
}

}  // namespace
}  // namespace Tolvar::SDK
