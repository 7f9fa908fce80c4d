/*
 * Checks how an entity's shop data picks its price, its limit and its grounds for refusal from a
 * list of packs. Each test builds a town from the records below, sets the level or makes entities,
 * and then asks the record's ComponentShopData, so the answers depend on the state of the town.
 * The town has to exist before ShopOf is called, because that looks the record up through a static
 * function.
 */
#include "entities/shop/ComponentShop.h"

#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

// The last pack of the house has no maxCount, which the tests read back as a maximum of -1,
// meaning no limit.
constexpr const char* Records = R"({
    "house": {"id": 1, "components": {"SHOP": {"packs": [
        {"level": 1, "maxCount": 1, "price": "items#coin 100", "time": 60, "rewards": ["items#experience 5"]},
        {"level": 5, "maxCount": 3, "price": "items#coin 200"},
        {"level": 10, "price": "items#coin 300"}
    ]}}},
    "palace": {"id": 2, "components": {"SHOP": {"packs": [{"level": 20, "parent": "#house", "parentCount": 2}]}}},
    "tree": {"id": 3}
})";

const ComponentShopData& ShopOf(const char* name) { return *TestEntities::Record(name)->GetData<ComponentShopData>(); }

TEST(ComponentShop, OffersMoreWithTheLevel) {
    struct Case {
        int level, owned, price;
        int reasons;
        const char* message;
        int maximum, sellPrice;
    };
    // The number owned selects the pack: at level 5 with one house, the first pack (maxCount 1) is
    // used up, so the next costs 200, while selling gives back the 100 of the pack before. With
    // three owned the limit is reached and the price stays at 200.
    for (const Case& c : {Case{3, 0, 100, 0, "Success", 1, 100}, Case{3, 1, 100, 6, "FailInsufficientLevel", 1, 100},
                          Case{5, 1, 200, 0, "Success", 3, 100}, Case{5, 3, 200, 6, "FailInsufficientLevel", 3, 200},
                          Case{12, 0, 100, 0, "Success", -1, 100}, Case{12, 5, 300, 0, "Success", -1, 300}}) {
        SCOPED_TRACE(fmt::format("{} owned at level {}", c.owned, c.level));
        const TestEntities town(Records);
        town.Get().SetLevel(c.level);
        for (int i = 0; i < c.owned; ++i) town.Make("house");
        const ComponentShopData& shop = ShopOf("house");
        EXPECT_EQ(shop.GetPrice()->Count(), c.price);
        const CanBuyInfo info = shop.CanBuy();
        // The type is a set of flags: 6 is 2 | 4, two reasons at once, of which the message names
        // one.
        EXPECT_EQ(static_cast<int>(info.Type), c.reasons);
        EXPECT_EQ(info.Message, c.message);
        EXPECT_EQ(shop.GetMaximum(), c.maximum);
        EXPECT_EQ(shop.SellPrice()->Count(), c.sellPrice);
    }
}

TEST(ComponentShop, WantsBuiltParents) {
    const TestEntities town(Records);
    EXPECT_EQ(ShopOf("palace").CanBuy().Message, "FailInsufficientLevel");
    town.Get().SetLevel(20);
    town.Make("house");
    // The palace needs two houses, and an unfinished one does not count until SetComplete.
    EntityBase& second = town.Make("house", {}, {.isComplete = false});
    EXPECT_EQ(ShopOf("palace").CanBuy().Message, "FailNeedParent");
    second.SetComplete(true);
    EXPECT_TRUE(ShopOf("palace").CanBuy());
}

TEST(ComponentShop, SellsNothingWithoutAnOffer) {
    const TestEntities town(Records);
    EXPECT_EQ(ShopOf("tree").CanBuy().Message, "FailNotBuyable");
    // Without packs the price is still an object that can be read, with a count of 0.
    EXPECT_EQ(ShopOf("tree").GetPrice()->Count(), 0);
    EXPECT_EQ(ShopOf("tree").GetBuildTime(), 0);
    town.Registry().AddEntityInStorage(*town.Record("tree"));
    EXPECT_TRUE(ShopOf("tree").CanBuy()) << "what was put away may always come back";
}

TEST(ComponentShop, AsksOthers) {
    const TestEntities town(Records);
    ComponentShopData::OnCanBuy.Add(&town.Get(), [](const ComponentShopData::PurchaseCheck& check) {
        check.canBuy = false;
        check.message = "market day";
    });
    const CanBuyInfo info = ShopOf("house").CanBuy();
    EXPECT_EQ(info.Type, CanBuyResult::FailCustom);
    EXPECT_EQ(info.Message, "market day");
    // When a custom refusal meets another reason, the message is that of the other reason.
    EXPECT_EQ(CanBuyInfo(CanBuyResult::FailCustom | CanBuyResult::FailNeedParent).Message, "FailNeedParent");
}

}  // namespace
}  // namespace Tolvar::SDK
