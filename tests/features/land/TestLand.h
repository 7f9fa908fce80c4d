#pragma once

#include <gtest/gtest.h>

#include "core/runtime/Effects.h"
#include "engine/drawing/Camera.h"
#include "engine/tiles/Tilemap.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/EntitiesData.h"
#include "land/areas/AreaManager.h"
#include "land/locking/MapLocking.h"
#include "land/Types.h"
#include "progression/TestQuests.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

/// A town on a map of 8 x 4 cells, whose ground and placed entities are drawn as text.
class TestLand : public TestQuests {
public:
    static constexpr int Width = 8, Depth = 4;
    /// Rows from north to south, separated by spaces.
    using Picture = std::string;

    static constexpr const char* LandRecords = R"({
        "rocks/": {"settings": {"category": "rocks"}, "rock": {"id": 1, "view": "views/tree"}},
        "gates/": {"settings": {"category": "gates"}, "gate": {"id": 2, "view": "views/tree"}},
        "plants/": {"settings": {"category": "plants"}, "flower": {"id": 3},
                    "secret": {"id": 4, "view": "views/tree", "behaviour": {"type": "EntityLocked"}}},
        "homes/": {"home": {"id": 5, "view": "views/house", "components": {"Population": {"AddPopulation": 2, "AddPopulationLimit": [5]}}},
                   "hall": {"id": 9, "components": {"Population": {"AddPopulationLimit": [5]}}}},
        "creatures/": {"settings": {"componentSettings": {"MAP": {"isDynamic": true}}},
            "worker": {"id": 6, "view": "views/tree", "behaviour": {"type": "EntityAreaCleaner"}},
            "mower": {"id": 7, "view": "views/tree", "behaviour": {"type": "EntityMower"}},
            "deer": {"id": 8, "behaviour": {"type": "EntityAreaAnimal"}}}})";

    /// Other `records` must have a rock, a gate, a flower and a deer too.
    explicit TestLand(const std::string& records = LandRecords, void (*registerTypes)() = RegisterLandTypes)
        : TestQuests(records, registerTypes) {
        Effects::OnEffectRequested.Clear();
    }

    /// Builds the map and an object with these JSON `components` and `children`, and loads a new profile. In `ground`,
    /// '~' is water, and 'r', 'g' and 'f' are a rock, a gate and a flower. The tile map "#fog" is there for overlays.
    SceneObject& Build(const Picture& ground, const std::string& components, const std::string& children = "") {
        Write("views/shaded.json", R"({"object": {"components": [{"type": "AreaShadow"}],
            "children": [{"components": [{"type": "SpriteView"}]}]}})");
        Write("views/deer.json",
              R"({"object": {"components": [{"type": "TownUnit", "MoveAroundWithNavigator": false}]}})");
        Fill(*TestEntities::Record("flower"), R"({"view": "views/shaded"})");
        Fill(*TestEntities::Record("deer"), R"({"view": "views/deer"})");
        Write("MapSettings.json", R"({"type": "MapSettings", "tagSettings": {"Normal": {}}})");
        Write("tiles.json", R"({"type": "TileSet", "parts": {"a": {"type": "Sprite"}, "fog": {"sprite": "#a"}}})");
        std::vector<std::string> water, placed;
        for (int y = 0; y < Depth; ++y) {
            for (int x = 0; x < Width; ++x) {
                const char letter = ground.at(static_cast<size_t>((Depth - 1 - y) * (Width + 1) + x));
                if (letter == '~') {
                    water.push_back(
                        fmt::format(R"({{"x": {}, "y": {}, "width": 1, "height": 1, "tags": "Blocked"}})", x, y));
                } else if (letter != '.') {
                    placed.push_back(fmt::format(R"({{"id": {}, "entity": "entities#{}", "position": [{}, 0, {}]}})",
                                                 1 + x + y * Width,
                                                 letter == 'r'   ? "rock"
                                                 : letter == 'g' ? "gate"
                                                                 : "flower",
                                                 At({x, y}).x, At({x, y}).z));
                }
            }
        }
        Get().Unload();
        Fill(*Scenes::FindFirst<SceneData>(),
             fmt::format(R"({{"data": {{"en": {{"type": "EntitiesData", "entities": [{}]}}}}}})",
                         fmt::join(placed, ",")));
        Write("land.json", fmt::format(R"({{"object": {{"components": [{}], "children": [
            {{"tag": "MainCamera", "position": [-20, 28, -20], "rotation": [45, 45, 0], "components": [{{"type": "Camera"}}]}},
            {{"components": [{{"type": "Map", "size": [8, 4], "regions": [{}]}}]}},
            {{"components": [{{"type": "Tilemap", "key": "fog"}}]}}{}{}]}}}})",
                                       components, fmt::join(water, ","), children.empty() ? "" : ",", children));
        root = &Assets::Get<Template>("land")->Spawn();
        Step();
        Load({});
        Step(2);
        return *root;
    }

    template<class T>
    T& The() const {
        return *root->FindBelow<T>(Search::All);
    }
    /// Returns the centre of a cell.
    static Vec3 At(Cell cell) { return {static_cast<float>(cell.x) - 3.5f, 0, static_cast<float>(cell.y) - 1.5f}; }
    /// Returns the entity that the picture placed on a cell.
    static Ref<EntityBase> Placed(Cell cell) {
        return Registry().GetEntityByID({1 + cell.x + cell.y * Width, {.isDefault = true}});
    }
    static bool IsTappable(Cell cell) { return Placed(cell)->GetData<ComponentMapObjectData>()->IsClickable(); }
    static bool IsShown(Cell cell) { return static_cast<bool>(Placed(cell)->ViewObject()); }

    static Picture Draw(const std::function<char(Cell)>& letterOf) {
        Picture picture;
        for (int y = Depth - 1; y >= 0; --y) {
            for (int x = 0; x < Width; ++x) picture += letterOf({x, y});
            if (y > 0) picture += ' ';
        }
        return picture;
    }
    /// '.' is open, 'v' only visible, 'a' only available, and '#' closed.
    static char Letter(NodeFlags flags) { return "#av."[static_cast<int>(flags)]; }
    static Picture LockFlags() {
        return Draw([](Cell cell) { return Letter(MapLocking::Instance()->GetNodeInfo(cell)->Flags); });
    }
    /// '#' marks the cells of a level of "#fog" that have a tile.
    Picture Fog(int level = 0) const {
        return Draw([&](Cell cell) { return The<Tilemap>().HasTile({cell.x, cell.y, level}) ? '#' : '.'; });
    }

private:
    Ref<SceneObject> root;
};

}  // namespace Tolvar::SDK
