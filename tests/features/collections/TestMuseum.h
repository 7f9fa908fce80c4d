#pragma once

#include <string>

#include "collections/albums/EntityCollections.h"
#include "collections/Types.h"
#include "itemgui/lootboxes/TestLootboxes.h"

namespace Tolvar::SDK {

/// A player with a museum. Its collections are "lunch" (2 bread and a cake, endless, consumed), "tools" (an axe, at
/// most twice, kept) and, in another category, "timber" (a wood).
class TestMuseum : public TestLootboxes {
public:
    /// `fields` are those of the museum's entity.
    explicit TestMuseum(const std::string& fields = R"("rewards": [])", const std::string& windows = "{}")
        : TestLootboxes(
              windows,
              R"({"house": {"id": 1}, "museum": {"id": 2, "components": {"Repairable": {"isRepairable": true}},
                            "behaviour": {"type": "EntityCollections", )" +
                  fields + "}}}",
              RegisterCollectionsTypes) {
        AddDatabase("collections", R"({"type": "CollectionDatabase", "records": {
            "home/": {"settings": {"category": "home", "categoryLocaleName": "home"},
                "lunch": {"id": 0, "isInfinite": true, "removeItemsAtComplete": true,
                          "itemsGoal": ["items#cake", "items#bread 2"], "itemsRewards": ["items#coin 10"]},
                "tools": {"id": 1, "maxCount": 2, "itemsGoal": ["items#axe"], "itemsRewards": ["items#coin 1"]}},
            "forest/": {"settings": {"category": "forest", "categoryLocaleName": "forest"},
                "timber": {"id": 2, "itemsGoal": ["items#wood"]}}}})");
        Make("museum");
    }

    static EntityCollections& Museum() { return *EntityCollections::Current(); }
    static ItemCollections& Lunch() { return *Museum().Collections()[0]; }
    static ItemCollections& Tools() { return *Museum().Collections()[1]; }

    static void GatherLunch() {
        Own("bread", 2);
        Own("cake", 1);
    }
};

}  // namespace Tolvar::SDK
