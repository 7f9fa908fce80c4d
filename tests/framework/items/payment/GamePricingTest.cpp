/*
 * Checks gem prices for waits and items, the hooks that alter them and what an item is worth after
 * upgrades. The fixture fills a GamePricing component with small tables, and the static calls
 * answer from it. A table's key is the highest amount its row covers, so a lookup takes the first
 * key not below the amount, and past the last key the last row still serves.
 */
#include "items/payment/GamePricing.h"

#include "engine/assets/Template.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {
namespace {

class Job final : public Component, public GamePricing::IHandle {
public:
    static void Describe(TypeBuilder<Job>& type) { type.Base<Component>(); }
    int Timer() const override { return seconds; }
    Ref<DatabaseEntry> Entry() const override { return entry; }

    int seconds = 0;
    Ref<DatabaseEntry> entry;
};

class OddPrices final : public ItemPriceOverride {
public:
    static void Describe(TypeBuilder<OddPrices>& type) { type.Name("OddPrices").Base<ItemPriceOverride>(); }
    // Zero leaves the price to the usual tables. The 12 for cake is the gem price of the whole
    // amount, not of one piece, so 20 cakes are raised to a gem each, 20.
    double ItemPrice(const ItemData& data) const override { return data.Name() == "cake" ? 12 : 0; }
};

class GamePricingTest : public testing::Test {
protected:
    GamePricingTest() {
        Type::Register<OddPrices>();
        test.Fill(SceneObject::Create("pricing").Add<GamePricing>(), R"({
            "timeToGems": {"60": 1, "3600": 10, "86400": "V / 3600 + L"},
            "settingsExpressions": {"goods": "X * 2"},
            "settingsMassExpressions": {"money": "NUM / 12"},
            "coinToGems": {"100": 1, "1000": 5},
            "tapSpeedup": {"100": 5}, "tapSettingsExpressions": {"goods": "X + 1"}})");
    }
    Ref<GamePricing::IHandle> Wait(int seconds, const Ref<ItemData>& entry = nullptr) {
        Job& job = SceneObject::Create("job").Add<Job>();
        job.seconds = seconds;
        job.entry = entry;
        return &job;
    }

    TestInventory test;
};

TEST_F(GamePricingTest, TimeCostsGemsByTable) {
    // 60 seconds still cost the first row's 1, and 61 fall in the second row at 10. Past 3600 the
    // formula counts: 7200 / 3600 + 1 = 3, and 360000, beyond the last key, gives 100 + 1 = 101.
    for (const auto& [seconds, price] :
         {std::pair{0, 0.0}, {1, 1.0}, {60, 1.0}, {61, 10.0}, {7200, 3.0}, {360000, 101.0}}) {
        EXPECT_EQ(GamePricing::SpeedUpPrice(seconds), price) << seconds;
    }
    EXPECT_EQ(GamePricing::SpeedUpPrice(61, test.Record("wood")), 20);
    EXPECT_EQ(GamePricing::SpeedUpPrice(61, test.Record("coin")), 10);
    EXPECT_EQ(GamePricing::TapSpeedUpTime(50), 5);
    EXPECT_EQ(GamePricing::TapSpeedUpTime(50, test.Record("wood")), 6);
}

TEST_F(GamePricingTest, ManyTimersAreCheaper) {
    // A null handle is let through. Two waits at 10 make 20, less a fifth here; with a money entry
    // among them a quarter comes off, leaving 15, in line with NUM / 12 for three handles.
    EXPECT_EQ(GamePricing::SpeedUpPrice({Wait(61), Wait(61), nullptr}), 16);
    EXPECT_EQ(GamePricing::SpeedUpPrice({Wait(61), Wait(61, test.Record("coin")), Wait(0)}), 15);
    EXPECT_EQ(GamePricing::SpeedUpPrice({Wait(0)}), 0);
    EXPECT_EQ(GamePricing::MassSpeedUpDiscount({}), 0);
}

TEST_F(GamePricingTest, HooksChangeEveryPrice) {
    int refreshes = 0;
    GamePricing::PriceCalculationModified.Add(nullptr, [&] { ++refreshes; });
    const Action<double&> half = [](double& price) { price /= 2; };
    GamePricing::TimePriceCalculate.Add(half);
    EXPECT_EQ(GamePricing::SpeedUpPrice(61), 5);
    EXPECT_EQ(GamePricing::SpeedUpPrice(61, test.Record("wood")), 5) << "halved, doubled by its category, halved";
    GamePricing::TimePriceCalculate.Remove(half);
    EXPECT_EQ(GamePricing::SpeedUpPrice(61), 10);
    EXPECT_EQ(refreshes, 2);
}

TEST_F(GamePricingTest, ItemsCostAGemAtLeast) {
    // Three wood fall in the row of 5. Four bread at 20 coins are worth 80, which is 1 gem by the
    // table, raised to one for each piece. A list is priced item by item, 5 + 4 = 9.
    EXPECT_EQ(GamePricing::ItemPrice(*test.Some("wood", 3)), 5);
    EXPECT_EQ(GamePricing::ItemPrice(*test.Some("bread", 4)), 4);
    EXPECT_EQ(GamePricing::ItemPrice(*test.Some("coin", 40)), 1) << "money may cost less";
    EXPECT_EQ(GamePricing::ItemPrice(Item(900, 3)), 0);
    EXPECT_EQ(GamePricing::ItemPrice({test.Some("wood", 3), test.Some("bread", 4)}), 9);

    test.Write("pricing.json", R"({"object": {"components": [
        {"type": "OddPrices", "key": "odd"},
        {"type": "Tolvar.SDK.GamePricing", "priceOverrides": ["#odd"]}]}})");
    Assets::Get<Template>("pricing")->Spawn();
    EXPECT_EQ(GamePricing::ItemPrice(*test.Some("cake", 5)), 12);
    EXPECT_EQ(GamePricing::ItemPrice(*test.Some("cake", 20)), 20);
    EXPECT_EQ(GamePricing::ItemPrice(*test.Some("bread", 4)), 4);
}

TEST_F(GamePricingTest, UpgradesChangeWhatItemsAreWorth) {
    GamePricing& pricing = *GamePricing::Instance();
    const Ref<ItemData>& bread = test.Record("bread");
    pricing.PriceMultiplier.Register(bread->ID(), "mill", [](double& price) { price *= 5; });
    // The same source registers again and replaces its first change, so bread goes 20 * 2 + 1 =
    // 41, without the factor of 5.
    pricing.PriceMultiplier.Register(bread->ID(), "mill", [](double& price) { price *= 2; });
    pricing.PriceMultiplier.Register(bread->ID(), "oven", [](double& price) { price += 1; });
    EXPECT_EQ(GamePricing::GetFinalPrice(bread), 41);
    pricing.PriceMultiplier.Unregister(bread->ID(), "mill");
    EXPECT_EQ(GamePricing::GetFinalPrice(bread), 21);
    EXPECT_EQ(GamePricing::GetFinalExp(bread), 4);
    EXPECT_EQ(GamePricing::GetFinalTime(test.Record("wood")), 60);
    EXPECT_EQ(GamePricing::GetFinalPrice(nullptr), 0);
}

}  // namespace
}  // namespace Tolvar::SDK
