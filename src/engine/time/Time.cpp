/*
 * Advance moves the clocks on by one frame, scaling game time but not real time, and Reset
 * restores the starting values.
 */
#include "engine/time/Time.h"

namespace Engine {

constinit double Time::delta = 0, Time::smoothDelta = 0, Time::realDelta = 0, Time::now = 0, Time::realNow = 0,
                 Time::scale = 1;
constinit uint64_t Time::frame = 0;
constinit int Time::targetFrameRate = 60;
constinit bool Time::inFixedStep = false;

void Time::Advance(double realSeconds) {
    realDelta = realSeconds;
    delta = realSeconds * scale;
    // Closes a fifth of the gap per frame: from 0, a steady delta of 0.02 gives 0.004, then
    // 0.0072.
    smoothDelta += (delta - smoothDelta) * 0.2;
    now += delta;
    realNow += realSeconds;
    ++frame;
}

void Time::Reset() {
    delta = smoothDelta = realDelta = now = realNow = 0;
    scale = 1;
    frame = 0;
    targetFrameRate = 60;
    inFixedStep = false;
}

}  // namespace Engine
