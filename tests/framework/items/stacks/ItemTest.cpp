/*
 * Checks stacks of items, each an ID with a count: how they are saved, added, compared and merged
 * in lists. It also covers the two forms in which designers write them as text, ItemLight with a
 * fixed count and ItemDynamic with a formula. AsItems turns both into plain stacks, and the
 * formulas get their arguments at that point.
 */
#include "items/stacks/Item.h"

#include "core/data/JSONHelper.h"
#include "core/TestCore.h"
#include "engine/types/Fields.h"
#include "items/stacks/ItemDynamic.h"
#include "items/stacks/ItemLight.h"
#include "items/TestItems.h"

namespace Tolvar::SDK {
namespace {

class ItemTest : public testing::Test {
protected:
    TestCore core;
    TestItems items;
};

TEST_F(ItemTest, SavesItsIdAndCount) {
    EXPECT_EQ(Json::Write(Item(7, 12.5).Serialize()), R"({"n":7,"c":"12.5"})");
    EXPECT_EQ(Json::Write(Item(900, 5).Serialize()), R"({"n":900,"c":"5"})");

    struct Case {
        const char* saved;
        int id;
        double count;
    };
    // Counts are written as text but read as text or as numbers. An ID or a count that cannot be
    // read becomes -1 or 0 instead of an error.
    for (const Case& c : {Case{R"({"n": 5, "c": "2.5"})", 5, 2.5}, Case{R"({"n": 900, "c": 2.5})", 900, 2.5},
                          Case{R"({"n": "wood", "c": "much"})", -1, 0}, Case{"{}", -1, 0}}) {
        SCOPED_TRACE(c.saved);
        const Item item(JsonObject::FromJson(c.saved));
        EXPECT_EQ(item.ID(), c.id);
        EXPECT_EQ(item.Count(), c.count);
    }
}

TEST_F(ItemTest, WithoutARecordItIsNothing) {
    const Item unknown(900, 3);
    EXPECT_FALSE(unknown.Data());
    EXPECT_FALSE(unknown.Icon());
    EXPECT_EQ(unknown.Weight(), 0);
    EXPECT_EQ(unknown.ToString(), "NULL (900) x3");
    // A clone does not keep an ID that has no record.
    EXPECT_EQ(unknown.Clone()->ID(), Item::NoID);
    // Stacks without a record are equal to each other, whatever their IDs and counts.
    EXPECT_EQ(unknown, Item(901, 5));
    EXPECT_NE(unknown, *items.Some("wood", 3));
}

TEST_F(ItemTest, AddsOnlyItsOwnKind) {
    Item wood(items.Record("wood"), 5);
    wood += Item(items.Record("wood"), 2.5);
    wood -= Item(items.Record("wood"), 1);
    EXPECT_EQ(wood.Count(), 6.5);
    // Only the whole part of the counts is compared: 6.5 and 6.99 both count as 6.
    EXPECT_TRUE(wood.IsIdentical(Item(wood.ID(), 6.99)));
    EXPECT_FALSE(wood.IsIdentical(Item(wood.ID(), 7)));
    // Empties the log, so that the check below sees just the two refusals.
    core.TakeLog();
    wood += *items.Some("bread", 1);
    wood -= *items.Some("bread", 1);
    EXPECT_EQ(wood.Count(), 6.5);
    EXPECT_EQ(core.TakeLog(), "Can't add bread to wood\nCan't remove bread from wood");
}

TEST_F(ItemTest, ListsMergeAndGrow) {
    ItemList list;
    const ItemList added{items.Some("wood", 5), items.Some("bread", 2), items.Some("wood", 3)};
    AddItemsToListWithoutDuplicates(added, list);
    EXPECT_EQ(Names(list), "wood x8, bread x2");
    // The list holds stacks of its own. If it shared them, merging the 3 would have raised this
    // one to 8.
    EXPECT_EQ(added[0]->Count(), 5);

    // The factor is added to 1, so 0.5 turns 8 into 12. With true the result is a copy and the
    // list stays as it is; with false the list itself grows.
    EXPECT_EQ(Names(BoostItems(list, 0.5f, true)), "wood x12, bread x3");
    // A negative factor changes nothing; it does not shrink the stacks.
    EXPECT_EQ(Names(BoostItems(list, -1, true)), "wood x8, bread x2");
    EXPECT_EQ(Names(list), "wood x8, bread x2");
    BoostItems(list, 1, false);
    EXPECT_EQ(Names(list), "wood x16, bread x4");
}

struct Offer final : Counted {
    static void Describe(TypeBuilder<Offer>& type) {
        type.Field("price", &Offer::price).Field("rewards", &Offer::rewards);
    }
    std::vector<ItemLight> price;
    std::vector<ItemDynamic> rewards;
};

TEST_F(ItemTest, DesignersWriteItemsAsTexts) {
    Type::Of<Offer>();  // describes it
    Offer offer;
    items.Fill(offer,
               R"({"price": ["items#wood 5", "items#axe"], "rewards": ["items#coin 50 + L * 10", "items#gem"]})");
    EXPECT_EQ(Names(ItemLight::AsItems(offer.price)), "wood x5, axe x1");
    // 50 + 3 * 10 = 80. A text without a count stands for one piece, and the 1 is spelled out when
    // it is written back.
    EXPECT_EQ(Names(ItemDynamic::AsItems(offer.rewards, std::array{Expression::Arg{"L", 3}})), "coin x80, gem x1");
    EXPECT_TRUE(offer.rewards[0].GotArgument("L"));
    FieldContext context;
    EXPECT_EQ(Json::Write(WriteFields(offer, context)),
              R"({"price":["items#wood 5","items#axe 1"],"rewards":["items#coin 50 + L * 10","items#gem 1"]})");

    core.TakeLog();
    // Each bad entry is reported with its index, and one mistake does not keep the later ones from
    // being found.
    items.Fill(offer, R"({"price": ["items#wool 5", "items#wood many", 5]})");
    EXPECT_THAT(core.TakeLog(), testing::AllOf(testing::HasSubstr("price[0]: expected a ItemData"),
                                               testing::HasSubstr("price[1]: expected a number"),
                                               testing::HasSubstr("price[2]: expected an item and its count")));
}

TEST_F(ItemTest, FormulasGiveWholeNumbers) {
    // Halves go to the even neighbour, so 1.5 and 2.5 both give 2.
    for (const auto& [value, count] : {std::pair{0.5, 0}, {1.5, 2}, {2.5, 2}, {-2.5, -2}, {2.6, 3}}) {
        EXPECT_EQ((ItemDynamic{items.Record("wood"), "X"}.GetCount({{"X", value}})), count) << value;
    }
}

}  // namespace
}  // namespace Tolvar::SDK
