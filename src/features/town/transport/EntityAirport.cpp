/*
 * Keeps the airport's flight and upgrade state apart from the plane that shows it. Send stores the
 * arrival as an end time, a routine on the view object polls it, and events tell the view when to
 * move the plane. Because the end time is saved and needs no countdown, a flight goes on while the
 * view is off, and OnViewEnable picks it up. Speed-ups and upgrades take effect in the callbacks
 * given to Payment.
 */
#include "town/transport/EntityAirport.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "core/runtime/Effects.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "entities/upgrades/UpgradeKinds.h"
#include "gui/windows/GUIController.h"
#include "items/experience/UnlockConditionLevel.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"
#include "town/visitors/TouristsSpawner.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void EntityAirport::Describe(TypeBuilder<EntityAirport>& type) {
    type.Name("EntityAirport")
        .Base<EntityBase>()
        .Field("cooldown", &EntityAirport::cooldown)
        .Field("upgradeTag", &EntityAirport::upgradeTag);
}

void EntityAirport::Init() {
    EntityBase::Init();
    repairebleData = GetData<ComponentRepairableData>();
    upgradesData = ComponentUpgradesData::Of(*this);
}

// An airport without the repair component counts as repaired.
bool EntityAirport::IsRepaired() const { return !repairebleData || !repairebleData->IsBroken(); }

int EntityAirport::RequiredLevel() const {
    return repairebleData ? ExUnlockConditionLevel::GetUnlockLevel(repairebleData->RepairedRequired()) : 0;
}

// Flights -------------------------------------------------------------------------------------------------------------

int EntityAirport::Cooldown() const {
    // The SDK:: prefix is needed because the inherited Player() hides the class name.
    return cooldown.EvaluateToInt({{"L", static_cast<double>(SDK::Player::Active()->Level())}});
}

void EntityAirport::OnViewEnable() {
    if (const Ref<TouristsSpawner>& spawner = TouristsSpawner::Instance()) {
        viewSubscriptions.Add<&EntityAirport::Send>(spawner->OnSpawnCompleted, this);
    }
    if (!IsRepaired()) return;
    // A flight that ended while there was no view is brought in at once; otherwise the wait starts
    // again.
    ArriveTime.IsOver() ? SummonForce() : StartWaitTimer();
}

void EntityAirport::OnViewDisable() {
    waitRoutine.Stop();
    viewSubscriptions.Clear();
}

void EntityAirport::Send() {
    ++SendCount;
    ArriveTime = Deadline::In(Cooldown());
    StartWaitTimer();
    OnSend.Raise();
}

void EntityAirport::StartWaitTimer() {
    if (ViewObject()) ViewObject()->Restart(waitRoutine, WaitForArrival());
}

Routine<> EntityAirport::WaitForArrival() {
    // Waiting a frame first keeps OnTimerEnd out of the call that starts the timer, so Send raises
    // OnSend before it even with a cooldown of 0. The polling can notice the end about a second
    // late.
    co_await Frame();
    while (ArriveTime.IsRunning()) co_await Seconds(1);
    // Cleared before the event: a listener may start a new wait, whose reference a later reset
    // would drop.
    waitRoutine = {};
    OnTimerEnd.Raise();
}

void EntityAirport::TrySpeedUp(Cost cost) {
    Payment::PaySpeedUp(ArriveTime, Bind<&EntityAirport::EndFlight>(this), EntityData().Settings().PaymentTag,
                        ViewGameObject().Get(), cost == Cost::Free);
}

void EntityAirport::EndFlight() {
    // Stopped first, or the timer could also raise OnTimerEnd for this flight and call the plane
    // in twice.
    waitRoutine.Stop();
    ArriveTime.Finish();
    if (GameCamera::Instance()) GameCamera::Instance()->Show(Position());
    Effects::PlayPuff(Position());
    OnSpeedUp.Raise();
}

// Upgrades ------------------------------------------------------------------------------------------------------------

int EntityAirport::Level() const { return upgradesData ? upgradesData->UpgradeLevel() : 0; }

bool EntityAirport::CanUpgrade() const { return upgradesData && upgradesData->NextUpgrade() != nullptr; }

int EntityAirport::GetCapacity() const {
    constexpr int BasicCapacity = 2;
    const UpgradeRecipeIncome* last = nullptr;
    for (int i = 0; upgradesData && i < upgradesData->UpgradeCount(); ++i) {
        if (!upgradesData->IsUpgradeTaken(i)) continue;
        // Each taken upgrade replaces the one before, in index order: multipliers of 3 and 5 give
        // 5, not 8. If the last one taken is of another kind, the cast gives null and the basic
        // capacity applies.
        last = dynamic_cast<const UpgradeRecipeIncome*>(upgradesData->GetUpgrade(i)->Upgrade.Get());
    }
    return last != nullptr ? static_cast<int>(last->GetMultiplier()) : BasicCapacity;
}

void EntityAirport::Upgrade(const Action<>& onUpgrade) {
    if (!CanUpgrade()) return;
    // Read once, so that the dialog shows the price that is charged. Confirming runs `pay`, whose
    // payment in turn runs `take`.
    const ItemList price = upgradesData->GetRequiredItems(*upgradesData->NextUpgrade());
    const std::string tag = EntityData().Settings().PaymentTag;
    const Action<> take(this, [this, onUpgrade] {
        // The payment has already taken the items.
        upgradesData->TakeUpgrade(upgradesData->NextUpgrade(), ComponentUpgradesData::Cost::Free);
        if (onUpgrade) onUpgrade();
    });
    const Action<> pay(this, [this, price, take, tag] { Payment::Pay(price, take, {}, tag, ViewGameObject().Get()); });
    GUIController::ShowDialog(Language::Get("airport"),
                              {GUIController::AddItemsListBuy(Language::Get("airport_upgrade"), price, tag),
                               GUIController::AddButtonConfirm(pay)});
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityAirport::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    saved->Set("a", ArriveTime.End());
    saved->Set("s", SendCount);
    return saved;
}

void EntityAirport::Deserialize(const Shared<JsonObject>& saved) {
    EntityBase::Deserialize(saved);
    // Without a saved time, a repaired airport takes the current time as its arrival and a broken
    // one takes 0.
    ArriveTime = Deadline(JSONHelper::Get<int64_t>(saved, "a", IsRepaired() ? Clocks::time : 0));
    SendCount = JSONHelper::Get(saved, "s", 0);

    // Older versions saved the number of upgrades as "t": {"l": 2}.
    const auto legacy = JSONHelper::GetRecord(saved, "t");
    if (!legacy || !upgradesData) return;
    // A saved level of 2 takes GetUpgrade(1) and then GetUpgrade(0). The cap keeps the index valid
    // if there are fewer upgrades than were saved, and a level of 0 takes none.
    for (int level = std::min(JSONHelper::Get(legacy, "l", 0), upgradesData->UpgradeCount()); level > 0; --level) {
        upgradesData->TakeUpgrade(upgradesData->GetUpgrade(level - 1), ComponentUpgradesData::Cost::Free);
    }
}

}  // namespace Tolvar::SDK
