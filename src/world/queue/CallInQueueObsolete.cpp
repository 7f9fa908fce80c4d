/*
 * Holds actions back until the screen is free for them, or tells at once whether it is taken; in
 * both cases `ignored` switches off single checks.
 */
#include "world/queue/CallInQueueObsolete.h"

#include <algorithm>

#include "gui/windows/QueueConditionWindows.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

bool IsAnyOpen(bool ignorePopups) {
    // Secondary windows don't count, whatever the flag says.
    return std::ranges::any_of(WindowBase::Opened(), [&](const Ref<WindowBase>& window) {
        return window && !window->Has(WindowSettings::Secondary) &&
               !(ignorePopups && window->Has(WindowSettings::Popup));
    });
}

class CheckWindowsIgnorePopups final : public QueueConditionWindows {
public:
    bool IsValid() const override { return !IsAnyOpen(true); }
};

}  // namespace

void CallInQueueObsolete::CallInQueue(Action<> action, Ignored ignored, Delay::Priority priority) {
    const Ref<Delay> queue = Delay::Queue();
    // Without a queue the action is dropped, and the caller isn't told.
    if (!queue) return;
    Delay::Conditions conditions;
    if (!ignored.drag) conditions.push_back(MakeShared<QueueConditionMap>());
    if (!ignored.restrictions) conditions.push_back(MakeShared<QueueConditionRestrictions>());
    // A condition on windows is added in either case; ignoring popups only chooses the milder one.
    if (ignored.popups) {
        conditions.push_back(MakeShared<CheckWindowsIgnorePopups>());
    } else {
        conditions.push_back(MakeShared<QueueConditionWindows>());
    }
    queue->CallInQueue({}, std::move(action), std::move(conditions), priority);
}

// True for more than windows: a restricted UI or a drag on the map counts too, unless ignored.
bool CallInQueueObsolete::AnyWindowsOpened(Ignored ignored) {
    return (!ignored.restrictions && GameCamera::IsRestricted(Restrictions::UI)) ||
           (!ignored.drag && Map::CurrentMode() == MapControlMode::Drag) || IsAnyOpen(ignored.popups);
}

}  // namespace Tolvar::SDK
