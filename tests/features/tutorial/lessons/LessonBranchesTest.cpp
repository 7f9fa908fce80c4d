/*
 * Plays single lesson stages against the two bakeries and checks their less common ways through:
 * nothing left to do, work already done, a load in progress, an unfinished building or a player
 * who is stuck. A test first prepares the job queues, items or scene, since a stage may complete
 * while Play is still running. It then raises events or lets time pass, and reads the outcome from
 * IsThrough, the target lists or the player's items.
 */
#include "core/config/DataManager.h"
#include "engine/animation/StateAnimator.h"
#include "engine/input/Pointers.h"
#include "entities/building/CCBuildingData.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/production/ComponentJobQueue.h"
#include "gui/sliders/UIExpSlider.h"
#include "items/experience/PlayerExperience.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"
#include "tutorial/stages/TownStages.h"
#include "tutorial/TestLessons.h"

// The ways through the panels and the shop are played by tests/scripts/lessons.try.

namespace Tolvar::SDK {
namespace {

class LessonBranches : public testing::Test, public TestLessons {
protected:
    // Only for entities with a job queue, such as the bakery. The record of the tree has no JOB
    // component, and the result is dereferenced unchecked.
    static ComponentJobQueueData& Jobs(const Ref<EntityBase>& entity) {
        return *entity->GetData<ComponentJobQueueData>();
    }
    static double Held(std::string_view item) { return PlayerItems::Current()->ItemCount(item); }
};

TEST_F(LessonBranches, AJobLessonWaitsForTheUndoneTargetsAndRestoresAllOfThem) {
    // The first bakery is busy before the lesson begins, so only the second is left as a target
    // until it gets its job too.
    Jobs(first).AddJob(TestItems::Record("bread"));
    Tutorial& lesson = Play("TutorialPrefabJobStart", R"("Item": "items#bread", "DoNotCloseWindow": true)");
    EXPECT_FALSE(IsThrough(lesson));
    EXPECT_THAT(lesson.TargetLists().Entities, testing::ElementsAre(second));
    Jobs(second).AddJob(TestItems::Record("bread"));
    EXPECT_TRUE(IsThrough(lesson));
    EXPECT_THAT(lesson.TargetLists().Entities, testing::ElementsAre(first, second));
}

// There is no finished job to collect and no running one to speed up. The two bakeries already
// meet the desired count of 2, and the tree has no price, so it cannot be bought.
TEST_F(LessonBranches, ThoseWithNothingToTeachCompleteAtOnce) {
    EXPECT_TRUE(IsThrough(Play("TutorialPrefabJobCollect")));
    EXPECT_TRUE(IsThrough(Play("TutorialPrefabSpeedup")));
    EXPECT_TRUE(IsThrough(Play("TutorialPrefabBuyItem", R"("Entity": "entities#bakery", "DesiredCount": 2)")));
    EXPECT_TRUE(IsThrough(Play("TutorialPrefabBuyItem", R"("Entity": "entities#tree", "QuitIsUnbuyable": true)")));
}

TEST_F(LessonBranches, AFreeSpeedUpChangesNoGemsAndEndsWithItsLesson) {
    Fill(SceneObject::Create("pricing").Add<GamePricing>(), R"({"timeToGems": {"60": 2}})");
    Give("gem", 5);
    const double gems = Held("gem");
    Jobs(second).AddJob(TestItems::Record("bread"));
    const Tutorial& lesson = Play("TutorialPrefabSpeedup", R"("FreeSpeedup": true)");
    bool isPaid = false;
    // The payment goes through while the lesson is running, yet it neither takes gems nor ends the
    // lesson. Only the speed-up of the job does the latter.
    Payment::Pay(Item(Item::Gem(), GamePricing::SpeedUpPrice(300)), Action<>(&lesson, [&] { isPaid = true; }), {},
                 "test");
    EXPECT_TRUE(isPaid);
    EXPECT_FALSE(IsThrough(lesson));
    EXPECT_TRUE(Jobs(second).SpeedUp());
    EXPECT_TRUE(IsThrough(lesson));
    EXPECT_EQ(Held("gem"), gems);
    // Shows that the unchanged gem count is not simply due to a price of zero.
    EXPECT_GT(GamePricing::SpeedUpPrice(300), 0);
}

TEST_F(LessonBranches, ExperienceIsGivenUpToItsGoalAndNeverTaken) {
    Write("PlayerExperience.json", R"({"type": "PlayerExperience", "levels": [{"level": 1, "experience": "101"}]})");
    // The level table has to be among the loaded assets before the experience needed for the next
    // level is asked for.
    Fill(*DataManager::Instance(), R"({"allAssets": ["items", "entities", "PlayerExperience"]})");
    const double next = PlayerExperienceHelper::ExpNeedToLevel(*Player::Current());
    // The numbers below rest on this value, so the test stops here if it differs.
    ASSERT_EQ(next, 101);
    struct Case {
        const char* fields;
        double total;
    };
    // The total carries over from case to case. From 0 it goes to 7, then up to 50, which is half
    // of 101 without the fraction. A goal of 20 lies below the 50 already held and changes
    // nothing, and a goal of 60 adds only the missing 10.
    for (const Case& c : {Case{R"("GiveType": "ExactValue", "GiveExp": 7)", 7},
                          {R"("GiveType": "ToPercentage", "GiveExp": 50)", 50},
                          {R"("GiveType": "ToExactValue", "GiveExp": 20)", 50},
                          {R"("GiveType": "ToExactValue", "GiveExp": 60)", 60}}) {
        EXPECT_TRUE(IsThrough(Play("TutorialActionGiveExp", std::string(c.fields) + R"(, "WaitForAnim": false)")));
        EXPECT_EQ(Held("experience"), c.total) << c.fields;
    }
    const Tutorial& waiting = Play("TutorialConditionOnLevel", R"("Level": 2)");
    // The end of an animation is not enough while the player is still below level 2.
    UIExpSlider::OnAnimationEnd.Raise();
    EXPECT_FALSE(IsThrough(waiting));
    // Without fields the stage fills the experience up to the next level, from 60 to 101, and
    // waits for the slider's animation.
    const Tutorial& giving = Play("TutorialActionGiveExp");
    EXPECT_FALSE(IsThrough(giving) || IsThrough(waiting));
    EXPECT_EQ(Held("experience"), 101);
    Player::Current()->SetLevel(2);
    UIExpSlider::OnAnimationEnd.Raise();
    EXPECT_TRUE(IsThrough(giving) && IsThrough(waiting));
}

TEST_F(LessonBranches, ExperienceGivenDuringALoadHasNoAnimationToWaitFor) {
    Ref<Tutorial> giving;
    // The lesson begins inside Reload, when the load is reported. It does not turn off the wait
    // for the animation as the cases above do, so it would hang here if the stage waited for the
    // slider during a load.
    Player::OnAfterLoaded.Add(
        &Get(), [&] { giving = &Play("TutorialActionGiveExp", R"("GiveType": "ExactValue", "GiveExp": 7)"); });
    Reload();
    EXPECT_TRUE(IsThrough(*giving));
    EXPECT_EQ(Held("experience"), 7);
}

TEST_F(LessonBranches, OwningAnEntityCountsOnlyOnceItIsBuilt) {
    EntityBase& site = Make("tree", {9, 0, 9}, {.isComplete = false});
    const auto condition = MakeShared<EventGotCondition>();
    condition->data = site.ID();
    condition->onlyCompleted = true;
    condition->Init();
    EXPECT_FALSE(condition->IsTrue());
    site.SetComplete(true);
    // The flag is set and the event raised by hand, as two separate steps. The condition is
    // checked after both.
    EntityBase::OnComplete.Raise(site);
    EXPECT_TRUE(condition->IsTrue());
    condition->DeInit();
}

TEST_F(LessonBranches, BothEffectStagesPlayAtTheirTargets) {
    Write("puff.json", R"({"object": {"name": "Puff"}})");
    const SceneObject& pool =
        Spawn(R"({"name": "particles", "components": [{"type": "Pool", "supplies": [{"object": "puff"}]}]})");
    // Effects taken from the pool are its children, and one that has finished is inactive, so
    // counting active children gives the effects now playing.
    const auto playing = [&] { return std::ranges::count_if(pool.Children(), &SceneObject::IsActive); };
    Play("Game.TutorialActionPlayEffect");
    EXPECT_EQ(playing(), 1);
    // One effect from the stage before is still playing, and the two bakeries add one each, which
    // makes 3.
    Play("Game.TutorialActionPlayEffect", R"("OnAllTargets": true)");
    EXPECT_EQ(playing(), 3);
    RunFor(5);
    EXPECT_EQ(playing(), 0);
}

TEST_F(LessonBranches, AnAnimatorIsHeldBackForItsDelay) {
    SceneObject& object = Spawn(R"({"components": [{"type": "StateAnimator", "key": "a"},
                                                   {"type": "DelayAnimation", "animator": "#a", "delay": 1}]})");
    RunFor(0.5);
    EXPECT_FALSE(object.Find<StateAnimator>()->IsEnabled());
    // In total 1.5 seconds have passed now, which is beyond the delay of 1.
    RunFor(1);
    EXPECT_TRUE(object.Find<StateAnimator>()->IsEnabled());
}

TEST_F(LessonBranches, ASpeedUpOfAConstructionSiteWaitsUntilTheSiteIsOpened) {
    Jobs(first).AddJob(TestItems::Record("bread"));
    first->SetComplete(false);
    // The site still needs 300 seconds. The stage makes it ready at once, but the lesson goes on
    // only after the building is complete and the event is raised.
    const auto site = MakeShared<CCBuildingData>(300, ItemList(), ItemList());
    CustomComponentsController::AddComponent(*first, site);
    const Tutorial& lesson = Play("TutorialPrefabSpeedup", R"("InstantComplete": true)");
    EXPECT_FALSE(Jobs(first).GotJob());
    EXPECT_TRUE(site->IsReadyForComplete());
    EXPECT_FALSE(IsThrough(lesson));
    first->SetComplete(true);
    EntityBase::OnComplete.Raise(*first);
    EXPECT_TRUE(IsThrough(lesson));
}

TEST_F(LessonBranches, ALessonThatHoldsTheCameraBringsItsTargetsBackIntoSight) {
    Play("TutorialActionCtrl");
    // This is about 280 units away from the first bakery and far off the 20 by 20 map, so ending
    // within 10 units means that the camera was brought back.
    GameCamera::Instance()->ShowInstant({200, 0, 200});
    RunFor(5);
    EXPECT_LT(Distance(GameCamera::PointCamera(), first->Position()), 10);
}

TEST_F(LessonBranches, ATapEndsALessonThatHasLeftNothingToTap) {
    // Like the observers of achievements, this one goes on whatever the player does.
    Lesson({Stage("TutorialActionWait", "again", R"("Seconds": 2)"),
            Stage("TutorialActionGoTo", "repeat", R"("Target": "#again")")})
        .Begin();
    Tutorial& lesson = Play(std::vector{Do("TutorialActionClearTarget"), Do("TutorialActionCtrl")});
    RunFor(5);
    // After 5 seconds a press changes nothing, and after 20 in all it stops the lesson, so the
    // patience of the game lies between the two. Stopping also lifts the restrictions on the
    // camera.
    Pointers::OnPressBegins.Raise({});
    EXPECT_TRUE(lesson.IsPlaying()) << "it may be a cutscene";
    RunFor(15);
    Pointers::OnPressBegins.Raise({});
    EXPECT_FALSE(lesson.IsPlaying());
    EXPECT_EQ(GameCamera::GetRestrictions(), Restrictions::None);
    EXPECT_NE(TakeLog().find("nothing to tap"), std::string::npos);
}

}  // namespace
}  // namespace Tolvar::SDK
