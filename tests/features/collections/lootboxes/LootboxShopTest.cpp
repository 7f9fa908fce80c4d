/*
 * Checks the shop list that offers the museum's lootboxes, and the window that shows an opened
 * box. The fixture is itself a museum, so the tests call Own, Count and Museum directly. A
 * purchase goes from the list item's Buy callable to the payment, by items or by a video, and then
 * to the content of the box. The reward window is kept shut unless a test lets it open.
 */
#include "collections/lootboxes/LootboxShop.h"
#include "collections/TestMuseum.h"
#include "core/facades/TestAds.h"
#include "itemgui/lootboxes/LootboxWidgets.h"
#include "items/tasks/TaskDatabase.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

namespace {

using ShopMode = UICollectionLootboxItem::CollectionLootboxMode;

class LootboxShopTest : public testing::Test, public TestMuseum {
protected:
    // The first box lacks canBeBought and must not be listed, so index 0 of the list is the second
    // box of the museum. The last one names lootbox 9, which has no record.
    LootboxShopTest()
        : TestMuseum(R"("lootboxes": [
            {"type": "CollectionLootbox", "lootboxId": 0, "isFree": true, "adsTag": "hidden"},
            {"type": "CollectionLootboxWithSkeleton", "lootboxId": 0, "canBeBought": true, "price": "items#candy 10"},
            {"type": "CollectionLootbox", "lootboxId": 0, "canBeBought": true, "isFree": true, "adsTag": "box"},
            {"type": "CollectionLootbox", "lootboxId": 9, "canBeBought": true, "price": "items#candy 1"}])",
                     R"({"name": "shop", "components": [{"type": "GUIList", "key": "list", "prefab": "#box"},
                {"type": "UIBuyCollectionLootboxProvider", "lootboxesList": "#list"}],
                "children": [{"active": false, "components": [{"type": "UICollectionLootboxItem", "key": "box"}]}]},
            {"name": "window", "components": [{"type": "GUIList", "key": "prizes"}, {"type": "UILootboxReward", "itemList": "#prizes"}],
             "children": [{"name": "stage", "components": [{"type": "BindCollectionLootbox", "path": "Lootbox"}]}]})") {
        // The flag is read when the window asks, not now, so a test can change the answer later by
        // setting mayOpenWindow.
        Part<UILootboxReward>("window").CanOpen.Add(&Items(), [this] { return mayOpenWindow; });
    }

    // Process fills the list anew from the current state, so call this again after changing the
    // data of the boxes.
    std::vector<Ref<UICollectionLootboxItem>> List() const {
        Part<UIBuyCollectionLootboxProvider>("shop").Process();
        return Part<GUIList>("shop").Items<UICollectionLootboxItem>();
    }

    bool mayOpenWindow = false;
};

TEST_F(LootboxShopTest, SellsForItemsAndForVideos) {
    TestAds& ads = TestAds::Install();
    // No candy is held yet. With 11 the same entry becomes payable, and 1 is left after the price
    // of 10.
    EXPECT_EQ(List().at(0)->ShowPriceMode.Value(), ShopMode::CannotPay);
    Own("candy", 11);
    const auto boxes = List();
    ASSERT_EQ(boxes.size(), 3u);
    EXPECT_EQ(boxes[0]->ShowPriceMode.Value(), ShopMode::Pay);
    boxes[0]->Buy.Value()();
    EXPECT_EQ(Count("candy"), 1);
    EXPECT_EQ(Count("coin"), 5);

    EXPECT_EQ(boxes[1]->ShowPriceMode.Value(), ShopMode::Ads);
    // The check at the top of the second round shows that a video closed early gave nothing. The
    // gems come after the watched one.
    for (const TestAds::Outcome outcome : {TestAds::ClosedEarly, TestAds::Watched}) {
        EXPECT_EQ(Count("gem"), 0);
        boxes[1]->Buy.Value()();
        ads.Finish(outcome);
    }
    EXPECT_EQ(Count("gem"), 2);

    // This item has just sold another box, so a Buy callable left over from that box would be
    // noticed here.
    boxes[0]->Init(Museum().Lootboxes().back());
    EXPECT_FALSE(boxes[0]->Buy.Value()) << "a box without a record can't be bought, even in a reused item";
    Fill(Part<UIBuyCollectionLootboxProvider>("shop"), R"({"showCount": 1})");
    EXPECT_EQ(List().size(), 2u);
}

TEST_F(LootboxShopTest, ShowsTheSharesOfTheRewardGroups) {
    TaskData& generator = *TaskDatabase::GetGenerator(0);
    Fill(generator, R"({"RewardList": {"SourceList": [{"Weight": 1}, {"Weight": 1}, {"Weight": 2}]}})");
    // Shares are percentages of the summed weights: 1, 1 and 2 out of 4. When the sum is 0 the
    // list stays empty, as no share can be worked out.
    EXPECT_THAT(List()[0]->DropProbability.Elements(), testing::ElementsAre(25, 25, 50));
    Fill(generator, R"({"RewardList": {"SourceList": [{"Weight": 0}]}})");
    EXPECT_EQ(List()[0]->DropProbability.Count(), 0);
}

TEST_F(LootboxShopTest, TheLootboxWindowShowsTheBoxAndRevealsItsPieces) {
    Write(
        "picture.json",
        R"({"object": {"components": [{"type": "ModeSwitcher", "ModeObjects": [{}, {}]}, {"type": "UILootboxView"}]}})");
    // Moving the first box to another id makes the one with the picture the first that still has
    // lootbox 0.
    Fill(*Museum().Lootboxes()[0], R"({"lootboxId": 7})");
    Fill(*Museum().Lootboxes()[1], R"({"skeletonGraphic": "picture"})");
    mayOpenWindow = true;
    Own("axe", 1);
    UICollectionLootboxItem::TryBuyAndOpen(0);
    SceneObject& stage = *interface->Descendant("window/stage");
    ASSERT_EQ(stage.Children().size(), 1u);
    stage.Find<BindCollectionLootbox>()->PlayOpen();
    EXPECT_EQ(stage.FindBelow<ModeSwitcher>()->Mode(), 1);

    // The axe was there before the box was opened, yet it must stay unknown while the window is
    // up. Closing the window and one step reveal it and clear the stage.
    EXPECT_TRUE(Tools().Known().empty());
    Part<UILootboxReward>("window").CloseForced();
    Step();
    EXPECT_EQ(Tools().Known().size(), 1u);
    EXPECT_TRUE(stage.Children().empty());
}

}  // namespace

}  // namespace Tolvar::SDK
