#pragma once

#include <exception>
#include <string>
#include <string_view>
#include <vector>

#include "engine/events/Action.h"

namespace Engine {

/// The text of an exception, for logs and reports.
std::string Describe(const std::exception_ptr& error);

namespace Detail {

void LogHandlerErrors(std::string_view prefix, const std::string& errors);

template<class Signature>
class EventCore;

/// The base of all events. The handler list is copied on write only while it is being iterated.
template<class R, class... A>
class EventCore<R(A...)> {
public:
    using HandlerType = Handler<R(A...)>;
    using ActionType = std::conditional_t<std::is_void_v<R>, Action<A...>, Action<R(A...)>>;

    constexpr EventCore() = default;
    EventCore(const EventCore&) {}  // a copied event starts without listeners
    EventCore& operator=(const EventCore&) { return *this; }
    ~EventCore() { LetGo(list); }

    /// Appends a handler, even if it is already subscribed. Call Remove first to avoid duplicates.
    template<auto Method, class T, class... B>
    void Add(T* object, B... first) {
        Append(HandlerType(Bind<Method>(object, std::move(first)...)));
    }
    template<auto Function>
    void Add() {
        Append(HandlerType(Bind<Function>()));
    }
    /// Subscribes a lambda until its owner dies or the returned token is ended.
    template<class F>
    Token Add(const Tracked* owner, F lambda) {
        return Append(HandlerType(owner, std::move(lambda)));
    }
    Token Add(const ActionType& action) { return action ? Append(action.AsHandler()) : Token(); }

    /// Removes the last matching handler, if there is one.
    template<auto Method, class T, class... B>
    void Remove(T* object, B... first) {
        Remove(HandlerType(Bind<Method>(object, std::move(first)...)));
    }
    template<auto Function>
    void Remove() {
        Remove(HandlerType(Bind<Function>()));
    }
    void Remove(const ActionType& action) { Remove(action.AsHandler()); }

    void Clear() { LetGo(std::exchange(list, nullptr)); }

    /// Returns whether the event has no live handlers.
    bool IsEmpty() const {
        if (list == nullptr) return true;
        for (const HandlerType& handler : list->handlers) {
            if (handler.IsLiving()) return false;
        }
        return true;
    }
    explicit operator bool() const { return !IsEmpty(); }

    /// Returns a copy of the live handlers, to be called later.
    std::vector<ActionType> Take() const {
        std::vector<ActionType> taken;
        Walk([&](const HandlerType& handler) { taken.emplace_back(handler); });
        return taken;
    }

protected:
    struct List {
        int holders = 1;
        std::vector<HandlerType> handlers;
    };

    // Holds the list as it is now: handlers may add, remove, raise again or destroy the event.
    class Snapshot {
    public:
        explicit Snapshot(List* taken) : list(taken) { ++list->holders; }
        Snapshot(const Snapshot&) = delete;
        Snapshot& operator=(const Snapshot&) = delete;
        ~Snapshot() { LetGo(list); }

        const HandlerType* begin() const { return list->handlers.data(); }
        const HandlerType* end() const { return begin() + list->handlers.size(); }

    private:
        List* list;
    };

    template<class F>
    void Walk(F&& visit) const {
        if (list == nullptr) return;
        const Snapshot snapshot(list);
        for (const HandlerType& handler : snapshot) {
            if (handler.IsLiving()) visit(handler);
        }
    }

    Token Append(HandlerType handler) {
        MakeOwnList();
        auto& handlers = list->handlers;
        if (handlers.size() == handlers.capacity()) {
            std::erase_if(handlers, [](const HandlerType& old) { return !old.IsLiving(); });
        }
        handlers.push_back(std::move(handler));
        return handlers.back().MakeToken();
    }

private:
    void Remove(const HandlerType& handler) {
        if (list == nullptr) return;
        for (size_t i = list->handlers.size(); i-- > 0;) {
            if (!(list->handlers[i] == handler)) continue;
            MakeOwnList();
            list->handlers.erase(list->handlers.begin() + static_cast<std::ptrdiff_t>(i));
            return;
        }
    }

    void MakeOwnList() {
        if (list == nullptr) {
            list = new List;
        } else if (list->holders > 1) {
            auto* copy = new List{1, list->handlers};
            LetGo(std::exchange(list, copy));
        }
    }

    static void LetGo(List* list) {
        if (list != nullptr && --list->holders == 0) delete list;
    }

    List* list = nullptr;
};

}  // namespace Detail

/// A multicast event. `Event<double>` passes a number to each handler. Handlers of dead owners are dropped.
template<class... A>
class Event : public Detail::EventCore<void(A...)> {
public:
    /// Calls the handlers in order of subscription. An exception skips the remaining ones and reaches the caller.
    void Raise(Pass<A>... arguments) const {
        this->Walk([&](const auto& handler) { handler(arguments...); });
    }
    /// Calls every handler, even if some throw. Returns the joined exception messages, or an empty string.
    std::string TryExecute(Pass<A>... arguments) const {
        std::string errors;
        this->Walk([&](const auto& handler) {
            try {
                handler(arguments...);
            } catch (...) {
                if (!errors.empty()) errors += '\n';
                errors += Describe(std::current_exception());
            }
        });
        return errors;
    }
    /// Calls every handler, even if some throw, and logs their exception messages as one error after `prefix`.
    void RaiseAndLog(std::string_view prefix, Pass<A>... arguments) const {
        Detail::LogHandlerErrors(prefix, TryExecute(arguments...));
    }
    /// Raises the event, then removes all handlers, including those added during the raise.
    void RaiseOnce(Pass<A>... arguments) {
        Raise(arguments...);
        this->Clear();
    }
};

/// An event whose handlers return a value. `Event<bool(Item&)>`, for example, serves as a veto or a permission.
template<class R, class... A>
class Event<R(A...)> : public Detail::EventCore<R(A...)> {
public:
    /// Returns whether all handlers return true. All of them are called, because they may have side effects.
    bool All(Pass<A>... arguments) const
        requires std::is_same_v<R, bool>
    {
        return AllOr(false, arguments...);
    }
    /// Like All, but returns `answerOfNobody` if there are no handlers.
    bool AllOr(bool answerOfNobody, Pass<A>... arguments) const
        requires std::is_same_v<R, bool>
    {
        bool asked = false, all = true;
        this->Walk([&](const auto& handler) {
            asked = true;
            if (!handler(arguments...)) all = false;
        });
        return asked ? all : answerOfNobody;
    }
    /// Returns whether any handler returns true. All of them are called.
    bool Any(Pass<A>... arguments) const
        requires std::is_same_v<R, bool>
    {
        return AnyOr(false, arguments...);
    }
    bool AnyOr(bool answerOfNobody, Pass<A>... arguments) const
        requires std::is_same_v<R, bool>
    {
        bool asked = false, any = false;
        this->Walk([&](const auto& handler) {
            asked = true;
            if (handler(arguments...)) any = true;
        });
        return asked ? any : answerOfNobody;
    }
    /// Calls handlers until one returns false. Returns true if none did.
    bool FirstNo(Pass<A>... arguments) const
        requires std::is_same_v<R, bool>
    {
        bool agreed = true;
        this->Walk([&](const auto& handler) { agreed = agreed && handler(arguments...); });
        return agreed;
    }
    /// Returns the result of the last handler, or `answerOfNobody` if there are none.
    R Last(R answerOfNobody, Pass<A>... arguments) const {
        this->Walk([&](const auto& handler) { answerOfNobody = handler(arguments...); });
        return answerOfNobody;
    }
    /// Passes each handler's result to `take`.
    template<class F>
    void Each(F&& take, Pass<A>... arguments) const {
        this->Walk([&](const auto& handler) { take(handler(arguments...)); });
    }
};

/// Tracks the static events in use, so that the engine can clear them when it stops. The next game or test then starts
/// without listeners.
class StaticEventLink {
public:
    static void ClearAll();

protected:
    constexpr StaticEventLink() = default;
    ~StaticEventLink() = default;
    void Link();
    virtual void Forget() = 0;

private:
    StaticEventLink* next = nullptr;
    bool linked = false;
};

template<class... A>
class StaticEvent final : public Event<A...>, private StaticEventLink {
public:
    constexpr StaticEvent() = default;

    template<auto... Method, class... B>
    auto Add(B... arguments) {
        Link();
        if constexpr (sizeof...(Method) == 0) {
            return Event<A...>::Add(std::move(arguments)...);
        } else {
            return Event<A...>::template Add<Method...>(std::move(arguments)...);
        }
    }

private:
    void Forget() override { this->Clear(); }
};

}  // namespace Engine
