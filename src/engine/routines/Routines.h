#pragma once

#include "engine/routines/Routine.h"

namespace Engine {

/// Runs all routines of the game: each wait goes on in its step of the frame, in order of starting.
class Routines {
public:
    /// Runs the first stretch now.
    static void Start(Shared<RoutineState> routine, Component& host);
    static void StopAll(const Component& host);

    /// Lets those go on that waited for this step: FixedStep, EndOfFrame or Drawn.
    static void RunStep(Wait::Kind step);
    /// Lets all others go on that are due.
    static void RunDue();

    static int CountOfRunning();
    static void Reset();
};

}  // namespace Engine
