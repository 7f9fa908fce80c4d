#pragma once

#include <span>

#include "engine/events/Event.h"
#include "engine/input/InputSource.h"

namespace Engine {

/// The state of touches, mouse and keys in the current frame. Positions are pixels from the lower left of the screen.
class Input {
public:
    struct Touch {
        int finger;  // the same from its press to its release
        Vec2 position;
    };
    /// The fingers that are down, in the order of their presses. A pressed mouse is one too.
    static std::span<const Touch> Touches() { return touches; }

    // The pointer is the first finger or, while there is none, the mouse.

    /// Returns the pointer's current or last known position.
    static Vec2 Position() { return position; }
    static bool IsOnScreen();
    static bool IsHeld() { return !touches.empty(); }
    /// Returns whether the pointer was pressed in this frame.
    static bool WentDown() { return IsHeld() && !wasHeld; }
    static bool WentUp() { return !IsHeld() && wasHeld; }
    /// Returns whether the system cancelled a touch in this frame. Its gesture should be ignored.
    static bool WasCancelled() { return wasCancelled; }

    /// Steps of the mouse wheel in this frame, positive upwards.
    static float Wheel() { return wheel; }

    static bool IsBackHeld() { return backIsHeld; }
    static bool WentBackDown() { return backIsHeld && !backWasHeld; }

    static StaticEvent<const std::string&> OnTyped;
    static StaticEvent<EditKey, bool> OnEdit;  // the flag is true if the selection is being extended

private:
    friend class FrameLoop;

    /// The frame's input step.
    static void Read();
    static void Reset();
    static bool Note(const InputEvent& event);
    static void Tell(const InputEvent& event);

    static inline std::vector<InputEvent> events;  // of this frame
    static inline std::vector<Touch> touches;
    static inline Vec2 position;
    static inline float wheel = 0;
    static inline bool wasHeld = false, wasCancelled = false, backIsHeld = false, backWasHeld = false;
};

}  // namespace Engine
