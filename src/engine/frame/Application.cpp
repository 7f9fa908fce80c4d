/*
 * Keeps the focus, pause and quit flags and passes calls from other threads to the main thread.
 * The flags are set before the matching event is raised, so handlers already read the new value.
 * Only the queue of posted calls is locked.
 */
#include "engine/frame/Application.h"

#include <mutex>
#include <vector>

#include "engine/log/Log.h"

namespace Engine {

namespace {

struct Posts {
    std::mutex lock;
    std::vector<std::function<void()>> calls;
};

Posts& ThePosts() {
    // Never deleted, so that a thread can still post while static objects are being destroyed.
    static auto* posts = new Posts;
    return *posts;
}

}  // namespace

constinit StaticEvent<bool> Application::OnFocus;
constinit StaticEvent<bool> Application::OnPause;
constinit StaticEvent<> Application::OnQuit;
constinit bool Application::hasFocus = true;
constinit bool Application::isPaused = false;
constinit bool Application::quitRequested = false;

void Application::TellFocus(bool gained) {
    hasFocus = gained;
    OnFocus.RaiseAndLog("", gained);
}
void Application::TellPause(bool pauses) {
    isPaused = pauses;
    OnPause.RaiseAndLog("", pauses);
}
void Application::TellQuit() { OnQuit.RaiseAndLog(""); }

void Application::Post(std::function<void()> call) {
    const std::scoped_lock lock(ThePosts().lock);
    ThePosts().calls.push_back(std::move(call));
}

void Application::Reset() {
    hasFocus = true;
    isPaused = quitRequested = false;
    const std::scoped_lock lock(ThePosts().lock);
    ThePosts().calls.clear();
}

void Application::RunPosts() {
    std::vector<std::function<void()>> calls;
    {
        const std::scoped_lock lock(ThePosts().lock);
        // Taking the calls out lets them run without the lock. A call can therefore post another
        // one, which waits for the next run.
        calls.swap(ThePosts().calls);
    }
    for (const auto& call : calls) Guard(nullptr, call);
}

}  // namespace Engine
