/*
 * Tests item cards and their variants for buying, badges, custom looks and data binding. A card is
 * filled from JSON that names shared icon and text parts, then given an item through Init or a
 * data context, and its label, colour and mode are read back. Some forms of Init tie the text to
 * the inventory and others fix it, so several tests change owned counts afterwards. Taps end in
 * hints, which the tests catch and whose purchase action they run themselves.
 */
#include "itemgui/widgets/ItemPrefab.h"

#include "entities/production/ItemCraftData.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/windows/GUIController.h"
#include "hud/display/PeopleIndicator.h"
#include "itemgui/TestItemGui.h"
#include "itemgui/widgets/BadgeItemPrefab.h"
#include "itemgui/widgets/BuyItemPrefab.h"
#include "itemgui/widgets/ItemBindings.h"
#include "itemgui/widgets/ItemPrefabCustom.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {
namespace {

class ItemPrefabTest : public testing::Test, public TestItemGui {
protected:
    // The extra JSON is pasted in before the closing brace, so it has to begin with a comma.
    template<class T = ItemPrefab>
    T& AddCard(const std::string& more = "") {
        T& card = Add<T>(R"({"Image": "#icon", "Text": "#text")" + more + "}");
        card.GetObject().SetActive(true);
        return card;
    }

    Image& icon = Part<Image>("#icon");
    Label& text = Part<Label>("#text");
};

TEST_F(ItemPrefabTest, ShowsWhatIsThereOfWhatIsNeeded) {
    ItemPrefab& card = AddCard();
    struct Case {
        double needed, owned;
        const char* label;
        bool isEnough;
    };
    // With 150 needed, an owned count of 40 is shown and one of 60 is left out. The colour doesn't
    // follow the text: it tells whether the need is met.
    for (const Case& c : {Case{150, 40, "40/150", false}, {150, 60, "150", false}, {10, 10, "10/10", true}}) {
        card.Init(Record("bread"), c.needed, c.owned);
        EXPECT_EQ(text.Text(), c.label);
        EXPECT_EQ(text.GetColor(), c.isEnough ? FontColorSettings::GoodColor() : FontColorSettings::BadColor());
    }
}

TEST_F(ItemPrefabTest, CountsFollowTheInventory) {
    ItemPrefab& card = AddCard();
    card.Init(Some("bread", 3), ItemPrefab::Counts::OfNeeded);
    // This is the card's own state and not that of its object. The text still follows the
    // inventory, and the update must not make the card active again.
    card.SetActive(false);
    Own("bread", 3);
    EXPECT_EQ(text.Text(), "3/3");
    EXPECT_FALSE(card.IsActive());

    card.Init(Record("bread"), "new");
    // A text given by the caller cuts the tie to the inventory, so a new count must not overwrite
    // it.
    Own("bread", 4);
    EXPECT_EQ(text.Text(), "new");

    card.Init(Some("bread", 5), ItemPrefab::Counts::OfNeeded);
    // A hidden object misses the change and keeps 4/5. It catches up when it is shown again.
    card.GetObject().SetActive(false);
    Own("bread", 5);
    EXPECT_EQ(text.Text(), "4/5");
    card.GetObject().SetActive(true);
    EXPECT_EQ(text.Text(), "5/5");
}

TEST_F(ItemPrefabTest, ShowsAnyKindOfData) {
    ItemPrefab& card = AddCard(R"(, "mask": "{0} of {1}")");
    card.Init(Record("bread"), std::vector<std::string>{"a", "b"});
    EXPECT_EQ(text.Text(), "a of b");
    card.Init(Shared<Item>());
    // A null item shows a question mark, whereas a record without a count, as for the cake below,
    // clears the text.
    EXPECT_EQ(text.Text(), "?");
    card.SetDataContext(Some("bread", 12));
    EXPECT_EQ(text.Text(), "12");
    EXPECT_EQ(card.Entry(), Record("bread"));
    card.SetDataContext(Record("cake"));
    EXPECT_EQ(text.Text(), "");
    EXPECT_EQ(card.EntryID(), 10);
}

TEST_F(ItemPrefabTest, ATapTellsMore) {
    ItemPrefab& card = AddCard(R"(, "isPurchasable": true)");
    std::vector<HintData> hints;
    GUIController::CallHint.Add(&card, [&](const Ref<SceneObject>&, const HintData& hint) { hints.push_back(hint); });
    PointerEvent tap;

    card.Init(Some("coin", 5));
    // Neither a coin nor an inactive card gives a hint. The next Init makes the card active again.
    card.OnPointerClick(tap);
    card.Init(Some("bread", 5), ItemPrefab::Counts::OfNeeded);
    card.SetActive(false);
    card.OnPointerClick(tap);
    EXPECT_TRUE(hints.empty());

    Own("bread", 3);
    card.Init(Some("bread", 5), ItemPrefab::Counts::OfNeeded);
    card.OnPointerClick(tap);
    ASSERT_EQ(hints.size(), 1u);
    EXPECT_EQ(hints[0].buttons.size(), 1u);
    // Two of the 5 loaves are missing and cost one gem each. The purchase action takes the 2 gems
    // and adds the loaves.
    EXPECT_EQ(Names(hints[0].purchasePrice), "gem x2");
    Own("gem", 2);
    hints[0].purchaseAction();
    EXPECT_EQ(Items().ItemCount("bread"), 5);
    EXPECT_EQ(Items().ItemCount("gem"), 0);

    // While the UI is restricted the hint still comes, but without a button or a price.
    GameCamera::Block(&card, Restrictions::UI);
    card.Init(Some("bread", 9), ItemPrefab::Counts::OfNeeded);
    card.OnPointerClick(tap);
    ASSERT_EQ(hints.size(), 2u);
    EXPECT_TRUE(hints[1].buttons.empty());
    EXPECT_TRUE(hints[1].purchasePrice.empty());

    int taps = 0;
    // A listener of its own takes the tap over, so the number of hints stays at 2.
    card.OnTapCustom.Add(&card, [&] { ++taps; });
    card.OnPointerClick(tap);
    EXPECT_EQ(taps, 1);
    EXPECT_EQ(hints.size(), 2u);
    // The restriction isn't held by the card alone, so it is lifted here before other tests run.
    GameCamera::ClearRestrictions();
    hints.clear();
}

TEST_F(ItemPrefabTest, BuysWhatIsLacking) {
    Part<Label>("#price");
    auto& modes = Part<ModeSwitcher>("#modes");
    Fill(modes, R"({"ModeObjects": [{}, {}, {}]})");
    BuyItemPrefab& card = AddCard<BuyItemPrefab>(R"(, "modes": "#modes", "Price": "#price")");
    using Mode = BuyItemPrefab::ItemMode;
    const auto mode = [&] { return static_cast<Mode>(modes.Mode()); };

    // Currency gets a mode of its own and isn't offered for purchase with itself.
    card.Init(Some("gem", 5), {}, nullptr);
    EXPECT_EQ(mode(), Mode::Currency);

    int bought = 0;
    Own("bread", 3);
    Own("gem", 10);
    card.Init(Some("bread", 5), Action<>(&card, [&] { ++bought; }), nullptr, "test");
    EXPECT_EQ(mode(), Mode::TaskNotComplete);
    // The price covers the 2 missing loaves and not all 5. Buying them runs the action once and
    // turns the card to complete.
    EXPECT_EQ(static_cast<Label*>(parts["#price"])->Text(), "2");
    card.BuyItem();
    EXPECT_EQ(bought, 1);
    EXPECT_EQ(text.Text(), "5/5");
    EXPECT_EQ(mode(), Mode::TaskComplete);
}

TEST_F(ItemPrefabTest, CustomCardsHaveWholeCountsAndLooksByName) {
    auto& modes = Part<ModeSwitcher>("#modes");
    Fill(modes, R"({"ModeObjects": [{"ModeName": "plain"}, {"ModeName": "gold"}]})");
    auto& card = AddCard<ItemPrefabCustom>(R"(, "modeSwitcher": "#modes", "showIfMoreThanOneItem": true)");
    card.Init(Some("bread", 1), "gold");
    // A single item shows no count because of showIfMoreThanOneItem. Large counts are written out
    // in full, and an unknown mode name falls back to the first mode.
    EXPECT_EQ(card.ItemText(), "");
    EXPECT_EQ(modes.Mode(), 1);
    card.Init(Some("bread", 1234567), "unknown");
    EXPECT_EQ(card.ItemText(), "1234567");
    EXPECT_EQ(modes.Mode(), 0);
}

TEST_F(ItemPrefabTest, KeepsAGivenCountWhenShownAgain) {
    ItemPrefab& card = AddCard();
    card.Init(Record("bread"), 5.0, 2.0);
    card.GetObject().SetActive(false);
    card.GetObject().SetActive(true);
    // The inventory holds no bread here, so a card that asked it again when shown would read 0/5.
    EXPECT_EQ(text.Text(), "2/5");
}

TEST_F(ItemPrefabTest, AReusedCardLosesItsBadge) {
    const Label& badge = Part<Label>("#badge-text");
    // The badge is named as an object, while Part registers the label on it, so the object needs
    // an entry of its own.
    parts["#badge"] = &badge.GetObject();
    auto& card = AddCard<BadgeItemPrefab>(R"(, "badge": "#badge")");
    card.SetBadge("x2");
    EXPECT_EQ(badge.Text(), "x2");
    EXPECT_TRUE(badge.GetObject().IsActive());
    card.Init(Record("bread"), 3, 1);
    EXPECT_FALSE(badge.GetObject().IsActive());
}

TEST_F(ItemPrefabTest, ABoundRecipeIsEmptiedWhenItsCardGetsNone) {
    const auto recipe = MakeShared<ItemCraftData>(Record("wood"));
    recipe->Time = 30;
    auto& card = Part<BDItemCraftData>("#recipe");
    card.Init(recipe);
    EXPECT_EQ(card.GetItemData(), Record("wood"));
    // Just the time was set by hand; the level of 3 comes with a recipe made for wood.
    EXPECT_EQ(card.Level.Value(), 3);
    EXPECT_EQ(card.Time.Value(), 30);
    // Empty data must clear the bound values too, or a reused card would show the last recipe's
    // time.
    card.SetDataContext({});
    EXPECT_FALSE(card.GetItemData());
    EXPECT_EQ(card.Time.Value(), 0);
}

TEST_F(ItemPrefabTest, WorkersAreShownAgainstThePopulationAndInRedWhileTheyPulse) {
    auto& workers = Add<WorkPeopleIndicator>(R"({"label": "#text", "icon": "#icon"})");
    workers.GetObject().SetActive(true);
    workers.SetValue(12);
    // The second number is the population, which is 0 in this test.
    EXPECT_EQ(text.Text(), "12/0");
    workers.Pulse();
    EXPECT_EQ(text.GetColor(), FontColorSettings::BadColor());
}

TEST_F(ItemPrefabTest, ABoundCardShowsItsNullModeOnlyWhileThereIsNoItem) {
    Write("row.json",
          R"({"object": {"components": [{"type": "BDItemPrefab", "key": "row"}], "children": [{"components": [
        {"type": "Rect"}, {"type": "Label", "key": "text"},
        {"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{"ModeName": "full"}, {"ModeName": "empty"}]},
        {"type": "ItemPrefabCustom", "Text": "#text", "modeSwitcher": "#modes"},
        {"type": "BindItem", "owner": "#row", "path": "Item", "nullMode": "empty"}]}]}})");
    SceneObject& row = Assets::Get<Template>("row")->Spawn({.parent = &root});
    const ModeSwitcher& modes = *row.FindBelow<ModeSwitcher>();
    EXPECT_EQ(modes.Mode(), 1);
    row.Find<BDItemPrefab>()->Item.SetValue(Some("wood", 7));
    EXPECT_EQ(modes.Mode(), 0);
    EXPECT_EQ(row.FindBelow<Label>()->Text(), "7");
    row.Find<BDItemPrefab>()->Item.SetValue(nullptr);
    EXPECT_EQ(modes.Mode(), 1);
}

TEST_F(ItemPrefabTest, ACardBoundToItsOwnItemIsReportedInsteadOfRecursing) {
    // With no owner given, the binding finds the Item of the card on its own object. Setting it
    // would trigger the binding again without end, so this is logged.
    Write("card.json", R"({"object": {"components": [
        {"type": "Rect"}, {"type": "ItemPrefabCustom"}, {"type": "BindItem", "path": "Item", "nullMode": "empty"}]}})");
    Assets::Get<Template>("card")->Spawn({.parent = &root});
    EXPECT_THAT(TakeLog(), testing::HasSubstr("is bound to its own card"));
}

}  // namespace
}  // namespace Tolvar::SDK
