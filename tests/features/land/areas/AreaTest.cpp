/*
 * Follows plots of land from their price to their opening, along with what depends on them: saves,
 * fog, entities, decorations, sounds, bubbles and quests. In most tests a TestPlots town is built,
 * and TryUnlock() is called twice on a plot: the first call pays and starts the timer, and the
 * second opens the plot once the time is up. AreaManager's Open() skips both payment and timer.
 * Reload() in the middle of a test checks that the state survives saving and loading.
 */
#include "land/areas/Area.h"

#include "core/runtime/AudioController.h"
#include "core/runtime/Messages.h"
#include "engine/canvas/Rect.h"
#include "engine/canvas/WorldLabel.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/MeshView.h"
#include "engine/drawing/SpriteView.h"
#include "engine/navigation/Navigation.h"
#include "entities/population/ComponentPopulations.h"
#include "gui/windows/GUIController.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"
#include "land/areas/AreaAccess.h"
#include "land/areas/AreaFollowers.h"
#include "land/areas/AreaLocking.h"
#include "land/areas/AreaMeshes.h"
#include "land/areas/AreaSavedata.h"
#include "land/areas/TilemapAreaController.h"
#include "land/areas/ZoneProgressAnimation.h"
#include "land/creatures/AreaCreatures.h"
#include "land/TestLand.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/bubbles/BubbleButton.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"
#include "world/navigation/MapNavigation.h"

namespace Tolvar::SDK {

namespace {

// The rows go by the order of buying, not by plot index. Whichever plot is paid for first costs 10
// coins, and the next one costs 20. Rewards are read one row further on, so the first plot opened
// brings 1 bread and the second brings 5.
constexpr const char* PlotTable = R"({"type": "AreaInfoByOrder", "key": "rules", "OrderedInfo": [
    {"Price": ["items#coin 10"], "UnlockTime": 60},
    {"Price": ["items#coin 20"], "UnlockTime": 60, "Rewards": ["items#bread 1"]},
    {"Price": ["items#coin 30"], "Population": 2, "Rewards": ["items#bread 5"]}]})";

/// Four plots of 2 x 4 cells in a row. Plot 0 is open, plots 1 and 2 have a flower, and plot 3 needs level 3.
class TestPlots : public TestLand {
public:
    /// `components` join the manager, and `dressing` goes below plot 1. The key of plot N is "#N".
    explicit TestPlots(const std::string& components = "", const std::string& dressing = "",
                       const std::string& rules = PlotTable) {
        // Plots are 2 wide and centred at x = -3, -1, 1 and 3, so they cover columns 0-1, 2-3, 4-5
        // and 6-7, and the flowers stand on plots 1 and 2. The text in `components` follows other
        // entries and must start with a comma, while `dressing` fills its own list and must not.
        // Saved records refer to plot 2 by its OwnerIndex 9.
        Build(
            "........ ........ ........ ..f.f...",
            R"({"type": "AreaManager", "CustomController": "#rules"}, {"type": "AreaLocking"},
                 {"type": "GamePricing", "timeToGems": {"1000": "3"}, "tapSpeedup": {"1000": "40"}}, )" +
                rules + components,
            R"({"position": [-3, 0, 0], "components": [{"type": "Area", "index": 0, "Size": [2, 1, 4], "UnlockedByDefault": true}]},
                 {"position": [1, 0, 0], "components": [{"type": "Area", "key": "2", "index": 2, "Size": [2, 1, 4], "OwnerIndex": 9}]},
                 {"position": [3, 0, 0], "components": [{"type": "Area", "Size": [2, 1, 4], "Level": 3}]},
                 {"position": [-1, 0, 0], "components": [{"type": "Area", "key": "1", "index": 1, "Size": [2, 1, 4]}],
                  "children": [)" +
                dressing + "]}");
        Give("coin", 100);
    }

    static Area& Plot(int index) { return *AreaManager::GetArea(index); }
    /// Lets the clock advance, and the timers notice it.
    void Wait(int seconds) {
        PassTime(seconds);
        // These steps must not move the clock that deadlines use: a timer of 60 seconds is
        // expected to be still running after Wait(59).
        Step(2, 1);
    }
    // Needs enough coins and a timer of at most 60 seconds. The first call pays, and the second
    // opens the plot after the wait.
    void Buy(int index) {
        Plot(index).TryUnlock();
        Wait(60);
        Plot(index).TryUnlock();
    }
    // One row is enough, as each plot spans the full depth of the map. "..vv####" means that plot
    // 0 is open, plot 1 is visible and the other two are closed.
    static std::string AreaFlags() {
        return Draw([](Cell cell) { return Letter(AreaLocking::Instance()->GetNodeInfo(cell)->Flags); }).substr(0, 8);
    }
    // Lists the indices of the open plots in rising order, so "02" means that plots 0 and 2 are
    // open.
    static std::string OpenPlots() {
        std::string open;
        for (int index = 0; index < 4; ++index) open += Plot(index).Unlocked() ? std::to_string(index) : "";
        return open;
    }
    static size_t CountOf(std::string_view record) {
        return Registry().GetEntities(*TestEntities::Record(record)).size();
    }
};

}  // namespace

TEST(Area, IsPaidForWaitedForAndOpenedByOneMoreTap) {
    TestPlots town;
    Area& plot = town.Plot(1);
    std::string events;
    Area::OnTimerBegin.Add(&plot, [&] { events += "begin "; });
    Area::OnTimerEnd.Add(&plot, [&] { events += "end "; });
    Area::OnZoneUnlock.Add(&plot, [&] { events += "open "; });
    EXPECT_TRUE(plot.EnabledForOpen());
    EXPECT_FALSE(town.Plot(2).EnabledForOpen());

    EXPECT_TRUE(plot.TryUnlock());
    EXPECT_EQ(town.Held("coin"), 90);
    // The price of plot 2 moves on to the second row as soon as plot 1 is paid for, before plot 1
    // is open.
    EXPECT_EQ(town.Plot(2).BasicPrice(), 20 * Item::Coin()->BasicPrice);
    town.Wait(59);
    EXPECT_FALSE(plot.TryUnlock());
    town.Wait(1);
    // The end of the timer doesn't open the plot by itself, and the plot isn't for sale again
    // either.
    EXPECT_FALSE(plot.Unlocked() || plot.EnabledForOpen());
    EXPECT_TRUE(plot.TryUnlock());
    EXPECT_FALSE(plot.TryUnlock());
    EXPECT_EQ(events, "begin end open ");
    EXPECT_EQ(town.Held("bread"), 1) << "the reward comes from the next row";
    EXPECT_TRUE(town.Plot(2).EnabledForOpen());
    // Plot 0 is open by default and isn't written. The opened plot keeps no trace of its timer.
    EXPECT_EQ(AreaSavedata::Current()->SerializeScene()->ToJson(), R"({"o":[{"i":1}]})");
}

TEST(Area, TwoBoughtAtOnceBringTheRewardsOfTheirOrder) {
    TestPlots town;
    town.Plot(1).TryUnlock();
    town.Plot(2).TryUnlock();
    town.Wait(60);
    // Plot 2 was paid for second but is opened first, so it brings the 1 bread of the first
    // opening. Plot 1 then adds 5, which makes 6.
    town.Plot(2).TryUnlock();
    EXPECT_EQ(town.Held("bread"), 1);
    town.Plot(1).TryUnlock();
    EXPECT_EQ(town.Held("bread"), 6);
}

TEST(Area, StaysOpenWhenTheClockIsSetBack) {
    TestPlots town;
    town.Buy(1);
    // The finish time now lies an hour ahead again, yet an opened plot must not go back to
    // waiting.
    town.PassTime(-3600);
    EXPECT_FALSE(town.Plot(1).IsTimerRunning());
    town.Reload();
    EXPECT_EQ(town.OpenPlots(), "01");

    town.Plot(2).TryUnlock();
    // Measured by the clock, 3660 seconds now remain. Loading has to cut this down to the timer's
    // own 60, or the wait below would be too short.
    town.PassTime(-3600);
    town.Reload();
    town.Wait(60);
    EXPECT_TRUE(town.Plot(2).TryUnlock()) << "a timer never takes longer than its length";
}

TEST(Area, WaitsForTheLastTapWhereverTheTimerEnds) {
    // The times lie just before, at and after the end of the 60 seconds, and more than a day
    // later. The worker is there only while the timer runs, so after the reload it is found just
    // in the case of 59.
    for (const int secondsAway : {59, 60, 61, 100'000}) {
        SCOPED_TRACE(secondsAway);
        TestPlots town(R"(, {"type": "AreaMobGenerator", "cleanerData": "entities#worker"})");
        town.Plot(1).TryUnlock();
        town.PassTime(secondsAway);
        town.Reload();
        EXPECT_EQ(town.CountOf("worker"), secondsAway < 60 ? 1u : 0u);
        // Ends the timer in the case of 59 too, as 59 + 5 is more than 60. From here on all four
        // cases must behave alike.
        town.Wait(5);
        EXPECT_EQ(town.OpenPlots(), "0");
        EXPECT_TRUE(town.Plot(1).TryUnlock());
        town.Reload();
        EXPECT_EQ(town.OpenPlots(), "01");
        EXPECT_EQ(town.Held("bread"), 1);
        // Loading must not count the purchase again, or the price would already be 30.
        EXPECT_EQ(Names(town.Plot(2).Price()), "coin x20");
        EXPECT_EQ(town.CountOf("worker"), 0u);
    }
}

TEST(Area, StaysOpenIfAnOlderVersionSavedItsTimer) {
    for (const bool isOlder : {false, true}) {
        TestPlots town;
        town.Plot(1).TryUnlock();
        town.PassTime(3600);
        town.Step();
        ProfileDictionary saved = town.Save();
        // A save without "ahead" is taken for one from an older version, where a finished timer
        // meant an open plot. With the entry, the plot goes on waiting for its last tap.
        if (isOlder) saved.erase("ahead");
        town.Load(saved);
        EXPECT_EQ(town.OpenPlots(), isOlder ? "01" : "0");
    }
}

TEST(Area, IgnoresBadRecords) {
    struct Case {
        const char *section, *open, *log;
    };
    // A bad entry must not stop the ones after it from being read, so plot 1 opens in the first
    // three cases. If "o" isn't a list at all, just the plot that is open by default remains.
    for (const Case& c : {Case{R"({"o": [{"i": 77}, {"i": 1}]})", "01", "Zones. Ignored 1 saved record"},
                          Case{R"({"o": [{}, {"i": 1}]})", "01", "The save is damaged"},
                          Case{R"({"o": [5, {"i": 1}]})", "01", "The save is damaged"},
                          Case{R"({"o": [{"i": 9}]})", "02", ""}, Case{R"({"o": 3})", "0", "The save is damaged"}}) {
        SCOPED_TRACE(c.section);
        TestPlots town;
        // With all plots open beforehand, the result also shows that loading closes the plots that
        // the section doesn't name.
        AreaManager::Instance()->OpenAll();
        AreaSavedata::Current()->DeserializeScene(JsonObject::FromJson(c.section));
        EXPECT_EQ(town.OpenPlots(), c.open);
        EXPECT_THAT(town.TakeLog(), testing::StartsWith(c.log));
    }
}

TEST(Area, IgnoresAPaymentThatIsAcceptedAgain) {
    TestPlots town;
    Action<> accept;
    Payment::OnPaymentComplete.Add(&town.Plot(1), [&](const Payment::Confirmation& paid) { accept = paid.accept; });
    town.Plot(1).TryUnlock();
    const Deadline finish = town.Plot(1).UnlockFinishTime();
    town.Wait(30);
    // The payment was already accepted 30 seconds ago. Starting the timer afresh would push its
    // finish 30 seconds back.
    accept();
    EXPECT_EQ(town.Plot(1).UnlockFinishTime(), finish);
}

TEST(Area, IsSpedUpByGemsOrTaps) {
    TestPlots town;
    int ends = 0, banks = 0;
    Area::OnTimerEnd.Add(&town.Plot(1), [&] { ++ends; });
    Payment::OnBankWindowRequested.Add(&town.Plot(1), [&] { ++banks; });
    town.Plot(1).TryUnlock();
    // The player has no gems yet, so this asks for the bank window and leaves the timer as it was.
    town.Plot(1).SpeedUp();
    EXPECT_EQ(banks, 1);
    // A tap takes 40 seconds off: 60 becomes 20, and the next tap stops at 0 instead of going
    // below it.
    EXPECT_EQ(town.Plot(1).SpeedUpTapTap(), Deadline::In(20));
    EXPECT_EQ(town.Plot(1).SpeedUpTapTap(), Deadline::In(0));

    town.Give("gem", 5);
    town.Plot(2).TryUnlock();
    town.Plot(2).SpeedUp();
    // The first call ends the timer for 3 of the 5 gems. The second must cost nothing, which
    // leaves 2.
    town.Plot(2).SpeedUp();
    town.Wait(2);
    EXPECT_EQ(town.Held("gem"), 2);
    // The event is shared by all areas, and plot 1 is just the owner of the handler. The count
    // therefore holds the ends of both timers.
    EXPECT_EQ(ends, 2);
}

TEST(Area, IsPricedBySize) {
    TestPlots town("", "", R"({"type": "AreaInfoBySize", "key": "rules", "UnlockTime": "S + T / 3",
        "areaPrice": ["items#coin S + 10 * C + T", "items#gem C - 1"], "areaReward": ["items#bread S"]})");
    // The results fit S = 8, C = 1 and T = 0: 8 + 10 + 0 makes 18 coins, and a price of 0 gems is
    // left out.
    EXPECT_EQ(Names(town.Plot(1).Price()), "coin x18");
    EXPECT_TRUE(town.Plot(2).HaveError());
    town.Plot(1).TryUnlock();
    town.PassTime(100);
    town.Reload();
    // After one purchase the results fit S = 8, C = 2 and T = 8: 8 + 20 + 8 makes 36 coins, and 2
    // - 1 makes 1 gem. The time is 8 + 8 / 3 with the fraction dropped, which gives 10.
    EXPECT_EQ(Names(town.Plot(2).Price()), "coin x36, gem x1");
    EXPECT_EQ(town.Plot(2).UnlockTime(), 10);
    EXPECT_EQ(Names(town.Plot(2).Reward()), "bread x8");
}

TEST(Area, AnswersATapWithWhatIsMissing) {
    TestPlots town(R"(, {"type": "AreaSelectionGUI"})");
    std::string shown;
    Action<> confirm;
    const Tracked* const owner = &town.Plot(0);
    Messages::OnMessageShowRequested.Add(owner, [&](const std::string& text) { shown += text; });
    GUIController::CallShop.Add(
        owner, [&](const GUIController::Target& record) { shown += dynamic_cast<EntityData&>(*record).Name(); });
    GUIController::CallProgressFull.Add(owner, [&] { shown += "timer"; });
    GUIController::CallDialog.Add(owner, [&](const GUIController::DialogRequest& dialog) {
        shown += "dialog";
        confirm = dynamic_cast<GUIController::ButtonConfirm&>(*dialog.elements.back()).Action;
    });
    // Selects a plot as a tap would, lets the answer appear, and returns it while clearing `shown`
    // for the next call.
    const auto tap = [&](int index) {
        AreaManager::SelectArea(town.Plot(index));
        town.Step(20);
        return std::exchange(shown, {});
    };
    // Plot 3 lacks both the level and an open neighbour, and the level is the one reported.
    EXPECT_EQ(tap(3), Language::Get("Level_needed", {"3"}));
    EXPECT_EQ(tap(2), Language::Get("NeighboursFirst"));
    EXPECT_EQ(tap(1), "dialog");
    confirm();
    EXPECT_EQ(tap(1), "timer");
    town.Wait(60);
    // The timer is over, so this tap opens the plot without any message.
    EXPECT_EQ(tap(1), "");
    town.Buy(2);
    town.Get().SetLevel(3);
    const std::string needsPeople = Language::Get("population_need", {"2"});
    // Plot 3 is now the third purchase, whose row asks for a population of 2. The shop is opened
    // at a home, which brings that many.
    EXPECT_EQ(tap(3), "home" + needsPeople);
    // This is a reference into the record that all homes share, so the value has to be put back
    // before a home is made below.
    int& residents = TestEntities::Record("home")->GetData<ComponentPopulationsData>()->AddPopulation;
    residents = 101;
    EXPECT_EQ(tap(3), "hall" + needsPeople) << "no home fits into the town";
    residents = 2;
    town.Make("home");
    EXPECT_EQ(tap(3), "dialog");
}

TEST(Area, ShowsAndFreesItsEntitiesStepByStep) {
    TestPlots town(
        R"(, {"type": "AreaTilemap", "tilemaps": [{"Tilemap": "#fog", "Tile": "tiles#fog"}], "visibleFlag": "NeedFalse"})");
    const Cell near{2, 0}, far{4, 0};
    const auto colorOf = [&](Cell cell) {
        return town.Placed(cell)->GetViewComponentInChildren<SpriteView>()->GetColor();
    };
    // Plot 1 touches open land and is visible but not available. Its flower is therefore drawn in
    // shadow and ignores taps, while plot 2 stays under the fog with its flower hidden.
    EXPECT_EQ(town.AreaFlags(), "..vv####");
    EXPECT_EQ(town.Fog().substr(0, 8), "....####");
    EXPECT_TRUE(town.IsShown(near));
    EXPECT_EQ(colorOf(near), AreaShadow::ColorShadow);
    EXPECT_FALSE(town.IsTappable(near) || town.IsShown(far));
    EXPECT_EQ(Area::GetDefaultArea(town.Placed(far)->GetEntityID()), &town.Plot(2));

    town.Make("rock", town.At({0, 0}));  // The plot opens while a view is waiting to be shown.
    AreaManager::Instance()->Open(1);
    town.Step(4);
    // Opening plot 1 moves the border along: plot 2 becomes the visible one, and the fog draws
    // back by two columns.
    EXPECT_EQ(town.AreaFlags(), "....vv##");
    EXPECT_EQ(town.Fog().substr(0, 8), "......##");
    EXPECT_EQ(colorOf(near), White);
    EXPECT_TRUE(town.IsTappable(near) && town.IsShown(far));
    EXPECT_FALSE(town.IsTappable(far));
    // The mode has to be set before the plot opens, so that its flower is freed for taps but can't
    // be dragged.
    town.Fill(town.Plot(2), R"({"Mode": "Frozen"})");
    AreaManager::Instance()->Open(2);
    EXPECT_TRUE(town.IsTappable(far));
    const auto isDraggable = [&](Cell cell) {
        return town.Placed(cell)->GetData<ComponentMapObjectData>()->IsDraggable();
    };
    EXPECT_TRUE(isDraggable(near));
    EXPECT_FALSE(isDraggable(far)) << "it stands on frozen land";
}

TEST(Area, HidesTheEntitiesThatTheHiderNames) {
    struct Case {
        const char* fields;
        bool isHidden;
    };
    // Without further fields the hider covers the flower. It stays visible if it is listed as an
    // exception, or if the hider is limited to a category that the flower isn't in.
    for (const Case& c : {Case{"", true}, Case{R"(, "exceptions": ["entities#flower"])", false},
                          Case{R"(, "categories": ["rocks"])", false}}) {
        SCOPED_TRACE(c.fields);
        TestPlots town(fmt::format(R"(, {{"type": "AreaEntitiesHider"{}}})", c.fields));
        EXPECT_EQ(town.IsShown({2, 0}), !c.isHidden);
        town.Buy(1);
        EXPECT_TRUE(town.IsShown({2, 0}));
    }
}

TEST(Area, KeepsBuildingsAndWalkersOnOpenLand) {
    TestPlots town(
        R"(, {"type": "MapNavigation"}, {"type": "MapObstacles", "generators": [{"type": "AreaObstacleGenerator"}]})");
    const Vec3 point = town.At({2, 2});
    const auto checker = MakeShared<NodeCheckerArea>();
    const IMapObject& object = *town.Placed({2, 0})->GetData<ComponentMapObjectData>()->GetMapObject();
    // The first pass runs with plot 1 closed. The end of that pass opens it for the second, so
    // buildings, walkers and zones must all agree on the same change.
    for (const bool isOpen : {false, true}) {
        town.Step(10);
        EXPECT_EQ(OpenLand::IsOpen(point), isOpen);
        EXPECT_EQ(checker->IsAvailable(object, *Map::Instance()->At(point)), isOpen);
        EXPECT_EQ(Navigation::Nearest(point, 0.2f).has_value(), isOpen);
        EXPECT_EQ(static_cast<bool>(OpenLand::ClosedAreaAt(point)), !isOpen);
        EXPECT_EQ(OpenLand::OpenZones().size(), isOpen ? 2u : 1u);
        // The point differs between calls, so many are drawn. None may lie on closed land or on
        // the flower's cell.
        for (int i = 0; i < 50; ++i) {
            const Vec3 visible = *OpenLand::GetVisiblePoint();
            EXPECT_TRUE(OpenLand::IsOpen(visible) && visible != town.At({2, 0}));
        }
        AreaManager::Instance()->Open(1);
    }
    std::vector<Bounds> boxes;
    MapNavigation::OnFindAreas.Raise(boxes);
    // There is one box for each plot, whether it is open or not.
    EXPECT_EQ(boxes.size(), 4u);
}

TEST(Area, DecorationsFollowTheirMode) {
    struct Case {
        const char *mode, *shown;  // with no plot, one plot and both plots open
    };
    // "ShowWhenAllOpenable" gives "---" because plot 2 can't be bought before plot 1 is open, and
    // by then plot 1 no longer can. The two are thus never for sale together.
    for (const Case& c : {Case{"ShowWhenClosed", "+--"}, Case{"ShowWhenOpenable", "++-"},
                          Case{"ShowWhenAnyClosed", "++-"}, Case{"ShowWhenAllOpenable", "---"},
                          Case{"ShowWhenAllSameUnlockedState", "+-+"}, Case{"HideWhenAllClosed", "-++"}}) {
        SCOPED_TRACE(c.mode);
        TestPlots town(
            "", fmt::format(
                    R"({{"components": [{{"type": "AreaDecorElement", "Dependencies": ["#1", "#2"], "Mode": "{}"}}]}})",
                    c.mode));
        std::string shown;
        // The state is read before each opening, so the three signs stand for 0, 1 and 2 open
        // plots. Opening plot 3 comes after the last reading and has no effect on it.
        for (const int next : {1, 2, 3}) {
            shown += town.The<AreaDecorElement>().GetObject().IsActive() ? '+' : '-';
            AreaManager::Instance()->Open(next);
        }
        EXPECT_EQ(shown, c.shown);
    }
}

TEST(Area, DressesItselfWithATagAndBorders) {
    struct Case {
        const char* piece;
        size_t count;
    };
    // The outline of a plot is 2 + 4 + 2 + 4 = 12 long. A gap of 2 gives 6 fence pieces, and
    // pieces of length 1 give 12. A billboard of size 3 fits only the two sides of length 4.
    for (const Case& c : {
             Case{R"("type": "AreaBorderFence", "Gap": 2, "FenceFront": "tiles#a", "FenceBack": "tiles#a")", 6},
             Case{R"("type": "AreaBorderBillboard", "Variants": [{"Sprite": "tiles#a", "SizeMin": 3, "SizeMax": 3}])",
                  2},
             Case{R"("type": "AreaBorder", "variants": [{"type": "AreaBorder+Object", "priority": "Low"},
                     {"type": "AreaBorder+Fence", "Sprite": {"type": "SpriteRandomDirectional", "Sprites": [
                         {"type": "SpriteSingle", "Sprite": "tiles#a"}, {"type": "SpriteRandom", "Sprites": ["tiles#a"]},
                         {"type": "SpriteTwoDirectional", "SpriteX": "tiles#a", "SpriteZ": "tiles#a"},
                         {"type": "SpriteFourDirectional", "Sprites": ["tiles#a", "tiles#a", "tiles#a", "tiles#a"]}]}}])",
                  12},
         }) {
        SCOPED_TRACE(c.piece);
        TestPlots town(
            R"(, {"type": "ModeSwitcher", "key": "modes"}, {"type": "ModeSwitcherArea", "Switcher": "#modes", "Area": "#2"})",
            fmt::format(
                R"({{"components": [{{"type": "AreaPrefabBorders", "Part": "#piece", "MoveInsideDistance": 0}}]}},
            {{"active": false, "components": [{{"type": "SpriteView", "key": "view"}}, {{"key": "piece", "Renderer": "#view", {}}}]}},
            {{"components": [{{"type": "WorldLabel", "key": "label"}}, {{"type": "AreaPrefabTag", "price": "#label", "Position": [1, 0.25]}}]}})",
                c.piece));
        const auto pieces = town.Plot(1).GetObject().FindAllBelow<SpriteView>();
        EXPECT_EQ(pieces.size(), c.count);
        for (const Ref<SpriteView>& piece : pieces) EXPECT_TRUE(piece->GetSprite());

        const WorldLabel& tag = town.The<WorldLabel>();
        // The position is a fraction of the plot, counted from its corner at (-2, -2): x is -2 + 1
        // * 2 = 0, and z is -2 + 0.25 * 4 = -1.
        EXPECT_EQ(tag.GetObject().Position(), (Vec3{0, 0, -1}));
        Item::Coin()->BasicPrice = 1;
        // Buying plot 2 uses up the first row, so the tag on plot 1 has to change to 20. The basic
        // price of 1 makes the text equal to the number of coins.
        town.Plot(2).TryUnlock();
        EXPECT_EQ(tag.Text(), "20");
        AreaManager::Instance()->Open(2);
        EXPECT_EQ(town.The<ModeSwitcher>().Mode(), 1);
    }
}

TEST(Area, StretchesItsPlaneAndFinishesEachBorderPiece) {
    TestPlots town("", R"({"scale": [0.5, 0.5, 0.5], "components": [{"type": "Rect"}, {"type": "Image", "key": "image"},
            {"type": "AreaPrefabPlane", "Img": "#image", "Spacing": 0.5}]},
        {"components": [{"type": "AreaPrefabBorders", "Part": "#piece", "MoveInsideDistance": 0}]},
        {"active": false, "components": [{"type": "SpriteView", "key": "view"}, {"type": "WorldLabel", "key": "label"},
            {"type": "AreaBorder", "key": "piece", "Renderer": "#view", "onGenerate": [
                {"type": "AreaBorder+DestroyComponent", "component": "#label"},
                {"type": "AreaBorder+SetValue", "component": "#view", "fieldName": "order", "value": 7}]}]})");
    // The spacing comes off both ends and the scale is divided out: (2 - 1) / 0.5 = 2 and (4 - 1)
    // / 0.5 = 6.
    EXPECT_EQ(town.The<Rect>().Size(), (Vec2{2, 6}));
    const SceneObject& plot = town.Plot(1).GetObject();
    EXPECT_EQ(plot.FindBelow<SpriteView>()->SortingOrder(), 7);
    // The actions must work on the components of the copied piece. If they reached those of the
    // inactive template, its label would be gone after the first piece.
    EXPECT_FALSE(plot.FindBelow<WorldLabel>());
    EXPECT_TRUE(plot.FindBelow<WorldLabel>(Search::All)) << "the template keeps its label";
}

TEST(Area, KeepsItsDecorationUntilTheDustHasSettled) {
    TestPlots town(R"(, {"type": "ZoneProgressAnimationControl", "animationPrefab": "#dust"})",
                   R"({"active": false, "components": [{"type": "ZoneProgressAnimation_Dust", "key": "dust"}]},
                      {"components": [{"type": "SpriteView"}, {"type": "AreaDecorElement", "Dependencies": ["#1"]}]})");
    const SceneObject& decoration = town.The<AreaDecorElement>().GetObject();
    const auto animations = [&] { return town.Plot(1).GetObject().FindAllBelow<ZoneProgressAnimation>().size(); };
    town.Plot(1).TryUnlock();
    town.Plot(1).SpeedUpTapTap();
    EXPECT_EQ(animations(), 1u);
    town.Plot(1).SpeedUpTapTap();
    town.Plot(1).TryUnlock();
    // The plot is already open here, but its decoration is still shrinking and must not vanish at
    // once.
    town.Step(32);
    EXPECT_TRUE(decoration.IsActive());
    EXPECT_LT(decoration.LocalScale().x, 0.9f);
    town.Step(128);
    EXPECT_EQ(animations(), 0u);
    EXPECT_FALSE(decoration.IsActive());
    // The scale is restored after hiding, so the decoration would have its full size when shown
    // again.
    EXPECT_EQ(decoration.LocalScale(), (Vec3{1, 1, 1}));
}

TEST(Area, IsOutlinedAndHighlighted) {
    TestPlots town("", R"({"components": [{"type": "AreaOverlay", "patterns": {"Corner0": {}, "Corner90": {}}}]},
        {"components": [{"type": "AreaSelection", "doAnimate": true, "patterns": {"Corner0": {}}}]})");
    const MeshView &outline = town.The<AreaOverlay>().Filter(), &highlight = town.The<AreaSelection>().Filter();
    const auto select = [&](int index) {
        AreaManager::ShowHighlight(&town.Plot(index));
        town.Step(40);
        return highlight.GetMesh();
    };
    // The outline runs around the open land: 2 wide with plot 0 alone, and 4 wide once plot 1 has
    // joined it.
    EXPECT_EQ(outline.GetMesh()->GetBounds().size.x, 2);
    const Ref<Mesh> first = select(1);
    EXPECT_NE(select(2), first);
    EXPECT_EQ(select(1), first) << "the mesh is cached";

    AreaManager::Instance()->Open(1);
    // Opening a plot drops the cached highlight meshes, and the reference reads as empty once its
    // mesh is destroyed.
    EXPECT_FALSE(first);
    AreaManager::ShowHighlight(&town.Plot(3));
    // No step runs between the two calls, so the request for plot 3 is withdrawn before its mesh
    // exists.
    AreaManager::ShowHighlight(nullptr);
    town.Step(40);
    EXPECT_FALSE(highlight.GetMesh()) << "a highlight that was hidden before it was built stays hidden";
    EXPECT_EQ(outline.GetMesh()->GetBounds().size.x, 4);
}

TEST(Area, ATapOnItsWorkerSelectsIt) {
    TestPlots town(R"(, {"type": "AreaMobGenerator", "cleanerData": "entities#worker"})");
    int selected = -1;
    AreaManager::OnAreaSelected.Add(&town.Plot(1), [&](Area& area) { selected = area.Index(); });
    town.Plot(1).TryUnlock();
    town.Registry().FindFirst<EntityAreaCleaner>()->GetData<ComponentMapObjectData>()->OnObjectSelect();
    EXPECT_EQ(selected, 1);
}

TEST(Area, AnimalsLeaveWhenWorkBeginsAndMowersWhenItIsDone) {
    TestPlots town(
        R"(, {"type": "EntityAreaAnimalSpawner", "AreaAnimal": "entities#deer"}, {"type": "AreaSelectionGUI"})");
    EXPECT_EQ(town.CountOf("deer"), 3u);
    town.Get().SetLevel(3);
    // Leaves plots 1 and 3 closed. When work starts on plot 1, plot 3 is the one place left for
    // the deer.
    AreaManager::Instance()->Open(2);
    const Ref<EntityBase> mower = &town.Make("mower", town.At({3, 3}));
    town.Plot(1).TryUnlock();
    town.Step(150, 0.1);
    for (const Ref<EntityAreaAnimal>& deer : town.Registry().FindAll<EntityAreaAnimal>()) {
        EXPECT_TRUE(town.Plot(3).IsInside(deer->Position()));
    }

    town.Wait(60);
    // A tap on the mower stands in for the last tap on its plot. The mower itself goes away a
    // little later.
    mower->GetData<ComponentMapObjectData>()->OnObjectSelect();
    EXPECT_TRUE(town.Plot(1).Unlocked());
    town.Step(40);
    EXPECT_FALSE(mower);
    // The deer have moved rather than been removed. They disappear when the last closed plot
    // opens.
    EXPECT_EQ(town.CountOf("deer"), 3u);
    AreaManager::Instance()->Open(3);
    town.Step(40);
    EXPECT_EQ(town.CountOf("deer"), 0u);
}

TEST(Area, AnimalsKeepOffTheWater) {
    struct Case {
        const char *name, *ground;
        bool isCutOff;
    };
    // Plots 0 and 1 are columns 0-3 and 4-7. The river leaves a way along the south edge, up
    // column 3 and over at the north edge. In the other case column 4 is water from end to end.
    for (const Case& c : {Case{"a winding river", "..~..... ..~.~~.~ ..~.~... ....~...", false},
                          Case{"no way across", "....~... ....~... ....~... ....~...", true}}) {
        SCOPED_TRACE(c.name);
        TestLand land;
        land.Build(c.ground, R"({"type": "AreaManager"})", R"(
            {"position": [-2, 0, 0], "components": [{"type": "Area", "index": 0, "Size": [4, 1, 4]}]},
            {"position": [2, 0, 0], "components": [{"type": "Area", "index": 1, "Size": [4, 1, 4]}]})");
        auto& deer = dynamic_cast<EntityAreaAnimal&>(land.Make("deer", land.At({0, 3})));
        // Returns the distance covered.
        const auto watch = [&](int seconds) {
            // Moves in quarters of a second and checks the ground after each one, so a short cut
            // over water would be noticed.
            float walked = 0;
            for (int i = 0; i < seconds * 4; ++i) {
                const Vec3 before = deer.Position();
                land.Step(1, 0.25);
                walked += Distance(before, deer.Position());
                EXPECT_TRUE(Map::Instance()->At(deer.Position())->Walkable());
            }
            return walked;
        };
        EXPECT_GT(watch(100), 2);
        EXPECT_EQ(AreaManager::AreaGet(deer.Position()), 0);
        deer.ChangeArea(*AreaManager::GetArea(1));
        // With no way across, the deer is put into the other plot at once. Otherwise it sets out
        // on foot, is still in plot 0 right after the call, and has 25 seconds to arrive.
        EXPECT_EQ(AreaManager::AreaGet(deer.Position()), c.isCutOff ? 1 : 0);
        watch(25);
        EXPECT_EQ(AreaManager::AreaGet(deer.Position()), 1);
        EXPECT_GT(watch(100), 2);
    }
}

TEST(Area, IsAnnouncedBySoundsButNotWhenItIsLoaded) {
    TestPlots town(R"(, {"type": "AreaSounds", "paid": "start", "ready": "bell", "opened": "gust"})");
    std::string heard;
    AudioController::OnAudioRequested2D.Add(&town.Plot(1),
                                            [&](std::string_view sound) { heard += std::string(sound) + " "; });
    town.Plot(1).TryUnlock();
    // The timer runs on across this reload, so the bell must ring once afterwards while the sound
    // of paying isn't repeated.
    town.Reload();
    town.Wait(60);
    town.Plot(1).TryUnlock();
    town.Reload();
    EXPECT_EQ(heard, "start bell gust ");
}

TEST(Area, ShowsAClockAndThenAnIconUntilItIsOpened) {
    TestPlots town(R"(, {"type": "AreaSelectionGUI"})");
    town.AddDatabase("IconManager", R"({"type": "IconManager", "icons": {"area": "tiles#a"}})");
    town.Write("clock.json", R"({"object": {"components": [{"type": "Bubble"}]}})");
    town.Write("icon.json", R"({"object": {"components": [{"type": "BubbleIcon"}, {"type": "BubbleButton"}]}})");
    town.Write("bubbles.json", R"({"object": {"components": [
        {"type": "Tolvar.SDK.Bubbles", "bubblesByEnum": {"Clock": "clock", "Icon": "icon"}}]}})");
    Assets::Get<Template>("bubbles")->Spawn();
    const auto shown = [&] {
        town.Step(40);
        std::string kinds;
        for (const Ref<Bubble>& bubble :
             Bubbles::GetBubbleNode(town.Plot(1).GetObject())->GetObject().FindAllBelow<Bubble>()) {
            // The icon's object also carries a BubbleButton, which counts as a bubble too.
            // Skipping it keeps one icon from being listed twice.
            if (dynamic_cast<BubbleButton*>(bubble.Get()) != nullptr) continue;
            kinds += bubble->Find<BubbleIcon>() ? "icon" : "clock";
        }
        return kinds;
    };
    town.Plot(1).TryUnlock();
    town.Reload();
    EXPECT_EQ(shown(), "clock");
    town.Wait(60);
    EXPECT_EQ(shown(), "icon");
    town.Plot(1).TryUnlock();
    EXPECT_EQ(shown(), "");

    town.Plot(2).TryUnlock();
    // Loads the same town into a second player's hands as a visit. The finished timer still shows
    // its icon there, but a tap on it must not open the plot.
    town.Finish(Player::Create().LoadProfile(ProfileDictionary(town.Save())));
    town.Wait(60);
    town.Plot(2).GetObject().FindBelow<BubbleButton>()->OnTap();
    EXPECT_FALSE(town.Plot(2).Unlocked()) << "it belongs to a friend";
}

TEST(Area, LockedEntitiesRefuseTapsAndAreNotSaved) {
    TestPlots town;
    int messages = 0;
    Messages::OnMessageShowRequested.Add(&town.Plot(0), [&] { ++messages; });
    EntityBase& secret = town.Make("secret", town.At({0, 0}));
    secret.ViewObjectCreate();
    secret.GetData<ComponentMapObjectData>()->OnObjectSelect();
    EXPECT_EQ(messages, 1);
    // The entity was made in the running town and isn't part of the map, so it could only come
    // back from the save.
    town.Reload();
    EXPECT_EQ(town.CountOf("secret"), 0u);
}

TEST(Area, QuestsAndLessonsWaitForIt) {
    TestPlots town;
    town.Get().SetLevel(2);
    town.Install(town.Simple("any", 1, "", R"("type": "QuestLogicBuyArea", "Kind": "Auto")"));
    town.Step(5);
    // The stages run in order: the lesson waits for plot 1, then sets its mark, and then opens
    // plot 2 itself. That is why Buy(1) below leaves both plots open.
    town.Lesson({town.Stage("TutorialConditionAreaUnlocked", "wait", R"("AreaIndex": 1)"),
                 town.Stage("TutorialActionSetHighlight", "mark"),
                 town.Stage("TutorialActionOpenArea", "open", R"("areaIndex": 2)")})
        .Begin();
    EXPECT_EQ(town.Progress("any"), "0/1");
    EXPECT_EQ(town.OpenPlots(), "0");
    town.Buy(1);
    EXPECT_EQ(town.OpenPlots(), "012");
    town.Reload();
    town.Step(5);
    EXPECT_EQ(town.Progress("any"), "1/1") << "the quest keeps plot 2, the first of the cheapest";
}

TEST(TilemapAreaController, RecordsClearsAndRepaintsItsBox) {
    TestLand land;
    land.Build("........ ........ ........ ........",
               R"({"type": "TilemapAreaController", "Tilemaps": ["#fog"], "Size": [4, 4]})");
    // The box of 4 x 4 lies around the origin and reaches from tile -2 to tile 1. Of the four
    // tiles painted here it holds 0 and 1, so clearing leaves 2 and 3.
    for (int x = 0; x < 4; ++x) land.The<Tilemap>().SetTile({x, 0}, Assets::Get<TileBase>("tiles#fog"));
    auto& controller = land.The<TilemapAreaController>();
    controller.PrepareAreas();
    // The copy has to come before the clearing, as PasteTiles() puts back what was recorded here.
    controller.CopyTiles();
    controller.ClearTiles();
    // Three rows of 8 letters and a space come first, so the southern row starts at 27.
    EXPECT_EQ(land.Fog().substr(27), "..##....");
    controller.PasteTiles();
    EXPECT_EQ(land.Fog().substr(27), "####....");
}

}  // namespace Tolvar::SDK
