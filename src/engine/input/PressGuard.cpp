#include "engine/input/PressGuard.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/input/PointerEvent.h"
#include "engine/input/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace Engine {

namespace {

// Seconds. Desktops count two presses within half a second as a double click; the first of them takes a part of that.
constexpr double LongestPause = 0.4, LongestRefusal = 0.8, AnswerTime = 0.1, ReactionTime = 0.3;
constexpr size_t Map = 0, Nothing = 1;

bool IsReceiver(Component* component) {
    return Type::Cast<IPointerPress>(component) != nullptr || Type::Cast<IPointerClick>(component) != nullptr ||
           Type::Cast<IPointerDrag>(component) != nullptr;
}

size_t PathOf(const SceneObject* object) {
    size_t path = 0;
    for (; object != nullptr; object = object->Parent()) path = path * 31 + std::hash<std::string>()(object->Name());
    return path;
}

/// Returns a number for the map, or for the path of the object that receives a press on `under`.
size_t ReceiverId(const Ref<SceneObject>& under) {
    if (!under) return Map;
    for (const SceneObject* object = under.Get(); object != nullptr; object = object->Parent()) {
        if (std::ranges::any_of(object->Components(), &IsReceiver)) return PathOf(object);
    }
    return Nothing;
}

}  // namespace

// During a slow frame, such as one that opens a window, players see nothing new, and their presses wait.
void PressGuard::BeginFrame() {
    constexpr double SlowFrame = 0.1;
    now += std::min(Time::RealDelta(), SlowFrame);
}

// Fingers miss each other by less than the width of the smallest button.
bool PressGuard::IsSamePlace(Vec2 a, Vec2 b) {
    const Vec2 size = Screen::Size();
    return Distance(a, b) < std::min(size.x, size.y) / 18;
}

bool PressGuard::IsRepetition(Vec2 position) {
    return now < std::min(tapsEnd, lastInput + LongestRefusal) && IsSamePlace(position, place);
}

bool PressGuard::IsMistaken(Vec2 position) {
    const bool isRepetition = IsRepetition(position);
    if (isRepetition && !mayRepeat) return true;
    // What opens right after a press or release is the player's own doing.
    const auto isUnexpected = [&](const Appearance& appearance) {
        if (isRepetition) return appearance.time >= lastInput;
        return appearance.time > lastInput + AnswerTime && now < appearance.time + ReactionTime;
    };
    const bool isAnyUnexpected = std::ranges::any_of(appearances, isUnexpected);
    if (!isRepetition && !isAnyUnexpected) return false;

    const std::vector<Canvas::Hit> hits = Canvas::HitsAt(position);
    const Ref<SceneObject> under = hits.empty() ? nullptr : hits.front().object;
    if (isRepetition && ReceiverId(under) != target) return true;
    return under && std::ranges::any_of(appearances, [&](const Appearance& appearance) {
               return isUnexpected(appearance) && appearance.object &&
                      (under == appearance.object || under->IsBelow(*appearance.object));
           });
}

void PressGuard::Correct(std::vector<InputEvent>& frame, std::vector<InputEvent>& nextFrame) {
    using enum InputEvent::Kind;
    for (auto event = frame.begin(); event != frame.end(); ++event) {
        if (event->kind == Press && IsMistaken(event->position)) {
            if (IsRepetition(event->position)) tapsEnd = now + LongestPause;
            ignored = *event;
            event->kind = Move;
        } else if (ignored && event->finger == ignored->finger) {
            if (event->kind == Move && IsDrag(event->position)) {
                // If the finger were lifted in the same frame, the press would look like a tap.
                nextFrame.insert(nextFrame.begin(), event, frame.end());
                frame.erase(event, frame.end());
                frame.push_back(*std::exchange(ignored, {}));
                return;
            }
            if (event->kind != Move) ignored.reset();
        }
    }
}

// Returns whether the finger of the ignored press has left its place, and can drag what was there.
bool PressGuard::IsDrag(Vec2 position) {
    if (IsSamePlace(position, ignored->position)) return false;
    const std::vector<Canvas::Hit> hits = Canvas::HitsAt(ignored->position);
    return hits.empty() || hits.front().object->FindAbove<IPointerDrag>();
}

void PressGuard::NoteAppearance(const SceneObject& object) {
    std::erase_if(appearances, [&](const Appearance& each) { return !each.object || each.object == &object; });
    appearances.push_back({&object, now});
}

void PressGuard::NotePress(Vec2 position, const Ref<SceneObject>& under) {
    lastInput = now;
    place = position;
    target = ReceiverId(under);
    mayRepeat = true;
}

void PressGuard::NoteRelease(bool isTap) {
    lastInput = now;
    tapsEnd = isTap && target != Nothing ? lastInput + LongestPause : 0;
}

void PressGuard::Reset() {
    appearances.clear();
    ignored.reset();
    now = lastInput = tapsEnd = 0;
}

}  // namespace Engine
