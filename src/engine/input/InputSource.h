#pragma once

#include <string>
#include <vector>

#include "engine/math/Math.h"

namespace Engine {

/// The keys that edit text.
enum class EditKey { Erase, Delete, Left, Right, Up, Down, Home, End, Enter, SelectAll, Copy, Cut, Paste };

/// One raw input event.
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

/// A source of input events, fed by scripts or by the window's mouse and keyboard. The game receives the events in the
/// next frame. The most recently created source is the active one.
class InputSource {
public:
    InputSource() : covered(current) { current = this; }
    InputSource(const InputSource&) = delete;
    InputSource& operator=(const InputSource&) = delete;
    virtual ~InputSource() { current = covered; }

    // Positions are pixels from the lower left of the screen.

    /// The finger id of the mouse, which can also move while not pressed.
    static constexpr int Mouse = 0;

    void Press(int finger, Vec2 position);
    void Move(int finger, Vec2 position);
    void Release(int finger);
    /// Cancels a touch without causing a click or a drop.
    void Cancel(int finger) { Add({.kind = InputEvent::Kind::Cancel, .finger = finger}); }
    /// Up is positive.
    void Wheel(float steps) { Add({.kind = InputEvent::Kind::Wheel, .steps = steps}); }

    void Type(std::string text) { Add({.kind = InputEvent::Kind::Text, .text = std::move(text)}); }
    /// Sends an editing key. With `isSelecting`, it extends the selection instead of moving the caret.
    void Edit(EditKey key, bool isSelecting = false);
    void PressBack() { Add({.kind = InputEvent::Kind::BackDown}); }
    void ReleaseBack() { Add({.kind = InputEvent::Kind::BackUp}); }

protected:
    /// Called once per frame to collect new events.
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
