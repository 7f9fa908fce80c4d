#pragma once

#include <concepts>
#include <functional>
#include <tuple>
#include <type_traits>
#include <typeinfo>

#include "engine/objects/Tracked.h"

namespace Engine {

/// The parameter type used for handlers: scalars and references as they are, everything else by const reference.
template<class A>
using Pass = std::conditional_t<std::is_reference_v<A> || std::is_scalar_v<A>, A, const A&>;

/// The stored lambda or bound argument, shared by all copies of a handler.
class HandlerState {
public:
    HandlerState() = default;
    HandlerState(const HandlerState&) = delete;
    HandlerState& operator=(const HandlerState&) = delete;
    virtual ~HandlerState() = default;
    virtual bool Equals(const HandlerState& other) const { return this == &other; }

    int holders = 0;
    bool ended = false;
};

/// A counted reference to a HandlerState. The count isn't atomic, so it is for the main thread only.
class StateHold {
public:
    StateHold() = default;
    explicit StateHold(HandlerState* held) : state(held) {
        if (state != nullptr) ++state->holders;
    }
    StateHold(const StateHold& other) : StateHold(other.state) {}
    StateHold(StateHold&& other) noexcept : state(std::exchange(other.state, nullptr)) {}
    StateHold& operator=(StateHold other) noexcept {
        std::swap(state, other.state);
        return *this;
    }
    ~StateHold() {
        if (state != nullptr && --state->holders == 0) delete state;
    }
    HandlerState* Get() const { return state; }

private:
    HandlerState* state = nullptr;
};

/// Cancels the subscription of a lambda. Ending it twice is harmless.
class Token {
public:
    Token() = default;
    explicit Token(StateHold held) : state(std::move(held)) {}

    void End() {
        if (state.Get() != nullptr) state.Get()->ended = true;
        state = {};
    }
    explicit operator bool() const { return state.Get() != nullptr && !state.Get()->ended; }

private:
    StateHold state;
};

/// The result of Bind: a method, its object and an optional first argument.
template<auto Method, class T, class... B>
struct BoundMethod {
    T* object;
    std::tuple<B...> first;
};

namespace Detail {

template<class Method>
struct OwnerOfMethod;
template<class C, class M>
struct OwnerOfMethod<M C::*> {
    using Type = C;
};

}  // namespace Detail

/// The class that declares the method, so that binding through a subclass and through the base gives equal handlers.
template<auto Method, class T>
using TargetOf = std::conditional_t<std::is_const_v<T>, const typename Detail::OwnerOfMethod<decltype(Method)>::Type,
                                    typename Detail::OwnerOfMethod<decltype(Method)>::Type>;

/// Names a method of an object, or a free function, wherever an Action is asked for: Bind<&Shop::Close>(this).
template<auto Method, class T, class... B>
    requires(sizeof...(B) <= 1)
BoundMethod<Method, TargetOf<Method, T>, B...> Bind(T* object, B... first) {
    return {object, {std::move(first)...}};
}
template<auto Function>
BoundMethod<Function, void> Bind() {
    return {nullptr, {}};
}

template<class Signature>
class Handler;

/// A callable as an event stores it. It doesn't pin its owner and expires when the owner dies. Use Action to store
/// callables elsewhere.
template<class R, class... A>
class Handler<R(A...)> {
public:
    Handler() = default;

    template<auto Method, class T, class... B>
    Handler(BoundMethod<Method, T, B...> method) : Handler(OwnerOf(method.object)) {
        target = const_cast<void*>(static_cast<const void*>(method.object));
        if constexpr (sizeof...(B) == 1) {
            state = StateHold(new Kept<B...>(std::get<0>(std::move(method.first))));
        }
        call = CodeOf<BoundMethod<Method, T, B...>>();
    }
    /// The lambda expires with its owner. Only a lambda without captures may have no owner.
    template<class F>
    Handler(const Tracked* owner, F lambda) : Handler(owner) {
        state = StateHold(new Kept<F>(std::move(lambda)));
        call = CodeOf<F>();
    }

    bool IsSet() const { return call != nullptr; }
    /// Returns whether the owner is alive and the token hasn't been ended.
    bool IsLiving() const { return slot->id == ownerId && (state.Get() == nullptr || !state.Get()->ended); }
    R operator()(Pass<A>... arguments) const { return call->run(*this, static_cast<Pass<A>>(arguments)...); }

    /// Handlers are equal if method, object and bound argument are. A lambda equals only its own copies.
    friend bool operator==(const Handler& a, const Handler& b) {
        if (a.call != b.call || a.ownerId != b.ownerId || a.target != b.target) return false;
        return a.state.Get() == b.state.Get() || (a.state.Get() != nullptr && a.state.Get()->Equals(*b.state.Get()));
    }

    Token MakeToken() const { return Token(state); }
    /// Returns the owner, or null for a free function. Valid only while IsLiving.
    const Tracked* Owner() const { return owner; }

private:
    // There is one per method or lambda, identified by its address. It is a variable because linkers merge identical
    // functions.
    struct Callable {
        R (*run)(const Handler&, Pass<A>...);
    };

    template<class T>
    struct Kept final : HandlerState {
        explicit Kept(T keptValue) : value(std::move(keptValue)) {}
        bool Equals(const HandlerState& other) const override {
            if constexpr (std::equality_comparable<T>) return value == static_cast<const Kept&>(other).value;
            return this == &other;
        }
        T value;
    };

    // Returns the callable that a handler stands for.
    template<class What>
    struct Target;
    template<auto Method, class T>
    struct Target<BoundMethod<Method, T>> {
        static auto Of(const Handler& self) { return std::bind_front(Method, static_cast<T*>(self.target)); }
    };
    template<auto Function>
    struct Target<BoundMethod<Function, void>> {
        static auto Of(const Handler&) { return Function; }
    };
    template<auto Method, class T, class B>
    struct Target<BoundMethod<Method, T, B>> {
        static auto Of(const Handler& self) {
            const B& first = static_cast<const Kept<B>*>(self.state.Get())->value;
            return [object = static_cast<T*>(self.target), &first]<class... C>(
                       C&&... given) -> decltype(std::invoke(Method, object, first, std::forward<C>(given)...)) {
                return std::invoke(Method, object, first, std::forward<C>(given)...);
            };
        }
    };
    template<class F>
    struct Target {
        static F& Of(const Handler& self) { return static_cast<Kept<F>*>(self.state.Get())->value; }
    };

    // Returns how many of the event's arguments F takes, or -1. A handler may leave out the last ones.
    template<class F, size_t... I>
    static constexpr int CountTaken(std::index_sequence<I...>) {
        if constexpr (std::is_invocable_v<F, std::tuple_element_t<I, std::tuple<Pass<A>...>>...>) {
            return sizeof...(I);
        } else if constexpr (sizeof...(I) > 0) {
            return CountTaken<F>(std::make_index_sequence<sizeof...(I) - 1>());
        } else {
            return -1;
        }
    }

    template<class What>
    static constexpr int Taken =
        CountTaken<decltype(Target<What>::Of(std::declval<const Handler&>()))>(std::index_sequence_for<A...>());

    template<class What>
    static R Run(const Handler& self, Pass<A>... arguments) {
        std::tuple<Pass<A>&&...> all(static_cast<Pass<A>&&>(arguments)...);
        return [&]<size_t... I>(std::index_sequence<I...>) {
            return static_cast<R>(Target<What>::Of(self)(std::get<I>(std::move(all))...));
        }(std::make_index_sequence<Taken<What>>());
    }
    template<class What>
    static inline Callable Code{&Run<What>};

    template<class What>
    static const Callable* CodeOf() {
        constexpr bool Fits = Taken<What> >= 0;
        static_assert(Fits, "the handler takes other arguments than the event gives");
        if constexpr (Fits) return &Code<What>;
        return nullptr;
    }

    explicit Handler(const Tracked* handlerOwner) : owner(handlerOwner) {
        if (owner == nullptr) return;
        slot = owner->Slot();
        ownerId = owner->Id();
    }

    template<class T>
    static const Tracked* OwnerOf(const T* object) {
        if constexpr (std::is_void_v<T>) {
            return nullptr;
        } else if constexpr (std::is_base_of_v<Tracked, T>) {
            return object;
        } else {
            return dynamic_cast<const Tracked*>(object);
        }
    }

    const LifeSlot* slot = &Everlasting;
    uint64_t ownerId = 0;
    const Tracked* owner = nullptr;  // valid only while the owner is alive or pinned
    void* target = nullptr;
    const Callable* call = nullptr;
    StateHold state;
};

/// `void(A...)` for a list of arguments, and a function type as it is.
template<class... A>
struct SignatureOf {
    using Type = void(A...);
};
template<class R, class... A>
struct SignatureOf<R(A...)> {
    using Type = R(A...);
};

}  // namespace Engine
