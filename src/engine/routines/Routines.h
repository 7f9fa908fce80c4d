#pragma once

#include "engine/routines/Routine.h"

namespace Engine {

/// The routine scheduler. It resumes each routine in the frame step that it waits for, in order of starting.
class Routines {
public:
    /// Runs the routine up to its first wait.
    static void Start(Shared<RoutineState> routine, Component& host);
    static void StopAll(const Component& host);

    /// Resumes the routines that wait for `step`: FixedStep, EndOfFrame or Drawn.
    static void RunStep(Wait::Kind step);
    /// Resumes all other routines that are due.
    static void RunDue();

    static int CountOfRunning();
    static void Reset();
};

}  // namespace Engine
