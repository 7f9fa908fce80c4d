/*
 * Keeps a second camera on the view of the game camera. The draw order is set once at the start,
 * while projection, size, field of view and pose are copied at view updates. A separate component
 * resets the sort axis of its camera at creation and then destroys itself.
 */
#include "world/camera/GameCameraOverlay.h"

#include "engine/drawing/Camera.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void GameCameraOverlay::Describe(TypeBuilder<GameCameraOverlay>& type) {
    type.Name("Tolvar.SDK.GameCameraOverlay").Base<Component>().Companion<Camera>();
}

void GameCameraOverlay::OnStart() {
    const Ref<Camera> own = Find<Camera>();
    own->SetOverlay(true);
    // The order is read only here: 5 on the game camera gives 6, and a later change there isn't
    // followed.
    own->SetOrder(GameCamera::Camera()->Order() + 1);
}

void GameCameraOverlay::OnViewUpdate() {
    const Ref<Camera> own = Find<Camera>(), game = GameCamera::Camera();
    if (!own || !game) return;
    own->SetOrthographic(game->IsOrthographic());
    own->SetSize(game->Size());
    own->SetFieldOfView(game->FieldOfView());
    // Moving an object makes every camera sort its drawables again, so a camera at rest is left alone.
    const SceneObject& eye = game->GetObject();
    if (GetObject().Position() == eye.Position() && GetObject().Rotation() == eye.Rotation()) return;
    GetObject().SetPosition(eye.Position());
    GetObject().SetRotation(eye.Rotation());
}

void FakeOrthoCamera::Describe(TypeBuilder<FakeOrthoCamera>& type) {
    type.Name("Tolvar.SDK.FakeOrthoCamera").Base<Component>();
}

void FakeOrthoCamera::OnCreate() {
    if (const Ref<Camera> camera = Find<Camera>()) camera->SetSortAxis({});
    Destroy();
}

}  // namespace Tolvar::SDK
