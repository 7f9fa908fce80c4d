#include <benchmark/benchmark.h>

#include "characters/events/MapEvent.h"
#include "characters/Types.h"
#include "engine/frame/FrameLoop.h"
#include "engine/graphs/GraphOwner.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Fields.h"
#include "player/profile/Player.h"

namespace {

using namespace Tolvar::SDK;

/// Resolves every reference to one graph.
struct OneGraph final : FieldContext {
    Object* Find(std::string_view, const Type&) override { return graph.Get(); }
    Owned<FlowGraph> graph = MakeOwned<FlowGraph>();
};

// A frame must cost the same however many events have an active page and have run before.
void FrameWithIdleMapEvents(benchmark::State& state) {
    RegisterCharactersTypes();
    OneGraph context;
    for (int i = 0; i < state.range(0); ++i) {
        SceneObject& object = SceneObject::Create("event");
        object.SetActive(false);
        ReadFields(object.Add<MapEvent>(), *ValueMap::FromJson(R"({"pages": [{"graph": "graph"}]})"), context);
        object.SetActive(true);
    }
    // The events choose their pages when a profile has loaded. They don't look at the player.
    Player::OnAfterLoaded.Raise(SceneObject::CreateTemplate("player")->Add<Player>(), true);
    for (const Ref<MapEvent>& event : MapEvent::Events()) {
        if (!event->CanBeActivated()) state.SkipWithError("An event has no active page");
        event->Activate(nullptr);
    }
    FrameLoop::Step(1.0 / 60);
    for (auto _ : state) FrameLoop::Step(1.0 / 60);
    FrameLoop::Stop();
}
BENCHMARK(FrameWithIdleMapEvents)->Arg(0)->Arg(50);

}  // namespace
