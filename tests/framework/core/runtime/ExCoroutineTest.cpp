/*
 * Checks calls that are put off on behalf of a component, by game time or by the clock, and
 * coroutines that belong to no scene. The tests start a call, move frames and clock separately,
 * and read how often the shared counter was raised.
 */
#include "core/runtime/ExCoroutine.h"

#include "core/runtime/SmartCoroutine.h"
#include "core/TestCore.h"
#include "engine/scene/Scene.h"

namespace Tolvar::SDK {
namespace {

// At namespace scope, so that `Count` needs no capture. The fixture's constructor resets it, since
// the tests share it.
int calls = 0;
constexpr auto Count = [] { calls++; };

class ExCoroutineTest : public testing::Test {
protected:
    ExCoroutineTest() { calls = 0; }
    // Returns the calls made since the last look and starts again from 0.
    int After(int frames, double seconds = 1.0 / 64) {
        core.Step(frames, seconds);
        return std::exchange(calls, 0);
    }

    TestCore core;
    SceneObject& place = SceneObject::Create("place");
    Component& owner = place.Add<Component>();
};

// Without a time the call comes with the next frame. With 2 seconds, three frames of 0.5 are too
// few, and five are enough.
TEST_F(ExCoroutineTest, CallsAfterGameTime) {
    ExCoroutine::CallTimeout(&owner, Count);
    EXPECT_EQ(After(0), 0);
    EXPECT_EQ(After(1), 1);
    ExCoroutine::CallTimeout(&owner, Count, 2);
    EXPECT_EQ(After(3, 0.5), 0);
    EXPECT_EQ(After(2, 0.5), 1);
}

TEST_F(ExCoroutineTest, CallsByTheClockOnceItHasPassed) {
    ExCoroutine::CallTimeoutByClock(&owner, Count, 0.5);
    EXPECT_EQ(After(1), 1);
    ExCoroutine::CallTimeoutByClock(&owner, Count, 3);
    core.PassTime(1);
    EXPECT_EQ(After(1), 0);
    core.PassTime(2);  // no game time passes in the background
    EXPECT_EQ(After(1), 0);
    // The clock alone is not enough: its 3 seconds were over before this, but only two frames of
    // 1/64 second had been played. However late it is, the call comes once.
    core.PassTime(600);
    EXPECT_EQ(After(2, 1), 1);
}

TEST_F(ExCoroutineTest, DropsTheCallsOfWhatIsOff) {
    ExCoroutine::CallTimeout(&owner, Count, 1);
    place.SetActive(false);
    EXPECT_FALSE(ExCoroutine::CallTimeout(&owner, Count).IsRunning());
    place.SetActive(true);
    // Taken before the object goes, because the plain reference `owner` must not be used
    // afterwards.
    const Ref<Component> dead = &owner;
    place.DestroyNow();
    EXPECT_FALSE(ExCoroutine::CallTimeout(dead, Count).IsRunning());
    EXPECT_FALSE(ExCoroutine::CallTimeoutByClock(dead, Count, 1).IsRunning());
    EXPECT_EQ(After(5, 1), 0);
}

Routine<int> Download(int result) {
    co_await Seconds(1);
    co_return result;
}

TEST_F(ExCoroutineTest, SmartOnesOutliveTheirScene) {
    // Static, so that the callbacks reach it without a capture and may run after the scene they
    // were started in.
    static int result;
    result = 0;
    Scene& island = Scenes::Create("island");
    Scenes::SetActive(island);
    SmartCoroutine::Start(Download(42), [](int value) { result = value; });
    // The download still needs its one second when its scene goes. The four frames of 0.5 seconds
    // let it finish.
    Scenes::Unload(island);
    core.Step(4, 0.5);
    EXPECT_EQ(std::exchange(result, 0), 42);

    SmartCoroutine::Start(Download(42), [](int value) { result = value; });
    // Stops the waiting download, so its callback is not called and the result stays 0.
    SmartCoroutine::StopAll();
    core.Step(4, 0.5);
    EXPECT_EQ(result, 0);
}

}  // namespace
}  // namespace Tolvar::SDK
