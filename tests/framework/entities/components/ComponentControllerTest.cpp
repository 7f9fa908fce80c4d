/*
 * Drives ComponentHeating from the test header through the update passes of ComponentController
 * and looks at what its data object has recorded. The cases cover long frames, entities that
 * vanish or throw in mid-pass, a second player and the parts that a view receives. Where earlier
 * steps may have counted already, the counters are reset just before the steps that matter.
 */
#include "entities/components/ComponentController.h"

#include "entities/components/TestHeating.h"
#include "entities/TestEntities.h"

namespace Tolvar::SDK {
namespace {

using testing::ElementsAre;

Ref<ComponentHeatingData> HeatingOf(const EntityBase& entity) { return entity.GetData<ComponentHeatingData>(); }

TEST(ComponentController, CatchesUpWithALongFrameOnePassAtATime) {
    TestEntities town(TestEntities::Records, RegisterHeating);
    const Ref heating = HeatingOf(town.Make("house"));
    ComponentsManager::GetComponent<ComponentHeating>().ForceUpdate(0);  // nothing has gathered now
    heating->frames = 0;
    heating->seconds.clear();
    town.Step(1, 2.5);
    town.Step(3, 0.125);
    EXPECT_EQ(heating->frames, 4);
    // The long frame hands over its 2.5 seconds in one call and takes one second off what has
    // gathered. The 1.5 left and the next 0.125 make 1.625 for the second call. Then 0.625
    // remains, and two more short frames bring it to 0.875, too little for a third.
    EXPECT_THAT(heating->seconds, ElementsAre(2.5, 1.625));
}

TEST(ComponentController, LetsEntitiesLeaveDuringTheirOwnUpdate) {
    TestEntities town(TestEntities::Records, RegisterHeating);
    std::vector<Ref<EntityBase>> houses;
    for (int i = 0; i < 3; ++i) houses.emplace_back(&town.Make("house"));
    HeatingOf(*houses[1])->onFrame = [house = houses[1]] { house->Destroy(); };
    // This house comes after the one that destroys itself, so its count shows that nobody is
    // skipped when the list shrinks during a pass. The exception must end up in the log and not
    // stop the update.
    HeatingOf(*houses[2])->onFrame = [] { throw std::runtime_error("no coal"); };
    town.Step();
    EXPECT_FALSE(houses[1]);
    EXPECT_EQ(HeatingOf(*houses[0])->frames, 1);
    EXPECT_EQ(HeatingOf(*houses[2])->frames, 1);
    EXPECT_THAT(town.TakeLog(), testing::HasSubstr("no coal"));
}

TEST(ComponentController, CountsTimeOnceForTwoPlayers) {
    TestEntities town(TestEntities::Records, RegisterHeating);
    const Ref heating = HeatingOf(town.Make("house"));
    Player& visited = Player::Create();
    town.Step();
    heating->frames = 0;
    town.Step(3);
    // Three frames count as 3 and not as 6, although there are two players now.
    EXPECT_EQ(heating->frames, 3);

    // A visit: the player's own part is off, the other one goes on.
    town.Finish(visited.LoadProfile({}));
    heating->frames = 0;
    town.Step(3);
    EXPECT_EQ(heating->frames, 3);
    EXPECT_EQ(ComponentsManager::GetComponent<ComponentHeating>().Objects().size(), 1u);
}

TEST(ComponentController, GivesViewsThePartsThatTheyNeed) {
    TestEntities town(TestEntities::Records, RegisterHeating);
    EntityBase& house = town.Make("house");
    house.ViewObjectCreate();
    // GetRequiredComponents names Chimney, and the view has to end up with exactly one.
    EXPECT_EQ(house.ViewGameObject()->FindAllBelow<Chimney>(Search::All).size(), 1u);
    EXPECT_TRUE(HeatingOf(house)->GetComponent<Chimney>());

    // That of an entity that belongs to it is not its own.
    EntityBase& mill = town.Make("mill");
    EntityBase& wing = town.Make("house");
    wing.SetParent(&mill);
    wing.ViewObjectCreate();
    EXPECT_TRUE(mill.ViewObject()->Find<Chimney>());
    EXPECT_TRUE(wing.ViewObject()->Find<Chimney>());
    house.ViewObjectDestroy();
    // The data object outlives its view, so a lookup for a view part must then come back empty.
    EXPECT_FALSE(HeatingOf(house)->GetComponent<Chimney>());
}

}  // namespace
}  // namespace Tolvar::SDK
