/*
 * Turns the object towards its target on each update and derives its z scale from the offset
 * between them.
 */
#include "presentation/behaviours/LookAtRealtimeEx.h"

namespace Tolvar::SDK {

void LookAtRealtimeEx::Describe(TypeBuilder<LookAtRealtimeEx>& type) {
    type.Base<Component>().Field("Target", &LookAtRealtimeEx::Target);
}

void LookAtRealtimeEx::OnUpdate() {
    if (!Target) return;
    SceneObject& object = GetObject();
    object.LookAt(Target->Position());
    Vec3 offset = Target->Position() - object.Position();
    // Under a parent scaled by 2, a target 10 units away gives 5, which the parent enlarges to 10.
    if (object.Parent() != nullptr) offset = object.Parent()->ToLocal().Direction(offset);
    object.SetLocalScale({object.LocalScale().x, object.LocalScale().y, offset.Length()});
}

}  // namespace Tolvar::SDK
