/*
 * Records the local transform in OnCreate and writes the selected parts back in OnEnable. Creation
 * has to come first, or OnEnable would write values that were never recorded.
 */
#include "presentation/behaviours/TransformResetter.h"

#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void TransformResetter::Describe(TypeBuilder<TransformResetter>& type) {
    type.Name("Tolvar.SDK.TransformResetter")
        .Base<Component>()
        .Field("ResetPosition", &TransformResetter::resetPosition)
        .Field("ResetRotation", &TransformResetter::resetRotation)
        .Field("ResetScale", &TransformResetter::resetScale);
}

// Records all three parts whatever the flags say; they matter only when restoring.
void TransformResetter::OnCreate() {
    startPosition = GetObject().LocalPosition();
    startRotation = GetObject().LocalRotation();
    startScale = GetObject().LocalScale();
}

// The values are local, so movements of the parent are kept.
void TransformResetter::OnEnable() {
    if (resetPosition) GetObject().SetLocalPosition(startPosition);
    if (resetRotation) GetObject().SetLocalRotation(startRotation);
    if (resetScale) GetObject().SetLocalScale(startScale);
}

}  // namespace Tolvar::SDK
