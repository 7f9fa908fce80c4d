/*
 * Extends the task fixture with effects, triggers, goods and bundle settings, enough to run a
 * whole purchase. Goods name triggers, and triggers name items, tasks or effects, so buying
 * something leads through a trigger to gems, a generated gift or a timed effect. Each database is
 * added after the ones its records refer to.
 */
#pragma once

#include "items/goods/GoodsData.h"
#include "items/tasks/TestTasks.h"

namespace Tolvar::SDK {

/// A TestInventory with a few effects, triggers and goods, and a build that uses the stand-in store.
class TestGoods : public TestTasks {
public:
    // The drop probability of 1 makes the cake certain, so tests can count it.
    TestGoods()
        : TestTasks(R"({"all/": {"settings": {"ItemDropProbability": 1},
                        "gift": {"id": 0, "RewardList": {"SourceList": [{"Items": ["items#cake"]}]}}}})") {
        AddDatabase("effects", R"({"type": "EffectDatabase", "records": {"haste": {"id": 0, "value": "P"}}})");
        // P is the number written behind the trigger's name: "triggers#gems 10" gives 10 gems.
        AddDatabase("triggers", R"({"type": "TriggerDatabase", "records": {
            "gems": {"id": 1, "controller": {"type": "TCAddItem", "items": ["items#gem P + AC"]}},
            "wood": {"id": 12, "isSilent": false, "controller": {"type": "TCAddItem", "items": ["items#wood P + AC * 100"]}},
            "gift": {"id": 3, "controller": {"type": "TCCallGenerator", "generators": ["tasks#gift"]}},
            "haste": {"id": 4, "controller": {"type": "TCStartEffect", "isMasterTrigger": true, "effectKey": "haste",
                                              "effects": ["effects#haste P"]}},
            "idle": {"id": 5, "isSilent": false}}})");
        // Each record serves a different path: a plain grant, a grant with a gift, a timed bundle,
        // and one that cannot be bought on the platform set below.
        AddDatabase("goods", R"({"type": "GoodsDatabase", "records": {
            "pouch": {"id": 0, "price": 3, "triggersList": ["triggers#gems 10"]},
            "chest": {"id": 1, "price": 4, "triggersList": ["triggers#gems 20", "triggers#gift"]},
            "boost": {"id": 2, "price": 0.99, "bundleType": "Timer", "timer": 3600, "syncList": ["triggers#haste 2"]},
            "banned": {"id": 3, "disableOnPlatforms": ["ANDROID"]}}})");
        AddDatabase("Bundles", R"({"type": "BundleManager", "bundles": [{"BundleName": "", "Platform": "ANDROID",
            "data": [{"type": "BundleDataBilling", "CustomPaymentSuffix": "town", "UseStandInStore": true}]}]})");
    }

    static TriggerData& Trigger(std::string_view name) { return *TriggerDatabase::GetTrigger(name); }
    static GoodsData& Goods(std::string_view name) { return *GoodsDatabase::GetByName(name); }
    static EffectData& Haste() { return *EffectDatabase::GetEntryByName("haste"); }
    void Wait(int seconds) {
        // Moves the clock first and then runs a few frames, in which the game can react to the new
        // time.
        PassTime(seconds);
        Step(8);
    }
};

}  // namespace Tolvar::SDK
