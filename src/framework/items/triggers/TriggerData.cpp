/*
 * Connects trigger records with the controllers that do the granting and with the profile that
 * counts the calls. Fire and Off pass the call on to the controller and then raise OnCallTrigger,
 * through which PlayerTriggers counts it; Sync raises nothing and so leaves the count alone. The
 * database functions find records by name.
 */
#include "items/triggers/TriggerData.h"

#include <stdexcept>

#include "items/triggers/PlayerTriggers.h"

namespace Tolvar::SDK {

StaticEvent<const TriggerData&> TriggerData::OnCallTrigger;

void TriggerData::Describe(TypeBuilder<TriggerData>& type) {
    type.Name("Tolvar.SDK.Triggers.TriggerData")
        .Base<DatabaseEntry>()
        .Field("isSilent", &TriggerData::isSilent)
        .Field("preset", &TriggerData::preset)
        .Field("k1", &TriggerData::k1)
        .Field("k2", &TriggerData::k2)
        .Field("k3", &TriggerData::k3)
        .Field("controller", &TriggerData::controller);
}

uint64_t TriggerData::Activations() const {
    // Without a current profile the trigger counts as never fired.
    return PlayerTriggers::Current() ? PlayerTriggers::Current()->GetActivationsCount(*this) : 0;
}

void TriggerData::Fire(uint64_t activations, int power, SceneObject* target) const {
    if (controller) controller->Fire(activations, power, target);
    // Raised after the controller has run, so its formulas work with the count before this call. A
    // trigger without a controller raises it too, and is counted unless silent.
    OnCallTrigger.Raise(*this);
}

void TriggerData::Off() const {
    if (!controller) return;
    controller->Off();
    OnCallTrigger.Raise(*this);
}

void TriggerData::Sync(const Deadline& endTime, int power) const {
    if (controller) controller->Sync(endTime, *this, power);
}

ItemList TriggerData::GetItems(int power) const {
    // The cast also accepts classes derived from TCAddItem. Any other controller, or none, gives
    // an empty list.
    const auto* giver = dynamic_cast<const TCAddItem*>(controller.Get());
    return giver != nullptr ? giver->GetItems(Activations(), power) : ItemList();
}

std::vector<Ref<EffectData>> TriggerData::GetEffects() const {
    const auto* starter = dynamic_cast<const TCStartEffect*>(controller.Get());
    return starter != nullptr ? starter->GetEffects() : std::vector<Ref<EffectData>>();
}

void TriggerDatabase::Describe(TypeBuilder<TriggerDatabase>& type) {
    type.Name("Tolvar.SDK.Triggers.TriggerDatabase").Base<Database>();
}

std::vector<std::string> TriggerDatabase::GetIndex() {
    std::vector<std::string> names;
    if (!Instance()) return names;
    for (const Ref<TriggerData>& trigger : Instance()->Entries()) names.push_back(trigger->Name());
    return names;
}

// The activations come from the caller and aren't looked up, so "AC" may differ from the profile's
// count. An unknown name throws before anything is granted or counted.
void TriggerDatabase::FireTrigger(std::string_view name, int power, uint64_t activations, SceneObject* target) {
    const Ref<TriggerData> trigger = GetTrigger(name);
    if (!trigger) throw std::out_of_range("there is no trigger " + std::string(name));
    trigger->Fire(activations, power, target);
}

void TriggerCallRecord::Describe(TypeBuilder<TriggerCallRecord>& type) {
    type.Field("trigger", &TriggerCallRecord::trigger).Field("power", &TriggerCallRecord::power);
}

}  // namespace Tolvar::SDK
