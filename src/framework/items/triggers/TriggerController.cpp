/*
 * Carries out what a trigger grants: items for the inventory, timed effects, or the rewards of
 * freshly generated tasks. Firing evaluates the formulas of items and effects with the player's
 * level, the earlier activations and the power, and hands the results to the current player's
 * inventory or effects. Only effects are managed after the firing: Off and Sync reach them through
 * the key of a master trigger.
 */
#include "items/triggers/TriggerController.h"

#include <algorithm>

#include "items/inventory/PlayerItems.h"
#include "items/tasks/TaskData.h"
#include "items/triggers/TriggerData.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

// Needs a current player, whose level is read anew at each call. With the formula "20 * P" and a
// power of 3 the result is 60, whatever the level and the activations are.
int EvaluateGrant(const Expression& formula, uint64_t activations, int power) {
    return formula.EvaluateToInt({{"L", static_cast<double>(Player::Current()->Level())},
                                  {"AC", static_cast<double>(activations)},
                                  {"P", static_cast<double>(power)}});
}

void Grant(const ItemList& items) { PlayerItems::Current()->AddItems(items, nullptr, ProcessMethod::NoCheck); }

}  // namespace

void TriggerController::Describe(TypeBuilder<TriggerController>& type) {
    type.Name("Tolvar.SDK.Triggers.TriggerController");
}

void TriggerPrize::Describe(TypeBuilder<TriggerPrize>& type) {
    type.Field("data", &TriggerPrize::data).Field("count", &TriggerPrize::count);
}

void TriggerEffect::Describe(TypeBuilder<TriggerEffect>& type) {
    type.Field("data", &TriggerEffect::data).Field("power", &TriggerEffect::power);
}

// TCAddItem -----------------------------------------------------------------------------------------------------------

void TCAddItem::Describe(TypeBuilder<TCAddItem>& type) {
    type.Name("Tolvar.SDK.Triggers.TCAddItem").Base<TriggerController>().Field("items", &TCAddItem::items);
}

// Only builds the list and leaves the inventory alone, so TriggerData::GetItems can use it to show
// what a firing would give.
ItemList TCAddItem::GetItems(uint64_t activations, int power) const {
    ItemList list;
    for (const TriggerPrize& prize : items) {
        list.push_back(MakeShared<Item>(prize.data, EvaluateGrant(prize.count, activations, power)));
    }
    return list;
}

void TCAddItem::Fire(uint64_t activations, int power, SceneObject*) { Grant(GetItems(activations, power)); }

// TCStartEffect -------------------------------------------------------------------------------------------------------

void TCStartEffect::Describe(TypeBuilder<TCStartEffect>& type) {
    type.Name("Tolvar.SDK.Triggers.TCStartEffect")
        .Base<TriggerController>()
        .Field("isMasterTrigger", &TCStartEffect::isMasterTrigger)
        .Field("effectKey", &TCStartEffect::effectKey)
        .Field("startPermanent", &TCStartEffect::startPermanent)
        .Field("startDuration", &TCStartEffect::startDuration)
        .Field("effects", &TCStartEffect::effects);
}

// Entries without a record stay in this list as empty references, although Start skips them.
std::vector<Ref<EffectData>> TCStartEffect::GetEffects() const {
    std::vector<Ref<EffectData>> list;
    for (const TriggerEffect& effect : effects) list.push_back(effect.data);
    return list;
}

void TCStartEffect::Start(const TriggerEffect& effect, uint64_t activations, int power, int seconds) const {
    if (!effect.data) return;
    const int strength = EvaluateGrant(effect.power, activations, power);
    // If the trigger isn't a master, the key passed here is empty even when effectKey is set,
    // which is why Off and Sync do nothing for such a trigger.
    PlayerEffects::Current()->AddTimedEffect(*effect.data, strength, seconds, MasterKey());
}

void TCStartEffect::Fire(uint64_t activations, int power, SceneObject*) {
    for (const TriggerEffect& effect : effects) {
        Start(effect, activations, power, startPermanent ? PlayerEffects::Endless : startDuration);
    }
}

void TCStartEffect::Off() {
    if (!MasterKey().empty()) PlayerEffects::Current()->DropEffect(effectKey);
}

void TCStartEffect::Sync(const Deadline& endTime, const TriggerData& owner, int power) {
    if (MasterKey().empty()) return;
    if (endTime.IsRunning()) {
        for (const TriggerEffect& effect : effects) {
            // An effect that is already active isn't started again. A missing one gets the time
            // left until the deadline, not startDuration.
            if (!effect.data || effect.data->IsActive()) continue;
            Start(effect, owner.Activations(), power, endTime.SecondsLeft());
        }
    }
    // This also runs when the deadline is no longer running. No effect is started then, but the
    // timer is still matched to it.
    PlayerEffects::Current()->SyncEffectTimer(effectKey, endTime);
}

// TCCallGenerator -----------------------------------------------------------------------------------------------------

void TCCallGenerator::Describe(TypeBuilder<TCCallGenerator>& type) {
    type.Name("Tolvar.SDK.Triggers.TCCallGenerator")
        .Base<TriggerController>()
        .Field("generators", &TCCallGenerator::generators);
}

void TCCallGenerator::Fire(uint64_t, int, SceneObject*) {
    for (const Ref<TaskData>& generator : generators) {
        // Empty references are skipped. The generated task serves only as a source of rewards, and
        // neither the activations nor the power influence it.
        if (generator) Grant(generator->Generate()->RewardItems());
    }
}

}  // namespace Tolvar::SDK
