/*
 * Tests how a bakery's goods are laid out on a table, claimed singly or collected at once, and how
 * the next producer is chosen. The fixture builds the bakery first; a test then calls AddTable and
 * puts drops into the job data, and Shown reads the places back. The last two tests do without
 * that table: one spawns an animated one from a template, the other compares four bakeries.
 */
#include "entities/production/ItemTableController.h"

#include "engine/animation/StateAnimator.h"
#include "engine/assets/Template.h"
#include "entities/production/ComponentJobQueueDataHelper.h"
#include "entities/production/TestProduction.h"

namespace Tolvar::SDK {
namespace {

class ItemTableTest : public testing::Test, public TestProduction {
protected:
    /// Gives the bakery a table with four places.
    void AddTable(const std::string& fields) {
        // The view is inactive while places and controller are added, so the controller has its
        // four places and its fields before it is switched on.
        SceneObject& view = *bakery.ViewGameObject();
        view.SetActive(false);
        for (int i = 0; i < 4; ++i) SceneObject::Create("place", &view).Add<TableItem>();
        table = &view.Add<ItemTableController>();
        Fill(*table, fields);
        view.SetActive(true);
    }

    std::string Shown() const {
        std::string names;
        for (const Ref<TableItem>& place : table->Icons())
            names += place->Drop() ? place->Drop()->AsItem()->Name()[0] : '-';
        return names;
    }

    void Finish3BreadAnd2Cakes() {
        JobsOf(bakery).SetDrop({MakeShared<EntityDrop>(ID("bread"), 3), MakeShared<EntityDrop>(ID("cake"), 2)});
    }

    EntityProducer& bakery = Build("bakery");
    Ref<ItemTableController> table;
};

TEST_F(ItemTableTest, AClaimFreesItsPlaceForAUnitThatHadNone) {
    AddTable(R"({"SplitDrop": true})");
    Finish3BreadAnd2Cakes();
    // Split, the units are b, b, b, c, c, and the second cake finds no place. Claiming the first
    // bread lets that cake into place 0, so the others stay where they are.
    EXPECT_EQ(Shown(), "bbbc");
    EXPECT_TRUE(table->Icons()[0]->TryClaim());
    EXPECT_EQ(Count("bread"), 1);
    EXPECT_EQ(Shown(), "cbbc");

    // Give adds without a check, so 100 wood overfill the barn with its room for 30, and the claim
    // is refused.
    Give("wood", 100);
    EXPECT_FALSE(table->Icons()[1]->TryClaim());
    EXPECT_EQ(Shown(), "cbbc");
}

TEST_F(ItemTableTest, CollectingEverythingClearsTheTable) {
    AddTable("{}");
    Finish3BreadAnd2Cakes();
    EXPECT_EQ(Shown(), "bc--");
    // These shared pointers keep the drops alive, so the table has to be cleared by the collection
    // and not just because its drops have expired.
    const std::vector<Shared<EntityDrop>> keptAlive = JobsOf(bakery).GetDrop();
    ASSERT_TRUE(bakery.TryCollect());
    EXPECT_EQ(Shown(), "----");
}

TEST_F(ItemTableTest, AGrowingJobKeepsItsPlaceButCannotBeClaimed) {
    AddTable(R"({"UseGrowthAnimation": true})");
    JobsOf(bakery).AddJob(10, ID("wood"), 1);
    Finish3BreadAnd2Cakes();
    EXPECT_EQ(Shown(), "wbc-");
    EXPECT_FALSE(table->Icons()[0]->TryClaim());
    Wait(10);
    EXPECT_EQ(Shown(), "wbc-");
    EXPECT_TRUE(table->Icons()[0]->TryClaim());
}

TEST_F(ItemTableTest, AnAnimatedTableShowsTheStagesAndThenTheCount) {
    Write("stages.json", R"({"type": "StateMachine", "layers": [{"states": [
        {"name": "empty"}, {"name": "full"}, {"name": "first"}, {"name": "second"}, {"name": "third"}]}]})");
    Write("table.json", R"({"object": {"components": [{"type": "StateAnimator", "key": "anim", "machine": "stages"},
        {"type": "ItemTableAnimated", "Anims": "#anim", "StageAnimations": ["first", "second", "third"],
         "DropCountAnimations": ["empty", "full"]}]}})");
    SceneObject& object = Assets::Get<Template>("table")->Spawn();
    object.Find<ItemTableAnimated>()->Init(bakery, bakery.EntityData());
    JobsOf(bakery).AddJob(90, ID("bread"), 2);
    // The waits add up to 0, 31, 61 and 90 seconds. The three stages share the 90 second job, 30
    // seconds each, and once it is done the count animations take over.
    for (const auto& [seconds, state] : {std::pair{0, "first"}, {31, "second"}, {30, "third"}, {29, "full"}}) {
        Wait(seconds);
        EXPECT_EQ(object.Find<StateAnimator>()->Current().name, state);
    }
    while (object.Find<ItemTableAnimated>()->TryClaim()) Step();
    EXPECT_EQ(Count("bread"), 2);
    EXPECT_EQ(object.Find<StateAnimator>()->Current().name, "empty");
}

TEST(NextProducer, PrefersTheSameProductThenTheNextIdThenTheLowest) {
    TestProduction town;
    std::vector<Ref<EntityBase>> bakeries;
    for (const char* product : {"cake", "bread", "cake", ""}) {
        bakeries.emplace_back(&town.Build("bakery"));
        if (*product != 0) town.JobsOf(*bakeries.back()).AddJob(60, town.ID(product), 1);
    }
    using Helper = ComponentJobQueueDataHelper;
    EXPECT_EQ(Helper::GetNextByCategory(bakeries[0], true, town.ID("cake")), bakeries[2]);
    // Nobody else bakes bread and a bakery is not its own successor, so the search goes on to cake
    // and takes its first maker.
    EXPECT_EQ(Helper::GetNextByCategory(bakeries[1], true, town.ID("bread")), bakeries[0]);
    EXPECT_EQ(Helper::GetNext(bakeries, true, town.ID("cake") + 1), bakeries[1]);
    // The axe is an ingredient in the bakery's cake recipe, which does not count as making it.
    EXPECT_FALSE(Helper::GetNextByCategory(bakeries[0], true, town.ID("axe"))) << "no bakery makes tools";
}

}  // namespace

}  // namespace Tolvar::SDK
