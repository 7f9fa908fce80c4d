/*
 * Plays small JSON clips on a puppet with one arm and compares what the scene shows, which events
 * were called and which clip runs after frames of chosen lengths. `Stage` writes the clips into
 * the test's content, loads them and gives them to a player on the puppet's object. Events reach
 * the puppet through its operation `Note`, and the player's `OnEnded` writes into the same notes,
 * so that one string shows the order of both. Time passes through `engine.Step`, so the expected
 * values follow from the seconds stepped.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/animation/TestClips.h"
#include "engine/animation/Tweens.h"
#include "engine/routines/Routine.h"

namespace Engine {
namespace {

// Names an object "leg" and a field "Puppet.size" that the stage doesn't have, and an operation
// "Dance" that `Puppet` doesn't describe; the player has to pass over them without a warning. No
// length is given, so the clip ends with its last key and event, at 1 second. The two keys of
// "active" at 0.75 make a jump from 1 to 0.
constexpr const char* Wave = R"({
    "type": "AnimationClip",
    "tracks": [
        { "object": "arm", "field": "rotation.z", "curve": [[0, 0], [1, 90]] },
        { "object": "arm", "field": "position.x", "curve": [[0, 0], [1, 4]] },
        { "object": "leg", "field": "position.x", "curve": 7 },
        { "object": "arm", "field": "active", "curve": [[0, 1], [0.75, 1], [0.75, 0]] },
        { "field": "Puppet.mood", "curve": [[0, 0], [1, 10]] },
        { "field": "Puppet.book", "steps": [[0.5, "books/jokes"]] },
        { "field": "Puppet.size", "curve": 7 }
    ],
    "events": [
        { "time": 0, "operation": "Note", "argument": "begin" },
        { "time": 0.5, "operation": "Note", "argument": "middle" },
        { "time": 0.5, "operation": "Dance" },
        { "time": 1, "operation": "Note", "argument": "end" }
    ]
})";
constexpr const char* Nod = R"({
    "type": "AnimationClip", "length": 0.5, "loops": true,
    "tracks": [ { "field": "position.y", "curve": [[0, 10], [0.5, 20]] } ],
    "events": [ { "time": 0.25, "operation": "Note", "argument": "nod" } ]
})";

// The files must be written before `Assets::Get` asks for them. `player` exists by then, since
// member initializers run before the constructor's body.
struct Stage : TestClips {
    Stage() {
        Write("wave.json", Wave);
        Write("nod.json", Nod);
        Write("books/jokes.json", R"({ "type": "Book" })");
        Write("books/poems.json", R"({ "type": "Book" })");
        player.SetClip("wave", Assets::Get<AnimationClip>("wave"));
        player.SetClip("nod", Assets::Get<AnimationClip>("nod"));
        // The brackets tell the end of a clip from an event: "end (wave) " is the event "end",
        // followed by the end of the clip "wave".
        player.OnEnded.Add(&player,
                           [this](const Ref<AnimationClip>& clip) { puppet.Note("(" + clip->AssetId() + ")"); });
    }
    ClipPlayer& player = object.Add<ClipPlayer>();
};

TEST(ClipPlayer, DoesNotTakeTheMiddleOfAHopForTheRestingScale) {
    Stage stage;
    stage.Write("swell.json",
                R"({ "type": "AnimationClip", "length": 1, "tracks": [{ "field": "scale.x", "curve": 2 }] })");
    stage.object.Add<ScaleTween>().SetStages({{0.2f, 0.2f, 1}, {1, 1, 1}});
    // A hop caught in the middle, mirrored along x. The rest has to take its size from the tween's
    // last stage, 1, and its sign from the object, which makes -1 and not -0.2.
    stage.object.SetLocalScale({-0.2f, 0.2f, 1});
    Pose pose;
    pose.Mix(stage.object, *Assets::Get<AnimationClip>("swell"), 0, 1);
    pose.EndLayer();
    pose.Show();
    pose.ShowRest();
    EXPECT_EQ(stage.object.LocalScale().x, -1);
}

TEST(ClipPlayer, MovesWhatTheClipNames) {
    Stage stage;
    stage.puppet.book = Assets::Get<Book>("books/poems");
    EXPECT_TRUE(stage.player.Play("wave"));
    EXPECT_FALSE(stage.player.Play("jump"));
    // A quarter of the way: x is 4 * 0.25 = 1, the angle 90 * 0.25 = 22.5, and the mood 2.5, shown
    // as 2. The book's only step comes at 0.5, so the puppet still holds its own.
    stage.engine.Step(1, 0.25);
    EXPECT_EQ(stage.arm.LocalPosition(), (Vec3{1, 0, 0}));
    EXPECT_NEAR(stage.arm.LocalRotation().ToEuler().z, 22.5f, 1e-3f);
    EXPECT_EQ(stage.puppet.mood, 2) << "whole numbers are rounded";
    EXPECT_EQ(stage.puppet.book, Assets::Get<Book>("books/poems"));
    // Now at 0.75, where two keys share a time and the later one counts, so the arm is off. The
    // player sits on the puppet's object and not on the arm, so it goes on.
    stage.engine.Step(1, 0.5);
    EXPECT_FALSE(stage.arm.IsActive());
    EXPECT_EQ(stage.puppet.book, Assets::Get<Book>("books/jokes"));
    // Far beyond the end, yet x has to stop at its last key, 4.
    stage.engine.Step(1, 7);
    EXPECT_FALSE(stage.player.IsPlaying());
    EXPECT_EQ(stage.arm.LocalPosition(), (Vec3{4, 0, 0}));
    const int timesFilled = stage.puppet.timesFilled;
    stage.puppet.mood = 3;
    stage.engine.Step(2);
    EXPECT_EQ(stage.puppet.mood, 3) << "what is over changes nothing any more";
    EXPECT_EQ(stage.puppet.timesFilled, timesFilled);
    EXPECT_EQ(stage.engine.TakeLog(), "");
}

TEST(ClipPlayer, CallsEachEventOnceWhateverTheFrames) {
    for (const double seconds : {1 / 64.0, 0.25, 0.3, 0.5, 100.0}) {
        SCOPED_TRACE(seconds);
        Stage stage;
        stage.player.Play("wave");
        // Enough frames for at least 1.5 seconds, so the clip of 1 second is over in each case: 7
        // frames of 0.25 seconds, or a single one of 100.
        stage.engine.Step(static_cast<int>(1.5 / seconds) + 1, seconds);
        EXPECT_EQ(stage.puppet.notes, "begin middle end (wave) ");
    }
}

TEST(ClipPlayer, CallsEventsOfALoopInEachRound) {
    Stage stage;
    stage.player.Play("nod");
    // 2 seconds are 4 rounds of 0.5 seconds, with one event in each.
    stage.engine.Step(16, 0.125);
    EXPECT_EQ(stage.puppet.notes, "nod nod nod nod ");
    stage.engine.Step(1, 30);
    EXPECT_EQ(stage.puppet.notes, "nod nod nod nod nod ") << "once in a frame, also after a pause";
}

TEST(ClipPlayer, FadesAndQueues) {
    Stage stage;
    stage.object.SetLocalPosition({0, 2, 0});
    stage.player.Play("wave");
    EXPECT_TRUE(stage.player.Queue("nod"));
    stage.engine.Step(1, 0.5);
    stage.player.Play("nod", {.fade = 1});
    stage.engine.Step(1, 0.25);
    // The nod is at 0.25 seconds, where y is 15, and has a quarter of its fade behind it: 2 + 13 *
    // 0.25 = 5.25. The 2 is the object's own place, since the wave doesn't move it.
    EXPECT_EQ(stage.object.LocalPosition().y, 2 + (15 - 2) * 0.25f);
    // The wave runs on while it fades out: at 0.75 seconds its x is 3, and it still weighs 0.75.
    // It is mixed with 2, where the arm stood when the fade began, which gives 2.75.
    EXPECT_EQ(stage.arm.LocalPosition().x, 2 + (3 - 2) * 0.75f);
    stage.player.Stop();

    stage.player.Play("wave");
    stage.player.Queue("nod");
    // The wave ends after 1 of these 2 seconds, and the queued clip has to follow within the same
    // frame.
    stage.engine.Step(1, 2);
    EXPECT_EQ(stage.player.Playing(), stage.player.Find("nod"));
    EXPECT_EQ(stage.object.LocalPosition().y, 10);
}

Routine<> PlayInTheNextFrame(ClipPlayer* player) {
    // Puts the call to `Play` inside a running frame, so that the test can tell whether that
    // frame's length is counted against the new clip.
    co_await Frame();
    player->Play("wave");
}

TEST(ClipPlayer, ShowsTheBeginningAlsoInALongFrame) {
    Stage stage;
    stage.puppet.Start(PlayInTheNextFrame(&stage.player));
    // If these 5 seconds counted, the clip of 1 second would be over before anybody saw it. It has
    // to stand at time 0 instead and move from the next frame on.
    stage.engine.Step(1, 5);
    EXPECT_TRUE(stage.player.IsPlaying());
    EXPECT_EQ(stage.arm.LocalPosition().x, 0);
    stage.engine.Step(1, 0.25);
    EXPECT_EQ(stage.arm.LocalPosition().x, 1);
}

TEST(ClipPlayer, LoopsAsItIsTold) {
    Stage stage;
    std::string names;
    stage.player.OnEvent.Add(&stage.puppet, [&](const AnimationClip::Event& event) { names += event.operation + " "; });
    // Both options contradict the clips: "nod" loops by its file and is told not to, "wave" the
    // other way round.
    stage.player.Play("nod", {.loops = false});
    stage.player.Queue("wave", {.loops = true});
    stage.engine.Step(1, 0.5);
    EXPECT_EQ(stage.player.Playing(), stage.player.Find("wave"));
    EXPECT_EQ(stage.puppet.notes, "nod (nod) ");
    // 1.5 seconds are one and a half rounds: "begin middle end", then "begin middle". No "(wave)"
    // appears, because a loop doesn't end.
    stage.engine.Step(3, 0.5);
    EXPECT_TRUE(stage.player.IsPlaying());
    EXPECT_EQ(stage.puppet.notes, "nod (nod) begin middle end begin middle ");
    // `OnEvent` also reports "Dance", which no operation of the puppet answers, so handlers see
    // more than the notes do.
    EXPECT_EQ(names, "Note Note Note Dance Note Note Note Dance ");
}

TEST(ClipPlayer, ADeadOneCallsNothingMore) {
    Stage stage;
    std::string names;
    // The handler belongs to an object of its own, so that it doesn't go away together with the
    // puppet that it destroys.
    stage.player.OnEvent.Add(&SceneObject::Create("listener"), [&](const AnimationClip::Event& event) {
        names += event.argument.To<std::string>() + " ";
        if (names == "begin middle ") stage.object.DestroyNow();
    });
    stage.player.Play("wave");
    // This frame covers the whole clip. "Dance", at the same time as "middle", and "end" are still
    // to come when the player dies, and neither may reach the handler.
    stage.engine.Step(1, 2);
    EXPECT_EQ(names, "begin middle ");
}

TEST(ClipPlayer, AnEventMayEndThePlayer) {
    struct Case {
        const char *operation, *lastKey;
    };
    // Three ways to be cut off at the last moment: the puppet switches its object off, an event
    // stops the player, or the clip's own "active" track ends at 0. The extra track begins with a
    // comma because it is put behind the first one.
    for (const Case& c : {Case{"Leave", ""}, Case{"Stop", ""},
                          Case{"Dance", R"(, { "field": "active", "curve": [[0, 1], [1, 0]] })"}}) {
        SCOPED_TRACE(c.operation);
        Stage stage;
        stage.Write("close.json", fmt::format(R"({{ "type": "AnimationClip",
            "tracks": [ {{ "field": "scale.x", "curve": [[0, 1], [1, 0]] }}{} ],
            "events": [ {{ "time": 1, "operation": "{}" }}, {{ "time": 1, "operation": "Note", "argument": "late" }} ]
        }})",
                                              c.lastKey, c.operation));
        stage.player.SetClip("close", Assets::Get<AnimationClip>("close"));
        stage.player.SetClip("open", Assets::Get<AnimationClip>("wave"));
        stage.player.SetDefault("open");
        stage.player.Play("close");
        stage.engine.Step(1, 1);
        // The first event has already ended the player or its object, but the second one at the
        // same time and `OnEnded` still have to be called, and the last key has to show.
        EXPECT_EQ(stage.puppet.notes, "late (close) ");
        EXPECT_EQ(stage.object.LocalScale().x, 0);
        stage.object.SetActive(true);
        // Switching the object on again starts the default clip. After "Stop" the object was never
        // off, so nothing starts.
        EXPECT_EQ(stage.player.Playing(),
                  std::string_view(c.operation) != "Stop" ? stage.player.Find("open") : nullptr);
        stage.engine.Step(2);
    }
}

}  // namespace
}  // namespace Engine
