#pragma once

#include "engine/objects/Object.h"

namespace Engine {

/// The one owner of an object that belongs to no scene: a texture, a mesh or a copy of a material made at run time.
/// What it owns dies with it, and its memory goes at the end of the frame.
template<class T>
class Owned {
public:
    Owned() = default;
    explicit Owned(T* object) : target(object) {}
    Owned(Owned&& other) noexcept : target(std::exchange(other.target, nullptr)) {}
    template<class U>
        requires std::is_convertible_v<U*, T*>
    Owned(Owned<U>&& other) noexcept : target(other.Release()) {}
    Owned& operator=(Owned other) noexcept {
        std::swap(target, other.target);
        return *this;
    }
    ~Owned() {
        if (target != nullptr) target->DestroyNow();
    }

    T* Get() const { return target; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (target == nullptr) throw NoneError(typeid(T).name());
        return *target;
    }
    explicit operator bool() const { return target != nullptr; }
    operator Ref<T>() const { return target; }
    /// Gives the object away: the caller sees to its end.
    T* Release() { return std::exchange(target, nullptr); }

private:
    T* target = nullptr;
};

template<class T, class... Arguments>
Owned<T> MakeOwned(Arguments&&... arguments) {
    return Owned<T>(new T(std::forward<Arguments>(arguments)...));
}

}  // namespace Engine
