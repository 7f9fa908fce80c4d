/*
 * Two independent components that push settings to cameras on each view update, so changes to
 * their sources carry over without any notification.
 */
#include "presentation/behaviours/CameraHelpers.h"

namespace Tolvar::SDK {

void CameraResizer::Describe(TypeBuilder<CameraResizer>& type) {
    type.Base<Component>()
        .Field("refCamera", &CameraResizer::refCamera)
        .Field("sourceCamera", &CameraResizer::sourceCamera);
}

void CameraResizer::OnViewUpdate() {
    if (refCamera && sourceCamera) sourceCamera->SetSize(refCamera->Size());
}

void TransparencySortModeFeature::Describe(TypeBuilder<TransparencySortModeFeature>& type) {
    type.Base<Component>()
        .Field("sortMode", &TransparencySortModeFeature::sortMode)
        .Field("sortAxis", &TransparencySortModeFeature::sortAxis)
        .Field("cameraTag", &TransparencySortModeFeature::cameraTag);
}

void TransparencySortModeFeature::OnViewUpdate() {
    // The zero vector stands for Default, so leaving CustomAxis also clears the axis set before.
    const Vec3 axis = sortMode == SortMode::CustomAxis ? sortAxis : Vec3{};
    // Searching anew each time also covers cameras that were created or tagged later.
    for (Component* camera : Type::Of<Camera>().Living()) {
        if (camera->GetObject().Tag() == cameraTag) static_cast<Camera*>(camera)->SetSortAxis(axis);
    }
}

}  // namespace Tolvar::SDK
