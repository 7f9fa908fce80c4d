/*
 * Opens the request window on citizens and checks what it shows, whom it stops and how a sale is
 * settled. The fixture spawns the window, then a house and ann with a bread request; the first
 * test adds further characters. Opening stops the customer, and stepping on or closing lets it
 * walk again. A sale takes the items as a payment and then completes the request.
 */
#include "characters/people/UIMobsInterface.h"

#include "characters/people/TestPeople.h"
#include "gui/lists/GUIList.h"
#include "itemgui/widgets/DragItemPrefab.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

namespace {

class MobsWindow : public testing::Test, public TestPeople {
protected:
    MobsWindow() {
        // Keys link the window's fields to its children; "asked" and "next" have names too,
        // because the tests look these children up with Child.
        SpawnWindows(R"({"active": false, "components": [{"type": "Rect"},
            {"type": "UIMobsInterface", "taskItems": "#asked", "rewardItems": "#paid", "waitButton": "#wait",
             "noButton": "#no", "nextMobButton": "#next", "MobNameText": "#name"}], "children": [
            {"name": "asked", "key": "asked", "components": [{"type": "GUIList", "prefab": "card"}]},
            {"key": "paid", "components": [{"type": "GUIList", "prefab": "card"}]},
            {"key": "wait", "components": [{"type": "Button"}]}, {"key": "no", "components": [{"type": "Button"}]},
            {"name": "next", "key": "next", "components": [{"type": "Button"}]},
            {"key": "name", "components": [{"type": "Rect"}, {"type": "Label"}]}]})",
                     R"({"behaviour": "EntityCitizen", "window": "UIMobsInterface"})");
        window = GUIManager::GetWindow<UIMobsInterface>();
        Put<EntityBase>("house", {9, 0, 9});
        ann = &Put("ann");
    }

    Ref<UIMobsInterface> window;
    Ref<EntityCitizen> ann;
};

}  // namespace

TEST_F(MobsWindow, StepsThroughCharactersWithRequestsAndLetsThemWalkOn) {
    EXPECT_FALSE(window->Open(Ref<EntityBase>(&Put("idler"))));
    auto& bob = Put("bob");
    // The second task makes two cards, so that one too many would remain if the list weren't
    // cleared for ann.
    bob.Quest()->Tasks.push_back(MakeShared<QuestTask>(IdOf("wood"), 1.0));
    ASSERT_TRUE(window->Open(Ref<EntityBase>(&bob)));
    EXPECT_FALSE(bob.GetUnit()->IsMoving());

    window->NextMob();
    EXPECT_EQ(window->Customer(), ann);
    EXPECT_EQ(window->CurrentEntity(), ann);
    EXPECT_EQ(window->GetObject().Child("asked")->Find<GUIList>()->Count(), 1) << "no card is left over";
    EXPECT_TRUE(bob.GetUnit()->IsMoving());
    window->Close();
    EXPECT_TRUE(ann->GetUnit()->IsMoving());
}

TEST_F(MobsWindow, SellsOnADragThatIsNotCancelled) {
    Give("bread", 1);
    window->Open(Ref<EntityBase>(ann));
    EXPECT_FALSE(window->GetObject().Child("next")->IsActive());
    // The second argument says whether the drag was cancelled, so this one sells nothing.
    DragItemPrefab::OnDragEnd.Raise(IdOf("bread"), true);
    EXPECT_EQ(Held("bread"), 1);
    DragItemPrefab::OnDragEnd.Raise(IdOf("bread"), false);
    EXPECT_EQ(Held("bread"), 0);
    EXPECT_EQ(Held("coin"), 7);
    EXPECT_FALSE(window->IsOpened());
}

TEST_F(MobsWindow, GivesTheItemsBackIfTheTaskEndsDuringThePayment) {
    window->Open(Ref<EntityBase>(ann));
    // The player has no bread yet, so the payment stays open and outlives the request that ann
    // then rejects.
    window->TrySell();
    ann->TryRejectQuest();
    Give("bread", 1);  // This settles the open payment.
    EXPECT_EQ(Held("bread"), 1);
    EXPECT_EQ(Held("coin"), 0);
}

}  // namespace Tolvar::SDK
