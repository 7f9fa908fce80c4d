/*
 * Checks where sprites end up on screen and which part of the texture they show. The painter hands
 * its finished rectangles and texture coordinates to a callback, and the fixture records them in
 * drawn for comparison. Places passed in count y from the top, while the recorded ones count it
 * from the bottom of a view 100 high.
 */
#include "core/extensions/SpritePainter.h"

#include "core/extensions/ExTextures.h"
#include "engine/drawing/Sprite.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

class SpritePainterTest : public testing::Test {
protected:
    using Drawn = std::pair<Rectangle, Rectangle>;

    TestEngine engine;
    Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(128, 128));
    Owned<Sprite> sprite = Sprite::Make(*texture, {{32, 64}, {32, 16}}, 100, {0.25f, 0});
    const Rectangle uvs{{0.25f, 0.5f}, {0.25f, 0.125f}};
    std::vector<Drawn> drawn;
    SpritePainter painter{
        [this](const Gpu::Paint&, const Rectangle& place, const Rectangle& uv) { drawn.emplace_back(place, uv); }, 100};
};

TEST_F(SpritePainterTest, PlacesMirrorsAndFits) {
    painter.Draw(sprite, Vec2{50, 90}, Vec2{1, 2});
    painter.Draw(sprite, Vec2{50, 90}, Vec2{-1, 1});
    painter.Draw(sprite, Rectangle{{0, 0}, {64, 64}});
    painter.Draw(nullptr, Rectangle{{0, 0}, {64, 64}});
    // The pivot lies a quarter in from the left: 50 - 0.25 * 32 = 42. Mirrored, it lies three
    // quarters in, 50 - 0.75 * 32 = 26, and the coordinates run backwards from the right edge. In
    // the square the sprite becomes 64 by 32, centred from 16 to 48, so y is 100 - 48 = 52.
    EXPECT_THAT(drawn, testing::ElementsAre(Drawn{{{42, 10}, {32, 32}}, uvs},
                                            Drawn{{{26, 10}, {32, 16}}, {{0.5f, 0.5f}, {-0.25f, 0.125f}}},
                                            Drawn{{{0, 52}, {64, 32}}, uvs}));
}

TEST_F(SpritePainterTest, CullsAndDrawsGrids) {
    const Rectangle rect{{0, 0}, {40, 40}};
    EXPECT_TRUE(painter.DrawSpriteCulled(sprite, rect, uvs, {{0, 0}, {20, 20}}));
    EXPECT_TRUE(painter.DrawSpriteCulled(sprite, rect, uvs, ExRect::Right(rect)));
    EXPECT_FALSE(painter.DrawSpriteCulled(sprite, rect, uvs, rect));
    // For the top left quarter y is 100 - 20 = 80, and the upper half of the texture part begins
    // at 0.5 + 0.125 / 2 = 0.5625.
    EXPECT_THAT(drawn, testing::ElementsAre(Drawn{{{0, 80}, {20, 20}}, {{0.25f, 0.5625f}, {0.125f, 0.0625f}}},
                                            Drawn{{{0, 60}, {40, 40}}, uvs}));
    drawn.clear();
    painter.DrawGrid(rect, {2, 1});
    // Two columns need three lines and one row needs two. A wrong count must stop the test, as the
    // next line reads by index.
    ASSERT_EQ(drawn.size(), 5u);
    EXPECT_EQ(drawn[1].first, (Rectangle{{20, 60}, {1, 40}}));
}

TEST(ExTextures, FindsTheVisiblePixels) {
    Gpu::Pixels pixels(16, 16);
    pixels.Set(5, 7, {});
    // The last argument flips y: row 7 of 16 becomes 16 - 1 - 7 = 8.
    EXPECT_EQ(ExTextures::FindTrimRect(pixels, {}, true), (Rectangle{{5, 8}, {1, 1}}));
    pixels.Set(12, 2, {});
    EXPECT_EQ(ExTextures::FindTrimRect(pixels), (Rectangle{{5, 2}, {8, 6}}));
    // The region may reach past the picture; it shuts out the pixel at x 5.
    EXPECT_EQ(ExTextures::FindTrimRect(pixels, Rectangle{{8, -4}, {40, 40}}), (Rectangle{{12, 2}, {1, 1}}));
}

}  // namespace
}  // namespace Tolvar::SDK
