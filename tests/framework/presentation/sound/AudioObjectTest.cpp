/*
 * Plays sounds described in JSON and follows them through volume, fades, pauses, sequences and
 * their end. Each test sets up its own sound system, and waiting moves its time on, so levels and
 * ends can be checked at chosen moments. A reference to a sound turns empty when that sound is
 * over, which is how most tests see the end, even though the scene object behind it may be used
 * again. The last tests cover components that start and stop sounds along with their objects.
 */
#include "presentation/sound/AudioObject.h"

#include "engine/types/DesignerEvent.h"
#include "presentation/sound/PlaySoundAnimator.h"
#include "presentation/sound/PlaySoundOnStart.h"
#include "presentation/sound/TestSounds.h"

namespace Tolvar::SDK {
namespace {

// Loops a clip of one second, so it ends only when something stops it, and then by default with a
// fade of one second.
constexpr const char* Looped = R"("s": {"id": 0, "Loop": "LoopSubitem", "SubItems": [{"Clip": "a", "FadeOut": 1}]})";

// Gives 0 for a sound that is over, so callers need not check the reference first.
float Heard(const Ref<AudioObject>& sound) { return sound ? sound->primaryAudioSource().volume : 0; }

// Factors are multiplied and the product is raised to 1.6 for the source: 0.5 * 2 * 0.8 = 0.8, and
// halfway through the fade-in 0.4. Category and master at 0.5 each bring 0.8 down to 0.2.
TEST(AudioObject, IsAsLoudAsAllFactorsAgree) {
    TestSounds game;
    game.Write(R"("s": {"id": 0, "Volume": 0.5, "SubItems": [{"Clip": "a", "Volume": 2, "FadeIn": 0.5}]})");
    const Ref<AudioObject> sound = Sound::Play("s", {.volume = 0.8f});
    EXPECT_EQ(Heard(sound), 0);
    game.Wait(0.25);
    EXPECT_NEAR(Heard(sound), std::pow(0.4f, 1.6f), 0.03);
    game.Wait(0.5);
    EXPECT_FLOAT_EQ(Heard(sound), std::pow(0.8f, 1.6f));
    Sound::SetCategoryVolume("SFX", 0.5f);
    Sound::SetMasterVolume(0.5f);
    Sound::SetMasterVolume(0.505f);  // too small a change
    game.Wait(1.0 / 64);
    EXPECT_FLOAT_EQ(Heard(sound), std::pow(0.2f, 1.6f));
    sound->SetVolumeItem(0.5f);
    EXPECT_FLOAT_EQ(sound->volume(), 0.2f);
    Sound::SetSoundMuted(true);
    game.Wait(1.0 / 64);
    EXPECT_EQ(Heard(sound), 0);
}

// The clip lasts one second. Twelve semitones double the speed and halve that, a start or stop
// time at 0.5 leaves half of it, and a delay is added in front. A fade-out lies within the time
// and doesn't lengthen it.
TEST(AudioObject, EndsInItsTime) {
    struct Case {
        const char *name, *subItem;
        double end;
    };
    for (const Case& c : {Case{"with its clip", "", 1},
                          {"an octave higher", R"(, "PitchShift": 12)", 0.5},
                          {"from the middle", R"(, "ClipStartTime": 0.5)", 0.5},
                          {"at its stop time", R"(, "ClipStopTime": 0.5)", 0.5},
                          {"fading out before that", R"(, "ClipStopTime": 0.5, "FadeOut": 0.25)", 0.5},
                          {"after a wait", R"(, "Delay": 0.5, "FadeOut": 0.25)", 1.5}}) {
        SCOPED_TRACE(c.name);
        TestSounds game;
        game.Write(std::string(R"("s": {"id": 0, "SubItems": [{"Clip": "a")") + c.subItem + "}]}");
        const Ref<AudioObject> sound = Sound::Play("s");
        int ends = 0;
        sound->completelyPlayedDelegate.Add(game.listener.Get(), [&] { ++ends; });
        EXPECT_NEAR(sound->timeUntilEnd(), c.end, 1e-6);
        // Looks 0.03 before the expected end and then 0.07 after it.
        game.Wait(c.end - 0.03);
        EXPECT_TRUE(sound && sound->IsPlaying());
        game.Wait(0.1);
        EXPECT_FALSE(sound);
        // The delegate is called once, no matter how the end came about.
        EXPECT_EQ(ends, 1);
    }
}

// The sound loops, so whatever ends it is the stop under test. Stop without arguments uses the
// fade of the sub-item, and its second argument is a wait: 2 + 0.5 = 2.5.
TEST(AudioObject, StopsAsAsked) {
    struct Case {
        const char* name;
        void (*stop)(AudioObject&);
        double lastHeard;
    };
    for (const Case& c : {Case{"with its own fade-out", [](AudioObject& sound) { sound.Stop(); }, 1},
                          {"at once", [](AudioObject& sound) { sound.Stop(0); }, 0},
                          {"after a while", [](AudioObject& sound) { sound.Stop(0.5f, 2); }, 2.5},
                          {"by fading out", [](AudioObject& sound) { sound.FadeOut(0.5f); }, 0.5},
                          {"while paused",
                           [](AudioObject& sound) {
                               // A paused sound can't be heard fading, so Stop ends it at once
                               // despite the fade-out of one second.
                               sound.Pause();
                               sound.Stop();
                           },
                           0}}) {
        SCOPED_TRACE(c.name);
        TestSounds game;
        game.Write(Looped);
        const Ref<AudioObject> sound = Sound::Play("s");
        game.Wait(0.25);
        c.stop(*sound);
        if (c.lastHeard > 0) {
            game.Wait(c.lastHeard - 0.05);
            EXPECT_GT(Heard(sound), 0);
        }
        game.Wait(0.1);
        EXPECT_FALSE(sound);
    }
}

TEST(AudioObject, ReusesSceneObjectsButNeverReferences) {
    TestSounds game;
    game.Write(R"("s": {"id": 0, "SubItems": [{"Clip": "a", "FadeIn": 0.1}]})");
    const auto play = [&](SceneObject* parent = nullptr) {
        // Outlasts the one-second clip, so the sound played before has ended and its scene object
        // is free again.
        game.Wait(1.2);
        return Sound::Play("s", {.parent = parent});
    };
    const Ref<AudioObject> first = play();
    const Ref<SceneObject> object = &first->GetObject();
    first->SetVolumeItem(0.2f);
    SceneObject& bird = SceneObject::Create("bird");
    const Ref<AudioObject> second = play(&bird);
    // The old reference stays empty although the same scene object now plays the second sound.
    // Code that kept it can't reach into the new sound by accident.
    EXPECT_FALSE(first);
    EXPECT_EQ(object, &second->GetObject());
    // The 0.2 set on the first sound must not carry over to its successor.
    EXPECT_EQ(second->volume(), 1);
    EXPECT_EQ(second->GetObject().Parent(), &bird);

    // Switching the parent off ends the sound; switching it on again doesn't bring it back.
    bird.SetActive(false);
    game.Wait(0.1);
    EXPECT_FALSE(second);
    bird.SetActive(true);
    const Ref<AudioObject> third = play(&bird);
    game.Wait(0.5);
    EXPECT_EQ(Heard(third), 1);
    // The sound sits below the bird and goes with it immediately, without a frame in between.
    bird.DestroyNow();
    EXPECT_FALSE(third);
    // A sound without a parent belongs to the scene that is active when it is played.
    Scenes::SetActive(Scenes::Create("island"));
    EXPECT_EQ(play()->GetObject().GetScene(), Scenes::Active());
}

TEST(AudioObject, GoesOnUnheardWhenItIsNotToStop) {
    TestSounds game;
    game.Write(Looped);
    const Ref<AudioObject> sound = Sound::Play("s");
    // With this off, a finished fade-out leaves the sound running at volume 0, so FadeIn can bring
    // it back.
    sound->stopAfterFadeOut = false;
    sound->FadeOut(0.25f);
    game.Wait(1);
    EXPECT_EQ(Heard(sound), 0);
    sound->FadeIn(0.25f);
    game.Wait(0.5);
    EXPECT_EQ(Heard(sound), 1);
}

TEST(AudioObject, Pauses) {
    TestSounds game;
    game.Write(Looped);
    const Ref<AudioObject> sound = Sound::Play("s", {.delay = 1});
    game.Wait(0.5);
    Sound::PauseAll();
    EXPECT_TRUE(Sound::GetPlayingSoundObjects().empty());
    game.Wait(3);
    // Half of the one-second delay had passed before the pause. The 3 seconds of the pause don't
    // count, so 0.5 is still to come, and a category can resume what PauseAll halted.
    Sound::UnpauseCategory("SFX");
    EXPECT_NEAR(sound->scheduledPlayingAtDspTime() - game.device.Clock(), 0.5, 1e-6) << "the wait was paused, too";
    game.Wait(0.75);
    // -1 means that nothing is waiting: the clip has started.
    EXPECT_EQ(sound->scheduledPlayingAtDspTime(), -1);

    // Pausing over one second fades out first. Unpausing halfway calls the pause off, so a second
    // later the sound is at full volume and not halted.
    sound->Pause(1);
    game.Wait(0.5);
    EXPECT_NEAR(Heard(sound), std::pow(0.5f, 1.6f), 0.02);
    sound->Unpause();
    game.Wait(1);
    EXPECT_EQ(Heard(sound), 1) << "it was called back before it paused";
    sound->Pause(0.25f);
    game.Wait(0.5);
    EXPECT_TRUE(sound->IsPaused(false));
    sound->Unpause(0.5f);
    game.Wait(0.25);
    EXPECT_NEAR(Heard(sound), std::pow(0.5f, 1.6f), 0.05);
}

// Records the output and looks for holes between clips that follow one another. Five rounds of a
// and b make a, b, a, b, a: 5 seconds, or 3 * 0.5 + 2 * 1 = 3.5 when a is an octave higher.
TEST(AudioObject, ASequenceHasNoGaps) {
    for (const char* pitch : {"0", "12"}) {
        TestSounds game(SoundDevice::Kind::Memory);
        game.Write(std::string(R"("s": {"id": 0, "Loop": "LoopSequence", "LoopSequenceCount": 5, "MaxInstanceCount": 1,
            "SubItemPickMode": "Sequence", "SubItems": [{"Clip": "a", "PitchShift": )") +
                   pitch + R"(}, {"Clip": "b"}]})");
        // Silence at the start makes the beginning of the sound visible as a change of value.
        game.Wait(0.1);
        Sound::Play("s");
        game.Wait(6);
        const std::vector<float>& heard = game.device.recording;
        int sounding = 0, changes = 0;
        // Two values belong to one moment, so every second one is compared with that of the moment
        // before. The clips have a constant level; a gap would add changes beyond the start and
        // the end.
        for (size_t i = 2; i < heard.size(); i += 2) {
            sounding += heard[i] > 0;
            changes += heard[i] != heard[i - 2];
        }
        const double seconds = *pitch == '0' ? 5 : 3.5;
        EXPECT_NEAR(sounding, seconds * SoundClip::UsualRate, 8);
        EXPECT_EQ(changes, 2) << "it begins and ends";
    }
}

TEST(AudioObject, ASequenceComesToItsEnd) {
    struct Case {
        const char *name, *loop;
        double finishAfter;
        const char* heard;  // every second
    };
    // The letters are the clips heard in the middle of each second. Finishing at 3.5 in a plain
    // loop still lets the following b play, a looping last clip ends with its current round, and a
    // looping middle one goes over to the outro c.
    for (const Case& c : {Case{"without end", "LoopSequence", 0, "abcabcab"},
                          {"without end, finished", "LoopSequence", 3.5, "abcab---"},
                          {"the last one loops", "PlaySequenceAndLoopLast", 0, "abcccccc"},
                          {"the last one, finished", "PlaySequenceAndLoopLast", 4.5, "abccc---"},
                          {"the middle loops", "IntroLoopOutroSequence", 0, "abbbbbbb"},
                          {"the middle, finished", "IntroLoopOutroSequence", 4.5, "abbbbc--"}}) {
        SCOPED_TRACE(c.name);
        TestSounds game;
        game.Write(std::string(R"("s": {"id": 0, "SubItemPickMode": "StartLoopSequenceWithFirst", "Loop": ")") +
                   c.loop + R"(", "SubItems": [{"Clip": "a"}, {"Clip": "b"}, {"Clip": "c"}]})");
        const Ref<AudioObject> sound = Sound::Play("s");
        std::string heard;
        for (double time = 0; time < 8; time += 0.5) {
            // Half seconds are exact in binary, so comparing the times with == is sound here.
            if (c.finishAfter > 0 && time == c.finishAfter) sound->FinishSequence();
            game.Wait(0.5);
            if (std::fmod(time, 1) > 0) continue;
            // Once the next clip is scheduled it occupies the primary source, and the one still
            // heard is on the secondary.
            const bool isWaiting = sound && sound->scheduledPlayingAtDspTime() >= 0;
            heard +=
                !sound ? "-" : (isWaiting ? sound->secondaryAudioSource() : sound->primaryAudioSource()).Clip()->Name();
        }
        EXPECT_EQ(heard, c.heard);
    }
}

// A sub-item may name another sound, here t for a and u for c. The second case wraps the whole
// sequence in a further sound, and the object still reports the one that was asked for.
TEST(AudioObject, ASequenceMayConsistOfOtherSounds) {
    for (const char* sound : {"s", "in its place"}) {
        SCOPED_TRACE(sound);
        TestSounds game;
        game.Write(
            R"("s": {"id": 0, "Loop": "LoopSequence", "SubItemPickMode": "StartLoopSequenceWithFirst", "SubItems": [
                {"SubItemType": "Item", "ItemModeAudioID": "t"}, {"Clip": "b"}, {"SubItemType": "Item", "ItemModeAudioID": "u"}]},
            "t": {"id": 1, "SubItems": [{"Clip": "a"}]}, "u": {"id": 2, "SubItems": [{"Clip": "c"}]},
            "in its place": {"id": 3, "SubItems": [{"SubItemType": "Item", "ItemModeAudioID": "s"}]})");
        const Ref<AudioObject> object = Sound::Play(sound);
        EXPECT_EQ(object->audioID, Sound::GetAudioItem(sound));
        std::string heard = ClipOf(object);
        for (int i = 0; i < 5; ++i) {
            game.Wait(1);  // the next one waits, or has just begun
            heard += ClipOf(object);
        }
        // Samples are taken close to the change of clips and may show either neighbour, so a
        // stretch of the order is asked for and not the whole string.
        EXPECT_THAT(heard, testing::HasSubstr("abcab"));
    }
}

// A long frame can pass both the start and the end of the clip that was lined up, and the sequence
// must still go on.
TEST(AudioObject, ASequenceSurvivesLongFrames) {
    TestSounds game;
    game.Write(R"("s": {"id": 0, "Loop": "LoopSequence", "SubItems": [{"Clip": "a"}, {"Clip": "b"}]})");
    const Ref<AudioObject> sound = Sound::Play("s");
    for (int i = 0; i < 5; ++i) {
        game.content.engine.Step(1, 7);
        game.Wait(0.1);
        EXPECT_TRUE(sound && sound->IsPlaying());
    }
}

TEST(AudioObject, LetsOthersFollow) {
    TestSounds game;
    game.Write(
        R"("s": {"id": 0, "SubItems": [{"Clip": "a"}]}, "t": {"id": 1, "MinTimeBetweenPlayCalls": 0, "SubItems": [{"Clip": "b"}]})");
    const Ref<AudioObject> sound = Sound::Play("s");
    // Double pitch ends the one-second clip at 0.5, and the gap of 0.25 puts the next sound at
    // 0.75.
    sound->SetPitch(2);
    game.Wait(0.25);
    const Ref<AudioObject> next = sound->PlayAfter("t", 0.25);
    EXPECT_NEAR(next->scheduledPlayingAtDspTime(), 0.75, 1e-6);

    // Replaces what this object plays, so the reference stays valid and reports the new clip and
    // item.
    sound->PlayNow("t");
    EXPECT_EQ(ClipOf(sound), "b");
    EXPECT_EQ(sound->audioID, Sound::GetAudioItem("t"));
    // Drops earlier messages, so the next check sees only that of the unknown name.
    game.content.engine.TakeLog();
    sound->PlayNow("u");
    EXPECT_EQ(game.content.engine.TakeLog(), "Audio item with name 'u' does not exist");
}

TEST(PlaySoundOnStart, GoesWithItsObject) {
    TestSounds game;
    game.Write(std::string(Looped) + R"(, "bye": {"id": 1, "SubItems": [{"Clip": "b"}]})",
               R"("song": {"id": 2, "SubItems": [{"Clip": "c"}]})");
    const auto count = [] { return Sound::GetPlayingSoundObjects().size(); };
    game.content.Write("bird.json", R"({"object": {"components": [
        {"type": "Tolvar.SDK.PlaySoundOnStart", "audioID": "s", "playOnEnable": true, "stopOnDisable": true},
        {"type": "Tolvar.SDK.PlaySoundOnStart", "audioID": "bye", "playOnDisable": true},
        {"type": "Tolvar.SDK.PlayMusicOnStart", "audioID": "song"}]}})");
    SceneObject& bird = Assets::Get<Template>("bird")->Spawn();
    ASSERT_EQ(count(), 1);
    // Holds the looped "s", not the music, to follow its fade after the bird goes off.
    const Ref<AudioObject> song = Sound::GetPlayingSoundObjects("s")[0];
    game.Wait(1.5);
    EXPECT_EQ(count(), 1) << "the music has played";
    bird.SetActive(false);
    // The loop is still fading out over a second while "bye" has begun. Both are over 1.5 seconds
    // later.
    EXPECT_EQ(count(), 2);
    game.Wait(0.5);
    EXPECT_NEAR(Heard(song), std::pow(0.5f, 1.6f), 0.05);
    game.Wait(1);
    EXPECT_EQ(count(), 0);
    bird.SetActive(true);
    EXPECT_EQ(count(), 1);
    bird.DestroyNow();
    EXPECT_EQ(count(), 2) << "as when it goes off";
}

TEST(PlaySoundAnimator, PlaysWhatAClipAsksFor) {
    TestSounds game;
    game.Write(R"("s": {"id": 0, "SubItems": [{"Clip": "a"}]})");
    SceneObject& hen = SceneObject::Create("hen");
    hen.SetPosition({1, 2, 3});
    const auto call = [&](const char* operation, const Value& argument) {
        // Calls by name and with a value, as a clip's events do. The first call also adds the
        // component.
        const DesignerEvent event{
            {.target = &hen.FindOrAdd<PlaySoundAnimator>(), .operation = operation, .argument = argument}};
        event.Raise();
    };
    call("PlaySound", "s");
    EXPECT_EQ(Sound::GetPlayingSoundObjects("s")[0]->GetObject().Position(), hen.Position());
    const Ref<SoundClip> clip = Assets::Get<SoundClip>("b");
    call("PlayClip", clip);
    call("PlayClipInstance", clip);
    const Sound::AudioObjects playing = Sound::GetPlayingSoundObjects(*clip);
    ASSERT_EQ(playing.size(), 2);
    // The order of the list isn't fixed, so the test only asks that exactly one of the two is
    // fading out.
    EXPECT_NE(playing[0]->isFadingOut(), playing[1]->isFadingOut()) << "one makes room for the other";
}

// With both flags set, the sound begun by switching off is stopped as well. As it loops, it would
// still be playing after 2 seconds if the stop came before the start.
TEST(PlaySoundOnStart, StopsTheSoundThatItPlaysLast) {
    TestSounds game;
    game.Write(std::string(Looped), R"("song": {"id": 2, "SubItems": [{"Clip": "c"}]})");
    game.content.Write("bird.json", R"({"object": {"components": [
        {"type": "Tolvar.SDK.PlaySoundOnStart", "audioID": "s", "playOnDisable": true, "stopOnDisable": true}]}})");
    Assets::Get<Template>("bird")->Spawn().SetActive(false);
    game.Wait(2);
    EXPECT_TRUE(Sound::GetPlayingSoundObjects().empty());
}

}  // namespace
}  // namespace Tolvar::SDK
