/*
 * Fits the parts of a tent to a footprint in whole cells and passes its progress to the animator.
 * Init settles the size before Resize derives the scale of the parts from it, and then clears the
 * complete flag.
 */
#include "entities/building/TentViewController.h"

#include "core/extensions/ExVectors.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Rect.h"
#include "entities/building/TentTapeViewController.h"
#include "presentation/animators/AnimatorEventReciever.h"

namespace Tolvar::SDK {

void TentViewController::Describe(TypeBuilder<TentViewController>& type) {
    type.Name("Tent.TentViewController")
        .Base<Component>()
        .Field("scalable", &TentViewController::scalable)
        .Field("resizable", &TentViewController::resizable)
        .Field("proportional", &TentViewController::proportional)
        .Field("tapes", &TentViewController::tapes)
        .Field("animator", &TentViewController::animator)
        .Field("defaultSize", &TentViewController::defaultSize)
        .Field("eventReceiver", &TentViewController::eventReceiver);
}

Vec3 TentViewController::WholeCells(Vec3 footprint) {
    const Vec3 cells = ExVectors::CeilXZ(footprint);
    // The minimum of 1 keeps the divisions by x and z in Resize defined when a footprint has no
    // extent on one of them.
    return {std::max(cells.x, 1.0f), cells.y, std::max(cells.z, 1.0f)};
}

void TentViewController::Init(Vec3 newSize) {
    // A length below 1e-5 counts as zero, so rounding residue also selects the default.
    size = WholeCells(newSize.Length() < 1e-5f ? defaultSize : newSize);
    Resize();
    SetComplete(false);
}

void TentViewController::Resize() {
    if (scalable) scalable->SetLocalScale(size);
    if (resizable) resizable->SetSize({size.x, size.z});
    // The parent already scales these parts by `size`, so dividing by it leaves the mean of x and
    // z on each axis. At 4 × 2 × 2 the width is 3 and the local scale is 0.75, 1.5, 1.5, which the
    // parent turns into 3, 3, 3.
    const float width = (size.x + size.z) / 2;
    for (const Ref<SceneObject>& part : proportional) {
        if (part) part->SetLocalScale({width / size.x, width / size.y, width / size.z});
    }
    for (const Ref<TentTapeViewController>& tape : tapes) {
        if (tape) tape->SetScale(size);
    }
}

void TentViewController::SetComplete(bool isComplete) {
    if (animator) animator->SetBool("isComplete", isComplete);
}

void TentViewController::SetFinished() {
    if (animator) animator->SetBool("isFinished", true);
}

}  // namespace Tolvar::SDK
