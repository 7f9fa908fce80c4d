/*
 * Softens per-cell pictures and builds the ground mesh on which a mask is drawn. Blur runs the
 * same row pass twice, and each run transposes its result, so the second run blurs the columns and
 * restores the layout. Cover lays a grid of squares over the mask and its surroundings and keeps
 * those near a marked pixel.
 */
#include "engine/tiles/CellMask.h"

#include <algorithm>

namespace Engine {

namespace {

/// Blurs the rows of a picture with binomial weights that reach `radius` pixels, and returns it transposed.
std::vector<float> BlurRowsAndTranspose(std::vector<float> picture, int width, int height, int radius) {
    std::vector<float> transposed(picture.size());
    float* const out = transposed.data();
    for (int y = 0; y < height; ++y) {
        float* const row = picture.data() + y * width;
        // Each pass weighs 1, 2, 1 over 4 and reaches one pixel further. Two passes give 1, 4, 6,
        // 4, 1 over 16.
        for (int pass = 0; pass < radius; ++pass) {
            // The row is changed in place, so the old value of the left neighbour has to be kept.
            float before = row[0];
            for (int x = 0; x < width; ++x) {
                const float own = row[x], after = x + 1 < width ? row[x + 1] : own;
                row[x] = (before + 2 * own + after) / 4;
                before = own;
            }
        }
        for (int x = 0; x < width; ++x) out[x * height + y] = row[x];
    }
    return transposed;
}

}  // namespace

std::vector<float> CellMask::Blur(const std::vector<float>& picture, Cell3 size, int radius) {
    return BlurRowsAndTranspose(BlurRowsAndTranspose(picture, size.x, size.y, radius), size.y, size.x, radius);
}

void CellMask::Cover(Mesh& mesh, const Gpu::Pixels& mask, Vec3 corner, Color8 least) {
    constexpr int Side = 3, Reach = 1, Beyond = 40;  // in cells
    const auto isMarked = [&](int x, int y) {
        // Clamping repeats the border pixels outwards, so a marked border is covered up to
        // `Beyond` cells outside. The mask needs at least one pixel.
        const Color8 pixel = mask.At(std::clamp(x, 0, mask.width - 1), std::clamp(y, 0, mask.height - 1));
        return pixel.r > least.r || pixel.g > least.g;
    };
    // Tests 5 x 5 cells: the square of 3 and a margin of 1 on each side.
    const auto isNeeded = [&](int left, int bottom) {
        for (int y = bottom - Reach; y < bottom + Side + Reach; ++y)
            for (int x = left - Reach; x < left + Side + Reach; ++x)
                if (isMarked(x, y)) return true;
        return false;
    };

    std::vector<Gpu::MeshVertex> vertices;
    std::vector<uint32_t> indices;
    for (int y = -Beyond; y < mask.height + Beyond; y += Side) {
        for (int x = -Beyond; x < mask.width + Beyond; x += Side) {
            if (!isNeeded(x, y)) continue;
            const auto first = static_cast<uint32_t>(vertices.size());
            for (const Cell offset : {Cell{0, 0}, {Side, 0}, {Side, Side}, {0, Side}}) {
                const Vec3 place{static_cast<float>(x + offset.x), 0, static_cast<float>(y + offset.y)};
                vertices.push_back({.position = corner + place});
            }
            // Two triangles share the corners 0 and 2.
            for (const uint32_t index : {0, 1, 2, 0, 2, 3}) indices.push_back(first + index);
        }
    }
    mesh.Fill(std::move(vertices), {std::move(indices)});
}

}  // namespace Engine
