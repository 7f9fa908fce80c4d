#include "orders/casino/EntityCasino.h"
#include "orders/casino/RouletteBarbViewController.h"
#include "orders/daily/EntityDaily.h"
#include "orders/Types.h"
#include "progression/TestQuests.h"

namespace Tolvar::SDK {
namespace {

constexpr const char* FairRecords = R"({
    "wheel": {"id": 1, "view": "views/house", "behaviour": {"type": "EntityCasino", "price": "items#wood 2"}},
    "post": {"id": 2, "view": "views/house", "behaviour": {"type": "EntityDaily",
        "guaranteedEverydayList": ["items#coin L"],
        "dailyRewards": [{"day": 1, "rewards": ["items#coin 10"]}, {"day": 2, "rewards": ["items#coin 20"]}],
        "weeklyRewards": [{"day": 3, "rewards": ["items#coin 100"]}]}}})";

class Fair : public testing::Test, public TestQuests {
protected:
    Fair() : TestQuests(FairRecords, RegisterOrdersTypes) {
        AddDatabase("triggers", R"({"type": "TriggerDatabase", "records": {
            "coins": {"id": 0, "controller": {"type": "TCAddItem", "items": ["items#coin P"]}}}})");
        Save();
    }

    /// Makes a wheel whose prizes are 1 to `count` coins. Only the first has a chance.
    static EntityCasino& MakeCasino(int count) {
        auto& casino = dynamic_cast<EntityCasino&>(Make("wheel"));
        std::vector<std::string> prizes;
        for (int i = 1; i <= count; ++i) {
            prizes.push_back(fmt::format(
                R"({{"type": "CasinoWeightedReward", "triggerRecords": ["triggers#coins {}"], "weight": {}}})", i,
                i == 1 ? 1 : 0));
        }
        Fill(casino.Generator(), fmt::format(R"({{"weightedRewards": [{}]}})", fmt::join(prizes, ", ")));
        return casino;
    }
    RouletteBarbViewController& MakeWheel(const std::string& fields = "") {
        std::vector<std::string> sectors, keys;
        for (int i = 0; i < 8; ++i) {
            keys.push_back(fmt::format(R"("#s{}")", i));
            sectors.push_back(fmt::format(R"({{"rotation": [0, 0, {}], "components": [
                {{"type": "Rect", "pivot": [0.5, 0], "size": [50, 100]}}, {{"type": "UIRouletteSector", "key": "s{}"}}]}})",
                                          -45 * i, i));
        }
        Write("spinner.json", fmt::format(R"({{"object": {{"components": [{{"type": "RouletteBarbViewController",
            "sectors": [{}], "rouletteBody": "#body", "rouletteDetector": "#pointer"{}}}],
            "children": [{{"key": "body", "children": [{}]}}, {{"key": "pointer", "position": [0, 100, 0]}}]}}}})",
                                          fmt::join(keys, ", "), fields, fmt::join(sectors, ", ")));
        return *Assets::Get<Template>("spinner")->Spawn().Find<RouletteBarbViewController>();
    }
    /// Spins the wheel and returns the prizes that it finished with.
    std::vector<Shared<ICasinoReward>> Spin(RouletteBarbViewController& wheel) {
        std::vector<Shared<ICasinoReward>> won;
        Subscriptions listening;
        listening.Add(wheel.OnFinish, &wheel, [&](Shared<ICasinoReward> prize) { won.push_back(prize); });
        wheel.Run();
        wheel.Run();
        Step(13 * 10, 0.1);
        return won;
    }
    static double Coins() { return PlayerItems::Current()->ItemCount("coin"); }
};

TEST_F(Fair, TheWheelStopsOnTheDrawnPrizeFromEveryPosition) {
    EntityCasino& casino = MakeCasino(8);
    RouletteBarbViewController& wheel = MakeWheel();
    wheel.UsePresetReward(casino);
    for (int start = 0; start < 8; ++start) {
        casino.GenerateRewards(8);
        wheel.SetRewards(casino.CurrentPrizes());
        wheel.SetPosition(start);
        EXPECT_EQ(wheel.GetReward(), casino.CurrentPrizes()[start]);
        const auto won = Spin(wheel);
        ASSERT_EQ(won.size(), 1u);
        EXPECT_EQ(won[0]->GetText(), "1");
        EXPECT_EQ(wheel.GetReward(), won[0]);
    }
}

TEST_F(Fair, APresetPrizeThatIsOnNoSectorIsPutOnOneAndServesOnce) {
    EntityCasino& casino = MakeCasino(8);
    RouletteBarbViewController& wheel = MakeWheel();
    wheel.UsePresetReward(casino);
    casino.GenerateRewards(8);
    const Shared<ICasinoReward> preset = casino.PresetReward = casino.CurrentPrizes()[0]->Clone();
    EXPECT_THAT(Spin(wheel), testing::ElementsAre(preset));
    EXPECT_FALSE(casino.IsPresetSet());
}

TEST_F(Fair, AFreelyRunningWheelComesToRestAndReportsWhatIsUnderThePointer) {
    EntityCasino& casino = MakeCasino(8);
    RouletteBarbViewController& wheel = MakeWheel(R"(, "usePhysics": true)");
    casino.GenerateRewards(8);
    wheel.SetRewards(casino.CurrentPrizes());
    const auto won = Spin(wheel);
    EXPECT_THAT(won, testing::ElementsAre(wheel.GetReward()));
}

TEST_F(Fair, AWonPrizeSurvivesASaveAndIsPaidForOnce) {
    EntityCasino& casino = MakeCasino(6);
    casino.GenerateRewards(8);
    EXPECT_THAT(TakeLog(), testing::HasSubstr("reward was reused"));
    casino.SetReward(casino.DetermineReward());
    const int sector = casino.CurrentRewardIndex();
    const Shared<JsonObject> saved = casino.Serialize();
    casino.SetReward(nullptr);
    casino.GenerateRewards(6);
    casino.Deserialize(saved);
    EXPECT_EQ(casino.CurrentRewardIndex(), sector);

    Give("wood", 3);
    const double coins = Coins();
    Subscriptions listening;
    listening.Add(PlayerItems::OnGlobalItemsUpdate, &casino, [&] { casino.TakeReward(1); });
    EXPECT_TRUE(casino.TakeReward(2));
    EXPECT_FALSE(casino.TakeReward(1));
    EXPECT_EQ(Coins(), coins + 2);
    EXPECT_EQ(PlayerItems::Current()->ItemCount("wood"), 1);
}

TEST_F(Fair, TheDailyBonusPaysEachDayOnceAndStartsAgainAfterItsLastWeeklyDay) {
    auto& daily = dynamic_cast<DailyBonus::EntityDaily&>(Make("post"));
    for (const double expected : {11, 21, 111, 11}) {
        const double before = Coins();
        daily.TodayRewards();
        daily.CollectReward();
        daily.CollectReward();
        EXPECT_EQ(Coins() - before, expected);
        daily.MoveToNextDay();
    }
}

}  // namespace
}  // namespace Tolvar::SDK
