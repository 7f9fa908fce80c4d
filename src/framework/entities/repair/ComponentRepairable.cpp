/*
 * Connects class-wide repair calls and events to the repair data of one entity. A payment request
 * looks up that data and names the state the repair has to leave; an entity without the data is
 * skipped. The data raises the static events defined here as its repair moves on.
 */
#include "entities/repair/ComponentRepairable.h"

#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityBase&, const Deadline&> ComponentRepairable::OnRepairStart;
constinit StaticEvent<EntityBase&> ComponentRepairable::OnRepairFinished, ComponentRepairable::OnRepaired;
constinit StaticEvent<bool(EntityBase&)> ComponentRepairable::OnCanRepair;

void ComponentRepairableSettings::Describe(TypeBuilder<ComponentRepairableSettings>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentRepairableSettings").Base<ComponentSettings>();
}

void ComponentRepairable::Describe(TypeBuilder<ComponentRepairable>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentRepairable").Base<ComponentController>();
}

// The state is a condition as well as a direction: `Pay` does nothing if the repair has already
// left it.
void ComponentRepairable::TryRepairStart(EntityBase& owner, const ItemList& price) {
    if (const auto data = ComponentRepairableData::Of(owner)) data->Pay(Repair::State::Broken, price);
}

void ComponentRepairable::TryRepairComplete(EntityBase& owner, const ItemList& price) {
    if (const auto data = ComponentRepairableData::Of(owner)) data->Pay(Repair::State::Ready, price);
}

void ComponentRepairable::OnViewEnabled(EntityBase& owner) { CheckState(owner); }

bool ComponentRepairable::PackUnlocked(ComponentRepairableData& data, bool showLockMessage) {
    // Listeners can block a repair but can't override the pack, whose own condition is still
    // tested afterwards.
    if (!OnCanRepair.IsEmpty() && !OnCanRepair.Any(*data.Entity())) return false;
    const RepairPack* const pack = data.RepairingData();
    return pack == nullptr || pack->IsUnlocked(showLockMessage);
}

}  // namespace Tolvar::SDK
