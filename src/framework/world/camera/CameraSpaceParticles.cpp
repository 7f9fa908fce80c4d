/*
 * Moves the object to the camera's ground point at each view update, and leaves it in place
 * without a camera.
 */
#include "world/camera/CameraSpaceParticles.h"

#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void CameraSpaceParticles::Describe(TypeBuilder<CameraSpaceParticles>& type) { type.Base<Component>(); }

void CameraSpaceParticles::OnViewUpdate() {
    if (GameCamera::Instance()) GetObject().SetPosition(GameCamera::PointCamera());
}

}  // namespace Tolvar::SDK
