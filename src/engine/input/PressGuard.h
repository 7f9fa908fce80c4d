#pragma once

#include <optional>
#include <vector>

#include "engine/input/InputSource.h"
#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {

class SceneObject;

/// Ignores presses that were meant for something else than what they would hit now. People go on tapping until they see
/// that a button has gone, click twice out of habit, and can't stop a click when a window opens under the pointer.
///
/// Quick taps in one place belong to the button, or the map, that received the first of them. Buttons with the same
/// path are the same to the player, so a list may replace its rows between two taps. The refusal is short, since a
/// player who goes on tapping wants to skip what has appeared, such as another reward. Drags are never mistaken, so
/// they are accepted once the finger has left its place.
class PressGuard {
public:
    /// Returns whether a press here would be ignored now. A moment later, it will be accepted.
    static bool IsMistaken(Vec2 position);
    /// Returns whether two presses can be meant for the same thing.
    static bool IsSamePlace(Vec2 a, Vec2 b);
    /// Protects an object that has just appeared from presses that were meant for what it covers.
    static void NoteAppearance(const SceneObject& object);
    /// Ignores quick repetitions of the last tap, although its button is still there. Call it after a purchase.
    static void EndTaps() { mayRepeat = false; }

private:
    friend class Input;
    friend class Pointers;

    static void BeginFrame();
    /// Turns mistaken presses into mere moves. If the finger then drags, the press counts after all, and the events
    /// from that move on are put in front of those for the next frame.
    static void Correct(std::vector<InputEvent>& frame, std::vector<InputEvent>& nextFrame);
    static void NotePress(Vec2 position, const Ref<SceneObject>& under);
    static void NoteRelease(bool isTap);
    static void Reset();

    static bool IsRepetition(Vec2 position);
    static bool IsDrag(Vec2 position);

    struct Appearance {
        Ref<const SceneObject> object;
        double time;
    };
    static inline std::vector<Appearance> appearances;
    static inline std::optional<InputEvent> ignored;  // the last mistaken press, while its finger is down
    static inline double now = 0;                     // seconds in which the player could see what happens
    static inline double lastInput = 0;               // when an accepted press last began or ended
    static inline double tapsEnd = 0;                 // when a press will no longer belong to the last taps
    static inline Vec2 place;                         // of these taps
    static inline size_t target = 0;                  // identifies their receiver
    static inline bool mayRepeat = true;
};

}  // namespace Engine
