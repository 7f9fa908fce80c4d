/*
 * Drives a repair from broken to complete. The state isn't stored but derived from a flag and a
 * finish time, and the steps test it before they act. A paid repair goes from `Start` through
 * `Offer`, a dialog or window and `Pay` to `StartTimer`; `Complete` then takes the same route for
 * the second price and ends in `MakeRepaired`. `CheckState` moves things along without the player,
 * by queuing a check for the end of the timer or starting a free repair. Subclasses supply the
 * pack, the dialog and the events.
 */
#include "entities/repair/Repair.h"

#include <functional>

#include "core/runtime/Delay.h"
#include "entities/base/EntityAction.h"
#include "entities/repair/RepairPrompts.h"
#include "entities/repair/RepairViewBase.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

template<class F>
Action<> Repair::Later(F step) {
    return EntityAction(Target(), [repair = Ref(this), step](EntityBase&) {
        // `std::invoke` accepts member functions as well as lambdas that take a `Repair&`, so both
        // can be passed as a step.
        if (repair) std::invoke(step, *repair);
    });
}

Repair::State Repair::GetState() const {
    // The flag is tested first because the finish time stays set after completion and would
    // otherwise still read as `Ready`.
    if (isRepaired) return State::Complete;
    if (!repairingFinishTime.IsSet()) return State::Broken;
    return repairingFinishTime.IsOver() ? State::Ready : State::InProgress;
}

bool Repair::IsUnlockable() {
    const RepairPack* const pack = RepairingData();
    return pack != nullptr && pack->StartPrice.empty() && pack->FinalizePrice.empty();
}

// The steps -----------------------------------------------------------------------------------------------------------

void Repair::Start() {
    // The lock test comes last: it needs a pack, and with true it may show a message, which makes
    // sense only for a repair that could otherwise start.
    if (GetState() == State::Broken && RepairingData() != nullptr && IsUnlocked(true)) Offer();
}

void Repair::Offer() {
    const RepairPack* const pack = RepairingData();
    if (pack == nullptr || GetState() != State::Broken) return;
    if (pack->StartPrice.empty()) return StartTimer();
    if (const Ref<SceneObject> view = Target().ViewGameObject()) {
        // The first view part whose window opens replaces the dialog. Parts without a window class
        // are passed over.
        for (const auto& part : view->FindAllBelow<RepairViewBase>(Search::All)) {
            if (RepairPrompts::OpenWindow(part->WndType(), Target(), Ref(this))) return;
        }
    }
    AskFor(State::Broken, pack->StartPrice);
}

void Repair::PayStartPrice() {
    if (const RepairPack* const pack = RepairingData()) Pay(State::Broken, ItemLight::AsItems(pack->StartPrice));
}

void Repair::StartTimer() {
    const RepairPack* const pack = RepairingData();
    if (pack == nullptr || GetState() != State::Broken) return;
    const bool hasTimer = pack->time > 0;
    // With time 0 and no second price the repair is complete at once. With time 0 and a second
    // price it goes straight to `Ready` and asks for that price below. With time 60 it runs for a
    // minute.
    if (!hasTimer && pack->FinalizePrice.empty()) return MakeRepaired();
    // Without a timer the repair is ready at once, so that the start price isn't lost if the second one is declined.
    SetRepairingFinishTime(Deadline::In(pack->time));
    if (hasTimer) Announce(State::InProgress);
    // This queues the check for the end of the timer or, without one, announces the repair as
    // ready.
    CheckState();
    if (!hasTimer) Complete();
}

void Repair::SpeedUp() {
    if (GetState() != State::InProgress) return;
    const auto finish = [](Repair& repair) {
        repair.repairingFinishTime.Finish();
        // The check reports the ready state now instead of at the time queued earlier.
        repair.CheckState();
    };
    Payment::PaySpeedUp(repairingFinishTime, Later(finish), "speedup_repair", Target().ViewGameObject().Get());
}

void Repair::Complete() {
    const RepairPack* const pack = RepairingData();
    if (GetState() == State::Complete) return;
    if (pack == nullptr || pack->FinalizePrice.empty()) return MakeRepaired();
    AskFor(State::Ready, pack->FinalizePrice);
}

void Repair::MakeRepaired() {
    // The flag is set before the announcement, so listeners already see `Complete`, and a second
    // call announces nothing.
    if (!std::exchange(isRepaired, true)) Announce(State::Complete);
}

void Repair::AskFor(State from, const std::vector<ItemLight>& price) {
    const ItemList items = ItemLight::AsItems(price);
    // The callback holds its own copy of the items, so the player pays what the dialog showed even
    // if another pack applies by then.
    Ask(items, Later([from, items](Repair& repair) { repair.Pay(from, items); }));
}

void Repair::Pay(State from, const ItemList& price) {
    const RepairPack* const pack = RepairingData();
    // The state is tested again because the dialog may have been open for a while. A confirmation
    // that comes after the step was already taken charges nothing.
    if (pack == nullptr || GetState() != from) return;
    Payment::Pay(price, Later(from == State::Broken ? &Repair::StartTimer : &Repair::MakeRepaired), {},
                 pack->paymentTag, Target().ViewGameObject().Get());
}

// Checks and taps -----------------------------------------------------------------------------------------------------

void Repair::CheckState() {
    switch (GetState()) {
        case State::Broken:
            // A repair with a price waits for the player. Passing this line also proves that there
            // is a pack, which the next line relies on.
            if (!IsUnlockable() || !IsUnlocked(false)) return;
            if (RepairingData()->time <= 0) return MakeRepaired();
            return Delay::Call(Later(&Repair::Start));
        case State::InProgress:
            // At the finish time this same check runs again, finds `Ready` and announces it.
            return Delay::CallInQueueAt(repairingFinishTime, Later(&Repair::CheckState), dynamic_cast<Tracked*>(this),
                                        Delay::Conditions());
        case State::Ready:
            return Announce(State::Ready);
        case State::Complete:
            return;
    }
}

bool Repair::HandleTap(const std::string& title) {
    // The state is read once so that a tap takes one step. Starting a repair without a timer can
    // already ask for the second price, and a fresh look at the state would ask again.
    const State state = GetState();
    if (state == State::Broken) Start();
    if (state == State::Ready) Complete();
    if (state == State::InProgress) {
        const RepairPack* const pack = RepairingData();
        GUIController::ShowProgress(&Target(), {.finishTime = repairingFinishTime,
                                                .seconds = pack != nullptr ? pack->time : 0,
                                                .name = title,
                                                .speedUp = Later(&Repair::SpeedUp)});
    }
    // This is the state before the step, so the tap that completes the repair still returns true.
    return state != State::Complete;
}

}  // namespace Tolvar::SDK
