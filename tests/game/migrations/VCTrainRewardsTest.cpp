/*
 * Puts a request with 25 coins and 25 wood on a train, saves the town, and loads that save as
 * version 1.2 with the migration spawned. The train's rewards are then read from the loaded town.
 */
#include "game/Types.h"
#include "town/TestTransport.h"
#include "town/transport/EntityTrain.h"

namespace Tolvar::SDK {

TEST(VCTrainRewards, LimitsOnlyWeightlessRewards) {
    TestTransport town(Game::RegisterGameTypes);
    TestItems::Record("coin")->Weight = ItemData::WeightMode::Weightless;
    const auto request = MakeShared<QuestInfo>();
    for (const char* item : {"coin", "wood"}) {
        request->Rewards.push_back(MakeShared<QuestReward>(town.IdOf(item), 25, QuestRewardVisibility::Normal));
    }
    town.Put<EntityTrain>("train").Requests = {request};
    town.Write("migration.json",
               R"({"object": {"components": [{"type": "VCTrainRewards", "Packs": [{"AnyVersion": true}]}]}})");
    Assets::Get<Template>("migration")->Spawn();

    ProfileDictionary profile = town.Save();
    profile["ver"] = "1.2";
    profile["lvl"] = "9";
    town.Get().Unload();
    town.Load(profile);
    town.Step(10);
    const ItemList rewards = town.The<EntityTrain>().RewardItems();
    ASSERT_EQ(rewards.size(), 2u);
    // The weightless coins are cut from 25 to 10, and the wood keeps its amount.
    EXPECT_EQ(rewards[0]->Count(), 10);
    EXPECT_EQ(rewards[1]->Count(), 25);
}

}  // namespace Tolvar::SDK
