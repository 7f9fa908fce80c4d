/*
 * Runs the reward windows on top of real lootboxes. Opening a box puts its reward into a window's
 * queue, and the tests then step through the show, close it, double the reward or roll again.
 * TestAds stands in for the video player, so a test decides how a video ends. The letters in
 * collected tell in which order the boxes were handed over, which may differ from the order of
 * opening.
 */
#include "core/facades/TestAds.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/videos/UIVideoButton.h"
#include "itemgui/lootboxes/LootboxWidgets.h"
#include "itemgui/lootboxes/TestLootboxes.h"
#include "itemgui/lootboxes/UIBoxReward.h"
#include "itemgui/lootboxes/UILootbox.h"
#include "itemgui/lootboxes/UILootboxRewardExt.h"

namespace Tolvar::SDK {
namespace {

/// Sells box 0 for 10 candies, or for 3 right after another one.
class CandyLootbox final : public ICollectionLootbox {
public:
    Shared<Item> Price() const override { return TestItems::Some("candy", 10); }
    Shared<Item> PriceReRoll() const override { return TestItems::Some("candy", 3); }
    Ref<Sprite> Icon() const override { return nullptr; }
    int LootboxId() const override { return 0; }
    bool IsAds() const override { return false; }
    std::string AdsTag() const override { return {}; }
    bool CanBeBought() const override { return true; }
    // Another roll can be had for a video as well as for 3 candies, so one box serves both tests.
    bool IsAdsReRoll() const override { return true; }
    std::string AdsReRollTag() const override { return "again"; }
    std::string Description() const override { return {}; }
    bool UseAdditionalDescription() const override { return false; }
    // A re-roll leads back to box 0, whose first premade reward is 5 coins.
    std::vector<int> RerollsID() const override { return {0}; }
};

class LootboxRewardTest : public testing::Test, public TestLootboxes {
protected:
    using Mode = UILootboxReward::Mode;

    // The prize and offer prefabs sit below an inactive object, so they are patterns for the lists
    // and aren't shown themselves.
    LootboxRewardTest()
        : TestLootboxes(R"({"name": "box", "components": [{"type": "UILootboxRewardExt", "itemList": "#list",
                                                           "doubleRewardButton": "#video"}],
            "children": [
                {"name": "list", "components": [{"type": "GUIList", "key": "list", "prefab": "#prize"}]},
                {"name": "video", "components": [{"type": "UIVideoButton", "key": "video"}]},
                {"name": "offers", "components": [{"type": "GUIList", "prefab": "#offer"},
                                                  {"type": "UILootboxRerollOptions", "path": "Lootbox"}]},
                {"active": false, "children": [{"components": [{"type": "UILootboxRewardItem", "key": "prize"}]},
                                               {"components": [{"type": "UILootboxBuyButton", "key": "offer"}]}]}]})") {
    }

    // Offers the candy box whenever the window asks for collection boxes. The handler owns the box
    // and so keeps it alive for later requests.
    void OfferCollectionBox() {
        ICollectionLootbox::OnListRequested.Add(
            &window, [box = MakeShared<CandyLootbox>()](ICollectionLootbox::List& list) { list.push_back(box); });
    }
    // Reads the items from the widgets in the list, not from the lootbox, so it proves what the
    // player sees.
    std::string Shown() const {
        ItemList items;
        for (const auto& widget : Part<GUIList>("box/list").Items<UILootboxRewardItem>()) {
            items.push_back(widget->Item.Value());
        }
        return Names(items);
    }

    // Bound after the base class has built the windows, since the part doesn't exist before that.
    UILootboxRewardExt& window = Part<UILootboxRewardExt>("box");
    TestAds& ads = TestAds::Install();
};

TEST_F(LootboxRewardTest, ShowsTheNewestBoxNextAndCollectsEachOnClosing) {
    OpenCoins(0, 1, 'a');
    // The first box is already on show when the others arrive. They wait, and the newer one is
    // taken first, which gives 1, 3 and 2 coins.
    OpenCoins(0, 2, 'b');
    OpenCoins(0, 3, 'c');
    window.Close();
    EXPECT_EQ(window.WindowMode.Value(), Mode::Opening) << "the show can't be cut short";
    for (const char* reward : {"coin x1", "coin x3", "coin x2"}) {
        // Lets the opening run to its end, as closing has no effect before that.
        Step(110);
        EXPECT_EQ(Shown(), reward);
        window.Close();
    }
    EXPECT_FALSE(window.IsOpened());
    EXPECT_EQ(collected, "acb");
    EXPECT_EQ(Count("coin"), 6);
}

TEST_F(LootboxRewardTest, AppearsLaterIfAnotherWindowRefusesIt) {
    bool isAllowed = false;
    // The flag is captured by reference, so changing it later lifts the ban. The window has to try
    // again by itself, without another box being opened.
    WindowBase::CanOpenGlobal.Add(&window, [&isAllowed](WindowBase&) { return isAllowed; });
    OpenCoins(0, 1);
    ASSERT_FALSE(window.IsOpened());
    isAllowed = true;
    Step(10);
    EXPECT_TRUE(window.IsOpened());
}

TEST_F(LootboxRewardTest, PaysTheDoubledRewardOfTheBoxThatOffersIt) {
    auto& video = Part<UIVideoButton>("box/video");
    OpenCoins(0, 100, 'a');
    OpenCoins(1, 7, 'b');
    Step(110);
    // Only box 1 has a tag for doubling, so the button must stay hidden while box 0 is on show.
    EXPECT_FALSE(video.IsActiveAndEnabled());
    window.CollectAndClose();
    Step(110);
    ASSERT_TRUE(video.IsActiveAndEnabled());
    video.RunVideo();
    ads.Finish();
    // The 100 coins of the first box stay single and the 7 of the second count twice: 100 + 14 =
    // 114. The finished video also collects the reward, so no closing is needed.
    EXPECT_EQ(Count("coin"), 114);
    EXPECT_EQ(collected, "ab");
}

TEST_F(LootboxRewardTest, ReplacesTheRewardForAVideo) {
    OfferCollectionBox();
    OpenCoins(0, 100);
    ASSERT_TRUE(window.ReRollAvailable.Value());
    window.ReRoll();
    ads.Finish(TestAds::ClosedEarly);
    // The coins are in the inventory while the window still shows them. A video that is broken off
    // must leave them there.
    EXPECT_EQ(Count("coin"), 100);
    window.ReRoll();
    ads.Finish();
    EXPECT_EQ(Shown(), "coin x5");
    // The new reward replaces the old one: the 100 coins are taken back and 5 are given.
    EXPECT_EQ(Count("coin"), 5);
    window.Close();
    EXPECT_FALSE(window.IsOpened());
    // The callback belonged to the replaced reward, so it doesn't run even when the window closes.
    EXPECT_EQ(collected, "");
}

TEST_F(LootboxRewardTest, SellsAnotherBoxAtTheReRollPrice) {
    OfferCollectionBox();
    Own("candy", 10);
    OpenCoins(0, 100, 'a');
    Part<GUIList>("box/offers").Items<UILootboxBuyButton>().at(0)->PricedReRoll();
    // The price is 3, not the full 10, because the offer follows another box.
    EXPECT_EQ(Count("candy"), 7);
    // Unlike a re-roll for a video, buying another box first collects the one on show, so its
    // callback runs.
    EXPECT_EQ(collected, "a");
    EXPECT_TRUE(window.IsOpened());
    EXPECT_EQ(Shown(), "coin x5");
}

TEST(UILootbox, ShowsBoxesInOrderAndSkipsThoseWithoutACharacter) {
    TestLootboxes town(R"({"name": "box", "components": [
        {"type": "UILootbox", "itemList": "#list", "presentPrefabPool": "#present", "mobPrefabPool": "#mob",
         "doubleRewardButton": "#video"}],
        "children": [
            {"name": "list", "components": [{"type": "GUIList", "key": "list", "prefab": "#prize"}]},
            {"name": "video", "components": [{"type": "UIVideoButton", "key": "video"}]},
            {"components": [{"type": "MobPrefabPool", "key": "present"}]},
            {"components": [{"type": "MobPrefabPool", "key": "mob"}]},
            {"active": false, "children": [{"components": [
                {"type": "Rect"}, {"type": "Label", "key": "text"}, {"type": "StateAnimator", "key": "motion"},
                {"type": "UILootboxItem", "key": "prize", "Text": "#text", "Animations": "#motion"}]}]}]})");
    TestAds& ads = TestAds::Install();
    auto& window = town.Part<UILootbox>("box");
    town.OpenCoins(1, 100, 'a');
    town.OpenCoins(1, 7, 'b');
    town.OpenCoins(0, 1, 'c');
    // Box 0 has no character to present, so it bypasses the window and is collected before the two
    // that were opened earlier.
    EXPECT_EQ(town.collected, "c");
    town.Step(220);
    const Ref<UILootboxItem> widget = town.Part<GUIList>("box/list").Items<UILootboxItem>().at(0);
    EXPECT_FALSE(widget->IsPaused());
    // This window keeps the order of opening, so the 100 coins come before the 7.
    EXPECT_EQ(town.Cards("box/list"), "coin 100");

    window.GoNext();
    town.Step(220);
    EXPECT_EQ(town.Cards("box/list"), "coin 7");
    town.Part<UIVideoButton>("box/video").RunVideo();
    ads.Finish();
    EXPECT_FALSE(window.IsOpened());
    EXPECT_EQ(town.collected, "cab");
    // The doubled 7 joins the 100 of the first box and the 1 of the skipped box: 100 + 14 + 1 =
    // 115.
    EXPECT_EQ(town.Count("coin"), 115);
}

TEST(UIBoxReward, OpensAndHandsOverOnTwoTaps) {
    TestLootboxes town(R"({"name": "box", "components": [
        {"type": "Rect"}, {"type": "StateAnimator", "key": "lid"}, {"type": "ClipPlayer", "key": "clips"},
        {"type": "UIBoxReward", "particles": "#flight", "boxAnimation": "#lid", "windowAnimation": "#clips", "items": "#list"}],
        "children": [
            {"name": "list", "components": [{"type": "GUIList", "key": "list", "prefab": "#prize"}]},
            {"active": false, "children": [
                {"name": "flight", "components": [{"type": "Particles", "rate": 0, "life": [0.2, 0.2]},
                                                  {"type": "AttractedParticles", "key": "flight"}]},
                {"components": [{"type": "Rect"}, {"type": "Label", "key": "text"},
                                {"type": "UIBoxRewardItem", "key": "prize", "Text": "#text"}]}]}]})");
    auto& panel = town.Part<UIBoxReward>("box");
    bool isTaken = false;
    // The gem reward is empty on purpose: it has no pieces to fly, so waiting for their arrival
    // would never end.
    panel.Init({town.Some("coin", 9), town.Some("gem", 0)}, Action<>(&panel, [&] { isTaken = true; }));
    PointerEvent tap;
    town.Step(5);
    EXPECT_EQ(panel.State.Value(), UIBoxReward::WindowState::Idle);
    panel.OnPointerClick(tap);
    town.Step(64);
    EXPECT_EQ(panel.State.Value(), UIBoxReward::WindowState::Open) << "an empty reward must not hold up the panel";
    EXPECT_EQ(town.Cards("box/list"), "coin 9, gem 0");
    // The first tap only opens the box. The callback has to wait for the second, so that the
    // player can see the reward.
    EXPECT_FALSE(isTaken);
    panel.OnPointerClick(tap);
    town.Step(2);
    EXPECT_TRUE(isTaken);
}

}  // namespace

}  // namespace Tolvar::SDK
