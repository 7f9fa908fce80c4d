#include "Picture.h"

#include <librsvg/rsvg.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>

Picture::Area Picture::Visible() const {
    int left = width, top = height, right = -1, bottom = -1;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            if (At(x, y).alpha == 0) continue;
            left = std::min(left, x), right = std::max(right, x);
            top = std::min(top, y), bottom = std::max(bottom, y);
        }
    }
    if (right < 0) throw std::runtime_error("the drawing is empty");
    left = std::max(left - 1, 0), top = std::max(top - 1, 0);
    right = std::min(right + 1, width - 1), bottom = std::min(bottom + 1, height - 1);
    return {left, top, right - left + 1, bottom - top + 1};
}

Picture Picture::Cut(const Area& area) const {
    Picture part(area.width, area.height);
    for (int y = 0; y < area.height; ++y) {
        std::copy_n(&At(area.x, area.y + y), area.width, &part.At(0, y));
    }
    return part;
}

void Picture::SpreadColours(int distance) {
    std::vector<bool> coloured(pixels.size());
    for (size_t i = 0; i < pixels.size(); ++i) coloured[i] = pixels[i].alpha != 0;
    for (int round = 0; round < distance; ++round) {
        const std::vector<bool> before = coloured;
        for (int y = 0; y < height; ++y) {
            for (int x = 0; x < width; ++x) {
                if (before[size_t(y) * width + x]) continue;
                int red = 0, green = 0, blue = 0, count = 0;
                for (int v = std::max(y - 1, 0); v <= std::min(y + 1, height - 1); ++v) {
                    for (int u = std::max(x - 1, 0); u <= std::min(x + 1, width - 1); ++u) {
                        if (!before[size_t(v) * width + u]) continue;
                        const Pixel& near = At(u, v);
                        red += near.red, green += near.green, blue += near.blue, ++count;
                    }
                }
                if (count == 0) continue;
                At(x, y) = {uint8_t(red / count), uint8_t(green / count), uint8_t(blue / count), 0};
                coloured[size_t(y) * width + x] = true;
            }
        }
    }
}

void Picture::Save(const std::string& file) const {
    if (!stbi_write_png(file.c_str(), width, height, 4, pixels.data(), width * 4)) {
        throw std::runtime_error("cannot write " + file);
    }
}

namespace {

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

    cairo_surface_flush(surface.get());
    const unsigned char* data = cairo_image_surface_get_data(surface.get());
    for (int y = 0; y < picture.height; ++y) {
        const auto* row = reinterpret_cast<const uint32_t*>(data + y * cairo_image_surface_get_stride(surface.get()));
        for (int x = 0; x < picture.width; ++x) {
            const uint32_t alpha = row[x] >> 24;
            if (alpha == 0) continue;
            const auto straight = [&](int shift) {
                return uint8_t(std::min(((row[x] >> shift & 255) * 255 + alpha / 2) / alpha, 255u));
            };
            picture.At(x, y) = {straight(16), straight(8), straight(0), uint8_t(alpha)};
        }
    }
    return picture;
}
