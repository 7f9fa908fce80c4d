/*
 * Turns the conditions to ignore into the list of those that must hold. `AllBut` builds that list
 * both for `CallInQueue`, which queues the action with it, and for `AnyWindowsOpened`, which
 * checks it at once.
 */
#include "world/queue/CallInQueueObsolete.h"

#include <algorithm>

#include "gui/windows/QueueConditionWindows.h"
#include "world/queue/ExQueueConditions.h"

namespace Tolvar::SDK {

namespace {

class CheckWindowsIgnorePopups final : public QueueConditionWindows {
public:
    bool IsValid() const override {
        return std::ranges::none_of(WindowBase::Opened(), [](const Ref<WindowBase>& window) {
            return window && !window->Has(WindowSettings::Secondary) && !window->Has(WindowSettings::Popup);
        });
    }
};

Delay::Conditions AllBut(IgnoredInQueue ignored) {
    using enum QueueConditions;
    // `Events` and `DelayCondition` are not in the list, whatever the caller ignores.
    const QueueConditions others = (ignored.drag ? None : NoDragging) | (ignored.restrictions ? None : UIClickable);
    if (!ignored.popups) return ExQueueConditions::GetElements(others | Windows);
    Delay::Conditions conditions = ExQueueConditions::GetElements(others);
    // This replaces the usual window condition instead of dropping it, so that windows other than
    // popups and secondary ones still block.
    conditions.push_back(MakeShared<CheckWindowsIgnorePopups>());
    return conditions;
}

}  // namespace

void CallInQueueObsolete::CallInQueue(Action<> action, Ignored ignored, Delay::Priority priority) {
    // Without a queue the action is dropped, not run.
    if (const Ref<Delay> queue = Delay::Queue()) {
        queue->CallInQueue({}, std::move(action), AllBut(ignored), priority);
    }
}

bool CallInQueueObsolete::AnyWindowsOpened(Ignored ignored) { return !Delay::CheckQueueValid(AllBut(ignored)); }

}  // namespace Tolvar::SDK
