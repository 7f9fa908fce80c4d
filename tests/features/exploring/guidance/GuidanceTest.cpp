/*
 * Tests what leads a player over the map: the marked trail to a target, the tap on whatever blocks
 * it, the preview of locked ground, the border that routes go around and the checks on teleports.
 * A test draws its map as text, adds the parts it needs and acts, then lets time run before it
 * looks at markers or taps. Results are read from the live indicator, the log, return values or
 * callbacks on static events, which have the hero as their owner.
 */
#include <gmock/gmock.h>

#include "core/runtime/Effects.h"
#include "engine/input/InputSource.h"
#include "engine/navigation/NavAgent.h"
#include "entities/map/ComponentMapObject.h"
#include "exploring/digging/DiggerPathHelper.h"
#include "exploring/guidance/MazeBorder.h"
#include "exploring/guidance/PathIndicator.h"
#include "exploring/guidance/TeleportGuards.h"
#include "exploring/TestExpedition.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

class Guidance : public testing::Test, public TestExpedition {
protected:
    /// Adds an indicator whose markers are named "o" and "O" before the separator, and "x" and "X" after it.
    PathIndicator& AddIndicator(const std::string& fields = "") {
        for (const auto& [id, name] :
             {std::pair{"open", "o"}, {"open-end", "O"}, {"closed", "x"}, {"closed-end", "X"}}) {
            Write(std::string(id) + ".json",
                  fmt::format(R"({{"object": {{"name": "{}", "components": [{{"type": "PathIndicatorNode"}}]}}}})",
                              name));
        }
        // Extra fields land right behind the last one here, so a non-empty argument has to begin
        // with a comma.
        Write("indicator.json", R"({"object": {"components": [{"type": "PathIndicator", "pathNode": "open",
            "pathEnd": "open-end", "pathNodeAfter": "closed", "pathEndAfter": "closed-end")" +
                                    fields + "}]}}");
        return *Assets::Get<Template>("indicator")->Spawn().Find<PathIndicator>();
    }

    static std::string Trail() {
        std::string names;
        for (const auto& marker : PathIndicator::Instance()->GetObject().FindAllBelow<PathIndicatorNode>()) {
            names += marker->GetObject().Name().front();
        }
        return names;
    }
};

// The first row is the highest: its last character, the water, is cell {7, 3}. The rocks fill
// column 3 from edge to edge, so the ground behind them is closed to a hero at {0, 0}.
constexpr const char* RockWall = "...r...~ ...r.... ...r.... ...r....";

TEST_F(Guidance, FindsWhereARouteLeavesTheOpenGround) {
    Begin(RockWall);
    PathIndicator& indicator = AddIndicator();
    struct Case {
        const char* name;
        Cell from, to;
        float separator;
        std::optional<Cell> cell;
        size_t knots;
    };
    // The blocked route has 6 knots, so 5 steps, and knot 2 is the last open one: 2 / 5 = 0.4.
    // From closed ground the last open knot counts as -1, which over 2 steps gives -0.5. A single
    // cell has no step to divide by and gets plain 1 or 0.
    for (const Case& c :
         {Case{"open", {0, 0}, {2, 0}, 1, Cell{2, 0}, 3}, Case{"blocked", {0, 0}, {5, 0}, 0.4f, Cell{3, 0}, 6},
          Case{"one open cell", {0, 0}, {0, 0}, 1, Cell{0, 0}, 1}, Case{"one closed cell", {5, 0}, {5, 0}, 0, {}, 1},
          Case{"from closed ground", {5, 0}, {7, 0}, -0.5f, {}, 3}, Case{"into the water", {0, 0}, {7, 3}, 0, {}, 0},
          Case{"off the map", {0, 0}, {20, 0}, 0, {}, 0}}) {
        SCOPED_TRACE(c.name);
        const PathIndicator::Route route = indicator.BuildPathAStar(At(c.from), At(c.to));
        EXPECT_FLOAT_EQ(route.separatorPosition, c.separator);
        EXPECT_EQ(route.isPartial, c.separator < 1);
        EXPECT_EQ(route.separatorNode, c.cell ? MapLocking::Instance()->GetNodeInfo(*c.cell) : nullptr);
        EXPECT_EQ(route.curve.Knots().size(), c.knots);
    }
}

TEST_F(Guidance, LaysOneTrailAtATime) {
    Begin(RockWall);
    PathIndicator& indicator = AddIndicator();
    indicator.ShowPath(At({2, 0}));
    RunFor(1);
    EXPECT_EQ(Trail(), "oO");
    indicator.ShowPath(At({7, 0}));
    RunFor(1);
    EXPECT_EQ(Trail(), "oooxxxX");

    // With both times at 0 the closed markers are gone within a second, while the end marker stays
    // until the trail removes itself.
    Fill(indicator, R"({"pathAfterHideStartIn": 0, "pathAfterShowEndIn": 0})");
    indicator.ShowPath(At({7, 0}));
    RunFor(1);
    EXPECT_EQ(Trail(), "oooX");
    RunFor(4);
    EXPECT_TRUE(indicator.GetObject().Children().empty());
}

TEST_F(Guidance, BridgesGapsInTheMeshAndSpacesMarkersByLength) {
    Begin(RockWall);
    // The strip covers x from 1 to 3 over the full depth of the ground, so no detour exists and
    // the route must cross the gap.
    SetMesh({{{}, {8, 0, 4}}, {{2, 0, 0}, {2, 0, 4}, NavBox::NotWalkable}});
    PathIndicator& indicator = AddIndicator(R"(, "method": "NavMesh", "tension": 0)");
    EXPECT_EQ(indicator.BuildPathNavigation(At({0, 0}), At({0, 0})).curve.Knots().size(), 2u);
    EXPECT_TRUE(indicator.ShowPath(At({0, 0}), At({7, 0})).isPartial);
    RunFor(1);
    EXPECT_EQ(Trail(), "oooooxX");
    const auto markers = indicator.GetObject().FindAllBelow<PathIndicatorNode>();
    // Seven markers, both ends included, leave six gaps on a way that is 7 long.
    for (size_t i = 1; i < markers.size(); ++i) {
        EXPECT_NEAR(Distance(markers[i - 1]->GetObject().Position(), markers[i]->GetObject().Position()), 7.0f / 6,
                    0.2f);
    }
}

TEST_F(Guidance, TapsTheBlockerWhenTheCameraArrivesUnlessItIsGone) {
    Begin(RockWall);
    The<Camera>().GetObject().Add<GameCamera>();
    AddIndicator();
    int taps = 0;
    ComponentMapObjectData::OnSelectFirstGlobal.Add(hero.Get(), [&](ComponentMapObjectData& tapped, bool) {
        // Any other object would add 100, so a sum of 1 proves a single tap, and on the rock.
        taps += tapped.Entity() == Placed({3, 0}) ? 1 : 100;
        return true;
    });
    ExShow::ShowObject(hero, Make("deer", At({6, 0})));
    RunFor(2);
    EXPECT_EQ(taps, 1);

    ExShow::ShowObject(At({6, 0}), hero, {});
    // The rock goes after the request but before the camera arrives, so a blocker found at the
    // start may no longer exist when its tap is due.
    Placed({3, 0})->Destroy();
    RunFor(2);
    EXPECT_EQ(taps, 1);
}

TEST_F(Guidance, PreviewsTheWayOnlyToLockedGround) {
    Begin(RockWall, R"(, {"type": "LockedPathPreview"})");
    The<Camera>().GetObject().Add<GameCamera>();
    RunFor(2);
    int shows = 0;
    ExShow::OverrideShowObject({hero.Get(), [&](const ExShow::Request&) { ++shows; }});
    struct Case {
        const char* name;
        Cell cell;
        bool clicksAllowed;
        int shows;
    };
    InputSource hand;
    for (const Case& c : {Case{"locked", {5, 1}, true, 1}, Case{"taps forbidden", {5, 1}, false, 0},
                          Case{"open", {1, 1}, true, 0}, Case{"water", {7, 3}, true, 0}}) {
        SCOPED_TRACE(c.name);
        // The click event carries no position, so a pointer held over the cell has to supply it.
        const Vec3 point = The<Camera>().WorldToScreen(At(c.cell));
        hand.Press(0, {point.x, point.y});
        Step();
        shows = 0;
        Map::OnClick.Raise(nullptr, c.clicksAllowed);
        EXPECT_EQ(shows, c.shows);
        hand.Release(0);
        Step();
    }
}

TEST_F(Guidance, ReportsAMissingIndicator) {
    Begin(RockWall);
    PathIndicator::ShowPath(*hero);
    EXPECT_THAT(TakeLog(), testing::HasSubstr("PathIndicator does not exists in scene"));
}

TEST_F(Guidance, TagsTheBorderAndLeadsAroundIt) {
    // Nodes count from cell {4, 2}: the first falls on the water, which keeps its own tag, the
    // next two on {4, 1} and {4, 2}. One is given twice and [40, 0] is off the map.
    Begin("........ ........ ........ ....~...",
          R"(, {"type": "MazeBorder", "key": "walls", "nodes": [[0, -2], [0, -1], [0, 0], [0, 0], [40, 0]],
        "rects": [[0, -2, 1, 3]]}, {"type": "DiggerPathHelper", "mazeBorder": "#walls"})");
    Map::Instance()->RegionsBake();
    EXPECT_EQ(Draw([](Cell cell) { return ".~   #"[static_cast<int>(Map::Instance()->At(cell)->Tags())]; }),
              "........ ....#... ....#... ....~...");
    std::vector<NavBox> boxes;
    The<MazeBorder>().Collect(*surface, boxes);
    ASSERT_EQ(boxes.size(), 1u);
    EXPECT_EQ(boxes[0].center, (Vec3{0.5f, 0, -0.5f}));

    std::vector<Vec3> route;
    Map::OnShowRoute.Add(hero.Get(), [&](const std::vector<Vec3>& points) { route = points; });
    EXPECT_TRUE(The<DiggerPathHelper>().DrawPath(At({3, 0}), At({5, 0})));
    // The way climbs column 3, passes the border at {4, 3} and descends column 5: 3 + 2 + 3 = 8
    // steps without diagonals, so 9 points. It is reported from the target back to the start.
    ASSERT_EQ(route.size(), 9u);
    EXPECT_EQ(route.front(), At({5, 0}));
    EXPECT_FALSE(The<DiggerPathHelper>().DrawPath(At({3, 0}), At({4, 1})));
    EXPECT_TRUE(route.empty());
}

TEST_F(Guidance, GuardsAndShowsTeleports) {
    Begin(RockWall, R"(, {"type": "AvatarTeleportationBlocker"})");
    SceneObject& figure = *hero->ViewGameObject();
    figure.Add<AvatarTeleportationHandler>().Init(*hero, hero->EntityData());
    std::vector<Vec3> puffs;
    Effects::OnPuffRequested.Add(hero.Get(), [&](Vec3 position, std::string_view) {
        puffs.push_back(position);
        return Ref<SceneObject>();
    });
    EXPECT_FALSE(hero->TeleportTo(At({5, 0})));
    EXPECT_FALSE(hero->TeleportTo(At({-5, 0})));
    EXPECT_TRUE(hero->TeleportTo(At({2, 2})));
    EXPECT_EQ(puffs, (std::vector{At({0, 0}), At({2, 2})}));

    // This blocker would refuse {5, 0} by itself, so it is switched off before the other one is
    // tried.
    The<AvatarTeleportationBlocker>().SetEnabled(false);
    figure.FindOrAdd<NavAgent>();
    figure.Add<AvatarTeleportationOutMeshBlocker>().Init(*hero, hero->EntityData());
    EXPECT_TRUE(hero->TeleportTo(At({5, 0})));
    EXPECT_FALSE(hero->TeleportTo(At({30, 0})));
}

}  // namespace

}  // namespace Tolvar::SDK
