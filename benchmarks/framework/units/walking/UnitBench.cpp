/*
 * Times a frame with fifty animated units, either idle or walking. The unit, its state machine and
 * its clip are written as JSON and loaded by name, then all units are spawned and, if asked, sent
 * off before the timing begins. The loop only steps frames.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/files/Files.h"
#include "engine/frame/FrameLoop.h"
#include "units/Types.h"
#include "units/walking/Unit.h"

namespace Tolvar::SDK {
namespace {

constexpr const char* Walker = R"({"object": {"components": [
    {"type": "Unit"}, {"type": "UnitAppearance2D", "ScalingNode": "#picture"}, {"type": "StateAnimator", "machine": "walking"}],
    "children": [{"name": "picture", "key": "picture", "children": [{"name": "body", "components": [{"type": "SpriteView"}]}]}]}})";
// The machine and the clip are found by name: "walking" and "waddle" must match the names of the
// files written below.
constexpr const char* Machine =
    R"({"type": "StateMachine", "layers": [{"states": [{"name": "Idle"}, {"name": "Move", "clip": "waddle"}]}]})";
// The paths lead from the unit's root to its body, so they must follow the names in the walker.
// Each curve ends on its first value, which avoids a jump when it repeats.
constexpr const char* Waddle = R"({"type": "AnimationClip", "loops": true, "tracks": [
    {"object": "picture/body", "field": "rotation.z", "curve": [[0, -4], [0.3, 4], [0.6, -4]]},
    {"object": "picture/body", "field": "position.y", "curve": [[0, 0], [0.15, 0.05], [0.3, 0]]}]})";

/// A frame with fifty of them, on their way or at rest.
void FiftyUnits(benchmark::State& state) {
    RegisterUnitTypes();
    const std::string folder = std::filesystem::temp_directory_path() / "units-bench";
    Files::MakeFolder(folder);
    Files::Write(folder + "/walker.json", Walker);
    Files::Write(folder + "/walking.json", Machine);
    Files::Write(folder + "/waddle.json", Waddle);
    Assets::SetFolders(folder);
    SceneObject& town = SceneObject::Create("town");
    for (int i = 0; i < 50; ++i) {
        Unit& unit = *Assets::Get<Template>("walker")->Spawn({.parent = &town}).Find<Unit>();
        // The goal is a million units away, so that no unit arrives and comes to rest while frames
        // are timed.
        if (state.range(0) != 0) unit.Move({1e6f, 0, static_cast<float>(i)});
    }
    for (auto _ : state) FrameLoop::Step(1.0 / 60);
    FrameLoop::Stop();
    std::filesystem::remove_all(folder);
}
BENCHMARK(FiftyUnits)->ArgName("walking")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tolvar::SDK
