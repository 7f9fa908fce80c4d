/*
 * Runs coroutines across frames. Start lists a routine and runs it to its first wait; each
 * co_await stores a Wait in the routine's state, and RunStep and RunDue walk the list to resume
 * those whose wait is over. Finish destroys the coroutine frame at once, but the state stays
 * listed until RunDue has resumed its waiters.
 */
#include "engine/routines/Routines.h"

#include <algorithm>
#include <vector>

#include "engine/log/Log.h"
#include "engine/scene/Component.h"
#include "engine/time/Time.h"

namespace Engine {

namespace {

std::vector<Shared<RoutineState>> live;
// Counts the passes over the list, so that a wait begun in a pass is not due in the same one.
constinit uint64_t pass = 0;
// Set by Finish to make RunDue look for waiters and remove ended states.
constinit bool someEnded = false;
// Whether any routine may be waiting for each step, so that unused steps can be skipped.
constinit bool someWait[static_cast<size_t>(Wait::Kind::Drawn) + 1]{};

}  // namespace

RoutineState::~RoutineState() {
    if (root) root.destroy();
}

bool RoutineState::Resume() {
    if (end != RoutineEnd::Running) return false;
    // While this is set, Stop only leaves a request, because a coroutine must not be destroyed
    // while it runs.
    running = true;
    // Continues the deepest awaited part, not the root. PartStep and FinalStep move `innermost` as
    // parts begin and end.
    innermost.resume();
    running = false;
    // Checked before the stop request, so a routine that completes after asking to stop still ends
    // as Done or Failed.
    if (root.done()) {
        error = TakeOutcome();
        Finish(error ? RoutineEnd::Failed : RoutineEnd::Done);
    } else if (stopRequested) {
        Finish(RoutineEnd::Stopped);
    }
    return end == RoutineEnd::Running;
}

void RoutineState::Stop() {
    if (end != RoutineEnd::Running) return;
    if (running) {
        stopRequested = true;
    } else {
        Finish(RoutineEnd::Stopped);
    }
}

// The test belongs to the routine, so an exception from it ends the routine.
bool RoutineState::TestHolds() {
    bool holds = false;
    // Defers a Stop from inside the test, since Finish would destroy the function being called.
    running = true;
    try {
        holds = (*wait.test)();
    } catch (...) {
        error = std::current_exception();
    }
    running = false;
    if (error) {
        Finish(RoutineEnd::Failed);
    } else if (stopRequested) {
        Finish(RoutineEnd::Stopped);
    }
    return holds && !IsOver();
}

void RoutineState::Finish(RoutineEnd how) {
    end = how;
    someEnded = true;
    // Awaiting a routine without a result yields only its RoutineEnd, so its exception is logged
    // even if others wait.
    if (how == RoutineEnd::Failed && (!HasResult() || waiters == 0)) Log::Exception(Cast<Object>(host).Get(), error);
    // `end` and `root` change before the destructors run, so a Stop from one of them returns early
    // and the frame is destroyed once.
    std::exchange(root, nullptr).destroy();
    wait = {};
}

void RoutinePromise::SetWait(const Wait& wait) {
    using enum Wait::Kind;
    const bool inPass = wait.kind == FixedStep || wait.kind == EndOfFrame || wait.kind == Drawn;
    // Step waits count passes, the others frames: a FixedStep wait begun in pass 7 is due in pass
    // 8, even within one frame.
    state->waitingSince = inPass ? pass : Time::FrameNumber();
    if (inPass) someWait[static_cast<size_t>(wait.kind)] = true;
    if (wait.kind == Seconds) state->dueTime = Time::Now() + wait.seconds;
    if (wait.kind == RealSeconds) state->dueTime = Time::RealNow() + wait.seconds;
    state->wait = wait;
}

void Routines::Start(Shared<RoutineState> routine, Component& host) {
    routine->host = &host;
    // Listed before it runs, so that StopAll finds it during its first stretch.
    live.push_back(routine);
    routine->Resume();
}

void Routines::StopAll(const Component& host) {
    const uint64_t id = host.Id();
    for (size_t i = 0; i < live.size(); ++i) {
        // Stop runs destructors, which may start routines and grow the list; the index and this
        // copy stay valid.
        const Shared<RoutineState> routine = live[i];
        if (routine->host.Id() == id) routine->Stop();
    }
}

void Routines::RunStep(Wait::Kind step) {
    // Cleared before the pass, so that routines which wait for the step again set it anew.
    if (!std::exchange(someWait[static_cast<size_t>(step)], false)) return;
    ++pass;
    for (size_t i = 0, count = live.size(); i < count; ++i) {
        RoutineState& routine = *live[i];
        if (routine.wait.kind == step && routine.end == RoutineEnd::Running && routine.waitingSince < pass) {
            routine.Resume();
        }
    }
}

void Routines::RunDue() {
    const uint64_t frame = Time::FrameNumber();
    const double now = Time::Now(), realNow = Time::RealNow();
    const auto isDue = [&](RoutineState& routine) {
        using enum Wait::Kind;
        switch (routine.wait.kind) {
            case Frame:
                return routine.waitingSince < frame;
            case Seconds:
                return routine.waitingSince < frame && routine.dueTime <= now;
            case RealSeconds:
                return routine.waitingSince < frame && routine.dueTime <= realNow;
            case Test:
                return routine.waitingSince < frame && routine.TestHolds();
            case Pending:
                // Has no frame test, so a waiter can resume in the frame in which the awaited
                // operation ends.
                return routine.wait.pending->IsOver();
            default:
                return false;
        }
    };
    ++pass;
    for (size_t i = 0, count = live.size(); i < count; ++i) {
        RoutineState& routine = *live[i];
        if (routine.end == RoutineEnd::Running && isDue(routine)) routine.Resume();
    }
    // Routines waiting for one that has just ended resume in the same frame.
    while (std::exchange(someEnded, false)) {
        // Repeats while routines end. If A waits for B and B for C, the end of C resumes B, and
        // the end of B resumes A in the next round.
        for (size_t i = 0; i < live.size(); ++i) {
            RoutineState& routine = *live[i];
            if (!routine.IsOver() && routine.wait.kind == Wait::Kind::Pending && isDue(routine)) routine.Resume();
        }
        std::erase_if(live, [](const Shared<RoutineState>& routine) { return routine->IsOver(); });
    }
}

int Routines::CountOfRunning() {
    return static_cast<int>(std::ranges::count_if(live, [](const auto& routine) { return !routine->IsOver(); }));
}

void Routines::Reset() {
    // Emptied first, so that destructors which start routines don't change the list being walked.
    const std::vector<Shared<RoutineState>> stopped = std::exchange(live, {});
    for (const Shared<RoutineState>& routine : stopped) routine->Stop();
}

}  // namespace Engine
