#include "engine/gpu/Pixels.h"

#include <fmt/std.h>

#include <algorithm>
#include <fstream>
#include <memory>
#include <stdexcept>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 8192  // pictures come from the network too
#include <stb/stb_image.h>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image_write.h>

namespace Engine::Gpu {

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

Pixels Pixels::DecodeHeader(std::span<const uint8_t> file) {
    Pixels header;
    int channels = 0;
    if (!stbi_info_from_memory(file.data(), static_cast<int>(file.size()), &header.width, &header.height, &channels)) {
        throw std::runtime_error(fmt::format("Not a readable PNG or JPEG picture: {}", stbi_failure_reason()));
    }
    header.format = channels % 2 ? PixelFormat::Rgb24 : PixelFormat::Rgba8;  // 2 is grey with opacity
    return header;
}

Pixels Pixels::Decode(std::span<const uint8_t> file) {
    Pixels result = DecodeHeader(file);
    stbi_set_flip_vertically_on_load_thread(true);
    int channels = 0;
    const std::unique_ptr<uint8_t, decltype(&stbi_image_free)> data(
        stbi_load_from_memory(file.data(), static_cast<int>(file.size()), &result.width, &result.height, &channels,
                              static_cast<int>(result.format)),
        stbi_image_free);
    if (!data) throw std::runtime_error(fmt::format("Not a readable PNG or JPEG picture: {}", stbi_failure_reason()));
    result.bytes.assign(data.get(), data.get() + result.Stride() * static_cast<size_t>(result.width) *
                                                     static_cast<size_t>(result.height));
    return result;
}

std::vector<uint8_t> Pixels::EncodePng() const {
    stbi_flip_vertically_on_write(true);
    std::vector<uint8_t> file;
    const auto append = [](void* to, void* data, int size) {
        const auto* from = static_cast<const uint8_t*>(data);
        static_cast<std::vector<uint8_t>*>(to)->insert(static_cast<std::vector<uint8_t>*>(to)->end(), from,
                                                       from + size);
    };
    stbi_write_png_to_func(append, &file, width, height, static_cast<int>(format), bytes.data(), 0);
    return file;
}

void Pixels::SavePng(const std::filesystem::path& path) const {
    const std::vector<uint8_t> file = EncodePng();
    std::ofstream out(path, std::ios::binary);
    out.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
    if (file.empty() || !out.flush()) throw std::runtime_error(fmt::format("Can't write the picture {}", path));
}

}  // namespace Engine::Gpu
