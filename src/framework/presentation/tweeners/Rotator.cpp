/*
 * Turns objects a little every frame; both components pass their speed to one helper, which works
 * in local space.
 */
#include "presentation/tweeners/Rotator.h"

#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

namespace {

// Accumulated rounding errors would skew the object within hours.
void Rotate(SceneObject& object, Vec3 degreesPerSecond) {
    // Scaling by the frame time keeps the speed independent of the frame rate: 15 degrees a second
    // over a frame of 0.02 s gives 0.3 degrees.
    const Quaternion turn = Quaternion::Euler(degreesPerSecond * static_cast<float>(Time::Delta()));
    object.SetLocalRotation((object.LocalRotation() * turn).Normalized());
}

}  // namespace

void Rotator::Describe(TypeBuilder<Rotator>& type) {
    type.Name("Tolvar.SDK.Rotator").Base<Component>().Field("RotationSpeed", &Rotator::RotationSpeed);
}

void Rotator::OnUpdate() { Rotate(GetObject(), {0, 0, RotationSpeed}); }

void Rotator3D::Describe(TypeBuilder<Rotator3D>& type) {
    type.Name("Tolvar.SDK.Rotator3D").Base<Component>().Field("RotationSpeed", &Rotator3D::RotationSpeed);
}

void Rotator3D::OnUpdate() { Rotate(GetObject(), RotationSpeed); }

}  // namespace Tolvar::SDK
