#pragma once

#include <optional>

#include "engine/events/Event.h"
#include "engine/math/Math.h"

namespace Engine {

/// The size and safe area of the game's window. In headless runs a window is simulated.
class Screen {
public:
    /// Returns the size in pixels.
    static Vec2 Size();
    /// Returns the area not covered by rounded corners, notches or system bars, in pixels from the lower left.
    static Rectangle SafeArea() { return safeArea.value_or(Rectangle{{}, Size()}); }
    /// Pixels per inch.
    static float Dpi();

    /// Raised at the start of a frame if the size has changed.
    static StaticEvent<> OnResized;

    /// Resizes the real or simulated window.
    static void Resize(Vec2 pixels);
    /// Simulates a safe area, which desktops don't have. Without an argument the whole screen is safe.
    static void SetSafeArea(std::optional<Rectangle> pixels = {}) { safeArea = pixels; }

private:
    friend class Input;

    static void TellChanges();
    static void Reset();

    static constexpr Vec2 UsualSize{1280, 720};
    static inline Vec2 sizeWithoutWindow = UsualSize, toldSize;
    static inline std::optional<Rectangle> safeArea;
};

}  // namespace Engine
