/*
 * Writes, draws and reads textures in their different formats, with a window and without one.
 * Reading back shows what a format keeps, and drawing into the fixture's window shows how opacity,
 * smoothing and smaller copies look. The last test does without the fixture, because it needs
 * textures that were made before a window or that outlive theirs.
 */
#include "engine/gpu/Texture.h"

#include "engine/gpu/Picture.h"

namespace Engine::Gpu {

using TextureTest = PictureTest;

TEST_F(TextureTest, GivesBackWhatWasWrittenRowByRowFromTheBottom) {
    struct Case {
        const char* name;
        PixelFormat format;
        bool premultiplied;
        Color8 written, read;
    };
    // The half transparent colour has channels of 0 and 255, which survive multiplying by the
    // opacity and dividing again without rounding. The four free numbers have an opacity of 0,
    // which would wipe out the other three if they were multiplied. Formats without opacity read
    // back as 255, and those without colour as white.
    for (const Case& c : {Case{"opaque colour", PixelFormat::Rgba8, true, {200, 100, 50, 255}, {200, 100, 50, 255}},
                          Case{"half transparent", PixelFormat::Rgba8, true, {255, 0, 255, 128}, {255, 0, 255, 128}},
                          Case{"four free numbers", PixelFormat::Rgba8, false, {200, 100, 50, 0}, {200, 100, 50, 0}},
                          Case{"no opacity", PixelFormat::Rgb24, true, {200, 100, 50, 7}, {200, 100, 50, 255}},
                          Case{"only opacity", PixelFormat::Opacity8, true, {9, 9, 9, 128}, {255, 255, 255, 128}}}) {
        SCOPED_TRACE(c.name);
        // Three pixels a row: 9 bytes, which no alignment divides.
        Texture texture(3, 2, {.format = c.format, .premultiplied = c.premultiplied});
        // A texture of opacity alone cannot hold the blue used for the other formats, so white is
        // its background.
        const bool isWhite = c.format == PixelFormat::Opacity8;
        texture.Fill(isWhite ? White : Color::FromHex(0x0000ff));
        // Writes the last pixel of the bottom row; the loop below checks that its five neighbours
        // kept the background.
        texture.Write(Pixels(1, 1, PixelFormat::Rgba8, c.written), 2, 0);
        const Pixels read = texture.Read();
        EXPECT_EQ(read.format, c.format);
        EXPECT_EQ(read.At(2, 0), c.read);
        for (const Cell other : {Cell{0, 0}, Cell{1, 0}, Cell{0, 1}, Cell{1, 1}, Cell{2, 1}})
            EXPECT_EQ(read.At(other.x, other.y), isWhite ? White8 : Blue8);
    }
}

TEST_F(TextureTest, OpacityAloneIsDrawnInTheColourOfThePaint) {
    const Texture letter(Pixels(1, 1, PixelFormat::Opacity8, {0, 0, 0, 128}));
    Pass({.clear = White}).Draw({.texture = &letter, .color = Color::FromHex(0xff0000)}, {{0, 0}, {8, 8}});
    // Red at opacity 128 leaves 255 - 128 = 127 of the white in green and blue.
    EXPECT_TRUE(Near(window.Read().At(4, 4), {255, 127, 127, 255}));
}

TEST_F(TextureTest, FilesArriveOnePerFrameOrWhenDrawn) {
    const std::vector<uint8_t> file = Pixels(2, 2, PixelFormat::Rgba8, Green8).EncodePng();
    const Texture sent = Texture::FromFile(file, {.mipmaps = true}), drawn = Texture::FromFile(file, {});
    std::optional<Texture> dropped = Texture::FromFile(file, {});
    // Destroyed before the first SendNext, so the calls below must cope with a texture that is
    // gone.
    dropped.reset();
    for (int frame = 0; frame < 3; ++frame) Texture::SendNext();
    for (const Texture* texture : {&sent, &drawn}) {
        Pass({.clear = White}).Draw({.texture = texture}, {{0, 0}, {8, 8}});
        EXPECT_EQ(window.Read().At(4, 4), Green8);
    }
}

TEST_F(TextureTest, StartsTransparentAndRefusesWhatDoesNotFit) {
    Texture texture(4, 4);
    EXPECT_EQ(texture.Read().At(3, 3), (Color8{0, 0, 0, 0}));
    // Two pixels from x = 3 would reach column 4 of a texture whose last column is 3.
    EXPECT_THROW(texture.Write(Pixels(2, 2), 3, 0), std::out_of_range);
    EXPECT_THROW(texture.Write(Pixels(2, 2), 0, -1), std::out_of_range);
    EXPECT_THROW(Texture(1 << 20, 1), std::runtime_error);
}

TEST_F(TextureTest, EdgesBlendWithoutDarkFringes) {
    Pixels half(64, 64);  // left red, right transparent black
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 33; ++x) half.Set(x, y, Red8);
    for (const int size : {8, 640}) {  // smaller and larger than the texture
        SCOPED_TRACE(size);
        const Texture texture(half, {.mipmaps = true});
        // Puts the end of the 33 red columns at x = 4, in the middle of the window: for size 8 the
        // texture starts at 4 - 4.125 = -0.125. The background is red as well, so black mixed in
        // from the transparent half shows up as a darker pixel.
        const float place = 4 - static_cast<float>(size) * 33 / 64;
        Pass({.clear = Color::FromHex(0xff0000)})
            .Draw({.texture = &texture}, {{place, 0}, {static_cast<float>(size), static_cast<float>(size)}});
        const Pixels picture = window.Read();
        for (int x = 0; x < 8; ++x) EXPECT_TRUE(Near(picture.At(x, 4), Red8)) << x;
    }
}

TEST_F(TextureTest, SmallerCopiesFollowTheContents) {
    Texture texture(8, 8, {.mipmaps = true});
    // Draws 8 × 8 texels onto one pixel, so the colour comes from the smaller copies and not from
    // the full size. Filling, writing and drawing into the texture each have to renew them.
    const auto shrunk = [&] {
        Pass({.clear = Black}).Draw({.texture = &texture}, {{0, 0}, {1, 1}});
        return window.Read().At(0, 0);
    };
    texture.Fill(White);
    EXPECT_TRUE(Near(shrunk(), White8));
    texture.Write(Pixels(8, 8, PixelFormat::Rgba8, Green8));
    EXPECT_TRUE(Near(shrunk(), Green8));
    Pass({.target = &texture, .clear = Color::FromHex(0x0000ff)});
    EXPECT_TRUE(Near(shrunk(), Blue8));
}

TEST(TextureWithoutWindow, KeepsItsSizeAndDoesNothing) {
    Texture before(Pixels(3, 2, PixelFormat::Rgb24, Red8));
    EXPECT_EQ(before.Width(), 3);
    EXPECT_EQ(before.Read().At(2, 1), Black8);
    // The size is kept even without a window, so a picture 4 wide is still refused by a texture 3
    // wide.
    EXPECT_THROW(before.Write(Pixels(4, 1)), std::out_of_range);
    Pass({.target = &before, .clear = White}).Draw({.texture = &before}, before.Area());

    // Made before a window, or for one that has closed: it draws nothing, whatever the numbers on the new card are.
    Texture closed;
    for (int round = 0; round < 2; ++round) {
        const Window window({.width = 8, .height = 8, .visible = false});
        // Gives the new window a red texture of its own. If a texture from elsewhere were used by
        // its old number, it could pick this one and turn the white pixel red.
        const Texture other(Pixels(1, 1, PixelFormat::Rgba8, Red8));
        {
            Pass pass({.clear = White});
            pass.Draw({.texture = &before}, {{0, 0}, {8, 8}});
            if (round == 1) pass.Draw({.texture = &closed}, {{0, 0}, {8, 8}});
        }
        EXPECT_EQ(window.Read().At(4, 4), White8);
        // Made while this window is open and kept beyond it, so the second round draws a texture
        // whose window has closed.
        closed = Texture(Pixels(1, 1, PixelFormat::Rgba8, Red8));
    }
}

}  // namespace Engine::Gpu
