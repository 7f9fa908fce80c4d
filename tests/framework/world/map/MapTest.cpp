/*
 * Checks the grid map: turning world points into cells and back, finding cells under or around a
 * box, merging ground tags, and placing, seeing and snapping objects. Most tests call Load to
 * build the default 50 x 50 map, Put things on it and read the result back from the nodes. Map and
 * node events are static, so a listener can be added before Load to watch the baking, or after Put
 * to leave the first placement out.
 */
#include "world/map/MapSettings.h"
#include "world/map/TestMap.h"

namespace Tolvar::SDK {
namespace {

using testing::ElementsAre;
using Tag = Node::Tag;

std::vector<Cell> Positions(const std::vector<Node*>& nodes) {
    std::vector<Cell> cells;
    for (const Node* node : nodes) cells.push_back(node->Position);
    return cells;
}

TEST_F(MapTest, CountsCellsFromTheLowestCorner) {
    Load();
    // The middle of the first cell is at -24.5.
    EXPECT_EQ(Grid().World2Map({-24, 7, -25}), (Cell{0, 0})) << "a half goes to the even cell";
    // -23 lies 1.5 cells above the first middle and -22 lies 2.5; both round to the even 2.
    EXPECT_EQ(Grid().World2Map({-23, 0, -22}), (Cell{2, 2}));
    EXPECT_EQ(Grid().Map2World(Cell{3, 49}), (Vec3{-21.5f, 0, 24.5f}));
    // World cells count from the middle of the map, so half its size is added: 1 + 25 = 26 and -1
    // + 25 = 24.
    EXPECT_EQ(Map::WorldGrid2MapGrid({1, -1}), (Cell{26, 24}));
    EXPECT_EQ(Grid().At(50, 0), nullptr);
    EXPECT_EQ(Grid().At(0, -1), nullptr);
    EXPECT_EQ(Grid().At(2500), nullptr);
    // The last index is 49 x 50 + 49 = 2499, so 2500 is one past the end and yields null.
    EXPECT_EQ(Grid().At(2499)->Position, (Cell{49, 49}));
    EXPECT_EQ(Grid().At(49, 49)->NodeInGridIndex(), 2499);
}

TEST_F(MapTest, FindsCellsUnderAndAroundABox) {
    Load();
    const Vec3 corner = Grid().Map2World(Cell{0, 0});
    const Bounds cell{Grid().Map2World(Cell{5, 5}), {1, 1, 1}};
    EXPECT_THAT(Positions(Grid().GetNodesInArea(cell)), ElementsAre(Cell{5, 5}));
    // The box spans -26 to -23 on both axes, and the part beyond the edge at -25 is dropped. The
    // order counts too: x and y run downwards, y fastest.
    EXPECT_THAT(Positions(Grid().GetNodesInArea({corner, {3, 1, 3}})),
                ElementsAre(Cell{1, 1}, Cell{1, 0}, Cell{0, 1}, Cell{0, 0}));
    // Walks the four sides of the ring in turn. A corner ends one side and starts the next, so it
    // is listed twice: 12 entries for 8 cells.
    EXPECT_THAT(Positions(Grid().GetNodesAroundArea(cell)),
                ElementsAre(Cell{4, 4}, Cell{5, 4}, Cell{6, 4}, Cell{6, 4}, Cell{6, 5}, Cell{6, 6}, Cell{6, 6},
                            Cell{5, 6}, Cell{4, 6}, Cell{4, 6}, Cell{4, 5}, Cell{4, 4}));
    EXPECT_THAT(Positions(Grid().GetNodesAroundArea({corner, {1, 1, 1}})),
                ElementsAre(Cell{1, 0}, Cell{1, 1}, Cell{1, 1}, Cell{0, 1}));
    EXPECT_THAT(Grid().GetNodesAroundArea({{100, 0, 0}, {1, 1, 1}}), testing::IsEmpty());
}

// Road and Path give Sidewalk in either order, and Blocked wins from either side. Between Border
// and Road the applied tag wins, so swapping the arguments changes the result.
TEST(Node, MergesGround) {
    struct Case {
        Tag source, applied, merged;
    };
    for (const auto& [source, applied, merged] : {
             Case{Tag::Road, Tag::Path, Tag::Sidewalk},
             Case{Tag::Path, Tag::Road, Tag::Sidewalk},
             Case{Tag::Road, Tag::Normal, Tag::Road},
             Case{Tag::Border, Tag::Road, Tag::Road},
             Case{Tag::Road, Tag::Border, Tag::Border},
             Case{Tag::Blocked, Tag::Border, Tag::Blocked},
             Case{Tag::Normal, Tag::Blocked, Tag::Blocked},
         }) {
        EXPECT_EQ(Node::TagsMerge(source, applied), merged) << static_cast<int>(source);
    }
}

TEST_F(MapTest, BakesRegionsAndTellsLaterChanges) {
    content.Write("MapSettings.json", R"({"type": "MapSettings", "tagSettings":
        {"Normal": {"Color": "#00ff00"}, "Blocked": {"Walkable": false}}})");
    int changes = 0;
    // Added before Load, so that a change raised while the regions are baked would be counted.
    Node::OnTagChanged.Add(nullptr, [&changes](Node&) { ++changes; });
    Load(R"(, "size": [10, 8], "regions": [{"x": 1, "y": 1, "width": 2, "height": 1, "tags": "Road"},
                                           {"x": 2, "y": 1, "width": 20, "height": 1, "tags": "Path"}])");
    EXPECT_EQ(Grid().At(1, 1)->Tags(), Tag::Road);
    // Both regions cover x = 2, so their tags merge here. The second one is 20 wide and is cut off
    // at the last column, 9.
    EXPECT_EQ(Grid().At(2, 1)->Tags(), Tag::Sidewalk);
    EXPECT_EQ(Grid().At(9, 1)->Tags(), Tag::Path);
    EXPECT_EQ(changes, 0);

    Node& node = *Grid().At(0, 0);
    // Normal has an entry without Walkable, which leaves it walkable. Road has no entry at all, so
    // below it is not walkable and its colour is magenta.
    EXPECT_TRUE(node.Walkable());
    node.SetTags(Tag::Blocked);
    node.SetTags(Tag::Blocked);
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(node.Walkable());
    EXPECT_FALSE(Grid().At(1, 1)->Walkable()) << "nothing is said of roads";
    EXPECT_EQ(MapSettings::GetColor(Tag::Road), (Color{1, 0, 1, 1}));
}

TEST_F(MapTest, KnowsWhoCoversWhichCells) {
    Load();
    std::string diary;
    const auto note = [&diary](auto& event, const char* what) { event.Add(nullptr, [=, &diary] { diary += what; }); };
    Thing& house = Put({0, 0, 0}, {2, 0, 2});
    EXPECT_THAT(CellsOf(house), ElementsAre(Cell{24, 24}, Cell{25, 24}, Cell{24, 25}, Cell{25, 25}));

    note(Map::OnObjectAdd, "add ");
    note(Map::OnObjectRemove, "remove ");
    note(Map::OnNodeAdd, "+");
    note(Map::OnNodeRemove, "-");
    // An object that already lies on the map is first taken off its four cells and then added
    // again, or Count would reach 2. Both times its own event follows those of its cells.
    Grid().ObjectPut(house);
    EXPECT_EQ(diary, "----remove ++++add ");
    EXPECT_EQ(Grid().At(25, 25)->Count(), 1);
    EXPECT_TRUE(Grid().At(25, 25)->IsFree(&house));
    EXPECT_FALSE(Grid().At(25, 25)->IsFree(nullptr));

    Grid().ObjectPut(house, -1);
    EXPECT_TRUE(Grid().At(25, 25)->IsFree(nullptr)) << "below the ground";

    int asked = 0;
    for (const bool answer : {false, true}) {
        // One refusal is enough even though the later listener agrees, yet both are asked. The
        // refused object ends up in no cell.
        Map::CanAddObject.Add(nullptr, [&asked, answer](IMapObject&) { return ++asked, answer; });
    }
    Grid().ObjectPut(house);
    EXPECT_EQ(asked, 2);
    EXPECT_THAT(CellsOf(house), testing::IsEmpty());
}

// Areas switch off what they hide as soon as they hear of it.
TEST_F(MapTest, LetsListenersTakeAnObjectAway) {
    Load();
    Thing& house = Put({0, 0, 0}, {2, 0, 2});
    // OnNodeAdd is raised for each cell, so the object goes inactive while ObjectPut is still at
    // work. No cell may be left holding it.
    Map::OnNodeAdd.Add(nullptr, [](Node&, IMapObject& object) { object.GetObject().SetActive(false); });
    Grid().ObjectPut(house);
    EXPECT_THAT(CellsOf(house), testing::IsEmpty());
}

TEST_F(MapTest, FindsWhatOneSeesAtAPoint) {
    Load();
    Thing& tree = Put({0.5f, 0, 0.5f}, {1, 3, 1});
    Thing& house = Put({3, 0, 3}, {2, 2, 2});
    // Seen at 45 degrees, the 1 x 1 tree looks as wide as its diagonal. Half of that is 0.707, so
    // 0.65 to the side still hits it and 0.75 misses.
    const Vec3 right = GameCamera::Camera()->GetObject().RightAxis();
    struct Case {
        const char* name;
        const Thing* seen;
        Vec3 foot;
        float across, up;
    };
    for (const Case& c : {
             Case{"foot of the tree", &tree, tree.Position(), 0, 0},
             Case{"its left edge", &tree, tree.Position(), -0.65f, 1},
             Case{"its right edge", &tree, tree.Position(), 0.65f, 1.5f},
             Case{"its top, before the house", &tree, tree.Position(), 0, 2.9f},
             Case{"beside it", nullptr, tree.Position(), 0.75f, 2},
             Case{"the house behind it", &house, house.Position(), 1, 0.5f},
             Case{"the roof", &house, house.Position(), -1.2f, 1.9f},
             Case{"the sky", nullptr, house.Position(), 0, 4.5f},
         }) {
        SCOPED_TRACE(c.name);
        const Vec3 ground = GameCamera::PointRaycast(c.foot + right * c.across + Up * c.up);
        // The lookup must settle which object is in front: at 2.9 above the foot of the tree the
        // line of sight also crosses the house.
        EXPECT_EQ(Grid().GetObject(ground, 0), static_cast<const IMapObject*>(c.seen));
    }
}

TEST_F(MapTest, PutsThingsOnWholeCells) {
    Load();
    struct Case {
        const char* name;
        Vec3 size;
        float x, snapped;
    };
    // Sizes are rounded up to whole cells, 1.5 to 2. An odd count is centred on a half, an even
    // one on a whole number. At the edge, 25 - 1 = 24 keeps both cells inside.
    for (const Case& c : {Case{"odd", {3, 1, 1}, 7.9f, 7.5f}, Case{"half to even", {2, 1, 1}, 7.5f, 8},
                          Case{"half to even below", {2, 1, 1}, 6.5f, 6}, Case{"part of a cell", {1.5f, 1, 1}, 7.4f, 7},
                          Case{"inside the map", {2, 1, 1}, 100, 24}}) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(Map::SnapToNavGrid({c.x, 2, 0}, c.size, false).x, c.snapped);
        // A turned object swaps its x and z sizes, so the same snapping shows on z.
        EXPECT_EQ(Map::SnapToNavGrid({0, 2, c.x}, c.size, true).z, c.snapped);
    }
    EXPECT_TRUE(Map::IsWithinMapBorders({23, 0, 0}, {4, 1, 1}, false));
    EXPECT_FALSE(Map::IsWithinMapBorders({23.5f, 0, 0}, {4, 1, 1}, false));
    // The box reaches from -0.2 up to 2, which makes its height 2.2 and its middle 0.9.
    EXPECT_EQ(Map::GetBoundingBox({0, 0, 0}, {1, 2, 3}, true), (Bounds{{0, 0.9f, 0}, {3, 2.2f, 1}}));
    // On x the box runs from 0.2 to 1.2 and touches two cells: the first middle, 0.5, plus half of
    // 2 gives 1.5. On z it is 0.5 plus half of 1.
    const Bounds cells = Map::SnapToNavGrid(Bounds{{0.7f, 0, 0.5f}, {1, 1, 1}});
    EXPECT_EQ(cells, (Bounds{{1.5f, 0, 1}, {2, 0, 1}})) << "from the middle of the first one";
}

TEST_F(MapTest, FindsTheNearestFreePlace) {
    Load();
    Put({0.5f, 0, 0.5f}, {3, 0, 3});
    Thing& rock = Put({10.5f, 0, 0.5f});
    Vec3 place;
    EXPECT_TRUE(Map::FindFreeSpace(rock, {5.2f, 1, 0.5f}, place));
    // A wanted place that is free keeps its height of 1, while one found by searching, as below,
    // has height 0.
    EXPECT_EQ(place, (Vec3{5.5f, 1, 0.5f}));
    EXPECT_TRUE(Map::FindFreeSpace(rock, {1.5f, 1, 0.5f}, place));
    EXPECT_EQ(place, (Vec3{2.5f, 0, 0.5f}));
    EXPECT_FALSE(Map::FindFreeSpace(rock, {0.5f, 0, 0.5f}, place)) << "small things don't look far";
    EXPECT_TRUE(Map::FindFreeSpace(rock, {0.5f, 0, 0.5f}, place, 2));

    Put({-23.5f, 0, -24}, {1, 0, 2});
    Thing& house = Put({10, 0, 10}, {2, 0, 2});
    // One cell to the left the house would clear the block, but it would cover -26 to -24 and
    // leave the map at -25.
    EXPECT_TRUE(Map::FindFreeSpace(house, {-24, 0, -24}, place, 2));
    EXPECT_EQ(place, (Vec3{-22, 0, -24})) << "not half beside the map";

    Map::IsNodeAvailable.Add(nullptr, [](const IMapObject&, const Node&) { return false; });
    EXPECT_FALSE(Map::FindFreeSpace(house, {-10, 0, 0}, place));
}

}  // namespace
}  // namespace Tolvar::SDK
