/*
 * Spawns small tile maps and checks what the components on them leave behind: tags on the map
 * grid, child maps per layer, one merged shore mesh, and the cells under a world box. The fixture
 * writes two templates and one set of tiles that the tests share. A test passes Spawn its layers
 * and, where needed, the text of extra components. The shore is checked only after Step has run
 * some frames, because it isn't read straight after spawning.
 */
#include "core/runtime/Delay.h"
#include "engine/tiles/TestTiles.h"
#include "world/map/TestMap.h"
#include "world/tiles/ExTilemap.h"
#include "world/tiles/GridNoise.h"
#include "world/tiles/TiledShore.h"
#include "world/tiles/TilemapOptimizer.h"

namespace Tolvar::SDK {
namespace {

class TilemapComponentsTest : public MapTest {
protected:
    TilemapComponentsTest() {
        Delay::Init();
        SceneObject::Create("core").Add<Delay>();
        content.Write("part.json", R"({"object": {"components": [{"type": "TiledShorePart"}]}})");
        content.Write("loose.json", R"({"object": {
            "components": [{"type": "TiledShorePart", "mode": "Sprite", "shoreRenderer": "#foam"}],
            "children": [{"components": [{"type": "SpriteView", "key": "foam", "sprite": "tiles#a"}]}]}})");
        // The four bank tiles differ only in the signs of their scale, so the shore test can tell
        // the direction of each mirrored form apart. "unlisted" has the sprite #b, which no entry
        // of Shore names.
        tiles.Define(R"("grass": {"sprite": "#h"}, "rock": {"sprite": "#g", "collider": "Grid"},
            "road": {"type": "UtilityTile", "groupMask": 4},
            "flowers": {"type": "RandomTile", "Sprites": ["#a", "#b", "#c", "#d"], "RandomAngle": [0, 90]},
            "bank": {"type": "TileEx", "sprite": "#a", "gameObject": "part"},
            "bank-x": {"type": "TileEx", "sprite": "#a", "gameObject": "part", "scale": [-1, 1]},
            "bank-y": {"type": "TileEx", "sprite": "#a", "gameObject": "part", "scale": [1, -1]},
            "bank-xy": {"type": "TileEx", "sprite": "#a", "gameObject": "part", "scale": [-1, -1]},
            "unlisted": {"type": "TileEx", "sprite": "#b", "gameObject": "part"},
            "foam": {"type": "TileEx", "gameObject": "loose"})");
    }

    static constexpr const char* Shore = R"(, {"type": "TiledShore", "directions": [
        {"Sprites": ["tiles#a"], "Direction": [0, 1, 0]}, {"Sprites": ["tiles#a"]}]})";

    TestTiles tiles{content};
};

TEST_F(TilemapComponentsTest, ObstaclesTagTheMapAfterEveryBake) {
    Load(R"(, "regions": [{"x": 24, "y": 25, "width": 4, "height": 1, "tags": "Path"}])");
    tiles.Spawn(R"({"origin": [-1, 0], "rows": [".ooo"], "legend": {".": "tiles#grass", "o": "tiles#rock"}},
                   {"z": 1, "rows": [" =                                        ="], "legend": {"=": "tiles#road"}})",
                R"(, {"type": "TilemapObstacles", "tagOverrides": [{"TileGroup": 2, "MapTag": "Road"}]})");
    // The first pass reads the tags after spawning, the second after a new bake. Tags that a bake
    // wiped and nothing put back would fail the second pass.
    for (int bake = 0; bake < 2; ++bake) {
        std::vector<Node::Tag> tags;
        // These are the centres of cells -1 to 3: grass, rock, rock with a road above it, rock,
        // and no tile.
        for (const float x : {-0.5f, 0.5f, 1.5f, 2.5f, 3.5f}) tags.push_back(Grid().At(Vec3{x, 0, 0.5f})->Tags());
        using enum Node::Tag;
        // Grass has no collider, so the region's Path stays. In cell 1 the road's override wins
        // over the rock: its groupMask 4 is bit 2, which is TileGroup 2.
        EXPECT_EQ(tags, (std::vector{Path, Blocked, Road, Blocked, Normal}));
        Grid().RegionsBake();
    }
}

TEST_F(TilemapComponentsTest, TheOptimizerSplitsLayersAndKeepsEveryLook) {
    Tilemap& source =
        tiles.Spawn(R"({"rows": ["********o"], "legend": {"*": "tiles#flowers", "o": "tiles#rock"}},
                                     {"z": 1, "rows": ["o"], "legend": {"o": "tiles#rock"}},
                                     {"z": 2, "rows": ["."], "legend": {".": "tiles#grass"}})",
                    R"(, {"type": "GridNoise"}, {"type": "TilemapRenderer", "mode": "Individual", "order": 7},
                                     {"type": "TilemapOptimizer", "requireSorting": ["tiles#rock"]})");
    // Layers 0 and 2 get a child each. Layer 1 holds nothing but rock, which requires sorting and
    // therefore stays in the source map.
    const auto children = source.GetObject().Children();
    ASSERT_EQ(children.size(), 2u);
    EXPECT_EQ(children[0]->Name(), "Ground: 0");
    EXPECT_EQ(children[1]->Name(), "Ground: 2");
    EXPECT_THAT(source.UsedCells(), testing::UnorderedElementsAre(Cell3{8, 0, 0}, Cell3{0, 0, 1}));
    EXPECT_EQ(children[0]->Find<TilemapRenderer>()->GetMode(), TilemapRenderer::Mode::Chunk);
    EXPECT_EQ(children[0]->Find<TilemapRenderer>()->SortingOrder(), 7);

    const Tilemap& split = *children[0]->Find<Tilemap>();
    for (int x = 0; x < 8; ++x) {
        // The flowers have left the source, so they are set there again. Both maps must then pick
        // the same one of the four sprites and the same angle for a cell, so the choice has to be
        // repeatable across maps.
        source.SetTile({x, 0, 0}, tiles.Get("flowers"));
        EXPECT_EQ(split.GetSprite({x, 0, 0}), source.GetSprite({x, 0, 0}));
        EXPECT_EQ(split.GetTransform({x, 0, 0}), source.GetTransform({x, 0, 0}));
    }
}

TEST_F(TilemapComponentsTest, TheShoreBecomesOneMeshWithDirections) {
    const std::string layer = R"({"rows": ["1234?f"], "legend": {"1": "tiles#bank", "2": "tiles#bank-x",
        "3": "tiles#bank-y", "4": "tiles#bank-xy", "?": "tiles#unlisted", "f": "tiles#foam"}})";
    SceneObject& gone = tiles.Spawn(layer).GetObject();
    Step();
    gone.DestroyNow();  // It leaves its registrations behind.
    Tilemap& map = tiles.Spawn(layer, Shore);
    Step(3);

    // The bank cells 0 to 3 have gone into the mesh. The unlisted tile and the loose one keep
    // their cells.
    EXPECT_THAT(map.UsedCells(), testing::UnorderedElementsAre(Cell3{4, 0, 0}, Cell3{5, 0, 0}));
    const auto& vertices = map.GetObject().Child("Shore (Ground)")->Find<MeshView>()->GetMesh()->Vertices();
    // Four vertices make a quad, so the mesh has five. The first four belong to the banks in order
    // of x, as their positions from 0.5 to 3.5 show.
    ASSERT_EQ(vertices.size(), 5u * 4);
    const Vec3 tangents[] = {{1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {-1, 0, 0}};
    for (size_t i = 0; i < 4; ++i) {
        EXPECT_EQ(vertices[i * 4].tangent, tangents[i]) << i;
        EXPECT_EQ(vertices[i * 4].position, (Vec3{static_cast<float>(i) + 0.5f, 0, 0.5f})) << i;
    }
    EXPECT_EQ(vertices[0].normal, Up);
    EXPECT_TRUE(map.GetObject().FindAllBelow<SpriteView>().empty());

    // A bank that is set after the mesh was built stays an ordinary tile, without a spawned
    // object.
    map.SetTile({0, 0, 0}, tiles.Get("bank"));
    Step(3);
    EXPECT_TRUE(map.HasTile({0, 0, 0}));
    EXPECT_FALSE(map.GetSpawnedObject({0, 0, 0}));
}

TEST_F(TilemapComponentsTest, LooseSpritesAloneMakeNoShore) {
    const Tilemap& map = tiles.Spawn(R"({"rows": ["f"], "legend": {"f": "tiles#foam"}})", Shore);
    Step(3);
    EXPECT_EQ(TakeLog(), "Empty mesh!");
    EXPECT_FALSE(map.GetObject().FindBelow<MeshView>());
}

TEST_F(TilemapComponentsTest, ABoxOfTheWorldCoversCellsUpToItsFarCorner) {
    Tilemap& map = tiles.Spawn(R"({"z": 2, "rows": ["."], "legend": {".": "tiles#grass"}})");
    map.GetObject().SetPosition({10, 1, 0});
    EXPECT_EQ(ExTilemap::GetProjectedPoint(map, {3, 8, 4}), (Vec3{3, 1, 4}));
    // The box spans x 8.5 to 12.5 and z -0.5 to 1.5, which is -1.5 to 2.5 and -0.5 to 1.5 from the
    // map's origin. Rounded down, that is -2 to 2 and -1 to 1. The far cell is the exclusive end,
    // so the size is 4 by 2.
    EXPECT_EQ(ExTilemap::GetBoundsOnTilemap(&map, {10.5f, 5, 0.5f}, {4, 2}), (CellBox{{-2, -1, 2}, {4, 2, 1}}));
    EXPECT_EQ(ExTilemap::GetBoundsOnTilemap(nullptr, {}, {4, 2}), CellBox());
}

}  // namespace
}  // namespace Tolvar::SDK
