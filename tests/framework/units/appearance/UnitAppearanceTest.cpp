/*
 * Drives UnitAppearance by hand, through OnMove and OnStop, and reads the result from its animator
 * and the scale of its object. Each figure is spawned from a template that combines the small
 * state machine below with one appearance type. No unit walks here, so the way and speed given to
 * OnMove are all that the appearance knows. The last test runs animation loops that belong to
 * another component, the window.
 */
#include "units/appearance/UnitAppearance2D.h"
#include "units/TestYard.h"

namespace Tolvar::SDK {
namespace {

// The parameter random starts at -1, outside the range a draw may give, so a test can tell that it
// was set. The states for the car have neither a length nor a transition leading to them, unlike
// Idle and Move, which are also reached by a trigger with a fade of 0.1 seconds.
constexpr const char* Machine = R"({"type": "StateMachine",
    "parameters": [{"name": "Move", "kind": "Trigger"}, {"name": "Idle", "kind": "Trigger"},
                   {"name": "speed", "kind": "Float"}, {"name": "random", "kind": "Float", "value": -1}],
    "layers": [{"states": [{"name": "Idle", "length": 1}, {"name": "Move", "length": 1}, {"name": "Wave", "length": 1},
                           {"name": "edet_levo"}, {"name": "edet_pravo"}, {"name": "stoit_levo"}],
                "transitions": [{"to": "Move", "conditions": [{"parameter": "Move"}], "fade": 0.1},
                                {"to": "Idle", "conditions": [{"parameter": "Idle"}], "fade": 0.1}]}]})";

// A yard with one spawned figure. TestYard is a base, so its engine is running before the
// constructor writes files and spawns.
struct Figure : TestYard {
    /// Fields of its appearance, each with a comma before it.
    explicit Figure(const std::string& type, const std::string& fields = "") {
        Write("machine.json", Machine);
        Write("figure.json", R"({"object": {"name": "figure", "components": [
            {"type": "StateAnimator", "machine": "machine"}, {"type": ")" +
                                 type + "\"" + fields + "}]}}");
        object = &Assets::Get<Template>("figure")->Spawn();
        look = object->Find<UnitAppearance>();
        // The first frame runs before the log is read, so that complaints from it count too.
        engine.Step();
        EXPECT_EQ(engine.TakeLog(), "");
    }
    std::string_view State() const { return look->Animator()->Current().name; }

    Ref<SceneObject> object;
    Ref<UnitAppearance> look;
};

// Both settings of CallWithTriggers have to lead to the same states. Three rounds show that
// nothing left over from one walk, such as a trigger still set, disturbs the next.
TEST(UnitAppearance, PlaysWalkingAndResting) {
    for (const char* triggers : {"false", "true"}) {
        SCOPED_TRACE(triggers);
        Figure figure("UnitAppearance2D",
                      fmt::format(R"(, "idleAnimationStates": ["Idle"], "CallWithTriggers": {})", triggers));
        const Ref<StateAnimator> animator = figure.look->Animator();
        EXPECT_GE(animator->GetFloat("random"), 0) << "drawn while it rests";
        for (int i = 0; i < 3; ++i) {
            // The speed handed to the animator has limits: 0.05 is raised to 0.1, and 4 is cut to
            // 2.5.
            figure.look->OnMove({5, 0, 0}, 0.05f);
            EXPECT_EQ(animator->GetFloat("speed"), 0.1f);
            figure.look->OnMove({5, 0, 0}, 4);
            EXPECT_EQ(animator->GetFloat("speed"), 2.5f);
            // 30 frames are almost half a second, ample for the fade of 0.1.
            figure.engine.Step(30);
            EXPECT_EQ(figure.State(), "Move");
            figure.look->OnStop();
            figure.engine.Step(30);
            EXPECT_EQ(figure.State(), "Idle");
        }
    }
}

TEST(UnitAppearance, FacesWhereItGoes) {
    struct Case {
        const char* name;
        const char* fields;
        Vec3 way;
        bool reverted;
        float scale;
    };
    // Pictures face left unless IsFlipped is set, so a figure going right is mirrored, with scale
    // x at -1, while a flipped one going right keeps 1.
    for (const Case& c : {Case{"left, as drawn", "", {-5, 0, 0}, false, 1}, Case{"right", "", {5, 0, 0}, true, -1},
                          Case{"drawn to the right", R"(, "IsFlipped": true)", {5, 0, 0}, false, 1}}) {
        SCOPED_TRACE(c.name);
        Figure figure("UnitAppearance2D", c.fields);
        figure.look->OnMove(c.way, 1);
        EXPECT_EQ(figure.object->LocalScale().x, c.scale);
        EXPECT_EQ(figure.look->Reverted(), c.reverted);
        // The way back is only 0.05 in x beside 5 in z. However often it is repeated, such a
        // slight sideways part must not turn the figure, or it would flicker when walking in
        // depth.
        for (int i = 0; i < 50; ++i) figure.look->OnMove(Vec3{-c.way.x * 0.01f, 0, 5}, 1);
        EXPECT_EQ(figure.object->LocalScale().x, c.scale) << "hardly another way";
        for (int i = 0; i < 5; ++i) figure.look->OnMove(-c.way, 1);
        EXPECT_EQ(figure.object->LocalScale().x, -c.scale);
    }
}

TEST(UnitAppearance, ACarHasTwoPicturesForFourWays) {
    struct Case {
        const char* name;
        Vec3 way;
        const char* state;
        bool reverted;
    };
    // One car serves all cases, so their order matters: "on the spot" has to keep the picture and
    // mirroring that "down and right" left behind. Up or down picks the state, and left or right
    // then decides whether it is mirrored.
    Figure figure("UnitAppearance2DCar");
    for (const Case& c :
         {Case{"up and right", {3, 3, 0}, "edet_pravo", false}, Case{"down and right", {3, -3, 0}, "edet_levo", true},
          Case{"on the spot", {0, 0, 0}, "edet_levo", true}, Case{"down and left", {-3, -3, 0}, "edet_levo", false},
          Case{"up and left", {-3, 3, 0}, "edet_pravo", true}}) {
        SCOPED_TRACE(c.name);
        figure.look->OnMove(c.way, 1);
        EXPECT_EQ(figure.State(), c.state);
        EXPECT_EQ(figure.look->Reverted(), c.reverted);
    }
    // The last case left the car on its way up. It is sent down first, because stoit_levo is the
    // standing state that Machine offers for that picture. A way this short still plays at 0.6
    // rather than almost freezing.
    figure.look->OnMove({0, -0.01f, 0}, 1);
    EXPECT_NEAR(figure.look->Animator()->Speed(), 0.6f, 1e-5f);
    figure.look->OnStop();
    EXPECT_EQ(figure.State(), "stoit_levo");
    EXPECT_EQ(figure.look->Animator()->Speed(), 1);
}

TEST(UnitAppearance, KeepsAFigureInAWindowBusy) {
    Figure figure("UnitAppearance2D", R"(, "idleAnimationStates": ["Idle"])");
    // The loop needs a component to run on, and its type doesn't matter here.
    Component& window = SceneObject::Create("window").Add<UnitAppearanceConfig>();
    RoutineRef<> loop;
    UnitAppearance::StartAnimationLoop(figure.look, window, loop, "Wave", 0.1f);
    // 10 frames are 0.16 seconds, just past the wait of 0.1. With 70 more, 1.25 seconds have gone
    // by and the Wave, one second long, is over.
    figure.engine.Step(10);
    EXPECT_EQ(figure.State(), "Wave");
    figure.engine.Step(70);
    EXPECT_EQ(figure.State(), "Idle");
    // The call ends the loop that was running even though Machine has no state of this name to
    // start.
    UnitAppearance::StartSingleAnimationLoop(figure.look, window, loop, "Juggle", 0.1f);
    EXPECT_FALSE(loop.IsRunning()) << "it can't do that";
    UnitAppearance::StartSingleAnimationLoop(figure.look, window, loop, "Wave", 0.1f);
    // About three lengths of Wave: the single loop stays in it and doesn't go back to Idle.
    figure.engine.Step(200);
    EXPECT_EQ(figure.State(), "Wave");
    window.GetObject().SetActive(false);
    EXPECT_FALSE(loop.IsRunning());
}

}  // namespace
}  // namespace Tolvar::SDK
