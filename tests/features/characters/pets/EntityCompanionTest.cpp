/*
 * Takes pets through their states and checks needs, timed presents, daily picks, saves and
 * windows. A dog goes from Metrics to Reward to DailyReward: filled needs lead on to the next
 * state, and so does taking the present. The helpers look up the first companion of the registry
 * again on every call, which keeps them usable after Reload but also means that Feed and Stroke
 * act on the first pet when there are several. Waiting times follow the clock, so the tests move
 * it with PassTime up to just before a deadline and cross it with RunFor.
 */
#include "characters/pets/EntityCompanion.h"

#include "characters/people/TestPeople.h"
#include "characters/pets/MetricIndicator.h"
#include "characters/pets/MetricsViewController.h"
#include "characters/pets/RewardStates.h"
#include "characters/pets/UICompanionMetrics.h"
#include "characters/pets/UICompanionRouter.h"
#include "entities/windows/EntityGUIManager.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIController.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

namespace {

/// A dog that needs 40 points of bread or cake, of which bread gives at most 20, and three strokes.
class Pets : public testing::Test, public TestPeople {
protected:
    // Bread has a limit of 20 points, so it can't fill the 40 without cake. The owl has just the
    // daily state, and the cat just one stroke need, so the cat can go nowhere but back into the
    // same state.
    Pets()
        : TestPeople(R"(,
        "dog": {"id": 10, "behaviour": {"type": "EntityCompanion", "states": [
            {"type": "MetricsState", "metrics": [
                {"max": 40, "items": [{"itemType": "items#bread", "max": 20}, {"itemType": "items#cake"}]},
                {"max": 3, "isSwipeType": true}]},
            {"type": "RewardState", "timeout": 600, "rewards": ["items#coin 10 * L"]},
            {"type": "DailyRewardState", "generator": 1}]}},
        "owl": {"id": 11, "behaviour": {"type": "EntityCompanion", "states": [
            {"type": "DailyRewardState", "generator": 1}]}},
        "cat": {"id": 12, "behaviour": {"type": "EntityCompanion", "states": [
            {"type": "MetricsState", "metrics": [
                {"max": 1, "isSwipeType": true, "mode": "RandomReset", "resetChance": 0}]}]}})") {
        Write("views/pet.json", R"({"object": {"name": "pet", "components": [{"type": "Unit"},
            {"type": "MetricsViewController", "targets": [{"collider": "#head"}, {"collider": "#back"}],
             "visibleItems": [{"item": "items#bread", "activeObjects": ["#bowl"], "usePuff": false}]},
            {"type": "RewardViewController"}],
            "children": [{"name": "head", "key": "head", "components": [{"type": "BoxShape"}]},
                         {"name": "back", "key": "back", "components": [{"type": "BoxShape"}]},
                         {"name": "bowl", "key": "bowl"}]}})");
        Fill(*TestEntities::Record("dog"), R"({"view": "views/pet"})");
    }

    static EntityCompanion& Pet() { return *Registry().FindFirst<EntityCompanion>(); }
    static MetricsState& Needs() { return *Pet().GetState<MetricsState>(); }
    static RewardState& Present() { return *Pet().GetState<RewardState>(); }
    static DailyRewardState& Daily() { return *Pet().GetState<DailyRewardState>(); }
    static const std::string& StateName() { return Pet().ActiveState()->Name(); }

    void Feed(const char* item, int count) {
        Give(item, count);
        for (int i = 0; i < count; ++i) Needs().AddItem(IdOf(item));
    }
    void Stroke(int count) {
        for (int i = 0; i < count; ++i) Needs().MakeSwipe();
    }
};

}  // namespace

TEST_F(Pets, NeedsFillByCappedCountersAndSurviveALoad) {
    Put<EntityCompanion>("dog");
    EXPECT_FALSE(Needs().AddItem(IdOf("bread"))) << "the player has none";
    Feed("wood", 1);
    Feed("bread", 3);
    Stroke(2);
    EXPECT_EQ(Held("wood"), 1);
    EXPECT_EQ(Held("bread"), 1);
    // "cr" holds the points of the needs by index, "ct" the points per item ID. Two loaves made 20
    // points and reached the limit, so the third was refused.
    EXPECT_EQ(Json::Write(Needs().Serialize()), R"({"cr":{"0":20,"1":2},"ct":{"8":20}})");

    Reload();
    EXPECT_TRUE(Needs().ItemPresent(IdOf("bread")));
    // The strokes are complete now, and the food stands at 20 of 40. One cake leaves a gap, the
    // second closes it and moves the dog on.
    Stroke(1);
    Feed("cake", 1);
    EXPECT_EQ(StateName(), "Metrics");
    Feed("cake", 1);
    EXPECT_EQ(StateName(), "Reward");
    EXPECT_EQ(Held("cake"), 0);
}

TEST_F(Pets, ARandomResetAlwaysLeavesSomethingToDo) {
    Put<EntityCompanion>("cat");
    // One stroke fills the only need and restarts the state. A reset chance of 0 would leave that
    // need full, so one has to be reset regardless, or the cat would have nothing left to do.
    Stroke(1);
    EXPECT_EQ(Needs().SwipeMetric()->Current(), 0);
}

TEST_F(Pets, PresentIsAnnouncedAtItsSavedTimeAndPaidOnce) {
    Put<EntityCompanion>("dog").NextState();
    PassTime(400);
    Reload();
    int announcements = 0;
    RewardState::OnReady.Add(&Pet(), [&] { ++announcements; });
    PassTime(198);
    // 400 + 198 + 1 makes 599 of the 600 seconds, as the time before the load counts; the next
    // second brings the announcement.
    RunFor(1);
    EXPECT_EQ(announcements, 0);
    RunFor(1);
    EXPECT_EQ(announcements, 1);

    EXPECT_TRUE(Present().TryTake());
    EXPECT_FALSE(Present().TryTake());
    Step(2);
    EXPECT_EQ(Held("coin"), 10);
    EXPECT_EQ(StateName(), "DailyReward");
}

TEST_F(Pets, SpeedUpCostsGems) {
    // The whole wait of 600 seconds costs 600 / 200 = 3 gems, which leaves 7 of the 10.
    Fill(*GamePricing::Instance(), R"({"timeToGems": {"3600": "V / 200"}})");
    Put<EntityCompanion>("dog").NextState();
    Present().SpeedUp();
    EXPECT_FALSE(Present().IsReady());
    Give("gem", 10);
    Present().SpeedUp();
    EXPECT_TRUE(Present().IsReady());
    EXPECT_EQ(Held("gem"), 7);
}

TEST_F(Pets, DailyPickIsReadyOnTheNextDayAndALoadUsesUpNoTask) {
    Put<EntityCompanion>("owl");
    EXPECT_FALSE(Daily().TryTake(1));
    EXPECT_FALSE(Daily().TrySelect(2));
    EXPECT_TRUE(Daily().TrySelect(1));
    // Valid picks are 0 and 1, the two rewards of the first premade task. Picking the current one
    // again fails, picking the other one replaces it.
    EXPECT_FALSE(Daily().TrySelect(1));
    EXPECT_TRUE(Daily().TrySelect(0));
    // Seventeen hours after noon is five o'clock on the next day.
    EXPECT_EQ(Daily().ReadyTime(), Deadline(Noon + 17 * 3600));

    Reload();
    bool isAnnounced = false;
    DailyRewardState::OnReady.Add(&Pet(), [&] { isAnnounced = true; });
    PassTime(17 * 3600 - 1);
    RunFor(1);
    EXPECT_TRUE(isAnnounced);
    EXPECT_FALSE(Daily().TrySelect(1));
    // The argument multiplies the reward: pick 0 is five coins, so 2 pays ten.
    EXPECT_TRUE(Daily().TryTake(2));
    EXPECT_FALSE(Daily().TryTake(2));
    EXPECT_EQ(Held("coin"), 10);
    Step(2);
    EXPECT_EQ(Names(Daily().Rewards()), Some("candy", 1)->ToString()) << "the second premade task is still there";
}

TEST_F(Pets, ReadsOldAndDamagedRecords) {
    AllowErrors("The save is damaged");
    struct Case {
        const char *record, *state;
    };
    // A record with "rt" at its top level means Reward; an unreadable time or an unknown state
    // name falls back to the first state. Broken state data still keeps the named state. In the
    // last case the values lie above their limits and fill both needs, so the dog moves straight
    // on to Reward.
    for (const Case& c :
         {Case{R"({"rt": "5"})", "Reward"}, Case{R"({"rt": "soon"})", "Metrics"},
          Case{R"({"tsn": "Sleeping", "sd": {"rt": "5"}})", "Metrics"}, Case{R"({"tsn": "Reward", "sd": 3})", "Reward"},
          Case{R"({"tsn": "DailyReward"})", "DailyReward"},
          Case{R"({"tsn": "Metrics", "sd": {"cr": {"1": 9}, "ct": {"8": 99, "10": 99}}})", "Reward"}}) {
        SCOPED_TRACE(c.record);
        Put<EntityCompanion>("dog").Deserialize(Shared(Json::Read(c.record).Map()));
        EXPECT_EQ(StateName(), c.state);
        EXPECT_EQ(Daily().Rewards().empty(), StateName() != "DailyReward");
        // Pet finds the first companion, so this one must go before the next case.
        Pet().Destroy();
    }
}

TEST_F(Pets, PetOfAnotherProfileRunsNoState) {
    Put<EntityCompanion>("dog").NextState();
    const ProfileDictionary profile = Save();
    Player& host = Player::Create();
    Finish(host.LoadProfile(profile));
    // StateName would dereference the missing state, so the pointer itself is checked.
    EXPECT_FALSE(PlayerEntities::Get(&host)->FindFirst<EntityCompanion>()->ActiveState());
}

TEST_F(Pets, ViewCountsEachEntryOfTheFingerAndShowsTheBowl) {
    SceneObject& view = *Put<EntityCompanion>("dog").ViewGameObject();
    auto& controller = *view.Find<MetricsViewController>();
    // A swipe counts on entering a zone: head counts, its repeat doesn't, bowl is no target but
    // ends the contact, and head counts once more, which makes 2.
    for (const char* zone : {"head", "head", "bowl", "head", "head"}) controller.Swipe(view.Child(zone));
    EXPECT_EQ(Needs().SwipeMetric()->Current(), 2);

    EXPECT_FALSE(view.Child("bowl")->IsActive());
    Feed("bread", 2);
    EXPECT_TRUE(view.Child("bowl")->IsActive());
    Pet().NextState();
    EXPECT_FALSE(controller.IsActive());
    Pet().TrySetState("Metrics");
    EXPECT_FALSE(view.Child("bowl")->IsActive());
}

TEST_F(Pets, RouterStepsBetweenPetsAndFollowsTheirStates) {
    Write("need.json", R"({"object": {"components": [{"type": "Rect"}, {"type": "Image", "key": "line"},
        {"type": "UIValueSlider", "key": "bar"},
        {"type": "MetricIndicator", "icon": "#line", "sliderLine": "#line", "slider": "#bar",
         "fillColor": ["#ff0000", "#ffff00", "#00ff00"]}]}})");
    SpawnWindows(R"(
        {"active": false, "components": [{"type": "UICompanionRewards"}, {"type": "UICompanionRouter", "routes": [
            {"state": "Metrics", "windowType": "UICompanionMetrics", "delay": 1.5},
            {"state": "Reward", "windowType": "UICompanionRewards"}], "switchingFilter": ["Metrics"]}]},
        {"active": false, "components": [{"type": "Rect"},
            {"type": "UICompanionMetrics", "recipeItems": "#cards", "metricsList": "#needs", "nameText": "#name"}],
         "children": [{"key": "cards", "components": [{"type": "GUIList", "prefab": "card"}]},
                      {"key": "needs", "components": [{"type": "GUIList", "prefab": "need"}]},
                      {"key": "name", "components": [{"type": "Rect"}, {"type": "Label"}]}]})",
                 R"({"behaviour": "EntityCompanion", "window": "UICompanionRouter"})");
    auto &first = Put<EntityCompanion>("dog"), &second = Put<EntityCompanion>("dog");
    // The owl is never in the Metrics state, so the filter must skip it while stepping.
    Put<EntityCompanion>("owl");
    auto& router = *GUIManager::GetWindow<UICompanionRouter>();
    auto& panel = *GUIManager::GetWindow<UICompanionMetrics>();
    Feed("bread", 2);
    EntityGUIManager::OpenEntityInterface(first);
    Step(2);
    // 20 of 40 points is one half, which gives the middle of the three colours, yellow.
    EXPECT_EQ(panel.GetObject().FindBelow<MetricIndicator>()->GetColor(), Color(1, 1, 0, 1));
    EXPECT_FALSE(panel.RecipeItems()->Items<DragItemPrefab>().at(0)->IsActive()) << "it has had enough bread";
    EXPECT_TRUE(panel.RecipeItems()->Items<DragItemPrefab>().at(1)->IsActive());
    router.PrevCompanion();
    EXPECT_EQ(panel.Companion(), &second);
    router.NextCompanion();
    EXPECT_EQ(panel.Companion(), &first);

    int progressWindows = 0;
    GUIController::CallProgressFull.Add(&router, [&] { ++progressWindows; });
    Feed("cake", 2);
    panel.NextMetric();
    EXPECT_TRUE(panel.TargetMetric()->IsSwipeType());
    Stroke(3);
    // The route to the needs window has a delay of 1.5 seconds, so the window is still open after
    // one second and closed after two.
    RunFor(1);
    EXPECT_TRUE(panel.IsOpened());
    RunFor(1);
    EXPECT_FALSE(panel.IsOpened());
    EXPECT_EQ(progressWindows, 1);
    EXPECT_TRUE(router.GetTargets().empty());

    // Other features may show bubbles above a pet that has none of its own.
    SceneObject::Create("bubbles").Add<Bubbles>();
    const SceneObject& bubbles = Bubbles::GetBubbleNode(first)->GetObject();
    // The window opens for the second dog, yet the bubbles above the first are hidden too, until
    // it closes.
    router.OpenWindow(second);
    EXPECT_FALSE(bubbles.IsActive());
    panel.Close();
    EXPECT_TRUE(bubbles.IsActive());
}

}  // namespace Tolvar::SDK
