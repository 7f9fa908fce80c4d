#pragma once

#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {

class SceneObject;

/// One press of a finger, from its beginning to its end, as the interface sees it. Positions are pixels from the lower
/// left of the screen.
struct PointerEvent {
    int finger = 0;
    Vec2 pressPosition{}, position{};
    Ref<SceneObject> under{};      // what is in front under the finger now; none where there is no interface
    Ref<SceneObject> pressed{};    // what took the press; none once the finger drags something else
    bool canClick = true;          // until a drag begins, or a handler says otherwise
    bool isUsed = false;           // a handler may tell the next ones that it has dealt with this
    float wheel = 0;               // steps, positive upwards
    uint64_t lastEnabled = ~0ull;  // the largest Component::EnableNumber at the press: what went on later is new

    /// Where the finger is in an object's own space, as the camera of its canvas sees it.
    Vec2 PositionOn(const SceneObject& object) const;
};

// What components implement to hear of fingers. Each kind of event goes to the nearest of the object under the finger
// and its parents that has a component for it, and there to all such components that are on.

/// Both come to the same object, wherever the finger is lifted. For one that is switched off the press is over, also
/// when it goes on again: a row of a list may come back as another item. No up and no click come.
class IPointerPress {
public:
    virtual ~IPointerPress() = default;
    virtual void OnPointerDown(PointerEvent& event) = 0;
    virtual void OnPointerUp(PointerEvent& event) = 0;
};

/// Comes when a finger went down and up over the same object and dragged nothing.
class IPointerClick {
public:
    virtual ~IPointerClick() = default;
    virtual void OnPointerClick(PointerEvent& event) = 0;
};

/// All come to the object on which the press began, even if it is moved to another parent or covered meanwhile. For one
/// that is switched off the drag is over, and no end comes.
class IPointerDrag {
public:
    virtual ~IPointerDrag() = default;
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent& event) = 0;
    /// Null when code or the system has ended the drag, not the finger.
    virtual void OnEndDrag(PointerEvent*) {}
};

class IPointerWheel {
public:
    virtual ~IPointerWheel() = default;
    virtual void OnPointerWheel(PointerEvent& event) = 0;
};

}  // namespace Engine
