/*
 * Checks how buildings on the map shape two things around them: the navigation mesh, from which a
 * generator cuts obstacles, and the safety zones on the cells. The first test carries a house
 * through placing, dragging, turning and destroying, and the second counts cells by the number of
 * zones that cover them.
 */
#include "engine/navigation/NavObstacle.h"
#include "entities/map/MapObject.h"
#include "entities/map/TestMapObjects.h"
#include "world/map/SafetyZones.h"
#include "world/navigation/NavUtilities.h"

namespace Tolvar::SDK {
namespace {

constexpr const char* ObstacleRecords = R"({"buildings/": {
    "settings": {"category": "buildings", "componentSettings": {"MAP": {"useSafety": true}}},
    "house": {"id": 1, "view": "views/house", "components": {"MAP": {"size": [4, 3, 2]}}},
    "lawn": {"id": 2, "view": "views/tree", "components": {"MAP": {"size": [2, 1, 2]}}}},
    "nature/": {"settings": {"category": "nature"}, "tree": {"id": 3, "view": "views/tree", "components": {"MAP": {}}}}})";

TEST(EntityObstacleGenerator, KeepsTheMeshInStepWithABuilding) {
    TestMapObjects town(ObstacleRecords);
    ComponentMapObjectData& house = town.Put("house", {});
    town.Write("navigation.json", R"({"object": {"components": [{"type": "MapNavigation"},
        {"type": "MapObstacles", "generators": [{"type": "EntityObstacleGenerator",
            "entityCategories": ["buildings"], "entityExceptions": ["entities#lawn"]}]}]}})");
    // Spawned after the house and before the lawn, so the generator meets one entity that is
    // already there and one that arrives later.
    Assets::Get<Template>("navigation")->Spawn();
    town.Put("lawn", {6, 0, 6});
    // Lets three frames pass so that changes reach the mesh. The small radius makes the answer
    // hold for the point itself and not for walkable ground nearby.
    const auto isWalkable = [&](Vec3 point) {
        town.Step(3);
        return Navigation::Nearest(point, 0.05f).has_value();
    };
    // The house is 4 by 2 around the origin: 1.8 is inside its half length of 2 along x but
    // outside its half depth of 1 along z. Turning it swaps the two answers.
    const Vec3 east{1.8f, 0, 0}, north{0, 0, 1.8f};
    EXPECT_TRUE(isWalkable({6, 0, 6}));
    EXPECT_FALSE(isWalkable(east));
    EXPECT_TRUE(isWalkable(north));
    const auto reach = NavUtilities::GetReachable(*house.Entity(), {8, 0, 0}, NavUtilities::Prefer::Shortest);
    ASSERT_TRUE(reach);
    // The house ends at x = 2, and the reachable point keeps half a unit away from it.
    EXPECT_NEAR(reach->point.x, 2.5f, 0.01f);

    MapObject& object = *house.GetMapObject();
    Map::OnDragStart.Raise(object);
    object.SetFlipped(true);
    EXPECT_TRUE(isWalkable({})) << "lifted";
    Map::OnDragFinalize.Raise(object);
    EXPECT_TRUE(isWalkable(east));
    EXPECT_FALSE(isWalkable(north));

    house.Entity()->Destroy();
    EXPECT_TRUE(isWalkable({}));
}

TEST(SafetyZones, FollowTheBuildingsThatAskForThem) {
    TestMapObjects town(ObstacleRecords);
    const auto cellsInZones = [](size_t zones) {
        return std::ranges::count_if(Map::Instance()->GetNodes(), [&](const Node& node) {
            return SafetyZones::GetSafetyObjects(node).size() == zones;
        });
    };
    town.Put("tree", {-6.5f, 0, -6.5f});
    ComponentMapObjectData& first = town.Put("house", {});
    // A ring one cell wide around 4 by 2 cells: 6 * 4 - 4 * 2 = 16. The tree does not ask for
    // safety and adds none.
    EXPECT_EQ(cellsInZones(1), 16);
    town.Put("house", {0, 0, 3});
    // The houses cover z from -1 to 1 and from 2 to 4, so their rings share one row of six cells.
    EXPECT_EQ(cellsInZones(2), 6) << "they share the strip between them";
    first.Entity()->Destroy();
    EXPECT_EQ(cellsInZones(2), 0);
    EXPECT_EQ(cellsInZones(1), 16);
}

}  // namespace
}  // namespace Tolvar::SDK
