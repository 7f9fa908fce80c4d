/*
 * Walks citizens and spawned characters through a small town and checks where they end up and
 * which quests they hold. The tests build their own TestPeople, place houses and characters, then
 * let time pass with RunFor or Step before they look at targets, views and movement. A citizen
 * without a view is inside a house. Citizens share the list of current customers and the
 * reservation of houses, so what one does changes what the next may do. The CitizenSpawner tests
 * count entities by record after loads, level-ups and completed quests.
 */
#include "characters/people/CitizenSpawner.h"
#include "characters/people/TestPeople.h"

namespace Tolvar::SDK {

TEST(EntityCitizen, GoesInsideAndComesOutWithoutAQuest) {
    TestPeople town;
    auto& house = town.Put<EntityBase>("house", {4, 0, 0});
    auto& idler = town.Put("idler");
    idler.StateChange(EntityState::QUEST);  // It can't make a quest, which must not make it try for ever.
    EXPECT_EQ(idler.Target(), &house);
    town.RunFor(5);
    EXPECT_FALSE(idler.ViewObject());
    // The length of the stay inside is left open, so the loop polls for up to 20 seconds and stops
    // soon after the view is back, before the idler can walk far from the house.
    for (int i = 0; i < 20 && !idler.ViewObject(); ++i) town.RunFor(1);
    ASSERT_TRUE(idler.ViewObject());
    EXPECT_LT(Distance(idler.Position(), house.Position()), 0.5f);
}

TEST(EntityCitizen, StaysOutsideWithAQuestThatItGetsAtTheDoor) {
    TestPeople town;
    town.Put<EntityBase>("house", {4, 0, 0});
    auto& idler = town.Put("idler");
    idler.StateChange(EntityState::QUEST);
    town.RunFor(2);
    // It has arrived but not yet gone in, which is the moment at which the quest must keep it
    // outside.
    ASSERT_FALSE(idler.ViewGameObject()->Find<Unit>()->IsMoving());
    idler.GiveQuest(Tasks::Current()->AddQuest(TestPeople::Generator("bread")));
    for (int i = 0; i < 5; ++i) {
        town.RunFor(1);
        ASSERT_TRUE(idler.ViewObject());
    }
}

TEST(EntityCitizen, WandersUntilABuildingIsFree) {
    TestPeople town;
    auto& idler = town.Put("idler");
    for (int i = 0; i < 20; ++i) {
        town.RunFor(1);
        ASSERT_TRUE(idler.ViewObject()) << "there is nothing that it could go into";
    }
    auto& house = town.Put<EntityBase>("house", {4, 0, 0});
    for (int i = 0; i < 20 && !idler.Target(); ++i) town.RunFor(1);
    EXPECT_EQ(idler.Target(), &house);
}

TEST(EntityCitizen, TakesTurnsAtFreeBuildingsWithAQuestAndReleasesThem) {
    TestPeople town;
    // The houses lie equally far from ann at the origin, so either may be first and the checks
    // below must work for both.
    auto &east = town.Put<EntityBase>("house", {5, 0, 0}), &west = town.Put<EntityBase>("house", {-5, 0, 0});
    auto& ann = town.Put("ann");
    ASSERT_TRUE(ann.IsWaitingForQuest());
    const Ref<EntityBase> first = ann.Target();
    EXPECT_TRUE(first->CitizenTargetIsBusy());
    // Steps of 1/8 second catch the moment at which the target changes; 100 of them allow 12.5
    // seconds.
    for (int i = 0; i < 100 && (!ann.Target() || ann.Target() == first); ++i) town.Step(1, 1.0 / 8);
    EXPECT_EQ(ann.Target(), first == &east ? &west : &east);
    EXPECT_FALSE(first->CitizenTargetIsBusy());
    EXPECT_EQ(town.Put("bob").Target(), first);
    EXPECT_FALSE(town.Put("idler").Target()) << "both houses are busy";

    const Ref<EntityBase> second = ann.Target();
    ann.Destroy();
    EXPECT_FALSE(second->CitizenTargetIsBusy());
}

TEST(EntityCitizen, SharesOneTimerAndALimitOfSixQuests) {
    TestPeople town;
    std::vector<Ref<EntityCitizen>> citizens;
    for (int i = 0; i < 7; ++i) citizens.emplace_back(&town.Put("ann"));
    const auto& customers = EntityCitizen::CurrentCustomers();
    EXPECT_EQ(customers.size(), 6u);

    for (size_t i = 0; i < 3; ++i) citizens[i]->TryCompleteQuest();
    for (const auto& citizen : citizens) citizen->StopMoving();  // Nobody goes inside and gets a new view.
    // Sixty-four seconds bring nothing and three more bring one quest, although four citizens have
    // none: the timer is shared, not one per citizen.
    town.PassTime(63);
    town.RunFor(1);
    EXPECT_EQ(customers.size(), 3u);
    town.RunFor(3);
    EXPECT_EQ(customers.size(), 4u);
    town.PassTime(3600);
    town.RunFor(2);
    EXPECT_EQ(customers.size(), 6u) << "the missed quests arrive, up to the limit";

    const Ref<EntityCitizen> busy = customers.front();
    busy->StateChange(EntityState::IDLE);
    EXPECT_FALSE(busy->Quest());
    EXPECT_EQ(customers.size(), 5u);
}

TEST(EntityCitizen, OfAVisitedTownAsksForNothing) {
    TestPeople town;
    town.Finish(Player::Create().LoadProfile(ProfileDictionary(town.Save())));
    const auto& host = dynamic_cast<EntityCitizen&>(town.Make("ann", {}, {.controller = PlayerEntities::Active()}));
    town.Step(3);
    EXPECT_TRUE(host.ViewObject());
    EXPECT_FALSE(host.Quest());
}

TEST(EntityCitizen, StandsStillForItsJoyAndThenWalksOn) {
    TestPeople town;
    town.Put<EntityBase>("house", {9, 0, 9});
    // The way to the house is about 25 units, over six seconds at speed 4, so a halt after four
    // seconds is the joy and not the arrival.
    auto& ann = town.Put("ann", {-9, 0, -9});
    ann.TryCompleteQuest();
    town.RunFor(4);
    EXPECT_FALSE(ann.GetUnit()->IsMoving());
    town.RunFor(2);
    EXPECT_TRUE(ann.GetUnit()->IsMoving());
}

TEST(EntityCitizen, StaysStoppedAfterARefusedMove) {
    TestPeople town;
    town.Put<EntityBase>("house", {9, 0, 9});
    auto& ann = town.Put("ann", {-9, 0, -9});
    ann.StopMoving();
    ann.ViewGameObject()->SetActive(false);
    // The inactive view refuses this start. The refusal must not be remembered as a walk that
    // begins once the view is active again.
    ann.StartMoving();
    ann.StopMoving();
    ann.ViewGameObject()->SetActive(true);
    town.RunFor(2);
    EXPECT_FALSE(ann.GetUnit()->IsMoving());
}

TEST(CitizenSpawner, BringsEachUnlockedKindOnceAfterALoadOrALevelUp) {
    TestPeople town;
    auto& spawner = SceneObject::Create("spawner").Add<CitizenSpawner>();
    town.Fill(spawner, R"({"mobs": [
        {"Entity": "entities#ann", "IsTemporary": true},
        {"Entity": "entities#npc", "Level": 2},
        {"Entity": "entities#bob", "IsTemporary": true, "PlayerGot": ["entities#house"]}]})");
    const auto count = [&](const char* name) {
        return town.Registry().GetEntities(*town.TestEntities::Record(name)).size();
    };
    const auto census = [&] {
        town.RunFor(14);
        return fmt::format("{} {} {}", count("ann"), count("npc"), count("bob"));
    };
    town.Reload();
    EXPECT_EQ(census(), "1 0 0");
    town.Make("house");
    // Bob's condition is met now, but a new house triggers no spawning; he comes with the next
    // level-up.
    EXPECT_EQ(census(), "1 0 0");
    town.Get().SetLevel(2);
    EXPECT_EQ(census(), "1 1 1");
    town.Reload();
    // Temporary characters are not saved, so ann is gone right after the load, while npc comes
    // back from the save and must not be joined by a second one.
    EXPECT_EQ(count("ann"), 0u);
    EXPECT_EQ(count("npc"), 1u);
    EXPECT_EQ(census(), "1 1 1");
    spawner.SetSpawning(false);
    town.Get().SetLevel(3);
    // Switching off removes npc as well, although it isn't temporary, and the level-up brings
    // nobody.
    EXPECT_EQ(census(), "0 0 0");
    spawner.SetSpawning(true);
    EXPECT_EQ(census(), "1 1 1");
}

TEST(CitizenSpawner, BringsAKindOnceItsQuestsAreComplete) {
    TestPeople town;
    town.Install(town.Simple("a", 1));
    town.Fill(SceneObject::Create("spawner").Add<CitizenSpawner>(),
              R"({"mobs": [{"Entity": "entities#npc", "NeededQuests": ["quests#a"]}]})");
    // The first round finds nobody and completes the quest at its end; the second load then brings
    // the npc.
    for (const size_t expected : {0, 1}) {
        town.Reload();
        town.RunFor(3);
        EXPECT_EQ(town.Registry().GetEntities(*town.TestEntities::Record("npc")).size(), expected);
        town.Manager().MarkComplete(town.Quest("a"));
    }
}

}  // namespace Tolvar::SDK
