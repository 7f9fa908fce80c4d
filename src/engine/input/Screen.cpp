/*
 * Answers for the size and density of the current window, or of a simulated one when none exists.
 * Size() looks the window up on every call, while TellChanges() compares the result with the last
 * size it told, and refits the canvases before listeners hear of the change.
 */
#include "engine/input/Screen.h"

#include <SDL.h>

#include "engine/canvas/Canvas.h"
#include "engine/gpu/Window.h"
#include "engine/log/Log.h"

namespace Engine {

constinit StaticEvent<> Screen::OnResized;

Vec2 Screen::Size() {
    const Gpu::Window* window = Gpu::Window::Current();
    if (window == nullptr) return sizeWithoutWindow;
    return {static_cast<float>(window->Width()), static_cast<float>(window->Height())};
}

float Screen::Dpi() {
    constexpr float Usual = 96;
    const Gpu::Window* window = Gpu::Window::Current();
    float dpi = 0;
    const bool isKnown =
        window != nullptr &&
        SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window->Platform()), &dpi, nullptr, nullptr) == 0 && dpi > 0;
    return isKnown ? dpi : Usual;
}

void Screen::Resize(Vec2 pixels) {
    if (const Gpu::Window* window = Gpu::Window::Current()) {
        SDL_SetWindowSize(window->Platform(), static_cast<int>(pixels.x), static_cast<int>(pixels.y));
    } else {
        sizeWithoutWindow = pixels;
    }
}

void Screen::TellChanges() {
    const Vec2 size = Size();
    if (size == toldSize) return;
    // A zero toldSize means that nothing was told yet, so the first size fits the canvases without
    // raising OnResized.
    const bool isFirst = toldSize == Vec2{};
    toldSize = size;
    Canvas::FitAllToScreen();
    if (!isFirst) Guard(nullptr, [] { OnResized.Raise(); });
}

void Screen::Reset() {
    sizeWithoutWindow = UsualSize;
    toldSize = {};
    safeArea.reset();
}

}  // namespace Engine
