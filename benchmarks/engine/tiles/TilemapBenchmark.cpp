#include <benchmark/benchmark.h>

#include "engine/drawing/Camera.h"
#include "engine/frame/FrameLoop.h"
#include "engine/gpu/Window.h"
#include "engine/tiles/TilemapRenderer.h"

namespace Engine {
namespace {

// A frame must cost the same whatever the size of a tile layer that doesn't change, and make one draw call for it.
// The calls are counted in one drawn frame. The timed frames are not drawn, because a software renderer would count
// too.
void StillTileLayer(benchmark::State& state) {
    Gpu::Window window({.visible = false});
    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(4, 4));
    const Owned<Sprite> sprite = Sprite::Make(*texture, 4);
    const Owned<Tile> tile = MakeOwned<Tile>();
    tile->sprite = sprite;
    SceneObject::Create("camera").Add<Camera>();
    auto& map = SceneObject::Create("map").Add<Tilemap>();
    map.GetObject().Add<TilemapRenderer>();
    const auto side = static_cast<int>(state.range(0));
    const CellBox area{{}, {side, side, 1}};
    map.SetTilesBlock(area, std::vector<Ref<TileBase>>(area.Count(), tile.Get()));
    const int callsBefore = Gpu::Pass::CallsSoFar();
    FrameLoop::Step(1.0 / 60);
    state.counters["draw calls"] = Gpu::Pass::CallsSoFar() - callsBefore;

    window.SetRasterising(false);
    for (auto _ : state) FrameLoop::Step(1.0 / 60);
    FrameLoop::Stop();
}

BENCHMARK(StillTileLayer)->Arg(8)->Arg(128)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Engine
