/*
 * Sets up a town for the tests of vehicles, visitors and their windows. The constructor adds
 * records and request generators to those of TestPeople, writes small view scenes and then points
 * the records at them. The helpers set item counts, tap entities, restart the town and build a
 * window from a few named parts, so that a test needs to give only the fields of the component it
 * checks.
 */
#pragma once

#include <gtest/gtest.h>

#include "characters/people/TestPeople.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/repair/ComponentRepairable.h"
#include "gui/windows/GUIManager.h"
#include "town/Types.h"

namespace Tolvar::SDK {

/// A town with records of a railway, a train, an airport and visitors. Vehicles take about two seconds each way.
/// The generator "freight" starts with a premade task of 2 bread and 1 wood, and then asks for 1 bread for 7 coins.
class TestTransport : public TestPeople {
public:
    // Both JSON texts are appended to lists of the base class, which is why they begin with a
    // comma. Ids tie them together: the train's requestGenerator 2 is the generator "freight".
    // Function pointers passed here replace RegisterTownTypes, so they must cover the town's types
    // too.
    explicit TestTransport(void (*registerTypes)() = RegisterTownTypes)
        : TestPeople(R"(,
        "railway": {"id": 10, "behaviour": {"type": "EntityRailway", "taskCount": "2"},
            "components": {"Repairable": {"isRepairable": true, "repairingDataPacks": [{"StartPrice": ["items#gem"]}]}}},
        "train": {"id": 11, "behaviour": {"type": "EntityTrain", "Price": ["items#coin 100"], "requestGenerator": 2}},
        "airport": {"id": 12, "behaviour": {"type": "EntityAirport"}},
        "hubs/": {"settings": {"componentSettings": {"UPG": {"UpgradeCount": 3}}},
            "hub": {"id": 13, "behaviour": {"type": "EntityAirport"}, "components": {"UPG": {"Upgrades": [
                {"Upgrade": {"type": "UpgradeRecipeIncome", "Multiplier": 3, "needsRecipes": false}, "Items": ["items#coin 10"]},
                {"Upgrade": {"type": "UpgradeRecipeIncome", "Multiplier": 4.9, "needsRecipes": false}},
                {"Upgrade": {"type": "UpgradeRecipeExp", "needsRecipes": false}}]}}}},
        "tourists/": {"settings": {"category": "tourists"},
            "mei": {"id": 14, "behaviour": {"type": "EntityTourist", "possibleCategories": ["homes"]}},
            "leo": {"id": 15, "behaviour": {"type": "EntityTourist", "possibleCategories": ["homes"]}},
            "zoe": {"id": 16, "behaviour": {"type": "EntityTourist", "possibleCategories": ["homes"]}}},
        "customers/": {"settings": {"category": "customers"},
            "cara": {"id": 17, "behaviour": {"type": "EntityCustomer", "generator": 0}},
            "carl": {"id": 18, "behaviour": {"type": "EntityCustomer", "generator": 0}},
            "cleo": {"id": 19, "behaviour": {"type": "EntityCustomer", "generator": 0}}})",
                     registerTypes, R"(,
        "freight": {"id": 2, "RequestList": {"CheckItemLevels": false, "SourceList": [{"Items": ["items#bread"]}]},
            "PremadeQuests": [{"ID": 0, "Tasks": ["items#bread 2", "items#wood 1"],
                               "Rewards": ["items#coin 5", "items#candy 3", "items#gem 9"]}]})") {
        // The formula contains a bracket followed by a quote, which would end a plain raw string,
        // hence the json delimiter. By this formula 90 seconds cost 2 gems.
        Fill(*GamePricing::Instance(), R"json({"timeToGems": {"86400": "ceil(V / 60)"}})json");
        Write("views/railway.json", R"({"object": {"components": [{"type": "EntityRailwayView", "driver": 5}]}})");
        Write("views/train.json",
              R"({"object": {"components": [{"type": "EntityTrainView", "buyButton": "#buy"}], "children": [
            {"name": "buy", "components": [{"type": "BubbleButton", "key": "buy"}]},
            {"components": [{"type": "Train", "PathIn": "#track"}]},
            {"components": [{"type": "BezierPath", "key": "track"}], "children": [{"position": [6, 0, 0]}, {}]}]}})");
        // The two paths join the same points in opposite directions: "out" runs from home to far,
        // 4 units along z, and "in" comes back.
        Write("views/airport.json",
              R"({"object": {"components": [{"type": "AirportViewController", "vehicle": "#plane"}],
            "children": [{"key": "home"}, {"key": "far", "position": [0, 0, 4]}, {"components": [
                {"type": "VehiclePath", "key": "out", "points": [{"target": "#home"}, {"target": "#far", "speed": 20}]},
                {"type": "VehiclePath", "key": "in", "points": [{"target": "#far"}, {"target": "#home", "speed": 20}]}]},
                {"components": [{"type": "AirplaneViewController", "key": "plane", "pathIn": "#in", "pathOut": "#out"}]}]}})");
        // The name is a std::string because it is joined to literals with +, which does not
        // compile for character pointers. The loop below joins nothing and can use pointers.
        for (const std::string name : {"railway", "train", "airport"}) {
            Fill(*TestEntities::Record(name), R"({"view": "views/)" + name + R"("})");
        }
        for (const char* name : {"mei", "leo", "zoe", "cara", "carl", "cleo"}) {
            Fill(*TestEntities::Record(name), R"({"view": "views/walker"})");
        }
    }

    template<class T>
    static T& The() {
        // The result is not checked, so a T must exist, and with several the first one found is
        // returned.
        return *Registry().FindFirst<T>();
    }
    static double Count(std::string_view item) { return PlayerItems::Current()->ItemCount(item); }
    static void Own(std::string_view item, double count) {
        // Sets the count and does not add to it: with 3 coins, Own("coin", 10) adds 7 and
        // Own("coin", 1) adds -2.
        PlayerItems::Current()->AddItem(IdOf(item), count - Count(item), nullptr, ProcessMethod::NoCheck);
    }
    static void Tap(const EntityBase& entity) { entity.GetData<ComponentMapObjectData>()->OnObjectSelect(); }

    /// Saves, loads, and lets the vehicles arrive.
    void Restart() {
        Reload();
        RunFor(4);
    }

    /// Creates the interface with one window, whose component has `fields`. They can refer to the buttons "pay" and
    /// "other", the labels "price" and "text", the list "rewards" and the slider "bar".
    void SpawnWindow(const std::string& fields) {
        // Doubled braces are how fmt writes a single one. part("price", "Label") gives an object
        // named "price" with a Rect and a Label whose key is also "price". The text in "more"
        // follows the key, so it has to begin with a comma.
        const auto part = [](const char* name, const char* type, const char* more = "") {
            return fmt::format(
                R"({{"name": "{0}", "components": [{{"type": "Rect"}}, {{"type": "{1}", "key": "{0}"{2}}}]}})", name,
                type, more);
        };
        const std::vector parts{part("pay", "Button"),       part("other", "Button"),
                                part("price", "Label"),      part("text", "Label"),
                                part("bar", "UITimeSlider"), part("rewards", "GUIList", R"(, "prefab": "card")")};
        // The three braces around "fields" leave one pair in the result, so "fields" is the inside
        // of a JSON object, without braces of its own.
        SpawnWindows(fmt::format(R"({{"active": false, "components": [{{"type": "Rect"}}, {{{}}}], "children": [{}]}})",
                                 fields, fmt::join(parts, ", ")),
                     "");
    }
    template<class T>
    static T& Part(const Component& window, std::string_view name) {
        const auto all = window.GetObject().FindAllBelow<T>(Search::All);
        // The first star follows the iterator and the second the Ref, so the reference stays valid
        // after the local list is gone. The name is not checked: a part of that name with a T must
        // exist.
        return **std::ranges::find_if(all, [&](const Ref<T>& part) { return part->GetObject().Name() == name; });
    }
};

}  // namespace Tolvar::SDK
