/*
 * Tests how buildings add up to the number of people and the limit of a town. Complete buildings
 * count in the active sums and unfinished ones in the inactive sums, which Sums prints side by
 * side. The tests make, complete and destroy buildings and compare that string, also after a
 * restart, then look at the change event and at what the shop still sells.
 */
#include "entities/population/Population.h"

#include "entities/population/ComponentPopulations.h"
#include "entities/shop/ComponentShop.h"
#include "entities/TestBuildings.h"

namespace Tolvar::SDK {

namespace {

class PopulationTest : public TestBuildings {
protected:
    PopulationTest()
        : TestBuildings(R"({
            "house": {"id": 1, "components": {"Population": {"AddPopulation": 60}, "SHOP": {"packs": [{}]}}},
            "hall": {"id": 2, "components": {"Population": {"AddPopulationLimit": [5, 3]}, "SHOP": {"packs": [{}]}}}
        })") {}

    /// Formats the active and the inactive sums as "4/10 + 0/5".
    static std::string Sums() {
        const Population& people = *Population::Current();
        return fmt::format("{}/{} + {}/{}", people.Value(), people.Limit(), people.InactiveValue(),
                           people.InactiveLimit());
    }
};

TEST_F(PopulationTest, TheLimitFollowsTheTableInWhateverOrderBuildingsComeAndGo) {
    EntityBase& first = Make("hall", {}, {.isComplete = false});
    EntityBase& second = Make("hall", {}, {.isComplete = false});
    // Each unfinished hall counts with the first entry of the table: 5 + 5.
    EXPECT_EQ(Sums(), "0/100 + 0/10");
    first.SetComplete(true);
    second.SetComplete(true);
    // Complete halls go down the table: 100 + 5 + 3.
    EXPECT_EQ(Sums(), "0/108 + 0/0");
    Make("hall");
    // The table has two entries, and the third hall gets the last one again: 108 + 3.
    EXPECT_EQ(Sums(), "0/111 + 0/0");
    first.Destroy();
    second.Destroy();
    // The hall that is left moves up to the first entry, whichever was built first: 100 + 5.
    EXPECT_EQ(Sums(), "0/105 + 0/0");
}

TEST_F(PopulationTest, ALoadRestoresTheSumsWithoutTemporaryEntities) {
    Make("house");
    Make("house", {}, {.isComplete = false});
    Make("house").SetTemporary(true);
    EXPECT_EQ(Sums(), "60/100 + 60/0");
    Restart();
    EXPECT_EQ(Sums(), "60/100 + 60/0");
}

TEST_F(PopulationTest, ChangesInOneFrameRaiseOneEvent) {
    // Lets the changes of the setup pass before the listener starts to count.
    Step();
    int events = 0;
    Population::OnValuesGlobalChanged.Add(&listener, [&] { ++events; });
    Make("house");
    Make("hall");
    Step(3);
    EXPECT_EQ(events, 1);
}

TEST_F(PopulationTest, AFullTownRefusesHomesButNotWhatRaisesTheLimit) {
    const auto canBuy = [](const char* name) {
        return TestEntities::Record(name)->GetData<ComponentShopData>()->CanBuy().Message;
    };
    EXPECT_EQ(canBuy("house"), "Success");
    Make("house", {}, {.isComplete = false});
    // The unfinished house counts too: 60 + 60 would pass the limit of 100.
    EXPECT_EQ(canBuy("house"), "FailPopulationLimit");
    Make("house");
    EXPECT_EQ(canBuy("hall"), "Success");
}

}  // namespace

}  // namespace Tolvar::SDK
