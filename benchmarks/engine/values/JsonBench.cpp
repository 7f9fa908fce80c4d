/*
 * Compares the engine's JSON reader and writer with those of nlohmann on the same large text. Town
 * makes the text once and shares it between all four benchmarks. The writing benchmarks parse it
 * before their loop, so that only the writing is timed.
 */
#include "engine/values/Json.h"

#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <nlohmann/json.hpp>

namespace Engine {

/// The saved entities of a large town: 2.5 MB.
static const std::string& Town() {
    static const std::string text = [] {
        std::string entities;
        for (int i = 0; i < 9000; ++i) {
            // The numbers vary with i so that the entries differ. For entity 100, x is 4.5, y is
            // 2, and the first t is 638481010012, with 10000 + 100 in its middle. That middle part
            // has five digits for every i.
            entities += fmt::format(
                R"({{"eId":{},"sId":"bakery_{}","st":3,"x":{}.5,"y":{},"cm":{{"JOB":{{"jb":[{{"i":{},"t":63848{}12}},)"
                R"({{"i":4,"t":6384800012}}],"dr":[1,2,3]}},"MAP":{{"p":[{}.25,0,12.5],"flip":true}}}},"cc":{{"Site":)"
                R"({{"resources":null,"name":"a text that is longer than most"}}}},"IsComp":true}},)",
                i, i % 50, i % 48, i / 48, i % 17, 10000 + i, i % 31);
        }
        // Each entry ends with a comma, and the last one must go before the bracket closes the
        // list.
        entities.pop_back();
        return "[" + entities + "]";
    }();
    return text;
}

static void Read(benchmark::State& state) {
    for (auto _ : state) {
        benchmark::DoNotOptimize(Json::ReadLeniently(Town()));
        // Freeing is part of the measured time, as it is for nlohmann, whose result is destroyed
        // at the end of each iteration.
        Tracked::FreeTheDead();
    }
}
static void ReadByNlohmann(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::parse(Town()));
}
static void Write(benchmark::State& state) {
    const Value town = Json::ReadLeniently(Town());
    for (auto _ : state) benchmark::DoNotOptimize(Json::Write(town));
}
static void WriteByNlohmann(benchmark::State& state) {
    const auto town = nlohmann::json::parse(Town());
    for (auto _ : state) benchmark::DoNotOptimize(town.dump());
}

BENCHMARK(Read)->Name("Json/Read")->Unit(benchmark::kMillisecond);
BENCHMARK(ReadByNlohmann)->Name("Json/ReadByNlohmann")->Unit(benchmark::kMillisecond);
BENCHMARK(Write)->Name("Json/Write")->Unit(benchmark::kMillisecond);
BENCHMARK(WriteByNlohmann)->Name("Json/WriteByNlohmann")->Unit(benchmark::kMillisecond);

}  // namespace Engine
