/*
 * Follows customers through their visits: they walk in, wait with a request, leave once it is
 * completed or rejected, and rest before they return. Two limits work together, the places in town
 * and a shared pool of requests from which each arrival takes one. Most tests therefore count
 * requests: the waiting ones and those in the pool must add up to three minus those used, whatever
 * reload, visit or hidden view comes between. Time has to run after each change, because customers
 * need some seconds to come and go.
 */
#include "core/runtime/Clocks.h"
#include "player/profile/PlayerData.h"
#include "town/TestTransport.h"
#include "town/visitors/CustomerSpawner.h"
#include "town/visitors/EntityCustomer.h"

namespace Tolvar::SDK {

namespace {

/// A town with three kinds of customers, two places, and a pool of three requests that refills every 300 seconds.
class TownWithCustomers : public TestTransport {
public:
    TownWithCustomers() {
        Write("customers.json", R"({"object": {"components": [{"type": "CustomerSpawner",
            "PlayerBase": {"WalkPath": [{"Start": "#base", "End": "#base"}]}, "Pathes": [
                {"Unit": "entities#cara", "Path": {"WalkPath": [{"Start": "#road", "End": "#road"}]}},
                {"Unit": "entities#carl", "Path": {"WalkPath": [{"Start": "#road", "End": "#road"}]}},
                {"Unit": "entities#cleo", "Path": {"WalkPath": [{"Start": "#road", "End": "#road"}]}}]}],
            "children": [{"components": [{"type": "UnitPathPosition", "key": "base", "Size": [2, 2]}]},
                {"position": [8, 0, 0], "components": [{"type": "UnitPathPosition", "key": "road", "Size": [2, 2]}]}]}})");
        // The spawner and its paths are in place before the restart, so the customers find them
        // when the town loads. Afterwards two of the three requests are with waiting customers and
        // one is left in the pool.
        spawner = &Assets::Get<Template>("customers")->Spawn();
        Restart();
        RunFor(4);  // Customers may pause on their way in.
    }

    // The list is built anew on each call, so an index may mean another customer once somebody has
    // been served.
    static std::vector<Ref<EntityCustomer>> Waiting() {
        return Registry().FindAll<EntityCustomer>(std::mem_fn(&EntityCustomer::IsWaitingForQuest));
    }
    /// Serves customers until no more come.
    int ServeAll() {
        int served = 0;
        // The ten seconds let the served customer go and the next one arrive. The loop ends only
        // when nobody waits, so it relies on requests that can be completed; a full pool gives 3.
        for (; !Waiting().empty(); RunFor(10)) served += Waiting().front()->TryCompleteQuest() ? 1 : 0;
        return served;
    }

    Ref<SceneObject> spawner;
};

}  // namespace

TEST(EntityCustomer, LeavesAfterTheTradeAndMakesRoomForTheNext) {
    TownWithCustomers town;
    ASSERT_EQ(town.Waiting().size(), 2u);
    // Both are picked before the trade, because the served customer drops out of Waiting() at
    // once.
    const Ref<EntityCustomer> served = town.Waiting()[0], staying = town.Waiting()[1];
    const Shared<QuestInfo> request = staying->Quest();
    served->TryCompleteQuest();
    EXPECT_EQ(served->NextTime(), Deadline::In(75));
    EXPECT_TRUE(staying->IsWaitingForQuest()) << "a change of the pool doesn't call it in again";
    EXPECT_EQ(town.Waiting().size(), 1u);

    town.RunFor(12);
    EXPECT_EQ(served->CurrentEntityState(), EntityState::AWAY);
    EXPECT_FALSE(served->ViewObject());
    EXPECT_EQ(town.Waiting().size(), 2u);
    EXPECT_EQ(staying->Quest(), request);
    // The pool is empty now: of three requests two were out from the start, and the newcomer took
    // the last.
    EXPECT_EQ(CustomerSpawner::CurrentQuestPool(), 0);

    const Deadline nextVisit = served->NextTime();
    town.Restart();
    // The end of the rest serves as a mark to find the served customer again after the restart;
    // exactly one may carry it.
    const auto isResting = [&](const EntityCustomer& customer) { return customer.NextTime() == nextVisit; };
    EXPECT_EQ(town.Registry().FindAll<EntityCustomer>(isResting).size(), 1u);
}

TEST(EntityCustomer, ComesAgainAfterItsRest) {
    TownWithCustomers town;
    // Nine requests are more than the test can use, so only the rest can keep customers away.
    town.Fill(*town.spawner->Find<CustomerSpawner>(), R"({"questPoolSize": "9"})");
    CustomerSpawner::SetCurrentQuestPool(9);
    // The three are served at 0, 10 and 20 seconds. With a rest of 75 seconds the first is free at
    // 75 and the last at 95, so nobody waits at 30, while at 110 all could come and the two places
    // are filled again.
    for (int i = 0; i < 3; ++i) town.Waiting().at(0)->TryCompleteQuest(), town.RunFor(10);
    EXPECT_EQ(town.Waiting().size(), 0u);
    town.RunFor(80);
    EXPECT_EQ(town.Waiting().size(), 2u);
}

TEST(EntityCustomer, NeitherLosesNorGainsRequestsOverALoadInAnyState) {
    TownWithCustomers town;
    town.Restart();
    EXPECT_EQ(town.Waiting().size(), 2u);
    EXPECT_EQ(CustomerSpawner::CurrentQuestPool(), 1);

    town.Waiting()[0]->TryRejectQuest();  // Now one leaves, one waits and one comes.
    // Restarting right here, without running the town first, saves customers that are still on
    // their way. One of three requests was rejected, so two must be left to serve.
    town.Restart();
    town.RunFor(8);
    EXPECT_EQ(Tasks::Current()->ActiveQuests().size(), 2u);
    EXPECT_EQ(town.ServeAll(), 2);
}

TEST(EntityCustomer, GetsANewRequestOnDemandEvenFromAnEmptyPool) {
    TownWithCustomers town;
    town.ServeAll();
    EntityCustomer& customer = town.The<EntityCustomer>();
    // After serving, the customer is put into a plain state with a view by hand, since GiveQuest
    // is to work without a visit. ATTACK is the state in which it waits with its request, and
    // completing that leads back to IDLE.
    customer.StateChange(EntityState::IDLE);
    customer.ViewObjectCreate();
    customer.GiveQuest(nullptr);
    EXPECT_EQ(customer.CurrentEntityState(), EntityState::ATTACK);
    ASSERT_TRUE(customer.IsWaitingForQuest());
    customer.TryCompleteQuest();
    EXPECT_EQ(customer.CurrentEntityState(), EntityState::IDLE);
}

TEST(EntityCustomer, KeepsItsRequestAndPlaceWhileTheTownIsNotShown) {
    TownWithCustomers town;
    const auto waiting = town.Waiting();
    const Shared<QuestInfo> request = waiting[0]->Quest();
    for (const auto& customer : waiting) customer->ViewObjectDestroy();
    town.RunFor(10);
    for (const auto& customer : waiting) customer->ViewObjectCreate();
    town.RunFor(2);
    EXPECT_EQ(town.Waiting(), waiting);
    EXPECT_EQ(waiting[0]->Quest(), request);
    // Two requests were waiting and one was in the pool. Three served means that hiding the town
    // used up none of them.
    EXPECT_EQ(town.ServeAll(), 3);
}

TEST(EntityCustomer, OfAVisitedTownTakesNothingFromThePool) {
    TownWithCustomers town;
    town.Waiting()[0]->TryCompleteQuest();
    // Loads the saved town as that of another player, just when a place is becoming free and a new
    // customer would be due. One request is used, so back at home two must remain.
    town.Finish(Player::Create().LoadProfile(ProfileDictionary(town.Save())));
    town.RunFor(10);
    town.Restart();
    town.RunFor(10);
    EXPECT_EQ(town.ServeAll(), 2);
}

TEST(EntityCustomer, ReadsTheSingleRequestOfAnOldRecordOnlyIfAPlaceIsFree) {
    TownWithCustomers town;
    const Shared<JsonObject> request = town.Waiting()[0]->Quest()->Serialize();
    // Builds a record that holds nothing but a request under "qst" and loads it into an additional
    // customer. Having a request and being counted as active must agree, whether or not it was
    // accepted.
    const auto loadOldRecord = [&] {
        const auto saved = MakeShared<JsonObject>();
        saved->Set("qst", request);
        auto& customer = dynamic_cast<EntityCustomer&>(town.Make("cara"));
        customer.Deserialize(saved);
        EXPECT_EQ(CustomerSpawner::IsActive(customer), static_cast<bool>(customer.Quest()));
        return static_cast<bool>(customer.Quest());
    };
    EXPECT_FALSE(loadOldRecord());
    EXPECT_EQ(Tasks::Current()->ActiveQuests().size(), 2u);
    // Two customers already fill the two places, so the first load drops its request. A third
    // place lets the second load keep it.
    town.Fill(*town.spawner->Find<CustomerSpawner>(), R"({"maxCustomers": 3})");
    EXPECT_TRUE(loadOldRecord());
    EXPECT_EQ(CustomerSpawner::CurrentQuestPool(), 1) << "the old request was never part of the pool";
}

TEST(CustomerSpawner, RefillsByOneForEachCooldownUpToItsSize) {
    struct Case {
        const char* name;
        int seconds, secondsClosed;
        int requests;
    };
    // One request comes for each full 300 seconds: 600 give 2, and 150 closed plus 150 open give
    // 1. 9000 seconds would make 30, but the size stops at 3. Serving adds about half a minute,
    // which is too little to complete another cooldown in any case.
    for (const Case& c :
         {Case{"too early", 200, 0, 0}, Case{"while playing", 300, 0, 1}, Case{"while closed", 0, 600, 2},
          Case{"partly while closed", 150, 150, 1}, Case{"never above the size", 0, 9000, 3}}) {
        SCOPED_TRACE(c.name);
        TownWithCustomers town;
        EXPECT_EQ(town.ServeAll(), 3);
        // Saved before the clock moves on, so that loading it later makes the time between count
        // as time with the game closed.
        const ProfileDictionary saved = town.Save();
        town.PassTime(c.secondsClosed);
        if (c.secondsClosed > 0) town.Load(saved);
        town.PassTime(c.seconds);
        town.RunFor(10);
        EXPECT_EQ(town.ServeAll(), c.requests);
    }
}

TEST(CustomerSpawner, AddsARequestOnALevelUpAndHurriesTheNext) {
    TownWithCustomers town;
    town.ServeAll();
    town.Get().SetLevel(2);
    // A customer may take the new request at once, so the pool and the active ones are added up.
    EXPECT_EQ(CustomerSpawner::CurrentQuestPool() + CustomerSpawner::ActiveCount(), 1);
    EXPECT_EQ(CustomerSpawner::QuestPoolUpdateTime(), Deadline::In(60));
}

TEST(CustomerSpawner, RemovesDuplicatesAndReadsANegativeCountAsZero) {
    TownWithCustomers town;
    town.Put<EntityCustomer>("cara");
    town.Restart();
    EXPECT_EQ(town.Registry().FindAll<EntityCustomer>().size(), 3u);
    EXPECT_NE(town.TakeLog().find("Removing extra NPC of type cara"), std::string::npos);

    town.spawner->SetActive(false);
    const auto section = MakeShared<JsonObject>();
    // The spawner reads this section when it is switched on again, so the count is replaced while
    // it is off.
    section->Set("c", -5);
    PlayerData::Set("cswn", section);
    town.spawner->SetActive(true);
    EXPECT_EQ(CustomerSpawner::CurrentQuestPool(), 0);
}

}  // namespace Tolvar::SDK
