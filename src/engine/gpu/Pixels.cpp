/*
 * Turns PNG, JPEG and `.pixels` bytes into pictures in memory, converts them between formats and
 * writes them as PNG. ReadPicture picks a reader by the first bytes of the file. Each reader
 * passes the claimed size through MakePictureHeader before it allocates rows, and stops there if
 * just the header is wanted. The public Decode functions then settle the opacity, since `.pixels`
 * rows are stored premultiplied and the others aren't. Rows run from the bottom, so the PNG and
 * JPEG calls ask their libraries to flip them.
 */
#include "engine/gpu/Pixels.h"

#include <fmt/std.h>
#include <zstd.h>

#include <algorithm>
#include <cstring>
#include <fstream>
#include <memory>
#include <stdexcept>

#include <png.h>
#include <turbojpeg.h>

namespace Engine::Gpu {

namespace {

enum class Part { Header, All };

// The text is copied into the exception here, so `reason` may belong to a decoder that is
// destroyed while the exception travels up.
[[noreturn]] void RefusePicture(std::string_view reason) {
    throw std::runtime_error(fmt::format("Not a readable PNG or JPEG picture: {}", reason));
}

/// Returns a picture whose rows are still missing. A small file can claim a size that would fill the memory.
Pixels MakePictureHeader(int64_t width, int64_t height, PixelFormat format) {
    constexpr int64_t LongestSide = 8192;
    // With both sides at 8192 and 4 bytes a pixel, the rows take 256 MiB at most. The 64-bit
    // parameters keep a 32-bit unsigned width from turning negative before this check.
    if (std::min(width, height) < 1 || std::max(width, height) > LongestSide) RefusePicture("wrong size");
    // Made empty and given its size afterwards, so that no bytes are allocated. At and Set must
    // not be used on such a picture, because Offset checks the sides and not the bytes.
    Pixels header(0, 0, format);
    header.width = static_cast<int>(width);
    header.height = static_cast<int>(height);
    return header;
}

png_image DescribePng(const Pixels& pixels) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = static_cast<png_uint_32>(pixels.width);
    image.height = static_cast<png_uint_32>(pixels.height);
    // Indexed by the bytes of a pixel less one: Opacity8 takes entry 0, Rgb24 entry 2 and Rgba8
    // entry 3. No format has two bytes, so entry 1 is a filler.
    constexpr png_uint_32 Formats[] = {PNG_FORMAT_GRAY, 0, PNG_FORMAT_RGB, PNG_FORMAT_RGBA};
    image.format = Formats[static_cast<size_t>(pixels.format) - 1];
    return image;
}

// The library stores the rows from the bottom if the distance between them is negative.
int PngRowStep(const Pixels& pixels) { return -pixels.width * static_cast<int>(pixels.format); }

Pixels ReadPng(std::span<const uint8_t> file, Part part) {
    // The library needs the version filled in before it reads; it replaces the size and the format
    // with those of the file.
    png_image image = DescribePng({});
    // Frees what the library attaches to `image` on each way out, including the exceptions. The
    // struct itself stays on the stack.
    const std::unique_ptr<png_image, decltype(&png_image_free)> closing(&image, png_image_free);
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) RefusePicture(image.message);
    image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // without it, 16 bits a channel count as linear light
    const bool hasOpacity = (image.format & PNG_FORMAT_FLAG_ALPHA) != 0;
    Pixels header = MakePictureHeader(image.width, image.height, hasOpacity ? PixelFormat::Rgba8 : PixelFormat::Rgb24);
    if (part == Part::Header) return header;

    Pixels result(header.width, header.height, header.format);
    // Asks for the layout of `result` instead of the file's own, so grey and palette pictures are
    // expanded to RGB or RGBA while they are read.
    image.format = DescribePng(result).format;
    if (!png_image_finish_read(&image, nullptr, result.bytes.data(), PngRowStep(result), nullptr))
        RefusePicture(image.message);
    return result;
}

Pixels ReadJpeg(std::span<const uint8_t> file, Part part) {
    const std::unique_ptr<void, decltype(&tjDestroy)> decoder(tjInitDecompress(), tjDestroy);
    // The error text belongs to the decoder, so it has to be fetched while the decoder is alive.
    const auto require = [&](int result) {
        if (result != 0) RefusePicture(tjGetErrorStr2(decoder.get()));
    };
    int width = 0, height = 0, sampling = 0, colours = 0;
    require(tjDecompressHeader3(decoder.get(), file.data(), file.size(), &width, &height, &sampling, &colours));
    Pixels header = MakePictureHeader(width, height, PixelFormat::Rgb24);
    if (part == Part::Header) return header;

    Pixels result(width, height, PixelFormat::Rgb24);
    // The pitch of 0 means rows without gaps, as Pixels stores them. The limit on scans stops a
    // small progressive file from keeping the decoder busy for very long.
    require(tjDecompress2(decoder.get(), file.data(), file.size(), result.bytes.data(), width, 0, height, TJPF_RGB,
                          TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS));
    return result;
}

/// The start of a `.pixels` file.
struct PixelsHeader {
    // Together with the two numbers this makes 16 bytes without padding, so the struct can be
    // copied straight from the file.
    char mark[8];
    uint32_t width, height;
};

bool IsPixelsFile(std::span<const uint8_t> file) {
    constexpr std::string_view Mark = "PIXELS01";
    // The size is compared first, so that memcmp stays within the file. At least one byte must
    // follow the header, which ReadPixelsFile relies on.
    return file.size() > sizeof(PixelsHeader) && std::memcmp(file.data(), Mark.data(), Mark.size()) == 0;
}

Pixels ReadPixelsFile(std::span<const uint8_t> file, Part part) {
    PixelsHeader start;
    // Copied rather than cast, because the bytes of a file needn't be aligned for 32-bit numbers.
    std::memcpy(&start, file.data(), sizeof start);
    Pixels header = MakePictureHeader(start.width, start.height, PixelFormat::Rgba8);
    if (part == Part::Header) return header;

    Pixels result(header.width, header.height);
    const auto rows = file.subspan(sizeof start);
    const size_t size = ZSTD_decompress(result.bytes.data(), result.bytes.size(), rows.data(), rows.size());
    // ZSTD_decompress reports errors as huge sizes, so this one comparison catches them as well as
    // rows that end too early.
    if (size != result.bytes.size()) RefusePicture("damaged rows");
    return result;
}

// Whatever has neither mark goes to the PNG reader, which refuses it if it isn't a PNG.
Pixels ReadPicture(std::span<const uint8_t> file, Part part) {
    if (IsPixelsFile(file)) return ReadPixelsFile(file, part);
    const bool isJpeg = file.size() > 1 && file[0] == 0xFF && file[1] == 0xD8;
    return isJpeg ? ReadJpeg(file, part) : ReadPng(file, part);
}

}  // namespace

Pixels::Pixels(int newWidth, int newHeight, PixelFormat newFormat, Color8 color)
    : width(std::max(newWidth, 0)), height(std::max(newHeight, 0)), format(newFormat) {
    // New bytes are zero, which is transparent black already; other colours are set pixel by pixel
    // below.
    bytes.resize(Stride() * static_cast<size_t>(width) * static_cast<size_t>(height));
    if (color == Color8{0, 0, 0, 0}) return;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) Set(x, y, color);
}

Color8 Pixels::At(int x, int y) const {
    const uint8_t* pixel = &bytes[Offset(x, y)];
    // Formats that lack a channel read as white or as fully opaque, which is what As fills in when
    // it converts.
    if (format == PixelFormat::Opacity8) return {255, 255, 255, pixel[0]};
    return {pixel[0], pixel[1], pixel[2], format == PixelFormat::Rgba8 ? pixel[3] : uint8_t{255}};
}

void Pixels::Set(int x, int y, Color8 color) {
    uint8_t* pixel = &bytes[Offset(x, y)];
    // Keeps just the opacity. An Rgb24 picture converted to Opacity8 therefore becomes 255
    // everywhere.
    if (format == PixelFormat::Opacity8) {
        pixel[0] = color.a;
        return;
    }
    pixel[0] = color.r;
    pixel[1] = color.g;
    pixel[2] = color.b;
    if (format == PixelFormat::Rgba8) pixel[3] = color.a;
}

Pixels Pixels::As(PixelFormat other) const {
    if (other == format) return *this;
    Pixels result(width, height, other);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) result.Set(x, y, At(x, y));
    return result;
}

// Adding 127 rounds to the nearest value: 200 at opacity 128 gives (25600 + 127) / 255 = 100.
// Nothing records that this has run, so a second call would darken the colours again.
void Pixels::Premultiply() {
    if (format != PixelFormat::Rgba8) return;
    for (size_t i = 0; i < bytes.size(); i += 4)
        for (size_t channel = i; channel < i + 3; ++channel)
            bytes[channel] = static_cast<uint8_t>((bytes[channel] * bytes[i + 3] + 127) / 255);
}

// Rounding loses a little: the 100 that Premultiply makes of 200 at opacity 128 comes back as
// (25500 + 64) / 128 = 199. A colour above its opacity would exceed 255 and is capped.
void Pixels::Unpremultiply() {
    if (format != PixelFormat::Rgba8) return;
    for (size_t i = 0; i < bytes.size(); i += 4) {
        const int alpha = bytes[i + 3];
        // Opacity 0 would divide by zero, and 255 would change nothing.
        if (alpha == 0 || alpha == 255) continue;
        for (size_t channel = i; channel < i + 3; ++channel)
            bytes[channel] = static_cast<uint8_t>(std::min(255, (bytes[channel] * 255 + alpha / 2) / alpha));
    }
}

size_t Pixels::Offset(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height)
        throw std::out_of_range(fmt::format("There is no pixel ({}, {}) in {} × {}", x, y, width, height));
    // In an Rgb24 picture 4 pixels wide, (2, 1) starts at byte 3 * (1 * 4 + 2) = 18.
    return Stride() * (static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x));
}

Pixels Pixels::DecodeHeader(std::span<const uint8_t> file) { return ReadPicture(file, Part::Header); }

Pixels Pixels::Decode(std::span<const uint8_t> file) {
    Pixels pixels = ReadPicture(file, Part::All);
    if (IsPixelsFile(file)) pixels.Unpremultiply();
    return pixels;
}

Pixels Pixels::DecodePremultiplied(std::span<const uint8_t> file) {
    Pixels pixels = ReadPicture(file, Part::All);
    if (!IsPixelsFile(file)) pixels.Premultiply();
    return pixels;
}

std::vector<uint8_t> Pixels::EncodePng() const {
    png_image image = DescribePng(*this);
    // An upper bound for the file, so one buffer is enough. The write call replaces it with the
    // true size, and a failure leaves the result empty.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::vector<uint8_t> file(size);
    if (!png_image_write_to_memory(&image, file.data(), &size, 0, bytes.data(), PngRowStep(*this), nullptr)) size = 0;
    file.resize(size);
    return file;
}

void Pixels::SavePng(const std::filesystem::path& path) const {
    const std::vector<uint8_t> file = EncodePng();
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
    // Flushing first brings out errors such as a full disk. A stream that couldn't be opened has
    // stayed in its failed state and is caught here too.
    if (file.empty() || !out.flush()) throw std::runtime_error(fmt::format("Can't write the picture {}", path));
}

}  // namespace Engine::Gpu
