/*
 * Times single calls of Statistics::SetEvent. The scene is built from JSON and run for three
 * frames before the timed loop, which keeps start-up costs out of the result.
 */
#include <benchmark/benchmark.h>

#include "core/facades/Statistics.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/frame/FrameLoop.h"
#include "engine/frame/Hooks.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "engine/values/ValueList.h"
#include "items/goods/StoreCatalogue.h"
#include "services/Types.h"

namespace Tolvar::SDK {

namespace {

/// Reports an event with three parameters to four running handles, which includes restarting the flush timer. The
/// clock never reaches that timer, so nothing is sent. The budget is 10 microseconds.
void ReportEventToFourHandles(benchmark::State& state) {
    DeviceStandIn device;
    RegisterServicesTypes();
    Hooks::RunBeforeFirstScene();
    SceneObject& core = SceneObject::Create("core");
    core.Add<Delay>();
    core.Add<Clocks>();
    StoreCatalogue::ReportLoaded(core, "RUB");

    // Each of the four handles lists AREA_BUY, the tag that the loop reports.
    const Value components = Json::Read(R"([
        {"type": "Statistics"}, {"type": "FirebaseController"}, {"type": "AppMetricaTolvar"},
        {"type": "StatisticsHandleTolvar", "supportedTags": ["AREA_BUY"], "serverURL": "https://127.0.0.1/"},
        {"type": "StatisticsHandleFirebase", "supportedTags": ["AREA_BUY"]},
        {"type": "StatisticsHandleFacebook", "supportedTags": ["AREA_BUY"]},
        {"type": "StatisticsHandleAppMetrica", "supportedTags": ["AREA_BUY"]}])");
    SceneObject& object = SceneObject::Create("statistics");
    // Inactive until all seven components have their fields, so that none is activated half
    // configured.
    object.SetActive(false);
    FieldContext context;
    // The "type" entry picks the class, which must already be registered because the result of
    // Find is dereferenced.
    for (const Value& fields : *components.List())
        ReadFields(object.Add(*Type::Find(fields.Map()->Get("type").Text())), *fields.Map(), context);
    object.SetActive(true);
    for (int frame = 0; frame < 3; ++frame) FrameLoop::Step(1.0 / 60);

    // No frame is stepped here, so work left for a later frame isn't timed.
    for (auto _ : state)
        Statistics::SetEvent(StatEvent::AREA_BUY, {StatParameterLong("count", 12), {"scene", "town"}, "meadow"});
    // The local device still exists at this point, as it is destroyed only on return.
    FrameLoop::Stop();
}
BENCHMARK(ReportEventToFourHandles)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace Tolvar::SDK
