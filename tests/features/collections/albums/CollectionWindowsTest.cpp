/*
 * Checks the collection widgets against a museum built from JSON: the window with its bonus bar
 * and reward box, the notice and icon that react to completable collections, and the card that
 * sells a missing piece. A test describes the widgets it needs as JSON, fetches them by name,
 * changes the player's stock with Own and reads the bound values back. Own sets a count, it
 * doesn't add to one. Animations, notices and closing windows need Step before they show, so the
 * order of Own, Step and the checks matters.
 */
#include "collections/albums/CollectionHooks.h"
#include "collections/albums/CollectionWidgets.h"
#include "collections/albums/UIPlayerItemsCollections.h"
#include "collections/TestMuseum.h"
#include "core/facades/TestStatistics.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/windows/GUIController.h"
#include "itemgui/lootboxes/UIBoxReward.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {

namespace {

// One completion earns a gem and the fourth earns ten more. The gap of three between the
// thresholds gives the fraction on the bar in the first test.
constexpr const char* TwoBonuses = R"("rewards": [{"completedCount": 1, "rewards": ["items#gem 1"]},
                                                  {"completedCount": 4, "rewards": ["items#gem 10"]}])";

TEST(CollectionsWindow, ShowsOneCategoryWithItsRowsAndItsBar) {
    TestMuseum test(TwoBonuses, R"(
        {"name": "reward", "components": [{"type": "UICollectionsReward", "settings": "NoCloseallOnOpen"}]},
        {"name": "museum", "components": [{"type": "UIPlayerItemsCollections"},
            {"type": "GUIList", "prefab": "#row"}, {"type": "BindGUIList", "path": "Collections"}], "children": [
            {"active": false, "components": [{"type": "UIItemCollectionsView", "key": "row", "requests": "#goals",
                                              "rewards": "#prizes", "useSorting": true}], "children": [
                {"name": "goals", "components": [{"type": "GUIList", "key": "goals", "prefab": "#piece"}]},
                {"components": [{"type": "GUIList", "key": "prizes", "prefab": "#piece"}]}]},
            {"active": false, "components": [{"type": "ItemCollectionDataView", "key": "piece"}]}]})");
    auto& window = test.Part<UIPlayerItemsCollections>("museum");
    // With the axe held, tools lacks nothing while lunch lacks three pieces, so sorting must put
    // tools first although lunch has the lower id.
    test.Own("axe", 1);
    window.Open();
    // The forest category holds one collection and home holds two, so a count of 1 means that the
    // window opened on forest and has to move on.
    if (window.Collections.Count() == 1) window.NextCategory();
    ASSERT_EQ(window.Collections.Count(), 2);
    EXPECT_EQ(window.Collections[0]->Data().Name(), "tools") << "it lacks fewer items";

    test.GatherLunch();
    const auto row = test.Part<GUIList>("museum").Items<UIItemCollectionsView>().at(0);
    // Lunch can be completed now and takes the first row. Its pieces don't follow the order of the
    // data, which lists the cake before the bread.
    EXPECT_EQ(row->GetObject().Child("goals")->Find<GUIList>()->Items<ItemPrefab>().at(0)->Entry()->Name(), "bread");
    // Value() fetches the bound callable and the second pair of parentheses runs it. This first
    // completion pays the 10 coins of lunch and the gem of the first bonus.
    row->TryTakeReward.Value()();
    EXPECT_EQ(test.Count("gem"), 1);
    EXPECT_EQ(Names(test.Part<UICollectionsReward>("reward").RewardsList.Elements()), "coin x10");
    EXPECT_DOUBLE_EQ(window.GiftsCountStaged.Value(), 2);
    test.Tools().TryComplete();
    // The bar stood at 2 with the threshold 1 reached. The next threshold, 4, is three completions
    // further, so at 2 units for a bonus this second completion adds 2/3.
    EXPECT_DOUBLE_EQ(window.GiftsCountStaged.Value(), 2 + 2.0 / 3);

    window.PrevCategory();
    EXPECT_EQ(window.Collections[0]->Data().Name(), "timber");
    EXPECT_EQ(window.GiftsCountStaged.Value(), 0) << "the bar counts only its own category";
}

TEST(CollectionsWindow, HoldsTheAnnouncementBackUntilTheBonusIsTakenFromItsBox) {
    TestMuseum test(R"("rewards": [{"completedCount": 1}, {"completedCount": 4}])",
                    R"({"name": "museum", "components": [
        {"type": "UIPlayerItemsCollections", "boxReward": "#box"}, {"type": "GUIList", "key": "list"},
        {"type": "StateAnimator", "key": "lid"}, {"type": "ClipPlayer", "key": "clips"}], "children": [
            {"name": "box", "components": [{"type": "UIBoxReward", "key": "box", "boxAnimation": "#lid",
                                            "windowAnimation": "#clips", "items": "#list"}]}]})");
    int announced = 0;
    EntityCollections::OnCollectionCompleted.Add(&test.Items(), [&] { ++announced; });
    auto& window = test.Part<UIPlayerItemsCollections>("museum");
    window.Open();
    test.GatherLunch();
    test.Lunch().TryComplete();
    // The box takes two taps. The checks at the top of the loop run before both of them, so the
    // first tap alone must neither leave the reward state nor let the announcement out.
    for (int taps = 0; taps < 2; ++taps) {
        ASSERT_EQ(announced, 0);
        ASSERT_EQ(window.State.Value(), UIPlayerItemsCollections::WindowState::Reward);
        PointerEvent tap;
        test.Part<UIBoxReward>("museum/box").OnPointerClick(tap);
        test.Step(64);
    }
    EXPECT_FALSE(window.IsOpened());
    EXPECT_TRUE(test.Museum().Rewards()[0]->IsTaken());
    // The total must still be one after this explicit call, so a held announcement can't go out
    // twice.
    test.Museum().CallOnCollectionCompleted();
    EXPECT_EQ(announced, 1);
}

TEST(CollectionsWindow, TheNoticeAndTheFlightsWaitForOtherWindows) {
    TestMuseum test(TwoBonuses, R"({"name": "other", "components": [{"type": "WindowBase"}]},
        {"components": [{"type": "DropAnimator"}]},
        {"name": "icon", "components": [{"type": "PlayerCollectionsNotify"}, {"type": "StateAnimator", "key": "motion"},
                                        {"type": "CollectionOnGetItems", "animator": "#motion"}]},
        {"name": "notice", "components": [{"type": "UIPlayerCollectionsNotification", "settings": "Secondary",
                                           "waitOtherWindows": true, "checkCountForComplete": true}]})");
    // The machine has no transition out of "refill", so once the trigger has fired the state stays
    // there and can still be read several steps later.
    test.Write("motion.json",
               R"({"type": "StateMachine", "parameters": [{"name": "Refill", "kind": "Trigger"}], "layers": [
        {"states": [{"name": "idle"}, {"name": "refill"}], "transitions": [{"to": "refill", "conditions": [{"parameter": "Refill"}]}]}]})");
    auto& motion = test.Part<StateAnimator>("icon");
    motion.SetMachine(Assets::Get<StateMachine>("motion"));
    auto& notice = test.Part<UIPlayerCollectionsNotification>("notice");
    test.Part<WindowBase>("other").Open();
    test.GatherLunch();
    test.Own("axe", 1);
    test.Step(8);
    // Both must be false here: the open window holds back the notice as well as the animation of
    // the icon. The icon's mode, checked next, doesn't wait.
    EXPECT_FALSE(notice.IsOpened() || motion.Current().name == "refill");
    EXPECT_EQ(test.Part<PlayerCollectionsNotify>("icon").CollectionIconMode.Value(), CollectionStatus::CanBeCompleted);

    test.Part<WindowBase>("other").Close();
    test.Step(8);
    EXPECT_TRUE(notice.IsOpened() && motion.Current().name == "refill");
    // The notice describes tools, which became ready last, while the count also includes lunch.
    EXPECT_EQ(notice.CollectionDescription.Value(), "tools");
    EXPECT_EQ(notice.CollectionsToComplete.Value(), 2);
    // Nothing in the test closes the notice, so after these steps it must have gone by itself.
    test.Step(5, 1);
    EXPECT_FALSE(notice.IsOpened());
}

TEST(CollectionItemPrefab, SellsAMissingPieceOnlyIfItFits) {
    TestMuseum test(TwoBonuses, R"({"name": "card", "components": [
        {"type": "GamePricing", "coinToGems": {"1000": 3}}, {"type": "Image", "key": "twin"},
        {"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{}, {}]},
        {"type": "CollectionItemPrefab", "twin": "#twin", "modes": "#modes", "BuyButton": "#buy"}],
        "children": [{"name": "buy", "components": [{"type": "Button", "key": "buy"}]}]})");
    const RecordedStatistics& statistics = RecordedStatistics::Install();
    std::vector<std::string> events;
    Statistics::AddParametersModifier(StatEvent::EVENT,
                                      StatParametersModifier(&statistics, [&] { events.emplace_back("bought"); }));
    // Answers a dialog at once by running the action of its last element, provided that it is a
    // ButtonDefault. Without this a purchase that asks first would stay pending.
    GUIController::CallDialog.Add(&test.Items(), [](const GUIController::DialogRequest& dialog) {
        if (auto* button = dynamic_cast<GUIController::ButtonDefault*>(dialog.elements.back().Get())) button->Action();
    });
    auto& card = test.Part<CollectionItemPrefab>("card");
    auto& buy = test.Part<Button>("card/buy");
    card.Init(TestItems::Record("cake"), CollectionItemPrefab::Modes::None);
    test.Own("gem", 10);
    // Thirty wood leave no room for the cake, so the click must neither take gems nor send the
    // event, though there are gems to pay with.
    test.Own("wood", 30);
    buy.Click();
    EXPECT_EQ(test.Count("gem"), 10);
    EXPECT_TRUE(events.empty());

    test.Own("wood", 0);
    buy.Click();
    EXPECT_EQ(test.Count("cake"), 1);
    // The expected price comes from GamePricing itself, so this checks that the card charges that
    // price, not how high it is.
    EXPECT_EQ(test.Count("gem"), 10 - GamePricing::ItemPrice(*test.Some("cake", 1)));
    EXPECT_EQ(events.size(), 1u);
    card.Init(TestItems::Record("cake"), CollectionItemPrefab::Modes::Ready);
    EXPECT_FALSE(buy.GetObject().IsActive());
}

}  // namespace

}  // namespace Tolvar::SDK
