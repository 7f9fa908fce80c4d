/*
 * Draws a rectangle 1.55 pixels wide and reads the pixel from 1 to 2: multisampling gives about
 * half, while without it the centre at 1.5 is covered and counts fully.
 */
#include <gtest/gtest.h>

#include "engine/gpu/Pass.h"
#include "engine/gpu/Pixels.h"
#include "engine/gpu/Window.h"

namespace Engine::Gpu {
namespace {

TEST(Multisampling, BlendsAPixelThatAnEdgeCoversByHalf) {
    for (const bool multisampling : {true, false}) {
        const Window window({.width = 4, .height = 4, .visible = false, .multisampling = multisampling});
        Pass({.clear = Black}).Draw({}, Rectangle{{0, 0}, {1.55f, 4}});
        EXPECT_NEAR(window.Read().At(1, 1).r, multisampling ? 128 : 255, 2);
    }
}

}  // namespace
}  // namespace Engine::Gpu
