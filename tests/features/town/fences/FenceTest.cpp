/*
 * Tests where a fence runs around a house, how it reacts to obstacles, dragging and paths, and
 * when it is paid, saved or stored. The tests put entities on the map, let the game step where a
 * change needs time, and compare a text outline of the ring or the id of the laid fence. Fences
 * given straight to the builder skip the purchase, while those dropped on a house open a
 * confirmation window.
 */
#include "engine/drawing/SpriteView.h"
#include "hud/bubbles/UIConfirmAction.h"
#include "town/TestStreets.h"

namespace Tolvar::SDK {

namespace {

class FenceTest : public TestStreets {
protected:
    /// Returns the lowest and highest x and z of the fence's nodes, and its number of pieces.
    static std::string Outline(const HouseFence& fence) {
        // The box starts at the first node and not at the origin, which could otherwise widen it.
        // A fence without tiles fails in at(0). Subtracting Spot(0, 0) makes the numbers offsets
        // from that cell.
        Bounds box{fence.FenceTiles.at(0).Node->WorldPosition(), {}};
        for (const FenceTile& tile : fence.FenceTiles) box = box.Including(tile.Node->WorldPosition());
        const Vec3 low = box.Minimum() - Spot(0, 0), high = box.Maximum() - Spot(0, 0);
        return fmt::format("x {}..{} z {}..{}, {}", low.x, high.x, low.z, high.z, fence.FenceTiles.size());
    }
    static void Answer(const char* operation) {
        UIConfirmAction& window = *GUIManager::GetWindow<UIConfirmAction>();
        window.GetType().FindOperation(operation)->Call(window, {});
    }
    /// Returns the id of the fence kind that is laid around the house, or 0.
    int Laid() const {
        const int house = The("house").ID();
        return builder.FenceExists(house) ? builder.GetFenceByHouseID(house)->FenceID : 0;
    }

    HouseFenceBuilder& builder = *HouseFenceBuilder::Instance();
};

TEST_F(FenceTest, SidesMoveInwardToAvoidObstacles) {
    struct Case {
        const char *name, *obstacle;
        Vec3 position;
        const char* outline;
    };
    const EntityBase& house = *Put("house", {}).Entity();
    // The piece count is the sum of the four sides, so a corner counts twice: 6 + 6 + 6 + 6 = 24.
    // A rock at z -3 pulls that side in to -2, giving 2 * (6 + 5) = 22. A rock on the corner is
    // avoided by moving the x side alone.
    for (const Case& c : {Case{"open land", "rock", Spot(-8, -8), "x -3..2 z -3..2, 24"},
                          Case{"blocked side", "rock", Spot(0, -3), "x -3..2 z -2..2, 22"},
                          Case{"blocked corner", "rock", Spot(2, 2), "x -3..1 z -3..2, 22"},
                          Case{"decoration reaching out", "bed", {0.5f, 0, -3}, "x -3..2 z -2..2, 22"},
                          Case{"decoration reaching in", "bed", {0.5f, 0, -2}, "x -3..2 z -3..2, 24"}}) {
        EntityBase& obstacle = *Put(c.obstacle, c.position).Entity();
        EXPECT_EQ(Outline(*builder.AddFence(*TestEntities::Record("pickets"), house)), c.outline) << c.name;
        obstacle.Destroy();
        Step(2);
    }
}

TEST_F(FenceTest, AFenceInTheCornerOfTheMapKeepsToTheGrid) {
    const Shared<HouseFence> fence =
        builder.AddFence(*TestEntities::Record("pickets"), *Put("house", {-9, 0, -9}).Entity());
    // Only two sides of four pieces are left, 8 in all; the other two would lie beyond the edge at
    // -10.
    EXPECT_EQ(Outline(*fence), "x -10..-7 z -10..-7, 8");
}

TEST_F(FenceTest, AFenceIsCarriedWithItsHouseAndLaidAgainWhereItIsDropped) {
    ComponentMapObjectData& house = Put("house", {});
    const Shared<HouseFence> fence = builder.AddFence(*TestEntities::Record("pickets"), *house.Entity());
    const SceneObject& piece = fence->FenceTiles.at(0).View->GetObject();
    const Vec3 start = piece.Position();
    MapObject& dragged = *house.GetMapObject();
    const std::vector<Node*> nodes;
    // Each x is an absolute position for the house, so the piece is compared with its start and
    // not with the step before. While carried it also hangs 0.64 higher.
    for (const float x : {0.0f, -1.0f, -3.0f}) {
        dragged.GetObject().SetPosition({x, 0, 0});
        Map::Instance()->ObjectPut(dragged);
        Map::OnDragCellProgress.Raise({dragged, nodes, true});
        EXPECT_LT(Distance(piece.Position(), start + Vec3{x, 0.64f, 0}), 0.001f) << x;
    }
    Map::OnDragFinalize.Raise(dragged);
    EXPECT_EQ(Outline(*fence), "x -6..-1 z -3..2, 24");
}

TEST_F(FenceTest, AFenceFollowsItsNeighboursAndPaths) {
    Write("views/pickets.json", R"({"object": {"components": [{"type": "SpriteView"}]}})");
    Fill(*TestEntities::Record("pickets"), R"({"view": "views/pickets"})");
    const Shared<HouseFence> fence = builder.AddFence(*TestEntities::Record("pickets"), *Put("house", {}).Entity());
    // A door is a tile whose sprite is switched off, which is why pickets get a view with a
    // SpriteView.
    const auto doors = [&] {
        return std::ranges::count_if(fence->FenceTiles, [](const FenceTile& tile) {
            return !tile.View->GetObject().FindBelow<SpriteView>(Search::All)->IsEnabled();
        });
    };
    EntityBase& rock = *Put("rock", Spot(0, -3)).Entity();
    Step(10, 0.05);
    EXPECT_EQ(Outline(*fence), "x -3..2 z -2..2, 22");
    EXPECT_EQ(doors(), 1) << "at the house's entrance, although that side has moved";
    rock.Destroy();
    Step(10, 0.05);
    EXPECT_EQ(Outline(*fence), "x -3..2 z -3..2, 24");
    EXPECT_EQ(doors(), 1);

    Path& path = *Path::Instance();
    // The path crosses the ring at (0, -3), which adds a second door until the path is deleted.
    Drop("path", Spot(0, -3));
    path.TryCreatePoint(Spot(0, -2));
    path.ConfirmChanges(true);
    EXPECT_EQ(doors(), 2);
    path.SelectRoadPart(Spot(0, -3));
    path.Start(path.Delete());
    Step(2);
    EXPECT_EQ(doors(), 1);
}

TEST_F(FenceTest, APreviewIsKeptOnlyOnceItIsPaid) {
    Put("house", {});
    Give("coin", 30 - Count("coin"));
    EXPECT_FALSE(Drop("pickets", Spot(-5, 0)));
    EXPECT_TRUE(Drop("pickets", Spot(0, 0)));
    EXPECT_EQ(Laid(), 5);
    EXPECT_EQ(Text(builder.Serialize()), R"({"fence":[]})");
    Answer("Confirm");
    Step(2);
    EXPECT_EQ(Count("coin"), 0);

    const std::string paid = Text(builder.Serialize());
    // Each exit must bring back the paid fence 5 in place of the hedge 6. The "no money" case
    // relies on the balance of zero left by the purchase above.
    const std::pair<const char*, std::function<void()>> exits[] = {
        {"cancel", [] { Answer("Cancel"); }},
        {"closed by the game", [] { GUIManager::CloseAllWindows(); }},
        {"no money", [] { Answer("Confirm"); }},
        {"load", [this] { Restart(); }}};
    for (const auto& [name, leave] : exits) {
        SCOPED_TRACE(name);
        Drop("hedge", Spot(0, 0));
        EXPECT_EQ(Laid(), 6);
        EXPECT_EQ(Text(builder.Serialize()), paid);
        leave();
        Step(2);
        EXPECT_EQ(Laid(), 5);
        EXPECT_FALSE(GUIManager::GetOpened<UIConfirmAction>());
    }
}

TEST_F(FenceTest, TheFenceOfARemovedHouseIsStoredAndLaidAgainForFree) {
    builder.AddFence(*TestEntities::Record("pickets"), *Put("house", {}).Entity());
    Restart();
    EXPECT_TRUE(Registry().GetEntitiesInStorage().empty());
    // The hedge is only a preview here, so it is the paid pickets that go to storage with the
    // house's removal.
    Drop("hedge", Spot(0, 0));
    The("house").Destroy();
    Step(2);
    EXPECT_EQ(Registry().GetEntitiesInStorage(), std::vector{TestEntities::Record("pickets")});

    Put("house", {});
    const double coins = Count("coin");
    Drop("pickets", Spot(0, 0));
    Answer("Confirm");
    EXPECT_EQ(Laid(), 5);
    EXPECT_EQ(Count("coin"), coins);
    EXPECT_TRUE(Registry().GetEntitiesInStorage().empty());
}

}  // namespace

}  // namespace Tolvar::SDK
