/*
 * Tests the airport, its windows and the tourists it brings. A tap on a parked plane lets a group
 * out one after another and sends the plane off; it can be used again when the flight time is over
 * or paid for and the town has room. A tourist brings a quest and visits houses until it is served
 * or rejected. The tests build their own town object and move its time on by hand between an
 * action and its effect.
 */
#include "core/runtime/Clocks.h"
#include "gui/sliders/UITimeSlider.h"
#include "gui/windows/GUIController.h"
#include "town/TestTransport.h"
#include "town/transport/AirportViews.h"
#include "town/transport/EntityAirport.h"
#include "town/transport/SpeedUpWindows.h"
#include "town/transport/UIAirplane.h"
#include "town/visitors/EntityTourist.h"
#include "town/visitors/TouristsSpawner.h"

namespace Tolvar::SDK {

namespace {

/// A town with two houses to visit and a parked plane.
class TownWithAirport : public TestTransport {
public:
    // The spawner needs its list of tourists, and the houses give them something to visit. The
    // time at the end lets the plane get ready.
    TownWithAirport() {
        Fill(SceneObject::Create("gate").Add<TouristsSpawner>(),
             R"({"touristsData": ["entities#mei", "entities#leo", "entities#zoe"]})");
        Put<EntityBase>("house", {6, 0, 0});
        Put<EntityBase>("house", {-6, 0, 0});
        Put<EntityAirport>("airport");
        RunFor(2);
    }

    static EntityAirport& Airport() { return The<EntityAirport>(); }
    // Asks the view and not the entity, so the airport's view object has to exist.
    static bool IsParked() { return Airport().GetViewComponentInChildren<AirplaneViewController>()->isAvailable(); }
    static std::vector<Ref<EntityTourist>> Tourists() { return Registry().FindAll<EntityTourist>(); }
    void LetTouristsOut() {
        Tap(Airport());
        RunFor(4);
    }
};

}  // namespace

TEST(EntityAirport, LetsOutOneGroupAndFliesForItsCooldown) {
    TownWithAirport town;
    ASSERT_TRUE(town.IsParked());
    // The second tap, inside LetTouristsOut(), comes while the group is still getting out and must
    // not send the plane again.
    town.Tap(town.Airport());
    town.LetTouristsOut();
    EXPECT_EQ(town.Tourists().size(), 2u);
    EXPECT_EQ(town.Airport().SendCount, 1);

    town.Restart();
    EXPECT_FALSE(town.IsParked());
    EXPECT_EQ(Tasks::Current()->ActiveQuests().size(), 2u);
    // The flight is over, but the two earlier tourists are still here, so the plane stays parked
    // until one is rejected and there is room.
    town.PassTime(3600);
    town.RunFor(4);
    town.LetTouristsOut();
    EXPECT_TRUE(town.IsParked()) << "the town is full";

    town.Tourists()[0]->TryRejectQuest();
    town.LetTouristsOut();
    EXPECT_EQ(TouristsSpawner::ExistingTouristsCount(), 2);
    EXPECT_FALSE(town.IsParked());
}

TEST(EntityAirport, AGroupDoesNotGoOnAppearingInTheNextProfile) {
    TownWithAirport town;
    town.Tap(town.Airport());
    EXPECT_EQ(town.Tourists().size(), 1u);
    // The first tourist is out and the second is still due when the empty profile is loaded.
    town.Load({});
    town.RunFor(6);
    EXPECT_TRUE(town.Tourists().empty());
}

TEST(EntityAirport, WaitsWhileEveryKindOfTouristIsStillLeaving) {
    TownWithAirport town;
    // These are the gate's three kinds, and while each has a tourist on the way out there is
    // nobody left to send.
    for (const char* kind : {"mei", "leo", "zoe"}) {
        town.Put<EntityTourist>(kind, {0, 0, -8}).StateChange(EntityState::MOVE_OUT);
    }
    town.Tap(town.Airport());
    EXPECT_EQ(town.Airport().SendCount, 0);
    town.RunFor(6);
    town.LetTouristsOut();
    EXPECT_EQ(town.Tourists().size(), 2u);
}

TEST(EntityAirport, IgnoresAVisitorAndKeepsItsOwnFlightAndTourists) {
    TownWithAirport town;
    // Saved before the player's own plane leaves, so the host's plane is free to fly and a
    // SendCount of 0 means that the tap was ignored.
    const ProfileDictionary friends = town.Save();
    town.LetTouristsOut();
    const Deadline arrival = town.Airport().ArriveTime;

    Player& host = Player::Create();
    town.Finish(host.LoadProfile(friends));
    town.RunFor(4);
    const Ref<EntityAirport> visited = PlayerEntities::Get(&host)->FindFirst<EntityAirport>();
    ASSERT_TRUE(visited && visited->ViewObject());
    town.Tap(*visited);
    town.RunFor(4);
    EXPECT_EQ(visited->SendCount, 0);

    town.Restart();
    EXPECT_EQ(town.Airport().ArriveTime, arrival);
    EXPECT_EQ(town.Tourists().size(), 2u);
}

TEST(EntityAirport, TakesItsCapacityFromTheLastUpgradeOfAnOldRecord) {
    TestTransport town;
    // Level 9 is above the last one and is cut to 3. The capacity is that of the level reached and
    // not the highest so far: it falls from 4 at level 2 to 2.
    for (const auto& [level, capacity] : {std::pair(0, 2), {1, 3}, {2, 4}, {9, 2}}) {
        SCOPED_TRACE(level);
        auto& airport = town.Put<EntityAirport>("hub");
        const auto saved = MakeShared<JsonObject>(), old = MakeShared<JsonObject>();
        old->Set("l", level);
        saved->Set("t", old);
        airport.Deserialize(saved);
        EXPECT_EQ(airport.GetCapacity(), capacity);
        EXPECT_EQ(airport.Level(), std::min(level, 3));
        EXPECT_EQ(airport.ArriveTime, Deadline::In(0));
    }
}

TEST(UIAirplane, SellsAnUpgradeAndTheRestOfTheFlight) {
    TestTransport town;
    town.SpawnWindow(R"("type": "UIAirplane", "levelText": "#text", "countText": "#text", "speedUpPrice": "#price",
                        "upgradeButton": "#other", "speedUpButton": "#pay", "slider": "#bar")");
    auto& airport = town.Put<EntityAirport>("hub");
    airport.Send();
    town.Own("coin", 25);
    town.Own("gem", 61);
    using Dialog = GUIController::DialogRequest;
    // Presses the last element of a dialog in the player's place as soon as it is requested. That
    // element has to be a ButtonConfirm, as the cast to a reference throws otherwise.
    GUIController::CallDialog.Add(Action<const Dialog&>(&airport, [](const Dialog& dialog) {
        dynamic_cast<GUIController::ButtonConfirm&>(*dialog.elements.back()).Action();
    }));
    const auto window = EntityWindowBase::OpenFor<UIAirplane>(&airport);
    // The upgrade from 2 to 3 places costs 25 - 15 = 10 coins, and the rest of the flight takes 60
    // of the 61 gems.
    town.Part<Button>(*window, "other").OnClick.Raise();
    EXPECT_EQ(town.Count("coin"), 15);
    EXPECT_EQ(airport.GetCapacity(), 3);
    town.Part<Button>(*window, "pay").OnClick.Raise();
    EXPECT_EQ(town.Count("gem"), 1);
    EXPECT_EQ(airport.SecondsTillArrival(), 0);
}

TEST(UISpeedUpAirplane, EndsTheRunningWait) {
    TownWithAirport town;
    town.SpawnWindow(
        R"("type": "UISpeedUpAirplane", "couseNowButton": "#pay", "titleText": "#text", "timeText": "#text",
                        "descriptionText": "#text", "speedUpPriceText": "#price", "rewardItems": "#rewards")");
    town.LetTouristsOut();
    town.Own("gem", 60);
    town.Part<Button>(*EntityWindowBase::OpenFor<UISpeedUpAirplane>(&town.Airport()), "pay").OnClick.Raise();
    town.RunFor(5);
    EXPECT_EQ(town.Count("gem"), 0);
    EXPECT_TRUE(town.IsParked());
}

TEST(UIAirplaneTimerPanel, FollowsTheClockAndCallsOnlyTheLatestAction) {
    TestTransport town;
    town.Write("panel.json", R"({"object": {"components": [{"type": "Rect"}, {"type": "Button", "key": "pay"},
        {"type": "Label", "key": "text"}, {"type": "UITimeSlider", "key": "bar"}, {"type": "UIAirplaneTimerPanel",
         "titleText": "#text", "priceText": "#text", "timeSlider": "#bar", "speedUpButton": "#pay"}]}})");
    auto& panel = *Assets::Get<Template>("panel")->Spawn().Find<UIAirplaneTimerPanel>();
    int calls = 0;
    // The action of the second Init() replaces the first. Later 300 - 120 - 1 leaves about 179
    // seconds, for which the label reads 3, one for each minute begun.
    for (int i = 0; i < 2; ++i) panel.Init(600, Deadline::In(300), Action<>(&panel, [&] { ++calls; }));
    town.PassTime(120);
    town.RunFor(1);
    EXPECT_EQ(panel.Find<Label>()->Text(), "3");
    panel.Find<Button>()->OnClick.Raise();
    EXPECT_EQ(calls, 1);
}

TEST(TransportStages, CallThePlaneOnceWhenTheAirportAppears) {
    TownWithAirport town;
    town.LetTouristsOut();
    town.Airport().ViewObjectDestroy();
    town.Lesson({town.Stage("TutorialActionStartShip", "start"), town.Waiting("rest")}).Begin();
    town.Step(3);
    // The stage calls the plane in for the first view only; a view created later shows it away
    // again.
    for (const bool isFirst : {true, false}) {
        town.Airport().ViewObjectCreate();
        town.RunFor(2);
        EXPECT_EQ(town.IsParked(), isFirst);
        town.Airport().ViewObjectDestroy();
    }
}

TEST(EntityTourist, VisitsFreeSightsAndFreesThemOnLeaving) {
    TownWithAirport town;
    const auto busy = [&] { return town.Registry().FindAll(std::mem_fn(&EntityBase::CitizenTargetIsBusy)).size(); };
    const Ref<EntityTourist> tourist = &town.Put<EntityTourist>("mei");
    tourist->StateChange(EntityState::QUEST);
    const Ref<EntityBase> first = tourist->Target();
    // Waits up to 100 / 8 = 12.5 seconds for a second target. Just one busy entity afterwards
    // means that the first was freed.
    for (int i = 0; i < 100 && (!tourist->Target() || tourist->Target() == first); ++i) town.Step(1, 1.0 / 8);
    EXPECT_TRUE(tourist->Target() && tourist->Target() != first);
    EXPECT_EQ(busy(), 1u);

    tourist->TryCompleteQuest();
    town.RunFor(4);
    EXPECT_FALSE(tourist->IsCompleted());
    town.RunFor(5);
    EXPECT_TRUE(town.Tourists().empty());
    EXPECT_EQ(busy(), 0u);
}

TEST(EntityTourist, IsNotSavedOnceServed) {
    TownWithAirport town;
    town.LetTouristsOut();
    // No time is run before the restart, so the served tourist has not walked off yet and has to
    // be left out of the save.
    town.Tourists()[0]->TryCompleteQuest();
    town.Restart();
    EXPECT_EQ(town.Tourists().size(), 1u);
    EXPECT_EQ(Tasks::Current()->ActiveQuests().size(), 1u);
}

}  // namespace Tolvar::SDK
