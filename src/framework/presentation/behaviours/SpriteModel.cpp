/*
 * Collects the sprites once on creation and then enables those whose forward axis points along the
 * camera's view.
 */
#include "presentation/behaviours/SpriteModel.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/SpriteView.h"

namespace Tolvar::SDK {

void SpriteModel::Describe(TypeBuilder<SpriteModel>& type) { type.Name("Tolvar.SDK.SpriteModel").Base<Component>(); }

void SpriteModel::OnCreate() { faces = GetObject().FindAllBelow<SpriteView>(Search::All); }

void SpriteModel::OnViewUpdate() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const Vec3 look = camera->GetObject().ForwardAxis(), localLook = GetObject().Rotation().Inverse() * look;
    // The local direction changes when either the camera or the solid turns, so one comparison
    // covers both and spares the loop otherwise.
    if (std::exchange(lastLook, localLook) == localLook) return;
    for (const Ref<SpriteView>& face : faces) {
        if (face) face->SetEnabled(Dot(face->GetObject().ForwardAxis(), look) > 0);
    }
}

}  // namespace Tolvar::SDK
