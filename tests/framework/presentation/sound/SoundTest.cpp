/*
 * Tests which clips a sound picks, when a play call is refused, how volumes are bounded and how
 * older instances give way. Each test builds a TestSounds, writes its records and then acts
 * through the static calls of Sound. Time passes in Wait, which rounds to frames of 1/64 second,
 * so plays without a Wait between them share a frame.
 */
#include "presentation/sound/Sound.h"

#include "core/runtime/AudioController.h"
#include "presentation/sound/TestSounds.h"

namespace Tolvar::SDK {
namespace {

using testing::MatchesRegex;

constexpr const char* Three = R"([{"Clip": "a"}, {"Clip": "b"}, {"Clip": "c"}])";

// Nine plays give one letter each, and the regex must match the whole string. A random start may
// be at any clip but the order stays; the odds-and-evens mode alternates between b and one of a or
// c.
TEST(Sound, PicksItsClips) {
    struct Case {
        const char *mode, *subItems, *picked;
    };
    const char* two = R"([{"Clip": "a"}, {"Clip": "b"}])";
    // Disabled still plays a lone sub-item. A probability of 0, a missing clip or a reference back
    // to the sound itself takes a sub-item out of the choice, so RandomNotSameTwice repeats b when
    // nothing else is left.
    for (const Case& c : {
             Case{"Sequence", Three, "abcabcabc"},
             {"SequenceWithRandomStart", Three, "(abcabcabc|bcabcabca|cabcabcab)"},
             {"StartLoopSequenceWithFirst", Three, "aaaaaaaaa"},
             {"RandomNotSameTwice", two, "(ababababa|babababab)"},
             {"RandomNotSameTwiceOddsEvens", Three, "([ac]b)+[ac]"},
             {"Disabled", Three, "---------"},
             {"Disabled", R"([{"Clip": "b"}])", "bbbbbbbbb"},
             {"Random", R"([{"Clip": "a"}, {"Clip": "b", "DisableOtherSubitems": true}, {"Clip": "c"}])", "bbbbbbbbb"},
             {"RandomNotSameTwice", R"([{"Clip": "a", "Probability": 0}, {"Clip": "b"}, {}])", "bbbbbbbbb"},
             {"Random", R"([{"SubItemType": "Item", "ItemModeAudioID": "s"}, {"Clip": "c"}])", "ccccccccc"},
             {"Random", "[]", "---------"},
         }) {
        SCOPED_TRACE(std::string(c.mode) + " " + c.subItems);
        const TestSounds game;
        // The gap between calls is 0 because all nine plays fall into one frame; the default gap
        // would refuse the later ones.
        game.Write(std::string(R"("s": {"id": 0, "MinTimeBetweenPlayCalls": 0, "SubItemPickMode": ")") + c.mode +
                   R"(", "SubItems": )" + c.subItems + "}");
        std::string picked;
        for (int i = 0; i < 9; ++i) picked += ClipOf(Sound::Play("s"));
        EXPECT_THAT(picked, MatchesRegex(c.picked));
    }
}

TEST(Sound, MayBeSeveralAtOnce) {
    TestSounds game;
    game.Write(std::string(R"("all": {"id": 0, "SubItemPickMode": "AllSimultaneously", "SubItems": )") + Three + R"(},
        "two": {"id": 1, "SubItemPickMode": "TwoSimultaneously", "SubItems": )" +
               Three + "}");
    Sound::Play("all");
    EXPECT_EQ(Sound::GetPlayingSoundObjects("all").size(), 3);
    Sound::Play("two");
    const Sound::AudioObjects two = Sound::GetPlayingSoundObjects("two");
    ASSERT_EQ(two.size(), 2);
    EXPECT_NE(ClipOf(two[0]), ClipOf(two[1]));
}

TEST(Sound, RefusesWhatNobodyCouldHearOrWhatComesTooSoon) {
    TestSounds game;
    game.Write(R"("s": {"id": 0, "SubItems": [{"Clip": "a"}]},
        "ring": {"id": 1, "SubItems": [{"SubItemType": "Item", "ItemModeAudioID": "ring2"}]},
        "ring2": {"id": 2, "SubItems": [{"SubItemType": "Item", "ItemModeAudioID": "ring"}]})");
    game.Wait(1);
    EXPECT_FALSE(Sound::Play("unknown"));
    EXPECT_FALSE(Sound::Play("ring", {.clock = 2})) << "they stand for each other without end";

    EXPECT_TRUE(Sound::Play("s"));
    // This is 3 frames (0.05 * 64 = 3.2), still within the default gap. The 13 frames waited below
    // lead past it.
    game.Wait(0.05);
    EXPECT_FALSE(Sound::Play("s")) << "too soon";
    EXPECT_TRUE(Sound::Play("s", {.clock = 2})) << "of that, the caller takes care";
    game.Wait(0.2);
    EXPECT_TRUE(Sound::Play("s"));

    game.Wait(1);
    Sound::SetCategoryVolume("SFX", -0.5f);
    EXPECT_FALSE(Sound::Play("s")) << "off";
    Sound::SetCategoryVolume("SFX", 1.5f);
    EXPECT_EQ(Sound::GetCategoryVolume("SFX"), 1);
    SceneObject& closed = SceneObject::Create("closed");
    closed.SetActive(false);
    // The wait rules out the gap as the cause of the next refusals. Refused plays start no new gap
    // either: the last play succeeds in the same frame as two refusals.
    game.Wait(1);
    EXPECT_FALSE(Sound::Play("s", {.parent = &closed}));
    game.listener->GetObject().DestroyNow();
    EXPECT_FALSE(Sound::Play("s")) << "no listener";
    EXPECT_TRUE(Sound::Play("s", {.position = Vec3{1, 2, 3}}));
}

TEST(Sound, HasAVolumeForAFolderOfFolders) {
    TestSounds game;
    game.Write(R"("animals/": {"settings": {}, "s": {"id": 0, "SubItems": [{"Clip": "a"}]}})");
    Sound::SetCategoryVolume("SFX", 0.5f);
    EXPECT_EQ(Sound::GetCategoryVolume("SFX"), 0.5f);
    EXPECT_EQ(Sound::GetCategoryVolume("animals"), 1) << "it has settings of its own";
    EXPECT_EQ(Sound::GetCategoryVolume("unknown"), 0);
}

TEST(Sound, ReachesATotalVolumeAsFarAsTheDesignersAllows) {
    TestSounds game;
    game.Write(R"("birds/": {"settings": {"volume": 0.5}, "s": {"id": 0, "SubItems": [{"Clip": "a"}]}})");
    const SoundCategory& birds = *SoundDatabase::Instance()->GetCategory("birds");
    // The 0.5 from the settings is the ceiling of the total: 0.25 is reached, 0.8 stops at 0.5 and
    // -1 ends at 0.
    for (const auto& [wanted, total] : {std::pair(0.25f, 0.25f), std::pair(0.8f, 0.5f), std::pair(-1.0f, 0.0f)}) {
        birds.SetVolumeTotal(wanted);
        EXPECT_EQ(birds.VolumeTotal(), total);
    }
}

TEST(Sound, MakesRoomForTheNewest) {
    TestSounds game;
    game.Write(R"("s": {"id": 0, "MaxInstanceCount": 2, "SubItems": [{"Clip": "a"}]})");
    Ref<AudioObject> sounds[4];
    const auto play = [&](int number) {
        // Plays are 8 frames apart, past the default gap, while the one-second clips still
        // overlap. With room for 2, the third play fades out the first. After the fourth, at 0.5
        // seconds, the first is silent, though its clip would have lasted until 1.125.
        game.Wait(0.125);
        sounds[number] = Sound::Play("s");
    };
    play(0);
    play(1);
    EXPECT_FALSE(sounds[0]->isFadingOut());
    play(2);
    EXPECT_TRUE(sounds[0]->isFadingOut());
    EXPECT_FALSE(sounds[1]->isFadingOut());
    play(3);
    EXPECT_FALSE(sounds[0]->IsPlaying()) << "one too many: it is cut";
    EXPECT_TRUE(sounds[1]->IsPlaying());
}

TEST(Sound, AnswersRequests) {
    TestSounds game;
    game.Write(R"("s": {"id": 0, "MinTimeBetweenPlayCalls": 0, "SubItems": [{"Clip": "a"}]})");
    Sound::AnswerRequests();
    // The second call must not make a request play twice, which the count of 1 below checks.
    Sound::AnswerRequests();
    game.listener->GetObject().SetPosition({5, 0, 0});
    AudioController::Play("s", 0.5f);
    ASSERT_EQ(Sound::GetPlayingSoundObjects("s").size(), 1);
    const Ref<AudioObject> inFront = Sound::GetPlayingSoundObjects("s")[0];
    EXPECT_EQ(inFront->GetObject().Position(), Vec3(5, 0, 1));
    EXPECT_FLOAT_EQ(inFront->volume(), 0.5f);
    inFront->Stop(0);
    AudioController::Play("s", Vec3{1, 2, 3});
    EXPECT_EQ(Sound::GetPlayingSoundObjects("s")[0]->GetObject().Position(), Vec3(1, 2, 3));
}

TEST(Sound, PlaysBareClips) {
    TestSounds game;
    game.Write("");
    const SoundClip& clip = *Assets::Get<SoundClip>("a");
    game.Wait(0.5);
    // Twelve semitones are an octave, so the pitch doubles. The gap is 0.1 seconds and the limit
    // one instance, hence the refusal in the same frame and, 13 frames later, the fading of the
    // first.
    const Ref<AudioObject> first = Sound::Play(clip, 12, 0.1f, 1);
    EXPECT_FLOAT_EQ(first->pitch(), 2);
    EXPECT_FALSE(Sound::Play(clip, 0, 0.1f, 1)) << "too soon";
    game.Wait(0.2);
    EXPECT_TRUE(Sound::Play(clip, 0, 0.1f, 1));
    EXPECT_TRUE(first->isFadingOut());
}

}  // namespace
}  // namespace Tolvar::SDK
