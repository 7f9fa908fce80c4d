/*
 * Sets up a playable town for zoo tests: a camera, a map, a request database and a table of entity
 * records, all described as JSON text. The constructor lays the scene out once and runs a first
 * step. After that a test makes entities by record key and steps the game so that they can settle.
 * Pens and apes are looked up in the shared registry on demand, so the fixture keeps no references
 * to them.
 */
#pragma once

#include "characters/people/TestPeople.h"
#include "entities/registry/EntitiesTransfer.h"
#include "town/Types.h"
#include "town/zoo/EntityAviary.h"

namespace Tolvar::SDK {

/// A scene that is both the town and the zoo. The pen holds two apes and asks for one loaf of bread for each of them.
/// The cub needs a loaf and a cake for each of its three steps.
class TestZoo : public testing::Test, public TestQuests {
protected:
    TestZoo() : TestQuests(Kinds, RegisterTownTypes) {
        SceneObject& eye = SceneObject::Create("camera");
        eye.SetTag("MainCamera");
        eye.Add<Camera>();
        SceneObject::Create("pricing").Add<GamePricing>();
        // Both settings files are in place before the map is added and before the first step runs.
        Write("NodeCheckers.json", R"({"type": "NodeCheckers", "all": [{"type": "NodeCheckerFree"}]})");
        Write("MapSettings.json", R"({"type": "MapSettings", "tagSettings": {"Normal": {}, "Path": {}}})");
        Fill(SceneObject::Create("map").Add<Map>(), R"({"size": [20, 20]})");
        // Chance and item values are kept out of the result: the drop probability is 0 and the
        // price formula is the constant 7, so a request pays 7 coins whatever it asks for.
        AddDatabase("tasks", R"({"type": "TaskDatabase", "records": {"requests/": {
            "settings": {"TaskItemCount": "UC", "ItemDropProbability": 0,
                         "CurrencyRewards": [{"Type": "items#coin", "PriceFormula": 7}]},
            "food": {"id": 0, "Arguments": {"UC": 0},
                     "RequestList": {"CheckItemLevels": false, "SourceList": [{"Items": ["items#bread"]}]}}}}})");
        Fill(SceneObject::Create("transfers").Add<EntitiesTransfer>(), R"({"targetScene": "zoo"})");
        SetTime(TestPeople::Noon);
        Step();
    }

    template<class T>
    T& Put(std::string_view record) {
        // T has to match the behaviour type of the record, as EntityAviary does for "pen". The
        // cast is to a reference, so a wrong pair throws std::bad_cast instead of giving null.
        EntityBase& made = Make(record);
        Step(3);
        return dynamic_cast<T&>(made);
    }
    /// Creates a pen and repairs it, which brings its first ape and its first request.
    EntityAviary& OpenPen() {
        Put<EntityAviary>("pen").SetRepaired(true);
        return Pen();
    }
    // Needs at least one pen, because the result of the search is dereferenced unchecked. With
    // several pens it gives the first one found.
    static EntityAviary& Pen() { return *Registry().FindFirst<EntityAviary>(); }
    // Counts over the whole registry, so an ape made outside the pen is included.
    static size_t Apes() { return Registry().FindAll<EntityZooAnimal>().size(); }
    static int IdOf(std::string_view item) { return TestItems::Record(item)->ID(); }
    void ReloadAndShow() {
        Reload();
        Step(5);
    }
    /// Creates the interface with these windows. Lists can use the template "card".
    void SpawnWindows(const std::string& windows) {
        // The argument is pasted between the brackets of a JSON list, so several windows need
        // commas between them and none after the last.
        Write("card.json",
              R"({"object": {"components": [{"type": "Rect"}, {"type": "DragItemPrefab", "Image": "#icon"}],
            "children": [{"key": "icon", "components": [{"type": "Rect"}, {"type": "Image"}]}]}})");
        Write(
            "screen.json", R"({"object": {"components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
            "children": [)" + windows +
                               "]}}");
        Assets::Get<Template>("screen")->Spawn();
        Step(10);
    }

private:
    // Records refer to each other by key, as in "#ape" and "#pen", so renaming one means changing
    // its users too. The rewards of the cub are listed out of order on purpose of coverage or not,
    // they are found by progress: 5 coins at 1 and 2 gems at 3.
    static constexpr const char* Kinds = R"({
        "pen": {"id": 1, "view": "views/house",
            "behaviour": {"type": "EntityAviary", "unitType": "#ape", "maxUnits": 2, "generator": 0},
            "components": {"MAP": {"size": [2, 1, 2]}, "Repairable": {"isRepairable": true, "repairingDataPacks": [
                {"StartPrice": ["items#wood 2"], "time": 60}]}}},
        "ape": {"id": 2, "view": "views/tree", "behaviour": {"type": "EntityZooAnimal"},
            "components": {"SHOP": {"packs": [{"level": 1, "price": "items#coin 10"}]}}},
        "cub": {"id": 3, "view": "views/tree", "behaviour": {"type": "EntityZooCompanion", "zooEntity": "#ape",
            "presentRewards": [{"progress": 3, "rewards": ["items#gem 2"]}, {"progress": 1, "rewards": ["items#coin 5"]}],
            "states": [{"type": "MetricsState", "metrics": [
                {"max": 1, "items": [{"itemType": "items#bread", "meterPerItem": 1}]},
                {"max": 1, "items": [{"itemType": "items#cake", "meterPerItem": 1}]}]}]}},
        "desk": {"id": 4, "behaviour": {"type": "EntityDeskZoo", "zooLootbox": 1, "TasksToBonus": 2}},
        "tourist": {"id": 5, "behaviour": {"type": "EntityTourist"}},
        "neighbour": {"id": 6, "behaviour": {"type": "EntityNPC"}},
        "sign": {"id": 7, "view": "views/tree", "behaviour": {"type": "EntityZoo", "zooLevel": 3}},
        "zebra": {"id": 8, "view": "views/tree", "behaviour": {"type": "EntityZebra", "parentData": "#pen"}},
        "hero": {"id": 9, "view": "views/tree",
            "behaviour": {"type": "EntityAvatar", "handles": [{"type": "InteractionHandleZooCompanion"}]}}})";
};

}  // namespace Tolvar::SDK
