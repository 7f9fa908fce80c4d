/*
 * Plays the money box through its whole life on a simulated clock and store: it fills, is bought
 * or runs out, cools down, and starts again. Each test builds a TestOffers from JSON, fills the
 * box through gem gains, finished tasks or TryAddCurrency, and then moves time with Wait, or with
 * Restart to cross a save and load as well. Purchases stay open until store.Answer is called, so a
 * test can let deadlines pass in between. The last test checks that the button, windows and
 * indicator follow the same state.
 */
#include "core/facades/TestAds.h"
#include "engine/animation/StateAnimator.h"
#include "gui/sliders/UIMultistageItem.h"
#include "gui/videos/UIVideoButton.h"
#include "items/payment/GamePricing.h"
#include "items/tasks/Tasks.h"
#include "offers/moneybox/MoneyBox.h"
#include "offers/moneybox/UIMoneyBox.h"
#include "offers/moneybox/UIMoneyBoxButton.h"
#include "offers/TestOffers.h"
#include "progression/stages/Tutorial.h"

namespace Tolvar::SDK {

namespace {

// Has to equal the itemId in the settings below, or additions made with it would not reach the
// box.
constexpr int BoxGem = 1;

/// A box that is bought from 20 gems on, holds 100, lasts 1000 seconds when full and then cools down for 500.
std::string MoneyBoxJson(const std::string& fields = R"("useWithdrawal": false)") {
    // Doubled braces are literal ones for fmt; {0} takes the spending filter and {1} the extra
    // fields of the component.
    return fmt::format(
        R"({{"name": "box", "components": [{{"type": "MoneyBox", "restartTime": 1000, "cooldownTime": 500, {1},
        "settings": [
            {{"bundle": "box", "spendingFilter": {0}, "itemId": 1, "initCount": 10, "minCount": 20, "maxCount": 100,
              "rewards": [{{"stageCount": 50, "items": ["items#coin 10"]}}, {{"stageCount": 100, "items": ["items#wood 2"]}}]}}
        ]}}]}})",
        TestOffers::Anybody, fields);
}

TEST(MoneyBox, PaysTheSavingsAndTheReachedStagesAndThenCoolsDown) {
    TestOffers test(MoneyBoxJson());
    MoneyBox::Purchase();
    EXPECT_TRUE(test.store.open.empty()) << "10 gems are below the minimum";

    test.Own("gem", 45);  // Gains of the currency fill the box.
    MoneyBox::Purchase();
    test.store.Answer(PurchaseResult::Cancelled);
    // The initial 10 and the 45 gained make 55, and a cancelled purchase leaves them in the box
    // for the next attempt.
    EXPECT_EQ(MoneyBox::CurrentCount(), 55);

    MoneyBox::Purchase();
    test.store.Answer();
    // Raises the buy event a second time for a purchase that has already been paid out.
    GoodsController::CallBuyEvent("box");
    EXPECT_EQ(test.Count("gem"), 45 + 55) << "neither the cancelled purchase nor the repeated answer pays";
    // The bundle itself holds 5 coins and the stage at 50 adds 10. With 55 gems the stage at 100
    // isn't reached, so there is no wood.
    EXPECT_EQ(test.Count("coin"), 5 + 10);
    EXPECT_EQ(test.Count("wood"), 0);

    // The cooldown of 500 starts with the purchase and goes on over the restart: at 499 there is
    // no box yet, and one second later a new one starts with its initial 10.
    test.Restart(499);
    EXPECT_FALSE(MoneyBox::IsInitialized());
    test.Wait(1);
    EXPECT_EQ(MoneyBox::CurrentCount(), 10);
}

TEST(MoneyBox, KeepsItsDeadlineOverARestartAndCoolsDownFromIt) {
    TestOffers test(MoneyBoxJson());
    // 10 + 95 would be 105, but the count stops at the maximum of 100. Filling the box starts its
    // 1000 seconds, so the expected deadline is taken right here.
    MoneyBox::TryAddCurrency(BoxGem, 95);
    const Deadline deadline = Deadline::In(1000);
    EXPECT_EQ(MoneyBox::CurrentCount(), 100);
    EXPECT_FALSE(MoneyBox::TryAddCurrency(BoxGem, 1));
    // Setting the clock back must not move the deadline. Only the 999 seconds that follow count,
    // which leaves the box filled for one more second.
    test.Wait(-5000);
    test.Restart(999);
    EXPECT_EQ(MoneyBox::EndTime(), deadline);
    EXPECT_TRUE(MoneyBox::IsFilled());

    // 999 + 200 seconds pass the 1000, so the box has run out during the restart. Its cooldown is
    // counted from the deadline and not from the moment of loading, and a box that wasn't bought
    // pays no gems.
    test.Restart(200);
    EXPECT_FALSE(MoneyBox::IsInitialized());
    EXPECT_EQ(MoneyBox::EndTime(), deadline + 500);
    EXPECT_EQ(test.Count("gem"), 0);

    test.Restart(-5000);
    test.Wait(500);
    EXPECT_TRUE(MoneyBox::IsInitialized()) << "a clock that is set back doesn't prolong the cooldown";
}

TEST(MoneyBox, PaysALatePurchaseOnceAndLeavesTheNextBoxAlone) {
    TestOffers test(MoneyBoxJson());
    MoneyBox::TryAddCurrency(BoxGem, 90);
    // The purchase stays unanswered while the box runs out after 1000 seconds and the cooldown of
    // 500 ends, so the answer below meets a new box.
    MoneyBox::Purchase();
    test.Wait(1000);
    test.Restart(500);
    ASSERT_TRUE(MoneyBox::IsInitialized());

    const Ref<PlayerItems>& items = PlayerItems::Current();
    std::vector<DisplayType> displays;
    // Records how each item change is displayed, because the late payment has to be visible
    // without the box's own button.
    items->ItemUpdatedEventEnd.Add(items.Get(), [&](const ItemChange& change) { displays.push_back(change.display); });
    test.store.Answer();
    EXPECT_THAT(displays, testing::Contains(DisplayType::Normal));
    EXPECT_THAT(displays, testing::Not(testing::Contains(DisplayType::Hidden))) << "no button would show them";
    // The full 100 gems and the wood of the stage at 100 belong to the old box. The new box stays
    // at 10, although gained gems normally fill it.
    EXPECT_EQ(test.Count("gem"), 100);
    EXPECT_EQ(test.Count("wood"), 2);
    EXPECT_EQ(MoneyBox::CurrentCount(), 10);
    // Another load must not pay again, and the settled order must be gone from the save.
    test.Restart();
    EXPECT_EQ(test.Count("gem"), 100);
    EXPECT_THAT(test.Save().at("cdt"), testing::Not(testing::HasSubstr("orders")));
}

TEST(MoneyBox, FindsTheVariantOfAnOlderSaveByItsBundle) {
    TestOffers test(MoneyBoxJson());
    MoneyBox::TryAddCurrency(BoxGem, 30);
    ProfileDictionary saved = test.Save();
    std::string& text = saved.at("cdt");
    const size_t name = text.find(R"("sn":"box")");
    // Stops here if the save has no such entry, since replacing at npos would throw.
    ASSERT_NE(name, std::string::npos) << text;
    // Takes the name out of the save and puts an index in its place; the size of the literal
    // includes its terminating zero, hence the minus one. The count of 10 + 30 survives only if
    // the variant is still recognised.
    text.replace(name, std::size(R"("sn":"box")") - 1, R"("sid":0)");
    test.Get().Unload();
    test.Load(std::move(saved));
    EXPECT_EQ(MoneyBox::CurrentCount(), 40);
}

TEST(MoneyBox, RunsItsVariantsFromTheLastAndOneTimeVariantsOnce) {
    // The second variant has no spendingFilter and must never be chosen. The last one is marked
    // oneTimeShow and may appear in the first round only.
    TestOffers test(
        fmt::format(R"({{"components": [{{"type": "MoneyBox", "restartTime": 1, "cooldownTime": 1, "settings": [
        {{"bundle": "a", "spendingFilter": {0}, "itemId": 1, "maxCount": 5, "fillMultiplier": 1.5}},
        {{"bundle": "box", "itemId": 1, "maxCount": 5}},
        {{"bundle": "b", "spendingFilter": {0}, "itemId": 1, "maxCount": 3}},
        {{"bundle": "c", "spendingFilter": {0}, "itemId": 1, "maxCount": 3, "oneTimeShow": true}}]}}]}})",
                    TestOffers::Anybody));
    std::string order;
    for (int i = 0; i < 5; ++i) {
        order += MoneyBox::GoodBundle()->GetID();
        // Adding 3 fills the variants with a maximum of 3. For "a" the multiplier makes it 4.5,
        // which has to count as the full 5, or the box would never run out and "b" could not
        // follow.
        MoneyBox::TryAddCurrency(BoxGem, 3);
        // One second ends the full box and the next one, spent in the restart, ends its cooldown.
        test.Wait(1);
        test.Restart(1);
    }
    EXPECT_EQ(order, "cbaba");
}

TEST(MoneyBox, FillsFromTasksOnlyOnceUnlocked) {
    // The fields are an argument of the format call and not part of its pattern, so their braces
    // stay single.
    TestOffers test(
        MoneyBoxJson(R"("initBeforeUnlocked": false, "conditions": {"type": "UnlockConditionLevel", "requiredLevel": 3},
        "tasks": [{"taskCategory": "requests"}, {"taskId": 1, "currencyExpression": "TC + L"}])"));
    SceneObject::Create("pricing").Add<GamePricing>();
    // Generators 0 and 1 share the category "requests", while 2 has none and therefore matches no
    // rule of the box.
    test.AddDatabase("tasks", R"({"type": "TaskDatabase", "records": {
        "requests/": {"settings": {"category": "requests"}, "orders": {"id": 0}, "cargo": {"id": 1}}, "other": {"id": 2}}})");
    // Reports a finished quest directly to Tasks; OwnerID names the generator, by which the box
    // looks up its rule.
    const auto complete = [&](int generator) {
        const auto task = MakeShared<QuestInfo>();
        task->OwnerID = generator;
        task->Tasks.push_back(MakeShared<QuestTask>(*test.Some("cake", 1)));
        Tasks::Current()->CallQuestComplete(task);
    };
    complete(0);
    EXPECT_FALSE(MoneyBox::IsInitialized());
    // At level 3 the condition is met, and the reload then brings up a box with its initial 10.
    test.Get().SetLevel(3);
    test.Reload();
    complete(0);
    EXPECT_EQ(MoneyBox::CurrentCount(), 10 + 20);
    complete(1);
    complete(2);
    // For id 1 the formula TC + L gives 1 + 3 = 4 at level 3. Generator 2 adds nothing.
    EXPECT_EQ(MoneyBox::CurrentCount(), 10 + 20 + 4) << "the rule for an id wins over the one for its category";

    // A tutorial action can fill the box too: 34 + 6 = 40.
    test.Write("lesson.json", R"({"object": {"components": [{"type": "Tutorial", "SavegameKey": "box"}], "children": [
        {"components": [{"type": "TutorialActionMoneyBoxAddCurrency", "itemId": 1, "count": 6}]}]}})");
    Assets::Get<Template>("lesson")->Spawn().Find<Tutorial>()->Begin();
    test.Step(3);
    EXPECT_EQ(MoneyBox::CurrentCount(), 40);
}

TEST(MoneyBox, ItsButtonAndWindowsFollowIt) {
    TestOffers test(MoneyBoxJson(R"("useWithdrawal": true, "isFixedWithdrawal": true, "maxWithdrawal": 60)") + R"(,
        {"name": "button", "components": [{"type": "Label", "key": "timer"}, {"type": "UIMoneyBoxButton", "timer": "#timer"}]},
        {"components": [{"type": "DropAnimator"}]},
        {"name": "lamp", "components": [{"type": "StateAnimator", "key": "lamp"}, {"type": "MoneyBoxIndicator", "animator": "#lamp"}]},
        {"name": "info", "components": [{"type": "Label", "key": "info"}, {"type": "UIMoneyBoxInfo", "infoText": "#info"}]},
        {"name": "window", "components": [{"type": "Button", "key": "buy"}, {"type": "UITimeSlider", "key": "time"},
            {"type": "UIMoneyBox", "currencyIcon": "#savings", "priceText": "#price", "descriptionText": "#words",
             "purchaseButton": "#buy", "withdrawButton": "#video", "countSlider": "#bar", "timeSlider": "#time", "rewardList": "#list"}],
         "children": [)" +
                    TestOffers::Labels({"price", "words"}) + R"(
            {"name": "video", "components": [{"type": "UIVideoButton", "key": "video"}]},
            {"name": "savings", "components": [{"type": "Label", "key": "count"}, {"type": "IconPrefab", "key": "savings", "Text": "#count"}]},
            {"name": "list", "components": [{"type": "GUIList", "key": "list", "prefab": "card"}]},
            {"name": "bar", "components": [{"type": "GUIList", "key": "marks", "prefab": "#mark"},
                                           {"type": "UIMultistageSlider", "key": "bar", "delimiterList": "#marks"}]},
            {"active": false, "components": [{"type": "Rect"}, {"type": "UIMultistageItem", "key": "mark"}]}]})");
    test.Write(
        "lamp.json",
        R"({"type": "StateMachine", "parameters": [{"name": "Filled"}], "layers": [{"states": [{"name": "on"}]}]})");
    auto& lamp = test.Part<StateAnimator>("lamp");
    lamp.SetMachine(Assets::Get<StateMachine>("lamp"));
    TestAds& ads = TestAds::Install();
    auto& window = test.Part<UIMoneyBox>("window");
    auto& button = test.Part<UIMoneyBoxButton>("button");
    using enum UIMoneyBoxButton::ButtonMode;
    // The initial 10 is below the minimum of 20, yet the info window can already be opened.
    EXPECT_EQ(button.Mode(), Unreached);
    EXPECT_TRUE(test.Part<UIMoneyBoxInfo>("info").Open());
    test.Part<UIMoneyBoxInfo>("info").Close();

    MoneyBox::TryAddCurrency(BoxGem, 45.7);
    test.Wait(3);
    ASSERT_TRUE(window.IsOpened());
    EXPECT_EQ(button.Mode(), Reached);
    // The parameter is set as soon as the minimum is reached; 55.7 of 100 is far from full.
    EXPECT_TRUE(lamp.GetBool("Filled"));
    EXPECT_EQ(test.Cards("window/list"), "coin 15") << "the stage's coins and the bundle's are merged";
    std::vector<double> marks;
    for (const auto& mark : test.Part<GUIList>("window/bar").Items<UIMultistageItem>()) marks.push_back(mark->Value());
    // The minimum and the maximum come first, then the stage at 50. The stage at 100 falls on the
    // maximum and gets no second mark.
    EXPECT_THAT(marks, testing::ElementsAre(20, 100, 50));

    test.Part<UIVideoButton>("window/video").RunVideo();
    ads.Finish();
    // The video pays out what lies above the initial 10: 45.7, which is rounded to 46.
    EXPECT_EQ(test.Count("gem"), 46);
    EXPECT_EQ(test.Text("window/savings"), "10") << "the withdrawn gems must not flow back in";
    EXPECT_FALSE(lamp.GetBool("Filled"));
    EXPECT_FALSE(test.IsShown("window/video"));

    MoneyBox::TryAddCurrency(BoxGem, 90);
    EXPECT_EQ(button.Mode(), Filled);
    // Of the 1000 seconds 599 are left, which already counts as the last phase.
    test.Wait(401);
    EXPECT_EQ(button.Mode(), LastSeconds);
    test.Wait(599);
    EXPECT_FALSE(test.IsShown("button") || window.IsOpened() || lamp.GetBool("Filled"));
    EXPECT_FALSE(test.Part<UIMoneyBoxInfo>("info").Open());
    // First the cooldown of 500 has to end, then the interface gets a few seconds to show the new
    // box.
    test.Wait(500);
    test.Wait(3);
    EXPECT_TRUE(test.IsShown("button") && window.IsOpened());
    MoneyBox::TryAddCurrency(BoxGem, 30);
    test.Wait(4);
    // The player closes the window while the box holds 40, so only its becoming full can bring the
    // window back.
    window.Close();
    test.Wait(4);
    MoneyBox::TryAddCurrency(BoxGem, 100);
    test.Wait(4);
    EXPECT_TRUE(window.IsOpened()) << "a full box shows itself";
}

}  // namespace

}  // namespace Tolvar::SDK
