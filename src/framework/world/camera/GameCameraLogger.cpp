/*
 * Shows the camera's state in a label on every update and, about once a second, probes
 * GameCamera::PointMouse, logging the same report if that throws a standard exception.
 */
#include "world/camera/GameCameraLogger.h"

#include "engine/drawing/Camera.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void GameCameraLogger::Describe(TypeBuilder<GameCameraLogger>& type) {
    type.Base<Component>().Field("label", &GameCameraLogger::label);
}

std::string GameCameraLogger::Report() {
    const Ref<GameCamera> game = GameCamera::Instance();
    const Ref<Camera> camera = GameCamera::Camera();
    // The empty text also reaches the label, so it goes blank while either object is missing.
    if (!game || !camera) return {};
    const auto text = [](Vec3 v) { return fmt::format("({:.2f}, {:.2f}, {:.2f})", v.x, v.y, v.z); };
    const SceneObject& object = game->GetObject();
    return fmt::format(
        "1 Zoom: {}\n2 ZoomTarget: {}\n3 Pos: {}\n4 Rot: {}\n5 Scl: {}\n6 Size: {}\n7 Near: {}\n8 Far: {}",
        game->GetZoom(), game->ZoomTarget(), text(object.Position()), text(object.Rotation().ToEuler()),
        text(object.Scale()), camera->Size(), camera->NearPlane(), camera->FarPlane());
}

void GameCameraLogger::OnUpdate() {
    if (label) label->SetText(Report());
    timeout += Time::Delta();
    if (timeout < 1) return;
    // Starting again from zero drops the excess, so probes are at least one second apart, never
    // closer to catch up.
    timeout = 0;
    try {
        // The result is discarded, because the call matters only for whether it throws.
        if (GameCamera::Instance()) GameCamera::PointMouse();
    } catch (const std::exception&) {
        Log::Info("{}", Report());
    }
}

}  // namespace Tolvar::SDK
