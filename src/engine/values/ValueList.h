#pragma once

#include <vector>

#include "engine/values/Value.h"
#include "engine/values/ValueMemory.h"

namespace Engine {

/// A reference-counted list of values.
class ValueList : public Counted, public std::vector<Value, ValueMemory::Allocator<Value>> {
public:
    using vector::vector;

    /// Parses `text` leniently. Returns none if it holds no array; empty or truncated text throws JsonError.
    static Shared<ValueList> FromJson(std::string_view text);
    /// Returns the list as compact JSON.
    std::string ToJson() const;

    static void* operator new(size_t size) { return ValueMemory::Take(size); }
    static void operator delete(void* memory, size_t size) { ValueMemory::GiveBack(memory, size); }
};

}  // namespace Engine
