/*
 * On each late update, turns the object towards the target and sets its z scale to the distance,
 * so that a model one unit long spans the gap; x and y keep their thickness.
 */
#include "presentation/behaviours/LookAtRealtime.h"

#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void LookAtRealtime::Describe(TypeBuilder<LookAtRealtime>& type) {
    type.Name("Tolvar.SDK.LookAtRealtime").Base<Component>().Field("Target", &LookAtRealtime::Target);
}

void LookAtRealtime::OnLateUpdate() {
    if (!Target) return;
    SceneObject& object = GetObject();
    object.LookAt(Target->Position());
    const Vec3 scale = object.LocalScale();
    object.SetLocalScale({scale.x, scale.y, Distance(object.Position(), Target->Position())});
}

}  // namespace Tolvar::SDK
