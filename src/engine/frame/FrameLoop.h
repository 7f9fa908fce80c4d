#pragma once

#include "engine/events/Event.h"

namespace Engine {

/// Runs the steps of each frame in the order described in src/engine/README.md. It is static, because only one game
/// runs at a time.
class FrameLoop {
public:
    /// Runs one frame of `realSeconds`. Without a window only drawing is skipped.
    static void Step(double realSeconds);
    /// Raises the quit event, stops routines, destroys all scenes and resets all static state.
    static void Stop();

private:
    static void RunFixedSteps();

    static constinit double unspentTime;
};

}  // namespace Engine
