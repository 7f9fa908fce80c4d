/*
 * Checks that a launch under a newer game version keeps the old profile as a snapshot, how many
 * snapshots last, and that damaged entries are dropped. Start() plays one launch: load a profile,
 * then save it. Later launches are fed from StoreInMemory::stored, so their order matters.
 */
#include "player/profile/SaveVault.h"

#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {
namespace {

class SaveVaultTest : public testing::Test {
protected:
    SaveVaultTest() {
        Files::Write(folder / "DataManager.json", R"({"type": "DataManager", "allAssets": ["General"]})");
        Files::Write(folder / "General.json", R"({"type": "General", "zipPassword": "secret"})");
        Assets::SetFolders(folder.path);
    }

    /// Starts version `version` of the game on a profile.
    void Start(const char* version, ProfileDictionary profile) {
        const DeviceStandIn device{{.version = version}};
        test.Get().Unload();
        test.Load(std::move(profile));
        test.Save();
    }

    TemporaryFolder folder;
    TestPlayer test;
    const SaveVault& vault = SceneObject::Create("vault").Add<SaveVault>();
};

TEST_F(SaveVaultTest, KeepsTheNewestSnapshotsWithoutNestingThem) {
    // The stored profile already holds a vault. The snapshot leaves out "save_vault" but keeps
    // "other"; otherwise each snapshot would carry the earlier ones inside it.
    Start("1.1", {{"ver", "1.0"}, {"lvl", "7"}, {"cdt", R"({"save_vault":[1],"other":2})"}});
    ASSERT_EQ(vault.Snapshots().size(), 1u);
    EXPECT_THAT(vault.Snapshots()[0].ToString(), testing::StartsWith("1.0 => 1.1: "));
    const ProfileDictionary snapshot = PlayerProfile::DecodeProfile(vault.Snapshots()[0].data);
    EXPECT_EQ(snapshot.at("lvl"), "7");
    EXPECT_EQ(snapshot.at("cdt"), R"({"other":2})");

    for (const char* version : {"1.2", "1.3", "1.4"}) Start(version, StoreInMemory::stored);
    EXPECT_EQ(vault.Snapshots().size(), 4u);
    // Starting 1.4 again adds nothing and trims the four to three: the one from 1.0 goes, so the
    // first is now from 1.1.
    Start("1.4", StoreInMemory::stored);
    ASSERT_EQ(vault.Snapshots().size(), 3u);
    EXPECT_EQ(vault.Snapshots()[0].gameVersion, GameVersion(1, 1));

    test.Load({});
    EXPECT_THAT(vault.Snapshots(), testing::IsEmpty());
}

TEST_F(SaveVaultTest, SkipsDamagedSnapshots) {
    ProfileDictionary saved = test.Save();
    // Only the last entry counts: 5 is no object, the second lacks "nv", and "x" is no version.
    saved["cdt"] = R"({"save_vault": [5, {"lv": "1.0"}, {"lv": "x", "nv": "1.1"}, {"lv": "1.0", "nv": "1.1"}]})";
    test.Load(saved);
    EXPECT_EQ(vault.Snapshots().size(), 1u);
}

}  // namespace
}  // namespace Tolvar::SDK
