/*
 * Spawns tile maps from JSON and checks what their cells show, how long colours and spawned
 * objects last, and how cells relate to the world. Writing a tile makes rule tiles around it
 * choose their sprite, transform and object anew. SpriteAt tells which sprite a cell ended up
 * with, and Probe how it is turned or mirrored.
 */
#include "engine/tiles/Tilemap.h"

#include "engine/chance/Random.h"
#include "engine/tiles/RuleTile.h"
#include "engine/tiles/TestTiles.h"

namespace Engine {
namespace {

class TilemapTest : public testing::Test {
protected:
    // In a rule's neighbors, 1 asks for the same tile and 0 for nothing; the second entry is the
    // cell above and the seventh the one below. The first rule that fits wins, so the straight
    // piece must stand before the end, which would fit there too.
    TilemapTest() {
        content.Write("post.json", R"({"object": {"name": "post"}})");
        // A road shows "a" between two roads, "b" at an end that opens upwards, and "c" two cells left of a rock.
        tiles.Define(R"(
            "rock": {"sprite": "#d", "flags": "LockAll"},
            "road": {"type": "RuleTile", "defaultSprite": "#e", "rules": [
                {"neighbors": [0, 1, 0, 0, 0, 0, 1], "ruleTransform": "Rotated", "sprites": ["#a"]},
                {"neighbors": [0, 1], "ruleTransform": "Rotated", "sprites": ["#b"], "gameObject": "post"},
                {"neighbors": [1], "offsets": [[2, 0, 1]], "ruleTransform": "MirrorX", "sprites": ["#c"]}]},
            "trail": {"type": "RuleOverrideTile", "tile": "#road", "sprites": [["#b", "#f"]]},
            "blank": {"type": "RuleTile", "defaultSprite": "#e", "rules": [{"output": "Random"}]})");
    }

    // TestTiles keeps a reference to the content, so the content is declared first and destroyed
    // last.
    TestContent content;
    TestTiles tiles{content};
};

TEST_F(TilemapTest, PaintsRowsAndTurnsRulesToFit) {
    // Rows run from the top down: the first fills y 5 and the second y 4, both from x -1.
    const Tilemap& map = tiles.Spawn(R"({"origin": [-1, 4], "rows": ["### t", "  ? t"],
        "legend": {"#": "tiles#road", "t": "tiles#trail", "?": "tiles#blank"}})");
    struct Case {
        const char* name;
        Cell3 cell;
        const char* sprite;
        Cell probe;
    };
    // The probe tells the turns apart: a quarter turn clockwise takes (1, 2) to (2, -1), the
    // opposite one to (-2, 1). The blank tile's rule has no conditions and so fits, which leaves
    // its cell without even the default sprite.
    for (const Case& c :
         {Case{"an end that opens to the right", {-1, 5, 0}, "b", {2, -1}},
          Case{"a straight piece", {0, 5, 0}, "a", {2, -1}},
          Case{"an end that opens to the left", {1, 5, 0}, "b", {-2, 1}},
          Case{"an override joins itself", {3, 4, 0}, "f", {1, 2}},
          Case{"a rule without sprites", {1, 4, 0}, "-", {1, 2}}, Case{"an empty cell", {0, 4, 0}, "-", {1, 2}}}) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(tiles.SpriteAt(map, c.cell), c.sprite);
        EXPECT_EQ(tiles.Probe(map.GetTransform(c.cell)), c.probe);
    }
    EXPECT_EQ(map.CellBounds(), (CellBox{{-1, 4, 0}, {5, 2, 1}}));
}

TEST_F(TilemapTest, LooksAfterAnyWritesAsAfterAFullRefresh) {
    Tilemap& map = tiles.Spawn();
    const Ref<TileBase> choices[] = {nullptr, nullptr, tiles.Get("rock"), tiles.Get("road"), tiles.Get("trail")};
    // There are two layers because one road rule looks a layer up and two cells across.
    const CellBox area{{-2, -2, 0}, {5, 4, 2}};
    const auto look = [&] {
        std::string text;
        for (size_t i = 0; i < area.Count(); ++i) {
            const Cell probe = tiles.Probe(map.GetTransform(area.CellAt(i)));
            text += fmt::format("{}{}{} ", tiles.SpriteAt(map, area.CellAt(i)), probe.x, probe.y);
        }
        return text;
    };
    Random random(3);
    for (int write = 0; write < 200; ++write) {
        map.SetTile(area.CellAt(static_cast<size_t>(random.Whole(0, 40))), random.Pick(choices));
        // SetTile must already have refreshed each cell whose rules look at the written one, or
        // the full refresh below changes the text.
        const std::string before = look();
        map.RefreshAllTiles();
        ASSERT_EQ(before, look()) << "after write " << write;
    }
}

TEST_F(TilemapTest, KeepsColoursThroughRefreshesAndObeysLocks) {
    Tilemap& map = tiles.Spawn(R"({"rows": ["###o"], "legend": {"#": "tiles#road", "o": "tiles#rock"}})");
    const Color red{1, 0, 0, 1};
    map.SetColor({0, 0, 0}, red);
    map.SetTileFlags({0, 0, 0}, TileFlags::LockAll);
    // The locks hold back the setters for colour and transform, not the new sprite that cell 0
    // gets when its neighbour goes.
    map.SetTile({1, 0, 0}, nullptr);
    EXPECT_EQ(tiles.SpriteAt(map, {0, 0, 0}), "e");
    EXPECT_EQ(map.GetColor({0, 0, 0}), red);

    for (const Cell3 cell : {Cell3{1, 0, 0}, Cell3{3, 0, 0}}) {  // empty, and locked
        map.SetColor(cell, red);
        map.SetTransform(cell, TileScale(2, 2));
        EXPECT_EQ(map.GetColor(cell), White);
        EXPECT_EQ(map.GetTransform(cell), Matrix4());
    }
    // A colour and a transform that come along with the tile get past its locks. A later plain
    // SetTile starts from white again.
    map.SetTile({{3, 0, 0}, tiles.Get("rock"), red, TileScale(2, 2)});
    EXPECT_EQ(map.GetColor({3, 0, 0}), red);
    EXPECT_EQ(map.GetTransform({3, 0, 0}), TileScale(2, 2));
    map.SetTile({3, 0, 0}, tiles.Get("road"));
    EXPECT_EQ(map.GetColor({3, 0, 0}), White);
}

TEST_F(TilemapTest, CopiesBlocksWithXFastest) {
    Tilemap& map = tiles.Spawn(R"({"rows": ["o ", "#o"], "legend": {"#": "tiles#road", "o": "tiles#rock"}})");
    const std::vector<Ref<TileBase>> block = map.GetTilesBlock(map.CellBounds());
    EXPECT_EQ(block, (std::vector<Ref<TileBase>>{tiles.Get("road"), tiles.Get("rock"), tiles.Get("rock"), nullptr}));
    map.SetTilesBlock({{5, 5, 1}, {2, 2, 1}}, block);
    // Clearing does not shrink the bounds: they span the old and the new block until
    // CompressBounds.
    map.SetTilesBlock({{0, 0, 0}, {2, 2, 1}}, std::vector<Ref<TileBase>>(4));
    EXPECT_EQ(map.CellBounds(), (CellBox{{0, 0, 0}, {7, 7, 2}}));
    map.CompressBounds();
    EXPECT_EQ(map.CellBounds(), (CellBox{{5, 5, 1}, {2, 2, 1}}));
}

TEST_F(TilemapTest, SpawnsAnObjectOnceAndRemovesItWithItsRule) {
    Tilemap& map = tiles.Spawn(R"({"rows": ["##"], "legend": {"#": "tiles#road"}})");
    content.engine.Step();
    const Ref<SceneObject> left = map.GetSpawnedObject({0, 0, 0}), right = map.GetSpawnedObject({1, 0, 0});
    ASSERT_TRUE(left && right);
    EXPECT_EQ(left->Position(), (Vec3{0.5f, 0, 0.5f}));
    EXPECT_EQ(left->ForwardAxis(), Right);

    // The former right end becomes a straight piece, whose rule has no object, so its post goes.
    // The left one must stay the same object, and the new end gets its own, which makes two.
    map.SetTile({2, 0, 0}, tiles.Get("road"));
    content.engine.Step();
    EXPECT_EQ(map.GetSpawnedObject({0, 0, 0}), left);
    EXPECT_FALSE(right);
    EXPECT_EQ(map.GetObject().Children().size(), 2u);
    map.ClearAllTiles();
    content.engine.Step();
    EXPECT_TRUE(map.GetObject().Children().empty());
}

TEST_F(TilemapTest, ConvertsCellsToTheWorldAndBack) {
    Tilemap& map = tiles.Spawn();
    map.GetObject().SetPosition({10, 0, 0});
    EXPECT_EQ(map.CellToWorld({-3, 2, 0}), (Vec3{7, 0, 2}));
    map.GetObject().Turn({20, 45, 0});
    for (int swizzle = 0; swizzle < 6; ++swizzle) {
        // Unequal cell sizes expose mixed-up axes. CellToWorld gives a cell's corner, so rounding
        // must not tip the point into the next cell.
        map.SetLayoutGrid({{2, 0.5f, 1}, static_cast<CellSwizzle>(swizzle)});
        EXPECT_EQ(map.WorldToCell(map.CellToWorld({-3, 2, 1})), (Cell3{-3, 2, 1})) << swizzle;
    }
}

TEST_F(TilemapTest, AnIsometricRuleIsMirroredAcrossTheDiagonal) {
    tiles.Define(R"("wall": {"type": "IsometricRuleTile", "defaultSprite": "#e", "rules": [
        {"neighbors": [1], "offsets": [[1, 0, 0]], "ruleTransform": "MirrorX", "sprites": ["#a"]}]})");
    const Tilemap& map = tiles.Spawn(R"({"origin": [0, 0], "rows": ["#   ", "# ##"], "legend": {"#": "tiles#wall"}})");
    // Mirroring swaps x and y here: the offset (1, 0) also matches as (0, 1), but not as (-1, 0),
    // where cell (3, 0) has its one neighbour.
    EXPECT_EQ(tiles.SpriteAt(map, {2, 0, 0}), "a") << "the rule as written";
    EXPECT_EQ(tiles.SpriteAt(map, {0, 0, 0}), "a") << "a neighbour along the other axis";
    EXPECT_EQ(tiles.SpriteAt(map, {3, 0, 0}), "e") << "the mirror image of a square grid";
}

}  // namespace
}  // namespace Engine
