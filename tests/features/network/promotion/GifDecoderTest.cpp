/*
 * Decodes GIF files made in memory and checks how frames build on each other and which files are
 * refused. The decoder returns complete pictures, so pixels outside a small frame come from the
 * frames before it.
 */
#include "network/promotion/GifDecoder.h"

#include <gtest/gtest.h>

#include "network/promotion/TestPictures.h"

namespace Tolvar::SDK {

TEST(GifDecoder, ComposesFramesByTheirDisposal) {
    constexpr Color8 Red{255, 0, 0, 255}, Green{0, 255, 0, 255}, Clear{0, 0, 0, 0};
    struct Case {
        int disposal;
        Color8 afterwards;
    };
    for (const Case& c : {Case{DISPOSE_DO_NOT, Green}, Case{DISPOSE_BACKGROUND, Clear}, Case{DISPOSE_PREVIOUS, Red}}) {
        SCOPED_TRACE(c.disposal);
        // A red canvas, a green square at the top left, and a transparent frame.
        const auto frames = DecodeGif(MakeTestGif(4, {{4, 0}, {2, 1, c.disposal}, {4, 3}}));
        // The square's disposal takes effect before the third frame, whose transparent pixels let
        // the result show through. Row 3 is the top, since rows count from the bottom.
        ASSERT_EQ(frames.size(), 3);
        EXPECT_FLOAT_EQ(frames[0].seconds, 0.25f);
        EXPECT_EQ(frames[1].pixels.At(0, 3), Green);
        EXPECT_EQ(frames[1].pixels.At(0, 0), Red);
        EXPECT_EQ(frames[2].pixels.At(0, 3), c.afterwards);
        EXPECT_EQ(frames[2].pixels.At(3, 0), Red);
    }
}

TEST(GifDecoder, RefusesDamagedAndHugeFiles) {
    const std::vector<uint8_t> whole = MakeTestGif(4, {{4, 0}, {2, 1}});
    // Cuts the file at each length from nothing to one byte short.
    for (size_t length = 0; length < whole.size(); ++length)
        EXPECT_THROW(DecodeGif(std::span(whole).first(length)), std::runtime_error) << length;
    // A frame larger than its canvas, a canvas of 900 million pixels, and too many frames, though
    // each has one pixel.
    EXPECT_THROW(DecodeGif(MakeTestGif(4, {{5, 0}})), std::runtime_error);
    EXPECT_THROW(DecodeGif(MakeTestGif(30000, {{1, 0}})), std::runtime_error);
    EXPECT_THROW(DecodeGif(MakeTestGif(1, std::vector<TestGifFrame>(301, {1, 0}))), std::runtime_error);
}

}  // namespace Tolvar::SDK
