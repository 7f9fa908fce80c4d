#pragma once

#include <cstdint>

namespace Engine {

/// The time of the game, as the running frame sees it. The wall clock is another matter: WallClock.
class Time {
public:
    /// Seconds of game time since the last frame; in a fixed step, the length of that step.
    static double Delta() { return inFixedStep ? FixedStepLength : delta; }
    /// The same, evened out over the last frames, for what must not jerk.
    static double SmoothDelta() { return smoothDelta; }
    static double RealDelta() { return realDelta; }
    /// Seconds of game time since the start.
    static double Now() { return now; }
    /// Seconds since the start, whatever the time scale.
    static double RealNow() { return realNow; }
    static uint64_t FrameNumber() { return frame; }

    static double Scale() { return scale; }
    /// 0 stops the game, but not its interface.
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
