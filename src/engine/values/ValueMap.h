#pragma once

#include <initializer_list>
#include <span>
#include <vector>

#include "engine/values/Value.h"
#include "engine/values/ValueMemory.h"

namespace Engine {

/// Named values in the order in which they came, shared by whoever holds the map. Quick for a handful as for thousands.
class ValueMap : public Counted {
public:
    struct Member {
        ShortText name;
        Value value;
    };

    static void* operator new(size_t size) { return ValueMemory::Take(size); }
    static void operator delete(void* memory, size_t size) { ValueMemory::GiveBack(memory, size); }
    ValueMap() = default;
    ValueMap(std::initializer_list<Member> list);
    /// Takes them out of two rows of equal length. Of two equal names the later value counts, in the earlier place.
    ValueMap(std::span<ShortText> names, std::span<Value> values);

    /// Null when it isn't there.
    const Value* Find(const ShortText& name) const;
    Value* Find(const ShortText& name) { return const_cast<Value*>(std::as_const(*this).Find(name)); }
    /// None when it isn't there.
    const Value& Get(const ShortText& name) const;
    /// In the place of an old value of this name, or at the end.
    Value& Set(ShortText name, Value value);
    /// The others keep their order.
    bool Remove(const ShortText& name);
    void Clear();

    /// The same names with equal values, in any order.
    friend bool operator==(const ValueMap& a, const ValueMap& b);

    size_t Count() const { return members.size(); }
    auto begin() const { return members.begin(); }
    auto end() const { return members.end(); }
    auto begin() { return members.begin(); }
    auto end() { return members.end(); }

private:
    static constexpr size_t MostWithoutIndex = 16;

    size_t PlaceOf(const ShortText& name) const;
    Value& Append(ShortText&& name, Value&& value);
    void MakeIndex() const;
    uint32_t& IndexSlot(const ShortText& name) const;

    std::vector<Member, ValueMemory::Allocator<Member>> members;
    // By the hash of a name, where it stands in `members`, plus 1. Empty until a large map is first searched.
    mutable std::vector<uint32_t> index;
};

}  // namespace Engine
