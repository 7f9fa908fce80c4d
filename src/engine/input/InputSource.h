#pragma once

#include <string>
#include <vector>

#include "engine/math/Math.h"

namespace Engine {

/// What keys do to a text that is being written.
enum class EditKey { Erase, Delete, Left, Right, Up, Down, Home, End, Enter, SelectAll, Copy, Cut, Paste };

/// One thing that the player does.
struct InputEvent {
    enum class Kind { Press, Move, Release, Cancel, Wheel, Text, Edit, BackDown, BackUp };

    Kind kind;
    int finger = 0;
    Vec2 position{};
    float steps = 0;
    std::string text{};
    EditKey key{};
    bool isSelecting = false;
};

/// Where the player's doings come from: a script calls these operations, and the window's own source does so for the
/// mouse and the keys. The game hears of them in the next frame. The source made last counts.
class InputSource {
public:
    InputSource() : covered(current) { current = this; }
    InputSource(const InputSource&) = delete;
    InputSource& operator=(const InputSource&) = delete;
    virtual ~InputSource() { current = covered; }

    // Positions are pixels from the lower left of the screen.

    /// The finger that may also move without a press.
    static constexpr int Mouse = 0;

    void Press(int finger, Vec2 position);
    void Move(int finger, Vec2 position);
    void Release(int finger);
    /// The system takes the finger away: nothing is clicked or dropped.
    void Cancel(int finger) { Add({.kind = InputEvent::Kind::Cancel, .finger = finger}); }
    /// Up is positive.
    void Wheel(float steps) { Add({.kind = InputEvent::Kind::Wheel, .steps = steps}); }

    void Type(std::string text) { Add({.kind = InputEvent::Kind::Text, .text = std::move(text)}); }
    /// A selecting key moves the end of the selection instead of the caret.
    void Edit(EditKey key, bool isSelecting = false);
    void PressBack() { Add({.kind = InputEvent::Kind::BackDown}); }
    void ReleaseBack() { Add({.kind = InputEvent::Kind::BackUp}); }

protected:
    /// Asked once a frame for what is new.
    virtual void Poll() {}

private:
    friend class Input;

    void Add(InputEvent event) { events.push_back(std::move(event)); }
    void TakeFrame(std::vector<InputEvent>& frame);

    static inline InputSource* current = nullptr;
    InputSource* covered;
    std::vector<InputEvent> events;
};

}  // namespace Engine
