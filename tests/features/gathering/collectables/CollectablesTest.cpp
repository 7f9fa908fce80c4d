/*
 * Tests objects that are cleared or harvested by repeated blows: garbage, plants, their digger
 * variants with prices and levels, and objects that turn into others. A Collect checks the tools,
 * asks the listeners, takes payment and a life and hands out the drop; an animation may then block
 * the object, and the last blow removes or replaces it. That is why many tests run Step before
 * they look for the result. The panels apply the same blows to the objects along a sweep, and the
 * objectives at the end count what was cleared.
 */
#include "core/config/IconManager.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture.h"
#include "engine/physics/Shape.h"
#include "entities/map/ComponentMapObject.h"
#include "gathering/collectables/CollectableViews.h"
#include "gathering/collectables/DiggerEntities.h"
#include "gathering/collectables/EntityGarbage.h"
#include "gathering/collectables/SwipeCleanTarget.h"
#include "gathering/collectables/UIGarbageInterface.h"
#include "gathering/collectables/UIPlantsInterface.h"
#include "gathering/Types.h"
#include "itemgui/production/TestPanel.h"
#include "items/payment/Payment.h"
#include "player/effects/EffectData.h"
#include "player/effects/PlayerEffects.h"
#include "progression/TestQuests.h"

namespace Tolvar::SDK {
namespace {

// The tests calculate with these numbers. The stump costs 2 axes a blow and has 3 lives, while the
// litter names no tool. The boulder changes its category from level to level, so a discount on
// "Rock" does not reach the second one. The hole lies outside the garbage category and serves as
// successor and as counterexample.
constexpr const char* CollectableRecords = R"({
    "garbage/": {
        "settings": {"category": "garbage"},
        "stump": {"id": 1, "view": "views/tree", "behaviour": {"type": "EntityGarbage", "itemRequired": "items#axe",
            "itemCount": 2, "livesMax": 3, "DroppedItems": ["items#wood"]}},
        "litter": {"id": 2, "view": "views/tree", "behaviour": {"type": "EntityGarbage", "DroppedItems": ["items#coin"]}},
        "statue": {"id": 3, "view": "views/tree", "behaviour": {"type": "EntityMorphable", "livesMax": 5, "target": "#hole"}},
        "boulder": {"id": 4, "view": "views/tree", "behaviour": {"type": "EntityDiggerGarbage", "spawnAfterDestroy": "#hole",
            "levels": [{"Price": "items#candy 10", "Drop": ["items#wood"], "Category": "Rock"},
                       {"Price": "items#candy 6", "Category": "Wood",
                        "RandomDrop": {"chance": 1, "possibleRewards": [{"value": ["items#coin 7"]}]}}]}},
        "pebble": {"id": 5, "behaviour": {"type": "EntityDiggerGarbage"}}
    },
    "hole": {"id": 6, "view": "views/tree"},
    "tree": {"id": 7, "view": "views/tree",
        "behaviour": {"type": "EntityPlant", "itemRequired": "items#axe", "livesMax": 2, "DroppedItems": ["items#wood"]},
        "components": {"JOB": {"recipeList": [{"item": "items#bread 2", "time": 10}]}}},
    "palm": {"id": 8, "view": "views/tree",
        "behaviour": {"type": "EntityDiggerPlant", "itemRequired": "items#candy", "itemCount": 4,
                      "destroyItemRequired": "items#axe", "DestroyItemCount": 2, "category": "Rock"},
        "components": {"JOB": {"recipeList": [{"item": "items#bread 2", "time": 10}]}}}
})";

// A blow that lasts one second. The prefab in the test refers to it by the registered name, so the
// two have to stay the same.
class OneSecondBlow final : public EntityCollectableAnimation {
public:
    static void Describe(TypeBuilder<OneSecondBlow>& type) {
        type.Name("OneSecondBlow").Base<EntityCollectableAnimation>();
    }
    Routine<> PlayAnimation(Ref<SceneObject>) override { co_await Seconds(1); }
};

class CollectablesTest : public testing::Test, public TestPanel {
protected:
    // The storage cache is rebuilt once the barn has room for 1000. The basket is entered among
    // the parts before the icon list refers to it by name.
    CollectablesTest() : TestPanel(CollectableRecords, RegisterGatheringTypes) {
        Fill(Items(), R"({"storages": [{"storageName": "barn", "defaultSize": {"valueBase": 1000}}]})");
        Items().InitCacheForced();
        AddDatabase("IconManager", R"({"type": "IconManager"})");
        parts["#basket"] = basket.Get();
        Fill(*IconManager::Instance(), R"({"icons": {"basket_start": "#basket"}})");
        // Keeps the offer instead of answering it, so a test can look at what was short and then
        // agree by calling accept.
        Payment::OnConfirmationRequested.Add(&root, [this](const Payment::Shortage& asked) {
            shortage = Names(asked.items);
            accept = asked.accept;
        });
    }

    template<class T>
    T& Panel(const std::string& fields) {
        T& panel = Add<T>(R"({"recipeItems": "#list", )" + fields + "}");
        panel.GetObject().SetActive(true);
        return panel;
    }

    // Moves the clock by the 10 seconds that the bread recipe takes, then runs two steps of a
    // second so that the job can finish.
    void Ripen() {
        PassTime(10);
        Step(2, 1);
    }

    /// Gives the category "Rock" a discount through a timed effect.
    void Discount(float value) {
        AddDatabase("effects", R"({"type": "EffectDatabase", "records": {"strong": {"id": 0, "value": "1"}}})");
        Add<DiggerDiscountCalculator>(
            fmt::format(
                R"({{"discountsData": [{{"category": "Rock", "discountEffects": [{{"effectData": "effects#strong", "value": {}}}]}}]}})",
                value))
            .GetObject()
            .SetActive(true);
        PlayerEffects::Current()->AddTimedEffect(*EffectDatabase::GetEntryByName("strong"), 1, 1000);
    }

    // Declared before the sprite that is made from it, so the sprite is destroyed first.
    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(4, 4));
    const Owned<Sprite> basket = Sprite::Make(*texture);
    const int axe = Record("axe")->ID();
    std::string shortage;
    Action<> accept;
};

TEST_F(CollectablesTest, EveryBlowTakesToolsAndPaysUntilTheGarbageIsGone) {
    const Ref<EntityGarbage> stump = &Build<EntityGarbage>("stump");
    Own("axe", 1);
    EXPECT_EQ(stump->Collect(), CollectResult::RequiredItemError);
    // Own sets the amount and does not add to it: 5 axes less 2 for each of two blows leave the 1
    // checked below.
    Own("axe", 5);
    EXPECT_EQ(stump->Collect(), CollectResult::Success);
    EXPECT_FALSE(stump->IsAnimating());
    EXPECT_EQ(stump->Collect(), CollectResult::Success);
    EXPECT_EQ(stump->Collect(true), CollectResult::UnknownError) << "the second blow is animated";
    Step(5);

    Own("cake", 2);
    // A tool named in the call replaces the one from the record and costs 1 instead of 2. This
    // third blow takes the last life and brings the third wood.
    EXPECT_EQ(stump->Collect(false, Record("cake")), CollectResult::Success);
    EXPECT_TRUE(stump->IsTemporary());
    EXPECT_EQ(Count("axe"), 1);
    EXPECT_EQ(Count("cake"), 1);
    EXPECT_EQ(Count("wood"), 3);
    Step(5);
    EXPECT_FALSE(stump);
}

TEST_F(CollectablesTest, AVetoChangesNothing) {
    EntityGarbage& stump = Build<EntityGarbage>("stump");
    Own("axe", 2);
    EntityCollectable::OnCollect.Add(&root, [] { return false; });
    EXPECT_EQ(stump.Collect(), CollectResult::StorageError);
    EXPECT_EQ(stump.Lives(), 3);
    EXPECT_EQ(Count("axe"), 2);
    EXPECT_EQ(Count("wood"), 0);
}

TEST_F(CollectablesTest, SavedLivesAreClamped) {
    EntityGarbage& stump = Build<EntityGarbage>("stump");
    // A saved 200 is cut to the maximum of 3, and a save without the entry gives full lives.
    for (const auto& [saved, lives] : {std::pair{R"({"lv": 1})", 1}, {R"({"lv": 200})", 3}, {"{}", 3}}) {
        stump.Deserialize(Shared(Json::Read(saved).Map()));
        EXPECT_EQ(stump.Lives(), lives) << saved;
    }
}

TEST_F(CollectablesTest, ASweepChargesTheWholeCountsOnceAndRefundsWhatIsGone) {
    auto& panel = Panel<UIGarbageInterface>(R"("PossibleTargets": ["garbage"])");
    EntityGarbage &first = Build<EntityGarbage>("stump"), &gone = Build<EntityGarbage>("stump"),
                  &last = Build<EntityGarbage>("stump"), &skipped = Build<EntityGarbage>("stump");
    Own("axe", 3);
    ASSERT_TRUE(panel.Open(&first));
    // The sweep takes effect from the object the panel was opened for, so the stump touched before
    // it stays whole. The first stump takes 2 of the 3 axes, once, although it is touched twice.
    // The next two need 4 with 1 left, so 3 more are asked for and neither is hit yet.
    SweepOver(panel, axe, {&skipped, &first, &first, &gone, &last});
    EXPECT_FALSE(panel.IsOpened());
    EXPECT_EQ(skipped.Lives(), 3);
    EXPECT_EQ(first.Lives(), 2);
    EXPECT_EQ(last.Lives(), 3);
    EXPECT_EQ(Count("axe"), 1);
    EXPECT_EQ(shortage, "axe x3");

    // One of the two stumps in the offer disappears before it is accepted. With 1 + 3 axes the
    // last stump takes its 2, and the 2 meant for the lost one remain.
    gone.Destroy();
    Own("gem", 100);
    accept();
    EXPECT_EQ(last.Lives(), 2);
    EXPECT_EQ(Count("axe"), 2);
}

TEST_F(CollectablesTest, AMultitoolCostsOneForEachObjectAndIsNeverBought) {
    auto& panel = Panel<UIGarbageInterface>(R"("PossibleTargets": ["garbage"], "toolBonus": "items#candy")");
    EntityGarbage &first = Build<EntityGarbage>("stump"), &second = Build<EntityGarbage>("stump");
    Own("candy", 1);
    ASSERT_TRUE(panel.Open(&first));
    EXPECT_EQ(Cards(), "axe, candy");
    // One candy does the work of 2 axes, but for a single stump. The second gets no blow and no
    // offer to buy, so the shortage stays empty.
    SweepOver(panel, Record("candy")->ID(), {&first, &second});
    EXPECT_EQ(first.Lives(), 2);
    EXPECT_EQ(second.Lives(), 3);
    EXPECT_EQ(Count("candy"), 0);
    EXPECT_EQ(shortage, "");
}

TEST_F(CollectablesTest, AToolsOwnAnimationBlocksTheObjectUntilItEnds) {
    Type::Register<OneSecondBlow>();
    Write("blow.json", R"({"object": {"components": [{"type": "OneSecondBlow"}]}})");
    Add<EntityCollectableAnimations>(R"({"Animations": [{"Data": "items#axe", "Prefab": "blow"}]})")
        .GetObject()
        .SetActive(true);
    EntityGarbage& stump = Build<EntityGarbage>("stump");
    const auto map = stump.GetData<ComponentMapObjectData>();
    Own("axe", 4);
    EXPECT_EQ(stump.Collect(), CollectResult::Success);
    // Three quarters of a second fall short of the one-second blow; five more steps bring the time
    // to 2 seconds, past its end.
    Step(3, 0.25);
    EXPECT_FALSE(stump.CanCollect() || map->IsClickable());
    Step(5, 0.25);
    EXPECT_TRUE(stump.CanCollect() && map->IsClickable());
}

TEST_F(CollectablesTest, GarbageWithoutAToolIsClearedWithTheBasket) {
    auto& panel = Panel<UIGarbageInterface>(R"("PossibleTargets": ["garbage"])");
    EntityBase &litter = Build<EntityGarbage>("litter"), &other = Build<EntityGarbage>("litter");
    ASSERT_TRUE(panel.Open(&litter));
    // The -1 selects the basket, which has no item ID.
    SweepOver(panel, -1, {&litter, &other});
    EXPECT_EQ(Count("coin"), 1);
}

TEST_F(CollectablesTest, RubbingCleanMorphsTheGarbageWhateverItsLives) {
    EntityMorphable& statue = Build<EntityMorphable>("statue", {4, 0, 2});
    const Ref<SceneObject> stain = &Part<BoxShape>("#stain").GetObject();
    auto& target = statue.ViewGameObject()->Add<SwipeCleanTarget>();
    Fill(target, R"({"targets": [{"collider": "#stain"}], "needSwap": 2})");
    target.MakeSwap(stain);
    target.MakeSwap(stain);
    EXPECT_FALSE(target.checkClean()) << "resting on a part is one swipe";
    // Leaving the stain lets the next touch count as the second of the 2 swipes needed.
    target.MakeSwap(nullptr);
    target.MakeSwap(stain);
    EXPECT_TRUE(target.checkClean());

    EXPECT_EQ(statue.Collect(), CollectResult::Success);
    EXPECT_FALSE(Registry().GetEntity("statue"));
    EXPECT_EQ(Registry().GetEntity("hole")->Position(), (Vec3{4, 0, 2}));
}

TEST_F(CollectablesTest, APlantDoesNotGrowBeforeItIsPlaced) {
    auto& tree = dynamic_cast<EntityPlant&>(Make("tree", {}, {.isComplete = false}));
    Step(5);
    EXPECT_FALSE(tree.Jobs()->GotJob());
    tree.SetComplete(true);
    tree.OnBuild();
    EXPECT_TRUE(tree.Jobs()->GotJob());
}

TEST_F(CollectablesTest, APlantBearsItsCropsThenDiesAndCanBeRevivedOrCleared) {
    auto& panel = Panel<UIPlantsInterface>(R"("fertilizeBonus": "items#candy")");
    const Ref<EntityPlant> tree = &Build<EntityPlant>("tree");
    EXPECT_EQ(tree->Collect(true), CollectResult::UnknownError);
    // A crop is 2 bread and the tree has 2 lives, which makes 4 passes until it is dead. The tree
    // is touched twice in each pass to show that the second touch picks nothing.
    for (int harvest = 1; harvest <= 4; ++harvest) {
        Ripen();
        ASSERT_TRUE(panel.Open(tree.Get()));
        SweepOver(panel, -1, {tree.Get(), tree.Get()});
        EXPECT_EQ(Count("bread"), harvest) << "one fruit for each pass";
    }
    EXPECT_EQ(tree->CurrentEntityState(), EntityState::BROKEN);

    Own("candy", 1);
    ASSERT_TRUE(panel.Open(tree.Get()));
    EXPECT_EQ(Cards(), "axe, candy");
    SweepOver(panel, Record("candy")->ID(), {tree.Get()});
    EXPECT_FALSE(tree->IsDead());
    EXPECT_EQ(Count("candy"), 0);

    // Kills the revived tree again without more harvests, so that clearing it with the axe can be
    // tried as well.
    tree->ForceLivesRemove();
    Own("axe", 1);
    ASSERT_TRUE(panel.Open(tree.Get()));
    SweepOver(panel, axe, {tree.Get()});
    Step(5);
    EXPECT_FALSE(tree);
    EXPECT_EQ(Count("wood"), 1);
}

TEST_F(CollectablesTest, DiggerGarbageWalksThroughItsLevelsWithDiscountAndDeposit) {
    Ref<EntityDiggerGarbage> boulder = &Build<EntityDiggerGarbage>("boulder");
    Discount(0.25f);
    // A quarter off 10 is 7.5, which is rounded to 8. Once 3 are deposited the rest is 4.5, which
    // is rounded to 4.
    EXPECT_EQ(boulder->ItemCount(), 8);
    EXPECT_TRUE(boulder->IsDiscount());
    Own("candy", 4);
    boulder->Deposit(3);
    EXPECT_EQ(boulder->ItemCount(), 4);
    EXPECT_TRUE(boulder->CanCollect());
    // CanCollect does not ask whether the price can be paid: with 1 candy left and 4 due it is
    // still true, and the shortage shows up here.
    EXPECT_EQ(boulder->Collect(), CollectResult::RequiredItemError);
    Own("candy", 10);
    EXPECT_EQ(boulder->Collect(), CollectResult::Success);

    Reload();
    boulder = Registry().FindFirst<EntityDiggerGarbage>();
    EXPECT_EQ(boulder->InteractionTag(), "Wood");
    EXPECT_EQ(boulder->Collect(), CollectResult::Success);
    Step(5);
    // The deposit of 3 is worth 3 / 0.75 = 4 at full price, and this credit also lowers the next
    // level. The discount does not apply there, so 6 - 4 = 2 are due, and 10 - 4 - 2 leaves 4.
    EXPECT_EQ(Count("candy"), 4);
    EXPECT_EQ(boulder->Collect(true), CollectResult::UnknownError);
    EXPECT_EQ(Count("coin"), 7);
    boulder->SelfDestroy();
    EXPECT_TRUE(Registry().GetEntity("hole")->ViewObject());

    const auto& pebble = Build<EntityDiggerGarbage>("pebble");
    EXPECT_FALSE(pebble.Price());
    EXPECT_TRUE(pebble.Drop().empty());
}

TEST_F(CollectablesTest, ADepositUnderAFullDiscountStaysFinite) {
    auto& boulder = Build<EntityDiggerGarbage>("boulder");
    Discount(1);
    Own("candy", 1);
    // A deposit is divided by the share of the price that the discount leaves, which is 0 here.
    // The result is the same as for a share of 0.01: 1 / 0.01 = 100.
    boulder.Deposit(1);
    EXPECT_EQ(boulder.DepositedCount(), 100);
}

TEST_F(CollectablesTest, ADiggerPlantChargesForTheHarvestAndThenForTheClearing) {
    auto& palm = Build<EntityDiggerPlant>("palm");
    Discount(0.5f);
    Own("candy", 10);
    EXPECT_EQ(palm.Collect(), CollectResult::UnknownError);
    Ripen();
    // Half of the 4 candies are due, so 8 of 10 remain, and the whole crop of 2 bread comes at
    // once.
    EXPECT_EQ(palm.Collect(), CollectResult::Success);
    EXPECT_EQ(Count("candy"), 8);
    EXPECT_EQ(Count("bread"), 2);

    // After the harvest the same getters describe the clearing. Its price is the full 2 axes,
    // since the discount does not touch it.
    EXPECT_EQ(palm.ItemRequiredID(), axe);
    EXPECT_EQ(palm.ItemCount(), 2);
    Own("axe", 1);
    EXPECT_EQ(palm.Collect(), CollectResult::RequiredItemError);
    Own("axe", 3);
    EXPECT_EQ(palm.Collect(), CollectResult::Success);
    EXPECT_EQ(Count("axe"), 1);
    EXPECT_FALSE(Registry().GetEntity("palm"));

    auto& dead = Build<EntityDiggerPlant>("palm");
    dead.ForceLivesRemove();
    Own("cake", 3);
    EXPECT_EQ(dead.Collect(false, Record("cake")), CollectResult::Success);
    EXPECT_EQ(Count("cake"), 2);
}

TEST_F(CollectablesTest, ARestartDuringTheLastAnimationStillBringsTheSuccessor) {
    for (const char* name : {"boulder", "statue"}) {
        SCOPED_TRACE(name);
        auto& collectable = Build<EntityCollectable>(name);
        // With two lives the second blow is the last one for either record. The reload cuts off
        // its animation, so the successor has to follow from what was saved.
        collectable.SetLives(2);
        collectable.Collect(true);
        Step(5);
        collectable.Collect(true);
        EXPECT_TRUE(collectable.IsAnimating());
        Reload();
        Step(5);
        EXPECT_FALSE(Registry().GetEntity(name));
        ASSERT_TRUE(Registry().GetEntity("hole"));
        // A hole left over from the first round would satisfy the check in the second.
        Registry().GetEntity("hole")->Destroy();
    }
}

TEST(CollectableObjectives, CountClearedObjectsAcrossALoad) {
    TestQuests town(CollectableRecords, RegisterGatheringTypes);
    for (int i = 0; i < 20; ++i) town.Make("litter");
    town.Make("hole");
    town.Install(town.Simple("any", 1, "", R"("type": "QuestLogicClearGarbage", "Objectives": [{"Koef": 0.5}])") +
                 ", " +
                 town.Simple("holes", 2, "", R"("type": "QuestLogicDestroyObject", "data": [6], "TargetsCount": 1)"));
    town.Step(10);
    town.Registry().GetEntity("litter")->Destroy();
    // A hole made after the quest has started is not among its targets, so destroying it leaves
    // the count at 0. The one that stood there from the beginning still counts after the load.
    town.Make("hole").Destroy();
    town.Reload();
    town.Step(10);
    EXPECT_EQ(town.Progress("any"), "1/12");
    EXPECT_EQ(town.Progress("holes"), "0/1");
    town.Registry().GetEntity("hole")->Destroy();
    EXPECT_EQ(town.Progress("holes"), "1/1");
}

TEST(CollectableObjectives, CountWhatTheyNameOrGiveByNumber) {
    const std::string garbage = std::to_string(NameHash("garbage"));
    // The ID, the name, the category and the hash of the category all lead to the same litter, and
    // none of them matches the hole.
    for (const std::string& targets : {std::string(R"("data": [2])"), std::string(R"("data": ["litter"])"),
                                       std::string(R"("Type": "ByCategory", "data": ["garbage"])"),
                                       R"("Type": "ByCategory", "data": [)" + garbage + "]"}) {
        SCOPED_TRACE(targets);
        TestQuests town(CollectableRecords, RegisterGatheringTypes);
        town.Make("litter");
        town.Make("hole");
        town.Install(
            town.Simple("clear", 1, "", R"("type": "QuestLogicDestroyObject", "TargetsCount": 1, )" + targets));
        town.Step(10);
        town.Registry().GetEntity("hole")->Destroy();
        EXPECT_EQ(town.Progress("clear"), "0/1");
        town.Registry().GetEntity("litter")->Destroy();
        EXPECT_EQ(town.Progress("clear"), "1/1");
    }
}

TEST(CollectableObjectives, ALessonWaitsForItsOwnTarget) {
    TestStages town(CollectableRecords, RegisterGatheringTypes);
    Tutorial& lesson = town.Lesson({town.Stage("TutorialConditionEntityCollected", "wait"), town.Waiting("next")});
    auto &target = dynamic_cast<EntityGarbage&>(town.Make("stump")),
         &other = dynamic_cast<EntityGarbage&>(town.Make("stump"));
    lesson.Begin();
    // Both stumps come from the same record, so the stage has to compare the object itself and not
    // its kind.
    town.Named(lesson, "wait").Targets() = {&target};
    // Passing true collects without tools, which is why no axes are handed out here.
    other.Collect(true);
    EXPECT_EQ(town.TakeJournal(), "");
    target.Collect(true);
    EXPECT_EQ(town.TakeJournal(), "+next");
}

TEST(CollectableObjectives, AnAchievementCountsOnlyWhatWasReallyCollected) {
    TestStages town(CollectableRecords, RegisterGatheringTypes);
    Tutorial& lesson = town.Lesson(
        {town.Stage("AchievementConditionDestroy", "count", R"("categories": ["garbage"])"), town.Waiting("next")});
    auto& stump = dynamic_cast<EntityGarbage&>(town.Make("stump"));
    lesson.Begin();
    {
        // The veto lasts until the end of this block, so the blow after it goes through and is the
        // one that counts.
        Subscriptions veto;
        veto.Add(EntityCollectable::OnCollect, &lesson, [] { return false; });
        stump.Collect(true);
        EXPECT_EQ(town.TakeJournal(), "");
    }
    stump.Collect(true);
    EXPECT_EQ(town.TakeJournal(), "+next");
}

}  // namespace

}  // namespace Tolvar::SDK
