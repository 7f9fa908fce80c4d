/*
 * Builds small trees of stages and checks the order in which they begin and end, through branches,
 * parallels and jumps. Each test begins a lesson, completes its waiting stages by name and
 * compares the journal, where "+a" is a beginning and "-a" an end. Instant stages write both at
 * once, so one call can set off a long chain. The later tests cover what a run leaves behind:
 * added stages, delayed completions and restrictions.
 */
#include "progression/stages/FlowStages.h"
#include "progression/stages/TutorialPrefab.h"
#include "progression/TestStages.h"

namespace Tolvar::SDK {

namespace {

class TutorialBranchTest : public testing::Test, public TestStages {
protected:
    static std::string Linear(const std::string& name, const std::vector<std::string>& stages) {
        return Stage("TutorialPrefab", name, "", stages);
    }
    static std::string Parallel(bool isAnyFine, const std::vector<std::string>& stages) {
        return Stage("TutorialParallel", "parallel", fmt::format(R"("AnyIsFine": {})", isAnyFine), stages);
    }
    static std::string GoTo(const std::string& target) {
        return Stage("TutorialActionGoTo", "jump", R"("Target": "#)" + target + '"');
    }
};

TEST_F(TutorialBranchTest, RunsItsStagesInOrder) {
    struct Case {
        const char* name;
        std::vector<std::string> stages;
        std::string completed;  // one letter for each stage that the test completes, in order
        const char* journal;
        bool isOver;
    };
    // A root ignores that b was completed early and begins it anyway, but a branch skips such a
    // stage: "ba" leads from a straight to c. A parallel that needs all its children goes on after
    // b alone; one that needs any ends the other child too, hence "-b-a". If its first child is
    // done at once, the second never begins. In the jump back, a is completed twice and begins a
    // third time. The jump out leaves the branch and passes over both a and x.
    const Case cases[] = {
        {"a root", {Instant("a"), Waiting("b"), Instant("c")}, "bb", "+a-a+b-b+c-c", true},
        {"a root begins a complete stage anew", {Waiting("a"), Waiting("b")}, "ba", "+a-a+b", false},
        {"a branch skips it", {Linear("l", {Waiting("a"), Waiting("b"), Instant("c")})}, "ba", "+a-a+c-c", true},
        {"an empty branch", {Linear("l", {}), Instant("a")}, "", "+a-a", true},
        {"all of a parallel",
         {Parallel(false, {Linear("l", {Waiting("a")}), Linear("m", {Waiting("b")})})},
         "b",
         "+a+b-b",
         false},
        {"all of it done",
         {Parallel(false, {Linear("l", {Waiting("a")}), Linear("m", {Waiting("b")})})},
         "ba",
         "+a+b-b-a",
         true},
        {"any of it",
         {Parallel(true, {Linear("l", {Waiting("a")}), Linear("m", {Waiting("b")})})},
         "b",
         "+a+b-b-a",
         true},
        {"any, at once",
         {Parallel(true, {Linear("l", {Instant("a")}), Linear("m", {Waiting("b")})})},
         "",
         "+a-a",
         true},
        {"a jump back", {Linear("l", {Waiting("a"), Instant("b"), GoTo("a")})}, "aa", "+a-a+b-b+a-a+b-b+a", false},
        {"a jump out", {Linear("l", {GoTo("b"), Instant("a")}), Instant("x"), Instant("b")}, "", "+b-b", true},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Tutorial& lesson = Lesson(c.stages);
        lesson.Begin();
        // The braces turn the letter into a name of one character.
        for (const char stage : c.completed) Named(lesson, {stage}).Complete();
        EXPECT_EQ(TakeJournal(), c.journal);
        EXPECT_EQ(lesson.IsPlaying(), !c.isOver);
        // Some cases leave the lesson running. Stopping it and emptying the journal keeps its
        // entries out of the next case.
        lesson.Stop();
        TakeJournal();
    }
}

// A branch skips stages that are already complete, so a new run has to forget the completions of
// the last one. Otherwise a and b would be missing from the second journal.
TEST_F(TutorialBranchTest, ASecondRunMissesNoStep) {
    Tutorial& lesson =
        Lesson({Parallel(false, {Linear("l", {Instant("a"), Instant("b")}), Linear("m", {Waiting("c")})})});
    for (int run = 0; run < 2; ++run) {
        lesson.Begin();
        EXPECT_EQ(TakeJournal(), "+a-a+b-b+c");
        Named(lesson, "c").Complete();
        EXPECT_EQ(TakeJournal(), "-c");
        EXPECT_FALSE(lesson.IsPlaying());
    }
}

TEST_F(TutorialBranchTest, StagesAddedDuringARunGoWithIt) {
    Tutorial& lesson = Lesson({Linear("l", {Waiting("a")}), Instant("z")});
    auto& branch = Named<TutorialPrefab>(lesson, "l");
    lesson.Begin();
    // StateChange(nullptr) leaves the branch at once, so the pause added behind this stage never
    // holds up the lesson and z follows.
    const Ref<TutorialStage> added = &branch.AddExecute(Action(&branch, [&] { branch.StateChange(nullptr); }));
    branch.AddPause();
    Named(lesson, "a").Complete();
    EXPECT_EQ(TakeJournal(), "+a-a+z-z");
    // Both added stages are gone after the run, and only a is left in the branch.
    EXPECT_FALSE(added);
    EXPECT_EQ(branch.Stages.size(), 1u);
}

TEST_F(TutorialBranchTest, ADelayedCompletionDoesNotDropAnotherStage) {
    Tutorial& lesson = Lesson({Linear("l", {Waiting("a"), Waiting("b"), Waiting("c")})});
    lesson.Begin();
    Named(lesson, "a").CompleteDelayed(0.5f);
    // The delay is 0.5 seconds: after 0.3 stage a still runs, after 0.9 it has ended and b has
    // begun.
    Step(1, 0.3);
    EXPECT_EQ(TakeJournal(), "+a");
    Step(2, 0.3);
    EXPECT_EQ(TakeJournal(), "-a+b");
    Named(lesson, "b").CompleteDelayed(0.5f);
    // The branch moves on to c while the completion of b is still pending. When that falls due it
    // must not end c, so the journal has no "-c".
    Named<TutorialPrefab>(lesson, "l").StateChange(&Named(lesson, "c"));
    Step(3, 0.3);
    EXPECT_EQ(TakeJournal(), "-b+c");
}

TEST_F(TutorialBranchTest, RestrictionsEndWithTheParallelEvenInACompletedChild) {
    // The lock stage completes at once and so does its branch, but the restrictions last until the
    // other branch lets the parallel end. They must be gone by the time b waits.
    Tutorial& lesson =
        Lesson({Parallel(false, {Linear("l", {Stage("TutorialActionCtrl", "lock")}), Linear("m", {Waiting("a")})}),
                Waiting("b")});
    lesson.Begin();
    EXPECT_EQ(GameCamera::GetRestrictions(), Restrictions::Everything);
    Named(lesson, "a").Complete();
    EXPECT_EQ(GameCamera::GetRestrictions(), Restrictions::None);
}

TEST_F(TutorialBranchTest, ALoopThatNeverWaitsIsStopped) {
    // Stage a ends at once and the jump returns to it, so Begin would never return without a
    // limit. Stopping the lesson also has to release the lock set before the loop.
    Tutorial& lesson = Lesson({Stage("TutorialActionCtrl", "lock"), Linear("l", {Instant("a"), GoTo("a")})});
    lesson.Begin();
    EXPECT_THAT(TakeLog(), testing::HasSubstr("loop without waiting"));
    EXPECT_FALSE(lesson.IsPlaying());
    EXPECT_EQ(GameCamera::GetRestrictions(), Restrictions::None);
}

}  // namespace

}  // namespace Tolvar::SDK
