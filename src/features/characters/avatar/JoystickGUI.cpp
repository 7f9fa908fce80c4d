/*
 * Turns a drag on the map into direction events and draws the ring and knob for it. OnUpdate notes
 * where the finger went down, and the camera's scroll event starts DragProcess, which reports the
 * pull frame by frame until the finger lifts or the camera is restricted. The flag isDragging
 * pairs the start and end events.
 */
#include "characters/avatar/JoystickGUI.h"

#include "characters/avatar/EntityAvatar.h"
#include "core/data/PlayerPrefs.h"
#include "engine/animation/StateAnimator.h"
#include "engine/input/Input.h"
#include "gui/windows/GUIManager.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

Vec3 PointerInInterface() {
    const Vec2 pointer = Input::Position();
    return GUIManager::PositionConvert(CoordSpace::ScreenSpace, CoordSpace::UISpace, {pointer.x, pointer.y, 0});
}

}  // namespace

void JoystickGUI::Describe(TypeBuilder<JoystickGUI>& type) {
    type.Base<Component>()
        .Field("circle", &JoystickGUI::circle)
        .Field("outerCircle", &JoystickGUI::outerCircle)
        .Field("hand", &JoystickGUI::hand)
        .Field("maxGap", &JoystickGUI::maxGap)
        .Field("deadzoneRange", &JoystickGUI::deadzoneRange)
        .Operation("SetStatic", &JoystickGUI::SetStatic);
}

void JoystickGUI::SetStatic(bool isStatic) {
    IsStatic = isStatic;
    PlayerPrefs::SetInt(StaticJoystick, isStatic ? 1 : 0);
    PlayerPrefs::Save();
}

void JoystickGUI::OnCreate() { SetStatic(PlayerPrefs::GetInt(StaticJoystick) == 1); }

void JoystickGUI::OnEnable() { GameCamera::OnScrollBegin.Add<&JoystickGUI::OnScrollBegin>(this); }

void JoystickGUI::OnDisable() {
    GameCamera::OnScrollBegin.Remove<&JoystickGUI::OnScrollBegin>(this);
    EndDrag();
}

void JoystickGUI::OnUpdate() {
    if (Input::WentDown()) lastOuterPosition = PointerInInterface();
}

void JoystickGUI::OnScrollBegin() {
    if (!EntityAvatar::View()) return;
    StopAnim();
    // A scroll event during a drag must not start a second routine, which would raise
    // OnSwipeStarted again.
    if (!std::exchange(isDragging, true)) Start(DragProcess());
}

void JoystickGUI::StopAnim() {
    if (const Ref<StateAnimator> animator = Find<StateAnimator>()) animator->SetEnabled(false);
    if (hand) hand->SetActive(false);
}

Routine<> JoystickGUI::DragProcess() {
    OnSwipeStarted.Raise();
    const Ref<GameCamera> camera = GameCamera::Instance();
    while (Input::IsHeld() && camera && !GameCamera::GotRestictions(&camera->GetObject())) {
        co_await Frame();
        PassMovementDirection();
    }
    EndDrag();
}

void JoystickGUI::PassMovementDirection() {
    const Vec3 finger = PointerInInterface();
    Vec3 pull = finger - lastOuterPosition;
    if (pull.Length() > maxGap) pull = pull.Normalized() * maxGap;
    // With maxGap 1, the ring at x = 0 and the finger at x = 3, the pull is cut to 1 and the ring
    // moves to x = 2, so the knob sits under the finger. A static ring stays at 0, with the knob
    // at 1.
    if (!IsStatic) lastOuterPosition = finger - pull;

    outerCircle->SetPosition(lastOuterPosition);
    circle->SetPosition(lastOuterPosition + pull);
    outerCircle->SetActive(true);
    circle->SetActive(true);

    // The dead zone is a square: with a range of 0.1, a pull of (0.05, 0.2) is outside it.
    const bool isInDeadZone = std::abs(pull.x) < deadzoneRange && std::abs(pull.y) < deadzoneRange;
    OnSwipeInProgress.Raise(isInDeadZone ? Vec2() : Vec2{-pull.x, -pull.y});
}

void JoystickGUI::EndDrag() {
    // DragProcess and OnDisable both end here; the flag lets only the first of them raise
    // OnSwipeEnded.
    if (!std::exchange(isDragging, false)) return;
    OnSwipeEnded.Raise();
    if (circle) circle->SetActive(false);
    if (outerCircle) outerCircle->SetActive(false);
}

}  // namespace Tolvar::SDK
