/*
 * Keeps three lists of functions without duplicates and runs each list from where it last stopped.
 */
#include "engine/frame/Hooks.h"

#include <algorithm>
#include <vector>

namespace Engine {

namespace {

struct HookList {
    std::vector<Hooks::Hook> hooks;
    size_t next = 0;

    void Add(Hooks::Hook hook) {
        if (std::ranges::find(hooks, hook) == hooks.end()) hooks.push_back(hook);
    }
    void RunPending() {
        while (next < hooks.size()) hooks[next++]();
    }
};

constinit HookList beforeFirstScene, afterFirstScene, resets;

}  // namespace

void Hooks::BeforeFirstScene(Hook hook) { beforeFirstScene.Add(hook); }

void Hooks::AfterFirstScene(Hook hook) { afterFirstScene.Add(hook); }

void Hooks::Reset(Hook hook) { resets.Add(hook); }

void Hooks::RunBeforeFirstScene() { beforeFirstScene.RunPending(); }

void Hooks::RunAfterFirstScene() { afterFirstScene.RunPending(); }

void Hooks::RunResets() {
    std::ranges::reverse(resets.hooks);
    resets.RunPending();
    // This also sets the positions back to 0, so that another game can start.
    beforeFirstScene = afterFirstScene = resets = {};
}

}  // namespace Engine
