#include "engine/gpu/Pixels.h"

#include <fmt/std.h>

#include <algorithm>
#include <fstream>
#include <memory>
#include <stdexcept>

#include <png.h>
#include <turbojpeg.h>

namespace Engine::Gpu {

namespace {

enum class Part { Header, All };

[[noreturn]] void RefusePicture(std::string_view reason) {
    throw std::runtime_error(fmt::format("Not a readable PNG or JPEG picture: {}", reason));
}

/// Returns a picture whose rows are still missing. A small file can claim a size that would fill the memory.
Pixels MakePictureHeader(int64_t width, int64_t height, PixelFormat format) {
    constexpr int64_t LongestSide = 8192;
    if (std::min(width, height) < 1 || std::max(width, height) > LongestSide) RefusePicture("wrong size");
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
    image.format = pixels.format == PixelFormat::Rgba8 ? PNG_FORMAT_RGBA : PNG_FORMAT_RGB;
    return image;
}

// The library stores the rows from the bottom if the distance between them is negative.
int PngRowStep(const Pixels& pixels) { return -pixels.width * static_cast<int>(pixels.format); }

Pixels ReadPng(std::span<const uint8_t> file, Part part) {
    png_image image = DescribePng({});
    const std::unique_ptr<png_image, decltype(&png_image_free)> closing(&image, png_image_free);
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) RefusePicture(image.message);
    const bool hasOpacity = (image.format & PNG_FORMAT_FLAG_ALPHA) != 0;
    Pixels header = MakePictureHeader(image.width, image.height, hasOpacity ? PixelFormat::Rgba8 : PixelFormat::Rgb24);
    if (part == Part::Header) return header;

    Pixels result(header.width, header.height, header.format);
    image.format = DescribePng(result).format;
    if (!png_image_finish_read(&image, nullptr, result.bytes.data(), PngRowStep(result), nullptr))
        RefusePicture(image.message);
    return result;
}

Pixels ReadJpeg(std::span<const uint8_t> file, Part part) {
    const std::unique_ptr<void, decltype(&tjDestroy)> decoder(tjInitDecompress(), tjDestroy);
    const auto require = [&](int result) {
        if (result != 0) RefusePicture(tjGetErrorStr2(decoder.get()));
    };
    int width = 0, height = 0, sampling = 0, colours = 0;
    require(tjDecompressHeader3(decoder.get(), file.data(), file.size(), &width, &height, &sampling, &colours));
    Pixels header = MakePictureHeader(width, height, PixelFormat::Rgb24);
    if (part == Part::Header) return header;

    Pixels result(width, height, PixelFormat::Rgb24);
    require(tjDecompress2(decoder.get(), file.data(), file.size(), result.bytes.data(), width, 0, height, TJPF_RGB,
                          TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS));
    return result;
}

Pixels ReadPicture(std::span<const uint8_t> file, Part part) {
    const bool isJpeg = file.size() > 1 && file[0] == 0xFF && file[1] == 0xD8;
    return isJpeg ? ReadJpeg(file, part) : ReadPng(file, part);
}

}  // namespace

Pixels::Pixels(int newWidth, int newHeight, PixelFormat newFormat, Color8 color)
    : width(std::max(newWidth, 0)), height(std::max(newHeight, 0)), format(newFormat) {
    bytes.resize(Stride() * static_cast<size_t>(width) * static_cast<size_t>(height));
    if (color == Color8{0, 0, 0, 0}) return;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) Set(x, y, color);
}

Color8 Pixels::At(int x, int y) const {
    const uint8_t* pixel = &bytes[Offset(x, y)];
    return {pixel[0], pixel[1], pixel[2], format == PixelFormat::Rgba8 ? pixel[3] : uint8_t{255}};
}

void Pixels::Set(int x, int y, Color8 color) {
    uint8_t* pixel = &bytes[Offset(x, y)];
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

size_t Pixels::Offset(int x, int y) const {
    if (x < 0 || y < 0 || x >= width || y >= height)
        throw std::out_of_range(fmt::format("There is no pixel ({}, {}) in {} × {}", x, y, width, height));
    return Stride() * (static_cast<size_t>(y) * static_cast<size_t>(width) + static_cast<size_t>(x));
}

Pixels Pixels::DecodeHeader(std::span<const uint8_t> file) { return ReadPicture(file, Part::Header); }

Pixels Pixels::Decode(std::span<const uint8_t> file) { return ReadPicture(file, Part::All); }

std::vector<uint8_t> Pixels::EncodePng() const {
    png_image image = DescribePng(*this);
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
    if (file.empty() || !out.flush()) throw std::runtime_error(fmt::format("Can't write the picture {}", path));
}

}  // namespace Engine::Gpu
