/*
 * Plays the sound stages of a tutorial in a small town and compares the names of the sounding
 * objects with what each stage should leave audible. The fixture lends PlayerPrefs a temporary
 * store, writes one clip and a sound database, and then creates the listener and the manager.
 * Tests run stages through TestLessons and read the outcome back through Playing. The stages of
 * the first test share one manager, so music and muting carry over from one case to the next.
 */
#include "core/data/PlayerPrefs.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundListener.h"
#include "engine/store/PreferenceStore.h"
#include "presentation/sound/AudioObject.h"
#include "sounds/SoundManager.h"
#include "tutorial/TestLessons.h"

namespace Tolvar::SDK {
namespace {

/// A town with the effect "bell" and the music "calm" and "merry".
class LessonSounds : public testing::Test {
protected:
    LessonSounds() {
        PlayerPrefs::Use(&store);
        Assets::Add("tone", MakeOwned<SoundClip>(std::vector<int16_t>(SoundClip::UsualRate, 8192), 1));
        town.Write("voice.json", R"({"object": {"components": [{"type": "AudioObject"}]}})");
        town.AddDatabase("sounds", R"({"type": "SoundDatabase", "records": {"settings": {"AudioObjectPrefab": "voice"},
            "SFX/": {"settings": {"volume": 1},
                "bell": {"id": 0, "MinTimeBetweenPlayCalls": 0, "SubItems": [{"Clip": "tone"}]}},
            "Music/": {"settings": {"volume": 1},
                "calm": {"id": 1, "Loop": "LoopSubitem", "SubItems": [{"Clip": "tone"}]},
                "merry": {"id": 2, "Loop": "LoopSubitem", "SubItems": [{"Clip": "tone"}]}}}})");
        SceneObject::Create("ear").Add<SoundListener>();
        SceneObject::Create("sound").Add<SoundManager>();
    }
    // The body runs before the members are destroyed, so PlayerPrefs lets go of the store while it
    // still exists.
    ~LessonSounds() override { PlayerPrefs::Use(nullptr); }

    static std::string Playing() {
        std::string names;
        for (const Ref<AudioObject>& sound : Sound::GetPlayingSoundObjects()) {
            // Music that is being replaced may still be fading out, so it is left out and only its
            // successor is named. Each name ends in a space, which is why the expected texts do
            // too.
            if (!sound->isFadingOutOrScheduled()) names += sound->audioID->Name() + " ";
        }
        return names;
    }

    // The order of these members matters: the store is built from the path of the folder, so the
    // folder has to come first, and it is destroyed after the store.
    SoundDevice device{SoundDevice::Kind::None};
    TemporaryFolder preferences;
    PreferenceStore store{preferences.path};
    TestLessons town;
};

TEST_F(LessonSounds, FollowTheStages) {
    struct Case {
        const char *type, *fields, *playing;
    };
    // The cases build on each other. An empty musicName brings "calm" back after "merry", and the
    // fourth case mutes effects, so the bell of the fifth stays silent until the sixth runs the
    // effect stage without MuteSFX.
    const Case cases[] = {{"TutorialActionChangeMusic", R"("musicName": "merry")", "merry "},
                          {"TutorialActionChangeMusic", "", "calm "},
                          {"TutorialActionPlaySound", R"("SoundName": "bell")", "calm bell "},
                          {"TutorialActionSFX", R"("MuteSFX": true, "Sound": "bell")", "calm "},
                          {"TutorialActionPlaySound", R"("SoundName": "bell")", "calm "},
                          {"TutorialActionSFX", R"("Sound": "bell")", "calm bell "}};
    for (const Case& c : cases) {
        SCOPED_TRACE(fmt::format("{} {}", c.type, c.fields));
        EXPECT_TRUE(town.IsThrough(town.Play(c.type, c.fields)));
        EXPECT_EQ(Playing(), c.playing);
        // Lets the bell end before the next case, while the looping music plays on and is still
        // expected there.
        town.RunFor(3);
    }
}

TEST_F(LessonSounds, StayOffIfThePlayerSwitchedThemOff) {
    SoundManager::ToggleSound(false);
    SoundManager::ToggleMusic(false);
    town.Play({town.Do("TutorialActionSFX", R"("Sound": "bell")"),
               town.Do("TutorialActionChangeMusic", R"("musicName": "merry")")});
    EXPECT_EQ(Playing(), "");
}

}  // namespace
}  // namespace Tolvar::SDK
