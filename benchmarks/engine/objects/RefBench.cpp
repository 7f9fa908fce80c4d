#include "engine/objects/Ref.h"

#include <benchmark/benchmark.h>

#include <vector>

#include "engine/objects/Owned.h"

namespace Engine {
namespace {

constexpr int Count = 1000;

// 1,000 tests each, of what may be none.
void RefIsTested(benchmark::State& state) {
    const Owned<Object> object(new Object);
    std::vector<Ref<Object>> refs(Count, Ref<Object>(object.Get()));
    for (auto _ : state) {
        int living = 0;
        for (const Ref<Object>& ref : refs) living += ref ? 1 : 0;
        benchmark::DoNotOptimize(living);
    }
}
BENCHMARK(RefIsTested);

void PlainPointerIsTested(benchmark::State& state) {
    const Owned<Object> object(new Object);
    std::vector<Object*> pointers(Count, object.Get());
    for (auto _ : state) {
        int living = 0;
        for (Object* pointer : pointers) {
            benchmark::DoNotOptimize(pointer);
            living += pointer != nullptr ? 1 : 0;
        }
        benchmark::DoNotOptimize(living);
    }
}
BENCHMARK(PlainPointerIsTested);

}  // namespace
}  // namespace Engine
