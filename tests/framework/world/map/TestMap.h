/*
 * Builds the map scene for the world tests and plays the user's hand in it. Load writes a scene
 * with a camera, an interface and the map, and must run before the other helpers, which use what
 * it creates. Put places a Thing, and Press, MoveTo and Release act as finger 0 at the screen
 * position of a world point, then step the engine so that the input takes effect.
 */
#pragma once

#include "engine/assets/TestContent.h"
#include "engine/input/InputSource.h"
#include "engine/scene/Layers.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"
#include "world/map/MapCollider.h"
#include "world/Types.h"

namespace Tolvar::SDK {

/// A draggable object that can be dropped on free cells.
class Thing final : public MapCollider, public IMapObjectDraggable {
public:
    static void Describe(TypeBuilder<Thing>& type) { type.Name("Thing").Base<MapCollider>(); }

    // A cell held by the object itself still counts as available, so a thing can be dropped on
    // cells it already covers.
    struct NobodyElse final : INodeChecker {
        bool IsAvailable(const IMapObject& object, const Node& node) const override { return node.IsFree(&object); }
    };
    std::vector<const INodeChecker*> GetNodeCheckers() const override {
        // Static, because the returned vector carries just a pointer to it.
        static const NobodyElse checker;
        return {&checker};
    }
    bool Draggable() const override { return draggable; }
    void OnDragStart() override { ++lifted; }
    void OnDragEnd() override { --lifted; }
    void OnTapCharged() override { Map::Instance()->StartDrag(*this); }

    bool draggable = true;
    // 1 while the thing is held and 0 afterwards; any other value means that starts and ends did
    // not pair up.
    int lifted = 0;
};

/// A map of 50 x 50 cells around the origin, seen from above its middle.
class MapTest : public testing::Test {
protected:
    MapTest() {
        RegisterWorldTypes();
        Type::Register<Thing>();
        Layers::SetNames({"Default", "Clickable", "Area", "Clicker"});
    }

    /// `settings` holds extra JSON fields for the map, each with a leading comma.
    void Load(const std::string& settings = "") {
        // The camera looks at the origin: 45 degrees down, its height equals its distance on the
        // ground, 20 x 1.414 = 28.28.
        content.Write("scenes/map.json", R"({"object": {"children": [
            {"name": "camera", "tag": "MainCamera", "position": [-20, 28.28, -20], "rotation": [45, 45, 0],
             "components": [{"type": "Camera", "size": 6}, {"type": "GameCamera"}]},
            {"name": "interface", "components": [{"type": "Canvas", "camera": "#eye"}, {"type": "Rect"}],
             "children": [{"components": [{"type": "Camera", "key": "eye", "overlay": true, "layerMask": 0}]}]},
            {"name": "map", "components": [{"type": "Tolvar.SDK.World.Map")" +
                                             settings + R"(}]}]}})");
        Scenes::Load("map");
        Step(2 * 64);  // wait for the opening zoom
        // A failure here leaves Load alone; the calling test still goes on.
        ASSERT_EQ(TakeLog(), "");
    }
    Map& Grid() { return *Map::Instance(); }

    Thing& Put(Vec3 position, Vec3 size = {1, 1, 1}) {
        SceneObject& object = SceneObject::Create("thing");
        // Kept off until position and size are set, so that it becomes active with its final
        // values.
        object.SetActive(false);
        object.SetPosition(position);
        auto& thing = object.Add<Thing>();
        thing.SetSize(size);
        object.SetActive(true);
        Step();
        return thing;
    }
    std::vector<Cell> CellsOf(const IMapObject& object) {
        std::vector<Cell> cells;
        // Asks the nodes and not the object, so a cell that still holds it by mistake shows up.
        for (const Node& node : Grid().GetNodes()) {
            if (node.Contains(object, false)) cells.push_back(node.Position);
        }
        return cells;
    }

    void Step(int frames = 1) { content.engine.Step(frames); }
    std::string TakeLog() { return content.engine.TakeLog(); }

    static Vec2 OnScreen(Vec3 point) {
        const Vec3 pixel = GameCamera::Camera()->WorldToScreen(point);
        return {pixel.x, pixel.y};
    }
    void Press(Vec3 point) {
        hand.Press(0, OnScreen(point));
        Step();
    }
    void MoveTo(Vec3 point) {
        hand.Move(0, OnScreen(point));
        Step(20);
    }
    void Release() {
        hand.Release(0);
        Step(2);
    }
    void Tap(Vec3 point) {
        Press(point);
        Release();
    }
    /// Presses at `point` long enough to lift the object there.
    void Hold(Vec3 point) {
        Press(point);
        // The finger stays down, so the caller has to call Release.
        Step(80);
    }

    // Declared first, so it is built before the hand and outlives it.
    TestContent content;
    InputSource hand;
};

}  // namespace Tolvar::SDK

namespace Engine {
// GoogleTest finds PrintTo through the namespace of the argument, so both overloads have to stand
// beside Vec3 and Cell.
inline void PrintTo(Vec3 point, std::ostream* out) {
    *out << '(' << point.x << ", " << point.y << ", " << point.z << ')';
}
inline void PrintTo(Cell cell, std::ostream* out) { *out << '(' << cell.x << ", " << cell.y << ')'; }
}  // namespace Engine
