/*
 * Checks that a call queued with a QueueConditionEvent waits while at least one owner is busy, and
 * runs once after the last is done.
 */
#include "world/queue/QueueConditionEvent.h"

#include "core/TestCore.h"

namespace Tolvar::SDK {

TEST(QueueConditionEvent, HoldsCallsUntilTheLastOwnerIsDone) {
    TestCore core;
    const SceneObject &first = SceneObject::Create("first"), &second = SceneObject::Create("second");
    QueueConditionEvent::SetBusy(first, true);
    // Marking an owner twice counts once, so a single false releases it.
    QueueConditionEvent::SetBusy(first, true);
    QueueConditionEvent::SetBusy(second, true);
    int calls = 0;
    Delay::Queue()->CallInQueue({}, Action<>(nullptr, [&] { ++calls; }), {MakeShared<QueueConditionEvent>()});

    QueueConditionEvent::SetBusy(first, false);
    core.Step(10);
    EXPECT_EQ(calls, 0);
    QueueConditionEvent::SetBusy(second, false);
    core.Step(10);
    EXPECT_EQ(calls, 1);
}

}  // namespace Tolvar::SDK
