#pragma once

#include "engine/routines/Wait.h"

namespace Engine {

/// A load that goes on a little in every frame, when answers from outside are handed over. It runs to its end whether
/// or not somebody holds it.
class BackgroundLoad : public Pending {
public:
    bool IsOver() const override { return isOver; }
    /// From 0 to 1.
    virtual double Progress() const = 0;
    /// Higher ones come first; 0 by default.
    void SetPriority(int newPriority);

    /// How much of a frame all loads together may take, unless a single piece takes longer.
    static void SetSecondsPerFrame(double seconds);

protected:
    enum class State { Working, Waiting, Over };
    virtual State Advance() = 0;
    /// To be called once, when it is ready to advance.
    void Begin();

private:
    friend class Assets;
    friend class FrameLoop;

    static void RunAll();
    static void Reset();

    int priority = 0;
    bool isOver = false;
};

}  // namespace Engine
