/*
 * Checks how a town's registry numbers, finds, starts, stores and hides its entities. Numbers
 * begin at 10, and freed ones are used before the counter. A new entity can be found at once, but
 * its Start and its view come with later frames, so the tests call Step before they expect either.
 */
#include "entities/registry/PlayerEntities.h"

#include "core/database/Database.h"
#include "entities/base/EntityTemporary.h"
#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(PlayerEntities, GivesTheLongestFreeNumberFirst) {
    const TestEntities town;
    std::vector<Ref<EntityBase>> houses;
    for (int i = 0; i < 4; ++i) houses.emplace_back(&town.Make("house"));
    EXPECT_EQ(houses[3]->IDLocal(), 13);
    // 12 is freed before 10, so they come back in that order, and only then does the counter give
    // 14.
    houses[2]->Destroy();
    houses[0]->Destroy();
    EXPECT_EQ(town.Make("tree").IDLocal(), 12);
    EXPECT_EQ(town.Make("tree").IDLocal(), 10);
    EXPECT_EQ(town.Make("tree").IDLocal(), 14);
}

TEST(PlayerEntities, GivesEachNumberOnceAfterRecalculating) {
    const TestEntities town;
    std::vector<Ref<EntityBase>> houses;
    for (int i = 0; i < 4; ++i) houses.emplace_back(&town.Make("house"));
    for (const int gone : {0, 2, 3}) houses[static_cast<size_t>(gone)]->Destroy();
    // Only 11 is left, so the counter falls from 14 to 12. The freed 12 and 13 must leave the free
    // list, otherwise 12 could be given once from there and once by the counter.
    town.Registry().RecalculateMaxID();
    EXPECT_EQ(town.Registry().MaxID(), 12);
    EXPECT_EQ(town.Make("tree").IDLocal(), 10);
    EXPECT_EQ(town.Make("tree").IDLocal(), 12);
    EXPECT_EQ(town.Make("tree").IDLocal(), 13);
}

TEST(PlayerEntities, FindsThemByAllTheyAre) {
    const TestEntities town;
    const PlayerEntities& registry = town.Registry();
    const Ref house = &town.Make("house"), tree = &town.Make("tree"), other = &town.Make("house");
    EXPECT_THAT(registry.GetEntities(*town.Record("house")), ElementsAre(house, other));
    EXPECT_THAT(registry.GetEntities(Database::GetCategoryHash("nature")), ElementsAre(tree));
    EXPECT_THAT(registry.GetEntities(*town.Record("mill")), IsEmpty());
    EXPECT_EQ(registry.GetEntity("tree"), tree);
    EXPECT_EQ(registry.GetEntityByID(other->GetEntityID()), other);
    // Counted from 1 among the entities of the same record, so the tree between the houses does
    // not matter.
    EXPECT_EQ(registry.GetEntityNo(*other), 2);
    EXPECT_FALSE(registry.FindFirst<EntityTemporary>());
}

/// Notes when it starts.
class Lodger : public EntityBase {
public:
    static void Describe(TypeBuilder<Lodger>& type) { type.Name("Lodger").Base<EntityBase>(); }
    static inline std::string started;

    void Start() override {
        // Noted before the throw below, so a lodger whose start fails is in the text too.
        started += ToString() + ", ";
        // The prefix is needed to name the type, because inside the class EntityData is the member
        // function.
        if (IDLocal() == 10) EntityBase::Create(&const_cast<SDK::EntityData&>(EntityData()), {});
        if (IDLocal() == 11) throw std::runtime_error("overslept");
    }
};

TEST(PlayerEntities, StartsThemInTheNextFrame) {
    TestEntities town(R"({"lodger": {"id": 1, "behaviour": {"type": "Lodger"}}})", [] { Type::Register<Lodger>(); });
    Lodger::started.clear();
    town.Make("lodger");
    town.Make("lodger");
    // This one never starts. Its number 12 becomes free and goes to the lodger that 10 creates in
    // its Start, so the 24 in the text is the new one.
    town.Make("lodger").Destroy();
    EXPECT_EQ(Lodger::started, "");
    town.Step(2);
    EXPECT_EQ(Lodger::started, "lodger - 20, lodger - 22, lodger - 24, ");
    EXPECT_EQ(town.TakeLog(), "lodger - 22: std::runtime_error: overslept");
}

TEST(PlayerEntities, TellsOnceThatAllOfALoadAreShown) {
    TestEntities town;
    for (int i = 0; i < 30; ++i) town.Make("house");
    size_t shown = 0;
    int loads = 0;
    PlayerEntities::OnLoaded.Add(&town.Get(), [&](PlayerEntities& registry) {
        ++loads;
        // Counted inside the handler, because the views must already be there when the load is
        // reported.
        shown =
            registry.FindAll([](const EntityBase& entity) { return static_cast<bool>(entity.ViewObject()); }).size();
        EXPECT_FALSE(PlayerEntities::Loading());
    });
    town.Reload();
    while (PlayerEntities::Loading()) town.Step();
    EXPECT_EQ(loads, 1);
    EXPECT_EQ(shown, 30u);
    // One entity without a view is enough to make Loading true again, but its end is not reported
    // as another load.
    town.Make("house");
    EXPECT_TRUE(PlayerEntities::Loading());
    town.Step(5);
    EXPECT_EQ(loads, 1);

    // The end of the load must also be reported for an empty town, because other code waits for it.
    town.Load({});
    town.Step(5);
    EXPECT_EQ(loads, 2);
}

TEST(PlayerEntities, KeepsWhatWasPutAway) {
    TestEntities town;
    town.Registry().AddEntityInStorage(town.Make("house"));
    town.Registry().AddEntityInStorage(*town.Record("tree"));
    town.Registry().AddEntityInStorage(*town.Record("house"));
    EXPECT_THAT(town.Registry().GetEntities(), IsEmpty());
    town.Reload();
    // Order and duplicates are kept, and removing a house takes the first of the two.
    EXPECT_THAT(town.Registry().GetEntitiesInStorage(),
                ElementsAre(town.Record("house"), town.Record("tree"), town.Record("house")));
    town.Registry().RemoveEntityFromStorage(*town.Record("house"));
    EXPECT_THAT(town.Registry().GetEntitiesInStorage(), ElementsAre(town.Record("tree"), town.Record("house")));
}

TEST(PlayerEntities, HidesAndShowsAllWithTheirPlayer) {
    TestEntities town;
    EntityBase& house = town.Make("house");
    town.Step(3);
    town.Get().SetPartsEnabled(false);
    EXPECT_FALSE(house.ViewObject());
    // The view is back at once, with no frame in between.
    town.Get().SetPartsEnabled(true);
    EXPECT_TRUE(house.ViewObject());
}

}  // namespace
}  // namespace Tolvar::SDK
