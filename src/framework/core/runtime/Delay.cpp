/*
 * Passes calls to the main thread and makes others after a span of game time. Calls gather in a
 * locked list, which OnUpdate swaps out and runs; a timed call is a routine that ends by handing
 * its action to the same list. OnCreate makes an instance the current one, and OnDisable drops its
 * pending work.
 */
#include "core/runtime/Delay.h"

#include <atomic>
#include <memory_resource>
#include <mutex>

#include "engine/frame/Application.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

namespace {

// Holds either a function or an action, depending on the overload of Delay::Call.
struct HandedOver {
    std::function<void()> call;
    Action<> action;

    void Run() const {
        if (call) call();
        if (action.IsLiving()) action();
    }
};

// Other threads reach `calls` through HandOver, under the lock. `batch` and `keyedRoutines` have
// no lock and belong to the main thread.
struct State {
    std::mutex lock;
    std::vector<HandedOver> calls;
    std::atomic<bool> gotCalls = false;
    std::vector<HandedOver> batch;
    std::pmr::unsynchronized_pool_resource memory;  // Reused, because some calls are repeated all the time.
    std::pmr::unordered_map<OwnerKey, RoutineRef<>> keyedRoutines{&memory};
};

State& The() {
    // Never deleted, so that it can still be used while static objects are destroyed at exit.
    static auto* state = new State;
    return *state;
}

void HandOver(HandedOver call) {
    const std::scoped_lock lock(The().lock);
    The().calls.push_back(std::move(call));
    The().gotCalls = true;
}

}  // namespace

constinit StaticEvent<bool> Delay::OnPaused;
Ref<Delay> Delay::current;
constinit bool Delay::isQuitting = false, Delay::inBackground = false;

void Delay::Describe(TypeBuilder<Delay>& type) {
    type.Name("Tolvar.SDK.Delay").Base<Component>().Order(-10000).Field("delayWithCall", &Delay::delayWithCall);
}

void Delay::Reset() {
    isQuitting = inBackground = false;
    current = nullptr;
    The().calls.clear();
    The().gotCalls = false;
    The().keyedRoutines.clear();
    Defaults().clear();
}

void Delay::Call(std::function<void()> call) { HandOver({std::move(call), nullptr}); }

void Delay::Call(Action<> action) { HandOver({nullptr, std::move(action)}); }

void Delay::OnUpdate() {
    State& state = The();
    // Saves taking the lock in frames without calls.
    if (!state.gotCalls) return;
    {
        const std::scoped_lock lock(state.lock);
        // The lock is held just for the swap. A call may therefore hand over another one without a
        // deadlock; that one runs in the next frame.
        state.batch.swap(state.calls);
        state.gotCalls = false;
    }
    for (size_t i = state.batch.size(); i-- > 0;) Guard(this, [&] { state.batch[i].Run(); });
    state.batch.clear();
}

Routine<> Delay::CallAfter(Action<> action, double seconds, OwnerKey key) {
    co_await Seconds(seconds);
    // Frees the key before the action runs, so that the action can schedule itself again under it.
    if (!key.IsEmpty()) The().keyedRoutines.erase(key);
    Call(action);
}

void Delay::CallIn(Action<> action, double seconds, const OwnerKey& key) {
    if (!current) return;
    const RoutineRef<> routine = current->Start(current->CallAfter(std::move(action), seconds, key));
    if (key.IsEmpty()) return;
    // Without this the earlier routine would still make its call, and would erase the key of the
    // new one.
    CancelCallIn(key);
    The().keyedRoutines[key] = routine;
}

bool Delay::CancelCallIn(const OwnerKey& key) {
    const auto found = The().keyedRoutines.find(key);
    if (found == The().keyedRoutines.end()) return false;
    found->second.Stop();
    The().keyedRoutines.erase(found);
    return true;
}

bool Delay::GotCallIn(const OwnerKey& key) { return The().keyedRoutines.contains(key); }

void Delay::StopCoroutineNow(RoutineRef<>& routine) {
    routine.Stop();
    routine = {};
}

void Delay::SetPaused(bool paused) {
    // Losing focus and then being paused gives two notifications, but the second changes nothing
    // and raises no event.
    if (inBackground == paused) return;
    inBackground = paused;
    OnPaused.Raise(paused);
}

void Delay::OnCreate() {
    current = this;
    Application::OnFocus.Add(this, [](bool hasFocus) { SetPaused(!hasFocus); });
    Application::OnPause.Add(this, [](bool paused) { SetPaused(paused); });
    Application::OnQuit.Add<&Delay::NoteQuit>();
}

// Disabling stops the routines, and a timed call without its routine would stay pending for ever.
void Delay::OnDisable() {
    ClearQueue();
    // An instance that is no longer the current one clears just its own queue, because the rest is
    // shared.
    if (current != this) return;
    The().keyedRoutines.clear();
    const std::scoped_lock lock(The().lock);
    The().calls.clear();
    The().gotCalls = false;
    current = nullptr;
}

}  // namespace Tolvar::SDK
