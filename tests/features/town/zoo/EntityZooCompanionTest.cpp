/*
 * Tests the companion, a young animal that is fed through its needs and finally moves to the zoo.
 * Both needs, bread and cake, must be filled to complete a step, and the third step sends an ape
 * through the transfer queue and removes the companion. The tests interrupt this with saves and
 * loads to show that nothing is lost or given twice.
 */
#include "town/zoo/EntityZooCompanion.h"

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/EntityAvatarView.h"
#include "characters/pets/MetricsState.h"
#include "engine/navigation/NavSurface.h"
#include "entities/map/ComponentMapObject.h"
#include "items/payment/Payment.h"
#include "town/zoo/TestZoo.h"
#include "town/zoo/UICustomCompanion.h"
#include "units/walking/Unit.h"

namespace Tolvar::SDK {
namespace {

class ZooPets : public TestZoo {
protected:
    ZooPets() { Put<EntityZooCompanion>("cub"); }

    // Looked up on each call, since the companion is replaced by a load and gone after its last
    // step.
    static Ref<EntityZooCompanion> Cub() { return Registry().FindFirst<EntityZooCompanion>(); }
    static Ref<MetricsState> Needs() { return Cub()->GetState<MetricsState>(); }
    static void Feed(std::initializer_list<const char*> items) {
        for (const char* item : items) {
            Give(item, 1);
            Needs()->AddItem(IdOf(item));
        }
    }
};

TEST_F(ZooPets, AStepNeedsEveryNeedOnceEvenAcrossALoad) {
    Feed({"bread", "bread"});
    EXPECT_EQ(Cub()->PresentProgressCurrent, 0);
    ReloadAndShow();
    // The bread from before the load still counts, so the cake completes the first step and pays 5
    // coins. The second bread had no effect.
    Feed({"cake"});
    EXPECT_EQ(Held("coin"), 5);
    Feed({"cake", "bread"});
    ReloadAndShow();
    EXPECT_FLOAT_EQ(Cub()->GetPresentProgress(), 2.0f / 3);
    EXPECT_EQ(Held("coin") + Held("gem"), 5) << "the second step has no present";
}

TEST_F(ZooPets, TheLastStepSendsExactlyOneAnimalToTheZoo) {
    OpenPen();
    for (const bool isInterrupted : {false, true}) {
        SCOPED_TRACE(isInterrupted);
        // The first pass uses the companion of the fixture, which is gone afterwards, so the
        // second needs a new one.
        if (!Cub()) Put<EntityZooCompanion>("cub");
        Cub()->PresentProgressCurrent = 2;
        Feed({"bread", "cake"});
        // Saves and loads before any step has run, while the move to the zoo is still under way.
        if (isInterrupted) Load(ProfileDictionary(Save()));
        Step(5);
        EXPECT_FALSE(Cub());
        // The aviary's own ape and the new one make 2, which fills it. A duplicate would stay
        // unseen in the queue, so one ape is removed and the queue checked again: the number must
        // stay at 1.
        for (const size_t expected : {2u, 1u}) {
            EntitiesTransfer::Instance()->CheckTransfer();
            Step(3);
            ASSERT_EQ(Apes(), expected);
            if (expected == 2) Pen().Units().back()->Destroy();
        }
    }
    EXPECT_EQ(Held("gem"), 4);
}

TEST_F(ZooPets, MissingFoodIsBoughtButUnwantedFoodIsNot) {
    int offers = 0;
    Payment::OnConfirmationRequested.Add(Cub().Get(), [&](const Payment::Shortage&) { ++offers; });
    EXPECT_FALSE(UICustomCompanion::TryAddItem(Needs(), IdOf("wood")));
    EXPECT_EQ(offers, 0);
    EXPECT_FALSE(UICustomCompanion::TryAddItem(Needs(), IdOf("bread")));
    EXPECT_EQ(offers, 1);
    Give("bread", 2);  // This settles the open payment.
    // One of the two breads went to the need that was waiting for payment. The need is full now,
    // so the other is refused and stays.
    EXPECT_TRUE(Needs()->Metrics()[0]->IsFull());
    EXPECT_FALSE(UICustomCompanion::TryAddItem(Needs(), IdOf("bread")));
    EXPECT_EQ(Held("bread"), 1);
}

TEST_F(ZooPets, TheAvatarComesOverForAPhotoWhenANeedIsFilled) {
    auto& surface = SceneObject::Create("surface").Add<NavSurface>();
    surface.SetData(surface.Build(std::vector<NavBox>{{{}, {16, 0, 16}}}));
    auto& hero = dynamic_cast<EntityAvatar&>(Make("hero", {5, 0, 0}));
    hero.ViewObjectCreate();
    EntityAvatarView& view = *hero.AvatarView();
    Fill(view, R"({"animations": [{"type": "InteractionAnimatorCompanion"}]})");
    // Init comes after the animations are filled in, so that the view is set up with them.
    view.Init(hero, hero.EntityData());
    view.Unit()->Speed = 4;

    Feed({"bread"});
    Step(2);
    EXPECT_FALSE(Cub()->map()->IsClickable());
    // Forty steps of 0.1 seconds at speed 4 are enough for 16 units. The avatar starts at 5, which
    // leaves time for the photo, after which the companion takes clicks again.
    Step(40, 0.1);
    EXPECT_LT(Distance(hero.Position(), Cub()->Position()), 2);
    EXPECT_TRUE(Cub()->map()->IsClickable());
}

}  // namespace
}  // namespace Tolvar::SDK
