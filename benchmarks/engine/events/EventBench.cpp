/*
 * Compares raising an Event that has ten handlers with calling ten std::function objects in a
 * loop. In both, the handlers add to the sum of one Counter, so the figures differ by the cost of
 * the calls.
 */
#include "engine/events/Event.h"

#include <benchmark/benchmark.h>

#include <functional>

#include "engine/objects/Owned.h"

namespace Engine {
namespace {

struct Counter : Object {
    void Add(int number) { sum += number; }
    int sum = 0;
};

constexpr int Handlers = 10;

void EventWithTenHandlers(benchmark::State& state) {
    const Owned<Counter> counter(new Counter);
    Event<int> event;
    for (int i = 0; i < Handlers; ++i) event.Add<&Counter::Add>(counter.Get());
    for (auto _ : state) event.Raise(1);
    benchmark::DoNotOptimize(counter->sum);
}
BENCHMARK(EventWithTenHandlers);

void TenStandardFunctions(benchmark::State& state) {
    const Owned<Counter> counter(new Counter);
    std::vector<std::function<void(int)>> functions;
    // The lambda refers to the local counter, which is declared before the functions and so
    // outlives them.
    for (int i = 0; i < Handlers; ++i) functions.emplace_back([&counter](int number) { counter->Add(number); });
    for (auto _ : state) {
        for (const auto& function : functions) function(1);
    }
    benchmark::DoNotOptimize(counter->sum);
}
BENCHMARK(TenStandardFunctions);

}  // namespace
}  // namespace Engine
