#pragma once

#include <vector>

#include "engine/values/Value.h"
#include "engine/values/ValueMemory.h"

namespace Engine {

/// A reference-counted list of values.
class ValueList : public Counted, public std::vector<Value, ValueMemory::Allocator<Value>> {
public:
    using vector::vector;

    static void* operator new(size_t size) { return ValueMemory::Take(size); }
    static void operator delete(void* memory, size_t size) { ValueMemory::GiveBack(memory, size); }
};

}  // namespace Engine
