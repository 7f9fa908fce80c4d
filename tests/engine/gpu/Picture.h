#pragma once

#include <gmock/gmock.h>

#include <ostream>

#include "engine/gpu/Pass.h"
#include "engine/gpu/Pixels.h"
#include "engine/gpu/Texture.h"
#include "engine/gpu/Window.h"

namespace Engine {

inline void PrintTo(Color8 color, std::ostream* out) {
    *out << int{color.r} << ' ' << int{color.g} << ' ' << int{color.b} << ' ' << int{color.a};
}

}  // namespace Engine

namespace Engine::Gpu {

inline constexpr Color8 Red8{255, 0, 0, 255}, Green8{0, 255, 0, 255}, Blue8{0, 0, 255, 255}, White8{},
    Black8{0, 0, 0, 255};

/// Compares colours with a tolerance of 1 per channel, because drivers round differently.
inline bool Near(Color8 a, Color8 b) {
    const auto near = [](int x, int y) { return std::abs(x - y) <= 1; };
    return near(a.r, b.r) && near(a.g, b.g) && near(a.b, b.b) && near(a.a, b.a);
}

/// A fixture that renders into an off-screen window of 8 × 8 pixels, with the draw calls of a graphics card.
class PictureTest : public testing::Test {
protected:
    Window window{{.width = 8, .height = 8, .visible = false, .joinsTextures = true}};
};

}  // namespace Engine::Gpu
