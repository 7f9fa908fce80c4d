/*
 * Checks the things an avatar can find and collect: presents opened for a video, animals, a mine,
 * a wandering clicker animal and a box with a lid. The fixture draws a map with one flower and
 * writes a shared motion asset, which later tests name from their own views. Most checks are about
 * timing: a test stops before an animation or a video ends to see that nothing has been given yet,
 * then runs past the end and counts the drop.
 */
#include "core/facades/TestAds.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateAnimator.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/repair/ComponentRepairable.h"
#include "exploring/finds/ClickerObjectAnimal.h"
#include "exploring/finds/EntityCollectableAnimal.h"
#include "exploring/finds/EntityCollectableAnimatorView.h"
#include "exploring/finds/EntityMine.h"
#include "exploring/finds/EntityPresent.h"
#include "exploring/finds/PresentViews.h"
#include "exploring/TestExpedition.h"
#include "presentation/behaviours/ObjectParticle.h"

namespace Tolvar::SDK {

namespace {

class Finds : public testing::Test, public TestExpedition {
protected:
    Finds() {
        Begin("........ ........ ........ ..f.....");
        // Both states use a clip that lasts one second, does not loop and leaves the rotation at
        // zero. Its length is what the tests below rely on.
        Write("motion.json", R"({"type": "StateMachine", "layers": [{"states": [{"name": "Idle", "clip": "#second"},
            {"name": "Click", "clip": "#second"}]}], "parts": {"second": {"type": "AnimationClip", "loops": false,
            "tracks": [{"field": "rotation.z", "curve": [[0, 0, 0, 0], [1, 0, 0, 0]]}]}}})");
    }
};

TEST_F(Finds, APresentCostsNothingUntilItsVideoHasBeenWatched) {
    TestAds& ads = TestAds::Install();
    const Ref<EntityPresent> present = &Put<EntityPresent>("present", {1, 1});
    const InteractionPayment payment = hero->GetInteractionHandle(present)->GetPaymentData(present);
    EXPECT_TRUE(payment.forAd);
    EXPECT_EQ(payment.price.size(), 1u);

    ads.SetLoaded(false);
    // Without a loaded video the collection has to fail rather than hand out the present.
    EXPECT_NE(present->Collect(), CollectResult::Success);
    ads.SetLoaded(true);
    // The video starts inside this call, before any walking, which is why it can be finished
    // without a step in between.
    hero->InteractWith(present);
    present->Collect();  // This must not start a second video.
    ads.Finish(TestAds::ClosedEarly);
    Step(2);
    EXPECT_EQ(present->Lives(), 1);
    EXPECT_EQ(Held("wood"), 10);

    hero->InteractWith(present);
    ads.Finish(TestAds::Watched);
    RunFor(1);
    // The reference may already be empty once the entity is gone, so both outcomes count as
    // collected.
    EXPECT_TRUE(!present || present->IsDestroyed());
    EXPECT_EQ(Held("wood"), 9);
    EXPECT_EQ(Held("coin"), 9);
    // There is one tag for each of the two attempts, so the extra Collect call did not show a
    // video.
    EXPECT_EQ(ads.shownTags, (std::vector<std::string>{"gift", "gift"}));
}

TEST_F(Finds, AnAnimalIsCollectedOnlyAfterAWholePhoto) {
    // The flower's record names no view, yet it has to come with an animal view for the photo.
    EXPECT_TRUE(TargetAs<EntityCollectableAnimal>(Placed({2, 0}))->AnimalView());
    hero->InteractWith(Placed({2, 0}));
    // The photo is under way and the cell is closed to taps. Cancelling has to open it again and
    // give nothing.
    RunFor(2.5);
    EXPECT_FALSE(IsTappable({2, 0}));
    hero->CancelInteractAll();
    EXPECT_TRUE(IsTappable({2, 0}));
    EXPECT_EQ(Held("coin"), 0);

    hero->InteractWith(Placed({2, 0}));
    RunFor(4);
    EXPECT_FALSE(Placed({2, 0}));
    EXPECT_EQ(Held("coin"), 7);
}

TEST_F(Finds, EachCollectionWaitsForTheAnimationOfItsOwnView) {
    Write("views/opening.json",
          R"({"object": {"components": [{"type": "StateAnimator", "key": "motion", "machine": "motion"},
        {"type": "EntityCollectableAnimatorView", "anim": "#motion", "animationName": "Click"}]}})");
    // The record is changed after the fixture has placed its own flower, so the view applies to
    // the flowers put below.
    Fill(*TestEntities::Record("flower"), R"({"view": "views/opening"})");
    const Ref<EntityCollectable> older = &Put<EntityCollectable>("flower", {0, 2});
    // The second flower is never collected, so its view stays idle. If the first one listened to
    // the newer view, it would not finish correctly.
    Put<EntityCollectable>("flower", {1, 2});
    older->Collect();
    // The clip lasts one second: at 0.8 the flower is still animating, and at 1.2 it is gone.
    RunFor(0.8);
    ASSERT_TRUE(older && older->IsAnimating());
    RunFor(0.4);
    EXPECT_TRUE(!older || older->IsDestroyed());
}

TEST_F(Finds, OnlyThePresentThatTheAvatarReachesPlaysItsClip) {
    Write("views/shaking.json", R"({"object": {"components": [
        {"type": "ClipPlayer", "key": "clips", "playOnEnable": false, "clips": {"open": "motion#second"}},
        {"type": "EntityPresentAnimatorView", "skeletonAnimation": "#clips", "openAnimation": "open"}]}})");
    Fill(*TestEntities::Record("flower"), R"({"view": "views/shaking"})");
    auto& wanted = Put<EntityCollectable>("flower", {6, 2});
    const auto clips = wanted.GetViewComponentInChildren<ClipPlayer>();
    const auto otherClips = Put<EntityCollectable>("flower", {6, 0}).GetViewComponentInChildren<ClipPlayer>();
    hero->InteractWith(&wanted);
    // The target is about 6.3 cells away, which takes roughly 1.6 seconds at speed 4. At 0.5 the
    // hero is still walking, and at 1.75 he has arrived while the one-second clip is still
    // playing.
    RunFor(0.5);
    ASSERT_TRUE(hero->AvatarView()->Unit()->IsMoving());
    EXPECT_FALSE(clips->IsPlaying());
    RunFor(1.25);
    EXPECT_TRUE(clips->IsPlaying());
    EXPECT_FALSE(otherClips->IsPlaying());
}

TEST_F(Finds, AMineRefillsOnceRepairedAndGivesOneUnitForATap) {
    auto& mine = Put<EntityMine>("mine", {5, 2});
    ComponentJobQueueData& jobs = *mine.Jobs();
    EXPECT_TRUE(jobs.GetJobs().empty());
    // Setting the flag does not fill the queue by itself here. The repair event that follows is
    // what the mine reacts to, and it fills all three slots.
    mine.RepairableData()->SetRepaired(true);
    ComponentRepairable::CallRepairEvent(mine);
    EXPECT_EQ(jobs.GetJobs().size(), 3u);

    RunFor(1);
    PassTime(10);
    RunFor(2);
    ASSERT_EQ(jobs.GetDrop().size(), 3u);
    mine.Map()->OnObjectSelect();
    EXPECT_EQ(Held("coin"), 1);
    // Finished drops keep their slots. Taking one leaves two drops and frees one slot, which is
    // filled with a new job at once.
    EXPECT_EQ(jobs.GetJobs().size(), 1u);
}

TEST_F(Finds, AClickerAnimalWandersInItsBoxAndGivesItsDrop) {
    for (const bool isAnimated : {true, false}) {
        const std::string id = isAnimated ? "animated" : "plain";
        Write(
            id + ".json",
            fmt::format(
                R"({{"object": {{"components": [{{"type": "ClickerObjectAnimal", "drop": "items#coin 3"}}, {{"type": "Unit"}}{}]}}}})",
                isAnimated ? R"(, {"type": "StateAnimator", "machine": "motion"})" : ""));
        const Ref<ClickerObjectAnimal> crab = Assets::Get<Template>(id)->Spawn().Find<ClickerObjectAnimal>();
        // The last argument is a box around x = 2 that is 1 wide, so the animal may stray 0.5 to
        // either side. The check allows 0.01 more.
        crab->Init({}, {}, {}, {{2, 0, 0}, {1, 0, 1}});
        RunFor(10);
        EXPECT_NEAR(crab->GetObject().Position().x, 2, 0.51f);

        // The second round starts with the coins of the first, so the difference is compared.
        const double before = Held("coin");
        crab->OnTap();
        // The second tap must not give a second drop.
        crab->OnTap();
        RunFor(0.5);
        // With an animator the drop waits for the one-second Click clip, so nothing has arrived
        // after half a second. Without one it is there already.
        EXPECT_EQ(Held("coin") - before, isAnimated ? 0 : 3);
        RunFor(2);
        EXPECT_EQ(Held("coin") - before, 3);
        EXPECT_FALSE(crab);
    }
}

TEST_F(Finds, ABoxThrowsItsLidAndCanBeClosedAgain) {
    Write("box.json", R"({"object": {"components": [{"type": "Present", "Top": "#lid"}],
        "children": [{"name": "lid", "key": "lid", "position": [0, 1, 0]}]}})");
    SceneObject& box = Assets::Get<Template>("box")->Spawn();
    RunFor(2.3);
    box.Find<Present>()->OpenUp();
    RunFor(0.5);
    // The lid is already hidden and the particle is running, while the box itself stays active for
    // about two seconds more.
    EXPECT_FALSE(box.Child("lid")->IsActive());
    EXPECT_TRUE(Scenes::FindFirst<ObjectParticle>());
    RunFor(2.1);
    EXPECT_FALSE(box.IsActive() || Scenes::FindFirst<ObjectParticle>());

    // Activating the box again has to undo the throw: the lid is shown and back at the position
    // from the asset.
    box.SetActive(true);
    EXPECT_TRUE(box.Child("lid")->IsActive());
    EXPECT_EQ(box.Child("lid")->LocalPosition(), (Vec3{0, 1, 0}));
}

}  // namespace

}  // namespace Tolvar::SDK
