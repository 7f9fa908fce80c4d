/*
 * Checks sounds that are started or changed by sequences and graphs read from JSON. Play writes a
 * sequence with the given tracks, loads it as an asset and starts it on the player. The tests then
 * move game time to points before, inside and after a block and look at the volume or the playing
 * objects. The last test runs graphs with a single sound node and watches when they report their
 * result.
 */
#include "sounds/SoundTracks.h"

#include "core/data/PlayerPrefs.h"
#include "engine/animation/SequencePlayer.h"
#include "engine/graphs/GraphOwner.h"
#include "engine/store/PreferenceStore.h"
#include "presentation/sound/TestSounds.h"
#include "sounds/SoundManager.h"
#include "sounds/Types.h"

namespace Tolvar::SDK {
namespace {

class SoundTracksTest : public testing::Test {
protected:
    SoundTracksTest() {
        // The JSON names tracks and nodes by type, so their types have to be known before anything
        // is loaded.
        RegisterSoundsTypes();
        PlayerPrefs::Use(&store);
        game.Write(R"("bell": {"id": 0, "SubItems": [{"Clip": "a"}]})",
                   R"("calm": {"id": 1, "Loop": "LoopSubitem", "SubItems": [{"Clip": "b"}]})");
        SceneObject::Create("sound").Add<SoundManager>();
    }
    ~SoundTracksTest() override { PlayerPrefs::Use(nullptr); }

    void Play(const char* tracks) {
        game.content.Write("scene.json", std::string(R"({"type": "Sequence", "tracks": [)") + tracks + "]}");
        player.SetSequence(Assets::Get<Sequence>("scene"));
        player.Play();
    }
    static float MusicVolume() { return SoundManager::GetCurrentMusic().at(0)->volume(); }

    TestSounds game;
    // The members are created in this order: the store takes its folder from game.
    PreferenceStore store{game.content.folder / "store"};
    SequencePlayer& player = SceneObject::Create("stage").Add<SequencePlayer>();
};

TEST_F(SoundTracksTest, TurnTheMusicDownWhileABlockPlays) {
    Play(R"({"type": "TimelineBGMVolumeTrack", "blocks": [{"start": 1, "length": 4, "fadeIn": 1, "Volume": 0.3}]})");
    EXPECT_FLOAT_EQ(MusicVolume(), 1);
    // The block starts at 1 and fades in for 1 second, so at 1.5 the volume is between 1 and 0.3.
    // At 3 the fade is over and 0.3 applies in full.
    game.Wait(1.5);
    EXPECT_GT(MusicVolume(), 0.3f);
    EXPECT_LT(MusicVolume(), 1);
    game.Wait(1.5);
    EXPECT_FLOAT_EQ(MusicVolume(), 0.3f);
    // The block would last until 5. Stopping at 3 has to restore the volume all the same.
    player.Stop();
    EXPECT_FLOAT_EQ(MusicVolume(), 1) << "also when it is broken off";
}

TEST_F(SoundTracksTest, PlayEffectsOnTheSideOfAMirroredObject) {
    player.GetObject().SetLocalPosition({10, 0, 0});
    // The mirrored x axis turns the block's offset of 2 into -2, so the sound is at 10 - 2 = 8,
    // while z stays 1.
    player.GetObject().SetLocalScale({-1, 1, 1});
    Play(R"({"type": "AudioFXTrack", "blocks": [{"start": 0.5, "Sound": "sounds#bell", "Position": [2, 0, 1]}]})");
    game.Wait(0.4);
    EXPECT_TRUE(Sound::GetPlayingSoundObjects("bell").empty());
    game.Wait(0.3);
    const Sound::AudioObjects bells = Sound::GetPlayingSoundObjects("bell");
    ASSERT_EQ(bells.size(), 1u);
    EXPECT_EQ(bells[0]->GetObject().Position(), (Vec3{8, 0, 1}));
}

TEST_F(SoundTracksTest, AGraphWaitsForItsSoundOnlyIfAskedTo) {
    struct Case {
        const char *name, *fields;
        bool waits;
    };
    for (const Case& c :
         {Case{"waiting", R"("Sound": 0, "Wait": true)", true}, Case{"not-waiting", R"("Sound": 0)", false},
          Case{"unknown-sound", R"("Sound": 99, "Wait": true)", false}}) {
        SCOPED_TRACE(c.name);
        // Each case has a file of its own, because the graph is fetched by its name.
        game.content.Write(fmt::format("{}.json", c.name),
                           fmt::format(R"({{"type": "FlowGraph", "nodes": [{{"type": "SoundPlay", {}}}]}})", c.fields));
        auto& owner = SceneObject::Create("ringer").Add<GraphOwner>();
        // Empty until the graph has ended, which tells a graph that still runs from one that
        // failed.
        std::optional<bool> result;
        owner.SetGraph(Assets::Get<Graph>(c.name));
        owner.StartGraph(Action<bool>(&owner, [&](bool success) { result = success; }));
        game.Wait(0.5);
        // Only the waiting graph is still busy after half a second. An unknown sound leaves
        // nothing to wait for, and its graph still ends with success.
        EXPECT_EQ(result.has_value(), !c.waits);
        game.Wait(1);
        EXPECT_EQ(result, true);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
