#pragma once

#include "engine/events/Event.h"

namespace Engine {

/// One frame after another, each with its steps in their fixed order; README.md beside the engine's folders tells them.
/// Static: one game runs at a time, and Stop leaves nothing of it.
class FrameLoop {
public:
    /// Runs one whole frame that took so many real seconds. Without a window nothing is drawn; all else is the same.
    static void Step(double realSeconds);
    /// Tells that the game quits, then ends routines, destroys all scenes and forgets all static state.
    static void Stop();

private:
    static void RunFixedSteps();

    static constinit double unspentTime;
};

}  // namespace Engine
