/*
 * Shifts a layer along the camera's right and up axes in proportion to the camera's distance from
 * the layer's centre. Enabling it subscribes to camera updates, or first waits for the camera to
 * be initialised. Positions are computed from the one stored at creation, so shifts don't add up
 * over time.
 */
#include "world/camera/Paralax.h"

#include "engine/time/Time.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

float DriftNow(float speed, float period) {
    // The drift wraps around: speed 2 and period 5 give 4 after 2 seconds and 1 after 3. A period
    // of 0 means no drift on that axis.
    return period != 0 ? static_cast<float>(std::fmod(Time::Now() * speed, period)) : 0;
}

}  // namespace

void Paralax::Describe(TypeBuilder<Paralax>& type) {
    type.Name("Tolvar.SDK.Paralax")
        .Base<Component>()
        .Field("ParalaxLevel", &Paralax::ParalaxLevel)
        .Field("ParalaxOffset", &Paralax::ParalaxOffset)
        .Field("Speed", &Paralax::Speed)
        .Field("Size", &Paralax::Size)
        .Field("DisabledMesh", &Paralax::DisabledMesh)
        .Field("DisableChildObjects", &Paralax::DisableChildObjects)
        .Field("YBorder", &Paralax::YBorder);
}

void Paralax::OnCreate() {
    startPosition = GetObject().Position();
    CheckAnimations();
}

void Paralax::OnEnable() {
    if (GameCamera::Camera()) return Init();
    GameCamera::OnCameraInit.Add<&Paralax::Init>(this);
}

void Paralax::OnDisable() {
    GameCamera::OnCameraInit.Remove<&Paralax::Init>(this);
    GameCamera::OnCameraUpdate.Remove<&Paralax::OnCameraUpdate>(this);
}

void Paralax::Init() {
    GameCamera::OnCameraInit.Remove<&Paralax::Init>(this);
    // Init is public and may run again, so the old subscription is removed first.
    GameCamera::OnCameraUpdate.Remove<&Paralax::OnCameraUpdate>(this);
    GameCamera::OnCameraUpdate.Add<&Paralax::OnCameraUpdate>(this);
    const SceneObject& camera = GameCamera::Instance()->GetObject();
    right = camera.RightAxis();
    up = camera.UpAxis();
    paralaxCenter = GameCamera::PointRaycast(startPosition);
}

void Paralax::OnCameraUpdate() {
    const Vec3 fromCamera = paralaxCenter - GameCamera::PointCamera();
    Vec2 shift = Vec2{Dot(fromCamera, right), Dot(fromCamera, up)} * ParalaxLevel + ParalaxOffset;
    if (isAnimated) shift += {DriftNow(Speed.x, Size.x), DriftNow(Speed.y, Size.y)};
    const Vec3 position = startPosition + right * shift.x + up * shift.y;
    GetObject().SetPosition(position);
    SetVisible(Dot(up, position) > Lerp(YBorder.x, YBorder.y, GameCamera::Instance()->GetZoom()));
}

void Paralax::SetVisible(bool visible) {
    if (std::exchange(isVisible, visible) == visible) return;
    if (DisabledMesh) DisabledMesh->SetEnabled(visible);
    if (!DisableChildObjects) return;
    const auto children = GetObject().Children();
    // Iterates over a copy, because code that runs when a child is switched may change the list of
    // children.
    for (const Ref<SceneObject>& child : std::vector<Ref<SceneObject>>(children.begin(), children.end())) {
        if (child) child->SetActive(visible);
    }
}

}  // namespace Tolvar::SDK
