#pragma once

#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {

class SceneObject;

/// The state of one touch from press to release, as UI handlers see it. Positions are pixels from the lower left of the
/// screen.
struct PointerEvent {
    int finger = 0;
    Vec2 pressPosition{}, position{};
    Ref<SceneObject> under{};      // the frontmost UI object under the finger, if any
    Ref<SceneObject> pressed{};    // the receiver of the press; none once another object is dragged
    bool canClick = true;          // until a drag begins, or a handler says otherwise
    bool isUsed = false;           // set by a handler to tell later ones that the event is handled
    float wheel = 0;               // steps, positive upwards
    uint64_t lastEnabled = ~0ull;  // the highest Component::EnableNumber at the time of the press

    /// Where the finger is in an object's own space, as the camera of its canvas sees it.
    Vec2 PositionOn(const SceneObject& object) const;
};

// The interfaces for pointer events. An event goes to the object under the finger or its nearest ancestor that
// implements the interface, and there to all enabled components that do.

/// Receives press and release on the same object, wherever the finger is lifted. Disabling the object cancels the
/// press, with no release or click, even if it is enabled again: a list row may be reused for another item.
class IPointerPress {
public:
    virtual ~IPointerPress() = default;
    virtual void OnPointerDown(PointerEvent& event) = 0;
    virtual void OnPointerUp(PointerEvent& event) = 0;
};

/// Receives a click when a finger is pressed and released over the same object without dragging.
class IPointerClick {
public:
    virtual ~IPointerClick() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};

/// Receives the events of a drag that began on this object, even if it is reparented or covered meanwhile. Disabling
/// the object cancels the drag without a call of OnEndDrag.
class IPointerDrag {
public:
    virtual ~IPointerDrag() = default;
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent& event) = 0;
    /// The event is null if code or the system ended the drag.
    virtual void OnEndDrag(PointerEvent*) {}
};

class IPointerWheel {
public:
    virtual ~IPointerWheel() = default;
    virtual void OnPointerWheel(PointerEvent& event) = 0;
};

}  // namespace Engine
