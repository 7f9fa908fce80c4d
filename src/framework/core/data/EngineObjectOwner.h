#pragma once

#include "core/Core.h"
#include "engine/objects/Owned.h"
#include "engine/objects/Shared.h"

namespace Tolvar::SDK {

/// Shared ownership of an object created at run time, such as a texture. It is destroyed at the end of the frame in
/// which the last holder lets go.
template<class T>
class EngineObjectOwner final : public Counted {
public:
    explicit EngineObjectOwner(Owned<T> owned = {}) : object(std::move(owned)) {}

    Ref<T> Get() const { return object; }
    /// Destroys the current object and owns `owned` instead.
    void Set(Owned<T> owned) { object = std::move(owned); }
    /// Destroys the object now, even if others still hold this owner.
    void Dispose() { object = {}; }

private:
    Owned<T> object;
};

/// A cache's handle to an EngineObjectOwner. It finds the object for as long as other code holds the owner.
template<class T>
class WeakEngineObject {
public:
    using Owner = Shared<EngineObjectOwner<T>>;

    Owner Get() const { return Owner(owner.Get()); }
    bool Exists() const { return static_cast<bool>(owner); }
    explicit operator bool() const { return Exists(); }

    void Set(const Owner& newOwner) { owner = newOwner.Get(); }
    /// Gives the object to the living owner, or to a new one. The caller must hold the result to keep the object.
    [[nodiscard]] Owner Set(Owned<T> object) {
        const Owner holder = owner ? Get() : MakeShared<EngineObjectOwner<T>>();
        holder->Set(std::move(object));
        Set(holder);
        return holder;
    }
    void Dispose() {
        if (owner) owner->Dispose();
    }

    friend bool operator==(const WeakEngineObject& a, const WeakEngineObject& b) {
        return a.owner.Get() == b.owner.Get();
    }

private:
    Ref<EngineObjectOwner<T>> owner;
};

}  // namespace Tolvar::SDK
