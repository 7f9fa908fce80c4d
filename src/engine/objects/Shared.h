/*
 * Implements shared ownership with a count stored inside the object itself. Shared raises the
 * count when it takes a target and lowers it when it is destroyed; moving hands the hold over
 * without touching the count. When the last hold goes, the object dies at once, so Refs to it
 * become none, while its memory waits for Tracked::FreeTheDead.
 */
#pragma once

#include "engine/objects/Ref.h"

namespace Engine {

/// The base of reference-counted objects such as items, jobs and conditions. The last Shared destroys the object.
class Counted : public Tracked {
public:
    Counted() = default;
    // Holders point at one particular object, so a copy starts with none, and assignment leaves
    // the count alone.
    Counted(const Counted& other) : Tracked(other) {}
    Counted& operator=(const Counted&) { return *this; }

private:
    template<class T>
    friend class Shared;

    void Hold() const { ++holders; }
    void LetGo() const {
        if (--holders > 0) return;
        const_cast<Counted*>(this)->DieAndBeFreed();
    }

    mutable uint32_t holders = 0;
};

/// A reference-counting pointer to a Counted object.
template<class T>
class Shared {
public:
    Shared() = default;
    Shared(std::nullptr_t) {}
    explicit Shared(T* object) : target(object) { Hold(); }
    Shared(const Shared& other) : target(other.target) { Hold(); }
    Shared(Shared&& other) noexcept : target(std::exchange(other.target, nullptr)) {}
    template<class U>
        requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>)
    Shared(const Shared<U>& other) : Shared(other.Get()) {}
    // The swap gives the old target to `other`, which holds it for as long as it keeps it.
    Shared& operator=(Shared&& other) noexcept {
        std::swap(target, other.target);
        return *this;
    }
    Shared& operator=(const Shared& other) {
        // The temporary holds the new target first, then receives the old one in the swap and lets
        // go of it at the end of the statement.
        if (target != other.target) *this = Shared(other);
        return *this;
    }
    ~Shared() {
        if (target != nullptr) target->LetGo();
    }

    T* Get() const { return target; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (target == nullptr) throw NoneError(typeid(T).name());
        return *target;
    }
    explicit operator bool() const { return target != nullptr; }
    operator Ref<T>() const { return target; }

    friend bool operator==(const Shared& a, const T* b) { return a.target == b; }
    template<class U>
    friend bool operator==(const Shared& a, const Shared<U>& b) {
        return a.target == b.Get();
    }

private:
    void Hold() const {
        if (target != nullptr) target->Hold();
    }

    T* target = nullptr;
};

// The count starts at 0, and the returned Shared raises it to 1.
template<class T, class... Arguments>
Shared<T> MakeShared(Arguments&&... arguments) {
    return Shared<T>(new T(std::forward<Arguments>(arguments)...));
}

}  // namespace Engine

template<class T>
struct std::hash<Engine::Shared<T>> {
    size_t operator()(const Engine::Shared<T>& shared) const noexcept { return std::hash<T*>()(shared.Get()); }
};
