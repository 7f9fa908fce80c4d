/*
 * Drives a state machine described in JSON, a chest that closes and opens, and checks which state
 * is current, what the scene shows and which events are called. `Stage` writes the machine and its
 * clips and hands the machine to an animator on the puppet's object. The tests set parameters or
 * ask for states by name, and `States` steps the engine and writes down the states as text. The
 * first layer holds the chest's states; the second lies over it at half weight.
 */
#include "engine/animation/StateAnimator.h"

#include "engine/animation/TestClips.h"
#include "engine/routines/Routine.h"

namespace Engine {
namespace {

/// A chest: it opens by and by when it is told that it is open, and at once by a trigger.
constexpr const char* Chest = R"({
    "type": "StateMachine",
    "parameters": [
        { "name": "open" },
        { "name": "burst", "kind": "Trigger" },
        { "name": "speed", "kind": "Float", "value": 1.5 }
    ],
    "layers": [
        { "states": [
              { "name": "Closed", "length": 2, "tag": "still" },
              { "name": "Opening", "clip": "opening", "speed": 2 },
              { "name": "Open", "clip": "open" }
          ],
          "transitions": [
              { "to": "Open", "conditions": [ { "parameter": "burst" } ] },
              { "from": "Closed", "to": "Opening", "conditions": [ { "parameter": "open" } ], "fade": 0.5 },
              { "from": "Opening", "to": "Open", "leaveAt": 1 },
              { "from": "Open", "to": "Closed", "conditions": [ { "parameter": "open", "test": "Off" } ] }
          ] },
        { "weight": 0.5, "states": [ { "name": "Rest" }, { "name": "Shake", "clip": "shake" } ] }
    ]
})";

// The unnamed namespace keeps this type apart from the `Stage` in the tests of the clip player.
// The clips are written before the machine that names them is fetched.
struct Stage : TestClips {
    Stage() {
        Write("opening.json", R"({ "type": "AnimationClip",
            "tracks": [ { "field": "position.y", "curve": [[0, 0], [2, 8]] } ],
            "events": [ { "time": 0, "operation": "Note", "argument": "creak" },
                        { "time": 2, "operation": "Note", "argument": "bang" } ] })");
        Write("open.json", R"({ "type": "AnimationClip", "loops": true, "length": 1,
            "tracks": [ { "field": "position.x", "curve": 4 }, { "field": "Puppet.book", "steps": [[0, "jokes"]] } ],
            "events": [ { "time": 0, "operation": "Note", "argument": "prize" } ] })");
        Write("jokes.json", R"({ "type": "Book" })");
        Write("shake.json", R"({ "type": "AnimationClip", "tracks": [ { "field": "position.x", "curve": 10 } ] })");
        Write("chest.json", Chest);
        animator.SetMachine(Assets::Get<StateMachine>("chest"));
    }
    /// Returns the state after each quarter of a second, and the state of the running transition.
    std::string States(int frames) {
        std::string states;
        for (int i = 0; i < frames; ++i) {
            engine.Step(1, 0.25);
            states += animator.Current().name;
            // "Closed>Opening" means that the first is still current while the second fades in.
            if (animator.IsFading()) states += ">" + std::string(animator.Next().name);
            states += ' ';
        }
        return states;
    }
    StateAnimator& animator = object.Add<StateAnimator>();
};

TEST(StateAnimator, PassesFromStateToStateByItsParameters) {
    Stage stage;
    EXPECT_EQ(stage.States(2), "Closed Closed ");
    stage.animator.SetBool("open", true);
    // The first frame starts the transition with "Opening" at time 0, so the fade of 0.5 seconds
    // is done in the third. The clip of 2 seconds runs at double speed and is over 1 second after
    // its start, in the fifth frame, where `leaveAt` 1 lets it pass to "Open".
    EXPECT_EQ(stage.States(6), "Closed>Opening Closed>Opening Opening Opening Open Open ");
    EXPECT_EQ(stage.puppet.notes, "creak bang prize ");
    EXPECT_EQ(stage.object.LocalPosition(), (Vec3{4, 0, 0})) << "what no state changes any more goes back";
    EXPECT_TRUE(stage.puppet.book);
    stage.animator.SetBool("open", false);
    // This transition has no fade, so one frame is enough, and the place and the book return to
    // what they were before any clip.
    EXPECT_EQ(stage.States(1), "Closed ");
    EXPECT_EQ(stage.object.LocalPosition(), Vec3());
    EXPECT_FALSE(stage.puppet.book);
    EXPECT_EQ(stage.engine.TakeLog(), "");
    // "Closed" has no clip; its length and tag come from the machine's file.
    EXPECT_EQ(stage.animator.Current().length, 2);
    EXPECT_EQ(stage.animator.Current().tagHash, NameHash("still"));
}

TEST(StateAnimator, CallsEventsOnceWhereAJumpMeetsAFade) {
    Stage stage;
    stage.animator.SetBool("open", true);
    EXPECT_EQ(stage.States(1), "Closed>Opening ");
    // The transition for "burst" names no state to come from, so it also applies in the middle of
    // the fade to "Opening".
    stage.animator.SetTrigger("burst");
    EXPECT_TRUE(stage.animator.GetBool("burst"));
    // A step without time still decides transitions and calls the event at time 0 of the new
    // state.
    stage.animator.Advance(0);
    EXPECT_EQ(stage.animator.Current().name, "Open") << "at once";
    EXPECT_FALSE(stage.animator.GetBool("burst")) << "used up";
    // There is no "bang": the jump cuts "Opening" off long before its last event.
    EXPECT_EQ(stage.puppet.notes, "creak prize ");
    stage.animator.Play("Open", 0, 0.0f);
    // The jump and the fade both lead to the start of the state that is already current, where
    // "prize" lies. Neither may call it a second time, now or in the next frame.
    stage.animator.Fade("Open", 0.5f);
    stage.animator.Advance(0);
    EXPECT_EQ(stage.puppet.notes, "creak prize ");
    stage.engine.Step(1, 0.25);
    EXPECT_EQ(stage.puppet.notes, "creak prize ");
}

Routine<> AskAndWait(StateAnimator* animator, float* length) {
    animator->Play("Opening");
    // The length is read a frame after the request, by which time "Opening" has to be current. The
    // result goes through a pointer, so the variable must live until then.
    co_await Frame();
    *length = animator->Current().length;
}

TEST(StateAnimator, TheStateAskedForIsCurrentInTheNextFrame) {
    Stage stage;
    float length = 0;
    stage.puppet.Start(AskAndWait(&stage.animator, &length));
    stage.engine.Step(2);
    EXPECT_EQ(length, 1) << "2 seconds at double speed";
}

TEST(StateAnimator, KeepsWhatWasSetWhileItWasOff) {
    Stage stage;
    stage.object.SetActive(false);
    stage.animator.SetFloat("speed", 3);
    stage.animator.SetBool("open", true);
    // The machine has no parameter "locked", and setting one must not create it.
    stage.animator.SetBool("locked", true);
    // The object is off, so the animator doesn't pass on, though "open" is already set. The value
    // takes effect in the first frame after it is switched on.
    EXPECT_EQ(stage.States(1), "Closed ");
    stage.object.SetActive(true);
    EXPECT_EQ(stage.animator.GetFloat("speed"), 3);
    EXPECT_FALSE(stage.animator.HasParameter("locked"));
    EXPECT_EQ(stage.States(1), "Closed>Opening ");

    // The animator's time stands still from here on, but a trigger still has to be taken, even in
    // the middle of a fade.
    stage.animator.SetSpeed(0);
    stage.animator.SetTrigger("burst");
    EXPECT_EQ(stage.States(1), "Open ");
    stage.object.SetActive(false);
    stage.object.SetActive(true);
    EXPECT_EQ(stage.animator.Current().name, "Closed") << "it begins anew";
    // From here on, switching off and on has to keep the state and its share, where it led back to
    // the first state before.
    stage.animator.SetKeepsState(true);
    stage.animator.Play("Open", 0, 0.5f);
    stage.object.SetActive(false);
    stage.object.SetActive(true);
    EXPECT_EQ(stage.animator.Current().share, 0.5f);
}

TEST(StateAnimator, LaysLayersOverEachOther) {
    Stage stage;
    // Keeps the animator in "Open", which would otherwise go back to "Closed" in the next step
    // because "open" is off.
    stage.animator.SetBool("open", true);
    stage.animator.Play("Open");
    // No layer is given, so the state is found by its name in the second layer. At weight 0.5 it
    // pulls x from 4 half-way to 10, which makes 7.
    stage.animator.Play("Shake");
    stage.engine.Step();
    EXPECT_EQ(stage.object.LocalPosition().x, 4 + (10 - 4) * 0.5f);
    EXPECT_TRUE(stage.animator.HasState("Shake", 1));
    EXPECT_FALSE(stage.animator.HasState("Shake", 0));
    // Neither an unknown state nor an animator without a machine may log an error, since the
    // engine would fail the test at its end.
    stage.animator.Play("Dance");
    stage.animator.SetMachine(nullptr);
    stage.engine.Step();
    EXPECT_EQ(stage.animator.Current().length, 0);
}

TEST(StateMachine, TellsWhatIsMissing) {
    Stage stage;
    stage.Write("bad.json", R"({ "type": "StateMachine", "layers": [ { "transitions": [
        { "to": "Nowhere", "conditions": [ { "parameter": "mood" } ] } ] } ] })");
    const Ref<StateMachine> machine = Assets::Get<StateMachine>("bad");
    // Taking the log also clears the errors, which would otherwise fail the test when the engine
    // is destroyed.
    const std::string log = stage.engine.TakeLog();
    EXPECT_THAT(log, testing::HasSubstr("bad: there is no state \"Nowhere\""));
    EXPECT_THAT(log, testing::HasSubstr("bad: there is no parameter \"mood\""));
    // The layer has no states at all, and a step with such a machine still has to go well.
    stage.animator.SetMachine(machine);
    stage.engine.Step();
}

}  // namespace
}  // namespace Engine
