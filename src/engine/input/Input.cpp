/*
 * Turns the raw events of the active source into the state of the current frame, then into calls
 * of pointer and text handlers. Read first saves what was held in the last frame and takes the new
 * events. Note applies each event to the state and rejects meaningless ones, and Tell dispatches
 * those that remain.
 */
#include "engine/input/Input.h"

#include <algorithm>

#include "engine/input/Pointers.h"
#include "engine/input/PressGuard.h"
#include "engine/input/Screen.h"
#include "engine/log/Log.h"

namespace Engine {

constinit StaticEvent<const std::string&> Input::OnTyped;
constinit StaticEvent<EditKey, bool> Input::OnEdit;

bool Input::IsOnScreen() { return Rectangle{{}, Screen::Size()}.Contains(position); }

void Input::Read() {
    Screen::TellChanges();
    PressGuard::BeginFrame();
    // Saved before any event is applied, because WentDown and WentUp compare the two frames.
    wasHeld = IsHeld();
    wasCancelled = false;
    backWasHeld = backIsHeld;
    wheel = 0;
    // Without a source, touches and position keep their values, while the wheel and the cancel
    // flag are already cleared.
    if (InputSource::current == nullptr) return;
    InputSource::current->TakeFrame(events);
    // After TakeFrame, the source's own list holds just the events put off to later frames.
    PressGuard::Correct(events, InputSource::current->events);
    // Update the state before dispatching, so that handlers see the input of the whole frame.
    std::erase_if(events, [](const InputEvent& event) { return !Note(event); });
    for (const InputEvent& event : events) Guard(nullptr, [&] { Tell(event); });
}

// Returns false for meaningless events, such as the release of a finger that isn't down.
bool Input::Note(const InputEvent& event) {
    const auto touch = std::ranges::find(touches, event.finger, &Touch::finger);
    const bool isDown = touch != touches.end();
    switch (event.kind) {
        case InputEvent::Kind::Press:
            // A second press of a finger that is down is dropped, so a finger is listed at most
            // once.
            if (isDown) return false;
            touches.push_back({event.finger, event.position});
            break;
        case InputEvent::Kind::Move:
            if (isDown) {
                touch->position = event.position;
            } else if (event.finger == InputSource::Mouse && touches.empty()) {
                position = event.position;
            } else {
                return false;
            }
            break;
        case InputEvent::Kind::Release:
        case InputEvent::Kind::Cancel:
            if (!isDown) return false;
            touches.erase(touch);
            // A later release in the same frame must not clear the flag.
            wasCancelled = wasCancelled || event.kind == InputEvent::Kind::Cancel;
            break;
        case InputEvent::Kind::Wheel:
            wheel += event.steps;
            break;
        case InputEvent::Kind::BackDown:
            backIsHeld = true;
            break;
        case InputEvent::Kind::BackUp:
            backIsHeld = false;
            break;
        case InputEvent::Kind::Text:
        case InputEvent::Kind::Edit:
            break;
    }
    // If fingers 1 and 2 are down and 1 is lifted, the position jumps to finger 2. When the last
    // one is lifted, it stays where it was.
    if (!touches.empty()) position = touches.front().position;
    return true;
}

void Input::Tell(const InputEvent& event) {
    switch (event.kind) {
        case InputEvent::Kind::Press:
            Pointers::Press(event.finger, event.position);
            break;
        case InputEvent::Kind::Move:
            Pointers::Move(event.finger, event.position);
            break;
        case InputEvent::Kind::Release:
            Pointers::Release(event.finger);
            break;
        case InputEvent::Kind::Cancel:
            Pointers::Cancel(event.finger);
            break;
        case InputEvent::Kind::Wheel:
            Pointers::Wheel(event.steps);
            break;
        case InputEvent::Kind::Text:
            OnTyped.Raise(event.text);
            break;
        case InputEvent::Kind::Edit:
            OnEdit.Raise(event.key, event.isSelecting);
            break;
        // The back key has no event; Note has already stored its state for polling.
        case InputEvent::Kind::BackDown:
        case InputEvent::Kind::BackUp:
            break;
    }
}

void Input::Reset() {
    touches.clear();
    position = {};
    wheel = 0;
    wasHeld = wasCancelled = backIsHeld = backWasHeld = false;
    Pointers::Reset();
    PressGuard::Reset();
    Screen::Reset();
}

}  // namespace Engine
