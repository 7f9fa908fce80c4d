/*
 * Checks the order of events in a scene change and what the player keeps through it: travel, the
 * choice of the first scene, the return to the main scene after a failure, and the conversion of
 * older saves scene by scene. Event handlers and a slow awaiter write words into one shared
 * journal, which tests take and compare as text. Begin() stores a profile, builds the game scene
 * with its manager and steps until the first load is done. A later Load() only starts a change, so
 * Finish() must run before its results are read.
 */
#include "player/scenes/PlayerSceneManager.h"

#include "core/config/SceneData.h"
#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {
namespace {

using LoadingPhase = PlayerSceneManager::LoadingPhase;

// The string is never deleted, so it stays valid for handlers however late they run.
std::string& Journal() {
    static auto* journal = new std::string;
    return *journal;
}
// Leaves the journal empty, so the next comparison sees only what was written since.
std::string TakeJournal() { return std::exchange(Journal(), {}); }

// Waits before it writes, so the words come in the expected order only if the manager waits for
// each routine. The text is taken by value because the coroutine outlives the temporary it is
// called with.
Routine<> Note(std::string what) {
    co_await Seconds(0.1);
    Journal() += what + ' ';
}

/// Delays a scene change at each of the three points, and records them.
class SlowAwaiter final : public PlayerSceneManager::Awaiter {
public:
    static void Describe(TypeBuilder<SlowAwaiter>& type) {
        type.Name("SlowAwaiter").Base<PlayerSceneManager::Awaiter>();
    }
    RoutineRef<> BeforeSceneLoad() override { return Delay::Coroutine(Note("before-scene")); }
    RoutineRef<> BeforeProfileLoad() override { return Delay::Coroutine(Note("before-profile")); }
    RoutineRef<> AfterProfileLoad() override { return Delay::Coroutine(Note("after-profile")); }
};

class PlayerSceneManagerTest : public testing::Test {
protected:
    PlayerSceneManagerTest() {
        // Begin() names the awaiter by its type name in JSON, so the type must be known before
        // that.
        Type::Register<SlowAwaiter>();
        Assets::SetFolders(folder.path);
        Files::MakeFolder(folder / "scenes");
        for (const std::string name : {"town", "island"}) {
            // Each scene's key equals its file name, so SceneData::GetKey() tells which scene was
            // really loaded.
            Files::Write(folder / ("scenes/" + name + ".json"),
                         R"({"object": {"children": [{"components": [{"type": "Tolvar.SDK.SceneData", "key": ")" +
                             name + R"("}]}]}})");
        }
        // The journal is shared by all tests in the process, so words left by an earlier one are
        // dropped.
        TakeJournal();
    }

    /// The game scene with its manager, and the profile as it was stored.
    void Begin(ProfileDictionary stored, bool rememberLastRoom = true) {
        test.Get().Unload();
        StoreInMemory::stored = std::move(stored);
        Scenes::Create("game");
        SceneObject& object = SceneObject::Create("travel");
        // The object stays inactive until its fields are read, so the manager can't start without
        // its scenes and awaiters.
        object.SetActive(false);
        FieldContext context;
        ReadFields(object.Add<PlayerSceneManager>(),
                   *Json::Read(R"({"scenes": [{"Name": "town"}, {"Name": "island"}],
                                   "awaiters": [{"type": "SlowAwaiter"}]})")
                        .Map(),
                   context);
        ReadFields(*object.Find<PlayerSceneManager>(), {{"rememberLastRoom", rememberLastRoom}}, context);
        object.SetActive(true);
        // The handlers are in place before the first step, in time for the first load. That load
        // writes "begin:town ", a travel to the island "begin:island:change ". The empty routine
        // gives the manager nothing to wait for.
        PlayerSceneManager::OnLoadBegin.Add(&object, [](const std::string& scene, bool isChanging) {
            Journal() += "begin:" + scene + (isChanging ? ":change " : " ");
            return RoutineRef<>();
        });
        // A "?" would show that the manager still counts as loading when the end is announced. The
        // expected journals have none.
        PlayerSceneManager::OnLoadEnd.Add(&object, [](const std::string& scene) {
            Journal() += "end:" + scene + (PlayerSceneManager::IsLoading() ? "?" : "");
        });
        test.Step();
        Finish();
    }
    void Finish() {
        while (PlayerSceneManager::IsLoading()) test.Step();
        EXPECT_EQ(PlayerSceneManager::Phase(), LoadingPhase::Loaded);
        EXPECT_TRUE(test.Get().Loaded());
    }

    TemporaryFolder folder;
    TestPlayer test;
};

TEST_F(PlayerSceneManagerTest, ATravelReadsTheProfileAnewInTheOtherScene) {
    Begin({});
    EXPECT_EQ(TakeJournal(), "begin:town before-scene before-profile after-profile end:town");
    EXPECT_EQ(SceneData::GetKey(), "town");
    EXPECT_TRUE(PlayerSceneManager::IsMainScene());
    // The level is not saved by hand here, yet it must still be 7 after the travel.
    test.Get().SetLevel(7);

    const RoutineRef<> travel = PlayerSceneManager::Load("island");
    // A request during a running change returns the routine of that change, and its own scene is
    // ignored: the player still arrives on the island.
    EXPECT_EQ(PlayerSceneManager::Load("town"), travel);
    Finish();
    EXPECT_EQ(TakeJournal(), "begin:island:change before-scene before-profile after-profile end:island");
    EXPECT_EQ(SceneData::GetKey(), "island");
    // The game scene and the island remain; the town is gone.
    EXPECT_EQ(Scenes::All().size(), 2u);
    EXPECT_EQ(Scenes::Active(), PlayerSceneManager::ActiveScene());
    EXPECT_EQ(PlayerSceneManager::PreviousScene(), "town");
    EXPECT_FALSE(PlayerSceneManager::IsMainScene());
    EXPECT_EQ(test.Get().Level(), 7);
    EXPECT_EQ(test.Save().at("last_scn"), "island");

    test.Get().SetLevel(8);
    // The scene in the profile wins over the argument: "last_scn" is the island, so the island is
    // loaded and not the town.
    PlayerSceneManager::Load("town", {.useSceneFromProfile = true});
    Finish();
    EXPECT_EQ(SceneData::GetKey(), "island");
    EXPECT_EQ(test.Get().Level(), 8);
}

TEST_F(PlayerSceneManagerTest, BeginsWhereTheProfileWasPlayedLast) {
    struct Case {
        const char* stored;
        bool rememberLastRoom;
        const char* scene;
    };
    // A remembered island is loaded, unless remembering is off. "sunk" is not among the manager's
    // scenes, so the first one, the town, takes its place.
    for (const Case& c : {Case{"island", true, "island"}, Case{"island", false, "town"}, Case{"sunk", true, "town"}}) {
        SCOPED_TRACE(c.stored);
        Begin({{"last_scn", c.stored}, {"ver", "1.5"}, {"lvl", "3"}}, c.rememberLastRoom);
        EXPECT_EQ(SceneData::GetKey(), c.scene);
        EXPECT_EQ(test.Get().Level(), 3);
        // Iterates over a copy, since unloading changes the list of scenes.
        for (Scene* scene : std::vector(Scenes::All().begin(), Scenes::All().end())) Scenes::Unload(*scene);
        test.Step();
    }
}

TEST_F(PlayerSceneManagerTest, ReturnsToTheMainSceneIfAnotherFailsToLoad) {
    // The island is still listed in the manager but its file is gone, so the failure comes while
    // loading and not when the scene is chosen.
    std::filesystem::remove(folder / "scenes/island.json");
    Begin({{"last_scn", "island"}, {"ver", "1.5"}, {"lvl", "3"}});
    EXPECT_THAT(test.TakeLog(), testing::HasSubstr("island failed to load"));
    EXPECT_EQ(SceneData::GetKey(), "town");

    // Now the same failure during a travel: the player ends in the town with the level intact, and
    // the town is what gets saved.
    PlayerSceneManager::Load("island");
    Finish();
    EXPECT_THAT(test.TakeLog(), testing::HasSubstr("island failed to load"));
    EXPECT_THAT(TakeJournal(), testing::EndsWith("end:town"));
    EXPECT_EQ(SceneData::GetKey(), "town");
    EXPECT_EQ(test.Get().Level(), 3);
    EXPECT_EQ(test.Save().at("last_scn"), "town");
}

TEST_F(PlayerSceneManagerTest, TakesAProfileFromElsewhere) {
    Begin({});
    TakeJournal();
    // The given profile replaces the current one. Its scene is unknown, so the town is loaded
    // again, and as the player is already there the journal has no ":change".
    PlayerSceneManager::Load(ProfileDictionary{{"last_scn", "sunk"}, {"ver", "1.5"}, {"lvl", "9"}});
    Finish();
    EXPECT_EQ(TakeJournal(), "begin:town before-scene before-profile after-profile end:town");
    EXPECT_EQ(test.Get().Level(), 9);
}

/// A town and an island that version 1.5 has saved, with a text for each and one for both. The game is now version 1.6,
/// and its converter adds to each text which version wrote it.
class SceneMigrationTest : public PlayerSceneManagerTest {
protected:
    SceneMigrationTest() {
        // Subscribed before Begin(), so that the first load already knows both texts. One belongs
        // to the whole profile, the other to each scene.
        Keep("both", both, PlayerData::Pass::Default);
        Keep("here", here, PlayerData::Pass::Scene);
        Begin({});
        test.Get().SetLevel(9);
        both = "gold";
        here = "hammer";
        Travel("island");
        // The travel has stored "hammer" for the town; the island gets its own text under the same
        // key.
        here = "shell";
        test.Save();
        // The new version applies only from here on, after both scenes were saved, and lasts as
        // long as the fixture.
        update.emplace(ApplicationInfo{.version = "1.6"});
        Player::SerializationConverter.Add(&test.Get(), [this](const Player::SavedSections& saved) { Convert(saved); });
        Player::OnVersionChanged.Add(&test.Get(), [](Player&, GameVersion version) {
            Journal() += SceneData::GetKey() + " of " + version.ToString() + ", ";
        });
    }

    void Keep(const char* key, std::string& text, PlayerData::Pass pass) {
        PlayerData::SerializationSubscribe(key, {&test.Get(), [&text](Player&) { return Value(text); }},
                                           {&test.Get(), [&text](Player&, const Value& saved) { text = saved.Text(); }},
                                           pass);
    }
    // Adds the version to each text, so a second conversion would show as a second " of ...". A
    // part that is not being converted is null: on reaching the island "shell" becomes "shell of
    // 1.5" while "both" is left alone.
    void Convert(const Player::SavedSections& saved) const {
        // The event is also raised for other components, whose data must stay untouched.
        if (&saved.component != PlayerData::Current().Get()) return;
        if (isBroken) throw std::runtime_error("broken converter");
        const std::string version = " of " + saved.component.GetPlayer()->VersionLoaded().ToString();
        if (saved.global) saved.global->Set("both", JSONHelper::Get<std::string>(saved.global, "both") + version);
        if (saved.scene) saved.scene->Set("here", JSONHelper::Get<std::string>(saved.scene, "here") + version);
    }
    void Travel(const char* scene) {
        PlayerSceneManager::Load(scene);
        Finish();
        TakeJournal();
    }
    // Unloading the player makes the next load read the stored profile, as a new start in the main
    // scene would.
    void Restart() {
        test.Get().Unload();
        TakeJournal();
        PlayerSceneManager::Load("town");
        Finish();
    }

    std::optional<DeviceStandIn> update;
    std::string both, here;
    bool isBroken = false;
};

TEST_F(SceneMigrationTest, EachSceneIsMigratedOnceWhenThePlayerComesThere) {
    // The second round starts from converted data: the texts are the same, with no version added
    // twice, and no version change is announced.
    for (const bool isFirst : {true, false}) {
        Restart();
        EXPECT_EQ(both + ", " + here, "gold of 1.5, hammer of 1.5");
        EXPECT_EQ(TakeJournal().find("town of 1.5") != std::string::npos, isFirst);
        PlayerSceneManager::Load("island");
        Finish();
        EXPECT_EQ(both + ", " + here, "gold of 1.5, shell of 1.5");
        EXPECT_EQ(TakeJournal().find("island of 1.5") != std::string::npos, isFirst);
        EXPECT_EQ(test.Save().at("vers"), "");
    }
}

TEST_F(SceneMigrationTest, WhatCouldNotBeConvertedWaitsForTheNextStartInTheMainScene) {
    test.AllowErrors("The save is damaged");
    isBroken = true;
    Restart();
    // Texts that could not be converted arrive empty, not in their old form.
    EXPECT_EQ(both + here, "");
    both = here = "lost";
    isBroken = false;
    Travel("island");
    EXPECT_EQ(both + here, "") << "converters of what the scenes share stand in the main scene";
    // Saving "lost" must not overwrite the unconverted originals: the next start in the town still
    // finds "gold" and "hammer", and the island "shell".
    both = here = "lost";
    test.Save();
    Restart();
    EXPECT_EQ(both + ", " + here, "gold of 1.5, hammer of 1.5");
    Travel("island");
    EXPECT_EQ(both + ", " + here, "gold of 1.5, shell of 1.5");
}

}  // namespace
}  // namespace Tolvar::SDK
