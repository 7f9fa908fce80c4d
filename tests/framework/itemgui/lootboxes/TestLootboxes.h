#pragma once

#include "itemgui/lootboxes/LootboxController.h"
#include "itemgui/TestItemWindows.h"

namespace Tolvar::SDK {

/// A player with two kinds of lootboxes. Box 0 holds 5 coins the first time, then gems, and a bonus of bread. Box 1 has
/// no generator, a character and a doubling video.
class TestLootboxes : public TestItemWindows {
public:
    explicit TestLootboxes(const std::string& windows = "{}", const std::string& records = Records,
                           void (*registerTypes)() = RegisterItemGuiTypes)
        : TestItemWindows(windows, records, registerTypes) {
        AddDatabase("tasks", R"({"type": "TaskDatabase", "records": {
            "settings": {"RewardSize": 1},
            "prize": {"id": 0, "PremadeQuests": [{"ID": 0, "Level": 0, "Rewards": ["items#coin 5"]},
                                                 {"ID": 1, "Level": 0, "Rewards": ["items#gem 2"]}]},
            "bonus": {"id": 1, "PremadeQuests": [{"ID": 0, "Level": 0, "Rewards": ["items#bread"]}]}}})");
        AddDatabase("lootboxes", R"({"type": "LootboxData", "lootboxes": [
            {"id": 0, "rewardGenerator": 0, "bonusRewardGenerator": 1},
            {"id": 1, "majorCharacter": {"Entity": "entities#house"}, "doubleRewardTag": "twice"}]})");
    }

    /// Opens a box of coins whose callback appends `name` to `collected`.
    bool OpenCoins(int lootboxId, double coins, char name = '.') {
        return LootboxController::TryOpen(lootboxId,
                                          {.presetReward = {Some("coin", coins)},
                                           .onCollected = Action<>(&Items(), [this, name] { collected += name; })});
    }

    std::string collected;
};

}  // namespace Tolvar::SDK
