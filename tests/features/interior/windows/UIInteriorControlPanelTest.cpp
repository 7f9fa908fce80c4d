#include "interior/windows/UIInteriorControlPanel.h"

#include <gtest/gtest.h>

#include "core/facades/TestAds.h"
#include "interior/TestRooms.h"
#include "interior/windows/InteriorVariants.h"

namespace Tolvar::SDK {
namespace {

/// A control panel without a swipe element. Every stage costs 10 of the player's 25 coins.
struct TestRoomPanel : TestRooms {
    TestRoomPanel() {
        Write("panel.json", R"({"object": {"components": [
            {"type": "UIInteriorControlPanel", "variants": "#variants", "modeSwitcher": "#modes"},
            {"type": "ModeSwitcher", "key": "modes"}, {"type": "GUIList", "key": "list", "prefab": "#look"},
            {"type": "InteriorVariants", "key": "variants", "variantButtonList": "#list"}],
            "children": [{"key": "look", "active": false, "components": [{"type": "Button"}, {"type": "ItemVariantButton"}]}]}})");
        panel = Assets::Get<Template>("panel")->Spawn().Find<UIInteriorControlPanel>();
        variants = panel->Find<InteriorVariants>();
        for (RoomStage& stage : Kitchen().Data()->stages) stage.price = {MakeShared<Item>(Item::CoinID(), 10)};
        PlayerItems::Current()->AddItem(Item::CoinID(), 25);
    }
    void Swipe(const char* stage) {
        panel->Init(Kitchen(), StageOf(stage));
        panel->OnSwap(true);
    }
    void Choose(const char* stage, const char* variant) {
        panel->Init(Kitchen(), StageOf(stage));
        variants->SelectVariant(Kitchen(), StageOf(stage), variant);
        variants->Confirm();
    }

    Ref<UIInteriorControlPanel> panel;
    Ref<InteriorVariants> variants;
};

TEST(UIInteriorControlPanel, TakesEachPriceOnce) {
    TestRoomPanel town;
    town.Swipe("sofa");  // its look arrives after a second
    town.panel->OnSwap(true);
    town.variants->Confirm();
    town.Step(80);
    EXPECT_EQ(town.Coins(), 15);
    EXPECT_EQ(town.Kitchen().GetItemState("sofa"), "v1");

    town.Swipe("junk");
    town.Swipe("floor");
    EXPECT_EQ(town.Coins(), 5);
    EXPECT_EQ(town.Listed(town.Kitchen().GetNextSteps()), "floor ");
}

TEST(UIInteriorControlPanel, TakesNothingIfAllLooksAreLocked) {
    TestRoomPanel town;
    town.Kitchen().Data()->itemGroups[1].lockedVariants.push_back({"v1", IRoom::LockType::video, nullptr});
    town.Swipe("floor");
    EXPECT_EQ(town.Coins(), 25);
    EXPECT_EQ(town.Kitchen().GetItemState("floor"), "v0");
}

TEST(InteriorVariants, RefundsThePriceOfAVideoThatWasClosedEarly) {
    TestRoomPanel town;
    TestAds& ads = TestAds::Install();
    ads.SetLoaded(true);
    town.Choose("floor", "v2");
    EXPECT_EQ(town.Coins(), 15);
    ads.Finish(TestAds::ClosedEarly);
    EXPECT_EQ(town.Coins(), 25);
    EXPECT_EQ(town.Kitchen().GetItemState("floor"), "v0");

    town.variants->Confirm();
    ads.Finish(TestAds::Watched);
    EXPECT_EQ(town.Coins(), 15);
    EXPECT_EQ(town.Kitchen().GetItemState("floor"), "v2");
}

TEST(InteriorVariants, SellsAVideoLookForGemsOnceIfThereIsNoVideo) {
    TestRoomPanel town;
    PlayerItems::Current()->AddItem(Item::GemID(), 10);
    town.Swipe("floor");
    for (const char* variant : {"v2", "v1", "v2"}) {
        town.Choose("floor", variant);
        town.Reload();
        EXPECT_EQ(town.Kitchen().GetItemState("floor"), variant);
        EXPECT_EQ(PlayerItems::Current()->ItemCount(Item::GemID()), 7);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
