/*
 * Checks the storage window and the sale window opened from it, both built from one JSON
 * description and found again by their part names. Tests change the inventory, open the window for
 * the barn and read back cards, labels, sliders and mode switchers. Several of them change counts
 * while the window is open, so it has to follow the inventory. Enlarging goes the other way: the
 * window raises a request, and the listener gets an action that pays and extends later.
 */
#include "gui/sliders/UIValueSlider.h"
#include "gui/windows/GUIController.h"
#include "itemgui/storage/UICustomStorage.h"
#include "itemgui/storage/UISaleItem.h"
#include "itemgui/TestItemWindows.h"
#include "player/effects/PlayerEffects.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

// The second and third categories split goods by the food tag, and includeUntagged puts goods
// without a tag, such as wood, in the third. NoCloseallOnOpen lets the sale window open without
// closing the store beneath it.
constexpr const char* Windows = R"(
    {"name": "store", "components": [
        {"type": "UICustomStorage", "storeName": "#name", "extendButton": "#extend", "items": "#items", "tabs": "#tabs",
         "progressBars": ["#bar"], "_limitModeSwitcher": "#limit", "fillSwitcher": "#fill", "bonusSize": "#bonus",
         "Categories": [{"Filters": [{"categoryFilter": ["money"]}]},
                        {"Filters": [{"categoryFilter": ["goods"], "tagInclude": ["food"]}]},
                        {"Filters": [{"categoryFilter": ["goods"], "tagExclude": ["food"], "includeUntagged": true}]}]}],
     "children": [
        {"name": "name", "components": [{"type": "Label", "key": "name"}]},
        {"name": "extend", "components": [{"type": "Button", "key": "extend"}]},
        {"name": "items", "components": [{"type": "GUIList", "key": "items", "prefab": "card"}]},
        {"name": "tabs", "components": [{"type": "GUIList", "key": "tabs", "prefab": "tab"}]},
        {"name": "limit", "components": [{"type": "ModeSwitcher", "key": "limit"}]},
        {"name": "fill", "components": [{"type": "ModeSwitcher", "key": "fill"}]},
        {"name": "bonus", "components": [{"type": "Label", "key": "bonus"}]},
        {"name": "bar", "components": [{"type": "UIValueSlider", "key": "bar"}]}]},
    {"name": "sale", "components": [
        {"type": "UISaleItem", "settings": "NoCloseallOnOpen", "itemImage": "#image", "itemForLoadText": "#count",
         "priceText": "#price", "sellPriceMultiplier": 0.25}],
     "children": [
        {"name": "image", "components": [{"type": "Image", "key": "image"}]},
        {"name": "count", "components": [{"type": "Label", "key": "count"}]},
        {"name": "price", "components": [{"type": "Label", "key": "price"}]}]})";

class StorageWindowsTest : public testing::Test, public TestItemWindows {
protected:
    StorageWindowsTest() : TestItemWindows(Windows, R"({"barn": {"id": 1, "view": "views/house"}})") {}
    static Storage& Barn() { return Items().GetStorage("barn"); }
    UICustomStorage& Window() const { return Part<UICustomStorage>("store"); }
    UISaleItem& Sale() const { return Part<UISaleItem>("sale"); }
    double Fill() const { return Part<UIValueSlider>("store/bar").Value(); }
};

TEST_F(StorageWindowsTest, TheBarnShowsWhatItHoldsByTabs) {
    Own("wood", 5);
    Own("bread", 3);
    Own("cake", 1);
    EXPECT_TRUE(Window().Open(&Make("barn")));
    EXPECT_EQ(Cards("store/items"), "bread 3, cake 1");
    const auto tabs = Part<GUIList>("store/tabs").Items();
    ASSERT_EQ(tabs.size(), 2u) << "money has another place";
    tabs[1]->Find<Button>()->Click();
    EXPECT_EQ(Cards("store/items"), "wood 5");
    // The list is live: when the last wood goes, its card goes too, without the window being
    // opened again.
    Own("wood", 0);
    EXPECT_EQ(Cards("store/items"), "");
    Window().SwitchStorage(0);
    EXPECT_FALSE(Part<GUIList>("store/tabs").GetObject().IsActive());
    // Asking for index 7 leaves the first storage as the target, as index 0 did. The Open below
    // then has to bring the barn back.
    Window().SwitchStorage(7);
    EXPECT_EQ(&UICustomStorage::TargetStorage(), Items().Storages().front().Get());
    Own("cake", 2);
    EXPECT_TRUE(Window().Open(&Make("barn"))) << "it is open already";
    EXPECT_EQ(Cards("store/items"), "bread 3, cake 2");
}

TEST_F(StorageWindowsTest, TheBarnShowsWhetherItIsEmptyOrFull) {
    using enum UICustomStorage::FillMode;
    UICustomStorage::Show(Barn());
    // The barn holds 30 at this level, so 29 is still Stocked and 30 is Full. An overfilled barn
    // with 31 stays Full.
    for (const auto& [bread, mode] : {std::pair{0, Empty}, {29, Stocked}, {30, Full}, {31, Full}}) {
        SCOPED_TRACE(bread);
        Own("bread", bread);
        EXPECT_EQ(Part<ModeSwitcher>("store/fill").Mode(), static_cast<int>(mode));
    }
}

TEST_F(StorageWindowsTest, TheBarRunsFromWhatThePlayerSawLast) {
    Own("wood", 10);
    UICustomStorage::Show(Barn());
    EXPECT_EQ(Fill(), 10);
    Window().Close();
    Own("wood", 14);
    UICustomStorage::Show(Barn());
    // The bar starts from the 10 seen before closing, not from 0 or 14. It is still on its way
    // after 8 steps of 0.05 seconds, or 0.4, and has arrived after 0.9.
    EXPECT_EQ(Fill(), 10);
    Step(8, 0.05);
    EXPECT_GT(Fill(), 10);
    EXPECT_LT(Fill(), 14);
    Step(10, 0.05);
    EXPECT_EQ(Fill(), 14);
}

TEST_F(StorageWindowsTest, EffectsMakeMoreRoom) {
    Write("DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["items", "entities", "effects"]})");
    Write("effects.json", R"({"type": "Tolvar.SDK.EffectDatabase", "records": {
        "none": {"id": 0}, "bigger": {"id": 1, "value": "P"}, "endless": {"id": 2, "value": "P"}}})");
    // Drops the loaded settings so that the next use reads the ones written above, which list the
    // effects.
    Assets::Unload("DataManager");
    TestItems::Fill(Barn(), R"({"bonusSize": {"valueBase": 50}, "bonusEffect": "effects#bigger",
                     "unlimitedEffect": "effects#endless"})");
    Own("wood", 10);
    using enum UICustomStorage::StorageLimitMode;
    // Without an effect the barn holds 30 and the label offers the 20 that the bonus size of 50
    // would add. With the bigger effect the size is 50 and nothing is left to offer. Without a
    // limit the bar stands at 5 of 10, half full, although 10 wood are held.
    struct Case {
        const char* effect;
        UICustomStorage::StorageLimitMode mode;
        const char* more;
        double fill, size;
    };
    for (const Case& c : {Case{"none", Normal, "+20", 10, 30}, Case{"bigger", Bigger, "", 10, 50},
                          Case{"endless", Unlimited, "", 5, 10}}) {
        SCOPED_TRACE(c.effect);
        PlayerEffects::Current()->AddTimedEffect(*EffectDatabase::GetEntryByName(c.effect), 1, 100);
        UICustomStorage::Show(Barn());
        EXPECT_EQ(Part<ModeSwitcher>("store/limit").Mode(), static_cast<int>(c.mode));
        EXPECT_EQ(Text("store/bonus"), c.more);
        EXPECT_EQ(Fill(), c.fill);
        EXPECT_EQ(Part<UIValueSlider>("store/bar").MaxValue(), c.size);
        // Outlasts the effect while the window is open, so the window must go back to Normal by
        // itself. It also keeps one case from leaking into the next.
        PassTime(100);
        Step(10);
        EXPECT_EQ(Part<ModeSwitcher>("store/limit").Mode(), static_cast<int>(Normal));
        Window().Close();
    }
}

TEST_F(StorageWindowsTest, SellsAsManyAsThePlayerLikes) {
    // Rounding is done for each cake and not for the sum: 12.5 becomes 13, so five cost 65, where
    // rounding 62.5 would give 63. The window starts with half of what is owned, rounded down but
    // at least one, so 3 cakes start at 1.
    struct Case {
        const char* name;
        double owned;
        int steps;  // up, or down
        const char *count, *price;
    };
    // A cake is worth 50. Here the player gets a quarter of that, rounded up.
    for (const Case& c : {Case{"half of them", 10, 0, "5/10", "65"}, Case{"the only one", 1, 0, "1/1", "13"},
                          Case{"one of three", 3, 0, "1/3", "13"}, Case{"never none", 4, -5, "1/4", "13"},
                          Case{"never more than there are", 4, 9, "4/4", "52"}}) {
        SCOPED_TRACE(c.name);
        Own("cake", c.owned);
        Own("coin", 0);
        UICustomStorage::Show(Barn());
        Part<GUIList>("store/items")
            .Items<ItemPrefab>()
            .front()
            ->OnTapCustom.Raise(*Part<GUIList>("store/items").Items<ItemPrefab>().front());
        // The count stays between one and what is owned. With 4 cakes it starts at 2, so five
        // steps down stop at 1 and nine steps up stop at 4.
        for (int i = 0; i < std::abs(c.steps); ++i) c.steps > 0 ? Sale().Up() : Sale().Down();
        EXPECT_EQ(Text("sale/count"), c.count);
        EXPECT_EQ(Text("sale/price"), c.price);
        Sale().SaleItem();
        Sale().SaleItem();  // a second tap while the window goes
        // Equal to the price of one sale, so the second SaleItem must not have paid again.
        EXPECT_EQ(std::to_string(static_cast<int>(Count("coin"))), c.price);
        EXPECT_TRUE(Window().IsOpened());
        Window().Close();
    }
}

TEST_F(StorageWindowsTest, NothingIsPaidForWhatIsGone) {
    Own("bread", 4);
    GUIManager::OpenWindow<UISaleItem>()->Init(*TestItems::Record("bread"));
    // Half of the 4 loaves, 2, are chosen when the window opens. With 1 left the sale can't be met
    // and must be dropped whole, not cut down to what remains.
    Own("bread", 1);
    Sale().SaleItem();
    EXPECT_EQ(Count("bread"), 1);
    EXPECT_EQ(Count("coin"), 0);
}

TEST_F(StorageWindowsTest, AsksBeforeItIsEnlarged) {
    GUIController::ExtendStorage extend;
    std::string asked;
    GUIController::OnStorageUpgradeRequested.Add(
        interface.Get(), [&](const GUIController::StorageUpgradeRequest& request) {
            // The action is kept so that the test can call it after the window has closed, as a
            // dialog would.
            asked = request.storage.StorageName() + ": " + Names(request.forAdvert);
            extend = request.extend;
        });
    Own("coin", 3);
    UICustomStorage::Show(Barn());
    Part<Button>("store/extend").Click();
    EXPECT_FALSE(Window().IsOpened());
    // The upgrade costs 10 coins and 2 wood. Coins are short as well, with 3 owned, but forAdvert
    // names just the wood.
    EXPECT_EQ(asked, "barn: wood x2");
    extend(Barn(), nullptr);
    EXPECT_EQ(Barn().Size(), 30) << "it isn't paid for";
    Own("coin", 12);
    Own("wood", 2);
    // The storage raises the same request without its window. Nothing is lacking now, so the list
    // of names is empty, and the action takes 10 of the 12 coins.
    Barn().RequestUpgrade();
    EXPECT_EQ(asked, "barn: ");
    extend(Barn(), nullptr);
    EXPECT_EQ(Barn().Size(), 40);
    EXPECT_EQ(Count("coin"), 2);

    asked.clear();
    Barn().SetStorageLevel(Barn().ActiveSize().MaxLevel());
    Barn().RequestUpgrade();
    EXPECT_EQ(asked, "") << "there is no next level to pay for";
}

}  // namespace
}  // namespace Tolvar::SDK
