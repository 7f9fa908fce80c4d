#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

/// A picture with straight alpha, rows from the top.
struct Picture {
    struct Pixel {
        uint8_t red = 0, green = 0, blue = 0, alpha = 0;
    };
    struct Area {
        int x = 0, y = 0, width = 0, height = 0;
    };

    Picture() = default;
    Picture(int width, int height) : width(width), height(height), pixels(size_t(width) * height) {}

    Pixel& At(int x, int y) { return pixels[size_t(y) * width + x]; }
    const Pixel& At(int x, int y) const { return pixels[size_t(y) * width + x]; }

    /// Returns the bounds of the non-transparent pixels, plus a one-pixel margin where possible to keep edges smooth.
    Area Visible() const;
    Picture Cut(const Area& area) const;
    /// Writes a PNG file, or one that the game reads much faster if the name ends in ".pixels".
    void Save(const std::filesystem::path& file) const;

    int width = 0, height = 0;
    std::vector<Pixel> pixels;
};

/// Rasterises SVG text at a size in pixels. Passing 0 for one side keeps the aspect ratio.
Picture DrawSvg(const std::string& svg, double width, double height);
