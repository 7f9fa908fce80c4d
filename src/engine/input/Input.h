#pragma once

#include <span>

#include "engine/events/Event.h"
#include "engine/input/InputSource.h"

namespace Engine {

/// The player's fingers, mouse and keys as the running frame sees them. Positions are pixels from the lower left of the
/// screen.
class Input {
public:
    struct Touch {
        int finger;  // the same from its press to its release
        Vec2 position;
    };
    /// The fingers that are down, in the order of their presses. A pressed mouse is one too.
    static std::span<const Touch> Touches() { return touches; }

    // The pointer is the first finger or, while there is none, the mouse.

    /// Where it is or was last.
    static Vec2 Position() { return position; }
    static bool IsOnScreen();
    static bool IsHeld() { return !touches.empty(); }
    /// In this frame, like a click that comes of it.
    static bool WentDown() { return IsHeld() && !wasHeld; }
    static bool WentUp() { return !IsHeld() && wasHeld; }
    /// The system has taken a finger away in this frame: what it did doesn't count.
    static bool WasCancelled() { return wasCancelled; }

    /// Steps of the mouse wheel in this frame, positive upwards.
    static float Wheel() { return wheel; }

    static bool IsBackHeld() { return backIsHeld; }
    static bool WentBackDown() { return backIsHeld && !backWasHeld; }

    static StaticEvent<const std::string&> OnTyped;
    static StaticEvent<EditKey, bool> OnEdit;  // with whether it selects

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
