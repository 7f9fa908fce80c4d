/*
 * Checks that flags choose the conditions a queued call waits for. GetElements turns flags into
 * shared condition objects, CallInQueue holds a call back until its conditions agree, and
 * CallInQueueObsolete takes named options instead. In the second test an open window separates the
 * calls that wait for windows from those that don't.
 */
#include "world/queue/ExQueueConditions.h"

#include "core/TestCore.h"
#include "gui/windows/QueueConditionWindows.h"
#include "world/camera/GameCamera.h"
#include "world/queue/CallInQueueObsolete.h"

namespace Tolvar::SDK {
namespace {

TEST(ExQueueConditions, SharesOneObjectOfEachKind) {
    TestCore core;
    using enum QueueConditions;
    ExQueueConditions::InitDefaults();
    // The second call must not add the four defaults again.
    ExQueueConditions::InitDefaults();
    EXPECT_EQ(Delay::Defaults().size(), 4u);
    const Delay::Conditions some = ExQueueConditions::GetElements(Windows | QueueConditions::DelayCondition);
    ASSERT_EQ(some.size(), 2u);
    // The flag and the class are both named DelayCondition, hence the qualifiers.
    EXPECT_NE(dynamic_cast<SDK::DelayCondition*>(some[0].Get()), nullptr);
    EXPECT_EQ(some[1], Delay::Defaults()[3]);
    EXPECT_TRUE(ExQueueConditions::GetElements(None).empty());
}

TEST(ExQueueConditions, CallsWaitForWhatTheyName) {
    TestCore core;
    using enum QueueConditions;
    auto& window = SceneObject::Create("window").Add<WindowBase>();
    window.Open();
    std::string calls;
    const auto write = [&](char letter) { return Action<>(&window, [&calls, letter] { calls += letter; }); };
    ExQueueConditions::CallInQueue(write('w'), Windows);
    ExQueueConditions::CallInQueue(write('u'), UIClickable | NoDragging | Events);
    ExQueueConditions::CallInQueue(write('d'), QueueConditions::DelayCondition);
    CallInQueueObsolete::CallInQueue(write('o'), {.drag = true, .popups = true, .restrictions = true});
    core.Step(10);
    EXPECT_EQ(calls, "ud");

    window.SetSettings(WindowSettings::Popup);
    EXPECT_TRUE(CallInQueueObsolete::AnyWindowsOpened());
    // With popups = true an open popup is not counted, though the plain call above counts the same
    // window.
    EXPECT_FALSE(CallInQueueObsolete::AnyWindowsOpened({.drag = false, .popups = true, .restrictions = false}));
    GameCamera::Block(&window, Restrictions::UI);
    EXPECT_FALSE(ExQueueConditions::CheckQueueValid(UIClickable));
    GameCamera::Unblock(&window);
    window.Close();
    core.Step(10);
    // The held calls run in the order they were queued, even though the window that owns their
    // actions is closed.
    EXPECT_EQ(calls, "udwo");
}

}  // namespace
}  // namespace Tolvar::SDK
