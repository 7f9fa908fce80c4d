#pragma once

#include <functional>

#include "engine/events/Event.h"

namespace Engine {

/// What the system tells the game as a whole. Notices come raw and may repeat.
class Application {
public:
    static StaticEvent<bool> OnFocus;
    /// True when the game leaves the foreground, false when it is back.
    static StaticEvent<bool> OnPause;
    /// Before anything is torn down: the last chance to save.
    static StaticEvent<> OnQuit;

    // For whoever hears it from the system or plays the system's part. All handlers are told, also when one fails.

    static void TellFocus(bool hasFocus);
    static void TellPause(bool isPaused);
    static void TellQuit();

    /// The loop ends after this frame.
    static void Quit() { quitRequested = true; }
    static bool IsQuitRequested() { return quitRequested; }

    /// The only thing that another thread may do: its call runs on the main thread in the next frame.
    static void Post(std::function<void()> call);

private:
    friend class FrameLoop;

    static void RunPosts();
    static void Reset();
    static constinit bool quitRequested;
};

}  // namespace Engine
