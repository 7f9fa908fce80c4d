/*
 * Moves the object to another parent on creation and, if tracking, places it on each view update
 * where it would be under the original one.
 */
#include "presentation/behaviours/TransformReparent.h"

#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void TransformReparent::Describe(TypeBuilder<TransformReparent>& type) {
    type.Name("Tolvar.SDK.TransformReparent")
        .Base<Component>()
        .Field("NewParent", &TransformReparent::newParent)
        .Field("TrackPosition", &TransformReparent::trackPosition);
}

void TransformReparent::OnCreate() {
    // Both values must be read before SetParent changes them.
    originalParent = GetObject().Parent();
    originalPosition = GetObject().LocalPosition();
    // There is nothing to move or follow, so the component removes itself.
    if (!newParent || newParent == originalParent) return Destroy();
    GetObject().SetParent(newParent.Get());
    if (!trackPosition) Destroy();
}

void TransformReparent::OnViewUpdate() {
    if (originalParent) {
        // Going through the parent's transform makes its turns and scale move the point too.
        GetObject().SetPosition(originalParent->ToWorld().Point(originalPosition));
    } else if (originalParent.Id() != 0) {
        GetObject().Destroy();  // the original parent was destroyed
    }
}

}  // namespace Tolvar::SDK
