#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// An on-screen joystick that appears where the player starts to drag on the map.
class JoystickGUI final : public Component {
public:
    static void Describe(TypeBuilder<JoystickGUI>& type);

    /// OnSwipeEnded follows every OnSwipeStarted, also if the joystick is disabled during the drag.
    Event<> OnSwipeStarted, OnSwipeEnded;
    /// Raised in every frame of a drag, with the vector from the finger to the ring's centre. It is at most `maxGap`
    /// long, and zero inside the dead zone.
    Event<Vec2> OnSwipeInProgress;

    /// Whether the ring stays where the drag began, instead of being pulled along by the finger.
    bool IsStatic = false;
    /// Sets IsStatic and stores it on the device.
    void SetStatic(bool isStatic);

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;

private:
    static constexpr const char* StaticJoystick = "staticJoystick";

    void OnScrollBegin();
    void StopAnim();
    Routine<> DragProcess();
    void PassMovementDirection();
    void EndDrag();

    Ref<SceneObject> circle, outerCircle, hand;  // the knob, the ring and a hint
    float maxGap = 1, deadzoneRange = 0.1f;      // in world units of the interface

    Vec3 lastOuterPosition;
    bool isDragging = false;
};

}  // namespace Tolvar::SDK
