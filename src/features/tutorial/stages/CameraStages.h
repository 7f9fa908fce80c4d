#pragma once

#include "engine/animation/Ease.h"
#include "progression/stages/TutorialStage.h"
#include "world/camera/GameCamera.h"

// Stages that move and zoom the game camera.

namespace Tolvar::SDK {

/// Moves the camera to the targets. It zooms out before the move, or in after it, even if the stage has ended by then.
class TutorialActionCameraMove final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionCameraMove>& type);

    ZoomLevel Zoom = ZoomLevel::Normal;
    Vec3 offset;
    bool Follow = false;
    /// Shows the centre of all entity targets instead of the first one.
    bool ShowAll = false;
    bool WaitForAnimation = false;

private:
    void Begin() override;
    Routine<> PlayInOrder();
    void Move(GameCamera& camera);

    bool doContinue = false;
};

/// Moves the camera to a fixed position.
class TutorialActionCameraMoveAt final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionCameraMoveAt>& type);

    Vec3 CameraTransformPosition;
    float Duration = 0;
    /// If set, the position is the camera's own, its height stands for the zoom, and the stage waits for the move.
    /// Otherwise it is a point to look at.
    bool TransformCamera = true;

private:
    void Begin() override;
    void End() override;
    Routine<> Mover();
};

/// Flies the camera along a curve through the points of `path`, and waits for the flight.
class TutorialActionCameraPath final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionCameraPath>& type);

    struct PathElement {
        static void Describe(TypeBuilder<PathElement>& type);
        Vec3 Position;
        /// In seconds. Only the sum of all times counts: each segment takes an equal part of it.
        float Time = 1;
    };

    std::vector<PathElement> path;
    Ease easing = Ease::linear;

private:
    void Begin() override;
    void End() override;
    Routine<> PathRoutine();
};

class TutorialActionCameraStopFollow final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionCameraStopFollow>& type);

private:
    void Begin() override;
};

/// Starts a change of zoom and doesn't wait for it.
class TutorialActionCameraZoom final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionCameraZoom>& type);

    ZoomLevel Zoom = ZoomLevel::Normal;

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
