#include "land/locking/MapLocking.h"

#include "engine/drawing/SpriteView.h"
#include "engine/navigation/Navigation.h"
#include "engine/particles/Particles.h"
#include "land/locking/MapLockedObject.h"
#include "land/locking/MapLockingNavigation.h"
#include "land/overlays/LockOverlays.h"
#include "land/TestLand.h"
#include "world/map/IOpenLand.h"
#include "world/map/MapCollider.h"

namespace Tolvar::SDK {

namespace {

/// Returns a lock grid that starts in the south-west corner. Rocks block both layers, and gates only Available.
std::string LockGrid(const std::string& fields = "", const std::string& mask = R"({"type": "MapWalkableMask"})") {
    return fmt::format(R"({{"type": "MapLocking", "startPoint": [-3.5, 0, -1.5], "obstacleMask": {},
        "handles": [{{"type": "MapColliderHandle"}}, {{"type": "EntityHandle", "visibility": "HideNotVisible", "filter":
            {{"type": "EntityCategoryFilter", "ObstacleCategories": ["rocks", "gates"], "VisibilityCategories": ["rocks"]}}}}]{}}})",
                       mask, fields);
}

std::string FogOverlay(const std::string& fields) {
    return R"(, {"type": "MapLockingTilemap", "tilemaps": [{"Tilemap": "#fog", "Tile": "tiles#fog"}], )" + fields + "}";
}

constexpr const char* WallWithRock = "..~..... ..~..... ..~...f. ..r.....";
constexpr const char* BeforeTheWall = "...##### ...##### ...##### ...#####";
constexpr const char* AllRevealed = "........ ........ ........ ........";

}  // namespace

TEST(MapLocking, RevealsWhatTheStartPointReaches) {
    struct Case {
        const char *name, *ground, *fields, *flags;
    };
    const char* const lake = "..~~~~.. ..~~~~.. ..~~~~.. ..~~~~..";
    for (const Case& c : {
             Case{"around water", "........ .~~~~~~. .~....~. .~....~.", "", "........ ........ ..####.. ..####.."},
             Case{"a rock is shown but not passed", WallWithRock, "", BeforeTheWall},
             Case{"a gate lets the view through", "..~..... ..~..... ..~..... ..g.....", "",
                  "...vvvvv ...vvvvv ...vvvvv ...vvvvv"},
             Case{"no depth", lake, R"(, "obstaclePenetrationSettings": {"maxObstaclePenetration": 0})",
                  "..###### ..###### ..###### ..######"},
             Case{"depth by tag", lake, R"(, "obstaclePenetrationSettings": {"overrides": [{"Penetration": 3}]})",
                  ".....### .....### .....### .....###"},
             Case{"a start on water", "~~~~~~~~ ~~~~~~~~ ~~~~~~~~ ~.~~~~~~", "", "######## ######## ..###### ...#####"},
             Case{"grouped cells", WallWithRock,
                  R"(, "UnlockingOverride": {"type": "GroupedUnlocking", "groupedVisibilityTiles": [[2, 0]]})",
                  "...vvvvv ...vvvvv ...vvvvv ...vvvvv"},
             Case{"grouped neighbours", "..~~.... ..~~.... ..~~.... ..rr....",
                  R"(, "UnlockingOverride": {"type": "GroupedUnlocking", "groupedVisibilityTiles": [[2, 0], [3, 0]]})",
                  "...vvvvv ...vvvvv ...vvvvv ...vvvvv"},
         }) {
        SCOPED_TRACE(c.name);
        TestLand land;
        land.Build(c.ground, LockGrid(c.fields));
        EXPECT_EQ(land.LockFlags(), c.flags);
    }
}

TEST(MapLocking, UnlocksWhatStandsOnTheStartPoint) {
    TestLand land;
    land.Build("........ ........ ........ f.......", LockGrid());
    EXPECT_TRUE(land.IsShown({0, 0}) && land.IsTappable({0, 0}));
}

TEST(MapLocking, ShowsAPlacedEntityThatAppearsOnRevealedLand) {
    TestLand land;
    land.Build(WallWithRock, LockGrid());
    for (const Cell cell : {Cell{0, 1}, Cell{6, 2}}) {
        const EntityID id(1 + cell.x + cell.y * 8, {.isDefault = true});
        EntityBase::Create(TestEntities::Record("flower"), land.At(cell), {.id = id});
    }
    land.Step(4);
    EXPECT_TRUE(land.IsShown({0, 1}) && land.IsTappable({0, 1}));
    EXPECT_FALSE(land.IsShown({6, 2}) || land.IsTappable({6, 2}));
}

TEST(MapLocking, RollsBackRingByRingWhenARockIsRemoved) {
    TestLand land;
    land.Build(WallWithRock, LockGrid());
    EXPECT_TRUE(land.IsTappable({2, 0}));
    EXPECT_FALSE(land.IsTappable({6, 1}) || land.IsShown({6, 1}));
    EXPECT_EQ(OpenLand::StartPoint(), land.At({0, 0}));

    land.Placed({2, 0})->Destroy();
    land.Step(7, 1.0 / 60);
    EXPECT_EQ(land.LockFlags(), "...##### ...##### ....#### .....###");
    land.Step(20);
    EXPECT_EQ(land.LockFlags(), AllRevealed);
    EXPECT_FALSE(land.The<MapLocking>().IsRevealing());
    EXPECT_TRUE(land.IsTappable({6, 1}) && land.IsShown({6, 1}));

    land.Reload();
    EXPECT_EQ(land.LockFlags(), AllRevealed);
    land.Load({});
    EXPECT_EQ(land.LockFlags(), BeforeTheWall) << "another profile starts from fresh cells";
}

TEST(MapLocking, TakesEqualStepsNewestFirstAndTellsTheCellBeforeAllOthers) {
    TestLand land;
    land.Build("~~~~~~~~ ~~~~~~~~ ..~~~~~~ ..~~~~~~",
               LockGrid(R"(, "obstaclePenetrationSettings": {"maxObstaclePenetration": 0})"));
    std::string order;
    MapLocking& grid = land.The<MapLocking>();
    MapLocking::OnFlagsSubscribe({&grid, [&](const NodeFlagsChange& change) {
                                      order += fmt::format("{}{} ", change.position.x, change.position.y);
                                  }});
    land.Reload();
    EXPECT_EQ(std::exchange(order, {}), "00 10 01 11 ");

    MapLocking::OnFlagsSubscribe(Cell{7, 3}, {&grid, [&] { order += "cell "; }});
    EXPECT_FALSE(grid.SetFlags(Cell{7, 3}, NodeFlags::All, false));
    EXPECT_TRUE(grid.SetFlags(CellRect{7, 3, 5, 5}, NodeFlags::Visible, true));
    EXPECT_FALSE(grid.SetFlags(Bounds{{4, 0, 2}, {2, 0, 2}}, NodeFlags::Visible, true));
    EXPECT_EQ(order, "cell 73 ");

    land.Get().Unload();
    MapLocking::OnFlagsSubscribe(Cell{}, {&grid, [] {}});
    EXPECT_EQ(land.TakeLog(), "MapLocking is not initialized yet");
}

TEST(MapLocking, SumsTheCoverageOfColliders) {
    TestLand land;
    const std::string collider =
        R"({"position": [-1.5, 0, -1.5], "components": [{"type": "MapCollider", "size": [0.3, 1, 1]}]})";
    land.Build("..~..... ..~..... ..~..... ........", LockGrid(), collider + "," + collider);
    EXPECT_EQ(land.LockFlags(), BeforeTheWall);
    MapLocking::INode& node = *MapLocking::Instance()->GetNodeInfo({2, 0});
    EXPECT_NEAR(node.GetFill(NodeFlags::All), 0.6, 1e-4);
    EXPECT_EQ(node.EnumerateObjects(NodeFlags::Visible).size(), 2u);

    MapCollider& first = land.The<MapCollider>();
    EXPECT_FALSE(MapLocking::Instance()->ObjectAdd(first));
    EXPECT_NE(land.TakeLog().find("was already added"), std::string::npos);
    first.GetObject().SetActive(false);
    land.Step(30);
    EXPECT_EQ(node.GetObjectCount(), 1);
    EXPECT_EQ(land.LockFlags(), AllRevealed);
}

TEST(MapLocking, FollowsTheGroundAsItIsAtTheEndOfTheFrame) {
    TestLand land;
    land.Build(WallWithRock, LockGrid("", R"({"type": "MapCompositeMask", "masks": [{"type": "MapWalkableMask"}]})"));
    Map::Instance()->At(4, 0)->SetTags(Node::Tag::Blocked);
    Map::Instance()->At(4, 0)->SetTags(Node::Tag::Normal);
    Map::Instance()->At(2, 3)->SetTags(Node::Tag::Normal);
    land.Step(40);
    EXPECT_EQ(land.LockFlags(), AllRevealed);
    EXPECT_EQ(MapLocking::Instance()->GetNodeInfo({4, 0})->IsUnlocked, NodeFlags::All);

    const Cell outside[] = {{-1, 0}, {8, 4}};
    MapLocking::Instance()->ObstacleAdd(outside, NodeFlags::All);
    MapLocking::Instance()->ObstacleRemove(outside, NodeFlags::All);
}

TEST(MapLocking, MasksByAreaAndByNavigationMesh) {
    for (const char* mask : {R"({"type": "MapAreaMask"})", R"({"type": "MapNavigationMask"})"}) {
        SCOPED_TRACE(mask);
        TestLand land;
        land.Build(
            "..~..... ..~..... ..~..... ..~.....",
            LockGrid("", mask) + R"(, {"type": "AreaManager"}, {"type": "MapNavigation", "tags": {"Blocked": 1}})",
            R"({"position": [-3, 0, 0], "components": [{"type": "Area", "Size": [2, 1, 4]}]})");
        EXPECT_EQ(land.LockFlags(), BeforeTheWall);
    }
}

TEST(MapLocking, KeepsWalkersOffClosedGroundUntilTheRevealHasPassed) {
    TestLand land;
    land.Build(WallWithRock, LockGrid() + R"(, {"type": "MapLockingNavigation"},
        {"type": "MapNavigation", "allowRuntimeRecalculation": true})");
    land.Step(10);
    EXPECT_TRUE(Navigation::Nearest(land.At({1, 1}), 0.2f));
    EXPECT_FALSE(Navigation::Nearest(land.At({6, 2}), 0.2f));
    land.Placed({2, 0})->Destroy();
    land.Step(40);
    EXPECT_TRUE(Navigation::Nearest(land.At({6, 2}), 0.2f));
}

TEST(MapLocking, PreviewsTheCellsThatItsMaskLeavesFree) {
    TestLand land;
    land.Build("..~..... ..~..... ..~..... ........", LockGrid() + R"(, {"type": "MapLockingNavigation"})");
    std::vector<NavBox> boxes;
    land.The<MapLockingNavigation>().CollectPreview(boxes);
    EXPECT_TRUE(boxes.empty());
    land.Fill(land.The<MapLockingNavigation>(), R"({"runtimeOnly": false})");
    land.The<MapLockingNavigation>().CollectPreview(boxes);
    EXPECT_EQ(boxes.size(), 29u);
}

TEST(MapLocking, FadesDecorationsWithTheShareOfTheirCells) {
    TestLand land;
    land.Build(WallWithRock, LockGrid(),
               R"({"position": [0, 0, 0.5], "components": [{"type": "SpriteView", "key": "cloud"},
        {"type": "MapLockedObject", "size": [4, 1], "keepActive": true, "animations": [
            {"type": "SpriteAnimation"}, {"type": "ComponentToggler", "target": "#cloud"}]}]})");
    const SpriteView& cloud = *land.The<MapLockedObject>().Find<SpriteView>();
    EXPECT_FLOAT_EQ(cloud.GetColor().a, 0.75f);

    land.Placed({2, 0})->Destroy();
    land.Step(50);
    EXPECT_GT(cloud.GetColor().a, 0);
    EXPECT_LT(cloud.GetColor().a, 0.75f);
    land.Step(100);
    EXPECT_FALSE(cloud.IsEnabled() || cloud.GetObject().IsActive());
    land.The<MapLockedObject>().SetVisible(0, false);
    EXPECT_FALSE(cloud.GetObject().IsActive()) << "a fade to the value shown ends at once";
}

TEST(MapLocking, UnlockersOpenFixedCellsAndTileSetsFollow) {
    TestLand land;
    land.Build(
        WallWithRock,
        LockGrid() +
            R"(, {"type": "VisibilityLocker", "rules": [{"type": "VisibilityLocker+Tileset", "Target": "#plants"}]})",
        R"({"position": [2.5, 0, 0.5], "components": [{"type": "MapUnlocker", "groups": [
                   {"Provider": {"type": "MapUnlocker+RectProvider", "size": [2, 2]}},
                   {"Provider": {"type": "MapUnlocker+ListProvider", "nodes": [[7, 0], [9, 9]]}, "Flags": "Available"}]}]},
                  {"name": "plants", "components": [{"type": "Tilemap", "key": "plants",
                   "layers": [{"origin": [-4, 0], "rows": ["########"], "legend": {"#": "tiles#fog"}}]}]})");
    EXPECT_EQ(land.LockFlags(), "...##### ...##vv# ...##vv# ...####a");
    const Tilemap& plants = *land.The<MapLocking>().GetObject().Child("plants")->Find<Tilemap>();
    std::string shown;
    for (int x = -4; x < 4; ++x) shown += plants.GetColor({x, 0}).a > 0 ? '.' : '#';
    EXPECT_EQ(shown, "...##..#");
}

TEST(LockOverlay, PaintsByItsRule) {
    struct Case {
        const char *rule, *row;
    };
    // The columns are open, open, water, visible twice, water and closed twice.
    for (const Case& c : {
             Case{R"("visibleFlag": "NeedTrue")", "##.##..."},
             Case{R"("visibleFlag": "NeedTrue", "noTilesOnBlocked": false)", "######.."},
             Case{R"("visibleFlag": "NeedFalse")", "......##"},
             Case{R"("visibleFlag": "Any")", "........"},
             Case{R"("visibleFlag": "Any", "availableFlag": "NeedFalse")", "...##.##"},
             Case{R"("availableFlag": "NeedFalse")", "...##..."},
             Case{R"("availableFlag": "NeedFalse", "combineFlag": "Xor")", "##....##"},
             Case{R"("availableFlag": "NeedTrue", "combineFlag": "Nor")", "......##"},
         }) {
        SCOPED_TRACE(c.rule);
        TestLand land;
        land.Build("..~..~.. ..~..~.. ..~..~.. ..g..~..", LockGrid() + FogOverlay(c.rule));
        EXPECT_EQ(land.Fog().substr(0, 8), c.row);
    }
}

TEST(LockOverlay, CrossFadesAndLeavesNoCopiesBehind) {
    TestLand land;
    land.Build("..~..~.. ..~..~.. ..~..~.. ..r..~..",
               LockGrid() +
                   FogOverlay(R"("visibleFlag": "NeedFalse", "handle": {"type": "MapLockingTilemap+TileAnimation"})"));
    const Tilemap& fog = land.The<Tilemap>();
    EXPECT_EQ(fog.CellToWorld({0, 0}), (Vec3{-4, 0, -2}));
    land.Placed({2, 0})->Destroy();
    land.Step(20);
    EXPECT_FALSE(fog.HasTile({3, 0}));
    EXPECT_NEAR(fog.GetColor({3, 0, 1}).a, 0.45, 0.1);

    // A tile that comes back during its fade fades in, and its neighbour ends as it began.
    auto& overlay = land.The<MapLockingTilemap>();
    overlay.TileErase({6, 0}, true);
    overlay.TileErase({6, 1}, true);
    overlay.TilePlace({6, 1}, true);
    overlay.TilePlace({6, 0}, true);
    land.Step(64);
    EXPECT_EQ(land.Fog(), "......## ......## ......## ......##");
    EXPECT_EQ(land.Fog(1), AllRevealed);
    for (const Cell3 cell : fog.UsedCells()) EXPECT_EQ(fog.GetColor(cell).a, 1);
}

TEST(LockOverlay, EmitsParticlesFromErasedCells) {
    TestLand land;
    land.Build(
        WallWithRock,
        LockGrid() + R"(, {"type": "Particles", "key": "puffs", "rate": 0})" +
            FogOverlay(
                R"("visibleFlag": "NeedFalse", "handle": {"type": "MapLockingTilemap+Particles", "cleanupParticles": "#puffs"})"));
    MapLocking::Instance()->SetFlags(Cell{5, 2}, NodeFlags::Visible, true);
    ASSERT_EQ(land.The<Particles>().LiveCount(), 1);
    EXPECT_EQ(land.The<Particles>().Live()[0].position, land.At({5, 2}));
    EXPECT_EQ(land.Fog(), "...##### ...##.## ...##### ...#####");
}

TEST(LockOverlay, IgnoredAreasOverlapAreReplacedAndEndWithTheirKey) {
    TestLand land;
    land.Build(WallWithRock, LockGrid() + FogOverlay(R"("visibleFlag": "NeedFalse")"));
    SceneObject &first = SceneObject::Create("first"), &second = SceneObject::Create("second");
    const Cell west[] = {{3, 3}, {4, 3}}, middle[] = {{4, 3}, {5, 3}, {40, 3}}, east[] = {{7, 3}};
    const auto row = [&] { return land.Fog().substr(0, 8); };
    MapLockingTilemap::IgnoredAreaAdd(west, &first, false);
    MapLockingTilemap::IgnoredAreaAdd(middle, &second, false);
    MapLockingTilemap::IgnoredAreaRemove(&second, false);
    EXPECT_EQ(row(), ".....###");
    MapLockingTilemap::IgnoredAreaAdd(east, &first, false);
    EXPECT_EQ(row(), "...####.");
    first.DestroyNow();
    land.Reload();
    EXPECT_EQ(row(), "...#####");
}

}  // namespace Tolvar::SDK
