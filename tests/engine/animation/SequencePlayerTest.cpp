/*
 * Runs a small sequence that moves a puppet by two clip blocks, and counts how often it reports
 * its stop. `SequenceStage` puts the player on an object of its own, "director", and binds the
 * puppet to the key "hero", which the track in the JSON names. The tests then step the engine and
 * read the puppet's place, its notes and the counter.
 */
#include "engine/animation/SequencePlayer.h"

#include "engine/animation/TestClips.h"

namespace Engine {
namespace {

// The blocks leave a gap from 1 to 2 seconds, and the second one fades in from 2 to 3, so the
// sequence lasts 4 seconds. The files must exist before the sequence is fetched.
struct SequenceStage : TestClips {
    SequenceStage() {
        Write("go.json", R"({ "type": "AnimationClip",
            "tracks": [ { "field": "position.x", "curve": [[0, 1], [1, 5]] } ],
            "events": [ { "time": 0, "operation": "Note", "argument": "go" },
                        { "time": 1, "operation": "Note", "argument": "there" } ] })");
        Write("stand.json", R"({ "type": "AnimationClip", "tracks": [ { "field": "position.x", "curve": 9 } ] })");
        Write("scene.json", R"({ "type": "Sequence", "tracks": [
            { "type": "ClipTrack", "key": "hero", "blocks": [
                { "start": 0, "length": 1, "clip": "go" },
                { "start": 2, "length": 2, "fadeIn": 1, "clip": "stand" } ] } ] })");
        player.SetSequence(Assets::Get<Sequence>("scene"));
        player.Bind("hero", &puppet);
        player.OnStopped.Add(&player, [this] { ++stops; });
    }
    SequencePlayer& player = SceneObject::Create("director").Add<SequencePlayer>();
    int stops = 0;
};

TEST(SequencePlayer, MovesWhatIsBoundWhereverThatIs) {
    SequenceStage stage;
    stage.player.Play();
    EXPECT_EQ(stage.object.LocalPosition().x, 1) << "the beginning shows at once";
    stage.player.Pause();
    stage.engine.Step(3, 0.5);
    EXPECT_EQ(stage.object.LocalPosition().x, 1);
    // The binding holds the puppet itself, so neither a new name nor a new parent may break it.
    stage.object.SetName("somebody else");
    stage.object.SetParent(&stage.player.GetObject());
    stage.player.Play();
    std::string ways;
    for (int i = 0; i < 9; ++i) {
        stage.engine.Step(1, 0.5);
        ways += fmt::format("{} ", stage.object.LocalPosition().x);
    }
    // At 0.5 and 1 second the first clip gives 3 and 5. The gap keeps 5, and so does 2 seconds,
    // where the fade still weighs 0. At 2.5 it is half in, 5 + (9 - 5) * 0.5 = 7, and from 3 on it
    // is 9, also after the end.
    EXPECT_EQ(ways, "3 5 5 5 7 9 9 9 9 ");
    // "go" appears once: going on after the pause doesn't call the event at time 0 again.
    EXPECT_EQ(stage.puppet.notes, "go there ");
    EXPECT_EQ(stage.stops, 1);
    EXPECT_FALSE(stage.player.IsPlaying());
}

TEST(SequencePlayer, EndsOnceHoweverItEnds) {
    for (const char* end : {"a long frame", "its own event", "switched off", "the hero dies"}) {
        SCOPED_TRACE(end);
        SequenceStage stage;
        const std::string_view how = end;
        if (how == "its own event") {
            stage.Write("halt.json", R"({ "type": "AnimationClip", "length": 9,
                "events": [ { "time": 0.5, "object": "director", "operation": "Stop" } ] })");
            stage.Write("halting.json", R"({ "type": "Sequence", "tracks": [
                { "type": "ClipTrack", "key": "hero", "blocks": [ { "length": 9, "clip": "halt" } ] } ] })");
            stage.player.SetSequence(Assets::Get<Sequence>("halting"));
            // The event names "director", and the clip looks for it below the puppet's object, so
            // the player has to hang there.
            stage.player.GetObject().SetParent(&stage.object);
        }
        stage.player.Play();
        stage.engine.Step(1, 0.25);
        EXPECT_EQ(stage.stops, 0);
        if (how == "switched off") stage.player.GetObject().SetActive(false);
        if (how == "the hero dies") stage.object.DestroyNow();
        // The first of these frames passes any end that is left, and the second, like `Stop` after
        // it, must not report another one.
        stage.engine.Step(2, 20);
        stage.player.Stop();
        EXPECT_EQ(stage.stops, 1);
        // The notes are read in this case alone; where the hero dies, the puppet that holds them
        // is gone.
        if (how == "a long frame") {
            EXPECT_EQ(stage.puppet.notes, "go there ");
        }
    }
}

}  // namespace
}  // namespace Engine
