/*
 * Holds back queued calls while at least one living object has declared itself busy. `SetBusy`
 * updates the shared list of owners and raises an event, which reaches the subscribed conditions
 * as `CallConditionModified`.
 */
#include "world/queue/QueueConditionEvent.h"

#include <algorithm>
#include <vector>

namespace Tolvar::SDK {

namespace {

constinit std::vector<Ref<const Tracked>> busyOwners;
constinit StaticEvent<> onBusyChanged;

}  // namespace

void QueueConditionEvent::SetBusy(const Tracked& owner, bool isBusy) {
    // The owner is removed before it is added again, so it is listed once and a single false
    // undoes repeated calls with true.
    std::erase_if(busyOwners, [&](const Ref<const Tracked>& other) { return !other || other.Get() == &owner; });
    if (isBusy) busyOwners.emplace_back(&owner);
    onBusyChanged.Raise();
}

bool QueueConditionEvent::IsValid() const {
    // An owner that was destroyed while busy no longer blocks, even though its entry stays until
    // the next `SetBusy`.
    return std::ranges::none_of(busyOwners, [](const Ref<const Tracked>& owner) { return static_cast<bool>(owner); });
}

void QueueConditionEvent::Subscribe() { onBusyChanged.Add<&QueueConditionEvent::CallConditionModified>(this); }
void QueueConditionEvent::Unsubscribe() { onBusyChanged.Remove<&QueueConditionEvent::CallConditionModified>(this); }

}  // namespace Tolvar::SDK
