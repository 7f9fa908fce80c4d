#pragma once

#include <functional>

#include "engine/events/Event.h"

namespace Engine {

/// Application-wide notifications from the operating system. They are unfiltered and may repeat.
class Application {
public:
    static StaticEvent<bool> OnFocus;
    /// True when the game leaves the foreground, false when it is back.
    static StaticEvent<bool> OnPause;
    /// Before anything is torn down: the last chance to save.
    static StaticEvent<> OnQuit;

    // Raise the events above; called by the platform layer or by tests. All handlers run, even if one throws.

    static void TellFocus(bool gained);
    static void TellPause(bool pauses);
    static void TellQuit();

    /// Returns whether the game's window has the focus.
    static bool HasFocus() { return hasFocus; }
    /// Returns whether the game is in the background.
    static bool IsPaused() { return isPaused; }

    /// Ends the main loop after this frame.
    static void Quit() { quitRequested = true; }
    static bool IsQuitRequested() { return quitRequested; }

    /// Queues `call` to run on the main thread in the next frame. This is the only call that other threads may make.
    static void Post(std::function<void()> call);

private:
    friend class FrameLoop;

    static void RunPosts();
    static void Reset();
    static constinit bool hasFocus, isPaused, quitRequested;
};

}  // namespace Engine
