/*
 * Copies a float to the sorting order of the object's drawable and sort group on each late update.
 * OnCreate reads the existing order first, so nothing changes until the field does.
 */
#include "presentation/sorting/AnimatableSortingOrder.h"

#include "engine/drawing/Drawable.h"
#include "engine/drawing/SortGroup.h"
#include "engine/math/Rounding.h"

namespace Tolvar::SDK {

void AnimatableSortingOrder::Describe(TypeBuilder<AnimatableSortingOrder>& type) {
    type.Name("Tolvar.SDK.AnimatableSortingOrder")
        .Base<Component>()
        .Field("sortingLayer", &AnimatableSortingOrder::sortingLayer);
}

void AnimatableSortingOrder::OnCreate() {
    renderer = Find<Drawable>();
    group = Find<SortGroup>();
    if (renderer) sortingLayer = static_cast<float>(renderer->SortingOrder());
    // Comes second, so the group's order wins if there are both, and the drawable then receives it
    // too.
    if (group) sortingLayer = static_cast<float>(group->SortingOrder());
}

void AnimatableSortingOrder::OnLateUpdate() {
    if (renderer) renderer->SetSortingOrder(ToInt(sortingLayer));
    if (group) group->SetSortingOrder(ToInt(sortingLayer));
}

}  // namespace Tolvar::SDK
