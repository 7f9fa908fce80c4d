#pragma once

#include <coroutine>
#include <exception>
#include <optional>

#include "engine/routines/FramePool.h"
#include "engine/routines/Wait.h"

namespace Engine {

class Component;

enum class RoutineEnd { Running, Done, Failed, Stopped };

/// A running routine as its scheduler and its RoutineRefs see it.
class RoutineState : public Pending {
public:
    ~RoutineState() override;

    bool IsOver() const override { return end != RoutineEnd::Running; }
    RoutineEnd End() const { return end; }
    const std::exception_ptr& Error() const { return error; }
    /// Returns what the routine is waiting for.
    const Wait& Current() const { return wait; }
    /// Runs the routine up to its next wait. Returns false if it has ended.
    bool Resume();
    /// Stops the routine; only its destructors still run. If called from inside, it first continues to its next wait.
    void Stop();

    /// Adjusts the number of waiters. While there are any, an exception goes to them instead of the log.
    void AddWaiter(int number) { waiters += number; }

protected:
    /// Stores the result, if any, and returns the exception that ended the routine.
    virtual std::exception_ptr TakeOutcome() = 0;
    virtual bool HasResult() const = 0;

    std::coroutine_handle<> root, innermost;

private:
    friend class Routines;
    friend class RoutinePromise;

    bool TestHolds();
    void Finish(RoutineEnd how);

    Wait wait;
    uint64_t waitingSince = 0;
    double dueTime = 0;
    Ref<Component> host;
    std::exception_ptr error;
    int waiters = 0;
    RoutineEnd end = RoutineEnd::Running;
    bool running = false;
    bool stopRequested = false;
};

template<class T>
class Routine;

/// The handle of a started routine; empty if nothing was started. Awaiting it returns how the routine ended.
template<class T = void>
class RoutineRef;

/// The base of all promises. It holds the routine's object and the continuation of the awaiting routine.
class RoutinePromise {
public:
    RoutinePromise() = default;
    template<class First, class... Rest>
    explicit RoutinePromise(First& first, Rest&...) {
        if constexpr (std::is_base_of_v<Tracked, First>) self = Pin(&first);
    }

    static void* operator new(std::size_t size) { return FramePool::Take(size); }
    static void operator delete(void* memory, std::size_t size) { FramePool::GiveBack(memory, size); }

    std::suspend_always initial_suspend() noexcept { return {}; }
    void unhandled_exception() { error = std::current_exception(); }

    struct FinalStep {
        bool await_ready() noexcept { return false; }
        template<class Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> ended) noexcept {
            RoutinePromise& promise = ended.promise();
            if (!promise.caller) return std::noop_coroutine();
            promise.state->innermost = promise.caller;
            return promise.caller;
        }
        void await_resume() noexcept {}
    };
    FinalStep final_suspend() noexcept { return {}; }

    struct WaitStep {
        bool await_ready() noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) noexcept {}
        void await_resume() noexcept {}
    };
    WaitStep await_transform(const Wait& wait) {
        SetWait(wait);
        return {};
    }

    struct TestStep {
        std::function<bool()> test;
        RoutinePromise* promise;
        bool await_ready() noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) { promise->SetWait({.kind = Wait::Kind::Test, .test = &test}); }
        void await_resume() noexcept {}
    };
    TestStep await_transform(Until until) { return {std::move(until.test), this}; }

    struct PendingStep {
        RoutinePromise* promise;
        Shared<Pending> pending;
        bool await_ready() noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) { promise->SetWait(WaitFor(std::move(pending))); }
        void await_resume() noexcept {}
    };
    PendingStep await_transform(Shared<Pending> awaited) { return {this, std::move(awaited)}; }

    template<class T>
    class RoutineStep {
    public:
        RoutineStep(RoutinePromise* waiting, RoutineRef<T> other) : promise(waiting), awaited(std::move(other)) {
            if (awaited.State()) awaited.State()->AddWaiter(1);
        }
        RoutineStep(const RoutineStep&) = delete;
        RoutineStep& operator=(const RoutineStep&) = delete;
        ~RoutineStep() {
            if (awaited.State()) awaited.State()->AddWaiter(-1);
        }
        bool await_ready() noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) { promise->SetWait(WaitFor(awaited.State())); }
        auto await_resume() { return awaited.Result(); }

    private:
        RoutinePromise* promise;
        RoutineRef<T> awaited;
    };
    template<class T>
    RoutineStep<T> await_transform(RoutineRef<T> awaited) {
        return RoutineStep<T>(this, std::move(awaited));
    }

    // A routine awaited by value is a part of this one.
    template<class T>
    struct PartStep {
        RoutinePromise* promise;
        Routine<T> part;
        bool await_ready() noexcept { return false; }
        template<class Promise>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<Promise> awaiting) {
            auto handle = part.Handle();
            handle.promise().caller = awaiting;
            handle.promise().state = promise->state;
            promise->state->innermost = handle;
            return handle;
        }
        T await_resume() { return part.Handle().promise().TakeResult(); }
    };
    template<class T>
    PartStep<T> await_transform(Routine<T> part) {
        return {this, std::move(part)};
    }

    RoutineState* state = nullptr;
    std::coroutine_handle<> caller;
    std::exception_ptr error;

private:
    void SetWait(const Wait& wait);
    // Awaiting something that is already finished still takes one frame, like every wait.
    static Wait WaitFor(Shared<Pending> pending) {
        if (!pending || pending->IsOver()) return Frame();
        return {.kind = Wait::Kind::Pending, .pending = std::move(pending)};
    }

    Pin self;
};

template<class T>
class RoutinePromiseOf : public RoutinePromise {
public:
    using RoutinePromise::RoutinePromise;
    Routine<T> get_return_object();
    void return_value(T value) { result = std::move(value); }
    T TakeResult() {
        if (error) std::rethrow_exception(error);
        return std::move(*result);
    }

    std::optional<T> result;
};

template<>
class RoutinePromiseOf<void> : public RoutinePromise {
public:
    using RoutinePromise::RoutinePromise;
    Routine<void> get_return_object();
    void return_void() {}
    void TakeResult() const {
        if (error) std::rethrow_exception(error);
    }
};

/// A function that runs across frames, waiting with co_await. A free function or a method of an Object or Counted,
/// with its arguments by value; nothing of it runs until it is started on a component or awaited by another.
template<class T = void>
class [[nodiscard]] Routine {
public:
    using promise_type = RoutinePromiseOf<T>;

    explicit Routine(std::coroutine_handle<promise_type> created) : handle(created) {}
    Routine(Routine&& other) noexcept : handle(std::exchange(other.handle, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle, other.handle);
        return *this;
    }
    ~Routine() {
        if (handle) handle.destroy();
    }

    std::coroutine_handle<promise_type> Handle() const { return handle; }
    std::coroutine_handle<promise_type> Release() { return std::exchange(handle, nullptr); }

private:
    std::coroutine_handle<promise_type> handle;
};

template<class T>
Routine<T> RoutinePromiseOf<T>::get_return_object() {
    return Routine<T>(std::coroutine_handle<RoutinePromiseOf>::from_promise(*this));
}
inline Routine<void> RoutinePromiseOf<void>::get_return_object() {
    return Routine<void>(std::coroutine_handle<RoutinePromiseOf>::from_promise(*this));
}

template<class T>
class RoutineStateOf final : public RoutineState {
public:
    explicit RoutineStateOf(Routine<T> routine) {
        const auto handle = routine.Release();
        handle.promise().state = this;
        root = innermost = handle;
    }

    static void* operator new(std::size_t size) { return FramePool::Take(size); }
    static void operator delete(void* memory, std::size_t size) { FramePool::GiveBack(memory, size); }

    std::conditional_t<std::is_void_v<T>, std::nullptr_t, std::optional<T>> result{};

private:
    std::exception_ptr TakeOutcome() override {
        auto& promise = std::coroutine_handle<RoutinePromiseOf<T>>::from_address(root.address()).promise();
        if constexpr (!std::is_void_v<T>) result = std::move(promise.result);
        return promise.error;
    }
    bool HasResult() const override { return !std::is_void_v<T>; }
};

template<>
class RoutineRef<void> {
public:
    RoutineRef() = default;
    explicit RoutineRef(Shared<RoutineState> started) : state(std::move(started)) {}

    bool IsRunning() const { return state && !state->IsOver(); }
    /// An empty handle counts as done.
    RoutineEnd End() const { return state ? state->End() : RoutineEnd::Done; }
    /// Stops the routine. Does nothing if it has ended or never started.
    void Stop() const {
        if (state) state->Stop();
    }
    /// Returns the value that awaiting the handle yields.
    RoutineEnd Result() const { return End(); }
    const Shared<RoutineState>& State() const { return state; }
    friend bool operator==(const RoutineRef& a, const RoutineRef& b) { return a.state == b.state; }

private:
    Shared<RoutineState> state;
};

/// The handle of a routine with a result.
template<class T>
class RoutineRef : public RoutineRef<void> {
public:
    RoutineRef() = default;
    explicit RoutineRef(Shared<RoutineStateOf<T>> started) : RoutineRef<void>(started) {}

    /// Returns the result, or nothing if the routine was stopped or is still running. Rethrows if it failed.
    std::optional<T> Result() const {
        if (!State()) return std::nullopt;
        if (State()->Error()) std::rethrow_exception(State()->Error());
        return static_cast<RoutineStateOf<T>&>(*State()).result;
    }
};

template<class T>
RoutineRef(Shared<RoutineStateOf<T>>) -> RoutineRef<T>;

}  // namespace Engine

/// Rejects routines that would dangle: those with reference parameters, and lambdas, whose captures die too early.
template<class T, class... A>
struct std::coroutine_traits<Engine::Routine<T>, A...> {
    template<class First, class... Rest>
    static consteval bool OnlyValues() {
        return (!std::is_reference_v<First> || std::is_base_of_v<Engine::Tracked, std::remove_cvref_t<First>>) &&
               (!std::is_reference_v<Rest> && ...);
    }
    template<class... None>
        requires(sizeof...(None) == 0)
    static consteval bool OnlyValues() {
        return true;
    }
    static_assert(OnlyValues<A...>(), "a routine is a function or a method of an Object, with its arguments by value");

    using promise_type = typename Engine::Routine<T>::promise_type;
};
