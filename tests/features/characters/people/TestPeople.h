/*
 * Builds the town that the character and pet tests share: a map, a camera, pricing, entity
 * records, task generators and a clock set to noon. The constructor passes the records to
 * TestQuests, then creates the scene objects and files, and ends with a first step. Tests then add
 * entities with Put, some of them an interface with SpawnWindows, and move time on with RunFor.
 * Derived fixtures extend the records and generators through the constructor's strings.
 */
#pragma once

#include "characters/people/EntityCitizen.h"
#include "characters/Types.h"
#include "engine/drawing/Camera.h"
#include "items/payment/GamePricing.h"
#include "items/tasks/TaskDatabase.h"
#include "items/tasks/Tasks.h"
#include "progression/TestQuests.h"
#include "units/walking/Unit.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

/// A town with a map, and records of homes and characters. Each request that the task generator "bread" makes asks for
/// one loaf.
class TestPeople : public TestQuests {
public:
    /// `moreRecords` and `moreGenerators` hold further records, each preceded by a comma.
    explicit TestPeople(const std::string& moreRecords = "", void (*registerTypes)() = RegisterCharactersTypes,
                        const std::string& moreGenerators = "")
        : TestQuests(R"({
        "homes/": {"settings": {"category": "homes"},
            "house": {"id": 1, "view": "views/house", "components": {"MAP": {"size": [2, 1, 2]}}}},
        "npc": {"id": 2, "view": "views/tree", "behaviour": {"type": "EntityNPC"}},
        "ann": {"id": 3,
            "behaviour": {"type": "EntityCitizen", "possibleCategories": ["homes"]}},
        "bob": {"id": 4,
            "behaviour": {"type": "EntityCitizen", "possibleCategories": ["homes"]}},
        "idler": {"id": 5,
            "behaviour": {"type": "EntityCitizen", "generators": [], "possibleCategories": ["homes"]}})" +
                         moreRecords + "}",
                     registerTypes) {
        SceneObject& eye = SceneObject::Create("camera");
        eye.SetTag("MainCamera");
        eye.Add<Camera>();
        SceneObject::Create("pricing").Add<GamePricing>();
        Write("NodeCheckers.json", R"({"type": "NodeCheckers", "all": [{"type": "NodeCheckerFree"}]})");
        Write("MapSettings.json", R"({"type": "MapSettings", "tagSettings": {"Normal": {}}})");
        Fill(SceneObject::Create("map").Add<Map>(), R"({"size": [20, 20]})");
        // Rewards have to be predictable: no random drops, and exactly seven coins for a bread
        // request. `moreGenerators` lands inside "requests/" after "gifts", so added generators
        // come under the same settings.
        AddDatabase("tasks", R"({"type": "TaskDatabase", "records": {
            "requests/": {
                "settings": {"TaskItemCount": 1, "ItemDropProbability": 0,
                             "CurrencyRewards": [{"Type": "items#coin", "PriceFormula": 7}]},
                "bread": {"id": 0, "RequestList": {"CheckItemLevels": false, "SourceList": [{"Items": ["items#bread"]}]}},
                "gifts": {"id": 1, "PremadeQuests": [
                    {"ID": 0, "Rewards": ["items#coin 5", "items#gem 2"]},
                    {"ID": 1, "Rewards": ["items#candy 1"]}]})" +
                                 moreGenerators + "}}}");
        Write("views/walker.json", R"({"object": {"name": "walker", "components": [{"type": "Unit", "Speed": 4}]}})");
        // The base constructor takes the records before Write can be called, so the citizens get
        // their walker view afterwards.
        for (const char* name : {"ann", "bob", "idler"})
            Fill(*TestEntities::Record(name), R"({"view": "views/walker"})");
        SetTime(Noon);
        Step();
    }

    // Twelve hours past a multiple of 24 hours, in seconds. The LL keeps the product in 64 bits,
    // since 60,480,043,200 doesn't fit in 32.
    static constexpr int64_t Noon = (700'000LL * 24 + 12) * 3600;

    /// Creates an entity, and waits until it has started and has a view.
    template<class T = EntityCitizen>
    T& Put(std::string_view record, Vec3 position = {}) {
        EntityBase& made = Make(record, position);
        Step(3);
        // Throws std::bad_cast if the record makes another class, as Put("house") without a
        // template argument would.
        return dynamic_cast<T&>(made);
    }

    /// Creates the interface with these windows and links to entity classes. Lists can use the template "card".
    void SpawnWindows(const std::string& windows, const std::string& behaviourLinks) {
        Write("card.json",
              R"({"object": {"components": [{"type": "Rect"}, {"type": "DragItemPrefab", "Image": "#icon"}],
            "children": [{"key": "icon", "components": [{"type": "Rect"}, {"type": "Image"}]}]}})");
        // `windows` follows the camera child and a comma, so it must hold at least one window and
        // must not begin with a comma. Both templates are written before the screen is spawned
        // from them.
        Write("screen.json", R"({"object": {"components": [{"type": "Rect"}, {"type": "Canvas", "camera": "#eye"},
            {"type": "GUIManager", "canvasCamera": "#eye"}, {"type": "EntityGUIManager", "behaviourLinks": [)" +
                                 behaviourLinks + R"(]}],
            "children": [{"key": "eye", "components": [{"type": "Camera"}]}, )" +
                                 windows + "]}}");
        Assets::Get<Template>("screen")->Spawn();
        Step(10);
    }

    /// Lets game time and the clock pass together.
    void RunFor(int seconds) {
        for (int i = 0; i < seconds; ++i) {
            PassTime(1);
            // Eight steps of 1/8 add up to the one second by which the clock has just moved.
            Step(8, 1.0 / 8);
        }
    }

    static Ref<TaskData> Generator(std::string_view name) { return TaskDatabase::Instance()->Get(name); }
    static int IdOf(std::string_view item) { return TestItems::Record(item)->ID(); }
};

}  // namespace Tolvar::SDK
