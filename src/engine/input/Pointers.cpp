/*
 * Turns finger events into press, click, drag and wheel calls on scene objects. Press records what
 * lies under the finger and picks a receiver for each kind of event, Move starts and feeds a drag,
 * and Release sends the release, the click and the end of the drag, in this order, before it
 * forgets the finger. The enable number noted at the press lets Send pass over receivers that were
 * disabled in the meantime. A finger that hits no interface is tracked too, but its events reach
 * no object.
 */
#include "engine/input/Pointers.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/input/Input.h"
#include "engine/input/PressGuard.h"
#include "engine/input/Screen.h"
#include "engine/log/Log.h"

namespace Engine {

namespace {

std::vector<Ref<SceneObject>> HitsAt(Vec2 position) {
    std::vector<Ref<SceneObject>> objects;
    Guard(nullptr, [&] {
        for (const Canvas::Hit& hit : Canvas::HitsAt(position)) objects.push_back(hit.object);
    });
    return objects;
}

Ref<SceneObject> FrontAt(Vec2 position) {
    const std::vector<Ref<SceneObject>> hits = HitsAt(position);
    return hits.empty() ? nullptr : hits.front();
}

template<class T>
bool Hears(Component* component) {
    // The component may be null, because Send checks references whose targets a handler may have
    // destroyed.
    return component != nullptr && component->IsActiveAndEnabled() && Type::Cast<T>(component) != nullptr;
}

/// The nearest of an object and its parents with a component for events of this kind.
template<class T>
Ref<SceneObject> ReceiverFrom(const Ref<SceneObject>& under) {
    for (SceneObject* object = under.Get(); object != nullptr; object = object->Parent()) {
        if (std::ranges::any_of(object->Components(), &Hears<T>)) return object;
    }
    return nullptr;
}

/// Returns whether a component that handled this kind of event at the press has stayed enabled since.
template<class T>
bool StillHears(const Ref<SceneObject>& receiver, const PointerEvent& event) {
    const auto stillHears = [&](Component* component) {
        // If the press noted 7 and the component is then disabled and enabled again, its number is
        // above 7 and it no longer counts.
        return Hears<T>(component) && component->EnableNumber() <= event.lastEnabled;
    };
    return receiver && std::ranges::any_of(receiver->Components(), stillHears);
}

/// Dispatches to all of an object's handlers for this kind of event. Returns false if the object no longer takes part
/// in this press.
template<class T, class F>
bool Send(const Ref<SceneObject>& receiver, PointerEvent& event, F&& tell) {
    if (!StillHears<T>(receiver, event)) return false;
    const std::span<Component* const> components = receiver->Components();
    // Handlers may add, remove or destroy components, so the loop runs over a copy of references
    // and checks each one again just before its call.
    const std::vector<Ref<Component>> snapshot(components.begin(), components.end());
    event.isUsed = false;
    for (const Ref<Component>& component : snapshot) {
        if (!Hears<T>(component.Get())) continue;
        Guard(component.Get(), [&] { tell(*Type::Cast<T>(component.Get())); });
    }
    return true;
}

void SendUp(const Ref<SceneObject>& receiver, PointerEvent& event) {
    Send<IPointerPress>(receiver, event, [&](IPointerPress& to) { to.OnPointerUp(event); });
}

/// The largest enable number on an object and its parents.
uint64_t LastEnabledFrom(const SceneObject* object) {
    uint64_t last = 0;
    for (; object != nullptr; object = object->Parent()) {
        for (const Component* component : object->Components()) last = std::max(last, component->EnableNumber());
    }
    return last;
}

}  // namespace

constinit StaticEvent<const PointerEvent&> Pointers::OnPressBegins;

// Looks at what is under the pointer now, whereas BeganOnInterface goes by what the press hit.
bool Pointers::IsOverInterface() { return !Canvas::HitsAt(Input::Position()).empty(); }

bool Pointers::BeganOnInterface(int finger) {
    const Finger* now = Find(finger);
    return now != nullptr && !now->hits.empty();
}

// No finger is quite still: this is 10 pixels on a screen of 720.
float Pointers::DragThreshold() {
    // The smaller side counts, so turning the screen changes nothing: 1440 by 2560 gives 20 pixels
    // either way.
    const Vec2 size = Screen::Size();
    return std::min(size.x, size.y) / 72;
}

Pointers::Finger* Pointers::Find(int finger) {
    const auto found = std::ranges::find_if(fingers, [&](const Finger& each) { return each.event.finger == finger; });
    return found != fingers.end() ? &*found : nullptr;
}

void Pointers::Press(int finger, Vec2 position) {
    Finger& now = fingers.emplace_back();
    PointerEvent& event = now.event;
    event.finger = finger;
    event.pressPosition = event.position = position;
    // Raised before the hit test, so a listener can still change what the press will hit. The
    // event names no object yet.
    Guard(nullptr, [&] { OnPressBegins.Raise(event); });

    now.hits = HitsAt(position);
    if (!now.hits.empty()) event.under = now.hits.front();
    PressGuard::NotePress(position, event.under);
    if (now.hits.empty()) return;
    // The three receivers can differ: a button in a scrolling list may take the press and the
    // click while the list takes the drag.
    event.pressed = ReceiverFrom<IPointerPress>(event.under);
    now.clicked = ReceiverFrom<IPointerClick>(event.under);
    now.dragged = ReceiverFrom<IPointerDrag>(event.under);
    // Noted before OnPointerDown, so that whatever a handler enables there counts as newer than
    // the press.
    event.lastEnabled = LastEnabledFrom(event.under.Get());
    Send<IPointerPress>(event.pressed, event, [&](IPointerPress& to) { to.OnPointerDown(event); });
}

void Pointers::Move(int finger, Vec2 position) {
    Finger* now = Find(finger);
    if (now == nullptr) return;
    PointerEvent& event = now->event;
    event.position = position;
    if (now->hits.empty()) return;  // the press didn't hit the UI
    event.under = FrontAt(position);
    // Measured from the press and not from the last position, so that many small moves add up to a
    // drag.
    if (!now->isDragging && Distance(position, event.pressPosition) > DragThreshold()) BeginDrag(*now);
    if (!now->isDragging) return;
    const bool isHeard = Send<IPointerDrag>(now->dragged, event, [&](IPointerDrag& to) { to.OnDrag(event); });
    // The receiver was disabled or destroyed. Clearing it keeps this touch from starting another
    // drag, and OnEndDrag isn't called.
    if (!isHeard) now->isDragging = false, now->dragged = nullptr;
}

void Pointers::BeginDrag(Finger& finger) {
    PointerEvent& event = finger.event;
    // With nothing to drag, the finger can still click, however far it wandered in between.
    if (!StillHears<IPointerDrag>(finger.dragged, event)) return;
    event.canClick = false;
    // Only one finger at a time may act on an object.
    const bool isTaken = std::ranges::any_of(
        fingers, [&](const Finger& other) { return other.isDragging && other.dragged == finger.dragged; });
    // The click is already lost here, but the drag isn't: each further Move tries again and
    // succeeds once the other finger has let go.
    if (isTaken) return;
    // The drag takes the touch away from another object's press. Clearing the receiver keeps
    // Release from sending OnPointerUp a second time.
    if (event.pressed != finger.dragged) SendUp(std::exchange(event.pressed, nullptr), event);
    finger.isDragging = true;
    Send<IPointerDrag>(finger.dragged, event, [&](IPointerDrag& to) { to.OnBeginDrag(event); });
}

void Pointers::EndDrag(SceneObject& object) {
    for (Finger& finger : fingers) {
        if (!finger.isDragging || finger.dragged != &object) continue;
        // Cleared before the handlers run, so neither a later Move nor Release reports this drag
        // again.
        finger.isDragging = false;
        finger.dragged = nullptr;
        Send<IPointerDrag>(&object, finger.event, [](IPointerDrag& to) { to.OnEndDrag(nullptr); });
    }
}

bool Pointers::IsClick(const Finger& finger) {
    const PointerEvent& event = finger.event;
    if (!event.canClick || !finger.clicked) return false;
    // The finger may have left the object and come back.
    if (ReceiverFrom<IPointerClick>(event.under) == finger.clicked) return true;
    // A pressed button may shrink from under a finger that rests on its edge. Then the finger is over what was behind
    // the button before, and not over something that has covered it.
    const bool isCovered = event.under && std::ranges::find(finger.hits, event.under) == finger.hits.end();
    // Over nothing, or over something the press had also hit, the finger counts as resting on the
    // edge, provided it has stayed within the drag threshold.
    return !isCovered && Distance(event.position, event.pressPosition) <= DragThreshold();
}

void Pointers::Release(int finger) {
    Finger* now = Find(finger);
    if (now == nullptr) return;
    PointerEvent& event = now->event;
    // The interface may have changed since the last Move, even under a finger at rest.
    if (!now->hits.empty()) event.under = FrontAt(event.position);
    const bool isOnMap = now->hits.empty();
    // Told before any handler runs. Off the interface, a release within the drag threshold counts
    // as a tap.
    PressGuard::NoteRelease(isOnMap ? Distance(event.position, event.pressPosition) <= DragThreshold() : IsClick(*now));
    SendUp(event.pressed, event);
    // Asked again, because a handler of OnPointerUp may have cleared canClick.
    if (IsClick(*now)) {
        Send<IPointerClick>(now->clicked, event, [&](IPointerClick& to) { to.OnPointerClick(event); });
    }
    if (now->isDragging) {
        Send<IPointerDrag>(now->dragged, event, [&](IPointerDrag& to) { to.OnEndDrag(&event); });
    }
    // The finger stays listed until here because the handlers above work on its event.
    std::erase_if(fingers, [&](const Finger& each) { return each.event.finger == finger; });
}

void Pointers::Cancel(int finger) {
    Finger* now = Find(finger);
    if (now == nullptr) return;
    now->event.canClick = false;
    // EndDrag reports the end with a null event and clears the drag, so the Release below sends
    // just OnPointerUp.
    if (now->isDragging && now->dragged) EndDrag(*now->dragged);
    Release(finger);
}

void Pointers::Wheel(float steps) {
    const Vec2 position = Input::Position();
    // There is no press to compare with, so lastEnabled keeps its default, the largest value, and
    // no enabled handler is ruled out as too new.
    PointerEvent event{.pressPosition = position, .position = position, .under = FrontAt(position), .wheel = steps};
    Send<IPointerWheel>(ReceiverFrom<IPointerWheel>(event.under), event,
                        [&](IPointerWheel& to) { to.OnPointerWheel(event); });
}

}  // namespace Engine
