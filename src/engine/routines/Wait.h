#pragma once

#include <functional>

#include "engine/objects/Shared.h"

namespace Engine {

/// Something that is under way and will be over: a routine, a load. Routines wait for it with co_await.
class Pending : public Counted {
public:
    virtual bool IsOver() const = 0;
};

/// What a routine waits for.
struct Wait {
    enum class Kind { Frame, Seconds, RealSeconds, Test, Pending, FixedStep, EndOfFrame, Drawn };

    Kind kind = Kind::Frame;
    double seconds = 0;
    const std::function<bool()>* test = nullptr;  // stands in the waiting routine
    Shared<Pending> pending = {};
};

/// Goes on in the next frame, never earlier.
inline Wait Frame() { return {}; }
/// Seconds of game time; 0 or less is the next frame.
inline Wait Seconds(double seconds) { return {.kind = Wait::Kind::Seconds, .seconds = seconds}; }
inline Wait RealSeconds(double seconds) { return {.kind = Wait::Kind::RealSeconds, .seconds = seconds}; }
inline Wait FixedStep() { return {.kind = Wait::Kind::FixedStep}; }
inline Wait EndOfFrame() { return {.kind = Wait::Kind::EndOfFrame}; }
/// The picture of this frame is finished and not shown yet.
inline Wait Drawn() { return {.kind = Wait::Kind::Drawn}; }

/// Goes on in the first frame, from the next one on, in which the test holds. The test lives in the waiting routine, so
/// its captures need no owner.
struct Until {
    std::function<bool()> test;
};

}  // namespace Engine
