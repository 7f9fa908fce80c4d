/*
 * Sets up a placed bakery with a job queue and upgrades, so that a derived test can begin with
 * Upgrades() straight away.
 */
#pragma once

#include "entities/production/ComponentJobQueue.h"
#include "entities/TestBuildings.h"
#include "entities/upgrades/ComponentUpgrades.h"

namespace Tolvar::SDK {

/// A town with a bakery that has four upgrades.
class TestUpgrades : public TestBuildings {
protected:
    // The record lists five upgrades while UpgradeCount admits four, so the last one serves to
    // test the limit. The two time upgrades, at indexes 0 and 2, let tests tell replacing from
    // adding up.
    explicit TestUpgrades(void (*registerOthers)() = nullptr)
        : TestBuildings(R"({"factories/": {
            "settings": {"componentSettings": {"UPG": {"UpgradeCount": 4}}},
            "bakery": {"id": 1, "view": "views/house", "components": {
                "JOB": {"recipeList": [{"item": "items#bread", "time": 61}, {"item": "items#plan", "time": -1}]},
                "UPG": {"Upgrades": [
                    {"Upgrade": {"type": "UpgradeMultiplyRecipeTime"}, "ItemDynamics": ["items#wood L + I + 1"],
                     "Rewards": ["items#coin 5"]},
                    {"Upgrade": {"type": "UpgradeRecipeExp", "Multiplier": 1.25}, "Items": ["items#wood 3"]},
                    {"Upgrade": {"type": "UpgradeMultiplyRecipeTime", "TimeMultiplier": 0.25}},
                    {"Upgrade": {"type": "UpgradeIncreasePrice", "Items": ["items#cake"], "Multiplier": 1.5, "Add": 5},
                     "forAd": true},
                    {"Upgrade": {"type": "UpgradeRecipeIncome"}}]}}}}})",
                        registerOthers) {
        Put("bakery", {});
    }

    // Looks the bakery up on each call, so the result is also right after a restart; a reference
    // kept from before may not be.
    static ComponentUpgradesData& Upgrades() { return *ComponentUpgradesData::Of(The("bakery")); }
};

}  // namespace Tolvar::SDK
