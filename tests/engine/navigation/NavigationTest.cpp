/*
 * Builds small navigation meshes from drawn maps and checks path finding, clear lines and nearest
 * points on them. Boxes are turned into surface data, which goes live on a surface, and the static
 * Navigation queries then answer from it. Obstacles cut holes that are brought up to date when the
 * engine steps.
 */
#include "engine/navigation/NavObstacle.h"
#include "engine/navigation/NavSurface.h"
#include "engine/scene/SceneObject.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

/// Builds a live mesh from rows of cells: '.' is ground, '~' is water and '=' is a bridge (area 2) over water.
NavSurface& DrawGround(const std::vector<std::string>& rows) {
    std::vector<NavBox> boxes;
    for (size_t z = 0; z < rows.size(); ++z) {
        for (size_t x = 0; x < rows[z].size(); ++x) {
            // One character covers a cell of 1 by 1: columns run along x and rows along z, so the
            // first cell's middle is (0.5, 0, 0.5).
            const Vec3 middle{static_cast<float>(x) + 0.5f, 0, static_cast<float>(z) + 0.5f};
            // The order matters, as later boxes override earlier ones in the same place: a bridge
            // is ground, then closed, then opened again as area 2.
            boxes.push_back({middle, {1, 0, 1}, 0});
            if (rows[z][x] != '.') boxes.push_back({middle, {1, 0, 1}, NavBox::NotWalkable});
            if (rows[z][x] == '=') boxes.push_back({middle, {1, 0, 1}, 2});
        }
    }
    auto& surface = SceneObject::Create("surface").Add<NavSurface>();
    surface.SetData(surface.Build(boxes));
    return surface;
}

TEST(Navigation, FindsCompletePartialOrNoPaths) {
    using enum NavPath::Status;
    struct Case {
        const char* name;
        char crossing;
        Vec3 to;
        int areas;
        NavPath::Status status;
        float length;
    };
    // The areas are a bit mask: -1 allows all, while 1 has only bit 0 and shuts out area 2.
    // Without a crossing, the path still succeeds but ends before the water at x = 5, about a
    // quarter short of it: 4.75 - 0.5 = 4.25.
    for (const Case& c : {Case{"over the bridge", '=', {10.5f, 0, 0.5f}, -1, Complete, 10.7f},
                          Case{"no bridge", '~', {10.5f, 0, 0.5f}, -1, Partial, 4.25f},
                          Case{"the bridge's area is excluded", '=', {10.5f, 0, 0.5f}, 1, Partial, 4.25f},
                          Case{"far off the mesh", '=', {14, 0, 0.5f}, -1, None, 0}}) {
        SCOPED_TRACE(c.name);
        // A new engine for each case keeps the ground of the previous one out of the queries.
        const TestEngine engine;
        DrawGround({".....~......", ".....~......", std::string(".....") + c.crossing + "......"});
        NavPath path;
        EXPECT_EQ(Navigation::FindPath({0.5f, 0, 0.5f}, c.to, path, c.areas), c.status != None);
        EXPECT_EQ(path.status, c.status);
        EXPECT_NEAR(path.Length(), c.length, 0.6f);
    }
}

TEST(Navigation, FollowsAnObstacleAndFailsSoftlyWithoutAMesh) {
    TestEngine engine;
    NavSurface& surface = DrawGround(std::vector<std::string>(12, "............"));
    SceneObject& house = SceneObject::Create("house");
    house.Add<NavObstacle>().SetBox({}, {2, 1, 2});
    house.SetPosition({8, 0, 8});  // Four tiles meet here.
    engine.Step();
    // The house reaches 1 from its middle and the mesh keeps some distance from it, so no ground
    // lies within a radius of 1.
    EXPECT_FALSE(Navigation::Nearest({8, 0, 8}, 1));
    EXPECT_FALSE(Navigation::IsClear({5, 0, 8.5f}, {11, 0, 8.5f}));

    house.SetPosition({3, 0, 3});
    engine.Step();
    // The hole at the old place must have closed again after the move.
    EXPECT_TRUE(Navigation::IsClear({5, 0, 8.5f}, {11, 0, 8.5f}));
    // The house now ends at x = 4, and the nearest ground begins a quarter further on.
    EXPECT_EQ(Navigation::Nearest({3.5f, 0, 3}, 1), (Vec3{4.25f, 0, 3}));

    surface.GetObject().DestroyNow();
    NavPath path;
    EXPECT_FALSE(Navigation::FindPath({6, 0, 6}, {7, 0, 7}, path));
    EXPECT_FALSE(Navigation::Nearest({6, 0, 6}, 999));
}

}  // namespace
}  // namespace Engine
