#pragma once

#include <initializer_list>
#include <span>
#include <vector>

#include "engine/values/Value.h"
#include "engine/values/ValueMemory.h"

namespace Engine {

/// A reference-counted map from names to values, in insertion order. Large maps get a hash index.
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
    /// Moves the entries out of two spans of equal length. A duplicate name keeps its first position and its last
    /// value.
    ValueMap(std::span<ShortText> names, std::span<Value> values);

    /// Parses `text` leniently. Returns none if it is empty or holds no object; truncated text throws JsonError.
    static Shared<ValueMap> FromJson(std::string_view text);
    /// Returns the map as compact JSON.
    std::string ToJson() const;

    /// Returns null when it isn't there.
    const Value* Find(const ShortText& name) const;
    Value* Find(const ShortText& name) { return const_cast<Value*>(std::as_const(*this).Find(name)); }
    /// Returns none when it isn't there.
    const Value& Get(const ShortText& name) const;
    /// Replaces the value of `name` in place, or appends it.
    Value& Set(ShortText name, Value value);
    /// Removes a member, preserving the order of the others.
    bool Remove(const ShortText& name);
    void Clear();

    /// Maps are equal if they have the same names and values, in any order.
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
    // A hash table of indices into `members`, plus 1. It is built when a large map is first searched.
    mutable std::vector<uint32_t> index;
};

}  // namespace Engine
