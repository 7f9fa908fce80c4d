#pragma once

#include "engine/objects/Object.h"

namespace Engine {

/// The unique owner of an object outside any scene, such as a texture, mesh or material created at run time. The object
/// is destroyed with its owner and freed at the end of the frame.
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
    /// Releases ownership. The caller must destroy the object.
    T* Release() { return std::exchange(target, nullptr); }

private:
    T* target = nullptr;
};

template<class T, class... Arguments>
Owned<T> MakeOwned(Arguments&&... arguments) {
    return Owned<T>(new T(std::forward<Arguments>(arguments)...));
}

}  // namespace Engine
