/*
 * Shifts the object once, in its parent's space, by a random part of maxOffset in either
 * direction.
 */
#include "presentation/behaviours/RandomOffset.h"

#include "core/extensions/ExVectors.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void RandomOffset::Describe(TypeBuilder<RandomOffset>& type) {
    type.Name("Tolvar.SDK.RandomOffset").Base<Component>().Field("MaxOffset", &RandomOffset::maxOffset);
}

void RandomOffset::OnCreate() {
    GetObject().SetLocalPosition(GetObject().LocalPosition() + ExVectors::RandomXYZ(maxOffset, -1, 1));
    // Removes only this component; the object keeps its offset.
    Destroy();
}

}  // namespace Tolvar::SDK
