#pragma once

#include <span>
#include <vector>

#include "engine/objects/Owned.h"
#include "engine/types/Type.h"

namespace Engine {

/// Performs one deep copy and maps originals to their copies. References between copied objects are redirected to the
/// copies; others are kept. Counted objects are copied once, so sharing and cycles are preserved.
class Copier {
public:
    Copier() = default;
    Copier(const Copier&) = delete;
    Copier& operator=(const Copier&) = delete;

    /// Records that references to `original` must be redirected to `copy`.
    void Note(const Tracked& original, Tracked& copy);
    /// Copies the declared fields between two objects of the same class.
    void CopyFields(const Tracked& from, Tracked& to);
    /// Copies a counted object. If its class can't be instantiated, the original is shared instead.
    Shared<Counted> Copy(Counted* original);
    Value Copy(const Value& value);
    /// Redirect points a copied reference at the copy of the object `id`, if there is one. Counted objects may be
    /// copied later, so references to them are retried in Finish.
    using PutObject = bool (*)(void* reference, Tracked* object);
    void Redirect(uint64_t id, void* reference, PutObject put, bool mayBeCounted);
    /// Completes the copy and calls OnFilled on the copied counted objects. Call it last.
    void Finish();

private:
    struct Entry {
        uint64_t id = 0;
        Tracked* copy = nullptr;
    };
    struct Late {
        uint64_t id;
        void* reference;
        PutObject put;
    };

    Entry& Slot(uint64_t id);

    Entry firstEntries[64];
    std::vector<Entry> moreEntries;
    std::span<Entry> entries = firstEntries;  // a hash table indexed by the low bits of the sequential ids
    size_t count = 0;
    std::vector<Late> late;
    std::vector<Shared<Counted>> filled;
};

/// A copy of an asset or another object that belongs to no scene, with all counted data it holds.
Owned<Object> CopyObject(const Object& original);
template<class T>
Owned<T> CopyOf(const T& original) {
    return Owned<T>(static_cast<T*>(CopyObject(original).Release()));
}

/// A copy of counted data and all it holds.
Shared<Counted> CopyCounted(Counted* original);
template<class T>
Shared<T> CopyOf(const Shared<T>& original) {
    Type::Of<T>();  // an unregistered class is described on first use
    return Shared<T>(static_cast<T*>(CopyCounted(original.Get()).Get()));
}

}  // namespace Engine
