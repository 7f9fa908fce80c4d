/*
 * Checks Unit on open ground, without navigation: walks to places, strolls, jumps, pauses and
 * rests. Walker records its own events as words, so a test can compare their order as one string:
 * "start" and "stop" belong to a single leg, "end" to the whole walk. It also replaces what the
 * unit knows of others, which lets tests block its way at will. Walks advance only while the
 * engine steps, so notes taken right after a call show what that call did by itself.
 */
#include "core/runtime/Effects.h"
#include "engine/Allocations.h"
#include "engine/animation/StateAnimator.h"
#include "presentation/behaviours/BezierPath.h"
#include "units/appearance/UnitAppearance.h"
#include "units/TestYard.h"

namespace Tolvar::SDK {
namespace {

/// Notes what it hears about itself.
class Walker final : public Unit {
public:
    static void Describe(TypeBuilder<Walker>& type) { type.Name("Walker").Base<Unit>(); }

    void OnCreate() override {
        Unit::OnCreate();
        OnStart.Add(this, [this] { notes += "start "; });
        // Bound as a method and not as a lambda, so that a test can remove it again by name.
        OnStop.Add<&Walker::NoteStop>(this);
        OnMoveStop.Add(this, [this] { notes += "end "; });
    }
    void NoteStop() { notes += "stop "; }
    // Empties the notes, so each check sees only what happened since the last one.
    std::string TakeNotes() { return std::exchange(notes, {}); }
    Vec3 Place() const { return GetObject().Position(); }

    using Unit::MoveStep;
    std::string notes;
    std::vector<Ref<Unit>> others;
    bool isBlocked = false;

private:
    // Only those a test puts in the list count as others; by default there are none.
    const std::vector<Ref<Unit>>& GetOthers() const override { return others; }
    // -1 tells the unit that it can't get on, and an empty value that there is nothing to avoid.
    std::optional<float> DoLocalAvoidance(const std::vector<Ref<Unit>>&) override {
        return isBlocked ? std::optional(-1.0f) : std::nullopt;
    }
};

// The walker is created after the TestYard base, so there is a scene to put it in.
struct Yard : TestYard {
    using TestYard::TestYard;
    Walker& walker = SceneObject::Create("walker").Add<Walker>();
};

TEST(Unit, GoesFromPlaceToPlace) {
    struct Case {
        const char* name;
        std::vector<Vec3> places;
        const char* notes;
    };
    // Every leg has its start and stop, but the walk has one end. A walk to where the unit already
    // stands goes through the same events, so listeners can rely on them.
    for (const Case& c : {Case{"here", {{}}, "start stop end "}, Case{"there", {{3, 0, 0}}, "start stop end "},
                          Case{"three", {{1, 0, 0}, {1, 0, 1}, {0, 0, 2}}, "start stop start stop start stop end "}}) {
        SCOPED_TRACE(c.name);
        Yard yard;
        EXPECT_TRUE(yard.walker.Move(c.places));
        yard.StepSeconds(15);
        EXPECT_EQ(yard.walker.TakeNotes(), c.notes);
        EXPECT_LE(Distance(yard.walker.Place(), c.places.back()), 0.2f);
        EXPECT_FALSE(yard.walker.IsMoveRoutineActive());
    }
}

TEST(Unit, WalksAtItsSpeedAndStandsWhilePaused) {
    Yard yard;
    yard.walker.Speed = 2;
    yard.walker.Move({100, 0, 0});
    // This frame only begins the walk and covers no distance; without it the position below would
    // be one frame short.
    yard.engine.Step();  // sets out
    yard.StepSeconds(1);
    // Can be compared exactly: at 64 frames a second each step is 2 / 64, which floats add up
    // without error.
    EXPECT_EQ(yard.walker.Place(), (Vec3{2, 0, 0}));
    EXPECT_EQ(yard.walker.MoveVector(), Right);
    yard.walker.Pause(1);
    yard.StepSeconds(1);
    EXPECT_EQ(yard.walker.Place(), (Vec3{2, 0, 0}));
    yard.StepSeconds(1);
    EXPECT_EQ(yard.walker.Place(), (Vec3{4, 0, 0}));
    yard.walker.Stop();
    EXPECT_TRUE(yard.walker.MoveStep({9, 0, 0}, 1)) << "one that stands is always there";
    EXPECT_EQ(yard.walker.Place(), (Vec3{4, 0, 0}));
}

TEST(Unit, ANewMoveDropsTheOldOne) {
    Yard yard({"AB"});
    yard.walker.Move({5, 0, 0});
    yard.StepSeconds(1);
    EXPECT_EQ(yard.walker.TakeNotes(), "start ");
    yard.walker.Move({-5, 0, 0});
    // A Move over a running Move is silent, while MoveAround below first closes the old walk with
    // its stop and end.
    EXPECT_EQ(yard.walker.TakeNotes(), "") << "nobody hears of a walk that goes on elsewhere";
    yard.walker.MoveAround(yard.Path());
    EXPECT_EQ(yard.walker.TakeNotes(), "stop end ");
}

TEST(Unit, HandlersOfAStopMayDoWhatTheyLike) {
    Yard yard;
    // Added after NoteStop, so the first stop is still noted. The handler then removes NoteStop
    // while the event is being raised, stops a unit that is just stopping and sends it on from x =
    // 1. At the second stop x is near 4, so the condition fails and the chain ends; without it the
    // handler would send the unit out forever.
    yard.walker.OnStop.Add(&yard.walker, [&] {
        yard.walker.OnStop.Remove<&Walker::NoteStop>(&yard.walker);
        yard.walker.Stop();
        if (yard.walker.Place().x < 3) yard.walker.Move({4, 0, 0});
    });
    yard.walker.Move({1, 0, 0});
    yard.StepSeconds(8);
    EXPECT_EQ(yard.walker.TakeNotes(), "start stop end start end ") << "who left doesn't come back";
    EXPECT_LE(Distance(yard.walker.Place(), {4, 0, 0}), 0.2f) << "and where it was sent it goes";
}

TEST(Unit, GoesNowhereWhileItIsOff) {
    Yard yard({"AB"});
    yard.walker.MoveAround(yard.Path(), yard.Place('B'));
    yard.engine.Step(3);
    EXPECT_EQ(yard.Place('B')->Users, 1);
    // Switching the unit off ends its walk properly and also frees the place it was heading for,
    // which would otherwise stay occupied for others.
    yard.walker.GetObject().SetActive(false);
    EXPECT_EQ(yard.walker.TakeNotes(), "start stop end ");
    EXPECT_EQ(yard.Place('B')->Users, 0);
    EXPECT_FALSE(yard.walker.Move({1, 0, 0}));
    EXPECT_FALSE(yard.walker.MoveAround(yard.Path()));
    yard.walker.GetObject().SetActive(true);
    // A walk without a destination is refused at once, also when the unit is on.
    EXPECT_FALSE(yard.walker.Move(std::vector<Vec3>()));
    EXPECT_FALSE(yard.walker.Move(Unit::DestinationSource()));
    EXPECT_TRUE(yard.walker.MoveAround(std::nullopt)) << "a town in one piece has no areas to see";
    yard.StepSeconds(1);
    EXPECT_EQ(yard.walker.TakeNotes(), "stop end ");
}

TEST(Unit, JumpsAlongACurve) {
    struct Case {
        const char* name;
        std::vector<Vec3> nodes;
        int dust;
        double shortest, longest;  // seconds
    };
    // Over the fence the walk must still be going after one second and be over after three. Dust
    // rises twice, at the take-off and the landing. With fewer than three nodes there is no jump,
    // no dust, and the end comes within 0.1 seconds.
    for (const Case& c : {Case{"over a fence", {{1, 0, 0}, {2, 1, 0}, {3, 0, 0}, {4, 0, 0}}, 2, 1, 3},
                          Case{"two nodes are one step", {{1, 0, 0}, {2, 0, 0}}, 0, 0, 0.1},
                          Case{"one is, too", {{1, 0, 0}}, 0, 0, 0.1}}) {
        SCOPED_TRACE(c.name);
        Yard yard;
        int dust = 0;
        Effects::OnEffectRequested.Add(&yard.walker, [&](Vec3 place, std::string_view effect) {
            // Only dust at ground level counts, so a puff in the air would make the number wrong.
            dust += effect == "DustSmall" && place.y == 0 ? 1 : 0;
        });
        SceneObject& way = SceneObject::Create("way");
        for (const Vec3 node : c.nodes) SceneObject::Create("node", &way).SetPosition(node);
        auto& path = way.Add<BezierPath>();
        // The nodes were added by code, so the path is told by hand that it is filled.
        path.OnFilled();
        EXPECT_TRUE(yard.walker.Move(path));
        yard.StepSeconds(c.shortest);
        if (c.shortest > 0) EXPECT_TRUE(yard.walker.IsMoveRoutineActive());
        yard.StepSeconds(c.longest - c.shortest);
        // A jump doesn't raise OnStart, hence no "start" here.
        EXPECT_EQ(yard.walker.TakeNotes(), "stop end ");
        EXPECT_EQ(dust, c.dust);
        if (c.shortest > 0) EXPECT_LE(Distance(yard.walker.Place(), c.nodes.back()), 0.2f);
    }
}

TEST(Unit, StrollsInARectangle) {
    Yard yard;
    // Short rests make for many walks in the time the test has.
    yard.walker.WaitMin = yard.walker.WaitMax = 0.1f;
    yard.walker.MoveAround({20, 0, 0}, {2, 6});
    // Time to come over from the origin, 20 away; from then on it must not leave the rectangle,
    // which spans 19 to 21 in x and -3 to 3 in z.
    yard.StepSeconds(25);
    // Both begin outside the rectangle on the wrong side, so the first sample replaces them.
    float nearest = 9, farthest = -9;
    for (int i = 0; i < 500; ++i) {
        yard.engine.Step(4);
        ASSERT_LE(std::abs(yard.walker.Place().x - 20), 1);
        nearest = std::min(nearest, yard.walker.Place().z);
        farthest = std::max(farthest, yard.walker.Place().z);
    }
    EXPECT_GE(nearest, -3);
    EXPECT_LE(farthest, 3);
    // More than half of the length of 6 has to be used, so standing still or staying in one corner
    // doesn't pass.
    EXPECT_GT(farthest - nearest, 3);
}

TEST(Unit, StrollsAlongAPathAndBack) {
    Yard yard({"A~B", "B~C"});
    yard.walker.Speed = 10;
    std::string visited;
    yard.walker.OnStart.Add(&yard.walker, [&](Unit&, Vec3 place) {
        visited += yard.Path()->GetOverlapping(place)->Name();
        // By the time it sets out, the walker is already counted at its destination, so others
        // choosing a place can take it into account.
        EXPECT_EQ(yard.Path()->GetOverlapping(place)->Users, 1);
    });
    yard.walker.MoveAround(yard.Path());
    yard.StepSeconds(10);
    // It turns back only at A and C, where there is no other way, and never at B in the middle.
    EXPECT_EQ(visited, "ABCBAB");
}

TEST(Unit, GivesUpWhereOthersBlockTheWay) {
    Yard yard({"AB"});
    yard.walker.MoveAround(yard.Path(), yard.Place('B'));
    yard.walker.isBlocked = true;
    // Patience lasts about two seconds: after 1.9 it still tries, after 2.2 it has stopped. There
    // is no "end", since the stroll itself goes on.
    yard.StepSeconds(1.9);
    EXPECT_EQ(yard.walker.TakeNotes(), "start ");
    yard.StepSeconds(0.3);
    EXPECT_EQ(yard.walker.TakeNotes(), "stop ");
    EXPECT_EQ(yard.walker.UsedPoint(), yard.Place('B')) << "from the nearest place it tries again";
}

TEST(Unit, WantsRoomAmongOthers) {
    Yard yard;
    Unit& other = SceneObject::Create("other").Add<Unit>();
    other.GetObject().SetPosition({1, 0, 0});
    // The list holds the walker itself and an empty entry, and both have to be passed over.
    yard.walker.others = {&yard.walker, &other, nullptr};
    yard.walker.Size = 1;
    EXPECT_TRUE(yard.walker.IsPositionFree({})) << "it isn't in its own way";
    // With a Size of 1 a distance of 0.5 to the other is just enough, and 0.4 is too little.
    EXPECT_TRUE(yard.walker.IsPositionFree({0.5f, 0, 0}));
    EXPECT_FALSE(yard.walker.IsPositionFree({0.6f, 0, 0}));
}

TEST(Unit, RestsUntilTheAnimationIsOver) {
    Yard yard;
    yard.Write("resting.json",
               R"({"type": "StateMachine", "layers": [{"states": [{"name": "Idle", "clip": "nod"}]}]})");
    yard.Write("nod.json", R"({"type": "AnimationClip", "length": 2, "loops": true})");
    EXPECT_EQ(yard.walker.GetRandomWaitTime(3.3f), 3.3f) << "nothing plays";
    auto& animator = SceneObject::Create("body", &yard.walker.GetObject()).Add<StateAnimator>();
    animator.SetMachine(Assets::Get<StateMachine>("resting"));
    // The copy is made once the body is in place, so it has its animator from the start, unlike
    // the walker in the yard.
    Walker& figure = yard.walker.GetObject().Copy().Find<Walker>().operator*();
    figure.GetObject().SetActive(true);
    yard.engine.Step(32);  // half a second of 2 is over
    // The rest is moved to the nearest end of a round. With 1.5 seconds left of this one, the ends
    // are at 1.5, 3.5 and 5.5: 2.4 is closer to 1.5, and 2.6 to 3.5.
    for (const auto& [wanted, rest] : {std::pair{0.1f, 1.5f}, {2.4f, 1.5f}, {2.6f, 3.5f}, {6, 5.5f}}) {
        SCOPED_TRACE(wanted);
        EXPECT_NEAR(figure.GetRandomWaitTime(wanted), rest, 0.05f);
    }
}

#ifdef TOWN_SANITIZED
TEST(Unit, FiftyWalkWithoutMemory) {
    TestYard yard;
    yard.Write("figure.json", R"({"object": {"components": [
        {"type": "Unit"}, {"type": "SpriteView"}, {"type": "StateAnimator", "machine": "walking"}]}})");
    yard.Write("walking.json",
               R"({"type": "StateMachine", "layers": [{"states": [{"name": "Move", "clip": "steps"}]}]})");
    // The clip changes both a sprite and a position, so the count covers swapping an asset as well
    // as following a curve.
    yard.Write("steps.json", R"({"type": "AnimationClip", "loops": true, "tracks": [
        {"field": "SpriteView.sprite", "steps": [[0, "left"], [0.1, "right"]]},
        {"field": "position.y", "curve": [[0, 0], [0.1, 1], [0.2, 0]]}]})");
    for (const char* foot : {"left.json", "right.json"}) yard.Write(foot, R"({"type": "Sprite"})");
    std::vector<Ref<Unit>> units;
    for (int i = 0; i < 50; ++i) {
        units.push_back(Assets::Get<Template>("figure")->Spawn().Find<Unit>());
        // Too far away for anyone to arrive while allocations are counted.
        units.back()->Move({1000, 0, static_cast<float>(i)});
    }
    yard.engine.Step(20);
    // 20 frames are 0.31 seconds, longer than the clip of 0.2, so its return to the beginning is
    // counted too.
    EXPECT_EQ(CountAllocations([&] { yard.engine.Step(20); }), 0);
    for (const Ref<Unit>& unit : units) EXPECT_TRUE(unit->IsMoving());
    EXPECT_EQ(yard.engine.TakeLog(), "");
}
#endif

}  // namespace
}  // namespace Tolvar::SDK
