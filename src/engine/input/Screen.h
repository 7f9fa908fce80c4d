#pragma once

#include <optional>

#include "engine/events/Event.h"
#include "engine/math/Math.h"

namespace Engine {

/// The game's part of the screen: its window. Without one the game thinks of a window, so that all else is the same.
class Screen {
public:
    /// In pixels.
    static Vec2 Size();
    /// What no rounded corner, camera or bar of the system covers, in pixels from the lower left.
    static Rectangle SafeArea() { return safeArea.value_or(Rectangle{{}, Size()}); }
    /// Pixels per inch.
    static float Dpi();

    /// Raised at the beginning of a frame for which the size is another one.
    static StaticEvent<> OnResized;

    /// Makes the window so large, also the one that is only thought of.
    static void Resize(Vec2 pixels);
    /// Computers have none of their own: this one is thought of too. Without an argument all is safe again.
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
