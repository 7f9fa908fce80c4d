/*
 * Keeps the layer, number and enclosing group that place an object in the drawing order, and
 * invalidates that order through SortAnew when one of them may have changed.
 */
#include "engine/drawing/Sortable.h"

#include "engine/drawing/SortGroup.h"

namespace Engine {

void Sortable::Describe(TypeBuilder<Sortable>& type) {
    type.Base<Component>().Field("sortingLayer", &Sortable::sortingLayer).Field("order", &Sortable::sortingOrder);
}

void Sortable::SetSortingLayer(SortingLayer layer) {
    if (sortingLayer == layer) return;
    sortingLayer = layer;
    SortAnew();
}

void Sortable::SetSortingOrder(int order) {
    if (sortingOrder == order) return;
    sortingOrder = order;
    SortAnew();
}

void Sortable::FindGroup() {
    group = nullptr;
    for (const SceneObject* object = &GetObject(); object != nullptr && group == nullptr; object = object->Parent()) {
        const Ref<SortGroup> found = object->Find<SortGroup>();
        // A group skips itself here, so it gets the group that encloses it and groups can be
        // nested.
        if (found && found.Get() != this && found->IsActiveAndEnabled()) group = found.Get();
    }
    SortAnew();
}

}  // namespace Engine
