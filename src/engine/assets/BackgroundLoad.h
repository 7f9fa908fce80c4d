#pragma once

#include "engine/routines/Wait.h"

namespace Engine {

/// An asynchronous operation that reports its progress.
class LoadOperation : public Pending {
public:
    /// Returns the progress from 0 to 1.
    virtual double Progress() const = 0;
};

/// A load that advances a little in the hand-over step of every frame. It finishes even if nobody holds it.
class BackgroundLoad : public LoadOperation {
public:
    bool IsOver() const override { return isOver; }
    /// Loads with a higher priority run first. The default is 0.
    void SetPriority(int newPriority);

    /// Sets the time budget per frame for all loads together. A single step may exceed it.
    static void SetSecondsPerFrame(double seconds);

protected:
    enum class State { Working, Waiting, Over };
    virtual State Advance() = 0;
    /// Starts the load. Call it once, when Advance can be called.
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
