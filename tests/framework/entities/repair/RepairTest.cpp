/*
 * Takes broken entities through their repair: pay the start price, wait, pay the final price.
 * ComponentRepairable and CCRepairable both do this, and several tests run the same steps on a
 * record of either kind. Tap brings up a dialog or a timer for the entity, and TakeButton hands
 * out the dialog's action for the test to call. Restarts in between show that the state survives
 * saving.
 */
#include "entities/repair/CCRepairableView.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/repair/RepairableViewController.h"
#include "entities/shop/NewsReport.h"
#include "entities/TestBuildings.h"

namespace Tolvar::SDK {

namespace {

/// The records whose names end in "cc" use the custom component, and the others the component kind.
class RepairTest : public TestBuildings {
protected:
    // Wells have two prices and take 60 seconds, gates have two prices and no time, and rails are
    // free but wait for level 3. Huts have two packs, chosen by how many were repaired. The two
    // kinds spell their fields differently, as in StartPrice and startPrice or time and buildTime.
    RepairTest()
        : TestBuildings(R"({
            "well": {"id": 1, "view": "views/house", "components": {"Repairable": {"isRepairable": true,
                "repairingDataPacks": [{"StartPrice": ["items#wood 2"], "FinalizePrice": ["items#bread"], "time": 60}]}}},
            "well-cc": {"id": 2, "view": "views/house", "behaviour": {"type": "EntityBase", "customComponents": [
                {"type": "CCRepairable", "repairingDataPacks": [
                    {"startPrice": ["items#wood 2"], "finalizePrice": ["items#bread"], "buildTime": 60}]}]}},
            "gate": {"id": 3, "view": "views/house", "components": {"Repairable": {"isRepairable": true,
                "repairingDataPacks": [{"StartPrice": ["items#wood 2"], "FinalizePrice": ["items#bread"]}]}}},
            "gate-cc": {"id": 4, "view": "views/house", "behaviour": {"type": "EntityBase", "customComponents": [
                {"type": "CCRepairable", "repairingDataPacks": [
                    {"startPrice": ["items#wood 2"], "finalizePrice": ["items#bread"]}]}]}},
            "rails": {"id": 5, "view": "views/house", "components": {"Repairable": {"isRepairable": true,
                "hiddenBeforeUnlocked": true, "repairingDataPacks": [
                    {"time": 10, "repairedRequired": {"type": "UnlockConditionLevel", "requiredLevel": 3}}]}}},
            "hut": {"id": 6, "components": {"Repairable": {"isRepairable": true,
                "repairingDataPacks": [{"maxCount": 1, "time": 1}, {"maxCount": 2, "time": 2}]}}},
            "hut-cc": {"id": 7, "behaviour": {"type": "EntityBase", "customComponents": [{"type": "CCRepairable",
                "repairingDataPacks": [{"startPrice": ["items#wood"], "buildTime": 1},
                                       {"startPrice": ["items#wood"], "buildTime": 2}]}]}},
            "rails-cc": {"id": 8, "behaviour": {"type": "EntityBase", "customComponents": [{"type": "CCRepairable",
                "repairingDataPacks": [{"conditions": {"type": "UnlockConditionLevel", "requiredLevel": 3}}]}]}}
        })") {
        // A restart brings new views, so the repair view is added to each one as it is shown.
        EntityBase::OnEntityVisibility.Add(&listener, [](EntityView& view, bool isShown) {
            if (!isShown) return;
            EntityBase& entity = *view.Entity();
            if (CCRepairableController::IsRepairable(entity)) {
                view.GetObject().Add<CCRepairableTentView>().Init(entity, entity.EntityData());
            } else {
                view.GetObject().Add<RepairableViewController>().Init(entity, entity.EntityData());
            }
        });
        ComponentRepairable::OnRepairFinished.Add(&listener, [this] { isReported = true; });
        CCRepairableController::OnRepairFinished.Add(&listener, [this] { isReported = true; });
    }

    // A record has one of the two kinds, and the check for the other must find nothing broken. An
    // entity counts as broken until its final price is paid, even when the repair time is over.
    static bool IsBroken(const EntityBase& entity) {
        return entity.GetData<ComponentRepairableData>()->IsBroken() ||
               CCRepairableController::GetRepairState(entity) != CCRepairable::State::Complete;
    }
    // The empty profile removes the goods and entities of the round before. The flag is cleared
    // last, so only events after the placing count.
    void StartOver(const char* record) {
        Load({});
        Give("wood", 5);
        Give("bread", 5);
        Put(record, {});
        Step(5);
        isReported = false;
    }

    bool isReported = false;
};

TEST_F(RepairTest, EachPriceIsPaidOnceWithARestartInEveryState) {
    for (const char* record : {"well", "well-cc"}) {
        for (const int secondsClosed : {10, 100}) {
            SCOPED_TRACE(fmt::format("{}, closed for {} s", record, secondsClosed));
            StartOver(record);
            Restart();
            Tap(The(record));
            // The action is kept and called twice, as on a double tap, and only the first call may
            // cost anything. At the end 5 - 2 = 3 wood and 5 - 1 = 4 bread are left.
            const Action<> start = TakeButton();
            start();
            start();
            // Time goes on while the game is closed. After 100 seconds the 60 second repair is
            // reported by the load; after 10 it is still running, and the wait below ends it.
            Restart(secondsClosed);
            EXPECT_EQ(isReported, secondsClosed > 60);
            Wait(60);
            EXPECT_TRUE(isReported);
            Restart();
            EXPECT_TRUE(IsBroken(The(record)));
            Tap(The(record));
            const Action<> complete = TakeButton();
            complete();
            complete();
            Restart();
            Tap(The(record));
            EXPECT_TRUE(dialog.empty());
            EXPECT_FALSE(IsBroken(The(record)));
            EXPECT_EQ(Count("wood"), 3);
            EXPECT_EQ(Count("bread"), 4);
        }
    }
}

// The text is that of a saved game, which later versions must be able to read.
TEST_F(RepairTest, ASavedGamesRepairsGoOn) {
    Load({{"ver", "1.5"}, {"sver", "2"}, {"en_town", R"({"v": 5, "max": 12, "list": [
        {"eId": 20, "sId": 1, "cm": {"Repairable": {"isr": "0", "rtm": 1000060}}, "IsComp": true},
        {"eId": 22, "sId": 2, "st": 7, "cc": {"CCRepairable": {"repairingDataPacks": [{"maxCount": 1, "conditions": null,
            "buildTime": 60, "startPrice": ["items#wood 2"], "finalizePrice": ["items#bread 1"], "rewards": [],
            "paymentTag": "repair"}], "rt": 1000060, "ir": 0, "rp": 0}}, "IsComp": true}]})"}});
    Step(5);
    // No wood is given, because the start price was paid before the save. The two bread cover one
    // final price each and leave 0.
    Give("bread", 2);
    for (const char* record : {"well", "well-cc"}) {
        SCOPED_TRACE(record);
        Tap(The(record));
        EXPECT_EQ(timer.value().finishTime, Deadline(1'000'060));
        EXPECT_EQ(timer.value().seconds, 60);
    }
    Wait(60);
    for (const char* record : {"well", "well-cc"}) {
        Tap(The(record));
        TakeButton()();
        EXPECT_FALSE(IsBroken(The(record)));
    }
    EXPECT_EQ(Count("bread"), 0);
}

TEST_F(RepairTest, GemsSkipTheTime) {
    for (const char* record : {"well", "well-cc"}) {
        SCOPED_TRACE(record);
        StartOver(record);
        Give("gem", 5);
        Tap(The(record));
        TakeButton()();
        Tap(The(record));
        timer.value().speedUp();
        EXPECT_TRUE(isReported);
        // The first call took 2 of the 5 gems for the 60 seconds; this one comes after the end and
        // must cost nothing.
        timer.value().speedUp();
        EXPECT_EQ(Count("gem"), 3);
        Tap(The(record));
        TakeButton()();
        EXPECT_FALSE(IsBroken(The(record)));
    }
}

TEST_F(RepairTest, DecliningTheSecondPriceKeepsTheFirst) {
    for (const char* record : {"gate", "gate-cc"}) {
        SCOPED_TRACE(record);
        StartOver(record);
        Tap(The(record));
        TakeButton()();
        // The final price is left unpaid here. The next dialog must not ask for the wood again,
        // which would leave 1 instead of 3.
        Restart();
        Tap(The(record));
        TakeButton()();
        EXPECT_FALSE(IsBroken(The(record)));
        EXPECT_EQ(Count("wood"), 3);
    }
}

TEST_F(RepairTest, AHiddenFreeRepairStartsAtItsLevelAndAppearsWhenDone) {
    StartOver("rails");
    Make("rails", {4, 0, 4});
    EntityBase& rails = The("rails");
    const auto data = rails.GetData<ComponentRepairableData>();
    EXPECT_FALSE(rails.ViewGameObject()->IsActive());
    EXPECT_TRUE(NewsReport::CreateReport(2).Unlocked.empty());
    EXPECT_EQ(NewsReport::CreateReport(3).Unlocked.size(), 1u);

    Get().SetLevel(3);
    // SetLevel above only sets the number here, and the test raises the event itself. The repair
    // then starts without a tap.
    Player::OnLevelUp.Raise(Get());
    Step(2);
    EXPECT_TRUE(data->IsRepairing());
    Wait(11);
    EXPECT_TRUE(data->IsRepaired());
    EXPECT_TRUE(rails.ViewGameObject()->IsActive());
    EXPECT_FALSE(CellsOf(*rails.GetData<ComponentMapObjectData>()).empty());
}

TEST_F(RepairTest, WhatWasBuiltOnAHiddenEntitysPlaceMovesAside) {
    StartOver("hut");
    const Vec3 place{4, 0, 4};
    // Hidden rails do not keep the well from being put on the same place. When they appear after
    // their 10 seconds they keep it, and the well has to move.
    Put("rails", place);
    Put("well", place);
    Get().SetLevel(3);
    Player::OnLevelUp.Raise(Get());
    Step(2);
    Wait(11);
    const auto expectBothShown = [&](const char* when) {
        SCOPED_TRACE(when);
        const std::vector<Cell> rails = CellsOf(*The("rails").GetData<ComponentMapObjectData>());
        const std::vector<Cell> well = CellsOf(*The("well").GetData<ComponentMapObjectData>());
        EXPECT_EQ(The("rails").ViewObjectWorldPosition(), place);
        EXPECT_FALSE(rails.empty());
        EXPECT_FALSE(well.empty());
        // No cell of the well may also be a cell of the rails.
        EXPECT_THAT(well, testing::Each(testing::Not(testing::AnyOfArray(rails))));
    };
    expectBothShown("when it appears");
    Restart();
    expectBothShown("after a restart");
    // Saves of older versions have both in one place.
    The("well").SetViewObjectWorldPosition(place);
    Restart();
    expectBothShown("in an old save");
}

TEST_F(RepairTest, AFreeCustomRepairWaitsForItsLevel) {
    using enum CCRepairable::State;
    EntityBase& rails = Make("rails-cc");
    // No level-up event is raised, so the custom kind has to notice the level by itself. Without a
    // build time it goes from Broken to Complete within the two frames.
    for (const auto& [level, state] : {std::pair{2, Broken}, {3, Complete}}) {
        Get().SetLevel(level);
        Step(2);
        EXPECT_EQ(CCRepairableController::GetRepairState(rails), state);
    }
}

TEST_F(RepairTest, AFreeCustomRepairIsCompletedByALoadIfItsLevelWasReachedInAnotherScene) {
    Make("rails-cc");
    ProfileDictionary saved = Save();
    Get().Unload();
    // The level is changed in the saved text, so no level-up is raised and the load has to
    // complete the repair.
    saved["lvl"] = "3";
    Load(std::move(saved));
    Step(5);
    EXPECT_FALSE(IsBroken(The("rails-cc")));
    EXPECT_EQ(The("rails-cc").CurrentEntityState(), EntityState::IDLE);
}

TEST_F(RepairTest, ThePackDependsOnTheNumberRepaired) {
    // Its repair is under way during the loop, and it must keep the first pack while later huts
    // move on to others.
    EntityBase& started = Make("hut-cc");
    CCRepairableController::StartTimer(started);
    std::vector<int> times, customTimes;
    for (int repaired = 0; repaired < 4; ++repaired) {
        const auto data = Make("hut").GetData<ComponentRepairableData>();
        times.push_back(data->RepairingData()->time);
        data->SetRepaired(true);

        EntityBase& hut = Make("hut-cc");
        const auto* pack = CCRepairableController::GetRepairData(hut)->RepairingData();
        customTimes.push_back(pack != nullptr ? pack->time : 0);
        CCRepairableController::MarkAsRepaired(hut);
    }
    // In the component kind maxCount is a limit on the number repaired: 0 is below 1 and gives the
    // first pack, 1 is below 2 and gives the second, and from 2 on none fits and the first is used
    // again. The custom kind has no such fallback: with three repaired there is no pack, noted as
    // 0.
    EXPECT_EQ(times, std::vector({1, 2, 1, 1}));
    EXPECT_EQ(customTimes, std::vector({1, 1, 2, 0}));
    EXPECT_EQ(CCRepairableController::GetRepairData(started)->RepairingData()->time, 1) << "it keeps its pack";
}

TEST_F(RepairTest, AnExtremeSavedFinishTimeIsHarmless) {
    EntityBase& hut = Make("hut");
    const auto data = hut.GetData<ComponentRepairableData>();
    // This is the largest signed 64-bit number, so adding even one second to it would overflow. It
    // must count as a repair that is still running.
    data->Deserialize(JsonObject::FromJson(R"({"isr": "0", "rtm": 9223372036854775807})"));
    ComponentRepairable::CheckState(hut);
    EXPECT_TRUE(data->IsRepairing());
}

TEST_F(RepairTest, AnUnknownSavedPackIndexSelectsTheFirstPack) {
    const auto data = CCRepairableController::GetRepairData(Make("hut-cc"));
    // The hut has packs 0 and 1, so 9 is out of range and the first pack, with its time of 1, is
    // used.
    data->Deserialize(Json::Read(R"({"rt": 5, "rp": 9})").To<Shared<JsonObject>>());
    EXPECT_EQ(data->RepairingData()->time, 1);
}

}  // namespace

}  // namespace Tolvar::SDK
