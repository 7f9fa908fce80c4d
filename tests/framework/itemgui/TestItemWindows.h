/*
 * Sets up a player with two storages and a whole interface around the windows that a test
 * describes in JSON. The constructor prepares the storages first and spawns the interface last, so
 * the windows start with a ready inventory. Tests then reach components by their path and compare
 * texts, or whole lists through Cards.
 */
#pragma once

#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "entities/TestEntities.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/Types.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

/// A player with a purse and a barn, and a UI with the test's windows.
class TestItemWindows : public TestEntities {
public:
    explicit TestItemWindows(const std::string& windows, const std::string& records = TestEntities::Records,
                             void (*registerTypes)() = RegisterItemGuiTypes)
        : TestEntities(records, registerTypes) {
        // Only the barn has a filter and a size: it takes goods and items without a tag, starts
        // from a size of 30, and its first upgrade costs 10 coins and 2 wood.
        Fill(Items(), R"({"storages": [
            {"storageName": "purse"},
            {"storageName": "barn", "filters": [{"categoryFilter": ["goods"], "includeUntagged": true}],
             "defaultSize": {"valueBase": 30, "valueIncrement": 10,
                             "upgradeItems": [{"level": 0, "upgradeItems": ["items#coin 10", "items#wood 2"]}]}}
        ]})");
        // The storages were only just filled in, so what the inventory caches has to be set up
        // afresh before anything is loaded.
        Items().InitCacheForced();
        Load({});
        // The card and the tab are written before the interface is spawned, because lists in the
        // windows may name them as prefabs.
        Write("card.json", R"({"object": {"components": [
            {"type": "Rect"}, {"type": "Label", "key": "text"}, {"type": "ItemPrefab", "Text": "#text"}]}})");
        Write("tab.json", R"({"object": {"components": [
            {"type": "Rect"}, {"type": "Button", "key": "button"}, {"type": "TabItem", "myButton": "#button"}]}})");
        Write("interface.json",
              R"({"object": {"components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
                                               "children": [)" +
                  windows + "]}}");
        interface = &Assets::Get<Template>("interface")->Spawn();
        Step(20);
    }

    static PlayerItems& Items() { return *PlayerItems::Current(); }
    static void Own(std::string_view item, double count) {
        const int id = TestItems::Record(item)->ID();
        // Only the difference is added: with 3 owned and 5 wanted it is 2, and with more owned
        // than wanted it is negative.
        Items().AddItem(id, count - Items().ItemCount(id), nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
    }
    static double Count(std::string_view item) { return Items().ItemCount(item); }

    /// Finds a component by its path from the UI root, such as "store/items".
    template<class T>
    T& Part(const std::string& path) const {
        // The path must lead to an object that has the component, as neither result is checked
        // before it is used.
        return *interface->Descendant(path)->Find<T>();
    }
    std::string Text(const std::string& path) const { return Part<Label>(path).Text(); }
    /// Formats the cards of a list as "wood 5, bread 2".
    std::string Cards(const std::string& list) const {
        std::string cards;
        for (const Ref<ItemPrefab>& card : Part<GUIList>(list).Items<ItemPrefab>()) {
            // The name comes from the card's item but the number from its label, so a card showing
            // an outdated count is noticed. The label must sit on the card's own object.
            cards += (cards.empty() ? "" : ", ") + card->Entry()->Name() + " " + card->Find<Label>()->Text();
        }
        return cards;
    }

    Ref<SceneObject> interface;
};

}  // namespace Tolvar::SDK
