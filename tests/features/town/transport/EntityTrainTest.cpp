/*
 * Tests the freight train from its purchase to its return. At the station it has open requests;
 * once they are filled, a tap on the railway collects the rewards of the whole set, and the train
 * leaves until its deadline passes or the wait is cut short, then comes back with new requests.
 * The same cycle is followed through saves at awkward moments, full storage, doubled rewards, the
 * windows around it and the tutorial stages that wait for it.
 */
#include <set>

#include "core/facades/TestAds.h"
#include "core/runtime/Clocks.h"
#include "items/payment/Payment.h"
#include "player/effects/EffectData.h"
#include "player/effects/PlayerEffects.h"
#include "town/TestTransport.h"
#include "town/transport/EntityRailway.h"
#include "town/transport/EntityTrain.h"
#include "town/transport/RailwayViews.h"
#include "town/transport/SpeedUpWindows.h"
#include "town/transport/TransportStages.h"
#include "town/transport/UIDoubleRewardTrain.h"

namespace Tolvar::SDK {

namespace {

/// A town whose train has been bought and stands at the station with the premade requests.
class TownWithTrain : public TestTransport {
public:
    // The gem pays for the railway, which is repaired before the train is put and bought for 100
    // coins. Both balances are then at zero, which the sums in the tests count on, and the three
    // seconds bring the train in.
    TownWithTrain() {
        Own("gem", 1);
        ComponentRepairable::ConfirmRepair(Put<EntityRailway>("railway"));
        Own("coin", 100);
        Put<EntityTrain>("train", {0, 0, 5}).Unlock();
        RunFor(3);
    }

    static EntityTrain& Freight() { return The<EntityTrain>(); }
    // Gives exactly what each request asks for, so filling uses it up. The loop walks the train's
    // own list, which must not change while requests are filled.
    static void FillAll() {
        for (const Shared<QuestInfo>& request : Freight().Requests) {
            PlayerItems::Current()->AddItems(request->TaskItems(), nullptr, ProcessMethod::NoCheck);
            Freight().FillRequest(request);
        }
    }
    static void FillAndCollect() {
        FillAll();
        Tap(The<EntityRailway>());
    }
};

}  // namespace

TEST(EntityTrain, SplitsAPremadeTaskAndKeepsThePartsOverALoad) {
    TownWithTrain town;
    EXPECT_EQ(town.Count("coin"), 0);
    town.Own("bread", 5);
    // The first request takes 2 bread and the second tap on it takes none: 5 - 2 = 3.
    for (int tap = 0; tap < 2; ++tap) town.Freight().FillRequest(town.Freight().Requests[0]);
    EXPECT_EQ(town.Count("bread"), 3);
    town.Tap(town.The<EntityRailway>());
    EXPECT_EQ(town.Count("coin"), 0) << "one request is still open";

    town.Restart();
    // Both parts are still listed after the load, but only the open one is an active quest.
    ASSERT_EQ(town.Freight().Requests.size(), 2u);
    EXPECT_EQ(Tasks::Current()->ActiveQuests().size(), 1u);
    town.Own("wood", 1);
    town.Freight().FillRequest(town.Freight().Requests[1]);
    for (int tap = 0; tap < 2; ++tap) town.Tap(town.The<EntityRailway>());
    EXPECT_EQ(town.Count("coin"), 5);
    EXPECT_EQ(town.Count("candy"), 3);
    EXPECT_EQ(town.Count("gem"), 0) << "the third reward is left over";
}

TEST(EntityRailway, AsksForOneToFiveThings) {
    TownWithTrain town;
    auto& railway = town.The<EntityRailway>();
    // The delimiter json is needed because the text itself contains a bracket followed by a quote,
    // which would end a plain raw string.
    town.Fill(railway, R"json({"taskCount": "rnd(1,5)"})json");
    std::set<int> counts;
    // If the five values are equally likely, 300 draws miss one of them with a chance of about
    // 4e-29, so the test does not depend on luck.
    for (int i = 0; i < 300; ++i) counts.insert(railway.TaskCount());
    EXPECT_EQ(counts, (std::set{1, 2, 3, 4, 5}));
}

TEST(EntityTrain, StaysAwayForItsTimeAndReturnsWithNewRequests) {
    struct Case {
        const char* name;
        std::function<void(TownWithTrain&)> endWait;
    };
    for (const Case& c : {Case{"the timer ends", [](auto& town) { town.PassTime(120); }},
                          Case{"it is sped up", [](auto& town) { town.Freight().SpeedUp(); }},
                          Case{"the timer ends after a load",
                               [](auto& town) {
                                   town.Restart();
                                   EXPECT_FALSE(town.Freight().IsAtStation());
                                   town.PassTime(120);
                               }},
                          Case{"the time passes before a load", [](auto& town) {
                                   town.PassTime(120);
                                   town.Reload();
                               }}}) {
        SCOPED_TRACE(c.name);
        TownWithTrain town;
        // The premade set pays 5 coins and is followed by a wait of 120 seconds; the next one pays
        // 7 for each of its two requests and is followed by 180.
        town.FillAndCollect();
        EXPECT_EQ(town.Freight().SecondsTillArrival(), 120);
        town.RunFor(8);
        EXPECT_FALSE(town.Freight().IsAtStation());
        EXPECT_TRUE(Tasks::Current()->ActiveQuests().empty());

        c.endWait(town);
        town.RunFor(5);
        EXPECT_TRUE(town.Freight().IsAtStation());
        EXPECT_EQ(Tasks::Current()->ActiveQuests().size(), 2u);
        town.FillAndCollect();
        EXPECT_EQ(town.Count("coin"), 5 + 2 * 7);
        EXPECT_EQ(town.Freight().SecondsTillArrival(), 180);
    }
}

TEST(EntityTrain, ItsQuestShinesWhileACrateCanBeLoaded) {
    TownWithTrain town;
    // A count of 9 is out of reach with the four requests filled here, so the quest stays active
    // to the end.
    town.Install(town.Simple("freight", 1, "", R"("type": "QuestLogicCompleteTasks", "Target": "tasks#freight",
                                                  "Count": 9)"));
    const Ref<QuestLogic> logic = town.Running("freight")->Active()->GetObjectives().at(0).Owner;
    town.RunFor(4);
    town.FillAndCollect();
    town.PassTime(120);
    town.RunFor(8);
    ASSERT_TRUE(town.Freight().IsAtStation());
    EXPECT_FALSE(logic->IsProgressReady());
    town.Own("bread", 1);
    EXPECT_TRUE(logic->IsProgressReady());

    // With both requests filled, one more bread has nowhere to go, and progress is ready again
    // only when the next train asks for it.
    town.FillAll();
    town.Own("bread", 1);
    EXPECT_FALSE(logic->IsProgressReady());
    town.Tap(town.The<EntityRailway>());
    town.PassTime(180);
    town.RunFor(8);
    EXPECT_TRUE(logic->IsProgressReady()) << "the train comes for what the player has already";
}

TEST(EntityTrain, ComesBackIfItIsSpedUpBeforeItHasLeft) {
    TownWithTrain town;
    town.FillAndCollect();
    // No time has run since the collection, so the train is sped up before it is gone; it has to
    // end at the station with new requests all the same.
    town.Freight().SpeedUp();
    town.RunFor(6);
    EXPECT_TRUE(town.Freight().IsAtStation());
    EXPECT_EQ(Tasks::Current()->ActiveQuests().size(), 2u);
}

TEST(EntityTrain, PaysOnceIfTheGameIsSavedDuringTheCollection) {
    TownWithTrain town;
    town.FillAll();
    ProfileDictionary saved;
    // The save is taken in the middle of the collection. Whether it holds the coins already or the
    // train pays after the load, the total has to be 5.
    town.Freight().OnCollectReward.Add(Action<Action<>>(&town.Freight(), [&](Action<>) { saved = town.Save(); }));
    town.Tap(town.The<EntityRailway>());
    town.Load(saved);
    town.RunFor(4);
    town.Freight().TakeRewards();
    town.PassTime(120);
    town.RunFor(4);
    town.Tap(town.The<EntityRailway>());
    EXPECT_EQ(town.Count("coin"), 5);
}

TEST(EntityTrain, KeepsItsDoubledRewardsUntilTheyFit) {
    TownWithTrain town;
    town.AddDatabase("effects", R"({"type": "EffectDatabase", "records": {"luck": {"id": 0, "value": "1"}}})");
    PlayerEffects::Current()->AddTimedEffect(*EffectDatabase::GetEntryByName("luck"), 1, 1000);
    town.Fill(town.Freight(), R"({"doubleReward": "luck"})");
    town.Fill(*PlayerItems::Current(), R"({"storages": [{"storageName": "purse"}, {"storageName": "barn",
        "filters": [{"categoryFilter": ["goods"], "includeUntagged": true}],
        "defaultSize": {"valueBase": 10, "maxLevel": 5}}]})");
    PlayerItems::Current()->InitCacheForced();
    town.FillAll();
    // Doubled, the 3 wood become 6, and the barn holds 10. With 5 bread that is 11, so nothing is
    // paid, not even the coins, and the train waits. With 4 bread it is exactly 10 and fits, and
    // the coins are 2 * 5 = 10.
    town.Freight().Requests[1]->Rewards = {
        MakeShared<QuestReward>(town.IdOf("wood"), 3, QuestRewardVisibility::Normal)};
    int offers = 0;
    Storage::OnUpgradeRequested.Add(&town.Freight(), [&](Storage&) { ++offers; });

    town.Own("bread", 5);
    town.Freight().TakeRewards();
    EXPECT_EQ(offers, 1);
    EXPECT_EQ(town.Count("coin"), 0);
    EXPECT_TRUE(town.Freight().IsAtStation());

    town.Give("bread", -1);
    town.Freight().TakeRewards();
    EXPECT_EQ(town.Count("wood"), 6);
    EXPECT_EQ(town.Count("coin"), 10);
}

TEST(EntityTrain, ReturnsItemsThatArePaidAfterTheirRequestHasEnded) {
    TownWithTrain town;
    Action<> buy;
    // The request needs 2 bread and the player has 1, so a purchase is offered. It is accepted
    // only after the request has ended, and both the bread already there and the one bought must
    // remain.
    Payment::OnConfirmationRequested.Add(&town.Freight(), [&](const Payment::Shortage& offer) { buy = offer.accept; });
    town.Own("gem", 5);
    town.Own("bread", 1);
    town.Freight().FillRequest(town.Freight().Requests[0]);
    Tasks::Current()->QuestComplete(town.Freight().Requests[0]);
    buy();
    EXPECT_EQ(town.Count("bread"), 2);
}

TEST(EntityTrain, IsOfferedFromItsLevelOn) {
    TestTransport town;
    town.Fill(*TestEntities::Record("train")->SerializedBahaviour(), R"({"Level": 2})");
    town.Own("gem", 1);
    ComponentRepairable::ConfirmRepair(town.Put<EntityRailway>("railway"));
    auto& train = town.Put<EntityTrain>("train", {0, 0, 5});
    const SceneObject& offer = *train.ViewGameObject()->Descendant("buy");
    EXPECT_FALSE(offer.IsActive());
    town.Get().SetLevel(2);
    EXPECT_TRUE(offer.IsActive());
    town.Own("coin", 200);
    for (int tap = 0; tap < 2; ++tap) train.Unlock();
    EXPECT_EQ(town.Count("coin"), 100);
}

TEST(EntityTrain, CompletesOnlyItsFirstSetByItself) {
    TestTransport town;
    town.Own("gem", 1);
    ComponentRepairable::ConfirmRepair(town.Put<EntityRailway>("railway"));
    auto& train = town.Put<EntityTrain>("train", {0, 0, 5});
    town.Fill(train, R"({"autoCompleteFirstQuest": true, "Price": []})");
    train.Unlock();
    town.RunFor(3);
    // Leads to the second wait of 180 seconds and not to the first of 120.
    train.TakeRewards();
    EXPECT_EQ(train.SecondsTillArrival(), 180) << "the free set counts as a departure";
    train.SpeedUp();
    town.RunFor(6);
    EXPECT_FALSE(train.IsReward());
}

TEST(EntityRailwayView, ShowsTheDriverWhileATrainIsIn) {
    TownWithTrain town;
    const Ref<EntityCitizen> driver =
        town.The<EntityRailway>().GetViewComponentInChildren<EntityRailwayView>()->Driver();
    ASSERT_TRUE(driver && driver->ViewObject());
    town.FillAndCollect();
    // With the train collected, the driver's view is refused even when it is asked for directly.
    EXPECT_FALSE(driver->ViewObjectCreate());
    town.Freight().SpeedUp();
    town.RunFor(6);
    EXPECT_TRUE(driver->ViewObject());
}

TEST(UISpeedUpTrain, ChargesThePriceShownForTheLastTrainAndBringsAll) {
    TownWithTrain town;
    town.SpawnWindow(R"("type": "UISpeedUpTrain", "couseNowButton": "#pay", "titleText": "#text", "timeText": "#text",
                        "descriptionText": "#text", "speedUpPriceText": "#price", "rewardItems": "#rewards")");
    town.FillAndCollect();
    auto& second = town.Put<EntityTrain>("train", {3, 0, 5});
    second.IsBought = true;
    // This train is due in 900 seconds and the other in 120. The price follows the later one at a
    // gem a minute: 900 / 60 = 15, and 20 - 15 = 5 remain.
    second.NextArriveTime = Deadline::In(900);
    town.Own("gem", 20);
    town.Tap(town.The<EntityRailway>());
    const auto window = GUIManager::GetWindow<UISpeedUpTrain>();
    ASSERT_TRUE(window->IsOpened());
    EXPECT_EQ(town.Part<Label>(*window, "price").Text(), "15");
    town.Part<Button>(*window, "pay").OnClick.Raise();
    town.RunFor(6);
    EXPECT_EQ(town.Count("gem"), 5);
    EXPECT_TRUE(town.Freight().IsAtStation() && second.IsAtStation());
}

TEST(RailwayInformation, TellsWhenTheTrainReturns) {
    TownWithTrain town;
    town.SpawnWindow(R"("type": "UISpeedUpTrain", "couseNowButton": "#pay", "titleText": "#text", "timeText": "#text",
                        "descriptionText": "#text", "speedUpPriceText": "#price", "rewardItems": "#rewards")");
    auto& station = town.Put<EntityBase>("house", {6, 0, 5});
    station.ViewGameObject()->Add<RailwayInformation>().Init(station, station.EntityData());
    const auto window = GUIManager::GetWindow<UISpeedUpTrain>();
    town.Tap(station);
    EXPECT_FALSE(window->IsOpened()) << "the train is here";
    town.FillAndCollect();
    station.SetComplete(false);
    town.Tap(station);
    EXPECT_FALSE(window->IsOpened()) << "the station is still being built";
    station.SetComplete(true);
    // The deadline is reached, but no step has run to bring the train in, so the window still has
    // to open.
    town.Freight().NextArriveTime = Deadline::In(0);
    town.Tap(station);
    EXPECT_TRUE(window->IsOpened()) << "the train is due in this second";
}

TEST(UIDoubleRewardTrain, DoublesTheCollectedRewardsForAVideo) {
    TownWithTrain town;
    town.SpawnWindow(R"("type": "UIDoubleRewardTrain", "adTag": "train", "openSound": "", "takeReward": "#other",
                        "increaseReward": "#pay", "rewards": "#rewards")");
    TestAds& ads = TestAds::Install();
    // One set is 5 coins and 3 candy, and the finished video brings the totals to twice that.
    town.FillAndCollect();
    town.RunFor(1);
    town.Part<Button>(*GUIManager::GetWindow<UIDoubleRewardTrain>(), "pay").OnClick.Raise();
    ads.Finish();
    EXPECT_EQ(town.Count("coin"), 10);
    EXPECT_EQ(town.Count("candy"), 6);
}

TEST(TransportStages, WaitForTheCollectionAndTheArrival) {
    TownWithTrain town;
    town.Lesson({town.Stage("TutorialActionSetTarget", "target", R"("data": ["train"])"),
                 town.Stage("TutorialConditionTrainTakeReward", "collect"), town.Instant("collected"),
                 town.Stage("TutorialConditionTrainArrived", "arrive"), town.Instant("arrived")})
        .Begin();
    town.Step(3);
    // Reading the journal also empties it, so each check sees just the stages passed since the
    // last one. The empty text shows that the lesson is waiting for the rewards to be taken.
    EXPECT_EQ(town.TakeJournal(), "");
    town.FillAndCollect();
    town.RunFor(4);
    EXPECT_EQ(town.TakeJournal(), "+collected-collected");
    town.Freight().SpeedUp();
    town.RunFor(4);
    EXPECT_EQ(town.TakeJournal(), "+arrived-arrived");
}

}  // namespace Tolvar::SDK
