/*
 * Tests the aviary from its repair to its daily use: a finished repair brings one animal and a
 * request, further animals come from the shop or the transfer queue as long as there is room, and
 * each completed request starts a cooldown. The size of a request follows the number of animals,
 * one bread for each. The tests of the window check that selling and buying go by the state of the
 * aviary at that moment. Since most effects arrive with a tick, time or steps must pass before the
 * result is read.
 */
#include "town/zoo/EntityAviary.h"

#include "engine/scene/Scene.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/shop/ComponentShop.h"
#include "gui/lists/GUIList.h"
#include "gui/windows/GUIController.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "town/zoo/TestZoo.h"
#include "town/zoo/UIAviary.h"

namespace Tolvar::SDK {
namespace {

class Aviaries : public TestZoo {
protected:
    // Moving the clock alone changes nothing in the scene, so a few steps follow in which the
    // entities can react to the new time.
    void Wait(int seconds) {
        PassTime(seconds);
        Step(3);
    }
    static bool CanBuyApe() { return !!TestEntities::Record("ape")->GetData<ComponentShopData>()->CanBuy(); }

    UIAviary& OpenWindow() {
        // The windows are spawned only once for a test, so a second call opens a window again
        // without setting up another GUI.
        if (!GUIManager::Instance()) {
            SpawnWindows(R"({"active": false, "components": [{"type": "Rect"}, {"type": "ModeSwitcher", "key": "modes",
                    "ModeObjects": [{"ModeName": "Fed"}, {"ModeName": "Hungry"}]},
                {"type": "UIAviary", "taskItems": "#asked", "rewardItems": "#paid", "aviaryName": "#text",
                 "animalPrice": "#text", "animalIcon": "#buy", "buyAnimalInstantlyButton": "#buy",
                 "rewardModeSwitcher": "#modes"}], "children": [
                {"key": "asked", "components": [{"type": "GUIList", "prefab": "card"}]},
                {"key": "paid", "components": [{"type": "GUIList", "prefab": "card"}]},
                {"key": "buy", "components": [{"type": "Rect"}, {"type": "Image"}, {"type": "Button"}]},
                {"key": "text", "components": [{"type": "Rect"}, {"type": "Label"}]}]})");
        }
        return *EntityWindowBase::OpenFor<UIAviary>(Ref(&Pen()));
    }
};

TEST_F(Aviaries, ATapFinishesTheRepairWhichBringsOneAnimalAndOneRequestForGood) {
    EntityAviary& pen = Put<EntityAviary>("pen");
    Wait(5);
    EXPECT_FALSE(pen.Quest());
    EXPECT_EQ(Names(pen.GetPrice()), "wood x2");
    ComponentRepairable::StartTimer(pen);
    // The flag is true for a tap by the owner of the town. A result of true means that the aviary
    // used up the tap; false leaves it to others.
    const auto tap = [&] { return pen.GetData<ComponentMapObjectData>()->OnSelectFirst.Any(true); };
    // While the timer runs, a tap is taken but does not finish the repair. That needs the time to
    // be over and a further tap.
    EXPECT_TRUE(tap());
    EXPECT_FALSE(pen.IsRepaired());
    Wait(62);
    EXPECT_FALSE(pen.GetData<ComponentMapObjectData>()->OnSelectFirst.Any(false)) << "a visitor can't finish it";
    EXPECT_TRUE(tap());
    EXPECT_FALSE(tap()) << "the tap goes on to the window";

    // The repair event is raised again in both rounds, the second time after a reload. Neither may
    // add an ape or a second request. Pen() is asked for each time, as a reload replaces the
    // entities.
    for (int load = 0; load < 2; ++load) {
        ComponentRepairable::CallRepairEvent(Pen());
        EXPECT_EQ(Apes(), 1u);
        ASSERT_TRUE(Pen().Quest());
        EXPECT_EQ(Names(Pen().Quest()->TaskItems()), "bread x1");
        EXPECT_EQ(Tasks::Current()->ActiveQuests().size(), 1u);
        ReloadAndShow();
    }
}

TEST_F(Aviaries, ARepairIsSpedUpOnlyForGems) {
    // The only entry of the table puts a whole day at 3 gems, and this much shorter repair costs
    // the same 3: 4 - 3 = 1 left.
    Fill(*GamePricing::Instance(), R"({"timeToGems": {"86400": "3"}})");
    EntityAviary& pen = Put<EntityAviary>("pen");
    ComponentRepairable::StartTimer(pen);
    Action<> speedUp;
    // The action behind the speed-up button is caught here when the tap asks for the progress
    // window, so that the test can press it without a GUI.
    GUIController::CallProgressFull.Add(
        &pen, [&](GUIController::Target, const GUIController::Timer& timer) { speedUp = timer.speedUp; });
    pen.GetData<ComponentMapObjectData>()->OnSelectFirst.Any(true);
    const auto isOver = [&] { return pen.GetData<ComponentRepairableData>()->IsRepairTimeout() || pen.IsRepaired(); };
    // Without gems the press must change nothing.
    speedUp();
    EXPECT_FALSE(isOver());
    Give("gem", 4);
    speedUp();
    EXPECT_TRUE(isOver());
    EXPECT_EQ(Held("gem"), 1);
}

TEST_F(Aviaries, AnOldRecordLoadsAsRepairedAndTakesARequestOnTheNextTick) {
    const auto saved = MakeShared<JsonObject>();
    // The old form has only this flag, with no state and no request. The flag must be enough to
    // open the aviary, and the request follows once an animal is there.
    saved->Set("r", true);
    Put<EntityAviary>("pen").Deserialize(saved);
    EXPECT_TRUE(Pen().IsRepaired());
    Put<EntityZooAnimal>("ape");
    Wait(1);
    ASSERT_TRUE(Pen().Quest());
    EXPECT_EQ(Names(Pen().Quest()->TaskItems()), "bread x1");
}

TEST_F(Aviaries, TheNextRequestComesStrictlyAfterTheCooldownAndCountsTheAnimals) {
    EXPECT_TRUE(OpenPen().TryCompleteQuest());
    EXPECT_EQ(Held("coin"), 7);
    Put<EntityZooAnimal>("ape");
    ReloadAndShow();
    EXPECT_EQ(TakeLog(), "") << "the saved time is not mistaken for a state";
    // At exactly 300 seconds the cooldown still holds; one second later the request is there. The
    // second ape was added during the cooldown, which raises it from one bread to two.
    Wait(300);
    EXPECT_FALSE(Pen().Quest());
    Wait(1);
    ASSERT_TRUE(Pen().Quest());
    EXPECT_EQ(Names(Pen().Quest()->TaskItems()), "bread x2");
}

TEST_F(Aviaries, AnAnimalCanBeBoughtOnlyWhileAnOpenAviaryHasRoom) {
    EXPECT_FALSE(CanBuyApe());
    Put<EntityAviary>("pen");
    EXPECT_FALSE(CanBuyApe());
    Pen().SetRepaired(true);
    EXPECT_TRUE(CanBuyApe());
    // No step follows, so the ape exists but is not yet among the units of the aviary. It must
    // take up room already, or one could buy too many in a row.
    Make("ape");
    EXPECT_FALSE(CanBuyApe()) << "the new one counts before it has joined";
}

TEST_F(Aviaries, QueuedAnimalsMoveInAsFarAsThereIsRoomAndTheOthersWait) {
    // The aviary has room for two and its repair brings one ape, so only one of the two queued
    // fits. The other moves in when a place is freed and the queue is checked again.
    for (int i = 0; i < 2; ++i) EntitiesTransfer::Instance()->Add(*TestEntities::Record("ape"));
    OpenPen();
    Step(3);
    EXPECT_EQ(Pen().Units().size(), 2u);
    Pen().Units().back()->Destroy();
    EntitiesTransfer::Instance()->CheckTransfer();
    Step(3);
    EXPECT_EQ(Pen().Units().size(), 2u) << "the second one was still queued";
}

TEST_F(Aviaries, VisitorsGetThePathCellsInTurn) {
    EntityAviary& pen = OpenPen();
    // With no path cells around, the position before the entrance is used instead.
    EXPECT_EQ(pen.GetPositionNear(), pen.GetData<ComponentMapObjectData>()->PreEntrancePosition());
    for (Node* node : Map::Instance()->GetNodesInArea(Bounds{{0, 0, 1}, {1, 1, 1.5f}})) node->SetTags(Node::Tag::Path);
    const Vec3 first = pen.GetPositionNear(), second = pen.GetPositionNear();
    EXPECT_NE(first, second);
    EXPECT_EQ(first.z, 1.5f) << "cells under the aviary are left out";
    // The third call gives the first cell again: two cells are left to choose from, and they are
    // handed out in a circle.
    EXPECT_EQ(pen.GetPositionNear(), first);
}

TEST_F(Aviaries, TheWindowSellsOnADragAndTakesNothingWithoutARequest) {
    OpenPen();
    Give("bread", 3);
    UIAviary& window = OpenWindow();
    // The flag decides whether the drag counts: with true no bread is taken, with false one piece
    // is sold and the window closes.
    DragItemPrefab::OnDragEnd.Raise(IdOf("bread"), true);
    EXPECT_EQ(Held("bread"), 3);
    DragItemPrefab::OnDragEnd.Raise(IdOf("bread"), false);
    EXPECT_FALSE(window.IsOpened());
    // The request is gone after the sale, so another attempt must leave bread and coins as they
    // are.
    OpenWindow().TrySell();
    EXPECT_EQ(Held("bread"), 2);
    EXPECT_EQ(Held("coin"), 7);
}

TEST_F(Aviaries, TheWindowChargesForAnAnimalOnlyIfItStillFits) {
    OpenPen();
    Give("coin", 30);
    UIAviary& window = OpenWindow();
    // Confirm actions are collected instead of run, so that two purchases can be open at the same
    // time.
    std::vector<Action<>> confirms;
    GUIController::CallDialog.Add(&window, [&](const GUIController::DialogRequest& dialog) {
        for (const GUIController::Element& element : dialog.elements) {
            if (auto* button = dynamic_cast<GUIController::ButtonConfirm*>(element.Get()))
                confirms.push_back(button->Action);
        }
    });
    const EntityBuildData& pack = TestEntities::Record("ape")->GetData<ComponentShopData>()->ShopPacks().front();
    window.BuyAnimal(pack);
    window.BuyAnimal(pack);
    // The first confirmation takes 10 coins and fills the last place. The second finds no room and
    // must charge nothing, although 20 coins would be enough. The third attempt does not even open
    // a dialog, so two actions remain.
    for (const Action<>& confirm : confirms) confirm();
    window.BuyAnimal(pack);
    EXPECT_EQ(confirms.size(), 2u);
    EXPECT_EQ(Pen().Units().size(), 2u);
    EXPECT_EQ(Held("coin"), 20);
}

}  // namespace
}  // namespace Tolvar::SDK
