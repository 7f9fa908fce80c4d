#pragma once

#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "core/Types.h"
#include "engine/frame/Hooks.h"
#include "engine/TestEngine.h"
#include "engine/time/WallClock.h"

namespace Tolvar::SDK {

/// A fixture with the scheduler and a clock that only advances when the test moves it.
class TestCore {
public:
    TestCore() {
        RegisterCoreTypes();
        Hooks::RunBeforeFirstScene();
        SetTime(1'000'000);
        SceneObject& object = SceneObject::Create("core");
        object.Add<Delay>();
        object.Add<Clocks>();
        Step();
    }
    TestCore(const TestCore&) = delete;
    TestCore& operator=(const TestCore&) = delete;

    /// Sets Clocks::time, in seconds. The change takes effect in the next frame.
    void SetTime(int64_t seconds) { WallClock::Set({DateTime::FromSeconds(time = seconds), 0, false}); }
    void PassTime(int64_t seconds) { SetTime(time + seconds); }
    void Step(int frames = 1, double seconds = 1.0 / 64) { engine.Step(frames, seconds); }
    void AllowErrors(std::string text) { engine.AllowErrors(std::move(text)); }
    std::string TakeInfo() { return engine.TakeInfo(); }
    std::string TakeLog() { return engine.TakeLog(); }

private:
    TestEngine engine;
    int64_t time = 0;
};

}  // namespace Tolvar::SDK
