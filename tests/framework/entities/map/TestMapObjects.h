/*
 * Sets up a small world for tests of things that stand on a map: entity records, rule and map
 * settings, a camera and the map itself. The constructor writes the settings files before it adds
 * the Map and then runs a step, so a test can place objects at once. Put makes an entity together
 * with its view, and CellsOf reads back from the nodes which cells an object took.
 */
#pragma once

#include "engine/drawing/Camera.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/TestEntities.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

/// A town on a map of 20 x 20 cells around the origin, where objects may not overlap.
class TestMapObjects : public TestEntities {
public:
    static constexpr const char* MapRecords = R"({
        "buildings/": {
            "settings": {"category": "buildings"},
            "house": {"id": 1, "view": "views/house", "components": {"MAP": {"size": [2, 3, 1]}}}
        },
        "animals/": {
            "settings": {"category": "animals", "componentSettings": {"MAP": {"isDynamic": true}}},
            "cow": {"id": 5, "view": "views/tree"}
        }
    })";

    explicit TestMapObjects(const std::string& records = MapRecords, void (*registerOthers)() = nullptr)
        : TestEntities(records, registerOthers) {
        Write("NodeCheckers.json",
              R"({"type": "Tolvar.SDK.Entities.NodeCheckers", "all": [{"type": "NodeCheckerFree"}]})");
        Write("MapSettings.json", R"({"type": "Tolvar.SDK.World.MapSettings", "tagSettings": {"Normal": {}}})");
        SceneObject& eye = SceneObject::Create("camera");
        eye.SetTag("MainCamera");
        // The horizontal distance to the origin is the root of 20 * 20 + 20 * 20, or 28.28, the
        // same as the height, so a pitch of 45 degrees aims at the middle of the map.
        eye.SetPosition({-20, 28.28f, -20});
        eye.SetRotation(Quaternion::Euler({45, 45, 0}));
        eye.Add<Camera>();
        Fill(SceneObject::Create("map").Add<Map>(), R"({"size": [20, 20]})");
        Step();
    }

    /// Creates an entity and its view at `position`.
    ComponentMapObjectData& Put(std::string_view record, Vec3 position) {
        EntityBase& entity = Make(record, position);
        entity.ViewObjectCreate();
        // The record must give its entity map data, since there is no null check here.
        return *entity.GetData<ComponentMapObjectData>();
    }
    static std::vector<Cell> CellsOf(const ComponentMapObjectData& data) {
        std::vector<Cell> cells;
        for (const Node& node : Map::Instance()->GetNodes()) {
            // Data without a map object holds no cells, so the result is empty.
            if (data.GetMapObject() && node.Contains(*data.GetMapObject(), true)) cells.push_back(node.Position);
        }
        return cells;
    }
};

}  // namespace Tolvar::SDK
