#pragma once

#include <set>

#include "engine/input/InputSource.h"

union SDL_Event;
struct SDL_KeyboardEvent;
struct SDL_TouchFingerEvent;

namespace Engine {

/// Reads the mouse, touchscreen and keyboard of the game's window, and forwards system notifications to Application.
///
/// Holding Control gives the mouse a second finger for pinching, mirrored about the centre of the screen.
class WindowInput final : public InputSource {
public:
    WindowInput();

protected:
    void Poll() override;

private:
    static constexpr int SecondFinger = 1, FirstTouch = 2;

    void Take(const SDL_Event& event);
    void TakeFinger(const SDL_TouchFingerEvent& event);
    void TakeKey(const SDL_KeyboardEvent& event);
    void TakeNotice(int windowEvent);
    void MoveMouse(int x, int y);
    Vec2 Opposite() const;

    std::set<int> fingers;  // on the touchscreen
    Vec2 mouse;
    bool isPressed = false;
    bool hasControl = false;  // Control was held when the last key changed
};

}  // namespace Engine
