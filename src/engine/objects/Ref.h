#pragma once

#include <cstddef>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <typeinfo>

#include "engine/objects/Tracked.h"

namespace Engine {

/// Thrown when an empty or dead reference is dereferenced. The current step fails and the game continues.
class NoneError : public std::logic_error {
public:
    explicit NoneError(const char* typeName);
};

/// A non-owning pointer that becomes none when its target dies. T may be a class, a base or an interface. It compares
/// and hashes by identity, even after the target's death, so an entry under a dead key can still be found and a new
/// object never matches an old key.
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

    /// Returns null if the reference is empty or dead. Don't keep the pointer beyond the current call; store the Ref.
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
