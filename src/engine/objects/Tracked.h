#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>

namespace Engine {

/// Where references look whether their target still lives. A slot is never freed, so they may look at any time.
struct LifeSlot {
    static constexpr uint64_t Free = ~0ull;
    uint64_t id = Free;
};

inline constinit LifeSlot NoLife;
inline constinit LifeSlot Everlasting{0};

/// What a Ref can point to, an event can call and a map can hold as a key: the base of Object and Counted.
/// Dying and being freed are two moments: from its death on every Ref reads none, but the memory stays until the end
/// of the frame, and as long as something pins it, so code still running inside it is safe.
class Tracked {
public:
    Tracked() { ++count; }
    Tracked(const Tracked&) : Tracked() {}  // a copy is somebody else
    Tracked& operator=(const Tracked&) { return *this; }
    virtual ~Tracked();

    /// Never used again, also not after death.
    uint64_t Id() const { return id != 0 ? id : AssignId(); }
    bool IsDead() const { return dead; }

    /// After its declared fields were filled from a file or a save, or copied. May come again.
    virtual void OnFilled() {}

    /// Frees what is dead and no longer pinned: the last step of a frame.
    static void FreeTheDead();
    /// How many exist, the dead ones included: once a test is over, as many as before it.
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

/// Keeps the memory of an object, not its life: held by whatever will call into it later.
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
