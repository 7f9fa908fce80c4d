#pragma once

#include "engine/events/Handler.h"

namespace Engine {

/// A stored callable: a method (`Bind<&Shop::Close>(this)`), a free function, or a lambda with an owner (`Action(this,
/// [this] { ... })`). Actions for the same method and object compare equal. An action pins its owner's memory, so
/// calling it is always safe; an object that stores an action bound to itself must clear it when it is destroyed.
///
/// `Action<int>` takes an int; `Action<bool(int)>` also returns a bool.
template<class... Signature>
class Action {
    using Form = typename SignatureOf<Signature...>::Type;

public:
    Action() = default;
    Action(std::nullptr_t) {}
    template<auto Method, class T, class... B>
    Action(BoundMethod<Method, T, B...> method) : handler(method), pin(handler.Owner()) {}
    template<class F>
    Action(const Tracked* owner, F lambda) : handler(owner, std::move(lambda)), pin(owner) {}
    /// A lambda without captures needs no owner.
    template<class F>
        requires(std::is_empty_v<F> && !std::is_same_v<F, Action>)
    Action(F lambda) : handler(static_cast<const Tracked*>(nullptr), std::move(lambda)) {}
    /// Wraps an event's handler. Its owner must be alive, because it is pinned here.
    explicit Action(Handler<Form> living) : handler(std::move(living)), pin(handler.Owner()) {}

    explicit operator bool() const { return handler.IsSet(); }
    /// Calls the target even if its owner is dead, so that a requested callback is always delivered.
    template<class... A>
    auto operator()(A&&... arguments) const {
        const Handler<Form> held = handler;  // the call may clear the field that holds this action
        return held(std::forward<A>(arguments)...);
    }
    /// False once the owner is dead or the token ended.
    bool IsLiving() const { return handler.IsSet() && handler.IsLiving(); }
    Token MakeToken() const { return handler.MakeToken(); }
    const Handler<Form>& AsHandler() const { return handler; }

    friend bool operator==(const Action& a, const Action& b) { return a.handler == b.handler; }

private:
    Handler<Form> handler;
    Pin pin;
};

template<class F>
Action(const Tracked*, F) -> Action<>;

}  // namespace Engine
