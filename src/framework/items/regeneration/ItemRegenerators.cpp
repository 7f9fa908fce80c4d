/*
 * Drives the timers that regenerate a player's items. While active, CheckReg runs on effect
 * changes, item updates and the end of loading; it checks the state of each controller and queues
 * the next run for the earliest deadline reported. Saving and loading go through the same
 * controllers, matched by ID.
 */
#include "items/regeneration/ItemRegenerators.h"

#include "core/data/JSONHelper.h"
#include "core/extensions/FlagScope.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/scene/SceneObject.h"
#include "items/inventory/PlayerItems.h"
#include "player/effects/PlayerEffects.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void ItemRegenerators::Describe(TypeBuilder<ItemRegenerators>& type) {
    type.Name("Tolvar.SDK.Items.ItemRegenerators")
        .Base<PlayerStored<ItemRegenerators>>()
        .Field("regenerators", &ItemRegenerators::regenerators);
}

void ItemRegenerators::OnActivated() {
    // Drops earlier registrations first, so that activating twice doesn't leave the handlers
    // subscribed twice.
    OnDeactivated();
    PlayerEffects::OnEffectStart.Add<&ItemRegenerators::CheckReg>(this);
    PlayerEffects::OnEffectFinish.Add<&ItemRegenerators::CheckReg>(this);
    PlayerItems::OnGlobalItemsUpdate.Add<&ItemRegenerators::CheckReg>(this);
    Player::OnLoadFinished.Add<&ItemRegenerators::CheckReg>(this);
    // Covers a profile that has already loaded, when no load event may follow.
    CheckReg();
}

void ItemRegenerators::OnDeactivated() {
    PlayerEffects::OnEffectStart.Remove<&ItemRegenerators::CheckReg>(this);
    PlayerEffects::OnEffectFinish.Remove<&ItemRegenerators::CheckReg>(this);
    PlayerItems::OnGlobalItemsUpdate.Remove<&ItemRegenerators::CheckReg>(this);
    Player::OnLoadFinished.Remove<&ItemRegenerators::CheckReg>(this);
    // A queued check is bound to this object and must not run after deactivation.
    Delay::RemoveQueue(this);
}

void ItemRegenerators::CheckReg() {
    // Timers and counts are not valid until the profile has finished loading.
    if (isChecking || !GetPlayer()->IsCurrent() || !GetPlayer()->IsLoaded()) return;
    // Stops recursion: if a controller's check changes items, the update event calls CheckReg
    // again, and that nested call returns at once.
    const FlagScope checking(isChecking);
    Deadline soonest = Deadline::Never();
    for (const Shared<RegeneratedItemController>& controller : regenerators) {
        if (const Deadline& next = controller->CheckState(); next.IsSet()) soonest = std::min(soonest, next);
    }
    // One queued call is enough: with deadlines in 40 and 90 seconds it runs after 40, and that
    // check queues the next one.
    if (soonest != Deadline::Never()) Delay::CallInQueueAt(soonest, Bind<&ItemRegenerators::CheckReg>(this), this);
}

RegeneratedItemData ItemRegenerators::GetDataForItem(const Ref<ItemData>& data) const {
    for (const Shared<RegeneratedItemController>& controller : regenerators) {
        if (controller->ItemRecord() != data) continue;
        return {controller->IsTimerRun(), controller->TimeUpkeep(), data, controller->SecondsTill()};
    }
    return {.Item = data};
}

Shared<JsonObject> ItemRegenerators::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    for (const Shared<RegeneratedItemController>& controller : regenerators) {
        saved->Set(controller->ID(), controller->Serialize());
    }
    return saved;
}

void ItemRegenerators::Deserialize(const Shared<JsonObject>& saved) {
    for (const Shared<RegeneratedItemController>& controller : regenerators) {
        // Records are found by ID, not by position, so controllers can be reordered, but one whose
        // ID changes no longer finds its saved state.
        controller->Deserialize(JSONHelper::GetRecord(saved, controller->ID()));
    }
}

}  // namespace Tolvar::SDK
