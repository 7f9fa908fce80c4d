#pragma once

#include "engine/events/Handler.h"

namespace Engine {

/// A stored callable: a method of an object (`Bind<&Shop::Close>(this)`), a free function, or a lambda with its owner
/// (`Action(this, [this] { ... })`). A value that compares equal to another for the same method of the same object.
/// It pins its owner, so calling it is always safe; an object that keeps an action of its own in a field empties it
/// when it is destroyed.
///
/// `Action<int>` takes an int, `Action<bool(int)>` answers too.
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
    /// What an event hands out: the owner lives, so it can be pinned now.
    explicit Action(Handler<Form> living) : handler(std::move(living)), pin(handler.Owner()) {}

    explicit operator bool() const { return handler.IsSet(); }
    /// Calls also when the owner is dead: an answer that was asked for still comes.
    template<class... A>
    auto operator()(A&&... arguments) const {
        const Handler<Form> held = handler;  // it may empty the very field that it stands in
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
