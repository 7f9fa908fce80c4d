/*
 * Compares drawing all sprites in one pass with opening a pass of its own for each. Both ways draw
 * the same sprites into a hidden window, and each iteration ends when the card has finished.
 */
#include "engine/gpu/Pass.h"

#include <benchmark/benchmark.h>
#include <epoxy/gl.h>

#include <random>

#include "engine/gpu/Texture.h"
#include "engine/gpu/Window.h"

namespace Engine::Gpu {

/// 5,000 sprites from one atlas, all over a picture of 1280 × 720; the plain way gives the card each one by itself.
static void DrawSprites(benchmark::State& state, bool oneByOne) {
    Window window({.visible = false});
    const Texture atlas(Pixels(1024, 1024, PixelFormat::Rgba8, {200, 100, 50, 200}), {.mipmaps = true});
    std::minstd_rand random(1);
    std::vector<Rectangle> places;
    // The limits are 1280 - 32 and 720 - 32, so each sprite lies wholly inside the picture. The
    // fixed seed gives both ways the same places.
    for (int i = 0; i < 5000; ++i)
        places.push_back({{static_cast<float>(random() % 1248), static_cast<float>(random() % 688)}, {32, 32}});

    for (auto _ : state) {
        {
            Pass pass({.clear = White});
            for (const Rectangle& place : places) {
                std::optional<Pass> own;
                if (oneByOne) own.emplace(PassOptions{});
                (own ? *own : pass).Draw({.texture = &atlas}, place, {{0, 0}, {0.125f, 0.125f}});
            }
        }
        // The passes have ended with their scope by now, so the wait covers their drawing.
        glFinish();
    }
}

BENCHMARK_CAPTURE(DrawSprites, Joined, false)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
BENCHMARK_CAPTURE(DrawSprites, OneByOne, true)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace Engine::Gpu
