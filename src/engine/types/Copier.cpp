/*
 * Copies graphs of objects through their described fields. A hash table maps the id of each noted
 * original to its copy; Copy looks there first, so an object reached twice yields one copy and
 * cycles end. References to objects that may be copied later are collected and settled in Finish.
 */
#include "engine/types/Copier.h"

#include <stdexcept>

#include "engine/log/Log.h"
#include "engine/types/Type.h"
#include "engine/values/ValueList.h"
#include "engine/values/ValueMap.h"

namespace Engine {

void Copier::Note(const Tracked& original, Tracked& copy) {
    // Keeps the table at most half full, so that the search in Slot always meets a free entry. The
    // 33rd object doubles 64 entries to 128; Slot's mask needs a power of two.
    if (2 * ++count > entries.size()) {
        std::vector<Entry> larger(entries.size() * 2);
        // From here on Slot works on the larger table. The old entries stay alive until the loop
        // is done, and moving the vector afterwards keeps its storage, so the span remains valid.
        const std::span<Entry> old = std::exchange(entries, larger);
        for (const Entry& entry : old) {
            if (entry.id != 0) Slot(entry.id) = entry;
        }
        moreEntries = std::move(larger);
    }
    Slot(original.Id()) = {original.Id(), &copy};
}

// Where the id stands, or the free entry where it belongs.
Copier::Entry& Copier::Slot(uint64_t id) {
    const size_t mask = entries.size() - 1;
    // In a table of 64, ids 5 and 69 both start at slot 5, and the later one moves on to slot 6.
    size_t slot = id & mask;
    while (entries[slot].id != id && entries[slot].id != 0) slot = (slot + 1) & mask;
    return entries[slot];
}

void Copier::CopyFields(const Tracked& from, Tracked& to) {
    // The fields are described for one class and applied to both objects as raw memory, so a
    // different class would be misread.
    if (typeid(from) != typeid(to)) throw std::invalid_argument("Only objects of one class can be copied over");
    Field::CopyAll(Type::Of(from).Fields(), &to, &from, *this);
}

Shared<Counted> Copier::Copy(Counted* original) {
    if (original == nullptr) return {};
    if (Tracked* copied = Slot(original->Id()).copy) return Shared<Counted>(static_cast<Counted*>(copied));
    // Record the copy before filling it, because its contents may refer back to it.
    if (const auto* map = dynamic_cast<ValueMap*>(original)) {
        auto copy = MakeShared<ValueMap>();
        Note(*original, *copy);
        for (const auto& [name, value] : *map) copy->Set(name, Copy(value));
        return copy;
    }
    if (const auto* list = dynamic_cast<ValueList*>(original)) {
        auto copy = MakeShared<ValueList>();
        Note(*original, *copy);
        for (const Value& value : *list) copy->push_back(Copy(value));
        return copy;
    }
    Shared<Counted> copy = Type::Of(*original).MakeCounted();
    if (!copy) return Shared<Counted>(original);
    Note(*original, *copy);
    // Added before its fields are copied, so a holder precedes the nested objects that are first
    // reached through it. Finish relies on this order.
    filled.push_back(copy);
    CopyFields(*original, *copy);
    return copy;
}

Value Copier::Copy(const Value& value) {
    if (value.GetKind() >= Value::Kind::Shared) return Value(Copy(value.shared.Get()).Get(), value.kind);
    if (value.GetKind() == Value::Kind::Reference) {
        if (Tracked* copy = Slot(value.reference->Id()).copy) return Ref(copy);
    }
    return value;
}

void Copier::Redirect(uint64_t id, void* reference, PutObject put, bool mayBeCounted) {
    if (Tracked* copy = Slot(id).copy) {
        put(reference, copy);
    } else if (mayBeCounted) {
        // Stores the address of the reference itself, which must therefore stay in place until
        // Finish.
        late.push_back({id, reference, put});
    }
}

void Copier::Finish() {
    // Passing false keeps this second try from adding to the list while the loop walks it.
    for (const Late& entry : late) Redirect(entry.id, entry.reference, entry.put, false);
    // Notify in reverse order, so that nested objects come before their holders.
    for (size_t i = filled.size(); i-- > 0;) {
        Guard(nullptr, [&] { filled[i]->OnFilled(); });
    }
}

Owned<Object> CopyObject(const Object& original) {
    Owned<Object> copy(original.GetType().Make());
    if (!copy) return {};
    Copier copier;
    // The root is noted too, so that references to it from within point to the copy.
    copier.Note(original, *copy);
    copier.CopyFields(original, *copy);
    copier.Finish();
    Guard(copy.Get(), [&] { copy->OnFilled(); });
    return copy;
}

Shared<Counted> CopyCounted(Counted* original) {
    Copier copier;
    Shared<Counted> copy = copier.Copy(original);
    copier.Finish();
    return copy;
}

}  // namespace Engine
