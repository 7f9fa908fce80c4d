/*
 * Drives the construction window through its bound properties and actions, and checks the outcome
 * in the player's stock. The fixture registers two building records, spawns the window from JSON
 * assets and puts both sites on the map, so the tests start from the same stock. A test opens the
 * window on an entity, presses a row or an arrow through Press, which also steps the game, and
 * then reads the window, the site and the item counts. The last test takes another path: a flow
 * graph on a spawned object opens the window for a site that is a component of that object.
 */
#include "construction/sites/UIConstruction.h"

#include "construction/sites/CCConstructionSite.h"
#include "construction/sites/ConstructionSite.h"
#include "construction/sites/ResourceItemPrefab.h"
#include "construction/Types.h"
#include "engine/assets/Template.h"
#include "engine/graphs/GraphOwner.h"
#include "entities/TestBuildings.h"
#include "items/payment/Payment.h"
#include "world/map/IOpenLand.h"

namespace Tolvar::SDK {

namespace {

class UIConstructionTest : public TestBuildings {
protected:
    // The station asks for two kinds of item and so fills two rows, while the pier asks for a
    // single wood, so one deposit meets its whole price.
    UIConstructionTest()
        : TestBuildings(R"({
            "station": {"id": 1, "view": "views/house", "behaviour": {"type": "EntityBase", "customComponents": [
                {"type": "CCConstructionSite", "price": ["items#wood 10", "items#bread 5"], "buildDuration": 30}]}},
            "pier": {"id": 2, "view": "views/house", "behaviour": {"type": "EntityBase", "customComponents": [
                {"type": "CCConstructionSite", "price": ["items#wood 1"], "buildDuration": 30}]}}})",
                        RegisterConstructionTypes) {
        Write("row.json", R"({"object": {"components": [{"type": "Rect"}, {"type": "Label", "key": "text"},
                                                        {"type": "ResourceItemPrefab", "Text": "#text"}]}})");
        // The list is bound to ResourceItems and builds its rows from the row asset, so for the
        // station Row(0) is wood and Row(1) is bread. Both assets have to be written before the
        // window is spawned.
        Write("interface.json", R"({"object": {
            "components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
            "children": [{"components": [{"type": "Rect"}, {"type": "UIConstruction", "panel": "#header"},
                                         {"type": "UIConstructionInfoPanel", "key": "header"}],
                "children": [{"components": [{"type": "Rect"}, {"type": "GUIList", "prefab": "row"},
                                             {"type": "BindGUIList", "path": "ResourceItems"}]}]}]}})");
        Assets::Get<Template>("interface")->Spawn();
        Put("station", {});
        Put("pier", {4, 0, 4});
        // The wood covers the station's 10 with 2 to spare, the bread falls 3 short of 5, and the
        // gems can pay for that shortage.
        Give("wood", 12);
        Give("bread", 2);
        Give("gem", 10);
        Step(20);
    }

    static UIConstruction& Window() { return *GUIManager::GetWindow<UIConstruction>(); }
    static Ref<IConstructionSite> Site(std::string_view record) { return CCConstructionSite::Of(The(record)); }
    // Searches below the window on each call, so no test has to keep a row across a refresh of the
    // list. An index without a row makes at() throw.
    static ResourceItemPrefab& Row(size_t index) {
        return *Window().GetObject().FindAllBelow<ResourceItemPrefab>().at(index);
    }
    static std::string Stock() {
        return fmt::format("{} wood, {} bread, {} gems", Count("wood"), Count("bread"), Count("gem"));
    }
    // Calls the delegate held by the binding, then steps the game so that the effects have settled
    // before the test checks them.
    void Press(const BDAction& button) {
        button.Value()();
        Step(20);
    }
};

TEST_F(UIConstructionTest, BuyingARowsShortageAlsoTakesWhatThePlayerHas) {
    ASSERT_TRUE(Window().Open(&The("station")));
    Step();
    EXPECT_EQ(Row(1).ItemText(), "2/5");
    // The 2 bread at hand go in as well, and the missing 3 cost one gem each, so 10 gems become 7.
    Press(Row(1).AddResource);
    EXPECT_EQ(Stock(), "12 wood, 0 bread, 7 gems");
    EXPECT_EQ(Row(1).ItemText(), "5/5");
    EXPECT_EQ(Window().BuyButtonMode.Value(), UIConstruction::BuyButtonModes::Deposit);

    // These 10 wood complete the price, which starts the build and closes the window.
    Press(Row(0).AddResource);
    EXPECT_EQ(Stock(), "2 wood, 0 bread, 7 gems");
    EXPECT_FALSE(Window().IsOpened());
    EXPECT_FALSE(Window().Open(&The("station"))) << "the build is running";
}

TEST_F(UIConstructionTest, TheMainButtonChargesOnlyTheShortageAndOnlyOnce) {
    Payment::OnConfirmationRequested.Add(&listener, [](const Payment::Shortage& offer) { offer.accept(); });
    // Of the 22 wood, 12 remain after the first call. That would be enough to pay 10 again, so a
    // second charge would show in the stock.
    Give("wood", 10);
    ASSERT_TRUE(Window().Open(&The("station")));
    EXPECT_EQ(Window().GemPrice.Value()->Count(), 3) << "two of the five are at hand";
    Window().BuyNotEnoughResources();
    Window().BuyNotEnoughResources();
    EXPECT_TRUE(Site("station")->UnderConstruction());
    EXPECT_EQ(Stock(), "12 wood, 0 bread, 7 gems");
}

TEST_F(UIConstructionTest, OnlyTheSiteShownClosesTheWindow) {
    ASSERT_TRUE(Window().Open(&The("pier")));
    Press(Window().SelectNextSite);
    EXPECT_EQ(Window().Site(), Site("station"));
    // The pier is now paid for and drops out of the sites to switch to, but the window shows the
    // station and has to stay open.
    Site("pier")->DepositItem(TestItems::Record("wood")->ID());
    Step(20);
    EXPECT_TRUE(Window().IsOpened());
    EXPECT_EQ(Window().SwitchSitesMode.Value(), UIConstruction::SwitchSitesModes::SwitchNotAllowed);
}

TEST_F(UIConstructionTest, FromAnUnlistedSiteThePreviousArrowGoesToTheLastOne) {
    // The list now holds just the pier, so the site shown has no position in it from which to step
    // back.
    ConstructionSites::Remove(*Site("station"));
    ASSERT_TRUE(Window().Open(&The("station")));
    Press(Window().SelectPreviousSite);
    EXPECT_EQ(Window().Site(), Site("pier"));
}

TEST_F(UIConstructionTest, TheArrowsStayOnOpenLand) {
    /// Closes the land beyond the first cells.
    class Fence final : public Component, public IOpenLand {
    public:
        // The station at x = 0 passes this test and the pier at x = 4 does not.
        bool IsOpen(Vec3 point) const override { return point.x < 3; }
        std::vector<OpenZone> OpenZones() const override { return {}; }
        std::optional<Vec3> GetVisiblePoint(std::optional<int>) const override { return {}; }
        std::optional<Vec3> StartPoint() const override { return {}; }
        Ref<Component> ClosedAreaAt(Vec3) const override { return nullptr; }
        void ShowHighlight(const Ref<Component>&) override {}
    };
    OpenLand::Install(&SceneObject::Create("fence").Add<Fence>());
    ASSERT_TRUE(Window().Open(&The("station")));
    EXPECT_EQ(Window().AvailableSites.Count(), 1);
    EXPECT_EQ(Window().SwitchSitesMode.Value(), UIConstruction::SwitchSitesModes::SwitchNotAllowed);
}

TEST_F(UIConstructionTest, AGraphRunsTheSiteOfItsObject) {
    // A site that is not ready sends the run to the build node. Otherwise the run goes on to
    // Complete, which leads to the end, so one run never does both.
    Write("bridge-graph.json", R"({"type": "FlowGraph", "nodes": [
        {"type": "If", "condition": {"type": "ConstructionSiteIsReady"}, "next": {"False": "build"}},
        {"type": "CallOperation", "operation": "Complete", "next": "end"},
        {"type": "CallOperation", "key": "build", "operation": "OpenWindow"}]})");
    Write("bridge.json", R"({"object": {"components": [
        {"type": "ConstructionSite", "price": ["items#wood 2"], "buildDuration": 30, "buildRewards": ["items#gem 3"]},
        {"type": "GraphOwner", "graph": "bridge-graph"}]}})");
    SceneObject& bridge = Assets::Get<Template>("bridge")->Spawn();
    const auto play = [&] {
        bridge.Find<GraphOwner>()->StartGraph();
        Step(2);
    };
    play();
    EXPECT_EQ(Window().Site(), Ref<IConstructionSite>(bridge.Find<ConstructionSite>()));
    Press(Row(0).AddResource);
    // The price is paid but the 30 seconds have not passed, so the graph takes the OpenWindow
    // branch again and the full build time is reported.
    play();
    EXPECT_EQ(timer.value().seconds, 30);
    Wait(30);
    // The first of these two runs completes the site and pays 3 gems. The second must not pay them
    // again, hence 13 and not 16 at the end.
    play();
    play();
    EXPECT_TRUE(bridge.Find<ConstructionSite>()->Repaired());
    EXPECT_EQ(Stock(), "10 wood, 2 bread, 13 gems");
}

}  // namespace

}  // namespace Tolvar::SDK
