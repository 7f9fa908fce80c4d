/*
 * Shortens jobs and extends the queue, for gems or for free. Paid actions hand a callback to
 * `Payment::Pay`, and the change itself is made there: `DoCurrentJob` ends the current job and
 * `AddSlot` opens a slot.
 */
#include <algorithm>
#include <limits>

#include "entities/base/EntityBase.h"
#include "entities/production/ComponentJobQueue.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

constinit StaticEvent<ComponentJobQueueData&> ComponentJobQueueData::OnGlobalQueueUpdate;

int ComponentJobQueueData::Timer() const { return GotJob() ? GetCurrentJob()->Timer() : 0; }
Ref<DatabaseEntry> ComponentJobQueueData::Entry() const { return Data(); }

bool ComponentJobQueueData::SpeedUp() {
    if (!GotJob()) return false;
    const Item price(Item::Gem(), GamePricing::SpeedUpPrice(Ref<IHandle>(this)));
    // Asked before paying, because the payment changes the inventory. The result tells whether the
    // gems sufficed, not whether the job has ended.
    const bool canPay = PlayerItems::Current()->CanRemoveItem(price);
    Payment::Pay(price, Bind<&ComponentJobQueueData::DoCurrentJob>(this), {}, Data()->Settings().PaymentTag,
                 View().Get());
    return canPay;
}

// `SpeedUpSeconds` caps this at the time left, so just the current job is completed and not the
// whole queue.
void ComponentJobQueueData::DoCurrentJob() { SpeedUpSeconds(std::numeric_limits<int>::max()); }

bool ComponentJobQueueData::SpeedUpSeconds(int seconds) {
    if (!GotJob()) return false;
    // The same cut is taken from each job, so later jobs lose waiting time but keep their own
    // length. With jobs ending in 40 and 100 seconds, a cut of 60 is limited to 40, and the second
    // job still has its 60 seconds.
    const int cut = std::min(seconds, Timer());
    for (const Shared<EntityJob>& job : jobs) job->endingTime -= cut;
    // Finishes the job at once instead of at the next regular update.
    UpdateSecond(0);
    return true;
}

int ComponentJobQueueData::SlotPrice(int slotNumber) const {
    // Slots are sold strictly in order. With 2 basic slots, 3 open and a maximum of 5, just slot 4
    // has a price, computed with i = 2.
    if (slotNumber > queueSlotsMax || slotNumber != queueSlots + 1) return -1;
    return Settings().SlotPrice.EvaluateToInt({{"i", static_cast<double>(slotNumber - queueSlotsBasic)}});
}

bool ComponentJobQueueData::SlotPurchase(bool isFree) {
    const int price = isFree ? 0 : SlotPrice(queueSlots + 1);
    if (price < 0) return false;
    if (price == 0) {
        AddSlot();
    } else {
        Payment::Pay(Item(Item::Gem(), price), Bind<&ComponentJobQueueData::AddSlot>(this), {},
                     Data()->Settings().PaymentTag + "_slot", View().Get());
    }
    // True means that the slot was added or its payment was started.
    return true;
}

void ComponentJobQueueData::AddSlot() { SetSlotCount(queueSlots + 1); }

void ComponentJobQueueData::SetSlotCount(int count) {
    // The count never shrinks here, and the events are raised only when it grows.
    if (count <= queueSlots) return;
    queueSlots = count;
    OnQueueUpdate.Raise();
    OnGlobalQueueUpdate.Raise(*this);
}

}  // namespace Tolvar::SDK
