#pragma once

#include <utility>
#include <vector>

#include "engine/events/Event.h"

namespace Engine {

/// Holds subscriptions to any events and ends them all on Clear or on its destruction. The events may be destroyed
/// first. An ended handler isn't called again, even by a raise that is already in progress.
///
///     subscriptions.Add<&Shop::Refresh>(Clocks::OnTick, this);
///     subscriptions.Add(button->OnClick, this, [this] { Close(); });
class Subscriptions {
public:
    Subscriptions() = default;
    /// A copy starts empty, so that a copy of the owner doesn't end the original's subscriptions.
    Subscriptions(const Subscriptions&) {}
    Subscriptions& operator=(const Subscriptions&) { return *this; }
    Subscriptions(Subscriptions&& other) noexcept : entries(std::exchange(other.entries, {})) {}
    Subscriptions& operator=(Subscriptions&& other) noexcept;
    ~Subscriptions() { Clear(); }

    /// Subscribes a method. Adding the same method and object to the same event again replaces the first subscription.
    template<auto Method, class E, class T>
    void Add(E& event, T* object) {
        Remove<Method>(event, object);
        const typename E::HandlerType handler(Bind<Method>(object));
        const auto forward = [handler]<class... A>(A&&... arguments) { return handler(std::forward<A>(arguments)...); };
        entries.push_back({KeyOf<Method>(event, object), event.Add(handler.Owner(), forward)});
    }
    /// Subscribes a lambda. It also expires when `owner` dies.
    template<class E, class F>
    void Add(E& event, const Tracked* owner, F lambda) {
        entries.push_back({{}, event.Add(owner, std::move(lambda))});
    }

    /// Ends one subscription early, if it is held here.
    template<auto Method, class E, class T>
    void Remove(const E& event, T* object) {
        End(KeyOf<Method>(event, object));
    }
    void Clear();

private:
    /// Identifies a method's subscription. The addresses are only compared.
    struct Key {
        const void *event = nullptr, *method = nullptr, *object = nullptr;
        bool operator==(const Key&) const = default;
    };
    struct Entry {
        Key key;
        Token token;
    };

    template<auto Method>
    static inline char MethodIdentity;

    template<auto Method, class E, class T>
    static Key KeyOf(const E& event, T* object) {
        return {&event, &MethodIdentity<Method>, Bind<Method>(object).object};
    }
    void End(const Key& key);

    std::vector<Entry> entries;
};

}  // namespace Engine
