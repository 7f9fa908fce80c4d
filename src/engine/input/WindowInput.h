#pragma once

#include "engine/input/InputSource.h"

union SDL_Event;
struct SDL_KeyboardEvent;

namespace Engine {

/// The mouse and the keys of the game's window. What the system tells the game as a whole comes along and goes to
/// Application.
///
/// While Control is held the mouse has a second finger, opposite to it from the middle of the screen: to pinch with.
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
};

}  // namespace Engine
