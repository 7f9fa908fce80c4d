/*
 * Follows the job queue of a production building: jobs are added, run off with the clock, turn
 * into drops, and the drops are claimed into the player's stock. Most tests build an entity
 * through TestProduction, move time with Wait and compare drops, stock and timers, some also a
 * string of event letters. The rest cover bonuses, storage room, saves, gems, the sale of slots
 * and the lookup of who makes an item.
 */
#include "engine/Allocations.h"
#include "entities/production/TestProduction.h"
#include "items/records/ItemDescription.h"

namespace Tolvar::SDK {
namespace {

using testing::HasSubstr;

class ComponentJobQueueTest : public testing::Test {
protected:
    /// Writes down what happens, one letter for each event.
    static void Note(ComponentJobQueueData& jobs, std::string& notes) {
        const auto add = [&](const char* letter) { return [&notes, letter] { notes += letter; }; };
        jobs.OnProduceEnqueue.Add(&jobs, add("e"));
        // A capital B is a job that moves up from the queue, a small b one that begins as soon as
        // it is added.
        jobs.OnProduceBegin.Add(&jobs, [&notes](const JobStart& start) { notes += start.inQueue ? "B" : "b"; });
        jobs.OnProduceUpdate.Add(&jobs, add("u"));
        jobs.OnProduceFinish.Add(&jobs, add("f"));
        jobs.OnDropUpdate.Add(&jobs, add("d"));
        jobs.OnDropClaimed.Add(&jobs, add("c"));
        // A small c comes with each claimed drop, the capital C once when the last one is gone.
        jobs.OnDropsClaimed.Add(&jobs, add("C"));
    }
    /// As if the jobs had run.
    static void Drop(ComponentJobQueueData& jobs, std::initializer_list<std::pair<const char*, double>> drops) {
        std::vector<Shared<EntityDrop>> made;
        for (const auto& [item, count] : drops) made.push_back(MakeShared<EntityDrop>(town_ID(item), count));
        jobs.SetDrop(made);
    }
    static int town_ID(const char* item) { return TestProduction::ID(item); }

    TestProduction town;
};

TEST_F(ComponentJobQueueTest, WorksOffItsJobsAlsoWhileTheGameIsClosed) {
    ComponentJobQueueData& jobs = town.BuildJobs("bakery");
    std::string notes;
    Note(jobs, notes);
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(jobs.AddJob(town.Kind("bread")));
    // One job works and two wait in the slots, so the fourth is refused.
    EXPECT_FALSE(jobs.AddJob(town.Kind("bread")));
    EXPECT_THAT(town.TakeInfo(), HasSubstr("is full"));
    EXPECT_EQ(notes, "ebee");
    // A timer runs to the end of its own job, with those ahead of it included: 3 * 60.
    EXPECT_EQ(jobs.GetJobs().back()->Timer(), 180);
    EXPECT_EQ(jobs.Entity()->CurrentEntityState(), EntityState::PRODUCE);

    notes.clear();
    town.Wait(59);
    // However many seconds a wait takes in, it gives one update.
    EXPECT_EQ(notes, "u");
    notes.clear();
    town.Wait(62);
    // After 59 + 62 = 121 seconds two jobs of 60 have ended. Each is finished, dropped and
    // followed by the next before the single update, and the third has 180 - 121 = 59 left.
    EXPECT_EQ(notes, "fdBfdBu");
    EXPECT_EQ(jobs.GetCurrentJob()->Timer(), 59);
    EXPECT_EQ(town.Names(jobs.GetDrop()), "bread 1, bread 1");

    // Between the load and the first second, a new job still begins where the old ones ended.
    notes.clear();
    town.PassTime(61);
    town.Step(1, 0);
    // It is second 182 and the last bread ended at 180, so a job of one second ended at 181, one
    // second ago.
    EXPECT_EQ(jobs.AddJob(1)->endingTime, Deadline::In(-1));
    town.Wait(0);
    // The timed job makes no "e" when it is added, but its end still raises a drop update.
    EXPECT_EQ(notes, "fdBfd");
    EXPECT_FALSE(jobs.GotJob());
    EXPECT_EQ(jobs.Entity()->CurrentEntityState(), EntityState::NONE);
    EXPECT_EQ(jobs.GetDrop().size(), 3u);  // a job that only measures time leaves nothing

    EXPECT_FALSE(jobs.AddJob(town.Kind("coin")));
    EXPECT_THAT(town.TakeLog(), HasSubstr("receipe for item \"coin\" not found for entity bakery"));
}

TEST_F(ComponentJobQueueTest, KeepsOnlyTheNewestWithoutSlots) {
    ComponentJobQueueData& jobs = town.BuildJobs("stall");
    for (int i = 1; i <= 3; ++i) {
        EXPECT_TRUE(jobs.AddJob(town.Kind("cake"), i));
        // Without slots nothing can wait: a second job is refused while the first one runs.
        EXPECT_FALSE(jobs.AddJob(town.Kind("cake")));
        town.Wait(10);
    }
    // Each result takes the place of the one before, so cake 1 and cake 2 are gone.
    EXPECT_EQ(town.Names(jobs.GetDrop()), "cake 3");
    town.TakeLog();
}

TEST_F(ComponentJobQueueTest, TakesTheBonusBackWhenItIsLate) {
    ComponentJobQueueData& jobs = town.BuildJobs("oven");
    int ends = 0;
    jobs.OnBonusEnd.Add(&jobs, [&] { ++ends; });
    jobs.AddJob(town.Kind("bread"));
    town.Wait(10);
    EXPECT_EQ(town.Names(jobs.GetDrop()), "bread 1, candy 5");
    EXPECT_TRUE(jobs.BonusActive);
    // What was claimed of one bonus isn't missing from the next.
    EXPECT_TRUE(jobs.ClaimDrop(*jobs.GetDrop().back(), {.one = true}));
    jobs.AddJob(town.Kind("bread"));
    town.Wait(10);
    EXPECT_EQ(town.Names(jobs.GetDrop()), "bread 1, candy 4, bread 1, candy 5");
    town.Wait(30);
    // The first bonus goes although just 4 of its 5 were left. The one that was claimed isn't made
    // up from the second bonus, which stays at 5.
    EXPECT_EQ(town.Names(jobs.GetDrop()), "bread 1, bread 1, candy 5");
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(jobs.BonusActive);

    // It stays when it is all there is.
    jobs.ClearDrop();
    jobs.AddJob(town.Kind("bread"));
    town.Wait(10);
    // Takes the bread, the first drop, and leaves the bonus alone in the list.
    jobs.ClaimDrop();
    town.Wait(30);
    EXPECT_EQ(town.Names(jobs.GetDrop()), "candy 5");
}

TEST_F(ComponentJobQueueTest, ClaimsSingleDrops) {
    ComponentJobQueueData& jobs = town.BuildJobs("bakery");
    std::string notes;
    Note(jobs, notes);
    Drop(jobs, {{"bread", 3}, {"axe", 1}, {"bread", 2}});
    notes.clear();
    EXPECT_TRUE(jobs.ClaimDrop(true));
    EXPECT_EQ(town.Names(jobs.GetDrop()), "bread 2, axe 1, bread 2");
    EXPECT_EQ(town.Count("experience"), 4);
    // By type, both drops of bread go in one call: 2 + 2, which makes 5 with the one from before,
    // at 4 experience each.
    EXPECT_TRUE(jobs.ClaimDrop(*jobs.GetDrop().front(), {.byType = true}));
    EXPECT_EQ(town.Names(jobs.GetDrop()), "axe 1");
    EXPECT_EQ(town.Count("bread"), 5);
    EXPECT_EQ(town.Count("experience"), 20);
    // Keeps the drop alive after its claim, so that the queue can be asked for it once more.
    const Shared<EntityDrop> axe = jobs.GetDrop().front();
    EXPECT_TRUE(jobs.ClaimDrop());
    // Four drop updates with four claims: the single bread, the two drops by type and the axe. The
    // list is empty just after the last.
    EXPECT_EQ(notes, "dcdcdcdcC");
    EXPECT_FALSE(jobs.ClaimDrop(*axe, {}));
    EXPECT_FALSE(jobs.ClaimDrop());

    Drop(jobs, {{"bread", 1}});
    const Token veto = jobs.OnTryClaim.Add(&jobs, [](const auto&, bool& isAllowed) { isAllowed = false; });
    EXPECT_FALSE(jobs.ClaimDrop());
    // The listener that forbids single claims doesn't hold back a claim of everything.
    EXPECT_TRUE(jobs.ClaimDropAll());
}

TEST_F(ComponentJobQueueTest, AsksForRoomWhenTheBarnIsFull) {
    ComponentJobQueueData& jobs = town.BuildJobs("bakery");
    town.Give("bread", 28);
    int requests = 0;
    Storage::OnUpgradeRequested.Add(&jobs, [&](const Storage& full) {
        ++requests;
        EXPECT_EQ(&full, &town.Items().GetStorage("barn"));
    });
    Drop(jobs, {{"coin", 1}, {"wood", 5}});
    // The wood doesn't fit: 28 + 5 is more than the 30 that the barn holds.
    EXPECT_FALSE(jobs.ClaimDropAll());
    EXPECT_EQ(std::exchange(requests, 0), 1);
    Drop(jobs, {{"bread", 2}, {"wood", 5}, {"coin", 1}});

    EXPECT_FALSE(jobs.ClaimDropAll());
    EXPECT_EQ(requests, 1);
    // All or nothing: the bread alone would fit, yet nothing has left the list.
    EXPECT_EQ(jobs.GetDrop().size(), 3u);
    EXPECT_TRUE(jobs.ClaimDropAll(false));  // as far as there is room
    // The bread fills the barn to 30. The claim stops at the first drop that doesn't fit and
    // doesn't skip the wood to reach the coin, which needs no room in the barn, as its own claim
    // shows below.
    EXPECT_EQ(town.Names(jobs.GetDrop()), "wood 5, coin 1");
    EXPECT_FALSE(jobs.ClaimDropAll(false));
    EXPECT_FALSE(jobs.ClaimDrop());
    // One more request in all from the three claims since the last count.
    EXPECT_EQ(requests, 2);
    EXPECT_TRUE(jobs.ClaimDrop(*jobs.GetDrop().back(), {}));

    const Storage& barn = town.Items().GetStorage("barn");
    // Leaves room for one more by Size(), while the two drops bring one each.
    town.Give("bread", barn.Size() - barn.CurrentAmount() - 1);
    Drop(jobs, {{"bread", 1}, {"wood", 1}});  // Each would fit without the other.
    EXPECT_TRUE(jobs.ClaimDropAll());
    EXPECT_EQ(barn.CurrentAmount(), barn.MaxCapacity());
    EXPECT_FALSE(jobs.GotDrop());
}

TEST_F(ComponentJobQueueTest, RoundsWhatFactorsAdd) {
    ComponentJobQueueData& jobs = town.BuildJobs("bakery");
    town.Kind("wood")->ExpOnUse = 0.5;
    Drop(jobs, {{"wood", 5}, {"bread", 1}});
    // Halves go to the even number: 7.5 becomes 8 and 2.5 becomes 2. The factor raises the wood
    // but not its experience, which comes from the 5 in the drop: 5 * 0.5 = 2.5.
    EXPECT_TRUE(jobs.ClaimDropAll(true, {{town.Kind("wood"), 1.5f}}));
    EXPECT_EQ(town.Count("wood"), 8);        // 7.5
    EXPECT_EQ(town.Count("experience"), 6);  // 2.5 and 4
}

TEST_F(ComponentJobQueueTest, IsSavedWithItsEntity) {
    ComponentJobQueueData& jobs = town.BuildJobs("bakery");
    // With no jobs, drops or added slots there is nothing to save.
    EXPECT_FALSE(jobs.Serialize());
    jobs.AddJob(town.Kind("cake"));
    jobs.AddJob(town.Kind("bread"));
    jobs.AddSlot();
    // Counts come back whole and at least 1: 2.5 loads as 2 and 0 as 1.
    Drop(jobs, {{"wood", 2.5}, {"coin", 0}});
    town.Reload();
    const ComponentJobQueueData& loaded = town.JobsOf(*town.Registry().GetEntity("bakery"));
    EXPECT_EQ(town.Names(loaded.GetDrop()), "wood 2, coin 1");
    ASSERT_EQ(loaded.GetJobs().size(), 2u);
    EXPECT_EQ(loaded.GetCurrentJob()->AsItem(), town.Kind("cake"));
    EXPECT_EQ(loaded.GetCurrentJob()->Length, 100);
    // The bread waits for the cake: 100 + 60.
    EXPECT_EQ(loaded.GetJobs()[1]->Timer(), 160);
    EXPECT_EQ(loaded.GetQueueSlots(), 3);
    EXPECT_EQ(loaded.Entity()->CurrentEntityState(), EntityState::PRODUCE);
}

TEST_F(ComponentJobQueueTest, MendsSavesOfOtherVersions) {
    ComponentJobQueueData& jobs = town.BuildJobs("bakery");
    // The saved number is held between 2, which the bakery starts with, and 4, the most it can
    // have.
    for (const auto& [saved, slots] : {std::pair{1, 2}, {3, 3}, {200, 4}, {-7, 2}}) {
        jobs.Deserialize(MakeShared<JsonObject>(std::initializer_list<JsonObject::Member>{{"s", saved}}));
        EXPECT_EQ(jobs.GetQueueSlots(), slots) << saved;
    }
    // An item that is no more doesn't keep the others from being claimed.
    jobs.Deserialize(Shared(Json::Read(R"({"dr": [{"i": 999, "c": 2}, {"i": 8, "c": -3}]})").Map()));
    // The first claim does away with the unknown item, the second gives one bread, as the count of
    // -3 was raised to 1.
    EXPECT_TRUE(jobs.ClaimDrop(true));
    EXPECT_TRUE(jobs.ClaimDrop(true));
    EXPECT_FALSE(jobs.GotDrop());
    EXPECT_EQ(town.Count("bread"), 1);
    EXPECT_EQ(town.TakeLog(), "");
}

// A clock that was wrong, or a damaged save.
TEST_F(ComponentJobQueueTest, NeverWorksLongerThanItsJobsTake) {
    ComponentJobQueueData& jobs = town.BuildJobs("bakery");
    jobs.Deserialize(Shared(Json::Read(R"({"jb": [{"i": 8, "t": -9223372036854775808, "l": 60},
        {"i": 8, "t": 9223372036854775807, "l": 60}, {"i": 8, "t": 9223372036854775807, "l": 40}]})")
                                .Map()));
    EXPECT_EQ(jobs.GetJobs()[0]->Timer(), 0);
    // However far off the saved end is, a job can't take longer than its own length and those
    // ahead of it: 60 + 60 here, and 40 more for the third.
    EXPECT_LE(jobs.GetJobs()[1]->Timer(), 120);
    EXPECT_LE(jobs.GetJobs()[2]->Timer(), 160);
    town.Wait(160);
    EXPECT_FALSE(jobs.GotJob());
    EXPECT_EQ(jobs.GetDrop().size(), 3u);
}

TEST_F(ComponentJobQueueTest, HurriesForGems) {
    ComponentJobQueueData& jobs = town.BuildJobs("bakery");
    EXPECT_FALSE(jobs.SpeedUp());
    for (int i = 0; i < 3; ++i) jobs.AddJob(60);
    town.Wait(20);
    EXPECT_FALSE(jobs.SpeedUp());
    town.Give("gem", 3);
    EXPECT_TRUE(jobs.SpeedUp());
    // The 40 seconds that were left cost 2 gems.
    EXPECT_EQ(town.Count("gem"), 1);
    ASSERT_EQ(jobs.GetJobs().size(), 2u);
    // The next job begins now and not when the skipped one would have ended, so the timers are
    // full lengths again.
    EXPECT_EQ(jobs.GetJobs()[0]->Timer(), 60);
    EXPECT_EQ(jobs.GetJobs()[1]->Timer(), 120);

    EXPECT_TRUE(jobs.SpeedUpSeconds(10));
    EXPECT_EQ(jobs.GetJobs()[1]->Timer(), 110);
    // The working job has 50 seconds left. The other 50 are lost and don't shorten the next job,
    // which starts with its full 60.
    EXPECT_TRUE(jobs.SpeedUpSeconds(100));
    ASSERT_EQ(jobs.GetJobs().size(), 1u);
    EXPECT_EQ(jobs.Timer(), 60);
}

TEST_F(ComponentJobQueueTest, SellsSlots) {
    ComponentJobQueueData& jobs = town.BuildJobs("bakery");
    EXPECT_EQ(jobs.SlotPrice(3), 10);
    // A slot has no price until the one before it is bought.
    EXPECT_EQ(jobs.SlotPrice(4), -1);
    town.Give("gem", 15);
    EXPECT_TRUE(jobs.SlotPurchase());
    EXPECT_EQ(jobs.GetQueueSlots(), 3);
    EXPECT_EQ(town.Count("gem"), 5);
    EXPECT_EQ(jobs.SlotPrice(4), 20);
    EXPECT_TRUE(jobs.SlotPurchase());  // sends the player to the bank
    EXPECT_EQ(jobs.GetQueueSlots(), 3);
    // With true the fourth slot is added although the 5 gems left don't cover its price of 20.
    EXPECT_TRUE(jobs.SlotPurchase(true));
    EXPECT_EQ(jobs.SlotPrice(5), -1);
    EXPECT_FALSE(jobs.SlotPurchase());
    // A lower count doesn't take away slots that are already there.
    jobs.SetSlotCount(1);
    EXPECT_EQ(jobs.GetQueueSlots(), 4);
}

#ifdef TOWN_SANITIZED
TEST_F(ComponentJobQueueTest, WorksWithoutMemory) {
    ComponentJobQueueData& jobs = town.BuildJobs("bakery");
    jobs.AddJob(town.Kind("cake"));
    // Lets the first steps allocate what they need before the count starts. The cake takes 100
    // seconds, so no job ends while allocations are counted.
    town.Step(10, 1);
    int seconds = 0;
    jobs.OnProduceUpdate.Add(&jobs, [&] { ++seconds; });
    EXPECT_EQ(CountAllocations([&] { town.Step(5, 1); }), 0);
    EXPECT_EQ(seconds, 5);
}
#endif

TEST_F(ComponentJobQueueTest, KnowsWhoMakesWhat) {
    using Result = ComponentJobQueue::ProduceableResult;
    const auto names = [](const auto& records) {
        std::string all;
        for (const auto& record : records) all += record->Name() + " ";
        return all;
    };
    EXPECT_EQ(names(ComponentJobQueue::GetProducers(town.ID("bread"))), "bakery oven field ");
    EXPECT_EQ(ComponentJobQueue::GetProducer(-1), nullptr);
    EXPECT_EQ(names(ComponentJobQueue::GetProducers(town.ID("plan"))), "");
    EXPECT_EQ(names(ComponentJobQueue::GetUsers(town.ID("plan"))), "oven ");
    EXPECT_EQ(names(ComponentJobQueue::GetProduced(1)), "bread cake ");
    EXPECT_EQ(ExItemDescription::GetParentEntry.Last(nullptr, town.ID("axe"))->Name(), "workshop");

    // Unknown means that no record makes the item, Unavailable that some record does but no such
    // building stands in the town.
    EXPECT_EQ(ComponentJobQueue::IsProduceable(town.Kind("plan")), Result::Unknown);
    EXPECT_EQ(ComponentJobQueue::IsProduceable(town.Kind("bread")), Result::Unavailable);
    EntityBase& oven = town.Make("oven");
    EXPECT_EQ(ComponentJobQueue::IsProduceable(town.Kind("bread")), Result::Available);
    oven.Destroy();
    EXPECT_EQ(ComponentJobQueue::IsProduceable(town.Kind("bread")), Result::Unavailable);
}

}  // namespace
}  // namespace Tolvar::SDK
