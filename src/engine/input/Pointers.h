#pragma once

#include <vector>

#include "engine/events/Event.h"
#include "engine/input/PointerEvent.h"

namespace Engine {

/// Dispatches touches to UI objects. PointerEvent.h describes which object receives which event.
class Pointers {
public:
    /// Raised when a finger goes down, before hit-testing.
    static StaticEvent<const PointerEvent&> OnPressBegins;

    /// Returns whether anything of the interface lies under the pointer.
    static bool IsOverInterface();
    /// Returns whether a held finger was pressed on a UI object, even one that is gone now. Map input checks this
    /// first.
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
        Ref<SceneObject> clicked, dragged;   // the candidates for the click and the drag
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
