#include <benchmark/benchmark.h>

#include <chrono>

#include "core/runtime/Delay.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Sprite.h"
#include "engine/frame/FrameLoop.h"
#include "engine/frame/Hooks.h"
#include "engine/types/Fields.h"
#include "engine/types/TypeBuilder.h"
#include "engine/values/Json.h"
#include "land/locking/MapLocking.h"
#include "land/overlays/FogMask.h"
#include "land/Types.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

/// Blocks the second column from the west.
class WallMask final : public MapLocking::Mask {
public:
    static void Describe(TypeBuilder<WallMask>& type) { type.Name("WallMask").Base<Mask>(); }

    NodeFlags GetObstacleMask(const Node& node) const override {
        return node.Position.x == 1 ? NodeFlags::All : NodeFlags::None;
    }
};

/// A map of 64 x 64 cells with a lock grid, a cross-fading overlay and its fog mask. A wall keeps the first reveal in
/// the westernmost column.
class FoggedMap {
public:
    FoggedMap() {
        RegisterLandTypes();
        Type::Register<WallMask>();
        Hooks::RunBeforeFirstScene();
        SceneObject::Create("core").Add<Delay>();
        tile->sprite = sprite;
        SceneObject& eye = SceneObject::Create("camera");
        eye.SetTag("MainCamera");
        eye.SetRotation(Quaternion::Euler({45, 45, 0}));
        eye.Add<Camera>();

        context.tile = tile;
        context.tilemap = &SceneObject::Create("fog").Add<Tilemap>();
        const Value components = Json::Read(R"([
            {"type": "Map", "size": [64, 64]},
            {"type": "MapLocking", "startPoint": [-31.5, 0, 0.5], "obstacleMask": {"type": "WallMask"}},
            {"type": "MapLockingTilemap", "tilemaps": [{"Tilemap": "cells", "Tile": "tile"}], "visibleFlag": "NeedFalse",
             "handle": {"type": "MapLockingTilemap+TileAnimation"}},
            {"type": "FogMask", "tilemap": "cells"}])");
        SceneObject& object = SceneObject::Create("map");
        object.SetActive(false);
        for (const Value& fields : *components.List()) {
            ReadFields(object.Add(*Type::Find(fields.Map()->Get("type").Text())), *fields.Map(), context);
        }
        object.SetActive(true);
        Step();
    }
    ~FoggedMap() { FrameLoop::Stop(); }

    /// Does what the end of a profile load does to the grid, and runs the frame that builds the mask.
    void Load() {
        Player::OnLoadFinished.Raise(*player->Find<Player>(), false);
        Step();
    }
    /// Runs one frame and returns its duration in milliseconds.
    static double Step() {
        const auto start = std::chrono::steady_clock::now();
        FrameLoop::Step(1.0 / 60);
        return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
    }

private:
    struct Context final : FieldContext {
        Object* Find(std::string_view reference, const Type&) override {
            return reference == "tile" ? static_cast<Object*>(tile.Get()) : tilemap.Get();
        }

        Ref<Tile> tile;
        Ref<Tilemap> tilemap;
    };

    static Owned<SceneObject> MakeIdlePlayer() {
        Owned<SceneObject> object = SceneObject::CreateTemplate("player");
        object->Add<Player>();
        return object;
    }

    DeviceStandIn device;
    Context context;
    Owned<Sprite> sprite = MakeOwned<Sprite>();
    Owned<Tile> tile = MakeOwned<Tile>();
    Owned<SceneObject> player = MakeIdlePlayer();
};

/// The budget is 30 ms.
void LoadLockGridWithOverlay(benchmark::State& state) {
    FoggedMap map;
    for (auto _ : state) map.Load();
}
BENCHMARK(LoadLockGridWithOverlay)->Unit(benchmark::kMillisecond);

/// Opens the wall and lets the fog roll off the whole map. The budget for the longest frame is 4 ms.
void RollBackFog(benchmark::State& state) {
    FoggedMap map;
    double longest = 0;
    for (auto _ : state) {
        map.Load();
        const Cell gap[] = {{1, 32}};
        MapLocking::Instance()->ObstacleRemove(gap, NodeFlags::All);
        while (MapLocking::Instance()->IsRevealing()) longest = std::max(longest, map.Step());
        for (int frame = 0; frame < 40; ++frame) longest = std::max(longest, map.Step());
        if (!MapLocking::Instance()->CheckFlags(Cell{63, 63}, NodeFlags::All)) state.SkipWithError("The fog stayed");
    }
    state.counters["longest frame, ms"] = longest;
}
BENCHMARK(RollBackFog)->Unit(benchmark::kMillisecond);

void FrameWithFogAtRest(benchmark::State& state) {
    FoggedMap map;
    map.Load();
    for (auto _ : state) map.Step();
}
BENCHMARK(FrameWithFogAtRest)->Unit(benchmark::kMicrosecond);

}  // namespace

}  // namespace Tolvar::SDK
