/*
 * Tests finding ways over the map: the navigation mesh and its rebuilds, the places beside an
 * object, grid paths and the splitting of cells into rectangles. The fixture loads the map and
 * then spawns a MapNavigation, so a first mesh is there before a test begins. Request asks for a
 * rebuild and collects the answers in the order they come.
 */
#include "world/map/TestMap.h"
#include "world/navigation/AstarPathFinder.h"
#include "world/navigation/MapNavigation.h"
#include "world/navigation/NavUtilities.h"
#include "world/navigation/RectangularDecomposition.h"

namespace Tolvar::SDK {
namespace {

class MapNavigationTest : public MapTest {
protected:
    MapNavigationTest() {
        Load();
        content.Write("navigation.json", R"({"object": {"components": [
            {"type": "MapNavigation", "allowRuntimeRecalculation": true, "tags": {"Blocked": 1}}]}})");
        navigation = &Assets::Get<Template>("navigation")->Spawn();
        Step();
    }

    void Request() {
        MapNavigation::Recalculate(Action<bool>(nullptr, [this](bool done) { results.push_back(done); }));
    }

    Ref<SceneObject> navigation;
    std::vector<bool> results;
};

TEST_F(MapNavigationTest, RebuildsOneAtATimeAndRecoversFromBeingCutOff) {
    // The middle of a cell: its edges are 0.5 away, so within a radius of 0.1 no ground beside the
    // pond can answer.
    const Vec3 pond{3.5f, 0, 3.5f};
    Grid().At(pond)->SetTags(Node::Tag::Blocked);
    Request();
    Request();
    Step(2);
    EXPECT_TRUE(Navigation::Nearest(pond, 0.1f)) << "the old mesh serves during the rebuild";

    navigation->SetActive(false);
    navigation->SetActive(true);
    Request();
    Step(30);
    // Both requests made before the switch-off answer false, and the one made after it runs to the
    // end. None goes unanswered.
    EXPECT_THAT(results, testing::ElementsAre(false, false, true));
    EXPECT_FALSE(Navigation::Nearest(pond, 0.1f));
}

TEST_F(MapNavigationTest, OffersTheFacingSideFirst) {
    const auto sides = NavUtilities::GetFreeSides({9, 0, 4}, {}, {2, 1, 2});
    // Half the size plus half a cell, 1 + 0.5, leads to the middle of the next cell. The order
    // runs from the side facing (9, 4) to the one turned away.
    EXPECT_THAT(std::vector(sides.begin(), sides.end()),
                testing::ElementsAre(Vec3{1.5f, 0, 0}, Vec3{0, 0, 1.5f}, Vec3{0, 0, -1.5f}, Vec3{-1.5f, 0, 0}));
    EXPECT_TRUE(NavUtilities::GetReachable(Vec3{20, 0, 0}, {}));
    EXPECT_FALSE(NavUtilities::GetReachable(Vec3{27, 0, 0}, {}));
}

TEST_F(MapNavigationTest, GridPathsBreakTiesInOrderAndAvoidCosts) {
    const auto at = [&](int x, int y) { return Grid().At(10 + x, 10 + y); };
    EXPECT_THAT(AstarPathFinder::Calculate(*at(0, 0), *at(1, 1), {}),
                testing::ElementsAre(at(0, 0), at(1, 0), at(1, 1)));
    // Straight on means two steps and the cost of 5, the way round just four steps.
    const AstarPathFinder::Cost costs[] = {{at(1, 0), 5}};
    EXPECT_THAT(AstarPathFinder::Calculate(*at(0, 0), *at(2, 0), {}, costs),
                testing::ElementsAre(at(0, 0), at(0, 1), at(1, 1), at(2, 1), at(2, 0)));
    // Four cells close the ring, since paths take no diagonal steps. A blocked start is an error,
    // not an empty path.
    Node* const ring[] = {at(1, 0), at(0, 1), at(-1, 0), at(0, -1)};
    EXPECT_THAT(AstarPathFinder::Calculate(*at(0, 0), *at(5, 5), ring), testing::IsEmpty());
    EXPECT_THROW(AstarPathFinder::Calculate(*at(1, 0), *at(5, 5), ring), std::invalid_argument);
}

TEST(RectangularDecompositionTest, MergesRowsOrGrowsInTurn) {
    using namespace RectangularDecomposition;
    // The repeated (0, 0) must not count twice. Linear stacks equal runs of neighbouring rows;
    // Expansion grows to 2 x 3, as (2, 1) is missing, and leaves (2, 0) over.
    const Cell cells[] = {{0, 0}, {1, 0}, {2, 0}, {0, 1}, {1, 1}, {0, 2}, {1, 2}, {0, 0}};
    EXPECT_EQ(Combine(cells, Algorithm::Linear), (std::vector<Box>{{0, 0, 3, 1}, {0, 1, 2, 2}}));
    EXPECT_EQ(Combine(cells, Algorithm::Expansion), (std::vector<Box>{{0, 0, 2, 3}, {2, 0, 1, 1}}));
}

}  // namespace
}  // namespace Tolvar::SDK
