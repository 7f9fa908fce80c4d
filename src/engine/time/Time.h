#pragma once

#include <cstdint>

namespace Engine {

/// Game time as of the current frame. For the real date and time, see WallClock.
class Time {
public:
    /// Seconds of game time since the last frame; in a fixed step, the length of that step.
    static double Delta() { return inFixedStep ? FixedStepLength : delta; }
    /// Returns Delta averaged over recent frames, for smooth motion.
    static double SmoothDelta() { return smoothDelta; }
    static double RealDelta() { return realDelta; }
    /// Seconds of game time since the start.
    static double Now() { return now; }
    /// Seconds since the start, whatever the time scale.
    static double RealNow() { return realNow; }
    static uint64_t FrameNumber() { return frame; }

    static double Scale() { return scale; }
    /// Sets the time scale. 0 pauses the game, but not the UI.
    static void SetScale(double newScale) { scale = newScale < 0 ? 0 : newScale; }
    static int TargetFrameRate() { return targetFrameRate; }
    static void SetTargetFrameRate(int framesPerSecond) { targetFrameRate = framesPerSecond; }

    static constexpr double FixedStepLength = 0.02;

private:
    friend class FrameLoop;

    static void Advance(double realSeconds);
    static void Reset();

    static constinit double delta, smoothDelta, realDelta, now, realNow, scale;
    static constinit uint64_t frame;
    static constinit int targetFrameRate;
    static constinit bool inFixedStep;
};

}  // namespace Engine
