/*
 * Registers the zone hider together with its Suicide operation, and switches off clicking on its
 * map object when the entity is initialised.
 */
#include "entities/base/EntityZoneHider.h"

#include "entities/map/ComponentMapObject.h"

namespace Tolvar::SDK {

void EntityZoneHider::Describe(TypeBuilder<EntityZoneHider>& type) {
    type.Name("Tolvar.SDK.EntityZoneHider").Base<EntityBase>().Operation("Suicide", &EntityZoneHider::Suicide);
}

void EntityZoneHider::Init() {
    constexpr uint8_t AboveOthers = 5;
    GetData<ComponentMapObjectData>()->IsClickableSet(this, false, AboveOthers);
}

}  // namespace Tolvar::SDK
