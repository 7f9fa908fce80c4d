/*
 * Checks how rewards reach the player: the routing of a request to windows, the doubling of
 * rewards by video, links to windows and the bank, and fireworks. Most tests describe their
 * objects in JSON, press a button and finish the ad by hand. They then compare what the player
 * owns with the tags of the ads that were shown. Types that the JSON names have to be registered
 * before it is read, so tests with windows of their own pass a registering function.
 */
#include "core/facades/TestAds.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/windows/GUIController.h"
#include "itemgui/production/TestPanel.h"
#include "itemgui/rewards/FestivalFireworks.h"
#include "itemgui/rewards/RewardController.h"
#include "itemgui/rewards/ShowUIController.h"
#include "itemgui/rewards/UIDoubleEntitiesDrop.h"
#include "itemgui/TestItemWindows.h"
#include "itemgui/widgets/ItemPrefabCustom.h"

namespace Tolvar::SDK {
namespace {

class RecordingRewardWindow final : public WindowBase, public IRewardWindow {
public:
    static void Describe(TypeBuilder<RecordingRewardWindow>& type) { type.Base<WindowBase>(); }

    // The IDs are joined in the order of the calls, so one string shows both who was asked and
    // when.
    void Show(const ItemList&, SceneObject&, const std::string& filterID) override { shown += filterID; }

    std::string shown;
};

class CargoRewardWindow final : public UIDoubleRewardByItem {
public:
    static void Describe(TypeBuilder<CargoRewardWindow>& type) {
        type.Name("CargoRewardWindow").Base<UIDoubleRewardByItem>();
    }
};

class HouseInfoWindow final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<HouseInfoWindow>& type) { type.Name("HouseInfoWindow").Base<EntityWindowBase>(); }
};

// The item types come first, then the two windows that the JSON below refers to by name.
void RegisterRewardTestWindows() {
    RegisterItemGuiTypes();
    Type::Register<CargoRewardWindow>();
    Type::Register<HouseInfoWindow>();
}

TEST(RewardController, RoutesToEveryConnectorWithTheSortedFlags) {
    TestItemGui town;
    // With no connector there is nobody to ask, and the request reports false.
    EXPECT_FALSE(RewardController::RewardRequest({}, town.root, {"a"}));
    auto& window = town.Add<RecordingRewardWindow>();
    town.parts["#window"] = &window;
    // The request's flags are sorted without regard to case, so B and a become a;B. The first and
    // third connectors match that; the second lists its flags the other way round and isn't found.
    for (const char* fields :
         {R"("rewardFlags": ["a", "B"], "filterID": "1")", R"("rewardFlags": ["B", "a"], "filterID": "2")",
          R"("_key": "a;B", "filterID": "3")", R"("filterID": "4")"}) {
        town.Add<RewardViewConnector>(std::string(R"({"_targetUI": "#window", )") + fields + "}")
            .GetObject()
            .SetActive(true);
    }
    EXPECT_TRUE(RewardController::RewardRequest({}, town.root, {"B", "a"}));
    EXPECT_TRUE(RewardController::RewardRequest({}, town.root, {"a"}));
    EXPECT_TRUE(RewardController::RewardRequest({}, town.root, {}));
    // The last two requests add a single 4 between them although both return true. True therefore
    // doesn't mean that a window was shown.
    EXPECT_EQ(window.shown, "134");
}

TEST(DoubleButton, PaysTheWidgetsCountOnce) {
    TestItemWindows town(R"({"name": "card", "components": [
        {"type": "Rect"}, {"type": "Label", "key": "text"}, {"type": "Button", "key": "button"},
        {"type": "ItemPrefabCustom", "key": "card", "Text": "#text"},
        {"type": "DoubleButton", "owner": "#card", "button": "#button"}]})");
    TestAds& ads = TestAds::Install();
    auto& card = town.Part<ItemPrefabCustom>("card");
    // Pressing twice must pay once. The coins are reset first, so the result is what this card
    // alone has paid, and a new Init makes the button ready again.
    const auto pay = [&] {
        town.Own("coin", 0);
        for (int i = 0; i < 2; ++i) {
            town.Part<Button>("card").OnClick.Raise();
            if (ads.IsShowing()) ads.Finish();
        }
        return town.Count("coin");
    };
    card.Init(town.Some("coin", 1250000));
    EXPECT_EQ(pay(), 1250000) << "the label is abbreviated";
    // When only a label is given, the count is read from it: x12 gives 12, 5/12 gives the 5 before
    // the slash, and a text without a number gives 0.
    for (const auto& [label, paid] : {std::pair("x12", 12), {"5/12", 5}, {"none", 0}}) {
        card.Init(TestItems::Record("coin"), label, std::string());
        EXPECT_EQ(pay(), paid) << label;
    }
}

TEST(UIDoubleRewardByItem, GivesOnlyWhatItsCardsDoubleUnderTheWindowsTag) {
    // The card is an inactive child that serves as the list's prefab. Its button has no tag of its
    // own and takes the one of the window it ends up in.
    TestItemWindows town(R"({"name": "cargo", "components": [
        {"type": "Rect"}, {"type": "Button", "key": "collect"}, {"type": "GUIList", "key": "list", "prefab": "#card"},
        {"type": "CargoRewardWindow", "adTag": "cargo", "rewardsList": "#list", "collectButton": "#collect"}],
        "children": [{"active": false, "components": [
            {"type": "Rect"}, {"type": "Label", "key": "text"}, {"type": "Button", "key": "button"},
            {"type": "ItemPrefabCustom", "key": "card", "Text": "#text"},
            {"type": "DoubleButton", "owner": "#card", "button": "#button", "getAdTagFromParent": true}]}]})",
                         TestEntities::Records, RegisterRewardTestWindows);
    TestAds& ads = TestAds::Install();
    auto& window = town.Part<CargoRewardWindow>("cargo");

    window.Show({town.Some("coin", 40), town.Some("wood", 3)}, "");
    town.Step();
    // The card at index 1 is the wood, the second item shown. Only its 3 pieces are paid for the
    // video; collecting adds neither them nor the 40 coins again.
    town.Part<GUIList>("cargo")[1]->Find<Button>()->OnClick.Raise();
    ads.Finish();
    town.Part<Button>("cargo").OnClick.Raise();
    EXPECT_EQ(ads.shownTags, std::vector<std::string>{"cargo"});
    EXPECT_EQ(town.Count("wood"), 3);
    EXPECT_EQ(town.Count("coin"), 0) << "the caller gives the reward itself";
    EXPECT_FALSE(window.IsOpened());
}

TEST(ShowUIController, OpensTheWindowOfTheEntityOrElseThePageOfTheBank) {
    TestItemWindows town(R"({"name": "info", "components": [{"type": "Rect"}, {"type": "HouseInfoWindow"}]},
        {"name": "link", "components": [{"type": "Rect"}, {"type": "Button", "key": "button"},
                                        {"type": "ShowUIController", "button": "#button", "Target": "HouseInfoWindow"}]})",
                         TestEntities::Records, RegisterRewardTestWindows);
    auto& window = town.Part<HouseInfoWindow>("info");
    // Both clicks go through the same controller, which is filled with other fields in between.
    const auto clickWith = [&](const std::string& fields) {
        TestItems::Fill(town.Part<ShowUIController>("link"), fields);
        town.Part<Button>("link").OnClick.Raise();
    };
    const EntityBase& house = town.Make("house", {});
    clickWith(fmt::format(R"({{"entityID": {}}})", house.EntityData().ID()));
    EXPECT_TRUE(window.IsOpened());
    EXPECT_EQ(window.CurrentEntity().Get(), &house);

    int page = -1;
    GUIController::CallBank.Add(&window, [&](int itemId) { page = itemId; });
    // The window opened by the first click is still there, so this also proves that it is closed
    // on the way to the bank.
    clickWith(R"({"BankPage": true, "ItemID": 1, "closeAllWindows": true})");
    EXPECT_EQ(page, 1);
    EXPECT_FALSE(window.IsOpened());
}

TEST(UIDoubleEntitiesDrop, OffersWhatWasCollectedBehindAWindowOnceThatCloses) {
    TestPanel town;
    TestAds& ads = TestAds::Install();
    auto& increase = town.Part<Button>("#increase");
    town.Part<Button>("#take");
    auto& offer =
        town.Add<UIDoubleEntitiesDrop>(R"({"takeReward": "#take", "increaseReward": "#increase", "rewards": "#list",
        "adTag": "more_{0}", "categoryCoefficients": [{"Category": "factories", "CustomCoefficient": 3}]})");
    offer.GetObject().SetActive(true);
    auto& other = town.Add<WindowBase>();
    // This window is opened before anything is claimed, because an offer must not appear on top of
    // another window. It waits until this one closes.
    other.Open();
    // Each call builds a new producer and gives it a drop of bread, ready to be claimed.
    const auto produce = [&](const char* producer, int count) -> ComponentJobQueueData& {
        ComponentJobQueueData& jobs = town.JobsOf(town.Build(producer));
        jobs.SetDrop({MakeShared<EntityDrop>(town.Record("bread")->ID(), count)});
        return jobs;
    };
    ASSERT_TRUE(produce("bakery", 3).ClaimDropAll(false, {}, ProcessMethod::NoCheck));
    ASSERT_TRUE(produce("field", 1).ClaimDropAll(false, {}, ProcessMethod::NoCheck));
    ASSERT_TRUE(produce("bakery", 4).ClaimDrop(false, ProcessMethod::NoCheck));
    ASSERT_TRUE(produce("bakery", 7).ClaimDrop(true, ProcessMethod::NoCheck));
    EXPECT_FALSE(offer.IsOpened());
    other.Close();
    ASSERT_TRUE(offer.IsOpened());
    increase.OnClick.Raise();
    ads.Finish();
    EXPECT_EQ(ads.shownTags, std::vector<std::string>{"more_factories"});
    EXPECT_EQ(town.Count("bread"), 9 + 16);
    EXPECT_FALSE(offer.IsOpened());

    ASSERT_TRUE(produce("bakery", 5).ClaimDropAll(false, {}, ProcessMethod::NoCheck));
    ASSERT_TRUE(offer.IsOpened());
    double shown = 0;
    // The handler is added after the claim, so it counts only the changes announced by closing the
    // offer: the 5 loaves just claimed.
    town.Items().ItemUpdatedEventEnd.Add(&offer, [&](const ItemChange& change) { shown += change.count; });
    offer.Close();
    EXPECT_EQ(shown, 5) << "the counters follow, although the reward wasn't taken with the button";
}

TEST(FestivalFireworks, WaitsForTheSceneAndReusesItsFireworks) {
    TestItemWindows town(R"({"name": "show", "active": false, "components": [
        {"type": "FestivalFireworks", "fireworkPrefab": ["views/tree"], "fireworkCount": 3}]})");
    const SceneObject& show = town.Part<FestivalFireworks>("show").GetObject();
    FestivalFireworks::Play();
    EXPECT_FALSE(show.IsActive());
    for (int i = 0; i < 2; ++i) {
        // Sixty steps of an eighth of a second make 7.5 seconds, after which the show is hidden
        // again. One second after the next Play it is visible.
        town.Step(60, 0.125);
        EXPECT_FALSE(show.IsActive());
        FestivalFireworks::Play();
        town.Step(8, 0.125);
        EXPECT_TRUE(show.IsActive());
        // In the second round there are still 3 children, not 6, so the fireworks are used again
        // instead of being created anew.
        EXPECT_EQ(show.Children().size(), 3u);
    }
}

}  // namespace

}  // namespace Tolvar::SDK
