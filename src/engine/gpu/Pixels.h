#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

#include "engine/math/Math.h"

namespace Engine::Gpu {

/// The value is the number of bytes that a pixel takes.
enum class PixelFormat : uint8_t { Opacity8 = 1, Rgb24 = 3, Rgba8 = 4 };  // Opacity8 is white

/// A picture in ordinary memory, row by row from the bottom, colours not premultiplied.
struct Pixels {
    int width = 0, height = 0;
    PixelFormat format = PixelFormat::Rgba8;
    std::vector<uint8_t> bytes;

    Pixels() = default;
    Pixels(int width, int height, PixelFormat format = PixelFormat::Rgba8, Color8 color = {0, 0, 0, 0});

    /// At and Set throw for coordinates outside the image.
    Color8 At(int x, int y) const;
    void Set(int x, int y, Color8 color);
    Pixels As(PixelFormat other) const;

    /// Multiplies the colours by the opacity, if there is one. Unpremultiply does the reverse.
    void Premultiply();
    void Unpremultiply();

    /// Reads a PNG or JPEG file, or a `.pixels` file; throws when it is damaged or something else.
    static Pixels Decode(std::span<const uint8_t> file);
    /// The same, but with premultiplied colours.
    ///
    /// The content build writes `.pixels` files, which are read ten times as fast as PNG. They hold "PIXELS01", the
    /// width and the height as 32-bit numbers, and the premultiplied RGBA rows, compressed with Zstandard.
    static Pixels DecodePremultiplied(std::span<const uint8_t> file);
    /// Returns the size and format that Decode would give, without any bytes. Throws if the header can't be read.
    static Pixels DecodeHeader(std::span<const uint8_t> file);
    std::vector<uint8_t> EncodePng() const;
    /// Throws when the file can't be written.
    void SavePng(const std::filesystem::path& path) const;

private:
    size_t Stride() const { return static_cast<size_t>(format); }
    size_t Offset(int x, int y) const;
};

}  // namespace Engine::Gpu
