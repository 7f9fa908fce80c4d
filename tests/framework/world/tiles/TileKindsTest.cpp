/*
 * Checks how the kinds of tiles choose their sprite, transform, tint and collider. The tests
 * define tiles in JSON through TestTiles, spawn a tilemap, set tiles and read back what it shows;
 * Probe reveals a matrix by where it moves the point (1, 2). Groups match only after
 * TileExSettings::InitStaticData has taken in the settings that the fixture writes. Random tiles
 * draw on a hash of their cell, or on the value set in a GridNoise on the map.
 */
#include "engine/tiles/TestTiles.h"
#include "world/tiles/GridNoise.h"
#include "world/tiles/RandomTile.h"
#include "world/tiles/RuleTileEx.h"
#include "world/tiles/TileEx.h"
#include "world/Types.h"

namespace Tolvar::SDK {
namespace {

class TileKindsTest : public testing::Test {
protected:
    TileKindsTest() {
        RegisterWorldTypes();
        content.Write("TileExSettings.json",
                      R"({"type": "TileExSettings", "Groups": [{}, {}, {"IsUtilityTag": true}]})");
    }

    TestContent content;
    TestTiles tiles{content};
};

TEST_F(TileKindsTest, GroupsMatchOnceTheSettingsAreLoaded) {
    // The fixture has only written the file so far, so not even equal masks match.
    EXPECT_FALSE(TileExSettings::CheckGroupMask(1, 1));
    TileExSettings::InitStaticData();
    EXPECT_TRUE(TileExSettings::CheckGroupMask(0b101, 0b001));
    // Bit 2 is shared, but the third group is a utility tag and doesn't count. INT_MIN sets bit 31
    // alone, which names none of the three groups.
    EXPECT_FALSE(TileExSettings::CheckGroupMask(0b101, 0b100));
    EXPECT_FALSE(TileExSettings::CheckGroupMask(INT_MIN, INT_MIN));
}

TEST(BigTileData, AnswersTheColliderOfEachCoveredCell) {
    using enum TileCollider;
    struct Case {
        const char* name;
        std::vector<TileCollider> types;
        Cell cell;
        bool found;
        TileCollider type;
    };
    // Cells count from the corner of the area, so its origin (-1, -1) plays no part: (0, 1) is
    // entry 0 + 1 x 2 = 2, a Sprite. (2, 0) would reach the same entry and has to be refused by
    // the width. A single entry answers for any cell, even one outside.
    for (const Case& c :
         {Case{"row by row", {Grid, None, Sprite, Grid}, {0, 1}, true, Sprite},
          Case{"outside", {Grid, None, Sprite, Grid}, {2, 0}, false, None},
          Case{"one for all", {Sprite}, {9, 9}, true, Sprite}, Case{"too short", {Grid, Grid}, {1, 1}, false, None},
          Case{"empty", {}, {0, 0}, false, None}}) {
        SCOPED_TRACE(c.name);
        // Starts as Grid, so that a failed lookup is seen to reset it to None.
        TileCollider type = Grid;
        EXPECT_EQ(BigTileData({-1, -1, 2, 2}, 0, c.types).GetColliderType(c.cell, type), c.found);
        EXPECT_EQ(type, c.type);
    }
    EXPECT_TRUE(BigTileData({0, 0, 2, 1}, 0, Grid).IsBig());
    EXPECT_FALSE(BigTileData({0, 0, 0, 5}, 0, Grid).IsBig());
}

TEST_F(TileKindsTest, RuleTilesTestEachConditionCode) {
    TileExSettings::InitStaticData();
    tiles.Define(
        R"("iso": {"type": "IsometricRuleTileEx", "groupMask": 1}, "flat": {"type": "RuleTileEx", "groupMask": 1},
        "kin": {"type": "UtilityTile", "groupMask": 3}, "other": {"type": "TileEx", "groupMask": 2},
        "copy": {"type": "RuleOverrideTileEx", "tile": "#flat"})");
    struct Case {
        const char *tile, *neighbour;
        int layer;
        const char* codesThatHold;
    };
    // For iso, exactly one code of each pair 1/2, 3/4, 5/6, 7/8 and 9/10 holds in a case, and 11
    // holds just beside the tile with a foreign group. Code 5 asks for the very same tile, so a
    // copy fails it. Moving kin to layer 2 turns 1 and 3 into 2 and 4 but leaves 7 and 9. For
    // flat, 5 to 11 hold whatever the neighbour.
    for (const Case& c :
         {Case{"iso", "iso", 0, "1 3 5 7 9 "}, Case{"iso", "kin", 0, "1 3 6 7 9 "},
          Case{"iso", "other", 0, "2 3 6 7 10 11 "}, Case{"iso", "", 0, "2 4 6 8 10 "},
          Case{"iso", "kin", 2, "2 4 6 7 9 "}, Case{"iso", "copy", 0, "1 3 6 7 9 "},
          Case{"flat", "copy", 0, "1 3 5 6 7 8 9 10 11 "}, Case{"flat", "", 0, "2 4 5 6 7 8 9 10 11 "}}) {
        SCOPED_TRACE(fmt::format("{} beside '{}' on layer {}", c.tile, c.neighbour, c.layer));
        // A fresh map for each case, so no neighbour is left over from the one before.
        Tilemap& map = tiles.Spawn();
        map.SetTile({0, 0, 0}, tiles.Get(c.tile));
        if (*c.neighbour != 0) map.SetTile({1, 0, c.layer}, tiles.Get(c.neighbour));
        std::string codes;
        for (int code = 1; code <= 11; ++code) {
            TilingRule rule;
            rule.neighbors = {code};
            // The rule looks at layer 0 even when the neighbour lies on another layer.
            rule.offsets = {{1, 0, 0}};
            Matrix4 transform;
            if (tiles.Get<RuleTile>(c.tile)->RuleMatches(rule, {}, map, transform)) codes += fmt::format("{} ", code);
        }
        EXPECT_EQ(codes, c.codesThatHold);
    }
}

TEST_F(TileKindsTest, IsometricTilesDrawRotationsAsMirrors) {
    tiles.Define(
        R"("0": {"type": "IsometricRuleTileEx"}, "1": {"type": "IsometricRuleTileEx", "rotationMode": "Mirror"},
        "2": {"type": "IsometricRuleTileEx", "rotationMode": "Mirror, Reverse"},
        "3": {"type": "IsometricRuleTileEx", "rotationMode": "Mirror, FlipNegative"},
        "4": {"type": "IsometricRuleTileEx", "rotationMode": "Mirror, FlipNegative, Reverse"})");
    // One row for each mode, with the results for 90, 180 and 270 degrees. Mode 0 really turns:
    // (1, 2) goes to (2, -1). The others just change signs, so the picture is never laid on its
    // side. Reverse swaps the results for 90 and 270 degrees and leaves 180 as it is.
    const Cell expected[][3] = {{{2, -1}, {-1, -2}, {-2, 1}},
                                {{-1, 2}, {-1, -2}, {1, -2}},
                                {{1, -2}, {-1, -2}, {-1, 2}},
                                {{-1, 2}, {-1, 2}, {-1, -2}},
                                {{-1, -2}, {-1, 2}, {-1, 2}}};
    for (int mode = 0; mode < 5; ++mode) {
        for (int turns = 1; turns <= 3; ++turns) {
            const Matrix4 matrix = tiles.Get<RuleTile>(std::to_string(mode))->GetRotationMatrix(90 * turns);
            EXPECT_EQ(tiles.Probe(matrix), expected[mode][turns - 1]) << "mode " << mode << ", turns " << turns;
        }
    }
    const RuleTile& tile = *tiles.Get<RuleTile>("0");
    // The first flag swaps x and y, the second swaps and negates them, and both together just
    // negate. The layer stays as it is.
    EXPECT_EQ(tile.GetMirroredOffset({1, 2, 3}, true, false), (Cell3{2, 1, 3}));
    EXPECT_EQ(tile.GetMirroredOffset({1, 2, 3}, false, true), (Cell3{-2, -1, 3}));
    EXPECT_EQ(tile.GetMirroredOffset({1, 2, 3}, true, true), (Cell3{-1, -2, 3}));
}

TEST_F(TileKindsTest, ASyncTileFollowsTheSpriteAboveIt) {
    tiles.Define(R"("top": {"sprite": "#a", "scale": [-1, 1]}, "unknown": {"sprite": "#b"},
        "sync": {"type": "SpriteSyncTile", "defaultSprite": "#c",
                 "swaps": [{"Source": "#a", "Target": "#d"}, {"Source": "#a", "Target": "#e"}]})");
    Tilemap& map = tiles.Spawn(R"({"rows": ["s"], "legend": {"s": "tiles#sync"}})");
    map.SetTile({0, 0, 1}, tiles.Get("unknown"));
    // The tile above has a sprite without a swap, so the default is shown.
    EXPECT_EQ(tiles.SpriteAt(map, {}), "c");
    map.SetTile({0, 0, 3}, tiles.Get("top"));
    // The search goes past the unknown tile and the empty layer 2. Of two swaps with the same
    // source the later one wins. No refresh is called here, so setting a tile above has to update
    // this one.
    EXPECT_EQ(tiles.SpriteAt(map, {}), "e");
    EXPECT_EQ(tiles.Probe(map.GetTransform({})), (Cell{-1, 2}));
}

// In cell (1, 0) the hash gives 0.375 for the sprite, 0.25 for the transform and 0.328125 for the tint.
TEST_F(TileKindsTest, RandomTilesTakeTheirLookFromTheNoise) {
    // Eight sprites make the choice easy to follow: 0.375 x 8 = 3 picks d. The iso tile has three,
    // and 0.375 x 3 = 1.125 picks b.
    const std::string sprites = R"("Sprites": ["#a", "#b", "#c", "#d", "#e", "#f", "#g", "#h"])";
    const std::string jitter = R"("RandomPosition": [4, 3], "RandomAngle": [0, 360])";
    content.Write("post.json", R"({"object": {"name": "post"}})");
    tiles.Define(R"("full": {"type": "RandomTile", "RandomColor": true, "gameObjects": ["post"],
        "Colors": {"keys": [[0, "#000000"], [1, "#ffffff"]]}, )" +
                 sprites + "," + jitter + R"(},
        "simple": {"type": "SimpleRandomTile", "Random": {)" +
                 jitter + "}, " + sprites + R"(},
        "rule": {"type": "RandomRuleTile", "defaultSprite": "#d", "RandomData": {)" +
                 jitter + R"(}},
        "iso": {"type": "IsometricRuleTileEx", "rules": [{"output": "Random", "sprites": ["#a", "#b", "#c"]}]},
        "bare": {"type": "RandomTile"}, "bare-simple": {"type": "SimpleRandomTile"})");
    struct Case {
        const char *tile, *sprite;
        Cell probe;  // (1, 2) is turned clockwise by 90 degrees and shifted by (-2, -3)
    };
    Tilemap& map = tiles.Spawn();
    const Cell3 cell{1, 0, 0};
    // The bare tiles must cope with empty lists and leave the transform alone. The full tile comes
    // last because the checks after the loop read its tint, flags and object.
    for (const Case& c : {Case{"bare", "-", {1, 2}}, Case{"bare-simple", "-", {1, 2}}, Case{"iso", "b", {1, 2}},
                          Case{"simple", "d", {0, -4}}, Case{"rule", "d", {0, -4}}, Case{"full", "d", {0, -4}}}) {
        SCOPED_TRACE(c.tile);
        map.SetTile(cell, tiles.Get(c.tile));
        map.RefreshTile(cell);
        EXPECT_EQ(tiles.SpriteAt(map, cell), c.sprite);
        EXPECT_EQ(tiles.Probe(map.GetTransform(cell)), c.probe);
    }
    // The gradient runs from black to white, so the noise for the tint comes out unchanged as red.
    EXPECT_FLOAT_EQ(map.GetColor(cell).r, 0.328125f);
    EXPECT_EQ(map.GetTileFlags(cell), TileFlags::LockAll);
    content.engine.Step();
    // The object shares the shift of the tile: the middle of the cell, (1.5, 0.5), moved by (-2,
    // -3). The y of the cell becomes z in the world.
    EXPECT_EQ(map.GetSpawnedObject(cell)->Position(), (Vec3{-0.5f, 0, -2.5f}));

    // A value set in GridNoise takes the place of the hash: 0 x 8 = 0 picks the first sprite.
    map.GetObject().Add<GridNoise>().SetNoise(cell, 0);
    map.RefreshTile(cell);
    EXPECT_EQ(tiles.SpriteAt(map, cell), "a");
}

TEST_F(TileKindsTest, TheTwoRandomTilesFlipByDifferentFormulas) {
    RandomTile full;
    RandomTileData simple;
    full.FlipX = simple.FlipX = true;
    EXPECT_EQ(full.GetScale(0.25f).x, 1);
    EXPECT_EQ(full.GetScale(0.625f).x, -1);
    EXPECT_EQ(simple.GetScale(0.25f).x, -1);  // 0.25 x 3.2 x 2471.42 = 1977.136
    // 0.625 x 3.2 x 2471.42 = 4942.84: the fraction 0.84 does not flip, while 0.136 above does.
    // The same noise thus gives opposite results in the two classes, and sharing one formula would
    // change how tiles look.
    EXPECT_EQ(simple.GetScale(0.625f).x, 1);
}

}  // namespace
}  // namespace Tolvar::SDK
