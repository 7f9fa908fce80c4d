/*
 * Sets up the town that street and fence tests share, and gives them shortcuts to map cells, shop
 * purchases and saved sections. The constructor hands the entity records to the base class, writes
 * the scene, and then unloads, spawns and loads, in that order. Tests therefore start with running
 * controllers and an empty save. The prices differ for each road and fence, so the coins spent
 * tell which one was bought.
 */
#pragma once

#include <gtest/gtest.h>

#include "entities/TestBuildings.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/shop/ShoppingController.h"
#include "town/fences/HouseFenceBuilder.h"
#include "town/roads/RoadKinds.h"
#include "town/Types.h"
#include "world/map/MapSettings.h"

namespace Tolvar::SDK {

/// A town of 20 x 20 cells with roads, fences and their windows. A fixed highway of three cells runs along z at x 6.5,
/// between the town's two plots, and the designer has added one deletable cell to its north end.
class TestStreets : public TestBuildings {
protected:
    // A function passed here replaces RegisterTownTypes, so it has to register the town's types as
    // well as its own, or the scene's components stay unknown.
    explicit TestStreets(void (*registerTypes)() = RegisterTownTypes)
        : TestBuildings(R"({
            "homes/": {"settings": {"category": "homes"},
                "house": {"id": 1, "view": "views/house", "components": {"MAP": {"size": [2, 0.1, 2], "entrancePosition": [-0.5, 0, -2.5]}}}},
            "decorations/": {"settings": {"category": "decorations"},
                "bed": {"id": 2, "view": "views/tree", "components": {"MAP": {"size": [1, 0.1, 2]}}}},
            "nature/": {"settings": {"category": "nature"}, "rock": {"id": 3, "view": "views/tree"}},
            "roads/": {"path": {"id": 4, "components": {"SHOP": {"packs": [{"price": "items#coin 20"}]}}},
                "highway": {"id": 7, "components": {"SHOP": {"packs": [{"price": "items#coin 70"}]}}}},
            "fences/": {"settings": {"category": "fences", "behaviour": "EntityFence"},
                "pickets": {"id": 5, "view": "views/tree", "components": {"SHOP": {"packs": [{"price": "items#coin 30"}]}}},
                "hedge": {"id": 6, "view": "views/tree", "components": {"SHOP": {"packs": [{"price": "items#coin 50"}]}}}}})",
                        registerTypes) {
        Fill(*Assets::Get<MapSettings>("MapSettings"),
             R"({"tagSettings": {"Normal": {}, "Road": {}, "Path": {}, "Sidewalk": {}}})");
        // The numbers fit together. The first area is 15 wide around x -2.5 and spans -10 to 5,
        // and the second spans 8 to 10. The gap from 5 to 8 is just the highway's width of 3
        // around 6.5. Its points lie at z -2.5, 0.5, 3.5 and 6.5, and only the last lacks
        // NotDeleted.
        Write("streets.json", R"({"object": {"children": [
            {"components": [{"type": "AreaManager"}], "children": [
                {"position": [-2.5, 0, 0], "components": [
                    {"type": "Area", "index": 0, "Size": [15, 1, 20], "UnlockedByDefault": true}]},
                {"position": [9, 0, 0], "components": [
                    {"type": "Area", "index": 1, "Size": [2, 1, 20], "UnlockedByDefault": true}]}]},
            {"components": [{"type": "HouseFenceBuilder"}, {"type": "HouseFenceViewManager"}]},
            {"components": [{"type": "RoadsBuildingController"}], "children": [
                {"position": [6.5, 0, -2.5], "components": [
                    {"type": "Highway", "CellWidth": 3, "CellHeight": 3, "serializedTag": "highway",
                     "roadEntity": "entities#highway", "InitPoints": [
                        {"Point": [0, 0], "NotDeleted": true}, {"Point": [0, 3], "NotDeleted": true},
                        {"Point": [0, 6], "NotDeleted": true}, {"Point": [0, 9]}]}]},
                {"position": [0.5, 0, 0.5], "components": [{"type": "Path", "serializedTag": "path", "roadEntity": "entities#path"}]}]},
            {"components": [{"type": "GUIManager"}], "children": [{"components": [{"type": "Canvas"}], "children": [
                {"active": false, "components": [{"type": "UIRoadEdit", "priceImage": "#coin", "priceText": "#price"}], "children": [
                    {"components": [{"type": "Image", "key": "coin"}]}, {"components": [{"type": "Label", "key": "price"}]}]},
                {"active": false, "components": [{"type": "UIConfirmAction", "question": "#question"}], "children": [
                    {"components": [{"type": "Label", "key": "question"}]}]}]}]}]}})");
        // The base class has already loaded a town. Unloading first and loading again after the
        // spawn lets the new controllers take part in the load; the steps between give them time
        // to start.
        Get().Unload();
        Assets::Get<Template>("streets")->Spawn();
        Step(10);
        Load({});
        Step(2);
    }

    /// Returns the centre of the map cell whose lowest corner is (x, z).
    static Vec3 Spot(int x, int z) { return {static_cast<float>(x) + 0.5f, 0, static_cast<float>(z) + 0.5f}; }
    // NodeAt(6, 2) looks up the point (6.5, 0, 2.5). The result is dereferenced unchecked, so x
    // and z must stay within the town, from -10 to 9.
    static Node& NodeAt(int x, int z) { return *Map::Instance()->At(Spot(x, z)); }

    /// Drops a record as the shop does, and returns whether a listener took the purchase over.
    static bool Drop(std::string_view record, Vec3 position) {
        const Shared entity(&Make(record, position));
        const bool isTaken = ShoppingController::OnCustomBuild.Any({*entity, true, {}});
        // The dropped record goes whether or not it was taken, so a listener cannot rely on it and
        // has to build its own. The Shared above keeps it valid until here.
        entity->Destroy();
        return isTaken;
    }

    /// Returns the JSON of a saved section.
    static std::string Text(const Value& section) { return section.Map()->ToJson(); }
};

}  // namespace Tolvar::SDK
