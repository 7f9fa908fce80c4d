/*
 * Follows the upgrades of one bakery from payment or video to their effects, through a restart and
 * to the end of the bakery. The fixture's helpers read recipe times, experience and prices from
 * the job queue and GamePricing, so the tests see what an upgrade changes and not just its state.
 * Upgrades are taken in order with TakeUpgrade or jumped over with ForceSetLevel, and the two
 * treat repeated time effects differently.
 */
#include "core/facades/TestAds.h"
#include "entities/upgrades/TestUpgrades.h"

namespace Tolvar::SDK {

namespace {

class ComponentUpgradesTest : public TestUpgrades {
protected:
    using Result = ComponentUpgradesData::CanTakeUpgradeResult;

    static int RecipeTime(size_t recipe = 0) {
        return The("bakery").GetData<ComponentJobQueueData>()->RecipeList[recipe]->Time;
    }
    static double BreadExperience() { return GamePricing::GetFinalExp(TestItems::Record("bread")); }
    static double CakePrice() { return GamePricing::GetFinalPrice(TestItems::Record("cake")); }
};

TEST_F(ComponentUpgradesTest, APackIsPaidAndRewardedOnce) {
    const auto* first = Upgrades().NextUpgrade();
    EXPECT_EQ(Upgrades().TakeUpgrade(first), Result::NeedItems);
    Give("wood", 9);
    EXPECT_EQ(Upgrades().TakeUpgrade(first), Result::Success);
    // Taking the same pack again is an error that costs and gives nothing: wood stays at 9 - 2 = 7
    // and coins at 5.
    EXPECT_EQ(Upgrades().TakeUpgrade(first), Result::Error);
    EXPECT_EQ(Count("wood"), 7);
    EXPECT_EQ(Count("coin"), 5);
    // The first pack halves the time: 61 * 0.5 = 30.5, which is expected as 30.
    EXPECT_EQ(RecipeTime(), 30);
    EXPECT_EQ(RecipeTime(1), -1) << "the hidden recipe stays hidden";
    EXPECT_EQ(Names(Upgrades().GetRequiredItems(*Upgrades().NextUpgrade())), "wood x3");
}

TEST_F(ComponentUpgradesTest, AVideoPackIsTakenOnlyAfterTheWholeVideo) {
    Upgrades().ForceSetLevel(3);
    EXPECT_EQ(Upgrades().TakeUpgrade(Upgrades().NextUpgrade()), Result::NoAd);
    TestAds& ads = TestAds::Install();
    // Taking the pack only starts the video. The level stays at 3 until Finish reports the
    // outcome, and only Watched raises it to 4.
    for (const auto& [outcome, level] : {std::pair{TestAds::ClosedEarly, 3}, {TestAds::Watched, 4}}) {
        Upgrades().TakeUpgrade(Upgrades().NextUpgrade());
        EXPECT_EQ(Upgrades().UpgradeLevel(), 3);
        ads.Finish(outcome);
        EXPECT_EQ(Upgrades().UpgradeLevel(), level);
    }
}

TEST_F(ComponentUpgradesTest, EffectsSurviveALoadAndEndWithTheEntity) {
    // A level beyond the four upgrades takes all that there are, so no next one is left.
    Upgrades().ForceSetLevel(9);
    for (int load = 0; load < 2; ++load) {
        EXPECT_EQ(Upgrades().NextUpgradeIndex(), -1);
        EXPECT_FALSE(Upgrades().IsUpgradeTaken(0)) << "the later time effect replaces it";
        // Only the later time effect counts here: 61 * 0.25 = 15.25, expected as 15.
        EXPECT_EQ(RecipeTime(), 15);
        EXPECT_EQ(BreadExperience(), 5);
        // The price of 50 becomes 50 * 1.5 + 5 = 80, as the experience of 4 becomes 4 * 1.25 = 5.
        // A second application after the restart would show here.
        EXPECT_EQ(CakePrice(), 80);
        Restart();
    }
    The("bakery").Destroy();
    EXPECT_EQ(BreadExperience(), 4);
    EXPECT_EQ(CakePrice(), 50);
}

TEST_F(ComponentUpgradesTest, EffectsThatAreTakenOneByOneAddUp) {
    for (int i = 0; i < 3; ++i) Upgrades().TakeUpgrade(Upgrades().NextUpgrade(), ComponentUpgradesData::Cost::Free);
    for (int load = 0; load < 2; ++load) {
        // Both time effects hold here: 61 * 0.5 * 0.25 = 7.625, expected as 8.
        EXPECT_EQ(RecipeTime(), 8);
        Restart();
    }
}

TEST_F(ComponentUpgradesTest, ReadsStatesByNameOrNumberAndIgnoresOthers) {
    Upgrades().Deserialize(Json::Read(R"({"u": [2, "Active", "Odd", 77, 1, 1]})").To<Shared<JsonObject>>());
    // The number 2 and the name "Active" are understood, "Odd" and 77 become Inactive, and entries
    // past the fourth upgrade are dropped.
    EXPECT_EQ(Json::Write(Upgrades().Serialize()), R"({"u":["Deactivated","Active","Inactive","Inactive"]})");
}

TEST_F(ComponentUpgradesTest, DescribesEffectsAndHardPrices) {
    const auto describe = [](int index) { return Upgrades().GetUpgrade(index)->Upgrade->GetDescription(); };
    EXPECT_EQ(describe(1).Subicons.at(0).Text, "+25%");
    EXPECT_EQ(describe(2).StatsValue.at(0), (UpgradeData::Description::Stats{"50%", "25%"}));
    EXPECT_EQ(describe(3).Subicons.at(0).Text, "150%+5");
    EXPECT_EQ(Upgrades().GetUpgradeHardPrice(3)->Count(), 20);
    // Index 4 is the fifth upgrade in the record, past the UpgradeCount of 4.
    EXPECT_FALSE(Upgrades().GetUpgradeHardPrice(4));
}

}  // namespace

}  // namespace Tolvar::SDK
