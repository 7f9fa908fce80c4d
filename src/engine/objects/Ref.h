#pragma once

#include <cstddef>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>

#include "engine/objects/Tracked.h"

namespace Engine {

/// Thrown when code reaches through an empty or dead reference: one step fails, the game goes on.
class NoneError : public std::logic_error {
public:
    explicit NoneError(const char* typeName);
};

/// Points to an object that somebody else owns, and reads none once that has died. Works for a class, a base or an
/// interface. Compares and hashes by identity alone, also after death: an entry under a dead key can be found, and a
/// new object never matches an old key.
template<class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) {
        if (object == nullptr) return;
        const Tracked* tracked = AsTracked(object);
        target = object;
        slot = tracked->Slot();
        id = tracked->Id();
    }
    template<class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Ref(const Ref<U>& other) : target(other.Get()), slot(other.slot), id(other.id) {}

    /// Null when empty or dead. Good inside one call only: keep the Ref, not the pointer.
    T* Get() const { return *this ? target : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!*this) throw NoneError(typeid(T).name());
        return *target;
    }
    explicit operator bool() const { return slot->id == id; }

    uint64_t Id() const { return id; }

    friend bool operator==(const Ref& ref, std::nullptr_t) { return !ref; }
    template<class U>
    friend bool operator==(const Ref& a, const Ref<U>& b) {
        return a.id == b.Id();
    }
    friend bool operator==(const Ref& a, const T* b) { return b == nullptr ? !a : a.id == AsTracked(b)->Id(); }

private:
    template<class U>
    friend class Ref;

    static const Tracked* AsTracked(const T* object) {
        if constexpr (std::is_base_of_v<Tracked, T>) {
            return object;
        } else {
            return dynamic_cast<const Tracked*>(object);
        }
    }

    T* target = nullptr;
    const LifeSlot* slot = &NoLife;
    uint64_t id = 0;
};

}  // namespace Engine

template<class T>
struct std::hash<Engine::Ref<T>> {
    size_t operator()(const Engine::Ref<T>& ref) const noexcept { return std::hash<uint64_t>()(ref.Id()); }
};
