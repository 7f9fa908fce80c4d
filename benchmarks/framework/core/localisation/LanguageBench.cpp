/*
 * Compares looking up a text in Language with a find in a std::unordered_map, both filled with the
 * same 10,000 keys. The table for Language is written to a temporary folder, loaded through
 * Assets, and deleted before the timing starts.
 */
#include "core/localisation/Language.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <unordered_map>

#include "core/Types.h"
#include "engine/assets/Assets.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/files/Files.h"

namespace Tolvar::SDK {
namespace {

constexpr int Texts = 10'000;
// Must be one of the keys that KeyOf makes. As a plain character pointer, it makes the standard
// map build a std::string for each find.
constexpr const char* Key = "building_bakery_title_5000";

std::string KeyOf(int number) { return "building_bakery_title_" + std::to_string(number); }

void LanguageGet(benchmark::State& state) {
    const std::string folder = std::filesystem::temp_directory_path() / "language-bench";
    std::string table = R"({"type": "Tolvar.SDK.LocalizationTable", "languageCode": "EN", "tableList": {)";
    // Each entry ends with a comma, so the lang entry written after the loop closes the list
    // properly.
    for (int i = 0; i < Texts; ++i) table += '"' + KeyOf(i) + R"(": "A bakery with a long title",)";
    Files::MakeFolder(folder + "/Languages");
    Files::Write(folder + "/Languages/en.json", table + R"("lang": "English"}})");

    const DeviceStandIn device;
    RegisterCoreTypes();
    Assets::SetFolders(folder);
    Language::Init();
    std::filesystem::remove_all(folder);
    // Stops a run that would time a failed lookup.
    if (!Language::Has(Key)) state.SkipWithError("no such text");
    for (auto _ : state) benchmark::DoNotOptimize(&Language::Get(Key));
}
BENCHMARK(LanguageGet);

void StandardMapWithKeyText(benchmark::State& state) {
    std::unordered_map<std::string, std::string> texts;
    for (int i = 0; i < Texts; ++i) texts[KeyOf(i)] = "A bakery with a long title";
    for (auto _ : state) benchmark::DoNotOptimize(&texts.find(Key)->second);
}
BENCHMARK(StandardMapWithKeyText);

}  // namespace
}  // namespace Tolvar::SDK
