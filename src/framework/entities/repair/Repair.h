#pragma once

#include "core/runtime/Deadline.h"
#include "core/runtime/UnlockCondition.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class EntityBase;

/// The terms ("pack") of a repair.
struct RepairPack {
    Shared<UnlockCondition> repairedRequired;  // optional
    std::vector<ItemLight> StartPrice, FinalizePrice;
    int time = 0;                    // seconds
    std::vector<ItemLight> Rewards;  // Not granted by the repair itself.
    std::string paymentTag = "repair";

    bool IsUnlocked(bool showLockMessage = false) const {
        return !repairedRequired || repairedRequired->IsUnlocked(showLockMessage);
    }
};

/// The repair of an entity: the player pays a start price, waits, and completes it with a tap, which may cost a second
/// price. A free repair starts by itself once it is unlocked.
class Repair {
public:
    virtual ~Repair() = default;

    enum class State { Broken, InProgress, Ready, Complete };
    virtual State GetState() const;
    /// Returns the pack that applies now, or null if none does.
    virtual const RepairPack* RepairingData() = 0;
    /// Whether the repair is free.
    bool IsUnlockable();
    /// Returns the end of the timer, which isn't set before the repair has started.
    const Deadline& RepairingFinishTime() const { return repairingFinishTime; }
    virtual void SetRepairingFinishTime(const Deadline& end) { repairingFinishTime = end; }

    /// Offers the repair to the player, or shows why it is locked.
    void Start();
    /// Like `Start`, but ignores the pack's condition. A repair without a start price starts at once.
    virtual void Offer();
    void PayStartPrice();
    void StartTimer();
    /// Makes a running repair ready for gems.
    void SpeedUp();
    /// Completes the repair, after asking for the finalize price if there is one.
    void Complete();
    void MakeRepaired();

    /// Charges `price` for leaving the state `from`: for starting a broken repair, or for completing a ready one.
    void Pay(State from, const ItemList& price);
    /// Reports a ready repair, schedules a check for the end of a running one, or starts an unlocked free one.
    virtual void CheckState();
    /// Takes the step that a tap asks for. While the repair is running, shows its progress under `title`. Returns false
    /// if it is complete.
    bool HandleTap(const std::string& title);

protected:
    virtual EntityBase& Target() const = 0;
    virtual bool IsUnlocked(bool showLockMessage) { return RepairingData()->IsUnlocked(showLockMessage); }
    /// Shows the dialog that asks for `price`.
    virtual void Ask(const ItemList& price, Action<> confirm) = 0;
    /// Raises the event for `reached`. A ready repair is announced by every check.
    virtual void Announce(State reached) = 0;

    bool isRepaired = false;
    Deadline repairingFinishTime;

private:
    void AskFor(State from, const std::vector<ItemLight>& price);
    /// Returns a callback that takes `step`, unless the entity has been destroyed by then.
    template<class F>
    Action<> Later(F step);
};

/// The steps as class-wide operations on entities. They do nothing for an entity without a repair of the class `T`.
template<class T>
class RepairSteps {
public:
    static void RepairStart(EntityBase& owner) { Take(owner, &Repair::Start); }
    static void ConfirmRepair(EntityBase& owner) { Take(owner, &Repair::PayStartPrice); }
    static void StartTimer(EntityBase& owner) { Take(owner, &Repair::StartTimer); }
    static void RepairComplete(EntityBase& owner) { Take(owner, &Repair::Complete); }
    static void CheckState(EntityBase& owner) { Take(owner, &Repair::CheckState); }

protected:
    static void Take(EntityBase& owner, void (Repair::*step)()) {
        if (const auto repair = T::Of(owner)) ((*repair).*step)();
    }
};

}  // namespace Tolvar::SDK
