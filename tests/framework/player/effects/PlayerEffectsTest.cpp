/*
 * Checks how the effects of a player combine, run out, survive a save and switch scene objects.
 * The fixture writes an asset folder with one effect for each way of combining, and notes starts
 * and finishes as +name and -name in one string, so that a test can compare the whole sequence.
 * Effects are added through the current PlayerEffects; values and remaining times are then asked
 * of it or of the effect's data. The clock moves by hand.
 */
#include "player/effects/PlayerEffects.h"

#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "player/effects/EffectObserver.h"
#include "player/TestPlayer.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

/// Effects whose value is their power.
class PlayerEffectsTest : public testing::Test {
protected:
    PlayerEffectsTest() {
        Files::Write(folder / "DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["effects"]})");
        Files::Write(folder / "effects.json", R"({"type": "Tolvar.SDK.EffectDatabase", "records": {
            "queue": {"id": 0, "value": "P", "collisionType": "Queue"},
            "sum": {"id": 1, "value": "P", "collisionType": "SumLevel"},
            "most": {"id": 2, "value": "P * L", "collisionType": "MaxLevel"}}})");
        Assets::SetFolders(folder.path);
        PlayerEffects::OnEffectStart.Add(nullptr, [](const EffectData& data) { Told() += '+' + data.Name(); });
        PlayerEffects::OnEffectFinish.Add(nullptr, [](const EffectData& data) { Told() += '-' + data.Name(); });
        // The string outlives the fixture, so without this a test would also see the events of the
        // one before.
        Told().clear();
    }

    static std::string& Told() {
        static std::string told;
        return told;
    }
    static PlayerEffects& Effects() { return *PlayerEffects::Current(); }
    static const EffectData& Kind(std::string_view name) { return *EffectDatabase::GetEntryByName(name); }
    static double Value(std::string_view name) { return Effects().GetEffectValue(Kind(name)); }
    // Stepping after the clock has moved lets the player act on what has run out, so the
    // expectations see the result.
    void Pass(int64_t seconds) {
        player.PassTime(seconds);
        player.Step(10);
    }

    TestPlayer player;
    TemporaryFolder folder;
};

}  // namespace

TEST_F(PlayerEffectsTest, TheStrongestOfAQueueCounts) {
    Effects().AddTimedEffect(Kind("queue"), 5, 100);
    Effects().AddTimedEffect(Kind("queue"), 3, 20);  // runs, but doesn't count
    Pass(10);
    Effects().AddTimedEffect(Kind("queue"), 8, 50);
    EXPECT_EQ(Value("queue"), 8);
    // The queue's time is the sum of what is left: 100 - 10, 20 - 10 and the new 50.
    EXPECT_EQ(Effects().GetQueueTimeData(Kind("queue")), 90 + 10 + 50);
    Pass(50);
    EXPECT_EQ(Value("queue"), 5);
    // The 5 had 90 seconds left when the 8 joined. It waited while the 8 ran for 50, so all 90 are
    // still to come.
    EXPECT_EQ(Kind("queue").SecondsTill(), 90);
    // Still being active one second earlier pins the end to the second.
    Pass(89);
    EXPECT_TRUE(Kind("queue").IsActive());
    Pass(1);
    EXPECT_FALSE(Kind("queue").IsActive());
    EXPECT_EQ(Told(), "+queue+queue+queue-queue-queue-queue");
}

TEST_F(PlayerEffectsTest, OthersCountTogetherOrByTheLargest) {
    Effects().AddTimedEffect(Kind("sum"), 10, 30);
    Effects().AddPermanentEffect(Kind("sum"), 5);
    Effects().AddTimedEffect(Kind("most"), 2, 30);
    Effects().AddTimedEffect(Kind("most"), 3, 20);
    // The powers of "sum" are added, 10 + 5, while "most" takes the larger of 2 and 3.
    EXPECT_EQ(Value("sum"), 15);
    EXPECT_EQ(Value("most"), 3);
    // The 3 ends first, and the 2 takes over for its last 10 seconds.
    Pass(20);
    EXPECT_EQ(Value("most"), 2);
    Pass(10);
    EXPECT_EQ(Value("most"), 0);
    EXPECT_EQ(Value("sum"), 5);
    EXPECT_TRUE(Kind("sum").IsPermanent());
    // An effect with a negative power doesn't become active.
    Effects().AddTimedEffect(Kind("queue"), -3, 10);
    EXPECT_FALSE(Kind("queue").IsActive());
}

TEST_F(PlayerEffectsTest, AMasterStartsAnewExtendsAndDrops) {
    Effects().AddTimedEffect(Kind("sum"), 1, 50, "offer");
    Pass(40);
    // The same master replaces its effect: the value is 2, not 3, and 50 seconds begin anew
    // instead of joining the 10 that were left.
    Effects().AddTimedEffect(Kind("sum"), 2, 50, "offer");
    EXPECT_EQ(Value("sum"), 2);
    EXPECT_EQ(Kind("sum").SecondsTill(), 50);
    Effects().SyncEffectTimer("offer", Deadline::In(70));
    // The earlier deadline is ignored, so 60 doesn't shorten 70.
    Effects().SyncEffectTimer("offer", Deadline::In(60));
    EXPECT_EQ(Kind("sum").SecondsTill(), 70);
    EXPECT_EQ(Told(), "+sum");

    Effects().DropEffect("unknown");
    Effects().DropEffect("offer");
    // A drop shows after the next steps, not at once. Nearly 70 seconds are left, so the end one
    // second later comes from the drop.
    EXPECT_EQ(Value("sum"), 2);
    Pass(1);
    EXPECT_EQ(Value("sum"), 0);
    EXPECT_EQ(Told(), "+sum-sum");

    Effects().AddPermanentEffect(Kind("sum"), 1, "gift");
    Effects().AddPermanentEffect(Kind("sum"), 1, "gift");
    EXPECT_TRUE(Kind("sum").IsPermanent());
    Effects().DropEffect("gift");
    Pass(5);
    EXPECT_EQ(Value("sum"), 1) << "endless ones stay";
}

TEST_F(PlayerEffectsTest, LastsOverSaves) {
    Effects().AddTimedEffect(Kind("queue"), 2, 100);
    Effects().AddTimedEffect(Kind("queue"), 3, 50);
    Effects().AddTimedEffect(Kind("sum"), 4, 10);
    ProfileDictionary saved = player.Save();
    // The section ends in "]}", so this place, two characters before the end, is right behind the
    // last record.
    saved["ef"].insert(saved["ef"].size() - 2, R"(,{"id":"unknown","p":1,"f":0,"t":5,"bt":5})");
    player.PassTime(20);
    player.Load(saved);
    EXPECT_EQ(Value("queue"), 3);
    EXPECT_EQ(Value("sum"), 0);
    // The 10 seconds of "sum" run out in the 20 between save and load, which is reported once. The
    // queued effects don't start a second time.
    EXPECT_EQ(Told(), "+queue+queue+sum-sum");
    // The 3 has 50 - 20 = 30 seconds left. The 2 still has its full 100, because it waits for the
    // 3.
    Pass(30);
    EXPECT_EQ(Value("queue"), 2);
    EXPECT_EQ(Kind("queue").SecondsTill(), 100);
    EXPECT_THAT(player.Save().at("ef"), testing::HasSubstr("unknown")) << "a later version may know it again";
}

TEST_F(PlayerEffectsTest, ExtremeSavedTimesAreHarmless) {
    player.Load({{"ver", "1.5"}, {"ef", R"({"efl": [{"id": "sum", "p": 1, "f": 9223372036854775807},
        {"id": "sum", "p": 2, "f": 9223372036854775807}, {"id": "most", "p": 1, "f": -9223372036854775807}]})"}});
    EXPECT_EQ(Value("sum"), 3);
    // If the two largest 64-bit times were added and wrapped round, the result would be -2.
    EXPECT_GT(Effects().GetQueueTimeData(Kind("sum")), 0);
}

TEST_F(PlayerEffectsTest, ObserversShowTheirObject) {
    Files::Write(folder / "signs.json", R"({"object": {"children": [
        {"components": [{"type": "Tolvar.SDK.EffectObserver", "bonus": "effects#sum"}]},
        {"components": [{"type": "Tolvar.SDK.EffectObserver", "bonus": "effects#sum", "inverted": true}]}]}})");
    SceneObject& signs = Assets::Get<Template>("signs")->Spawn();
    const auto shown = [&] { return std::pair(signs.Children()[0]->IsActive(), signs.Children()[1]->IsActive()); };
    // Each observer sits on the object that it hides, so it has to go on listening while that
    // object is inactive.
    EXPECT_EQ(shown(), std::pair(false, true));
    Effects().AddTimedEffect(Kind("sum"), 1, 5);
    EXPECT_EQ(shown(), std::pair(true, false));
    Pass(5);
    EXPECT_EQ(shown(), std::pair(false, true));
}

TEST_F(PlayerEffectsTest, ASwitcherIsInItsSecondModeWhileTheEffectLasts) {
    Files::Write(folder / "lamp.json", R"({"object": {"components": [
        {"type": "ModeSwitcher", "key": "modes", "ModeObjects": [{}, {}]},
        {"type": "EffectSwitcher", "bonus": "effects#sum", "swither": "#modes"}]}})");
    const Ref<ModeSwitcher> modes = Assets::Get<Template>("lamp")->Spawn().Find<ModeSwitcher>();
    // An effect other than the one in "bonus" must not move the switcher.
    Effects().AddTimedEffect(Kind("queue"), 1, 50);
    EXPECT_EQ(modes->Mode(), 0);
    Effects().AddTimedEffect(Kind("sum"), 1, 5);
    EXPECT_EQ(modes->Mode(), 1);
    Pass(5);
    EXPECT_EQ(modes->Mode(), 0);
}

}  // namespace Tolvar::SDK
