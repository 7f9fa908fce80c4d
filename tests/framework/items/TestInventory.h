/*
 * Joins the item database of TestItems with a test player and gives that player two storages.
 * TestItems is the first base, so its content is in place before the player is built. The static
 * helpers then let tests add and count items by name.
 */
#pragma once

#include "items/inventory/ExternalStorageManager.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/Payment.h"
#include "items/TestItems.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {

/// A player with a barn for goods (capacity 30, plus 10 per level) and a purse for all other items.
class TestInventory : public TestItems, public TestPlayer {
public:
    // The defaults are pasted into the JSON as they are and must form a list, such as ["items#coin
    // 50"]. Doubled braces are fmt's way to write a single one.
    explicit TestInventory(const char* defaults = "[]") : TestPlayer({}, RegisterItemTypes) {
        Fill(Items(), fmt::format(R"({{
            "itemsDefault": {},
            "storages": [
                {{"storageName": "purse"}},
                {{"storageName": "barn", "filters": [{{"categoryFilter": ["goods"], "includeUntagged": true}}],
                  "defaultSize": {{"valueBase": 30, "valueIncrement": 10, "maxLevel": 5,
                                   "upgradeItems": [{{"level": 0, "upgradeItems": ["items#coin 10"]}}]}}}}
            ]}})",
                                  defaults));
        // The storages have just been replaced, so the cache is rebuilt before the empty profile
        // is loaded.
        Items().InitCacheForced();
        Load({});
    }

    // Looks up the current items on each call, so it needs a live player.
    static PlayerItems& Items() { return *PlayerItems::Current(); }
    static Storage& Barn() { return Items().GetStorage("barn"); }
    static int ID(std::string_view name) { return TestItems::Record(name)->ID(); }
    static bool Add(std::string_view name, double count, ProcessMethod method = ProcessMethod::NoCheck) {
        return Items().AddItem(ID(name), count, nullptr, method);
    }
    static double Count(std::string_view name) { return Items().ItemCount(name); }
};

}  // namespace Tolvar::SDK
