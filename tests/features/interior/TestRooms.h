/*
 * Sets up a small rooms database in memory and activates the controller on it, which gives the
 * interior tests a common world with an open kitchen and a closed attic. The static helpers fetch
 * the current controller on each call, so they hold no pointers across a reload or a change of
 * profile. Tests may alter the kitchen's data in place before they act.
 */
#pragma once

#include "interior/rooms/InteriorController.h"
#include "interior/Types.h"
#include "progression/TestStages.h"

namespace Tolvar::SDK {

/// A kitchen with three stages: clear the junk, then choose a floor, and choose a sofa, which takes a second.
class TestRooms : public TestStages {
public:
    TestRooms() : TestStages(Records, RegisterInteriorTypes) {
        // A new kitchen offers junk and sofa, while floor has to wait for junk at level 1. Item 5
        // is asked for once by junk and twice by floor, 3 in all.
        AddDatabase("rooms", R"({"type": "RoomDatabase", "records": {"attic": {"id": 2}, "kitchen": {
            "id": 1, "defaultUnlock": true, "defaultVariant": "v0",
            "items": [{"name": "junk", "variants": [{"name": "v0"}]},
                      {"name": "floor", "variants": [{"name": "v0"}, {"name": "v1"}, {"name": "v2"}]},
                      {"name": "sofa", "variants": [{"name": "v0"}, {"name": "v1"}]}],
            "itemGroups": [
                {"name": "junk", "itemList": ["junk"], "levels": [{"itemStates": [{"item": "junk", "change": "Empty"}]}]},
                {"name": "floor", "itemList": ["floor"], "lockedVariants": [{"variant": "v2", "lockType": "video"}],
                 "levels": [{"itemStates": [{"item": "floor", "change": "Upgraded"}],
                             "prerequisites": [{"name": "junk", "level": 1}]}]},
                {"name": "sofa", "itemList": ["sofa"], "levels": [{"itemStates": [{"item": "sofa", "change": "Upgraded"}]}]}],
            "stages": [{"name": "junk", "level": 1, "price": [{"_id": 5, "count": 1}]},
                       {"name": "floor", "level": 1, "price": [{"_id": 5, "count": 2}, {"_id": 8, "count": 1}]},
                       {"name": "sofa", "level": 1, "delayOnComplete": 1}],
            "rewards": [{"stepCount": 1, "items": [{"_id": 0, "count": 10}]}, {"stepCount": 3, "items": [{"_id": 0, "count": 5}]}]}}})");
        Interiors().OnActivated();
    }

    static InteriorController& Interiors() { return *InteriorController::Current(); }
    static IRoom& Kitchen() { return *Interiors().GetRoomByName("kitchen"); }
    static const RoomStage& StageOf(const char* name) { return *Kitchen().Data()->GetStage(name); }
    // The default "v1" serves junk too, though its item lists only "v0": that stage empties the
    // item, so tests complete it without naming a look.
    static void Pick(const char* stage, const char* variant = "v1") {
        Kitchen().PickVariantInStage(StageOf(stage), variant);
    }
    static double Coins() { return PlayerItems::Current()->ItemCount("coin"); }
    // Puts a space after each name, the last included: junk and sofa give "junk sofa ", and no
    // stages give an empty string.
    static std::string Listed(const IRoom::Stages& stages) {
        std::string names;
        for (const RoomStage* stage : stages) names += stage->name + " ";
        return names;
    }
};

}  // namespace Tolvar::SDK
