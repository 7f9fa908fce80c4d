/*
 * Tests a producer from the player's side: it pays for a job from the stock, works it off in its
 * queue, reports each change by events and hands over what it made. When components are missing,
 * the job is offered and waits until they are there. The bakery serves for most tests, while the
 * workshop and the house show how other kinds differ in when they take jobs and whether they start
 * by themselves.
 */
#include "entities/production/EntityProducer.h"

#include "engine/types/Fields.h"
#include "entities/production/TestProduction.h"
#include "entities/repair/ComponentRepairable.h"

namespace Tolvar::SDK {
namespace {

class EntityProducerTest : public testing::Test {
protected:
    // The result is the producer's own recipe and not a copy, so a change to it holds for later
    // jobs too.
    Ref<ItemCraftData> Recipe(const EntityProducer& producer, const char* item) {
        return producer.Jobs()->GetRecipe(town.Kind(item));
    }

    TestProduction town;
};

TEST_F(EntityProducerTest, TakesTheComponentsOrOffersThem) {
    EntityProducer& bakery = town.Build("bakery");
    const Ref<ItemCraftData> bread = Recipe(bakery, "bread");
    int started = 0;
    bakery.OnStartJob.Add(&bakery, [&] { ++started; });
    Action<> accept;
    Payment::OnConfirmationRequested.Add(&bakery, [&](const Payment::Shortage& shortage) {
        EXPECT_EQ(Names(shortage.items), "wood x1");
        accept = shortage.accept;
    });

    town.Give("wood", 3);
    EXPECT_TRUE(bakery.CanStart(bread));
    EXPECT_TRUE(bakery.StartJob());
    // A bread costs 2 wood: 3 - 2 leaves 1, one too few for the next.
    EXPECT_EQ(town.Count("wood"), 1);
    EXPECT_EQ(started, 1);

    EXPECT_FALSE(bakery.CanStart(bread));
    EXPECT_FALSE(bakery.StartJob());
    EXPECT_FALSE(bakery.StartJob(town.Kind("bread")));
    EXPECT_EQ(started, 1);
    ASSERT_TRUE(accept);
    bread->Time = 5;
    town.Give("wood", 1);
    EXPECT_EQ(bakery.Jobs()->GetJobs().size(), 2u) << "it is paid as soon as nothing is missing";
    // The time was set to 5 after the player chose the job, but the waiting offer keeps the 60
    // seconds from before.
    EXPECT_EQ(bakery.Jobs()->GetJobs().back()->Length, 60) << "as it was when the player chose it";
    accept();
    // The job was already paid and begun when the wood came in, so a late acceptance doesn't start
    // it again.
    EXPECT_EQ(started, 2);

    EXPECT_TRUE(bakery.StartJob(bread, true));
    town.Give("wood", 2);
    EXPECT_FALSE(bakery.StartJob(bread)) << "the queue is full";
    // The full queue is found before anything is paid.
    EXPECT_EQ(town.Count("wood"), 2);

    EXPECT_FALSE(bakery.StartJob(town.Kind("coin")));
    EXPECT_FALSE(bakery.StartJob(Ref<ItemData>()));
    town.TakeLog();
}

TEST_F(EntityProducerTest, GivesBackWhatWasPaidForAJobThatItCanNoLongerTake) {
    EntityProducer& bakery = town.Build("bakery");
    const Ref<ItemCraftData> bread = Recipe(bakery, "bread");
    int started = 0;
    bakery.OnStartJob.Add(&bakery, [&] { ++started; });
    town.Give("wood", 1);
    // One of the two wood is missing, so the job stays open and is paid when the second comes.
    EXPECT_FALSE(bakery.StartJob(bread));
    while (!bakery.Jobs()->IsFull()) bakery.StartJob(bread, true);
    const int before = std::exchange(started, 0);
    town.Give("wood", 1);
    EXPECT_EQ(before, 3);
    EXPECT_EQ(started, 0);
    // Paying took 2 wood, the queue had no place, and both came back.
    EXPECT_EQ(town.Count("wood"), 2);
}

TEST_F(EntityProducerTest, StandsStillWhileItIsBroken) {
    EntityProducer& bakery = town.Build("bakery");
    town.Give("wood", 2);
    // Something repairable counts as broken until it is set to repaired.
    TestItems::Fill(*bakery.RepairableData(), R"({"isRepairable": true})");
    EXPECT_FALSE(bakery.StartJob());
    // The bakery stands in the town, but a broken one doesn't make its items available.
    EXPECT_EQ(ComponentJobQueue::IsProduceable(town.Kind("cake")), ComponentJobQueue::ProduceableResult::Unavailable);
    bakery.RepairableData()->SetRepaired(true);
    EXPECT_TRUE(bakery.StartJob());
}

TEST_F(EntityProducerTest, GivesWhatItMade) {
    EntityProducer& bakery = town.Build("bakery");
    std::string notes;
    const auto add = [&](const char* word) { return [&notes, word] { notes += word; }; };
    EntityProducer::OnStart.Add(&bakery, add("start "));
    EntityProducer::OnReady.Add(&bakery, add("ready "));
    EntityProducer::OnCollect.Add(&bakery, add("collect "));
    EntityProducer::OnIdle.Add(&bakery, add("idle "));
    std::string shown;
    PlayerItems::ItemUpdatedEventEndGlobal.Add(&bakery, [&](const ItemChange& change) {
        shown += fmt::format("{} {} ", Item::Get(change.id)->Name(), change.count);
    });

    EXPECT_TRUE(bakery.IsIdle());
    EXPECT_FALSE(bakery.TryCollect());
    bakery.StartJob(Recipe(bakery, "bread"), true);
    bakery.StartJob(Recipe(bakery, "cake"), true);
    EXPECT_FALSE(bakery.IsIdle());
    EXPECT_FALSE(bakery.DropIsFull());
    town.Wait(60);
    EXPECT_TRUE(bakery.IsReady());
    EXPECT_TRUE(bakery.DropIsFull());
    // The cake makes no "start" when it is queued. Its "start" comes after the bread is ready.
    EXPECT_EQ(notes, "start ready start ");

    notes.clear();
    const Token no = EntityProducer::OnTryCollect.Add(&bakery, [](const auto&) { return false; });
    EXPECT_FALSE(bakery.TryCollect());
    // The first listener still says no: a single yes is enough to collect.
    const Token yes = EntityProducer::OnTryCollect.Add(&bakery, [](const auto&) { return true; });
    EXPECT_TRUE(bakery.TryCollect());
    // Idle is reported after the collection, although the cake is in work and needs its 100
    // seconds.
    EXPECT_EQ(notes, "collect idle ");
    EXPECT_EQ(shown, "bread 1 experience 4 ");
    EXPECT_EQ(town.Count("bread"), 1);

    // Its bubbles are made anew with its view.
    town.Wait(100);
    notes.clear();
    bakery.ViewObjectDestroy();
    bakery.ViewObjectCreate();
    // The cake is still uncollected, so the new view must be told again.
    EXPECT_EQ(notes, "ready ");
}

TEST_F(EntityProducerTest, MayGiveSomethingExtra) {
    EntityProducer& bakery = town.Build("bakery");
    TestItems::Fill(bakery, fmt::format(R"({{"extraDropMode": "Item", "extraDrop": {}}})", town.ID("candy")));
    bakery.Jobs()->SetDrop({MakeShared<EntityDrop>(town.ID("bread"), 1)});
    EXPECT_TRUE(bakery.TryCollect());
    EXPECT_EQ(town.Count("candy"), 1);
}

TEST_F(EntityProducerTest, ABusinessTakesJobsWhileItWorks) {
    EntityProducer& workshop = town.Build("workshop");
    double shown = 0;
    PlayerItems::ItemUpdatedEventEndGlobal.Add(&workshop, [&](const ItemChange& change) { shown += change.count; });
    EXPECT_TRUE(workshop.StartJob());
    // Unlike the bakery, the workshop still counts as idle with one job in work, and no longer
    // with two.
    EXPECT_TRUE(workshop.IsIdle());
    EXPECT_TRUE(workshop.StartJob());
    EXPECT_FALSE(workshop.IsIdle());
    town.Wait(20);
    // Two axes lie ready, and there is still room for more.
    EXPECT_FALSE(workshop.DropIsFull());
    EXPECT_TRUE(workshop.TryCollect());
    EXPECT_EQ(town.Count("axe"), 2);
    // The stock grows at once, while the event for the display comes later, within the half second
    // that follows.
    EXPECT_EQ(shown, 0);
    town.Step(2, 0.25);
    EXPECT_EQ(shown, 2);
}

TEST_F(EntityProducerTest, AHouseGoesOnByItself) {
    // The bread must be there before the house is built, since it takes its first one as soon as
    // it stands.
    town.Give("bread", 2);
    EntityProducer& house = town.Build("house");
    EXPECT_TRUE(house.IsWorking());
    town.Wait(10);
    EXPECT_TRUE(house.TryCollect());
    EXPECT_TRUE(house.IsWorking());
    EXPECT_EQ(town.Count("coin"), 7);
    // Collecting the first round started the second, which took the other bread.
    EXPECT_EQ(town.Count("bread"), 0);
    town.Wait(10);
    EXPECT_TRUE(house.TryCollect());
    EXPECT_FALSE(house.IsWorking());

    // One that is gone no longer takes anything.
    town.Give("bread", 1);
    // Keeps the house in memory after Destroy, so that the event can still be raised for it.
    const Shared gone(&house);
    house.Destroy();
    ComponentRepairable::OnRepaired.Raise(*gone);
    EXPECT_EQ(town.Count("bread"), 1);
}

TEST_F(EntityProducerTest, FindsItsJobsAfterALoad) {
    // Two bakeries are built. The first gets the job, because the object of a call is evaluated
    // before its arguments, and the second just lends its recipe. After the load, FindFirst has to
    // find the one that works.
    town.Build("bakery").StartJob(town.Build("bakery").Jobs()->RecipeList[0], true);
    town.Reload();
    const auto bakery = town.Registry().FindFirst<EntityProducer>();
    EXPECT_TRUE(bakery->IsWorking());
    town.Wait(60);
    EXPECT_TRUE(bakery->TryCollect());
    EXPECT_EQ(town.Count("bread"), 1);
}

}  // namespace
}  // namespace Tolvar::SDK
