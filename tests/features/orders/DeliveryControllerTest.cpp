/*
 * Follows delivery boards from request to reward: items are handed over, a vehicle makes its trip,
 * and a tap on the board collects what it brings. TestOrders sets up a town from board and target
 * settings; Play runs the game for some seconds, PassTime moves the clock ahead or back, and
 * ReloadTwice saves and loads. Slots sums up the board with one character for each slot, so that
 * most states can be compared as a short string. Many tests put a load, an expiry or a clock
 * change into the middle of a trip and check that rewards are paid exactly once.
 */
#include "entities/components/CustomComponentsController.h"
#include "items/payment/Payment.h"
#include "items/tasks/Tasks.h"
#include "orders/boards/DeliveryComponents.h"
#include "orders/TestOrders.h"

namespace Tolvar::SDK {

TEST(DeliveryController, LosesAndDoublesNothingWhenLoadedAtAnyMomentOfATrip) {
    // The expected totals are the same for each moment of loading. A request costs 2 of the 10
    // bread and brings 10 coins, so one request leaves 8 bread and three leave 4; the row pays 700
    // candies instead of coins.
    struct Case {
        const char* name;
        std::string board;
        bool sendsAll;
        double bread, coins, candies;
    };
    for (const Case& c :
         {Case{"per request", TestOrders::PerRequest, false, 8, 10, 0},
          Case{"all at once", TestOrders::Timed, true, 4, 30, 0}, Case{"a row", TestOrders::Row, true, 4, 0, 700}}) {
        // Before loading, while loading, away, on the way back, parked early, arrived, and long after.
        for (const int seconds : {0, 1, 20, 56, 59, 63, 300}) {
            SCOPED_TRACE(fmt::format("{} after {} s", c.name, seconds));
            TestOrders town({.board = c.board});
            town.ReloadTwice();
            town.HandOver({1});
            // These boards send the vehicle once all three requests are filled, and the load in
            // between must keep the first one.
            if (c.sendsAll) {
                town.ReloadTwice();
                town.HandOver({0, 2});
            }
            // The first 63 seconds, which cover the whole trip, are played; the rest only passes
            // on the clock. For 300 that is 63 played and 237 passed.
            town.Play(std::min(seconds, 63));
            town.PassTime(std::max(seconds - 63, 0));
            town.ReloadTwice();
            // Finishes the trip with 5 seconds to spare: after 20 seconds it plays 45 more, after
            // 63 just the 5.
            town.Play(std::max(60 - seconds, 0) + 5);
            town.TapBoard();
            town.ReloadTwice();
            // The reward has been collected, so a second tap after a load must find nothing to
            // pay.
            town.TapBoard();

            EXPECT_EQ(town.Count("bread"), c.bread);
            EXPECT_EQ(town.Count("coin"), c.coins);
            EXPECT_EQ(town.Count("candy"), c.candies);
            EXPECT_EQ(town.Slots(), "AAA");
            // An arrival time left over here would mean that the trip isn't closed.
            EXPECT_EQ(town.Board().arriveTime, Deadline());
            EXPECT_EQ(town.Board().SendCount, 1);
        }
    }
}

TEST(DeliveryController, KeepsPaidRequestsBelowASavedPlaceholder) {
    TestOrders town({.board = TestOrders::Timed});
    town.HandOver({0});
    // One second more than the 600 of a round: the unpaid requests are dropped, the paid one
    // stays.
    town.PassTime(601);
    town.Play(1);
    EXPECT_EQ(town.Slots(), "P--");
    town.ReloadTwice();
    // The paid request has to keep its slot through the load, with the emptied slots after it.
    EXPECT_EQ(town.Slots(), "PNN");
    town.Play(65);
    town.TapBoard();
    EXPECT_EQ(town.Count("coin"), 10);
    EXPECT_EQ(town.Slots(), "AAA");
}

TEST(DeliveryController, KeepsARewardThatDoesNotFitAndCountsOnlyPaidOnes) {
    TestOrders town({.board = TestOrders::Timed + std::string(R"(, "bonusLootbox": 0, "tasksToBonus": 2)")});
    // The counters tell payments from taps; a tap that pays nothing must not raise them.
    int boxes = 0, payments = 0;
    LootboxController::OnOpen.Add(&town.Items(), [&] { ++boxes; });
    DeliveryController::OnRewardPaid.Add(&town.Items(), [&] { ++payments; });
    town.HandOver({0, 1, 2});
    town.Play(62);
    // With 29 bread in store only one of the three rewards fits, however often the board is
    // tapped.
    town.Own("bread", 29);
    for (int tap = 0; tap < 4; ++tap) town.TapBoard();
    // One slot is paid and the other two keep their rewards. One payment counts towards the bonus,
    // which needs two.
    EXPECT_EQ(town.Slots(), "CCN");
    EXPECT_EQ(town.Board().TasksCurrent, 1);
    EXPECT_EQ(boxes, 0);

    town.ReloadTwice();
    town.Own("bread", 0);
    town.TapBoard();
    EXPECT_EQ(town.Count("wood"), 3);
    EXPECT_EQ(payments, 3);
    EXPECT_EQ(boxes, 1);
    // Three payments make one lootbox for the first two and leave one towards the next.
    EXPECT_EQ(town.Board().TasksCurrent, 1);
}

TEST(DeliveryController, RefillsADroppedSlotFromTheSameGiverAfterTheSecondTimeout) {
    TestOrders town({});
    const int giver = town.Slot(1)->questGiver;
    // The giver is remembered before the drop, since the new request has to come from the same one
    // even after a load.
    EXPECT_TRUE(DeliveryController::DropRequest(town.Board(), town.Slot(1)));
    town.ReloadTwice();
    // The slot stays empty for 29 seconds and is filled again by the 31st.
    town.Play(29);
    EXPECT_EQ(town.Slots(), "ANA");
    town.Play(2);
    EXPECT_EQ(town.Slots(), "AAA");
    EXPECT_EQ(town.Slot(1)->questGiver, giver);

    town.Own("gem", 2);
    DeliveryController::DropRequest(town.Board(), town.Slot(0));
    // Speeding up costs the 2 gems and fills the slot at once.
    DeliveryController::SpeedUpDroppedTask(town.Board(), town.Slot(0));
    EXPECT_EQ(town.Slots(), "AAA");
    EXPECT_EQ(town.Count("gem"), 0);

    town.HandOver({2});
    // A request whose items have been handed over can no longer be dropped.
    EXPECT_FALSE(DeliveryController::DropRequest(town.Board(), town.Slot(2)));
}

TEST(DeliveryController, KeepsItsWaitsShortWhenTheClockIsSetBack) {
    TestOrders town({});
    DeliveryController::DropRequest(town.Board(), town.Slot(1));
    town.HandOver({0});
    // Both the trip and the refill of the dropped slot are under way when the clock goes back.
    // Neither may wait 5000 seconds longer, so 65 played seconds are enough for both.
    town.PassTime(-5000);
    town.ReloadTwice();
    EXPECT_EQ(town.Slots(), "PNA");
    town.Play(65);
    town.TapBoard();
    EXPECT_EQ(town.Count("coin"), 10);
    EXPECT_EQ(town.Slots(), "AAA");
}

TEST(DeliveryController, CountsTheSendsOfEachDayAnewEvenWithoutALoad) {
    TestOrders town({});
    town.HandOver({0});
    town.ReloadTwice();
    EXPECT_EQ(town.Board().SendCountToday, 1);
    // Keeps the saved day for later, when it is put into a newer save.
    const std::string yesterday = town.Save().at("last_in_town");
    town.PassTime(86'400);
    // Saving alone notices the new day and clears the count, without a load.
    town.Save();
    EXPECT_EQ(town.Board().SendCountToday, 0);

    town.Board().SendCountToday = 1;
    ProfileDictionary saved = town.Save();
    town.Get().Unload();
    town.Load(saved);
    // A load on the same day must keep the count.
    EXPECT_EQ(town.Board().SendCountToday, 1);
    saved["last_in_town"] = yesterday;  // The day began in another scene.
    town.Get().Unload();
    town.Load(saved);
    EXPECT_EQ(town.Board().SendCountToday, 0);
}

TEST(DeliveryController, NeverStaysBlockedByDroppedRequests) {
    {
        // With two requests dropped the board still waits for the third. Once that is dropped too
        // there is nothing left to do, so all slots are filled without a wait.
        TestOrders town({.board = R"("needAllTaskComplete": false)"});
        for (const int slot : {0, 1}) DeliveryController::DropRequest(town.Board(), town.Slot(slot));
        town.Play(2);
        EXPECT_EQ(town.Slots(), "NNA");
        DeliveryController::DropRequest(town.Board(), town.Slot(2));
        EXPECT_EQ(town.Slots(), "AAA");
    }
    TestOrders town({.board = ""});
    // The dropped request must not hold the vehicle back: it leaves with the other two and brings
    // 2 * 10 coins.
    DeliveryController::DropRequest(town.Board(), town.Slot(0));
    town.HandOver({1, 2});
    town.Play(8);
    town.TapBoard();
    EXPECT_EQ(town.Count("coin"), 20);
    EXPECT_EQ(town.Slots(), "AAA");
}

TEST(DeliveryController, HasMadeTheTripByTheTimeThatThePlayerIsBack) {
    TestOrders town({.board = TestOrders::Timed});
    town.HandOver({0});
    const ProfileDictionary saved = town.Save();
    // The 3000 seconds pass after the save was made, so loading it has to catch up on the trip.
    // The round of 600 is over as well, but the paid request still brings its coins.
    town.PassTime(3000);
    town.Load(saved);
    town.Play(5);
    town.TapBoard();
    EXPECT_EQ(town.Count("coin"), 10);
}

TEST(DeliveryController, GivesEachRoundItsWholeTime) {
    TestOrders town({.board = TestOrders::Timed});
    town.PassTime(100);
    town.HandOver({0, 1, 2});
    town.Play(65);
    for (int tap = 0; tap < 3; ++tap) town.TapBoard();
    EXPECT_EQ(town.Slots(), "AAA");
    // Without a fresh start the 100 and 65 seconds would be missing from the round, leaving 435 of
    // 600.
    EXPECT_EQ(town.Board().SecondsAvailable(), 600);
}

TEST(DeliveryController, GivesOutAPremadeOrderOnceEvenIfItIsLoadedOnItsWay) {
    TestOrders town(
        {.board = TestOrders::Timed + std::string(R"(, "boxCount": "L + 1")"), .targets = R"({"TaskId": 2})"});
    // The premade order is recognised by its 7 coins, where an ordinary one has 10.
    EXPECT_EQ(Names(town.Slot(0)->RewardItems()), "coin x7, Normal");
    town.HandOver({0});
    town.ReloadTwice();
    // Level 2 opens a third slot, as L + 1 is 3. The premade order is still on its way, so the new
    // slot has to get an ordinary one.
    town.Get().SetLevel(2);
    EXPECT_EQ(Names(town.Slot(2)->RewardItems()), "coin x10, Normal");
}

TEST(DeliveryController, ReturnsItemsThatArePaidAfterTheirRequestHasExpired) {
    TestOrders town({.board = TestOrders::Timed});
    Action<> buy;
    // Holds back the player's consent, so that the request can expire while the question is open.
    Payment::OnConfirmationRequested.Add(&town.Items(), [&](const Payment::Shortage& offer) { buy = offer.accept; });
    town.Own("bread", 1);
    town.Own("gem", 5);
    town.HandOver({0});
    town.PassTime(601);
    town.Play(1);
    buy();
    // One bread was owned and one is bought for the request that no longer exists, so both must
    // end up with the player.
    EXPECT_EQ(town.Count("bread"), 2);
}

TEST(DeliveryController, GivesTheFirstBatchForFreeOnlyOnce) {
    TestOrders town({.board = R"("firstFreeReward": true)"});
    // The first batch starts completed, without any items handed over.
    EXPECT_EQ(town.Slots(), "CCC");
    town.Play(4);
    town.TapBoard();
    town.ReloadTwice();
    EXPECT_EQ(town.Count("coin"), 30);
    // The next batch has to be ordinary requests, also after a load.
    EXPECT_EQ(town.Slots(), "AAA");
}

TEST(DeliveryController, SpreadsRequestsOverUnlockedTargetsAndGrowsWithTheLevel) {
    TestOrders town(
        {.board = R"("boxCount": "L + 1")", .targets = R"({"TaskId": 0}, {"TaskId": 0}, {"TaskId": 0, "Level": 2})"});
    // Two slots at level 1 use targets 0 and 1, whose sum is 1. The same target twice would give 0
    // or 2, and the third is still locked.
    EXPECT_EQ(town.Slot(0)->questGiver + town.Slot(1)->questGiver, 1);
    town.Get().SetLevel(2);
    EXPECT_EQ(town.Slots(), "AAA");
    EXPECT_EQ(town.Slot(2)->questGiver, 2);
}

TEST(DeliveryController, StopsReplacingDuplicatesWhenItsBudgetIsSpent) {
    TestOrders town({.board = R"("useUniqueRequests": true, "numCycles": 4)"});
    EXPECT_EQ(town.Slots(), "AAA");
    // The slots account for three of the active quests, and five more are expected beside them.
    EXPECT_EQ(Tasks::Current()->ActiveQuests().size(), 3u + 5u);
}

TEST(DeliveryRow, PaysTheReachedStepsWhenItsTimeRunsOutAndSendsAgainAfterALateLoad) {
    TestOrders town({.board = TestOrders::Row});
    town.HandOver({0, 2});
    town.PassTime(601);
    town.Play(1);
    // Two of the three steps were reached when the 601 seconds ran out, which pays 300 without a
    // tap.
    EXPECT_EQ(town.Count("candy"), 300);
    EXPECT_EQ(town.Slots(), "---");

    town.PassTime(1000);
    town.ReloadTwice();
    town.Play(5);
    town.HandOver({0, 1, 2});
    // The full row adds 700 to the 300 from before.
    EXPECT_EQ(town.Count("candy"), 1000);
    EXPECT_TRUE(town.Board().IsTimerInProgress());
}

TEST(DeliveryTaskGroup, HandsOverItsRequestWhenTheRestoredSubTasksAreDone) {
    TestOrders town({.board = R"("customComponents": [{"type": "CCDeliveryTaskGroup",
        "groups": [{"type": "TaskGroup", "key": "bob", "groupSize": 2, "taskGenerator": "tasks#order"}]}])"});
    // Looks the group up anew on each call, because a load lies between the uses.
    const auto group = [&] {
        return CustomComponentsController::GetCustomComponent<CCDeliveryTaskGroup>(town.Board())->Groups().at(0);
    };
    Tasks::Current()->QuestComplete(group()->GetTasks().at(0));
    town.ReloadTwice();
    // The restored group must still belong to the target "bob", and one finished sub-task of two
    // isn't enough to hand over its request.
    EXPECT_EQ(group()->MainTask()->questGiver, 1);
    EXPECT_EQ(group()->MainTask()->State(), QuestState::Active);
    Tasks::Current()->QuestComplete(group()->GetTasks().at(1));
    EXPECT_EQ(town.Board().CountRequests(QuestState::Pending), 1);
}

TEST(DeliveryTaskGroup, EachGroupOfATargetHasARequestOfItsOwn) {
    // Both groups have the key "ann", and two targets carry that name, so the key alone doesn't
    // tell which target a group belongs to.
    TestOrders town({.board = R"("customComponents": [{"type": "CCDeliveryTaskGroup", "groups": [
                         {"type": "TaskGroup", "key": "ann"}, {"type": "TaskGroup", "key": "ann"}]}])",
                     .targets = R"({"Name": "ann", "TaskId": 0}, {"Name": "ann", "TaskId": 0})"});
    const auto mains = [&] {
        std::string givers;
        for (const auto& group :
             CustomComponentsController::GetCustomComponent<CCDeliveryTaskGroup>(town.Board())->Groups()) {
            givers += std::to_string(group->MainTask()->questGiver);
        }
        return givers;
    };
    const std::string before = mains();
    // The givers are single digits, so each character stands for one group.
    EXPECT_NE(before[0], before[1]);
    town.ReloadTwice();
    EXPECT_EQ(mains(), before);
}

TEST(DeliveryController, CallsTheVehicleHomeAndStartsAfreshAfterAReset) {
    TestOrders town({});
    town.HandOver({0});
    town.Play(10);
    // The reset comes 10 seconds into the trip. It cancels the delivery, and the vehicle has to be
    // back and free within the next 70.
    DeliveryController::Reset(town.Board());
    town.Play(70);
    EXPECT_EQ(town.Slots(), "AAA");
    EXPECT_TRUE(town.Van().isAvailable());
    town.HandOver({1});
    town.Play(62);
    town.TapBoard();
    // Only the second delivery is paid; 20 would mean that the cancelled one still counted.
    EXPECT_EQ(town.Count("coin"), 10);
}

}  // namespace Tolvar::SDK
