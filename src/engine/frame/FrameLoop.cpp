/*
 * Drives the whole game: Step runs the subsystems once per frame in a fixed order, and Stop takes
 * everything down again. Time is advanced first, because the later steps read it. The time that
 * fixed steps haven't used yet is carried from frame to frame.
 */
#include "engine/frame/FrameLoop.h"

#include "engine/animation/Animated.h"
#include "engine/assets/Assets.h"
#include "engine/assets/BackgroundLoad.h"
#include "engine/assets/ContentHold.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/Drawing.h"
#include "engine/frame/Application.h"
#include "engine/frame/Hooks.h"
#include "engine/http/Http.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/particles/Particles.h"
#include "engine/physics/Contacts.h"
#include "engine/routines/Routines.h"
#include "engine/scene/Lifecycle.h"
#include "engine/sound/SoundDevice.h"
#include "engine/time/Time.h"
#include "engine/time/WallClock.h"

namespace Engine {

constinit double FrameLoop::unspentTime = 0;

void FrameLoop::Step(double realSeconds) {
    Time::Advance(realSeconds);

    Input::Read();
    RunFixedSteps();
    Application::RunPosts();
    Http::DeliverAnswers();
    BackgroundLoad::RunAll();
    ContentHold::UnloadUnused();
    Lifecycle::RunUpdates();
    Routines::RunDue();
    Animated::AnimateAll();
    Particles::SimulateAll();
    Lifecycle::RunLateUpdates();
    Routines::RunStep(Wait::Kind::EndOfFrame);
    Lifecycle::DestroyMarked();
    Scenes::RemoveUnloaded();
    Lifecycle::RunViewUpdates();
    Canvas::UpdateAll();
    SoundDevice::Current().Update(realSeconds);
    Drawing::DrawAll();
    Routines::RunStep(Wait::Kind::Drawn);
    Lifecycle::TidyLists();
    Tracked::FreeTheDead();
}

// Runs at most ten steps per frame and drops the rest; otherwise a slow game would never catch up.
void FrameLoop::RunFixedSteps() {
    constexpr int Most = 10;
    // With a step length of 0.02, a frame of 0.05 runs two steps and leaves 0.01 for the next
    // frame.
    unspentTime += Time::delta;
    Time::inFixedStep = true;
    for (int step = 0; step < Most && unspentTime >= Time::FixedStepLength; ++step) {
        unspentTime -= Time::FixedStepLength;
        Contacts::RunAll();
        Routines::RunStep(Wait::Kind::FixedStep);
    }
    Time::inFixedStep = false;
    // A whole step is left only if the limit was reached. A frame of 0.3 would run ten steps of
    // 0.02, and the remaining 0.1 is dropped.
    if (unspentTime >= Time::FixedStepLength) unspentTime = 0;
}

void FrameLoop::Stop() {
    // Comes first, while the scenes and the event subscriptions still exist for the handlers.
    Application::TellQuit();
    Scenes::Reset();
    Routines::Reset();
    Hooks::RunResets();
    Http::Reset();
    Assets::Reset();
    StaticEventLink::ClearAll();
    Lifecycle::Reset();
    Input::Reset();
    Canvas::Reset();
    Drawing::Reset();
    Time::Reset();
    Log::Reset();
    unspentTime = 0;
    // Also discards calls that were posted during the shutdown.
    Application::Reset();
    WallClock::Reset();
    Tracked::FreeTheDead();
}

}  // namespace Engine
