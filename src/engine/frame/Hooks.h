#pragma once

namespace Engine {

/// The static functions that run at the start and at the end of a game. Each library adds its own in its `Types.cpp`,
/// so the game and the tests run the same lists. Adding a function that is already listed has no effect.
class Hooks {
public:
    using Hook = void (*)();

    /// Adds a hook that runs after the content folders and the preference store are set, before any scene loads.
    static void BeforeFirstScene(Hook hook);
    /// Adds a hook that runs after the first scene has loaded. Such hooks only subscribe to events.
    static void AfterFirstScene(Hook hook);
    /// Adds a function that clears static state once all scenes are destroyed. Static events need no reset.
    static void Reset(Hook hook);

    /// These run the hooks that haven't run yet, in the order in which they were added.
    static void RunBeforeFirstScene();
    static void RunAfterFirstScene();

private:
    friend class FrameLoop;

    /// Runs the resets, last one first, and empties all lists.
    static void RunResets();
};

}  // namespace Engine
