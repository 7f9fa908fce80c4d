/*
 * Tells whether an item is currently a target by asking a list of setters in order, where the
 * first match wins, and merges their change events into one. Activation initialises each setter
 * and subscribes to it, and deactivation undoes both.
 */
#include "items/inventory/ItemTargets.h"

#include "items/records/ItemData.h"

namespace Tolvar::SDK {

void AbstractTargetsSetter::Describe(TypeBuilder<AbstractTargetsSetter>& type) {
    type.Name("Tolvar.SDK.Items.AbstractTargetsSetter").Base<Component>();
}

void ItemTargets::Describe(TypeBuilder<ItemTargets>& type) {
    type.Name("Tolvar.SDK.Items.ItemTargets")
        .Base<PlayerStored<ItemTargets>>()
        .Field("targetsSetters", &ItemTargets::targetsSetters);
}

Ref<AbstractTargetsSetter> ItemTargets::FindSetter(const ItemData& data) const {
    for (const Ref<AbstractTargetsSetter>& setter : targetsSetters) {
        if (setter && setter->Contains(data)) return setter;
    }
    return nullptr;
}

void ItemTargets::OnActivated() {
    for (const Ref<AbstractTargetsSetter>& setter : targetsSetters) {
        if (!setter) continue;
        setter->Init();
        setter->OnTargetsChanged.Add<&ItemTargets::NoteChange>(this);
    }
}

void ItemTargets::OnDeactivated() {
    for (const Ref<AbstractTargetsSetter>& setter : targetsSetters) {
        // Skips null entries just as OnActivated does, so Init and DeInit stay paired while the
        // list is unchanged.
        if (!setter) continue;
        setter->DeInit();
        setter->OnTargetsChanged.Remove<&ItemTargets::NoteChange>(this);
    }
}

}  // namespace Tolvar::SDK
