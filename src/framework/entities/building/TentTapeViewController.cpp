/*
 * Sets a tape's local scale to a constant divided by the tent's size, so that the parent's scaling
 * cancels out and the tape keeps its width.
 */
#include "entities/building/TentTapeViewController.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void TentTapeViewController::Describe(TypeBuilder<TentTapeViewController>& type) {
    type.Name("Tent.TentTapeViewController")
        .Base<Component>()
        .Field("defaultScale", &TentTapeViewController::defaultScale)
        .Field("scalePair", &TentTapeViewController::scalePair)
        .Field("fixScale", &TentTapeViewController::fixScale);
}

void TentTapeViewController::ScalePair::Describe(TypeBuilder<ScalePair>& type) {
    type.Field("scaleAxis", &ScalePair::scaleAxis).Field("forAxis", &ScalePair::forAxis);
}

void TentTapeViewController::SetScale(Vec3 tentSize) {
    if (fixScale) {
        // Dividing by the largest side gives one factor for all axes: a 4 × 2 × 3 tent with a
        // `defaultScale` of 2 yields 0.5.
        const float scale = defaultScale / std::max({tentSize.x, tentSize.y, tentSize.z});
        return GetObject().SetLocalScale({scale, scale, scale});
    }
    constexpr float Vec3::* Parts[] = {&Vec3::x, &Vec3::y, &Vec3::z};
    // Starts from the current scale, so axes that no pair names stay unchanged. A pair from X to Z
    // with a tent x of 4 sets the tape's z to 2 / 4 = 0.5.
    Vec3 scale = GetObject().LocalScale();
    for (const ScalePair& pair : scalePair) {
        scale.*Parts[static_cast<int>(pair.forAxis)] = defaultScale / tentSize.*Parts[static_cast<int>(pair.scaleAxis)];
    }
    GetObject().SetLocalScale(scale);
}

}  // namespace Tolvar::SDK
