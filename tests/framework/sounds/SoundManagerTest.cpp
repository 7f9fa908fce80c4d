/*
 * Checks how the sound manager handles its switches, muting, background music, window music and
 * taps. A small database gives it one effect and two pieces of music, of which "calm" starts by
 * itself. The tests call the manager, let game time pass and then look at the playing objects and
 * the volumes of their categories. The waits are chosen around the fade times, so a change of
 * those times can upset the expectations.
 */
#include "sounds/SoundManager.h"

#include "core/data/PlayerPrefs.h"
#include "engine/store/PreferenceStore.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "gui/windows/GUIManager.h"
#include "presentation/sound/TestSounds.h"
#include "sounds/SoundEventHandler.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {
namespace {

class SoundManagerTest : public testing::Test {
protected:
    SoundManagerTest() {
        // The preferences point to a member of the fixture. The destructor resets them in its
        // body, which runs before the store is destroyed.
        PlayerPrefs::Use(&store);
        game.Write(R"("tap": {"id": 0, "MinTimeBetweenPlayCalls": 0, "SubItems": [{"Clip": "a", "FadeOut": 0.1}]})",
                   R"("calm": {"id": 1, "Loop": "LoopSubitem", "SubItems": [{"Clip": "b", "FadeOut": 0.25}]},
                      "merry": {"id": 2, "Loop": "LoopSequence", "SubItems": [{"Clip": "c"}]})");
    }
    ~SoundManagerTest() override { PlayerPrefs::Use(nullptr); }

    static void Begin() { SceneObject::Create("sound").Add<SoundManager>(); }
    /// What plays and doesn't fade out, by its clip.
    static std::string Music() {
        std::string music;
        for (const Ref<AudioObject>& object : SoundManager::GetCurrentMusic()) {
            // During a crossfade the old piece is still among the current music, so objects that
            // fade out are left out here.
            if (!object->isFadingOutOrScheduled()) music += ClipOf(object);
        }
        return music;
    }

    TestSounds game;
    // The path comes from game, so this member has to be declared after it.
    PreferenceStore store{game.content.folder / "store"};
};

TEST_F(SoundManagerTest, KeepsTheSwitches) {
    Begin();
    EXPECT_TRUE(SoundManager::sfx() && SoundManager::music());
    EXPECT_EQ(PlayerPrefs::GetInt("SFX"), 1);
    EXPECT_EQ(PlayerPrefs::GetInt("Music"), 1);
    EXPECT_EQ(Music(), "b");

    SoundManager::ToggleSound(false);
    SoundManager::ToggleMusic(false);
    EXPECT_EQ(Music(), "");
    // The fade-out of "calm" takes 0.25 seconds: after 0.2 it still plays, after 0.4 it is gone.
    game.Wait(0.2);
    EXPECT_EQ(SoundManager::GetCurrentMusic().size(), 1) << "it still fades out";
    game.Wait(0.2);
    EXPECT_EQ(SoundManager::GetCurrentMusic().size(), 0) << "its own fade-out is over";
    // The category follows later: 0.9 seconds after the switch it is still at full volume, after
    // 1.1 it is silent.
    game.Wait(0.5);
    EXPECT_EQ(Sound::GetCategoryVolume("Music"), 1);
    game.Wait(0.2);
    EXPECT_EQ(Sound::GetCategoryVolume("Music"), 0);

    // A new manager has to find both switches off in the stored preferences.
    SoundManager::instance->GetObject().DestroyNow();
    Begin();
    EXPECT_FALSE(SoundManager::sfx() || SoundManager::music());
    EXPECT_FALSE(Sound::Play("tap"));
    // With the music off, the change is neither played nor remembered: "calm" plays once the
    // switch is on again.
    SoundManager::ChangeMusic("merry");
    EXPECT_EQ(Music(), "");

    // Switching off leaves a delayed muting behind. Switching on again has to cancel it, or the
    // category would fall silent during the two seconds.
    SoundManager::ToggleMusic(true);
    SoundManager::ToggleMusic(false);
    SoundManager::ToggleMusic(true);
    game.Wait(2);
    EXPECT_EQ(Music(), "b");
    EXPECT_EQ(Sound::GetCategoryVolume("Music"), 1);
}

TEST_F(SoundManagerTest, MutesForAWhile) {
    Begin();
    SoundManager::UnMuteAll();
    EXPECT_EQ(Music(), "b") << "no second time";
    SoundManager::MuteAll();
    // Mutes aren't counted: after two of them a single UnMuteAll brings the sound back.
    SoundManager::MuteAll();
    EXPECT_EQ(Sound::GetCategoryVolume("SFX") + Sound::GetCategoryVolume("Music"), 0);
    game.Wait(1);
    SoundManager::UnMuteAll();
    EXPECT_EQ(Sound::GetCategoryVolume("SFX") + Sound::GetCategoryVolume("Music"), 2);
    EXPECT_EQ(Music(), "b");

    SoundManager::ToggleSound(false);
    // Lifting a mute doesn't overrule the player's switch, so the effects stay silent.
    SoundManager::ForceMute(false);
    EXPECT_EQ(Sound::GetCategoryVolume("SFX"), 0);
}

TEST_F(SoundManagerTest, ChangesMusicInACrossfade) {
    Begin();
    game.Wait(1);
    const Ref<AudioObject> calm = SoundManager::GetCurrentMusic()[0];
    SoundManager::ChangeMusic("calm");
    EXPECT_EQ(calm->volumeTotal(), 1) << "it plays already";
    SoundManager::ChangeMusic("merry");
    EXPECT_EQ(Music(), "c");
    // Half the volume is left after 0.25 seconds, so the crossfade takes about twice that. The
    // record's own fade-out of 0.25 would be over by now.
    game.Wait(0.25);
    EXPECT_NEAR(calm->volumeTotal(), 0.5f, 0.05);
    // Without a name the manager returns to its usual music. The same object is faded in again
    // from half volume and isn't started a second time.
    SoundManager::ChangeMusic();
    EXPECT_NEAR(calm->volumeTotal(), 0.5f, 0.05) << "called back from where it was";
    EXPECT_EQ(Music(), "b");
    game.Wait(3);
    // "merry" loops as a sequence and could start its next item after fading out; the three
    // seconds leave time for that to show.
    EXPECT_EQ(SoundManager::GetCurrentMusic().size(), 1) << "no sequence goes on unheard";
    EXPECT_EQ(calm->volumeTotal(), 1);
}

TEST_F(SoundManagerTest, WindowsHaveMusicOfTheirOwn) {
    struct Fair : WindowBase {
        static void Describe(TypeBuilder<Fair>& type) { type.Name("Fair").Base<WindowBase>(); }
    };
    struct NightFair final : Fair {
        static void Describe(TypeBuilder<NightFair>& type) { type.Name("NightFair").Base<Fair>(); }
    };
    Type::Register<Fair>();
    Begin();
    FieldContext context;
    const Value fields = Json::Read(R"({"windowsMusic": [{"WindowType": "Fair", "soundID": "merry"}]})");
    ReadFields(*SoundManager::instance, *fields.Map(), context);
    WindowBase& fair = SceneObject::Create("fair").Add<Fair>();
    WindowBase& nightFair = SceneObject::Create("night fair").Add<NightFair>();
    // The music belongs to the exact window type: a window derived from it doesn't change what
    // plays.
    nightFair.Open();
    EXPECT_EQ(Music(), "b");
    fair.Open();
    EXPECT_EQ(Music(), "c");
    fair.Close();
    EXPECT_EQ(Music(), "b");
}

TEST_F(SoundManagerTest, AnswersTapsOnObjectsOfTheMap) {
    Begin();
    FieldContext context;
    ReadFields(*SoundManager::instance, *Json::Read(R"({"touch": "tap"})").Map(), context);
    SceneObject& tree = SceneObject::Create("tree");
    // A tap needs both an object and permission to be heard, and each of these two lacks one.
    Map::OnClick.Raise(nullptr, true);
    Map::OnClick.Raise(&tree, false);
    EXPECT_EQ(Sound::GetPlayingSoundObjects("tap").size(), 0) << "the ground, and a tap that a lesson forbids";
    Map::OnClick.Raise(&tree, true);
    EXPECT_EQ(Sound::GetPlayingSoundObjects("tap").size(), 1);
}

TEST_F(SoundManagerTest, LetsButtonsBeHeard) {
    Begin();
    SceneObject& button = SceneObject::Create("button");
    SoundEventHandler& handler = button.Add<SoundEventHandler>();
    const auto tap = [&] {
        handler.playSound("tap");
        return Sound::GetPlayingSoundObjects("tap");
    };
    const Ref<AudioObject> first = tap()[0];
    // The second tap starts a new sound and lets the first fade out, so both exist for a moment.
    // The fade takes 0.1 seconds, which the next wait outlasts.
    EXPECT_EQ(tap().size(), 2);
    EXPECT_TRUE(first->isFadingOut());
    game.Wait(0.2);
    EXPECT_FALSE(first);
    // With effects off no new sound starts, and in that case the handler doesn't cut off its last
    // one either. It has to be stopped explicitly.
    SoundManager::ToggleSound(false);
    EXPECT_EQ(tap().size(), 1) << "nothing new, and the old one goes on";
    handler.stopSound(0);
    game.Wait(0.2);
    EXPECT_EQ(Sound::GetPlayingSoundObjects("tap").size(), 0);
}

}  // namespace
}  // namespace Tolvar::SDK
