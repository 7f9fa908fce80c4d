#pragma once

#include <span>
#include <vector>

#include "engine/objects/Owned.h"
#include "engine/types/Type.h"

namespace Engine {

/// One act of copying: it knows what became of what. References among the copied point to the copies, all others stay.
/// Counted data are copied along with their first holder; what was one stays one, also in a ring.
class Copier {
public:
    Copier() = default;
    Copier(const Copier&) = delete;
    Copier& operator=(const Copier&) = delete;

    /// From here on, references to the original become references to the copy.
    void Note(const Tracked& original, Tracked& copy);
    /// The declared fields of two objects of one class.
    void CopyFields(const Tracked& from, Tracked& to);
    /// Shared as it is when its class can't be made.
    Shared<Counted> Copy(Counted* original);
    Value Copy(const Value& value);
    /// For a copied reference to the object with this id: gets the copy of that, if there is one. Counted data may
    /// still be copied later, so these are looked for again at the end.
    using PutObject = bool (*)(void* reference, Tracked* object);
    void Redirect(uint64_t id, void* reference, PutObject put, bool mayBeCounted);
    /// To be called when all is copied: tells the counted copies that their fields are filled.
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
    std::span<Entry> entries = firstEntries;  // a hash table: ids follow each other, so their last bits differ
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
    Type::Of<T>();  // a class that isn't on the lists is described at its first use
    return Shared<T>(static_cast<T*>(CopyCounted(original.Get()).Get()));
}

}  // namespace Engine
