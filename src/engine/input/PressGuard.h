#pragma once

#include <vector>

#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {

class SceneObject;

/// Ignores presses that were meant for something else than what they would hit now. People go on tapping until they see
/// that a button has gone, click twice out of habit, and can't stop a click when a window opens under the pointer.
///
/// Quick taps in one place belong to the button, or the map, that received the first of them. Buttons with the same
/// path are the same to the player, so a list may replace its rows between two taps.
class PressGuard {
public:
    /// Returns whether a press here would be ignored now. A moment later, it will be accepted.
    static bool IsMistaken(Vec2 position);
    /// Protects an object that has just appeared from presses that were meant for what it covers.
    static void NoteAppearance(const SceneObject& object);
    /// Ignores quick repetitions of the last tap, although its button is still there. Call it after a purchase.
    static void EndTaps() { mayRepeat = false; }

private:
    friend class Input;
    friend class Pointers;

    static void BeginFrame();
    /// Like IsMistaken, but an ignored press also counts as one of the quick taps.
    static bool Ignores(Vec2 position);
    static void NotePress(Vec2 position, const Ref<SceneObject>& under);
    static void NoteRelease(bool isTap);
    static void Reset();

    static bool IsRepetition(Vec2 position);

    struct Appearance {
        Ref<const SceneObject> object;
        double time;
    };
    static inline std::vector<Appearance> appearances;
    static inline double now = 0;        // seconds in which the player could see what happens
    static inline double lastInput = 0;  // when an accepted press last began or ended
    static inline double tapsEnd = 0;    // when a press will no longer belong to the last taps
    static inline Vec2 place;            // of these taps
    static inline size_t target = 0;     // identifies their receiver
    static inline bool mayRepeat = true;
};

}  // namespace Engine
