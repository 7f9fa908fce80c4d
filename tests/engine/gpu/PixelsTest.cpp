/*
 * Decodes pictures from PNG, JPEG and the content build's own format, and compares the pixels with
 * those that were encoded. The helpers build files in memory that Pixels does not write itself: a
 * JPEG, a PNG with 16 bits a channel and a compressed one-row picture. Rows count from the bottom,
 * so several tests use pictures that would differ if they were turned upside down.
 */
#include "engine/gpu/Pixels.h"

#include <png.h>
#include <turbojpeg.h>
#include <zstd.h>

#include "engine/gpu/Picture.h"

namespace Engine::Gpu {

namespace {

// Takes pixels in Rgb24 with no gaps between rows, which is what TJPF_RGB and the pitch of 0 tell
// the encoder.
std::vector<uint8_t> EncodeJpeg(const Pixels& pixels) {
    const std::unique_ptr<void, decltype(&tjDestroy)> encoder(tjInitCompress(), tjDestroy);
    std::vector<uint8_t> file(tjBufSize(pixels.width, pixels.height, TJSAMP_444));
    // Goes in as the room in the buffer and comes back as the length of the JPEG. TJFLAG_NOREALLOC
    // keeps the encoder from replacing memory that belongs to the vector.
    unsigned long size = file.size();
    uint8_t* start = file.data();
    EXPECT_EQ(tjCompress2(encoder.get(), pixels.bytes.data(), pixels.width, 0, pixels.height, TJPF_RGB, &start, &size,
                          TJSAMP_444, 100, TJFLAG_BOTTOMUP | TJFLAG_NOREALLOC),
              0);
    file.resize(size);
    return file;
}

/// A PNG of one pixel with 16 bits a channel and no gamma information.
std::vector<uint8_t> DeepPng(Color8 color) {
    std::vector<uint8_t> file;
    const auto write = [](png_structp png, png_bytep data, size_t size) {
        auto& written = *static_cast<std::vector<uint8_t>*>(png_get_io_ptr(png));
        written.insert(written.end(), data, data + size);
    };
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    png_set_write_fn(png, &file, write, nullptr);
    png_set_IHDR(png, info, 1, 1, 16, PNG_COLOR_TYPE_RGB, PNG_INTERLACE_NONE, PNG_COMPRESSION_TYPE_DEFAULT,
                 PNG_FILTER_TYPE_DEFAULT);
    png_write_info(png, info);
    // Each byte is doubled because 100 × 257 = 25700 is the 16-bit form of 100, so reducing it to
    // 8 bits gives exactly 100 again. The opacity is not written.
    const uint8_t row[] = {color.r, color.r, color.g, color.g, color.b, color.b};
    png_write_row(png, row);
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return file;
}

/// A picture of one row, as the content build writes it.
std::vector<uint8_t> PixelsFile(const std::vector<uint8_t>& premultiplied) {
    // The header takes 16 bytes: the mark, the width from byte 8 and the height from byte 12, with
    // the rest left zero. One byte of the width is filled in, so a row may have at most 255
    // pixels. The compressed pixels follow.
    std::vector<uint8_t> file(16 + ZSTD_compressBound(premultiplied.size()));
    std::memcpy(file.data(), "PIXELS01", 8);
    file[8] = static_cast<uint8_t>(premultiplied.size() / 4);
    file[12] = 1;
    file.resize(16 + ZSTD_compress(&file[16], file.size() - 16, premultiplied.data(), premultiplied.size(), 1));
    return file;
}

}  // namespace

TEST(Pixels, ReadThePremultipliedFilesOfTheContentBuild) {
    const std::vector<uint8_t> file = PixelsFile({1, 2, 3, 255, 100, 50, 0, 128});
    const Pixels straight = Pixels::Decode(file), premultiplied = Pixels::DecodePremultiplied(file);
    EXPECT_EQ(straight.At(0, 0), (Color8{1, 2, 3, 255}));
    // Dividing by the opacity gives 100 × 255 / 128 = 199 and 50 × 255 / 128 = 100, both rounded.
    // Multiplying again leads back to 100 and 50, so the way through a PNG below loses nothing.
    EXPECT_EQ(straight.At(1, 0), (Color8{199, 100, 0, 128}));
    EXPECT_EQ(premultiplied.At(1, 0), (Color8{100, 50, 0, 128}));
    EXPECT_EQ(Pixels::DecodePremultiplied(straight.EncodePng()).bytes, premultiplied.bytes);
}

TEST(Pixels, SurvivePngWithRowsFromTheBottom) {
    for (const PixelFormat format : {PixelFormat::Rgb24, PixelFormat::Rgba8}) {
        Pixels pixels(3, 2, format, Blue8);
        // One odd pixel in a corner shows whether rows or columns were swapped.
        pixels.Set(2, 0, {200, 100, 50, 255});
        const Pixels read = Pixels::Decode(pixels.EncodePng());
        EXPECT_EQ(read.format, format);
        EXPECT_EQ(read.width, 3);
        EXPECT_EQ(read.bytes, pixels.bytes);
    }
}

TEST(Pixels, KeepTheColoursOfAPngWith16BitsAChannel) {
    const Color8 color{100, 50, 200, 255};
    EXPECT_EQ(Pixels::Decode(DeepPng(color)).At(0, 0), color);
}

TEST(Pixels, ReadJpegWithRowsFromTheBottom) {
    Pixels pixels(16, 32, PixelFormat::Rgb24, Blue8);
    // The lower half is white and the upper half blue, so red is high at the bottom and low at the
    // top. The limits leave room for the losses of JPEG.
    for (int x = 0; x < 16; ++x)
        for (int y = 0; y < 16; ++y) pixels.Set(x, y, White8);
    const Pixels read = Pixels::Decode(EncodeJpeg(pixels));
    EXPECT_EQ(read.format, PixelFormat::Rgb24);
    EXPECT_EQ(read.height, 32);
    EXPECT_GT(read.At(0, 0).r, 250);
    EXPECT_LT(read.At(0, 31).r, 5);
}

TEST(Pixels, DamagedAndHostilePicturesThrow) {
    std::vector<uint8_t> hostile{0xFF, 0xD8, 0xFF, 0xC4, 0x10, 0x03, 0x00};  // a JPEG whose code table is too long
    hostile.resize(5000, 0xFF);
    std::vector<std::vector<uint8_t>> files{{}, hostile, Pixels(8193, 1).EncodePng()};
    // Copied by value, because the elements of the list are const and each file is cut in half and
    // moved on.
    for (std::vector<uint8_t> file : {Pixels(50, 50).EncodePng(), EncodeJpeg(Pixels(50, 50, PixelFormat::Rgb24)),
                                      PixelsFile(std::vector<uint8_t>(400))}) {
        file.resize(file.size() / 2);
        files.push_back(std::move(file));
    }
    for (const std::vector<uint8_t>& file : files) EXPECT_THROW(Pixels::Decode(file), std::runtime_error);
    EXPECT_THROW(Pixels(2, 2).SavePng("/no/such/folder/picture.png"), std::runtime_error);
}

}  // namespace Engine::Gpu
