#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

namespace Engine {

/// Holds the id of a live object, which a reference compares with its own. Slots are never freed, so reading one is
/// safe.
struct LifeSlot {
    static constexpr uint64_t Free = ~0ull;
    uint64_t id = Free;
};

inline constinit LifeSlot NoLife;
inline constinit LifeSlot Everlasting{0};

/// The base of Object and Counted: anything that a Ref can point to or an event can call. When it dies, every Ref
/// becomes none, but its memory stays until the end of the frame and while it is pinned, so code still running in it is
/// safe.
class Tracked {
public:
    Tracked() { ++count; }
    Tracked(const Tracked&) : Tracked() {}  // a copy gets its own identity
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked();

    /// Returns a unique id that is never reused.
    uint64_t Id() const { return id != 0 ? id : AssignId(); }
    bool IsDead() const { return dead; }

    /// Called after the declared fields were read from a file or save, or copied. It may be called more than once.
    virtual void OnFilled() {}

    /// Frees what is dead and no longer pinned: the last step of a frame.
    static void FreeTheDead();
    /// Returns the number of instances, including dead ones not yet freed. Tests use it to detect leaks.
    static int Count() { return count; }

protected:
    void Die();
    void DieAndBeFreed() {
        Die();
        FreeUnlessPinned();
    }

private:
    template<class T>
    friend class Ref;
    template<class Signature>
    friend class Handler;
    friend class Pin;
    friend class Counted;

    const LifeSlot* Slot() const { return slot != nullptr ? slot : AssignSlot(); }
    uint64_t AssignId() const;
    const LifeSlot* AssignSlot() const;
    void FreeUnlessPinned();

    static constinit int count;
    mutable LifeSlot* slot = nullptr;
    mutable uint64_t id = 0;
    mutable uint32_t pins = 0;
    bool dead = false;
    bool waitsToBeFreed = false;
};

/// Keeps an object's memory from being freed, but doesn't keep the object alive.
class Pin {
public:
    Pin() = default;
    explicit Pin(const Tracked* tracked) : target(const_cast<Tracked*>(tracked)) {
        if (target != nullptr) ++target->pins;
    }
    Pin(const Pin& other) : Pin(other.target) {}
    Pin(Pin&& other) noexcept : target(std::exchange(other.target, nullptr)) {}
    Pin& operator=(Pin other) noexcept {
        std::swap(target, other.target);
        return *this;
    }
    ~Pin() {
        if (target != nullptr && --target->pins == 0 && target->dead) target->FreeUnlessPinned();
    }

    Tracked* Get() const { return target; }

private:
    Tracked* target = nullptr;
};

}  // namespace Engine
