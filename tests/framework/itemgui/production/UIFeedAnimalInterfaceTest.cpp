/*
 * Plays through the life of hens and their yards, and feeds them through UIFeedAnimalInterface.
 * The fixture builds one yard, which creates its own first hens, and a panel whose drags are
 * imitated with SweepOver. Time matters in two ways: Step lets new entities settle and find their
 * yard, while Wait also moves the clock so that jobs finish. Tests that reload the game look their
 * entities up again instead of using the fixture's yard.
 */
#include "itemgui/production/UIFeedAnimalInterface.h"

#include "engine/drawing/Sprite.h"
#include "engine/drawing/SpriteView.h"
#include "engine/drawing/Texture.h"
#include "entities/building/EntityBuildingController.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueueDataHelper.h"
#include "gui/windows/GUIController.h"
#include "itemgui/production/TestPanel.h"
#include "items/payment/Payment.h"
#include "units/animals/AnimalBubble.h"
#include "units/animals/EntityAnimal.h"
#include "units/animals/EntityYard.h"
#include "world/bubbles/Bubbles.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {
namespace {

// A yard starts with two hens and has room for a third. The counts in the tests below rest on
// these limits, and on a recipe that turns 2 wood into a bread in 10 seconds.
constexpr const char* HenRecords = R"({
    "yards/": {
        "settings": {"category": "yards"},
        "coop": {"id": 1, "view": "views/house", "components": {"MAP": {"size": [3, 1, 3]}},
                 "behaviour": {"type": "EntityYard", "unitType": "#hen", "minUnits": 2, "maxUnits": 3}}
    },
    "animals/": {
        "settings": {"category": "animals"},
        "hen": {"id": 2, "view": "views/tree",
                "behaviour": {"type": "EntityAnimal", "Mode": "Item", "ExtraDropData": 2},
                "components": {"JOB": {"recipeList": [{"item": "items#bread", "components": ["items#wood 2"], "time": 10}]}}}
    }
})";

class AnimalsTest : public testing::Test, public TestPanel {
protected:
    // The members below are initialised before this body runs, so the yard and its hens already
    // exist when the storage is enlarged. The cache is rebuilt because the list of storages has
    // just been replaced.
    AnimalsTest() : TestPanel(HenRecords) {
        Fill(Items(), R"({"storages": [{"storageName": "barn", "defaultSize": {"valueBase": 1000}}]})");
        Items().InitCacheForced();
        Fill(panel, R"({"recipeItems": "#list"})");
        panel.GetObject().SetActive(true);
    }

    // Moves the clock first and then steps, so that entities get to react to the time that has
    // passed.
    void Wait(int seconds) {
        PassTime(seconds);
        Step(2, 1);
    }

    UIFeedAnimalInterface& panel = Add<UIFeedAnimalInterface>();
    EntityYard& coop = Build<EntityYard>("coop", {20, 0, 10});
    const int bread = Record("bread")->ID();
};

TEST_F(AnimalsTest, ANewAnimalJoinsTheNearestYardWithRoomOrDestroysItself) {
    ASSERT_EQ(coop.Units().size(), 2u);
    EXPECT_LT(Distance(coop.Units()[0]->Position(), coop.Position()), 2);
    EntityYard& far = Build<EntityYard>("coop", {40, 0, 10});
    // From x = 35 the new yard is 5 away and the old one 15, so the first hen goes to the new one.
    // That fills its three places, and the second hen has to take the farther yard.
    EXPECT_EQ(Build<EntityAnimal>("hen", {35, 0, 10}).Yard(), &far);
    EXPECT_EQ(Build<EntityAnimal>("hen", {35, 0, 10}).Yard(), &coop);

    const Ref<EntityBase> homeless = &Make("hen");
    homeless->ViewObjectCreate();
    // Both yards are full now, so no node will do for this hen, and a few steps later it is gone.
    // The Ref turns empty, which shows it without touching a destroyed entity.
    EXPECT_FALSE(Map::IsNodeAvailable.All(*homeless->GetData<ComponentMapObjectData>()->GetMapObject(), Node()));
    Step(3);
    EXPECT_FALSE(homeless);

    coop.Units()[0]->Destroy();
    EXPECT_TRUE(coop.HasRoom());
    far.Destroy();
    // A destroyed yard takes its three hens with it. Of the six, one was destroyed before, so two
    // remain.
    EXPECT_EQ(Registry().FindAll<EntityAnimal>().size(), 2u);
}

TEST_F(AnimalsTest, AStoredYardKeepsItsAnimalsAndGivesTheirProducts) {
    Build<EntityAnimal>("hen", coop.Position());
    coop.Units()[0]->Jobs()->AddJob(Item::Get(bread));
    Wait(10);
    // Taken before storing, as the yard is destroyed by it and its reference can't be used
    // afterwards.
    const Ref<EntityBase> stored = &coop;
    Registry().AddEntityInStorage(coop);
    EXPECT_FALSE(stored);
    // The finished bread was never collected by hand, so storing the yard must hand it over or it
    // would be lost.
    EXPECT_GT(Items().ItemCount(bread), 0);
    const auto inStorage = [](const char* kind) {
        return std::ranges::count(Registry().GetEntitiesInStorage(), TestEntities::Record(kind));
    };
    EXPECT_EQ(inStorage("hen"), 3);
    EXPECT_EQ(inStorage("coop"), 1);

    EXPECT_EQ(Build<EntityYard>("coop", {20, 0, 10}).Units().size(), 2u);
    // Two of the three stored hens move in, so one is left and no new ones are made.
    EXPECT_EQ(inStorage("hen"), 1) << "its first animals come from storage";
}

TEST_F(AnimalsTest, AYardGetsItsAnimalsOnlyWhenItHasBeenBuilt) {
    const Ref<EntityYard> placed = dynamic_cast<EntityYard*>(&Make("coop", {40, 0, 10}, {.isComplete = false}));
    placed->SetTemporary(true);
    Step(3);
    EXPECT_TRUE(placed->Units().empty());
    // The unfinished yard stands at the very same place, but it doesn't count as a home, so the
    // hen goes to the one 20 away.
    EXPECT_EQ(Build<EntityAnimal>("hen", {40, 0, 10}).Yard(), &coop);

    // The player closes the game before paying for the yard.
    Reload();
    Step(5);
    // The three hens are those of the finished yard. The unpaid one must not have gained any by
    // loading.
    EXPECT_EQ(Registry().FindAll<EntityAnimal>().size(), 3u);

    EntityBase& bought = Make("coop", {40, 0, 10}, {.isComplete = false});
    Step(3);
    EntityBuildingController::BuildStart(bought, {.seconds = 1});
    // Starting to build isn't enough: the hens come after the building is completed.
    EXPECT_TRUE(dynamic_cast<EntityYard&>(bought).Units().empty());
    Wait(1);
    EntityBuildingController::BuildingComplete(bought);
    Step(2, 0.1);
    EXPECT_EQ(dynamic_cast<EntityYard&>(bought).Units().size(), 2u);
}

TEST_F(AnimalsTest, SavedAnimalsReturnToTheirYardWithTheirJobs) {
    // The yard has two hens of its own, so this one becomes its third.
    Build<EntityAnimal>("hen").Jobs()->AddJob(Record("bread"));
    Reload();
    Step(5);
    const Ref<EntityYard> loaded = Registry().FindFirst<EntityYard>();
    ASSERT_EQ(loaded->Units().size(), 3u);
    // The yard must wait for its saved hens. If it made its usual two first, there would be more
    // than three.
    EXPECT_EQ(Registry().FindAll<EntityAnimal>().size(), 3u);
    EXPECT_TRUE(loaded->Units()[2]->Jobs()->GotJob());
    EXPECT_LT(Distance(loaded->Units()[2]->Position(), loaded->Position()), 2);
}

TEST_F(AnimalsTest, OneSweepFeedsAndOneCollects) {
    std::string events;
    EntityYard::OnReady.Add(&panel, [&] { events += "ready "; });
    EntityYard::OnCollect.Add(&panel, [&] { events += "collect "; });
    EntityYard::OnIdle.Add(&panel, [&] { events += "idle "; });
    Action<> accept;
    // Keeps the acceptance for later, so the test can look at the state between the request and
    // the payment.
    Payment::OnConfirmationRequested.Add(&panel, [&](const Payment::Shortage& shortage) { accept = shortage.accept; });
    const std::vector<const EntityBase*> hens{coop.Units()[0].Get(), coop.Units()[1].Get()};

    Own("wood", 3);
    ASSERT_TRUE(panel.Open(&coop));
    // The first hen eats 2 of the 3 wood. The second finds only 1, so it stays idle until the
    // shortage is paid for with gems.
    SweepOver(panel, bread, hens);
    EXPECT_EQ(hens[0]->CurrentEntityState(), EntityState::PRODUCE);
    EXPECT_FALSE(JobsOf(*hens[1]).GotJob());
    Own("gem", 100);
    ASSERT_TRUE(accept);
    accept();
    EXPECT_TRUE(JobsOf(*hens[1]).GotJob());
    EXPECT_EQ(Count("wood"), 0);

    Own("wood", 4);
    SweepOver(panel, bread, hens);
    EXPECT_EQ(Count("wood"), 4) << "busy hens don't eat";
    Wait(10);
    EXPECT_FALSE(panel.IsOpened());

    ASSERT_TRUE(panel.Open(coop.Units()[1].Get()));
    // A recipe id of -1 stands for collecting instead of feeding. The panel was opened from a hen
    // this time, yet the sweep serves the whole yard.
    SweepOver(panel, -1, hens);
    EXPECT_EQ(Count("bread"), 2);
    EXPECT_EQ(Count("candy"), 2) << "the extra drop";
    // Each hen reports its own collecting, while ready and idle come once for the yard.
    EXPECT_EQ(events, "ready collect collect idle ");
}

TEST_F(AnimalsTest, TheBubbleVisitsOnlyAnimalsThatNeedSomething) {
    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(4, 4));
    const Owned<Sprite> feed = Sprite::Make(*texture);
    // The sprite has to be a known part before the record of wood can refer to it by key.
    parts["#feed"] = feed.Get();
    Fill(*Record("wood"), R"({"icon": "#feed"})");
    Write("animal.json",
          R"({"object": {"components": [{"type": "AnimalBubble", "image": "#icon", "MyTransform": "#part"}],
        "children": [{"key": "part", "components": [{"type": "SpriteView", "key": "icon"}]}]}})");
    Write("bubbles.json", R"({"object": {"components": [
        {"type": "Tolvar.SDK.Bubbles", "bubblesByEnum": {"Animal": "animal"}}, {"type": "AnimalBubbleCreator"}]}})");
    Assets::Get<Template>("bubbles")->Spawn();
    EntityYard& yard = Build<EntityYard>("coop");
    AnimalBubbleCreator::Create(yard);
    const auto bubbles = Bubbles::GetBubbleNode(yard)->GetObject().FindAllBelow<AnimalBubble>(Search::All);
    ASSERT_EQ(bubbles.size(), 1u);
    const auto waitForBubble = [&] {
        // Waits for at most 40 half-second steps. If no bubble appears by then, the search below
        // finds no icon.
        for (int i = 0; i < 40 && !bubbles[0]->BubbleVisible(); ++i) Step(1, 0.5);
        return bubbles[0]->GetObject().FindBelow<SpriteView>();
    };

    yard.Units()[0]->Jobs()->AddJob(1000, bread, 1);
    const Ref<SpriteView> icon = waitForBubble();
    ASSERT_TRUE(icon);
    // An idle hen asks for its feed, so the bubble shows the icon of wood, not of the bread it
    // makes.
    EXPECT_EQ(icon->GetSprite(), feed.Get());
    EXPECT_LT(Distance(icon->GetObject().Position(), Bubbles::GetBubbleNode(*yard.Units()[1])->GetObject().Position()),
              0.01);
    yard.Units()[1]->Jobs()->AddJob(1000, bread, 1);
    // Lets the bubble that is still visible go away first, since the wait would otherwise end at
    // once with the old one.
    Step(8, 0.5);
    EXPECT_FALSE(waitForBubble());
}

// An empty yard has nothing to feed, so the panel stays closed and asks the shop for the yard's
// kind of animal. The loop relies on a destroyed hen leaving the list at once.
TEST_F(AnimalsTest, AnEmptyYardOpensTheShop) {
    while (!coop.Units().empty()) coop.Units().back()->Destroy();
    GUIController::Target wanted;
    GUIController::CallShop.Add(&panel, [&](const GUIController::Target& kind) { wanted = kind; });
    panel.Open(&coop);
    EXPECT_FALSE(panel.IsOpened());
    EXPECT_EQ(wanted, coop.UnitType());
}

TEST_F(AnimalsTest, ASpeedUpNeverLeadsToAnotherYard) {
    Build<EntityYard>("coop").Units()[0]->Jobs()->AddJob(Record("bread"));
    // The busy hen of the other yard has the same category and recipe, but it must not be offered.
    // Once the neighbour in the same yard has a job, that one is found.
    EXPECT_FALSE(ComponentJobQueueDataHelper::GetNextByCategory(coop.Units()[0], true, bread));
    coop.Units()[1]->Jobs()->AddJob(Record("bread"));
    EXPECT_EQ(ComponentJobQueueDataHelper::GetNextByCategory(coop.Units()[0], true, bread), coop.Units()[1]);
}

}  // namespace

}  // namespace Tolvar::SDK
