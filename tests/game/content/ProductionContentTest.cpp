/*
 * Compares the shipped recipes with the items they use and make and with the shop that sells their
 * producers. Some tests start from an item and ask ComponentJobQueue for its producer, others
 * start from an entity record and walk its RecipeList. Together they keep levels in step, so that
 * a producer, its recipe and the components are open when the player needs them, and they keep
 * profits within bounds.
 */
#include "entities/base/EntityData.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/shop/ComponentShop.h"
#include "game/content/TestShippedContent.h"
#include "items/records/ItemDatabase.h"

namespace Tolvar::SDK {
namespace {

class ProductionContent : public testing::Test {
protected:
    TestShippedContent test;
};

TEST_F(ProductionContent, AllThatGrowsOrIsMadeHasAProducer) {
    for (const char* category : {"crops", "products"}) {
        for (const auto& item : ItemDatabase::Instance()->GetByCategory(Database::GetCategoryHash(category))) {
            EXPECT_TRUE(ComponentJobQueue::GetProducer(item->ID())) << item->Name();
        }
    }
}

// Hints send the player to an item's first producer in the order of the files. That must not be the island's mine.
TEST_F(ProductionContent, TheFirstProducerOfAnItemIsOnSaleWhenTheItemOpens) {
    for (const Ref<ItemData>& item : ItemDatabase::Instance()->Entries()) {
        const Ref<EntityData> producer = ComponentJobQueue::GetProducer(item->ID());
        // Items that nothing produces are passed over here; for crops and products the test above
        // reports them.
        if (!producer || item->Level() == 0) continue;
        SCOPED_TRACE(producer->Name() + ": " + item->Name());
        // For an item of level 5 the producer must be on sale from a level between 1 and 5. A
        // minimum level of 0 or less fails as well.
        EXPECT_THAT(producer->GetData<ComponentShopData>()->GetMinLevel(),
                    testing::AllOf(testing::Ge(1), testing::Le(item->Level())));
        // The producer alone isn't enough, as each recipe has a level of its own: a mill sold from
        // level 3 doesn't help with an item of level 5 if its recipe opens at 6.
        EXPECT_LE(ExComponentJobQueue::GetRecipe(producer, item)->Level, item->Level());
    }
}

// The panel shows the recipes up to the first locked one.
TEST_F(ProductionContent, RecipesAreListedInTheOrderOfTheirLevels) {
    for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
        // Starts again for each record. Equal levels may follow each other: 1, 3, 3, 5 passes,
        // while 1, 4, 3 fails at the last one.
        int lastLevel = 0;
        for (const Shared<ItemCraftData>& recipe : record->GetData<ComponentJobQueueData>()->RecipeList) {
            EXPECT_GE(recipe->Level, lastLevel) << record->AssetId() << ": " << recipe->Item.data->Name()
                                                << " stands behind a recipe of a higher level";
            lastLevel = recipe->Level;
        }
    }
}

TEST_F(ProductionContent, WorkPaysAndCanBeDoneWhenItIsOffered) {
    for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
        for (const Shared<ItemCraftData>& recipe : record->GetData<ComponentJobQueueData>()->RecipeList) {
            SCOPED_TRACE(record->Name() + ": " + recipe->Item.data->Name());
            if (recipe->Components.empty()) continue;  // houses just do it
            double price = 0;
            for (const ItemLight& component : recipe->Components) {
                price += component.data->BasicPrice * component.count;
                // A component that opens later than the recipe would leave the player with work
                // that can't be started.
                EXPECT_LE(component.data->Level(), recipe->Level);
            }
            // Two components at 3 and one at 5 cost 11; a product worth 20 then leaves 9. With a
            // time of 60 that's 9 a minute and passes, with 30 it's 18 and fails. A time of 0
            // fails too, as the quotient is infinite.
            const double profit = recipe->Item.data->BasicPrice * recipe->Item.count - price;
            EXPECT_GT(profit, 0);
            EXPECT_LE(profit / recipe->Time * 60, 15) << "nothing else would be worth the time";
            EXPECT_GE(recipe->Level, recipe->Item.data->Level());
            EXPECT_GE(recipe->Level, record->GetData<ComponentShopData>()->GetMinLevel());
        }
    }
}

}  // namespace
}  // namespace Tolvar::SDK
