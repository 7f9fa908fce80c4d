#pragma once

#include <vector>

#include "engine/events/Event.h"
#include "engine/input/PointerEvent.h"

namespace Engine {

/// Brings what fingers do to the objects of the interface: PointerEvent.h tells who hears what.
class Pointers {
public:
    /// A finger went down, and nobody has looked yet what lies under it.
    static StaticEvent<const PointerEvent&> OnPressBegins;

    /// Whether anything of the interface lies under the pointer.
    static bool IsOverInterface();
    /// Whether a finger that is down went down on something of the interface, which may be gone by now. Presses on the
    /// map ask this first.
    static bool BeganOnInterface(int finger);
    /// How many pixels a finger must go before it drags.
    static float DragThreshold();
    /// Ends the drag of an object while the finger is still down.
    static void EndDrag(SceneObject& object);

private:
    friend class Input;

    struct Finger {
        PointerEvent event;
        std::vector<Ref<SceneObject>> hits;  // all that lay under it when it went down
        Ref<SceneObject> clicked, dragged;   // what gets the click and the drag if it comes to that
        bool isDragging = false;
    };

    static void Press(int finger, Vec2 position);
    static void Move(int finger, Vec2 position);
    static void Release(int finger);
    static void Cancel(int finger);
    static void Wheel(float steps);
    static void Reset() { fingers.clear(); }

    static Finger* Find(int finger);
    static void BeginDrag(Finger& finger);
    static bool IsClick(const Finger& finger);

    static inline std::vector<Finger> fingers;
};

}  // namespace Engine
