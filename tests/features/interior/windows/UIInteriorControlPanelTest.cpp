/*
 * Checks what the player pays when choosing looks through the control panel, and what happens when
 * a purchase is refused, interrupted or skipped. The fixture gives each kitchen stage the same
 * price in coins, then drives the panel either by a swipe, which lets the panel find the look, or
 * by choosing a named look and confirming it. Tests compare coins, gems and looks afterwards.
 * Locked looks add a video, gems or a timed effect as ways to get them.
 */
#include "interior/windows/UIInteriorControlPanel.h"

#include <gtest/gtest.h>

#include "core/facades/TestAds.h"
#include "interior/TestRooms.h"
#include "interior/views/InteriorView.h"
#include "interior/views/SkippableInteriorController.h"
#include "interior/windows/InteriorVariants.h"
#include "player/effects/PlayerEffects.h"

namespace Tolvar::SDK {
namespace {

/// A control panel without a swipe element. Every stage costs 10 of the player's 25 coins.
struct TestRoomPanel : TestRooms {
    TestRoomPanel() {
        Write("panel.json", R"({"object": {"components": [
            {"type": "UIInteriorControlPanel", "variants": "#variants", "modeSwitcher": "#modes"},
            {"type": "ModeSwitcher", "key": "modes"}, {"type": "GUIList", "key": "list", "prefab": "#look"},
            {"type": "InteriorVariants", "key": "variants", "variantButtonList": "#list"}],
            "children": [{"key": "look", "active": false, "components": [{"type": "Button"}, {"type": "ItemVariantButton"}]}]}})");
        panel = Assets::Get<Template>("panel")->Spawn().Find<UIInteriorControlPanel>();
        variants = panel->Find<InteriorVariants>();
        // Replaces the item prices of the shared rooms. With 25 coins the player can pay for two
        // stages and is left with 5, too few for a third.
        for (RoomStage& stage : Kitchen().Data()->stages) stage.price = {MakeShared<Item>(Item::CoinID(), 10)};
        PlayerItems::Current()->AddItem(Item::CoinID(), 25);
    }
    // Opens the panel at the stage and swipes once, which both finds a look and buys it.
    void Swipe(const char* stage) {
        panel->Init(Kitchen(), StageOf(stage));
        panel->OnSwap(true);
    }
    // Selecting only previews the look; confirming is what pays for it and applies it.
    void Choose(const char* stage, const char* variant) {
        panel->Init(Kitchen(), StageOf(stage));
        variants->SelectVariant(Kitchen(), StageOf(stage), variant);
        variants->Confirm();
    }

    Ref<UIInteriorControlPanel> panel;
    Ref<InteriorVariants> variants;
};

TEST(UIInteriorControlPanel, TakesEachPriceOnce) {
    TestRoomPanel town;
    town.Swipe("sofa");  // its look arrives after a second
    // Swipes and confirms again while the first purchase waits for its look. The stage is already
    // paid, so 25 - 10 = 15 coins must remain.
    town.panel->OnSwap(true);
    town.variants->Confirm();
    town.Step(80);
    EXPECT_EQ(town.Coins(), 15);
    EXPECT_EQ(town.Kitchen().GetItemState("sofa"), "v1");

    town.Swipe("junk");
    // Junk took the coins down to 5, so floor at 10 is refused and stays on offer.
    town.Swipe("floor");
    EXPECT_EQ(town.Coins(), 5);
    EXPECT_EQ(town.Listed(town.Kitchen().GetNextSteps()), "floor ");
}

TEST(UIInteriorControlPanel, TakesNothingForAStageThatIsTooDearAndEndsAfterAStageWithoutLooks) {
    TestRoomPanel town;
    int ends = 0, refusals = 0;
    // Counts how often the panel asks to be closed. The refused attempt must not do so; the
    // successful one must, as junk has no looks to go on choosing from.
    town.panel->OnNeedClose.Add(town.panel.Get(), [&] { ++ends; });
    InteriorController::OnNotEnoughMoney.Add(town.panel.Get(), [&] { ++refusals; });
    RoomStage& junk = town.Kitchen().Data()->stages[0];
    // Tries both sides of the limit: 26 is one coin too many, while 25 is just affordable and
    // leaves 0.
    for (const int price : {26, 25}) {
        // On the second pass this proves that the refusal took nothing.
        EXPECT_EQ(town.Coins(), 25);
        junk.price = {MakeShared<Item>(Item::CoinID(), price)};
        town.Swipe("junk");
    }
    EXPECT_EQ(town.Coins(), 0);
    EXPECT_TRUE(town.Kitchen().StepComplete(junk));
    EXPECT_TRUE(refusals == 1 && ends == 1);
}

TEST(UIInteriorControlPanel, TakesNothingIfAllLooksAreLocked) {
    TestRoomPanel town;
    // Group 1 is the floor. It shows "v0" and has "v2" locked already, so locking "v1" too leaves
    // the swipe no look to buy.
    town.Kitchen().Data()->itemGroups[1].lockedVariants.push_back({"v1", IRoom::LockType::video, nullptr});
    town.Swipe("floor");
    EXPECT_EQ(town.Coins(), 25);
    EXPECT_EQ(town.Kitchen().GetItemState("floor"), "v0");
}

TEST(InteriorVariants, RefundsThePriceOfAVideoThatWasClosedEarly) {
    TestRoomPanel town;
    TestAds& ads = TestAds::Install();
    ads.SetLoaded(true);
    town.Choose("floor", "v2");
    // The price is taken before the video ends, which is why closing it early has to give the 10
    // coins back.
    EXPECT_EQ(town.Coins(), 15);
    ads.Finish(TestAds::ClosedEarly);
    EXPECT_EQ(town.Coins(), 25);
    EXPECT_EQ(town.Kitchen().GetItemState("floor"), "v0");

    // Confirms without selecting again: the look stays selected after the failed video, and the
    // price is taken anew.
    town.variants->Confirm();
    ads.Finish(TestAds::Watched);
    EXPECT_EQ(town.Coins(), 15);
    EXPECT_EQ(town.Kitchen().GetItemState("floor"), "v2");
}

TEST(InteriorVariants, SellsAVideoLookForGemsOnceIfThereIsNoVideo) {
    TestRoomPanel town;
    PlayerItems::Current()->AddItem(Item::GemID(), 10);
    // Finishes the stage first, so the choices below change the look of a floor that is already
    // paid for.
    town.Swipe("floor");
    // The first "v2" takes 3 of the 10 gems. Going to "v1" and back must cost no more, even though
    // the profile is reloaded in between.
    for (const char* variant : {"v2", "v1", "v2"}) {
        town.Choose("floor", variant);
        town.Reload();
        EXPECT_EQ(town.Kitchen().GetItemState("floor"), variant);
        EXPECT_EQ(PlayerItems::Current()->ItemCount(Item::GemID()), 7);
    }
}

TEST(InteriorVariants, ALockedLookIsFreeOnlyWhileTheEffectLasts) {
    TestRoomPanel town;
    town.AddDatabase("effects", R"({"type": "EffectDatabase", "records": {"free": {"id": 0, "value": "1"}}})");
    const Ref<EffectData> effect = EffectDatabase::GetEntryByName("free");
    // The rooms learn from their settings which effect makes locked looks free, so it has to be
    // set there before the choice.
    const_cast<RoomCategorySettings&>(RoomDatabase::Instance()->DefaultSettings()).freeChoisesEffectData = effect;
    PlayerEffects::Current()->AddTimedEffect(*effect, 1, 100);
    town.Choose("floor", "v2");
    // Goes past the effect's duration of 100. The look chosen meanwhile must stay.
    town.PassTime(101);
    town.Step(10);
    ASSERT_FALSE(effect->IsActive());
    EXPECT_EQ(town.Kitchen().GetItemState("floor"), "v2");
    // The free choice didn't unlock "v2" for good: once the floor has changed to "v1", choosing
    // "v2" again has no effect.
    for (const char* variant : {"v1", "v2"}) {
        town.Choose("floor", variant);
        EXPECT_EQ(town.Kitchen().GetItemState("floor"), "v1");
    }
    EXPECT_EQ(town.Coins(), 25);
}

TEST(SkippableInteriorController, CompletesItsStageOnlyInTheRoomInWhichALookWasTried) {
    TestRoomPanel town;
    RoomStage& junk = town.Kitchen().Data()->stages[0];
    junk.skippableStage = true;
    junk.completedStagePrerequisite = "floor";
    SceneObject& object = SceneObject::Create("view");
    // Keeps the components inactive until their references are filled in, since they need both the
    // view and the panel when they start.
    object.SetActive(false);
    auto& view = object.Add<InteriorView>();
    NoMistakes context;
    ReadFields(object.Add<SkippableInteriorController>(), {{"View", Ref(&view)}, {"ViewUIController", town.panel}},
               context);
    object.SetActive(true);
    const auto show = [&](const char* room) {
        view.LoadRoom(town.Interiors().GetRoomByName(room));
        town.Step(10);
    };

    show("kitchen");
    // Opens the panel for floor, the stage that junk names as its prerequisite, and then leaves
    // the room. Going back in the attic must not complete a stage of the kitchen.
    town.panel->Init(town.Kitchen(), town.StageOf("floor"));
    show("attic");
    town.variants->OnBackPress.Raise();
    EXPECT_FALSE(town.Kitchen().StepComplete(junk));

    show("kitchen");
    town.panel->Init(town.Kitchen(), town.StageOf("floor"));
    town.variants->OnBackPress.Raise();
    EXPECT_TRUE(town.Kitchen().StepComplete(junk));
    // The skipped stage was completed without taking its price of 10.
    EXPECT_EQ(town.Coins(), 25);
}

}  // namespace
}  // namespace Tolvar::SDK
