#pragma once

#include <string>

#include "core/data/Expression.h"
#include "core/runtime/Deadline.h"
#include "engine/events/Action.h"
#include "engine/events/Subscriptions.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

class ComponentRepairableData;
class ComponentUpgradesData;

/// The building whose plane brings tourists. It keeps the flight's clock and the upgrades; `AirportViewController`
/// moves the plane and handles taps.
class EntityAirport : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityAirport>& type);

    Deadline ArriveTime;  // the end of the flight; not set while the plane is parked
    int SendCount = 0;

    /// These ask the plane to come back, to take off, and to come back fast.
    Event<> OnTimerEnd, OnSend, OnSpeedUp;

    /// Returns the seconds that a flight takes.
    int Cooldown() const;
    int SecondsTillArrival() const { return ArriveTime.SecondsLeft(); }
    bool IsRepaired() const;
    /// Returns the player level that the repair needs.
    int RequiredLevel() const;
    /// Returns the number of upgrades taken.
    int Level() const;
    bool CanUpgrade() const;
    /// Returns the number of tourists per flight, which only the last upgrade taken determines.
    int GetCapacity() const;

    /// Starts a flight.
    void Send();
    /// Calls the plane in without ending the flight's time.
    void SummonForce() { OnSpeedUp.Raise(); }
    enum class Cost { Gems, Free };
    void TrySpeedUp(Cost cost);
    /// Offers the next upgrade in a dialog, and calls `onUpgrade` once it has been paid for.
    void Upgrade(const Action<>& onUpgrade);
    /// Raises OnTimerEnd once ArriveTime is over, which may change meanwhile. It needs a view.
    void StartWaitTimer();

    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void Init() override;
    void OnViewEnable() override;
    void OnViewDisable() override;

private:
    Routine<> WaitForArrival();
    void EndFlight();

    Expression cooldown = "3600";        // "L" is the player's level
    std::string upgradeTag = "upgrade";  // for layouts; the game doesn't read it

    Ref<ComponentRepairableData> repairebleData;
    Ref<ComponentUpgradesData> upgradesData;
    RoutineRef<> waitRoutine;
    Subscriptions viewSubscriptions;
};

}  // namespace Tolvar::SDK
