#include "engine/gpu/Pixels.h"

#include "engine/gpu/Picture.h"

namespace Engine::Gpu {

TEST(Pixels, SurvivePngWithRowsFromTheBottom) {
    for (const PixelFormat format : {PixelFormat::Rgb24, PixelFormat::Rgba8}) {
        Pixels pixels(3, 2, format, Blue8);
        pixels.Set(2, 0, {200, 100, 50, 255});
        const Pixels read = Pixels::Decode(pixels.EncodePng());
        EXPECT_EQ(read.format, format);
        EXPECT_EQ(read.width, 3);
        EXPECT_EQ(read.bytes, pixels.bytes);
    }
}

TEST(Pixels, DamagedPicturesAndForeignFilesThrow) {
    std::vector<uint8_t> file = Pixels(50, 50).EncodePng();
    file.resize(file.size() / 2);
    EXPECT_THROW(Pixels::Decode(file), std::runtime_error);
    EXPECT_THROW(Pixels::Decode({}), std::runtime_error);
    EXPECT_THROW(Pixels(2, 2).SavePng("/no/such/folder/picture.png"), std::runtime_error);
}

}  // namespace Engine::Gpu
