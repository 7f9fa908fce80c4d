/*
 * Translates condition flags into the condition objects that a queued call waits for.
 * `GetElements` adds one object for each flag that is set, and `TheOne` supplies it, reusing the
 * present instance of that type if there is one. `CallInQueue` hands the list to the queue
 * together with the action.
 */
#include "world/queue/ExQueueConditions.h"

#include "core/enums/ExEnum.h"
#include "gui/windows/QueueConditionWindows.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"
#include "world/queue/QueueConditionEvent.h"

namespace Tolvar::SDK {

namespace {

/// Returns one instance shared by all condition lists, so that the scheduler subscribes to its source only once.
template<class T, class... A>
Shared<Delay::Condition> TheOne(A... arguments) {
    static constinit Ref<T> present;
    // The arguments count only when an instance is made; a present one is returned as it is.
    if (present) return Shared<T>(present.Get());
    const Shared<T> made = MakeShared<T>(arguments...);
    present = made;
    return made;
}

}  // namespace

Delay::Conditions ExQueueConditions::GetElements(QueueConditions which) {
    using enum QueueConditions;
    // `NoDragging | Windows` is 4 | 16 = 20 and gives the map condition, then the window
    // condition. `None` gives an empty list.
    Delay::Conditions chosen;
    if (ExEnum::HasAnyFlags(which, QueueConditions::DelayCondition))
        chosen.push_back(TheOne<SDK::DelayCondition>(Deadline()));
    if (ExEnum::HasAnyFlags(which, Events)) chosen.push_back(TheOne<QueueConditionEvent>());
    if (ExEnum::HasAnyFlags(which, NoDragging)) chosen.push_back(TheOne<QueueConditionMap>());
    if (ExEnum::HasAnyFlags(which, UIClickable)) chosen.push_back(TheOne<QueueConditionRestrictions>());
    if (ExEnum::HasAnyFlags(which, Windows)) chosen.push_back(TheOne<QueueConditionWindows>());
    return chosen;
}

void ExQueueConditions::CallInQueue(Action<> action, QueueConditions which, const OwnerKey& owner,
                                    Delay::Priority priority) {
    // If there is no queue, the action is discarded without a call.
    if (const Ref<Delay> queue = Delay::Queue()) {
        queue->CallInQueue(owner, std::move(action), GetElements(which), priority);
    }
}

}  // namespace Tolvar::SDK
