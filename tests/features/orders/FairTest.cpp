/*
 * Checks a prize wheel and a daily bonus, from drawing a prize to paying it out, including saves,
 * videos, effects and lessons. The fixture adds its records to those of TestQuests and builds the
 * casino, the wheel and the windows on demand. The casino generates the prizes and draws one by
 * weight, the wheel shows them on its sectors and reports where it stops, and TakeReward pays.
 * MakeWheel has to run before MakeWindow, because the window's template includes the "spinner"
 * that MakeWheel writes.
 */
#include "core/facades/TestAds.h"
#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/fonts/FontColorSettings.h"
#include "gui/videos/UIVideoButton.h"
#include "gui/windows/GUIManager.h"
#include "orders/casino/EntityCasino.h"
#include "orders/casino/RouletteBarbViewController.h"
#include "orders/casino/UIRoulette.h"
#include "orders/daily/UIDailyBonus.h"
#include "orders/Types.h"
#include "player/effects/PlayerEffects.h"
#include "progression/TestQuests.h"

namespace Tolvar::SDK {
namespace {

// The amounts differ by a power of ten or a factor of two, so a sum reveals its parts. A first day
// pays 10 plus the guaranteed coin, which is 11; the third pays 1 + 10 + 100 = 111, as the two
// daily entries start over while the weekly one is added. A spin costs 2 wood.
constexpr const char* FairRecords = R"({
    "wheel": {"id": 1, "view": "views/house", "behaviour": {"type": "EntityCasino", "price": "items#wood 2"}},
    "post": {"id": 2, "view": "views/house", "behaviour": {"type": "EntityDaily",
        "guaranteedEverydayList": ["items#coin L"],
        "dailyRewards": [{"day": 1, "rewards": ["items#coin 10"]}, {"day": 2, "rewards": ["items#coin 20"]}],
        "weeklyRewards": [{"day": 3, "rewards": ["items#coin 100"]}]}}})";

class Fair : public testing::Test, public TestQuests {
protected:
    Fair() : TestQuests(FairRecords, RegisterOrdersTypes) {
        // The P is filled with the number written after the record's name, so "triggers#coins 5"
        // grants 5 coins.
        AddDatabase("triggers", R"({"type": "TriggerDatabase", "records": {
            "coins": {"id": 0, "controller": {"type": "TCAddItem", "items": ["items#coin P"]}}}})");
        Save();
    }

    /// Makes a wheel whose prizes are 1 to `count` coins. Only the first has a chance.
    static EntityCasino& MakeCasino(int count) {
        auto& casino = dynamic_cast<EntityCasino&>(Make("wheel"));
        std::vector<std::string> prizes;
        for (int i = 1; i <= count; ++i) {
            // Prize number i lies at index i - 1 and is worth i coins. With weight 1 for the first
            // and 0 for the others, a draw without a preset has a known result, the prize with the
            // text "1".
            prizes.push_back(fmt::format(
                R"({{"type": "CasinoWeightedReward", "triggerRecords": ["triggers#coins {}"], "weight": {}}})", i,
                i == 1 ? 1 : 0));
        }
        Fill(casino.Generator(), fmt::format(R"({{"weightedRewards": [{}]}})", fmt::join(prizes, ", ")));
        return casino;
    }
    // The text in `fields` is pasted behind the last field of the component, so it must be empty
    // or begin with a comma.
    RouletteBarbViewController& MakeWheel(const std::string& fields = "") {
        std::vector<std::string> sectors, keys;
        for (int i = 0; i < 8; ++i) {
            keys.push_back(fmt::format(R"("#s{}")", i));
            // Eight sectors of 45 degrees fill the circle. Each one turns about the middle of its
            // lower edge and is 100 high, so the sector that points upwards reaches the pointer at
            // y = 100.
            sectors.push_back(fmt::format(R"({{"rotation": [0, 0, {}], "components": [
                {{"type": "Rect", "pivot": [0.5, 0], "size": [50, 100]}}, {{"type": "UIRouletteSector", "key": "s{}"}}]}})",
                                          -45 * i, i));
        }
        Write("spinner.json",
              fmt::format(R"({{"object": {{"components": [{{"type": "RouletteBarbViewController", "key": "wheel",
            "sectors": [{}], "rouletteBody": "#body", "rouletteDetector": "#pointer"{}}}],
            "children": [{{"key": "body", "children": [{}]}}, {{"key": "pointer", "position": [0, 100, 0]}}]}}}})",
                          fmt::join(keys, ", "), fields, fmt::join(sectors, ", ")));
        return *Assets::Get<Template>("spinner")->Spawn().Find<RouletteBarbViewController>();
    }
    /// Makes a closed window with the given component, and the parts that it may name.
    template<class T>
    T& MakeWindow(const std::string& component) {
        // `component` must be a complete JSON object. It can name the parts below by their keys,
        // and the wheel by the path "#spinner/wheel". The child that carries it starts inactive,
        // which keeps the window closed until a test or the window's own logic opens it.
        Write("screen.json",
              R"({"object": {"components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
            "children": [{"active": false, "components": [{"type": "Rect"}, )" +
                  component + R"(], "children": [
                {"components": [{"type": "Rect"}, {"type": "Button", "key": "button"}]},
                {"components": [{"type": "Rect"}, {"type": "UIVideoButton", "key": "video", "actionId": "fair"}]},
                {"components": [{"type": "Rect"}, {"type": "ClickableItemPrefab", "key": "price"}]},
                {"components": [{"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{}, {}, {}]}]},
                {"template": "spinner", "key": "spinner"}]}]}})");
        Assets::Get<Template>("screen")->Spawn();
        Step(2);
        return *GUIManager::GetWindow<T>();
    }
    /// Spins the wheel and returns the prizes that it finished with.
    std::vector<Shared<ICasinoReward>> Spin(RouletteBarbViewController& wheel) {
        std::vector<Shared<ICasinoReward>> won;
        // Declared after `won`, so it is destroyed before the vector that its callback writes to.
        Subscriptions listening;
        listening.Add(wheel.OnFinish, &wheel, [&](Shared<ICasinoReward> prize) { won.push_back(prize); });
        wheel.Run();
        // The second call comes while the wheel is already turning and must not start another
        // spin; callers rely on getting a single prize. The 130 steps of 0.1 seconds leave 13
        // seconds for it to stop.
        wheel.Run();
        Step(13 * 10, 0.1);
        return won;
    }
    static double Coins() { return PlayerItems::Current()->ItemCount("coin"); }
};

// The wheel is placed on each sector in turn before it spins. From position 3, for example, it
// first shows the prize at index 3, and it must still end on the one with the text "1", the only
// one that can be drawn.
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
    // The clone is a different object from all the prizes on the wheel, so the wheel cannot find
    // it on a sector and has to place it there itself. Both the casino and the local variable
    // refer to this one clone.
    const Shared<ICasinoReward> preset = casino.PresetReward = casino.CurrentPrizes()[0]->Clone();
    EXPECT_THAT(Spin(wheel), testing::ElementsAre(preset));
    EXPECT_FALSE(casino.IsPresetSet());
}

// No preset is connected here, so the result is not known in advance. The test only requires one
// report that agrees with what GetReward reads under the pointer at rest.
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
    // Eight prizes are requested from a list of six, so some must appear twice, which the casino
    // reports in the log.
    casino.GenerateRewards(8);
    EXPECT_THAT(TakeLog(), testing::HasSubstr("reward was reused"));
    casino.SetReward(casino.DetermineReward());
    const int sector = casino.CurrentRewardIndex();
    const Shared<JsonObject> saved = casino.Serialize();
    // The drawn prize is cleared and the list generated again, so the index compared below can
    // only come from the saved data.
    casino.SetReward(nullptr);
    casino.GenerateRewards(6);
    casino.Deserialize(saved);
    EXPECT_EQ(casino.CurrentRewardIndex(), sector);

    Give("wood", 3);
    const double coins = Coins();
    Subscriptions listening;
    // Tries to take the prize a second time from within the payment itself. Only the outer call
    // may pay: 1 coin times 2, and 2 of the 3 wood. The wood is given before this callback is
    // attached, so that giving it cannot trigger the payment.
    listening.Add(PlayerItems::OnGlobalItemsUpdate, &casino, [&] { casino.TakeReward(1); });
    EXPECT_TRUE(casino.TakeReward(2));
    EXPECT_FALSE(casino.TakeReward(1));
    EXPECT_EQ(Coins(), coins + 2);
    EXPECT_EQ(PlayerItems::Current()->ItemCount("wood"), 1);
}

TEST_F(Fair, ASaveMadeWhileThePrizeIsGrantedDoesNotHoldItAgain) {
    EntityCasino& casino = MakeCasino(8);
    casino.GenerateRewards(8);
    casino.SetReward(casino.DetermineReward());
    Shared<JsonObject> saved;
    Subscriptions listening;
    // Saves in the middle of the payment, when the items have already changed. If the casino still
    // held the prize at that point, loading this save would let it be taken again.
    listening.Add(PlayerItems::OnGlobalItemsUpdate, &casino, [&] { saved = casino.Serialize(); });
    casino.TakeReward(1);
    ASSERT_TRUE(saved);
    casino.Deserialize(saved);
    EXPECT_FALSE(casino.CurrentReward());
}

// The first video is closed early and must not lead to a spin. The second is watched to its end
// and pays for one, and the third doubles the prize. With the effect the sum is 1 x 2 x 2 = 4
// coins, and no wood is needed at any point.
TEST_F(Fair, AVideoPaysForASpinAndAnotherOneAndTheEffectEachDoubleItsPrize) {
    AddDatabase("effects", R"({"type": "EffectDatabase", "records": {"luck": {"id": 0, "value": "1"}}})");
    PlayerEffects::Current()->AddTimedEffect(*EffectDatabase::GetEntryByName("luck"), 1, 1000);
    TestAds& ads = TestAds::Install();
    MakeCasino(8);
    MakeWheel();
    auto& window = MakeWindow<UIRoulette>(R"({"type": "UIRoulette", "barbViewController": "#spinner/wheel",
        "rollButton": "#button", "bonusButton": "#video", "priceItem": "#price", "rollButtonMode": "#modes",
        "rouletteMode": "#modes", "soundRollButton": "", "bonus": "effects#luck"})");
    Write("glow.json", R"({"type": "StateMachine", "layers": [{"states": [{"name": "idle"}, {"name": "appear"}]}]})");
    auto& badge = SceneObject::Create("badge").Add<StateAnimator>();
    badge.SetMachine(Assets::Get<StateMachine>("glow"));
    FieldContext context;
    // The indicator gets its references directly, as it is not part of the window's template. It
    // has to play "appear" on the badge once a prize is won while the effect is active.
    ReadFields(window.GetObject().Add<RouletteVIPIndikator>(), {{"badge", Ref(&badge)}, {"roulette", Ref(&window)}},
               context);
    const double coins = Coins();
    GUIManager::OpenWindow<UIRoulette>();
    window.DoRoll();
    ads.Finish(TestAds::ClosedEarly);
    EXPECT_FALSE(window.IsOpened());
    EXPECT_EQ(Held("wood"), 0);

    Step(10, 0.1);
    GUIManager::OpenWindow<UIRoulette>();
    window.DoRoll();
    ads.Finish();
    Step(13 * 10, 0.1);
    ASSERT_EQ(window.State(), UIRoulette::RouletteState::GetPrize);
    EXPECT_EQ(badge.Current().name, "appear");
    window.GetObject().FindBelow<UIVideoButton>()->RunVideo();
    ads.Finish();
    // The coins are compared only after the window is closed, so the sum covers everything that
    // the spin and its bonus video pay.
    window.Close();
    EXPECT_EQ(Coins(), coins + 4);
    EXPECT_EQ(Held("wood"), 0);
}

TEST_F(Fair, APrizeThatLastsForATimeIsNotWorthMoreTwice) {
    AddDatabase("effects", R"({"type": "EffectDatabase", "records": {"luck": {"id": 0, "value": "1"}}})");
    AddDatabase("charms", R"({"type": "TriggerDatabase", "records": {
        "luck": {"id": 0, "controller": {"type": "TCStartEffect", "effects": ["effects#luck 1"]}}}})");
    // The same kind of prize is filled with two triggers. One that starts an effect for a time
    // must refuse to be multiplied, while one that adds coins must allow it.
    for (const auto& [trigger, expected] : {std::pair{"charms#luck", false}, {"triggers#coins", true}}) {
        SCOPED_TRACE(trigger);
        CasinoWeightedReward prize;
        Fill(prize, fmt::format(R"({{"triggerRecords": ["{} 1"]}})", trigger));
        EXPECT_EQ(prize.CanMultiply(), expected);
    }
}

TEST_F(Fair, ItemPrizesFillTheWheelFromSeveralTasksAndSurviveASave) {
    // A task holds 2 items, but the wheel asks for 8 prizes, so the generator has to draw on more
    // than one task.
    AddDatabase("tasks", R"({"type": "TaskDatabase", "records": {"all/": {"settings": {"TaskItemCount": 2},
        "prizes": {"id": 0, "RequestList": {"CheckItemLevels": false, "SourceList": [{"Items": ["items#bread"]}]}}}}})");
    CasinoTaskRewardGenerator generator;
    Fill(generator, R"({"rewardGenerator": "tasks#prizes"})");
    const WeightedRewardList prizes = generator.GenerateRewards(8);
    ASSERT_EQ(prizes.size(), 8u);
    // The prize goes through a save and a load before it is collected. Collecting it three times
    // over gives 6 bread, so the loaded prize must still hold its 2.
    const Shared<ICasinoReward> loaded = generator.Deserialize(generator.Serialize(generator.DetermineReward(prizes)));
    EXPECT_TRUE(loaded->TryCollect(nullptr, DisplayType::Hidden, 3));
    EXPECT_EQ(Held("bread"), 6);
}

TEST_F(Fair, TheDailyWindowOpensByItselfUntilAVideoHasCollectedTheDayTwice) {
    TestAds& ads = TestAds::Install();
    Make("post");
    MakeWheel();
    auto& window = MakeWindow<DailyBonus::UIDailyBonus>(
        R"({"type": "UIDailyBonus", "takeButton": "#button", "doubleRewardButton": "#video", "autoOpen": true})");
    // Reloads and reports whether the window has opened by itself. It also checks that this does
    // not happen right away: the window must still be closed after five steps, and opens only
    // after more time has passed.
    const auto opensAfterALoad = [&] {
        Reload();
        Step(5);
        EXPECT_FALSE(window.IsOpened());
        PassTime(4);
        Step(10, 0.1);
        return window.IsOpened();
    };
    ASSERT_TRUE(opensAfterALoad());
    const double coins = Coins();
    window.GetObject().FindBelow<UIVideoButton>()->RunVideo();
    ads.Finish();
    // The first day's 10 coins and the guaranteed one are paid twice, which makes 22. With the day
    // collected, the next load must leave the window closed.
    EXPECT_EQ(Coins(), coins + 22);
    EXPECT_FALSE(opensAfterALoad());
}

// The last value repeats the first, because the day after the last weekly one counts as day 1
// again.
TEST_F(Fair, TheDailyBonusPaysEachDayOnceAndStartsAgainAfterItsLastWeeklyDay) {
    auto& daily = dynamic_cast<DailyBonus::EntityDaily&>(Make("post"));
    for (const double expected : {11, 21, 111, 11}) {
        const double before = Coins();
        daily.TodayRewards();
        daily.CollectReward();
        // The second call on the same day must add nothing, or the difference below would be twice
        // as large.
        daily.CollectReward();
        EXPECT_EQ(Coins() - before, expected);
        PassTime(86'400);
        Save();
    }
}

TEST_F(Fair, ADaysPresentWaitsUntilItIsCollectedIfItHasTo) {
    auto& daily = dynamic_cast<DailyBonus::EntityDaily&>(Make("post"));
    Fill(daily, R"({"needToCollectReward": true})");
    const double coins = Coins();
    // The day is advanced before anything was collected, and the payment is still the 11 coins of
    // the first day. Only after it is collected does the next move lead to the 21 of the second.
    daily.MoveToNextDay();
    daily.CollectReward();
    EXPECT_EQ(Coins() - coins, 11);
    daily.MoveToNextDay();
    daily.CollectReward();
    EXPECT_EQ(Coins() - coins, 11 + 21);
}

TEST_F(Fair, APriceViewShowsTheStockAndLeavesOutAPriceOfOne) {
    Write("price.json", R"({"object": {"components": [{"type": "Rect"}, {"type": "Image", "key": "icon"},
        {"type": "ClickableItemPrefab", "key": "card", "Image": "#icon", "Text": "#count"},
        {"type": "PriceItemView", "priceItem": "#card"}], "children": [{"components": [{"type": "Label", "key": "count"}]}]}})");
    SceneObject& view = Assets::Get<Template>("price")->Spawn();
    const Label& label = *view.FindBelow<Label>();
    const Ref<ItemData> wood = TestItems::Record("wood");
    PlayerItems::Current()->AddItem(wood->ID(), 2, nullptr, ProcessMethod::NoCheck);
    view.Find<PriceItemView>()->Init(Item(wood, 3));
    EXPECT_EQ(label.Text(), "2/3");
    EXPECT_EQ(label.GetColor(), FontColorSettings::BadColor());
    // Uses the same view again, so the warning colour of the unaffordable price has to be taken
    // back. For a price of one, only the stock of 2 is shown and not "2/1".
    view.Find<PriceItemView>()->Init(Item(wood, 1));
    EXPECT_EQ(label.Text(), "2");
    EXPECT_EQ(label.GetColor(), FontColorSettings::StandartColor());
}

TEST_F(Fair, ALessonPresetsOrClearsTheNextPrize) {
    // Each index gets its own SavegameKey, which keeps the progress of one lesson apart from the
    // others. The journal entry "+end" shows that the preset stage finished at once and let the
    // lesson go on, even when there is no casino yet.
    const auto preset = [this](int index) {
        Lesson({Stage("TutorialPresetRouletteReward", "preset", fmt::format(R"("rewardIndex": {})", index)),
                Waiting("end")},
               fmt::format(R"("SavegameKey": "preset{}")", index))
            .Begin();
        EXPECT_EQ(TakeJournal(), "+end");
    };
    preset(0);
    EXPECT_THAT(TakeLog(), testing::HasSubstr("There is no wheel"));

    EntityCasino& casino = MakeCasino(8);
    casino.GenerateRewards(8);
    preset(4);
    EXPECT_EQ(casino.DetermineReward()->GetText(), "5");
    preset(7);
    // Index 8 lies just past the last of the eight prizes, 7, and so removes the preset made in
    // the line before. The draw then goes by weight again and gives "1" instead of "8".
    preset(8);
    EXPECT_EQ(casino.DetermineReward()->GetText(), "1");
}

}  // namespace
}  // namespace Tolvar::SDK
