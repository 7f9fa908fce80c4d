#pragma once

#include <functional>

#include "engine/objects/Shared.h"

namespace Engine {

/// An asynchronous operation, such as a routine or a load, that routines can await.
class Pending : public Counted {
public:
    virtual bool IsOver() const = 0;
};

/// What a routine waits for.
struct Wait {
    enum class Kind { Frame, Seconds, RealSeconds, Test, Pending, FixedStep, EndOfFrame, Drawn };

    Kind kind = Kind::Frame;
    double seconds = 0;
    const std::function<bool()>* test = nullptr;  // owned by the waiting routine
    Shared<Pending> pending = {};
};

/// Waits until the next frame.
inline Wait Frame() { return {}; }
/// Waits for `seconds` of game time; 0 or less waits until the next frame.
inline Wait Seconds(double seconds) { return {.kind = Wait::Kind::Seconds, .seconds = seconds}; }
inline Wait RealSeconds(double seconds) { return {.kind = Wait::Kind::RealSeconds, .seconds = seconds}; }
inline Wait FixedStep() { return {.kind = Wait::Kind::FixedStep}; }
inline Wait EndOfFrame() { return {.kind = Wait::Kind::EndOfFrame}; }
/// Waits until the frame is rendered but not yet presented.
inline Wait Drawn() { return {.kind = Wait::Kind::Drawn}; }

/// Waits until `test` returns true, checking once per frame from the next frame on. The test is stored in the waiting
/// routine, so its captures need no owner.
struct Until {
    std::function<bool()> test;
};

}  // namespace Engine
