/*
 * Draws small tile maps into a hidden window and compares the pixels as letters: r, g or a dot for
 * neither. Each Picture call steps the engine once and then reads the window, so a test changes
 * the map first and looks afterwards.
 */
#include "engine/tiles/TilemapRenderer.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/SpriteView.h"
#include "engine/gpu/Window.h"
#include "engine/TestEngine.h"
#include "engine/tiles/RuleTile.h"

namespace Engine {
namespace {

/// A window of 4 x 1 pixels that shows the cells (0, 0) to (3, 0) of an upright tile map.
class TilemapRendererTest : public testing::Test {
protected:
    // The camera looks at (2, 0.5), the middle of four upright unit cells in a row, so pixel x
    // shows cell x.
    TilemapRendererTest() {
        camera.GetObject().SetPosition({2, 0.5f, -10});
        camera.SetSize(0.5f);
        map.SetLayoutGrid({{1, 1, 1}, CellSwizzle::XYZ});
        map.SetOrientation({});
        redTile->sprite = red;
        greenTile->sprite = green;
    }

    // Nearest filtering keeps the two neighbouring texels from mixing.
    static Owned<Texture> RedAndGreen() {
        Gpu::Pixels pixels(2, 1, Gpu::PixelFormat::Rgba8, {255, 0, 0, 255});
        pixels.Set(1, 0, {0, 255, 0, 255});
        return MakeOwned<Texture>(Gpu::Texture(pixels, {.filter = Gpu::Filter::Nearest}));
    }
    std::string Picture(double seconds = 1.0 / 64) {
        engine.Step(1, seconds);
        const Gpu::Pixels pixels = window.Read();
        std::string text;
        for (int x = 0; x < 4; ++x) text += pixels.At(x, 0).r > 127 ? 'r' : pixels.At(x, 0).g > 127 ? 'g' : '.';
        return text;
    }

    Gpu::Window window{{.width = 4, .height = 1, .visible = false}};
    TestEngine engine;
    // Fields are built from top to bottom: the map must exist before its renderer, and the atlas
    // before the sprites cut from it.
    Camera& camera = SceneObject::Create("camera").Add<Camera>();
    Tilemap& map = SceneObject::Create("map").Add<Tilemap>();
    TilemapRenderer& renderer = map.GetObject().Add<TilemapRenderer>();
    Owned<Texture> atlas = RedAndGreen();
    Owned<Sprite> red = Sprite::Make(*atlas, {{0, 0}, {1, 1}}, 1, {0.5f, 0.5f});
    Owned<Sprite> green = Sprite::Make(*atlas, {{1, 0}, {1, 1}}, 1, {0.5f, 0.5f});
    Owned<Tile> redTile = MakeOwned<Tile>(), greenTile = MakeOwned<Tile>();
};

TEST_F(TilemapRendererTest, DrawsAChunkInOneCallAndRebuildsItOnlyAfterChanges) {
    // Green is written first but still covers red in cell (1, 0): inside a chunk the higher z is
    // drawn on top.
    map.SetTile({1, 0, 1}, greenTile.Get());
    for (int x = 0; x < 3; ++x) map.SetTile({x, 0, 0}, redTile.Get());
    EXPECT_EQ(Picture(), "rgr.");
    const int calls = Gpu::Pass::CallsSoFar();
    // An unchanged count after the second picture shows that nothing was rebuilt for it.
    const uint64_t changes = Sortable::Changes();
    EXPECT_EQ(Picture(), "rgr.");
    EXPECT_EQ(Gpu::Pass::CallsSoFar() - calls, 1);
    EXPECT_EQ(Sortable::Changes(), changes);

    map.SetColor({1, 0, 1}, Transparent);
    map.SetTile({0, 0, 0}, nullptr);
    EXPECT_EQ(Picture(), ".rr.");
    atlas = {};
    EXPECT_EQ(Picture(), "....");
}

TEST_F(TilemapRendererTest, SortsIndividualTilesAmongSprites) {
    map.SetTile({0, 0, -1}, redTile.Get());
    map.SetTile({1, 0, 1}, redTile.Get());
    auto& between = SceneObject::Create("between").Add<SpriteView>();
    // The sprite spans cells 0 and 1 at a depth between the two tiles. A chunk sorts as a whole
    // and ends up behind it, but single tiles sort by their own depth, so the nearer one at z -1
    // shows.
    between.GetObject().SetPosition({1, 0.5f, -0.5f});
    between.SetSprite(green);
    between.SetSize({2, 1});
    EXPECT_EQ(Picture(), "gg..");
    renderer.SetMode(TilemapRenderer::Mode::Individual);
    EXPECT_EQ(Picture(), "rg..");
    map.SetTile({0, 0, -1}, nullptr);
    map.SetTile({3, 0, 0}, redTile.Get());
    EXPECT_EQ(Picture(), "gg.r");
    renderer.SetEnabled(false);
    EXPECT_EQ(Picture(), "gg..");
}

TEST_F(TilemapRendererTest, PlaysAnimatedRules) {
    const Owned<RuleTile> blinking = MakeOwned<RuleTile>();
    TilingRule& rule = blinking->rules.emplace_back();
    rule.output = TilingRule::Output::Animation;
    rule.sprites = {red, green};
    map.SetTile({0, 0, 0}, blinking.Get());
    // The steps end at 0.5, 1.5 and 2.5 seconds, in the middle of frames that last one second, and
    // the third starts over.
    EXPECT_EQ(Picture(0.5), "r...");
    EXPECT_EQ(Picture(1), "g...");
    EXPECT_EQ(Picture(1), "r...");
}

}  // namespace
}  // namespace Engine
