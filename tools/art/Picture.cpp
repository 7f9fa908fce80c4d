/*
 * Turns SVG text into straight-alpha pixels, finds and copies the part that isn't transparent, and
 * writes pictures to disk. DrawSvg lets librsvg render onto a Cairo surface and converts its
 * premultiplied colours to straight ones. SavePixels premultiplies them again for ".pixels" files,
 * while a PNG gets them as they are.
 */
#include "Picture.h"

#include <librsvg/rsvg.h>
#include <zstd.h>

#include <algorithm>
#include <cmath>
#include <fstream>
#include <memory>
#include <stdexcept>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>

Picture::Area Picture::Visible() const {
    // The bounds start inside out, so the first visible pixel sets all four, and right stays -1 if
    // there is none.
    int left = width, top = height, right = -1, bottom = -1;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (At(x, y).alpha == 0) continue;
            left = std::min(left, x), right = std::max(right, x);
            top = std::min(top, y), bottom = std::max(bottom, y);
        }
    }
    if (right < 0) throw std::runtime_error("the drawing is empty");
    // Visible columns 0 to 3 of a picture 10 pixels wide give left 0 and right 4, so the width is
    // 5.
    left = std::max(left - 1, 0), top = std::max(top - 1, 0);
    right = std::min(right + 1, width - 1), bottom = std::min(bottom + 1, height - 1);
    return {left, top, right - left + 1, bottom - top + 1};
}

Picture Picture::Cut(const Area& area) const {
    Picture part(area.width, area.height);
    for (int y = 0; y < area.height; ++y) {
        // A row's pixels are contiguous, so one copy is enough. The area must lie within this
        // picture, since At doesn't check.
        std::copy_n(&At(area.x, area.y + y), area.width, &part.At(0, y));
    }
    return part;
}

namespace {

// The format is described at Pixels::DecodePremultiplied in src/engine/gpu.
bool SavePixels(const Picture& picture, const std::filesystem::path& file) {
    std::vector<Picture::Pixel> rows;
    // Stores the bottom row first.
    for (int y = picture.height; y-- > 0;) {
        for (int x = 0; x < picture.width; ++x) {
            const Picture::Pixel& pixel = picture.At(x, y);
            // Adding 127 rounds to the nearest value: colour 100 at alpha 130 gives 13127 / 255 =
            // 51, not 50.
            const auto premultiply = [&](int colour) { return uint8_t((colour * pixel.alpha + 127) / 255); };
            rows.push_back({premultiply(pixel.red), premultiply(pixel.green), premultiply(pixel.blue), pixel.alpha});
        }
    }
    constexpr int Level = 9;
    const size_t size = rows.size() * sizeof(Picture::Pixel);
    std::vector<char> packed(ZSTD_compressBound(size));
    packed.resize(ZSTD_compress(packed.data(), packed.size(), rows.data(), size, Level));
    std::ofstream output(file, std::ios::binary);
    const uint32_t sides[] = {uint32_t(picture.width), uint32_t(picture.height)};
    output.write("PIXELS01", 8).write(reinterpret_cast<const char*>(sides), sizeof sides);
    // Flushing first lets a late write error show in the result.
    return bool(output.write(packed.data(), std::streamsize(packed.size())).flush());
}

}  // namespace

void Picture::Save(const std::filesystem::path& file) const {
    const bool isSaved = file.extension() == ".pixels"
                             ? SavePixels(*this, file)
                             : stbi_write_png(file.c_str(), width, height, 4, pixels.data(), width * 4) != 0;
    if (!isSaved) throw std::runtime_error("cannot write " + file.string());
}

namespace {

// Lets unique_ptr call a C release function, so that the object is also freed when an exception is
// thrown.
template<auto Release>
struct With {
    void operator()(auto* thing) const { Release(thing); }
};

}  // namespace

Picture DrawSvg(const std::string& svg, double width, double height) {
    GError* error = nullptr;
    const auto* bytes = reinterpret_cast<const guint8*>(svg.data());
    const std::unique_ptr<RsvgHandle, With<g_object_unref>> drawing(
        rsvg_handle_new_from_data(bytes, svg.size(), &error));
    if (!drawing) throw std::runtime_error(error->message);

    gboolean hasBox;
    RsvgRectangle box;
    rsvg_handle_get_intrinsic_dimensions(drawing.get(), nullptr, nullptr, nullptr, nullptr, &hasBox, &box);
    if (!hasBox) throw std::runtime_error("the drawing has no viewBox");
    // With a 200 by 100 box and height 50, the width becomes 100, and the next line then has
    // nothing to do.
    if (width == 0) width = height * box.width / box.height;
    if (height == 0) height = width * box.height / box.width;

    Picture picture(int(std::lround(width)), int(std::lround(height)));
    const std::unique_ptr<cairo_surface_t, With<cairo_surface_destroy>> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, picture.width, picture.height));
    const std::unique_ptr<cairo_t, With<cairo_destroy>> canvas(cairo_create(surface.get()));
    const RsvgRectangle whole = {0, 0, double(picture.width), double(picture.height)};
    if (!rsvg_handle_render_document(drawing.get(), canvas.get(), &whole, &error)) {
        throw std::runtime_error(error->message);
    }

    // Cairo requires a flush before the surface's memory is read directly.
    cairo_surface_flush(surface.get());
    const unsigned char* data = cairo_image_surface_get_data(surface.get());
    for (int y = 0; y < picture.height; ++y) {
        // Rows may be padded, so their distance comes from Cairo and not from the width.
        const auto* row = reinterpret_cast<const uint32_t*>(data + y * cairo_image_surface_get_stride(surface.get()));
        for (int x = 0; x < picture.width; ++x) {
            const uint32_t alpha = row[x] >> 24;
            // Skipping keeps the default transparent pixel and avoids a division by zero below.
            if (alpha == 0) continue;
            const auto straight = [&](int shift) {
                // Undoes the premultiplication with rounding: 51 at alpha 130 gives (13005 + 65) /
                // 130 = 100.
                return uint8_t(std::min(((row[x] >> shift & 255) * 255 + alpha / 2) / alpha, 255u));
            };
            picture.At(x, y) = {straight(16), straight(8), straight(0), uint8_t(alpha)};
        }
    }
    return picture;
}
