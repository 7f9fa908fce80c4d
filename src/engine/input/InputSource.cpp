#include "engine/input/InputSource.h"

#include <algorithm>
#include <iterator>
#include <ranges>
#include <utility>

#include "engine/input/Input.h"
#include "engine/input/Pointers.h"

namespace Engine {

namespace {

constexpr int BackKey = -1, NoSource = -2;

/// Returns the finger or key that an event presses, moves or releases.
int SourceOf(const InputEvent& event) {
    using enum InputEvent::Kind;
    switch (event.kind) {
        case Press:
        case Move:
        case Release:
        case Cancel:
            return event.finger;
        case BackDown:
        case BackUp:
            return BackKey;
        case Wheel:
        case Text:
        case Edit:
            return NoSource;
    }
}

/// Returns whether code that polls once per frame would miss `earlier` if `event` came in the same frame.
bool Hides(const InputEvent& event, const InputEvent& earlier) {
    using enum InputEvent::Kind;
    const bool hasEnded = earlier.kind == Release || earlier.kind == Cancel;
    if (event.kind == Press && hasEnded) return true;  // Two fingers that tap in turn press twice.
    if (SourceOf(event) == NoSource || SourceOf(event) != SourceOf(earlier)) return false;
    if (event.kind == Move) return hasEnded;
    if (earlier.kind != Move) return true;
    // A finger that is lifted at the end of a drag.
    const auto touch = std::ranges::find(Input::Touches(), event.finger, &Input::Touch::finger);
    return touch != Input::Touches().end() && Distance(touch->position, earlier.position) > Pointers::DragThreshold();
}

}  // namespace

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

// No tap and no drag is too short for a slow frame, and a mouse that goes on after a click doesn't move the click.
void InputSource::TakeFrame(std::vector<InputEvent>& frame) {
    Poll();
    const auto isForLater = [first = std::as_const(events).data()](const InputEvent& event) {
        return std::any_of(first, &event, [&](const InputEvent& earlier) { return Hides(event, earlier); });
    };
    const auto rest = std::ranges::find_if(events, isForLater);
    frame.assign(std::make_move_iterator(events.begin()), std::make_move_iterator(rest));
    events.erase(events.begin(), rest);
}

}  // namespace Engine
