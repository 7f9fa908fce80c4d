/*
 * Checks lookup by tag masks, the order of rarities, the room a change of a count takes, and the
 * texts shown for an item. The fixture sets up the device, the core and the items afresh for each
 * test. Tests that need other data replace a JSON file with items.Write before they read from it.
 */
#include "items/records/ItemDatabase.h"

#include "core/localisation/Language.h"
#include "core/TestCore.h"
#include "engine/device/DeviceStandIn.h"
#include "items/TestItems.h"

namespace Tolvar::SDK {
namespace {

class ItemDatabaseTest : public testing::Test {
protected:
    static std::string Names(const std::vector<Ref<ItemData>>& records) {
        std::string names;
        for (const Ref<ItemData>& record : records) names += (names.empty() ? "" : " ") + record->Name();
        return names;
    }

    DeviceStandIn device;  // provides the language
    TestCore core;
    TestItems items;
};

TEST_F(ItemDatabaseTest, FindsItemsByTheirTags) {
    ItemDatabase& database = *ItemDatabase::Instance();
    EXPECT_EQ(Names(database.GetByTag("food")), "bread cake");
    EXPECT_EQ(Names(database.GetByTag("wet")), "");
    const uint32_t food = database.TagMask({"food"}), sweet = database.TagMask({"sweet", "wet"});
    // A record must have all tags of the first mask, so bread, which is not sweet, drops out. No
    // item has wet, yet adding it to the mask does not empty the result.
    EXPECT_EQ(Names(database.GetByTag(food | sweet)), "cake");
    EXPECT_EQ(Names(database.GetByTag(food, sweet)), "bread");
    // An empty first mask finds nothing, although bread would pass the second one, which excludes
    // records.
    EXPECT_EQ(Names(database.GetByTag(0, sweet)), "");
    EXPECT_EQ(database.GetByTag(1u << 30).size(), database.Entries().size()) << "no tag has this bit";
    EXPECT_THAT(items.Record("cake")->TagList(), testing::ElementsAre("food", "sweet", "epic"));
    EXPECT_TRUE(items.Record("axe")->GotTag("tool"));
    EXPECT_FALSE(items.Record("axe")->GotTag("wet"));
}

TEST_F(ItemDatabaseTest, TellsUnknownTags) {
    items.Write("items.json", R"({"type": "Tolvar.SDK.ItemDatabase", "tags": ["food"],
                                  "records": {"bread": {"id": 1, "tags": ["fod", "food"]}}})");
    // The misspelt tag is logged and skipped, while food, the first tag in the list, still sets
    // bit 0.
    EXPECT_EQ(items.Record("bread")->TagMask, 1u);
    EXPECT_THAT(core.TakeLog(), testing::HasSubstr("items#bread: tags: fod is none"));
}

TEST_F(ItemDatabaseTest, RarityIsAPlaceInARow) {
    EXPECT_EQ(items.Record("bread")->GetRarity(), Rarity(0));
    EXPECT_EQ(items.Record("cake")->GetRarity().RarityName(), "epic");
    EXPECT_LT(items.Record("axe")->GetRarity(), Rarity("epic"));
    // A tag that is no rarity gives the lowest place, and a place past the end gives the last one.
    EXPECT_EQ(Rarity("food"), Rarity(0));
    EXPECT_EQ(Rarity(9).RarityName(), "epic");
}

TEST_F(ItemDatabaseTest, ChangesOfACountTakeRoom) {
    struct Case {
        const char* item;
        double count, added, taken, removed, freed;
    };
    // Wood weighs by the piece. A whole stack of axes weighs 1, so 0 + 4 takes 1, 5 - 2 frees
    // nothing and 5 - 5 gives -1. Coins and plans take no room.
    for (const Case& c : {Case{"wood", 5, 2, 2, 3, -3}, Case{"axe", 0, 4, 1, 0, 0}, Case{"axe", 5, 4, 0, 2, 0},
                          Case{"axe", 5, 0, 0, 5, -1}, Case{"coin", 5, 2, 0, 3, 0}, Case{"plan", 5, 2, 0, 3, 0}}) {
        SCOPED_TRACE(c.item);
        EXPECT_EQ(ItemData::WeightAdd(items.Record(c.item), c.count, c.added), c.taken);
        EXPECT_EQ(ItemData::WeightRemove(items.Record(c.item), c.count, c.removed), c.freed);
    }
    EXPECT_EQ(items.Some("axe", 5)->Weight(), 1);
    EXPECT_EQ(items.Some("wood", 5)->Weight(), 5);
}

TEST_F(ItemDatabaseTest, PricesInGemsAreRoundedUp) { EXPECT_EQ(items.Record("wood")->HardPrice(), 3); }

TEST_F(ItemDatabaseTest, TellsThePlayerAboutAnItem) {
    items.Write("Languages/en.json", R"({"type": "Tolvar.SDK.LocalizationTable", "languageCode": "EN", "tableList": {
        "bread": "Bread", "cake": "Cake", "wood": "Wood",
        "bread_info": "{0} is good.", "yum_wood": "{0}! From the {1}."}})");
    Language::Init();
    using Type = ItemDescription::Type;
    EXPECT_EQ(ExItemDescription::GetDecription(*items.Record("bread"), Type::info).text, "Bread is good.");
    EXPECT_THAT(ExItemDescription::GetDecription(*items.Record("bread"), Type::info_use).text,
                testing::HasSubstr("bread_info_use"));
    // The cake's tag is the pattern yum_{1}. With wood as the parent it becomes the key yum_wood,
    // whose text takes the names of both.
    ExItemDescription::GetParentEntry.Add(nullptr, [](int) { return Ref<DatabaseEntry>(TestItems::Record("wood")); });
    EXPECT_EQ(ExItemDescription::GetDecription(*items.Record("cake"), Type::info).text, "Cake! From the Wood.");
    EXPECT_EQ(ExItemDescription::GetDescriptionTag(*items.Record("cake"), Type::info), "yum_{1}");
}

}  // namespace
}  // namespace Tolvar::SDK
