/*
 * Lets TownUnit walk on a navigation surface, around obstacles and other walkers, and under the
 * direction of flow graphs. The fixture builds the ground, and tests place walkers on it, give
 * them a destination and let frames pass. Where a collision would matter, positions are checked
 * after every frame and not just at the end. The last test counts allocations and is compiled only
 * with TOWN_SANITIZED.
 */
#include "engine/Allocations.h"
#include "engine/graphs/GraphOwner.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/navigation/NavSurface.h"
#include "units/TestYard.h"
#include "units/walking/Approach.h"
#include "units/walking/TownUnit.h"

namespace Tolvar::SDK {
namespace {

// The yard is a member, so it exists before the constructor creates the surface in its scene.
class TownUnitTest : public testing::Test {
protected:
    TownUnitTest() {
        auto& surface = SceneObject::Create("surface").Add<NavSurface>();
        // The ground is 16 wide around the origin and so ends at 8 on each side: 7 is on it and 11
        // is not.
        surface.SetData(surface.Build(std::vector<NavBox>{{{}, {16, 0, 16}}}));
    }

    static TownUnit& Walker(Vec3 position) {
        SceneObject& object = SceneObject::Create("walker");
        object.SetPosition(position);
        return object.Add<TownUnit>();
    }

    TestYard yard;
};

TEST_F(TownUnitTest, GoesAroundAHouseThatIsPutInItsWay) {
    TownUnit& unit = Walker({-4, 0, 0});
    unit.Move(Vec3{4, 0, 0});
    yard.StepSeconds(1);
    // The route was already planned straight through this spot, so the walker has to find a new
    // one on its way.
    SceneObject::Create("house").Add<NavObstacle>().SetBox({}, {2, 1, 2});
    for (int frame = 0; frame < 10 * 64; ++frame) {
        yard.engine.Step();
        // The extra parentheses keep the macro from splitting its argument at the commas inside
        // the braces.
        ASSERT_FALSE((Bounds{{}, {2, 2, 2}}.Contains(unit.GetObject().Position())));
    }
    EXPECT_LT(Distance(unit.GetObject().Position(), {4, 0, 0}), 0.2f);
}

TEST_F(TownUnitTest, WalksStraightWithoutARouteUnlessToldToGiveUp) {
    // 11 lies beyond the edge of the ground, so no route leads there. By default the walker goes
    // straight on regardless; with the flag it stays at 7.
    for (const bool givesUp : {false, true}) {
        TownUnit& unit = Walker({7, 0, 0});
        unit.BreakMoveOnNoDestination = givesUp;
        unit.Move(Vec3{11, 0, 0});
        yard.StepSeconds(5);
        EXPECT_NEAR(unit.GetObject().Position().x, givesUp ? 7 : 11, 0.25f);
    }
}

TEST_F(TownUnitTest, ApproachStopsInFrontOfTheTarget) {
    TownUnit& unit = Walker({3, 0, 1});
    // The node is held here for as long as the routine made from it runs.
    const auto node = MakeShared<Approach>();
    const RoutineRef<> walk = unit.Start(node->Invoke(&SceneObject::Create("target"), &unit));
    yard.StepSeconds(4);
    EXPECT_FALSE(walk.IsRunning());
    // The target stands at the origin without a turn, so the place in front of it is Forward
    // itself.
    EXPECT_LT(Distance(unit.GetObject().Position(), Forward), 0.2f);
}

TEST_F(TownUnitTest, TwoThatMeetHeadOnPassEachOther) {
    TownUnit &east = Walker({-2, 0, 0}), &west = Walker({2, 0, 0});
    east.Move(Vec3{2, 0, 0});
    west.Move(Vec3{-2, 0, 0});
    // Starts at the distance between the two at the outset. Walking straight through each other
    // would bring it down to almost 0.
    float closest = 4;
    for (int frame = 0; frame < 6 * 64; ++frame) {
        yard.engine.Step();
        closest = std::min(closest, Distance(east.GetObject().Position(), west.GetObject().Position()));
    }
    EXPECT_GT(closest, 0.3f);
    EXPECT_LT(Distance(east.GetObject().Position(), {2, 0, 0}), 0.2f);
    EXPECT_LT(Distance(west.GetObject().Position(), {-2, 0, 0}), 0.2f);
}

TEST_F(TownUnitTest, GraphsDirectItAndAlwaysEnd) {
    struct Case {
        const char *name, *nodes;
        bool succeeds;
        float x = 0;
    };
    // The curve holds scale.y at 1, so it changes nothing to be seen and only gives the states a
    // length of one second.
    yard.Write("wave.json",
               R"({"type": "AnimationClip", "tracks": [{"field": "scale.y", "curve": [[0, 1], [1, 1]]}]})");
    yard.Write("moods.json", R"({"type": "StateMachine", "layers": [{"states": [
        {"name": "Idle", "clip": "wave"}, {"name": "Move", "clip": "wave"}, {"name": "Hello", "clip": "wave"}]}]})");
    yard.Write("actor.json", R"({"object": {"components": [
        {"type": "StateAnimator", "machine": "moods"}, {"type": "TownUnit"}, {"type": "GraphOwner"}]}})");
    // The last node of each case lacks its closing brace, because the links to success and failure
    // are added to it below. "move-nowhere" aims at the spot where the actor already stands, which
    // counts as failure. In "wave-already-past" 0.001 of a second is shorter than one frame, so
    // the moment waited for is gone at the first look and must not be waited for forever.
    for (const Case& c : {
             Case{"move", R"({"type": "UnitMove", "Position": [2, 0, 0])", true, 2},
             Case{"move-nowhere", R"({"type": "UnitMove", "Position": [0, 0, 0])", false},
             Case{"turn", R"({"type": "UnitTurn", "Manually": true, "TurnDirection": "Right")", true},
             Case{"turn-to-nobody", R"({"type": "UnitTurn")", false},
             Case{"turn-by-node", R"({"type": "GraphAgent", "key": "self"},
                                     {"type": "UnitTurnNode", "unit": "@self.Object", "target": "@self.Object"},
                                     {"type": "UnitStop")",
                  true},
             Case{"stop", R"({"type": "UnitMoveAround", "Centre": [5, 0, 0]}, {"type": "UnitStop")", true},
             Case{"wave-half", R"({"type": "TriggerState", "WaitNormalized": 0.5)", true},
             Case{"wave-already-past", R"({"type": "TriggerState", "WaitNormalized": 0.001)", true},
             Case{"wave-by-node", R"({"type": "TriggerStateNode", "animationName": "Hello", "WaitNormalized": 0.5},
                                     {"type": "UnitStop")",
                  true},
         }) {
        SCOPED_TRACE(c.name);
        yard.Write(std::string(c.name) + ".json", R"({"type": "FlowGraph", "nodes": [)" + std::string(c.nodes) + R"(,
            "next": {"Success": "end", "Failure": "fail"}}, {"type": "Finish", "key": "fail", "success": false}]})");
        SceneObject& actor = Assets::Get<Template>("actor")->Spawn();
        // Stays empty if the graph never ends. An empty value equals neither true nor false, so
        // such a graph fails even the cases that expect false.
        std::optional<bool> result;
        actor.Find<GraphOwner>()->SetGraph(Assets::Get<Graph>(c.name));
        actor.Find<GraphOwner>()->StartGraph(Action<bool>(&actor, [&](bool success) { result = success; }));
        yard.StepSeconds(3);
        EXPECT_EQ(result, c.succeeds);
        // Cases without an x expect 0: the actor has to be where it was spawned, also after
        // "stop", which is first sent towards 5.
        EXPECT_NEAR(actor.Position().x, c.x, 0.2f);
        // The next actor is spawned on the same spot and should find it empty.
        actor.DestroyNow();
    }
}

#ifdef TOWN_SANITIZED
TEST_F(TownUnitTest, TwoHundredNavigateWithoutAllocating) {
    SceneObject::Create("house").Add<NavObstacle>().SetBox({}, {2, 1, 6});
    std::vector<Ref<TownUnit>> units;
    for (int i = 0; i < 200; ++i) {
        // Two columns at x = -4 and 4, with z from -6 to 5.94. Everyone heads for the point
        // opposite through the origin, where the house stands, so the two crowds meet around it.
        const Vec3 start{i % 2 == 0 ? -4.0f : 4.0f, 0, static_cast<float>(i) * 0.06f - 6};
        units.emplace_back(&Walker(start));
        units.back()->Move(-start);
    }
    // The first frames may allocate while routes and buffers are set up; only what follows is
    // counted.
    yard.engine.Step(20);
    // In these five seconds they turn the corners of the house and step aside for each other.
    EXPECT_EQ(CountAllocations([&] { yard.StepSeconds(5); }), 0);
    // Walkers without an active agent would make the count of 0 worthless.
    for (const Ref<TownUnit>& unit : units) EXPECT_TRUE(unit->NavMeshAgentIsActive());
}
#endif

}  // namespace
}  // namespace Tolvar::SDK
