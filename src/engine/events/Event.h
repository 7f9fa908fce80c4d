#pragma once

#include <exception>
#include <string>
#include <vector>

#include "engine/events/Action.h"

namespace Engine {

/// The text of an exception, for logs and reports.
std::string Describe(const std::exception_ptr& error);

namespace Detail {

template<class Signature>
class EventCore;

/// The part that all events share: the list of handlers, copied on a change only while somebody walks it.
template<class R, class... A>
class EventCore<R(A...)> {
public:
    using HandlerType = Handler<R(A...)>;
    using ActionType = std::conditional_t<std::is_void_v<R>, Action<A...>, Action<R(A...)>>;

    constexpr EventCore() = default;
    EventCore(const EventCore&) {}  // who listens to one event doesn't listen to its copy
    EventCore& operator=(const EventCore&) { return *this; }
    ~EventCore() { LetGo(list); }

    /// Last in the list, also when it is there already: "remove, then add" leaves one.
    template<auto Method, class T, class... B>
    void Add(T* object, B... first) {
        Append(HandlerType(Bind<Method>(object, std::move(first)...)));
    }
    template<auto Function>
    void Add() {
        Append(HandlerType(Bind<Function>()));
    }
    /// A lambda lives as long as its owner, or until its token ends it.
    template<class F>
    Token Add(const Tracked* owner, F lambda) {
        return Append(HandlerType(owner, std::move(lambda)));
    }
    Token Add(const ActionType& action) { return action ? Append(action.AsHandler()) : Token(); }

    /// Takes the last equal one out; harmless when there is none.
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

    /// Whether nobody living listens.
    bool IsEmpty() const {
        if (list == nullptr) return true;
        for (const HandlerType& handler : list->handlers) {
            if (handler.IsLiving()) return false;
        }
        return true;
    }
    explicit operator bool() const { return !IsEmpty(); }

    /// The living handlers as they are now, to call later.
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

/// Tells whoever listens. `Event<double>` hands a number over; everybody may add a handler, and dead ones drop out.
template<class... A>
class Event : public Detail::EventCore<void(A...)> {
public:
    /// In order of subscription. A handler that throws ends it, and the raiser gets the exception.
    void Raise(Pass<A>... arguments) const {
        this->Walk([&](const auto& handler) { handler(arguments...); });
    }
    /// Every handler by itself: one that throws doesn't stop the others. The joined texts of what was thrown, empty
    /// when all went well.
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
    /// Raises, then forgets all handlers, those added meanwhile too.
    void RaiseOnce(Pass<A>... arguments) {
        Raise(arguments...);
        this->Clear();
    }
};

/// Asks whoever listens: `Event<bool(Item&)>` is a veto or a permission.
template<class R, class... A>
class Event<R(A...)> : public Detail::EventCore<R(A...)> {
public:
    /// Whether all agree. Every handler is asked, for it may act on being asked.
    bool All(Pass<A>... arguments) const
        requires std::is_same_v<R, bool>
    {
        return AllOr(false, arguments...);
    }
    /// The same, with the answer that counts when nobody listens.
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
    /// Whether one agrees. Every handler is asked.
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
    /// Asks until one says no; true when nobody did.
    bool FirstNo(Pass<A>... arguments) const
        requires std::is_same_v<R, bool>
    {
        bool agreed = true;
        this->Walk([&](const auto& handler) { agreed = agreed && handler(arguments...); });
        return agreed;
    }
    /// The answer of the last handler, or the one given when nobody listens.
    R Last(R answerOfNobody, Pass<A>... arguments) const {
        this->Walk([&](const auto& handler) { answerOfNobody = handler(arguments...); });
        return answerOfNobody;
    }
    /// Hands the answers over one by one.
    template<class F>
    void Each(F&& take, Pass<A>... arguments) const {
        this->Walk([&](const auto& handler) { take(handler(arguments...)); });
    }
};

/// Events that belong to a class and not to an object. They outlive a game, so the engine clears those that were used
/// when it stops: the next game, or the next test, starts with none listening.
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
