/*
 * Tests the rule that a farm gives a seed for nothing when the player has none left anywhere. Two
 * fields share one stock, and the tests move the last wood from stock to growing, to ready and to
 * gone. It counts as spent just when it is in none of these places, and then the other field may
 * plant it without any in stock.
 */
#include "entities/production/EntityFarm.h"

#include "entities/production/TestProduction.h"

namespace Tolvar::SDK {
namespace {

class EntityFarmTest : public testing::Test {
protected:
    EntityFarmTest() {
        const Ref<ItemDatabase> items = ItemDatabase::Instance();
        TestItems::Fill(*items, R"({"tags": ["food", "sweet", "tool", "common", "rare", "epic", "Seeds"]})");
        // The tag list must be filled first, since the mask of a tag is looked up in it. The wood
        // keeps the tags it has.
        town.Kind("wood")->TagMask |= items->TagMask({"Seeds"});
    }

    TestProduction town;
};

TEST_F(EntityFarmTest, GivesTheLastSeedForNothing) {
    auto& field = town.Build<EntityFarm>("field");
    auto& other = town.Build<EntityFarm>("field");
    const Ref<ItemCraftData> wood = field.Jobs()->RecipeList[0], bread = field.Jobs()->RecipeList[1];
    EXPECT_TRUE(EntityFarm::IsSeedCraft(*wood));
    EXPECT_FALSE(EntityFarm::IsSeedCraft(*bread));
    EXPECT_FALSE(EntityFarm::IsAllSpent(town.Kind("bread")));
    EXPECT_FALSE(field.CanStart(bread));

    town.Give("wood", 1);
    EXPECT_TRUE(EntityFarm::IsLastSeed(Item(town.ID("wood"), 1)));
    EXPECT_TRUE(field.StartJob(wood));
    EXPECT_EQ(town.Count("wood"), 0);
    // It grows, and waits to be collected: it isn't spent.
    EXPECT_FALSE(other.CanStart(wood));
    town.Wait(10);
    EXPECT_FALSE(other.CanStart(wood));
    field.Jobs()->ClearDrop();
    EXPECT_TRUE(EntityFarm::IsAllSpent(town.Kind("wood")));
    EXPECT_TRUE(other.StartJob(wood));
    EXPECT_TRUE(other.IsWorking());

    // One that waits for its turn will grow.
    other.Jobs()->ClearJobs();
    // Started with true, the bread needs no components, and the wood then has to wait behind it.
    EXPECT_TRUE(field.StartJob(bread, true));
    EXPECT_TRUE(field.StartJob(wood));
    EXPECT_FALSE(other.CanStart(wood));
}

}  // namespace
}  // namespace Tolvar::SDK
