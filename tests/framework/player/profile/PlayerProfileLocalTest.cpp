/*
 * Checks the local copies of a profile, from data_0, the newest, to data_2. A load takes the best
 * copy and sets unreadable ones aside in files of their own. The copies move on once the player
 * has started with what was loaded, so the tests call Load and then StartPlaying. Put stores
 * copies that are damaged in a chosen way, and Restart opens the files again as a new run would.
 * The last test kills real processes while they save.
 */
#include "player/profile/PlayerProfileLocal.h"

#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>

#include "core/data/PlayerPrefs.h"
#include "core/data/StringUtils.h"
#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/store/PreferenceStore.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {
namespace {

class PlayerProfileLocalTest : public testing::Test {
protected:
    PlayerProfileLocalTest() {
        Files::Write(folder / "DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["General"]})");
        // Put has to use the same password, or its intact copies would count as locked.
        Files::Write(folder / "General.json", R"({"type": "Tolvar.SDK.General", "zipPassword": "secret"})");
        Assets::SetFolders(folder.path);
        Restart();
    }
    // PlayerPrefs points to the store in the member "files", so it has to let go before the
    // members are destroyed.
    ~PlayerProfileLocalTest() override { PlayerPrefs::Use(nullptr); }

    void Restart() {
        files = std::make_unique<PreferenceStore>(folder / "store");
        // The assignment above has destroyed the previous store, so PlayerPrefs has to get the new
        // one before PlayerProfileLocal works with it.
        PlayerPrefs::Use(files.get());
        store = MakeOwned<PlayerProfileLocal>();
        store->Init(player.Get());
    }

    /// Stores a profile under `key`. `what` is its version and how it is damaged, as in "3 cut"; "empty" stores an
    /// empty string, and "" nothing.
    static void Put(std::string_view key, const std::string& what) {
        if (what.empty()) return;
        ProfileDictionary profile = {
            {"a", std::string(300, 'x')}, {"lvl", "5"}, {"version", what.substr(0, 1)}, {"z", "last"}};
        // Begins like JSON but is a plain text, which must not count as damage. The unclosed list
        // in "zone" does.
        profile["nick"] = "{Ann";
        profile["zone"] = what.ends_with("unparsable") ? R"({"e":[1)" : R"({"e":[1]})";
        const std::string password = PlayerProfile::GetPassword(what.ends_with("locked") ? "other" : "secret");
        std::string text = what == "empty" ? "" : PlayerProfile::EncodeProfile(profile, password);
        // What is left of a third is reported as Damaged, of an eighth as Lost. "3 cut early"
        // doesn't end with "cut", so it is shortened once and not twice.
        if (what.ends_with("cut")) text.resize(text.size() / 3);
        if (what.ends_with("cut early")) text.resize(text.size() / 8);
        if (what.ends_with("damaged")) text.replace(60, 8, "AAAAAAAA");
        if (what.ends_with("renamed")) {
            // The names of the entries are readable in the decoded archive. Flipping one bit turns
            // the z, 0x7A, into a j, 0x6A, so "zone" becomes "jone" while the length stays the
            // same.
            std::string archive = StringUtils::Decode(text);
            archive[archive.find("zone")] ^= 0x10;
            text = StringUtils::Encode(archive);
        }
        PlayerPrefs::SetString(key, text);
    }
    // Reads one copy directly, without the store's way of falling back to another.
    static std::string Version(std::string_view key) {
        return PlayerProfile::DecodeProfile(PlayerPrefs::GetString(key))["version"];
    }

    std::string Load() {
        // The result is there without a step, because the local load doesn't wait for a frame. A
        // profile without a version gives an empty string.
        ProfileDictionary profile = *Delay::Coroutine(store->Load()).Result();
        return profile["version"];
    }
    void StartPlaying() {
        player.Get().Unload();
        player.Reload();
    }
    size_t KeptAside() {
        // The count looks at files, so what is still in memory has to be written first.
        PlayerPrefs::Save();
        size_t count = 0;
        for (const std::string& file : Files::List(folder / "store")) count += file.starts_with("data_unreadable");
        return count;
    }

    TestPlayer player;
    // On Linux this folder is kept in memory, so the many writes are fast, and its files still
    // outlast a killed process.
    TemporaryFolder folder{"/dev/shm"};
    // Declared after the folder, so it is destroyed first.
    std::unique_ptr<PreferenceStore> files;
    Owned<PlayerProfileLocal> store;
};

}  // namespace

TEST_F(PlayerProfileLocalTest, FindsTheBestCopy) {
    struct Case {
        const char *copy0, *copy1, *copy2, *version;
        std::vector<int> failed;
        size_t keptAside;
    };
    // If all copies are missing or empty, that is a new player and no failure. A gap before a good
    // copy is one: with only copy 2, copies 0 and 1 are logged, but there is nothing to keep
    // aside. If no copy is whole, the best remains are used: "3 unparsable" still gives version 3,
    // but "2 cut" is preferred to "3 damaged".
    for (const Case& c :
         {Case{"", "", "", "", {}, 0}, Case{"empty", "empty", "empty", "", {}, 0}, Case{"3", "2", "1", "3", {}, 0},
          Case{"3 damaged", "2", "1", "2", {0}, 1}, Case{"3 renamed", "2", "1", "2", {0}, 1},
          Case{"3 unparsable", "2", "1", "2", {0}, 1}, Case{"3 unparsable", "", "", "3", {0, 1, 2}, 1},
          Case{"", "", "1", "1", {0, 1}, 0}, Case{"3 cut", "2 locked", "1", "1", {0, 1}, 2},
          Case{"3 damaged", "2 cut", "1 locked", "2", {0, 1, 2}, 3},
          Case{"3 locked", "2 locked", "empty", "", {0, 1, 2}, 2}}) {
        SCOPED_TRACE(fmt::format("{}, {}, {}", c.copy0, c.copy1, c.copy2));
        PlayerPrefs::DeleteAll();
        Put("data_0", c.copy0);
        Put("data_1", c.copy1);
        Put("data_2", c.copy2);
        player.TakeLog();
        // The second load has to find the same version and must not keep anything aside again. The
        // log is compared for the first one only.
        for (int start = 0; start < 2; start++) {
            EXPECT_EQ(Load(), c.version);
            EXPECT_EQ(KeptAside(), c.keptAside);
            const std::string log = player.TakeLog();
            for (const int copy : {0, 1, 2}) {
                const bool isLogged = log.find(fmt::format("Failed to load Profile #{}", copy)) != std::string::npos;
                if (start == 0) EXPECT_EQ(isLogged, std::ranges::count(c.failed, copy) == 1) << copy;
            }
        }
    }
}

TEST_F(PlayerProfileLocalTest, ThePlayerIsToldHowMuchOfTheProfileIsMissing) {
    std::vector<Player::Problem> problems;
    Player::OnProblem.Add(&player.Get(), [&](Player::Problem problem) { problems.push_back(problem); });
    for (const auto& [copy, problem] :
         {std::pair{"3 cut", Player::Problem::Damaged}, {"3 cut early", Player::Problem::Lost}}) {
        PlayerPrefs::DeleteAll();
        Put("data_0", copy);
        Load();
        EXPECT_FALSE(store->IsWhole());
        StartPlaying();
        EXPECT_THAT(std::exchange(problems, {}), testing::ElementsAre(problem));
        player.TakeLog();
    }
}

TEST_F(PlayerProfileLocalTest, BackupsComeFromGoodCopiesOnly) {
    Put("data_0", "3 damaged");
    Put("data_1", "2 locked");
    Put("data_2", "1");
    PlayerPrefs::Save();
    // Only data_2 is good. If a start moved the bad copies along, they would push it out, which
    // four starts are enough to show.
    for (int start = 0; start < 4; start++) {  // each run ends before its first save
        EXPECT_EQ(Load(), "1");
        StartPlaying();
        PlayerPrefs::Save();
        Restart();
    }
    player.TakeLog();
}

TEST_F(PlayerProfileLocalTest, ABackupReplacesTheNewerCopiesOnceItIsPlayed) {
    int outdated = 0;
    Player::OnProblem.Add(&player.Get(), [&] { ++outdated; });
    const auto loadBackup = [this] { return (*Delay::Coroutine(store->LoadBackup()).Result())["version"]; };
    Put("data_0", "3");
    Put("data_1", "2");
    EXPECT_EQ(Load(), "3");
    EXPECT_EQ(loadBackup(), "2");
    EXPECT_EQ(Version("data_0"), "3");
    // Each call goes one copy further back, and an empty profile says that none is left. The
    // stored copies don't change until play starts.
    EXPECT_EQ(loadBackup(), "");
    StartPlaying();
    EXPECT_EQ(Version("data_0") + Version("data_1"), "33") << "nothing could be loaded, so the newest stays";
    EXPECT_EQ(outdated, 0);

    Put("data_1", "2");
    EXPECT_EQ(Load(), "3");
    EXPECT_EQ(loadBackup(), "2");
    StartPlaying();
    // Once the backup is played it becomes the newest copy, and one problem is reported.
    EXPECT_EQ(Version("data_0"), "2");
    EXPECT_EQ(outdated, 1);
    EXPECT_EQ(KeptAside(), 2u);
    player.TakeLog();
}

TEST_F(PlayerProfileLocalTest, KeepsADamagedProfileAsideOnce) {
    for (const char* version : {"1", "2", "3"}) {  // the damaged section stays in the profile while the game goes on
        for (const char* copy : {"data_0", "data_1", "data_2"}) Put(copy, version + std::string(" unparsable"));
        EXPECT_EQ(Load(), version);
    }
    EXPECT_EQ(KeptAside(), 1u);
    // Removes what was kept aside as well; otherwise the next count would be 2.
    PlayerPrefs::DeleteAll();
    // The text of the damage decides, not the content: two versions with the same text give one
    // file.
    for (const char* version : {"1", "2"}) store->KeepAside({{"version", version}}, "the same damage");
    EXPECT_EQ(KeptAside(), 1u);
    store->KeepAside({{"version", "3"}}, "other damage");
    EXPECT_EQ(KeptAside(), 2u);
    player.TakeLog();
}

TEST_F(PlayerProfileLocalTest, RotatesAfterLoads) {
    EXPECT_FALSE(PlayerProfileLocal::GotSaves());
    for (const char* version : {"1", "2", "3"}) {
        store->Save({{"version", version}});
        EXPECT_EQ(Load(), version);  // while it is being written
        StartPlaying();
    }
    // The copies move once per load and not with each save. Saving 4 and 5 in one run leaves 5, 3
    // and 2: the 5 overwrites the 4, so many saves can't push out the older copies.
    store->Save({{"version", "4"}});
    store->Save({{"version", "5"}});
    store->FinishSaving();
    Restart();
    EXPECT_TRUE(PlayerProfileLocal::GotSaves());
    EXPECT_EQ(Version("data_0"), "5");
    EXPECT_EQ(Version("data_1"), "3");
    EXPECT_EQ(Version("data_2"), "2");

    store->Save({{"version", "6"}});
    // The 6 may still be on its way to the files and must not come back after this.
    store->Delete();
    Restart();
    EXPECT_EQ(Load(), "");
    // Stays true after the deletion, so it doesn't mean that a copy exists.
    EXPECT_TRUE(PlayerProfileLocal::GotSaves());
    EXPECT_EQ(player.TakeLog(), "");
}

// Kills 200 saves. Eight processes share the work, because each start is slow under the sanitizers.
TEST_F(PlayerProfileLocalTest, DyingInASaveLeavesTheNewProfileOrTheOneBefore) {
    const auto killSaves = [&](int times, unsigned seed) {
        // The seed gives each worker its own folder, letters and delays.
        std::mt19937 random(seed);
        // Random letters hardly compress, which keeps the save from becoming too small to be hit.
        std::string noise(3'000, ' ');
        for (char& letter : noise) letter = static_cast<char>('a' + random() % 26);
        const std::string path = folder / std::to_string(seed);
        double halfWay = 3000;  // microseconds; soon fits the machine
        std::string before;
        for (int death = 1; death <= times; death++) {
            const std::string version = std::to_string(death);
            const pid_t child = _Fork();
            if (child == 0) {
                PreferenceStore own(path);
                PlayerPrefs::Use(&own);
                store->Save({{"a", noise}, {"version", version}, {"z", version}});
                store->FinishSaving();
                // Skips destructors and exit handlers, which would clean up things that the parent
                // still uses, such as the folder.
                _exit(0);
            }
            usleep(std::uniform_int_distribution<useconds_t>(0, useconds_t(2 * halfWay))(random));
            kill(child, SIGKILL);
            // Once the child is gone, nobody writes to the files that are opened next.
            waitpid(child, nullptr, 0);

            PreferenceStore next(path);
            PlayerPrefs::Use(&next);
            ProfileDictionary found = *Delay::Coroutine(store->Load()).Result();
            ASSERT_EQ(player.TakeLog(), "") << "after death " << death;
            // Both entries get the same text in a save, so a difference would reveal a mix of two
            // saves.
            ASSERT_EQ(found["version"], found["z"]);
            // Until a first save has survived, the one before is empty, and finding nothing is
            // right.
            ASSERT_THAT(found["version"], testing::AnyOf(version, before)) << "after death " << death;
            // If the save was finished, the next delays get shorter, otherwise longer. They settle
            // where about half of the kills come too early for the new profile.
            found["version"] == version ? halfWay /= 1.3 : halfWay *= 1.3;
            before = found["version"];
        }
    };
    std::array<pid_t, 8> workers;
    for (size_t i = 0; i < workers.size(); i++) {
        workers[i] = _Fork();
        if (workers[i] == 0) {
            killSaves(25, unsigned(i));
            // A worker's failures stay in its own memory, so the parent learns of them by the exit
            // status, which is 1 then.
            _exit(HasFailure());
        }
    }
    for (const pid_t worker : workers) {
        // If waitpid fails, this stays -1 and doesn't pass for a good end.
        int end = -1;
        waitpid(worker, &end, 0);
        EXPECT_EQ(end, 0) << "see the failures above";
    }
}

}  // namespace Tolvar::SDK
