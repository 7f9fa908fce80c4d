#include "engine/input/InputSource.h"

#include <algorithm>
#include <iterator>
#include <ranges>

namespace Engine {

void InputSource::Press(int finger, Vec2 position) {
    Add({.kind = InputEvent::Kind::Press, .finger = finger, .position = position});
}

void InputSource::Move(int finger, Vec2 position) {
    // A mouse reports many positions per frame; keep only the last.
    for (InputEvent& last : events | std::views::reverse) {
        if (last.kind != InputEvent::Kind::Move) break;
        if (last.finger == finger) return void(last.position = position);
    }
    Add({.kind = InputEvent::Kind::Move, .finger = finger, .position = position});
}

void InputSource::Release(int finger) { Add({.kind = InputEvent::Kind::Release, .finger = finger}); }

void InputSource::Edit(EditKey key, bool isSelecting) {
    Add({.kind = InputEvent::Kind::Edit, .key = key, .isSelecting = isSelecting});
}

// Takes at most one press or release per finger or key, so that code polling once per frame never misses a tap. A mouse
// that moves on after a click does so in the next frame: in this one, the pointer is where the button was released.
void InputSource::TakeFrame(std::vector<InputEvent>& frame) {
    Poll();
    constexpr int BackKey = -1;
    std::vector<int> changed, lifted;
    const auto isForLater = [&](const InputEvent& event) {
        using enum InputEvent::Kind;
        if (event.kind == Move) return std::ranges::find(lifted, event.finger) != lifted.end();
        const bool isBack = event.kind == BackDown || event.kind == BackUp;
        if (!isBack && event.kind != Press && event.kind != Release && event.kind != Cancel) return false;
        const int what = isBack ? BackKey : event.finger;
        if (std::ranges::find(changed, what) != changed.end()) return true;
        changed.push_back(what);
        if (event.kind == Release || event.kind == Cancel) lifted.push_back(what);
        return false;
    };
    const auto rest = std::ranges::find_if(events, isForLater);
    frame.assign(std::make_move_iterator(events.begin()), std::make_move_iterator(rest));
    events.erase(events.begin(), rest);
}

}  // namespace Engine
