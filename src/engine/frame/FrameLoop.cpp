#include "engine/frame/FrameLoop.h"

#include "engine/frame/Application.h"
#include "engine/log/Log.h"
#include "engine/routines/Routines.h"
#include "engine/scene/Lifecycle.h"
#include "engine/time/Time.h"

namespace Engine {

constinit double FrameLoop::unspentTime = 0;

void FrameLoop::Step(double realSeconds) {
    Time::Advance(realSeconds);

    RunFixedSteps();
    Application::RunPosts();
    Lifecycle::RunUpdates();
    Routines::RunDue();
    Lifecycle::RunLateUpdates();
    Routines::RunStep(Wait::Kind::EndOfFrame);
    Lifecycle::DestroyMarked();
    Scenes::RemoveUnloaded();
    Lifecycle::RunViewUpdates();
    Routines::RunStep(Wait::Kind::Drawn);
    Lifecycle::TidyLists();
    Tracked::FreeTheDead();
}

// After a long frame ten steps are made up for; the rest is dropped, or the game would never catch up.
void FrameLoop::RunFixedSteps() {
    constexpr int Most = 10;
    unspentTime += Time::delta;
    Time::inFixedStep = true;
    for (int step = 0; step < Most && unspentTime >= Time::FixedStepLength; ++step) {
        unspentTime -= Time::FixedStepLength;
        Routines::RunStep(Wait::Kind::FixedStep);
    }
    Time::inFixedStep = false;
    if (unspentTime >= Time::FixedStepLength) unspentTime = 0;
}

void FrameLoop::Stop() {
    Application::OnQuit.TryExecute();
    Scenes::Reset();
    Routines::Reset();
    StaticEventLink::ClearAll();
    Lifecycle::Reset();
    Time::Reset();
    Log::Reset();
    unspentTime = 0;
    Application::quitRequested = false;
    Tracked::FreeTheDead();
}

}  // namespace Engine
