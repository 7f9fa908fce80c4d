/*
 * Covers the smaller parts of the zoo: the desk that counts served tourists towards a box, the
 * indicator showing that count, the sign that stands until the zoo opens, and the zebra at the
 * aviary. The desk learns of served visitors through a global event, and the indicator follows the
 * event for an opened target, so the tests raise these events themselves.
 */
#include "town/zoo/EntityDeskZoo.h"

#include "entities/map/ComponentMapObject.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/sliders/UIValueSlider.h"
#include "town/zoo/TestZoo.h"
#include "town/zoo/ZooPlaceholders.h"

namespace Tolvar::SDK {
namespace {

using ZooFixtures = TestZoo;

TEST_F(ZooFixtures, TheDeskCountsServedTouristsAndKeepsThemUntilABoxOpens) {
    const auto desk = [] { return Registry().FindFirst<EntityDeskZoo>(); };
    // Makes a visitor, reports the end of its request and removes it, so that the desk has only
    // the event to go by.
    const auto serve = [&](const char* record, bool isCompleted) {
        auto& npc = dynamic_cast<EntityNPC&>(Make(record));
        EntityNPC::OnGlobalQuestComplete.Raise({npc, *MakeShared<QuestInfo>(), isCompleted});
        npc.Destroy();
    };
    AddDatabase("lootboxes", R"({"type": "LootboxData", "lootboxes": [{"id": 2, "rewardGenerator": 0}]})");
    Put<EntityDeskZoo>("desk");
    serve("neighbour", true);
    // Three of the four tourists are completed and the neighbour doesn't count, which makes 3.
    // With no box to open, the count goes beyond the 2 it needs and must survive the reload.
    for (const bool isCompleted : {true, false, true, true}) serve("tourist", isCompleted);
    Step(3, 0.5);
    TakeLog();
    ReloadAndShow();
    EXPECT_EQ(desk()->TasksCurrent, 3) << "there is no box with the desk's id";

    Fill(*desk(), R"({"zooLootbox": 2})");
    // An uncompleted request adds nothing, so the change comes from the box alone: 3 - 2 = 1, and
    // the surplus is kept.
    serve("tourist", false);
    Step(3, 0.5);
    EXPECT_EQ(desk()->TasksCurrent, 1);
}

TEST_F(ZooFixtures, TheIndicatorIsShownOnlyForTourists) {
    Put<EntityDeskZoo>("desk").TasksCurrent = 1;
    Write("indicator.json", R"({"object": {"components": [{"type": "UIValueSlider", "key": "bar"},
        {"type": "ZooIndicator", "slider": "#bar"}]}})");
    SceneObject& indicator = Assets::Get<Template>("indicator")->Spawn();
    EntityWindowBase::OnOpenTarget.Raise(Ref(&Make("neighbour")));
    EXPECT_FALSE(indicator.IsActive());
    // The same indicator must come back after the neighbour has hidden it.
    EntityWindowBase::OnOpenTarget.Raise(Ref(&Make("tourist")));
    EXPECT_TRUE(indicator.IsActive());
    EXPECT_EQ(indicator.Find<UIValueSlider>()->RealValue(), 1);
    EXPECT_EQ(indicator.Find<UIValueSlider>()->MaxValue(), 2);
}

TEST_F(ZooFixtures, TheSignGoesWhenTheZooOpens) {
    EXPECT_TRUE(Put<EntityZoo>("sign").ViewObject());
    Get().SetLevel(3);
    ReloadAndShow();
    EXPECT_FALSE(Registry().FindFirst<EntityZoo>());
}

TEST_F(ZooFixtures, TheZebraJoinsItsParentAndTakesTapsOnlyWhileBroken) {
    // The aviary is put first, as the zebra looks for its parent when it is placed.
    const Ref<EntityBase> pen = &Put<EntityAviary>("pen");
    auto& zebra = Put<EntityZebra>("zebra");
    EXPECT_EQ(zebra.Parent(), pen);
    for (const EntityState state : {EntityState::BROKEN, EntityState::AWAY}) {
        zebra.StateChange(state);
        EXPECT_EQ(zebra.GetData<ComponentMapObjectData>()->OnSelectFirst.Any(true), state == EntityState::BROKEN);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
