#pragma once

#include "engine/input/InputSource.h"

union SDL_Event;
struct SDL_KeyboardEvent;

namespace Engine {

/// Reads the mouse and keyboard of the game's window, and forwards system notifications to Application.
///
/// Holding Control simulates a second finger for pinching, mirrored about the centre of the screen.
class WindowInput final : public InputSource {
protected:
    void Poll() override;

private:
    static constexpr int SecondFinger = 1;

    void Take(const SDL_Event& event);
    void TakeKey(const SDL_KeyboardEvent& event);
    void TakeNotice(int windowEvent);
    void MoveMouse(int x, int y);
    Vec2 Opposite() const;

    Vec2 mouse;
    bool isPressed = false;
    bool hasControl = false;  // while the last key changed
};

}  // namespace Engine
