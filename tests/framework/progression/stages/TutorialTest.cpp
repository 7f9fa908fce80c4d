/*
 * Checks the life of a whole lesson: when it starts by itself, when it blocks saving, how its
 * plays are counted and what is released when it ends. Lessons are begun by hand or by a reload
 * and end by completion, a stop, an unload or destruction. The results are read from the journal,
 * the log, the saved data and the restrictions of the camera. Several tests end a run in an
 * unusual way, because its state has to be undone exactly once in each case.
 */
#include "engine/types/NoMistakes.h"
#include "progression/stages/FlowStages.h"
#include "progression/stages/Tutorials.h"
#include "progression/TestStages.h"

namespace Tolvar::SDK {

namespace {

class TutorialTest : public testing::Test, public TestStages {
protected:
    // Asks the listeners of CanSave and joins their reasons. A refusal has to come with a reason
    // and a permission without one; an empty result means that the player can save.
    std::string SaveVeto() {
        bool canSave = true;
        std::string reason;
        for (const auto& ask : Player::CanSave.Take()) reason += ask(canSave);
        EXPECT_EQ(canSave, reason.empty());
        return reason;
    }
};

/// A root that raises the start and stop events, as a quest's act does.
class PlainRoot final : public TutorialBase {
public:
    static void Describe(TypeBuilder<PlainRoot>& type) { type.Base<TutorialBase>(); }
};

TEST_F(TutorialTest, AWeakRunAllowsSavingAndCountsOnlyWhenItStops) {
    // Stage a stands before the weak stage, so the run blocks saving until a is complete.
    Tutorial& lesson = Lesson({Waiting("a"), Stage("TutorialActionSetWeak", "weak"), Waiting("b")});
    lesson.Begin();
    EXPECT_EQ(Tutorials::PlayCount(&lesson), 1);
    EXPECT_EQ(SaveVeto(), "TutorialsBlocked: lesson1");
    Named(lesson, "a").Complete();
    EXPECT_EQ(SaveVeto(), "");
    // The play count is already 1 in memory, but a weak run is saved only once it is over: a save
    // made now would offer the lesson again.
    EXPECT_EQ(Tutorials::Current()->Serialize()->Count(), 0u);
    Named(lesson, "b").Complete();
    EXPECT_EQ(Save().at("tut"), R"({"lesson":1})");
}

TEST_F(TutorialTest, StartsAfterALoadByItsRule) {
    // Separate save keys keep the play counts apart. The first reload starts two of the lessons;
    // at the second, the "Once" lesson has been played. Without an AutoStart field a lesson
    // doesn't start by itself.
    Lesson({Instant("once")}, R"("SavegameKey": "a", "AutoStart": "Once")");
    Lesson({Instant("always")}, R"("SavegameKey": "b", "AutoStart": "EveryTime")");
    Lesson({Instant("never")}, R"("SavegameKey": "c")");
    Reload();
    EXPECT_EQ(TakeJournal(), "+once-once+always-always");
    Reload();
    EXPECT_EQ(TakeJournal(), "+always-always");
}

TEST_F(TutorialTest, AStageThatThrowsDoesNotFailTheLoad) {
    Lesson({Stage("JournalStage", "a", R"("throws": true)")}, R"("AutoStart": "Once")");
    Reload();
    EXPECT_TRUE(Get().Loaded());
    EXPECT_THAT(TakeLog(), testing::HasSubstr("broken stage"));
}

TEST_F(TutorialTest, OneLessonWaitsForAnotherButNotForOneThatALoadStopped) {
    Tutorial& lesson = Lesson({Waiting("a")});
    Tutorial& next = Lesson({Stage("TutorialConditionPlayCount", "wait", R"("Type": "Played")"), Instant("b")},
                            R"("SavegameKey": "next")");
    auto& wait = Named(next, "wait");
    NoMistakes context;
    // The target is a reference to a living object, so it is filled in once both lessons exist.
    ReadFields(wait, {{"Target", Ref(&lesson)}}, context);
    next.Begin();
    lesson.Begin();
    Get().Unload();  // as the scene manager does
    Load({});
    // The unload ends stage a, but a run that was cut off doesn't count as played, so b never
    // begins.
    EXPECT_EQ(TakeJournal(), "+a-a");
    EXPECT_THAT(Tutorials::ActiveTutorials(), testing::IsEmpty());

    lesson.Begin();
    next.Begin();
    // Had the run that was cut off been counted, b would have begun before this and its entries
    // would come before "-a".
    Named(lesson, "a").Complete();
    EXPECT_EQ(TakeJournal(), "+a-a+b-b");
}

TEST_F(TutorialTest, TheRunsStateIsReleasedHoweverTheRunEnds) {
    const std::pair<const char*, void (*)(Tutorial&)> endings[] = {
        {"stop", [](Tutorial& lesson) { lesson.Stop(); }},
        {"break", [](Tutorial& lesson) { lesson.Break(); }},
        {"destroy", [](Tutorial& lesson) { lesson.Destroy(); }},
        {"the scene goes", [](Tutorial& lesson) { lesson.GetObject().DestroyNow(); }}};
    for (const auto& [name, end] : endings) {
        SCOPED_TRACE(name);
        // A Ref turns null when the lesson is destroyed, which the check before the last Stop
        // relies on.
        const Ref<Tutorial> lesson = &Lesson({Stage("TutorialActionCtrl", "lock"), Waiting("a")});
        int undone = 0;
        lesson->Begin();
        lesson->Run().AtEnd(lesson, [&undone] { ++undone; });
        lesson->Begin();
        EXPECT_EQ(undone, 0) << "a refused begin ends nothing";
        end(*lesson);
        EXPECT_EQ(undone, 1);
        EXPECT_EQ(GameCamera::GetRestrictions(), Restrictions::None);
        // A second stop must not run the end actions again. Two of the endings destroy the lesson
        // and leave nothing to stop.
        if (lesson) lesson->Stop();
        EXPECT_EQ(undone, 1);
        EXPECT_EQ(SaveVeto(), "");
    }
}

TEST_F(TutorialTest, AStageThatAListenerEndsDoesNotBegin) {
    Tutorial& lesson = Lesson({Stage("TutorialActionCtrl", "lock"), Waiting("a")});
    // The listener stops the lesson while its first stage is about to begin. If the stage still
    // went on, it would set its lock after the run had been cleaned up, and nothing would lift it.
    TutorialStage::OnStageBegin.Add(&lesson, [&] { lesson.Stop(); });
    lesson.Begin();
    EXPECT_EQ(GameCamera::GetRestrictions(), Restrictions::None);
}

TEST_F(TutorialTest, OtherRootsAreActiveUntilTheyStopOrAreDestroyed) {
    Tutorial& followUp = Lesson({Instant("after")});
    SceneObject& object = SceneObject::Create("act");
    auto& root = object.Add<PlainRoot>();
    auto& atEnd = object.Add<TutorialActionExecuteOnEnd>();
    atEnd.Actions = &followUp;
    // The pause keeps the root active; without it the run would be over before Stop. The stages
    // are set by hand, so the links have to be refreshed before Begin.
    root.Stages = {&atEnd, &object.Add<TutorialActionPause>()};
    root.RefreshLinks();

    root.Begin();
    EXPECT_EQ(TutorialBase::Active().size(), 1u);
    root.Stop();
    EXPECT_EQ(TakeJournal(), "+after-after");
    root.Begin();
    // Destroying the root takes it off the active list but doesn't start the follow-up, unlike a
    // stop.
    root.Destroy();
    EXPECT_EQ(TakeJournal(), "");
    EXPECT_THAT(TutorialBase::Active(), testing::IsEmpty());
}

}  // namespace

}  // namespace Tolvar::SDK
