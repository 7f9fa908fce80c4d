/*
 * Compares the cost of testing a Ref for null with that of testing a plain pointer, using one
 * template for both.
 */
#include "engine/objects/Ref.h"

#include <benchmark/benchmark.h>

#include <vector>

#include "engine/objects/Owned.h"

namespace Engine {
namespace {

constexpr int Count = 1000;

// Tests 1,000 handles to as many different objects for being null.
template<class Handle>
void HandleIsTested(benchmark::State& state) {
    std::vector<Owned<Object>> objects;
    std::vector<Handle> handles;
    // The Owned list keeps the objects alive. When it grows, only the owners move, so the plain
    // pointers stay valid.
    for (int i = 0; i < Count; ++i) handles.emplace_back(objects.emplace_back(new Object).Get());
    for (auto _ : state) {
        int living = 0;
        for (const Handle& handle : handles) {
            living += handle ? 1 : 0;
            benchmark::DoNotOptimize(living);
        }
    }
}
BENCHMARK(HandleIsTested<Ref<Object>>)->Name("RefIsTested");
BENCHMARK(HandleIsTested<Object*>)->Name("PlainPointerIsTested");

}  // namespace
}  // namespace Engine
