/*
 * Drains the window's event queue on each Poll() and turns what it finds into calls on
 * InputSource, or on Application and Device for notices and full screen. Mouse, touches and the
 * simulated second finger share one set of finger numbers, and positions are converted to pixels
 * from the lower left before they are passed on. Two flags carry state between events: isPressed
 * decides whether the second finger follows the mouse, and hasControl keeps shortcuts from being
 * typed as text.
 */
#include "engine/input/WindowInput.h"

#include <SDL.h>

#include <optional>
#include <span>
#include <utility>

#include "engine/device/Device.h"
#include "engine/frame/Application.h"
#include "engine/gpu/Window.h"
#include "engine/input/Screen.h"

namespace Engine {

namespace {

using KeyTable = std::span<const std::pair<SDL_Keycode, EditKey>>;

constexpr std::pair<SDL_Keycode, EditKey> Keys[] = {
    {SDLK_BACKSPACE, EditKey::Erase}, {SDLK_DELETE, EditKey::Delete}, {SDLK_LEFT, EditKey::Left},
    {SDLK_RIGHT, EditKey::Right},     {SDLK_UP, EditKey::Up},         {SDLK_DOWN, EditKey::Down},
    {SDLK_HOME, EditKey::Home},       {SDLK_END, EditKey::End},       {SDLK_RETURN, EditKey::Enter},
    {SDLK_KP_ENTER, EditKey::Enter},
};
constexpr std::pair<SDL_Keycode, EditKey> KeysWithControl[] = {
    {SDLK_a, EditKey::SelectAll}, {SDLK_c, EditKey::Copy}, {SDLK_x, EditKey::Cut}, {SDLK_v, EditKey::Paste}};

// Layouts without Latin letters, such as the Russian one, keep these shortcuts where other keyboards have them.
SDL_Keycode LatinKey(const SDL_Keysym& pressed) {
    // A Russian keyboard reports a Cyrillic letter above 0x7f for the key where others have C.
    // That key lies two places after A in the scancodes, so it becomes SDLK_a + 2, which is
    // SDLK_c. Latin layouts keep their own letter, even where it sits elsewhere.
    const bool isLetter = pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z;
    return isLetter && pressed.sym > 0x7f ? SDLK_a + (pressed.scancode - SDL_SCANCODE_A) : pressed.sym;
}

std::optional<EditKey> FindEditKey(const SDL_Keysym& pressed) {
    // While Control is held, only the four shortcuts are found, so Control with an arrow or
    // Backspace yields no key.
    const KeyTable table = (pressed.mod & KMOD_CTRL) != 0 ? KeyTable(KeysWithControl) : KeyTable(Keys);
    for (const auto& [key, meaning] : table) {
        if (key == LatinKey(pressed)) return meaning;
    }
    return {};
}

bool IsBack(const SDL_Keysym& key) { return key.sym == SDLK_ESCAPE || key.sym == SDLK_AC_BACK; }
bool IsControl(const SDL_Keysym& key) { return key.sym == SDLK_LCTRL || key.sym == SDLK_RCTRL; }

}  // namespace

// By default, the platform library reports each touch a second time, as a mouse.
WindowInput::WindowInput() { SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"); }

void WindowInput::Poll() {
    for (SDL_Event event; SDL_PollEvent(&event) != 0;) Take(event);
}

void WindowInput::Take(const SDL_Event& event) {
    switch (event.type) {
        case SDL_MOUSEMOTION:
            MoveMouse(event.motion.x, event.motion.y);
            break;
        case SDL_MOUSEBUTTONDOWN:
            if (event.button.button != SDL_BUTTON_LEFT) break;
            MoveMouse(event.button.x, event.button.y);
            // Set after MoveMouse(), so that the second finger isn't moved before it is pressed.
            isPressed = true;
            Press(Mouse, mouse);
            if ((SDL_GetModState() & KMOD_CTRL) != 0) Press(SecondFinger, Opposite());
            break;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button != SDL_BUTTON_LEFT) break;
            // isPressed still holds here, so both fingers reach their last positions before they
            // are lifted.
            MoveMouse(event.button.x, event.button.y);
            isPressed = false;
            Release(SecondFinger);
            Release(Mouse);
            break;
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP:
            TakeFinger(event.tfinger);
            break;
        case SDL_MOUSEWHEEL:
            Wheel(event.wheel.preciseY);
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            TakeKey(event.key);
            break;
        case SDL_TEXTINPUT:
            // In a Russian layout, a shortcut also arrives as a letter.
            if (!hasControl) Type(event.text.text);
            break;
        case SDL_WINDOWEVENT:
            TakeNotice(event.window.event);
            break;
        case SDL_QUIT:
            Application::Quit();
            break;
        default:
            break;
    }
}

// Positions are shares of the window, from its upper left.
void WindowInput::TakeFinger(const SDL_TouchFingerEvent& event) {
    // Keeps 24 bits of the id, which fit an int, and starts at 2, so that no touch shares its
    // number with SecondFinger.
    const int finger = FirstTouch + static_cast<int>(event.fingerId & 0xffffff);
    // y is flipped: in a window 720 pixels high, a touch at 0.25 from the top lands at 540.
    const Vec2 position = Screen::Size() * Vec2(event.x, 1 - event.y);
    if (event.type == SDL_FINGERDOWN) {
        fingers.insert(finger);
        return Press(finger, position);
    }
    Move(finger, position);
    if (event.type == SDL_FINGERUP) {
        fingers.erase(finger);
        Release(finger);
    }
}

void WindowInput::TakeKey(const SDL_KeyboardEvent& event) {
    const bool isDown = event.type == SDL_KEYDOWN;
    // Text arrives as a separate event without modifiers, so Take() relies on this to tell a
    // shortcut from typing.
    hasControl = (event.keysym.mod & KMOD_CTRL) != 0;
    if (IsControl(event.keysym)) {
        if (!isDown) {
            Release(SecondFinger);
        } else if (isPressed && event.repeat == 0) {
            Press(SecondFinger, Opposite());
        }
    } else if (IsBack(event.keysym)) {
        if (!isDown) {
            ReleaseBack();
        } else if (event.repeat == 0) {
            PressBack();
        }
    } else if (event.keysym.sym == SDLK_F11) {
        if (isDown && event.repeat == 0) Device::Current().SetFullScreen(!Device::Current().FullScreen());
    } else if (const auto key = FindEditKey(event.keysym); key && isDown) {
        // Repeats pass here, unlike above, so holding Backspace goes on erasing.
        Edit(*key, (event.keysym.mod & KMOD_SHIFT) != 0);
    }
}

void WindowInput::TakeNotice(int windowEvent) {
    switch (windowEvent) {
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            Application::TellFocus(true);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            // No event arrives if the button is released over another program, or if the system takes a touch over.
            isPressed = false;
            for (const int finger : std::exchange(fingers, {})) Cancel(finger);
            Cancel(SecondFinger);
            Cancel(Mouse);
            Application::TellFocus(false);
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            Application::TellPause(true);
            break;
        case SDL_WINDOWEVENT_RESTORED:
            Application::TellPause(false);
            break;
        default:
            break;
    }
}

// The system counts in its own units from the upper left.
void WindowInput::MoveMouse(int x, int y) {
    const Gpu::Window* window = Gpu::Window::Current();
    if (window == nullptr) return;
    int width = 1, height = 1;
    SDL_GetWindowSize(window->Platform(), &width, &height);
    const Vec2 size = Screen::Size();
    // Scales window units to pixels, which differ on high-density displays. The half aims at the
    // middle of a unit: with 1280 units over 2560 pixels, x = 100 becomes 100.5 * 2 = 201.
    mouse = {(static_cast<float>(x) + 0.5f) * size.x / static_cast<float>(width),
             size.y - (static_cast<float>(y) + 0.5f) * size.y / static_cast<float>(height)};
    Move(Mouse, mouse);
    if (isPressed) Move(SecondFinger, Opposite());
}

// In a 1280 by 720 window, a mouse at (300, 200) puts the second finger at (980, 520), so the
// middle stays at (640, 360) while they pinch.
Vec2 WindowInput::Opposite() const { return Screen::Size() - mouse; }

}  // namespace Engine
