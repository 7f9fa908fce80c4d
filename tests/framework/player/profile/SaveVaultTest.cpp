#include "player/profile/SaveVault.h"

#include "core/data/PlayerPrefs.h"
#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/store/PreferenceStore.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {
namespace {

class SaveVaultTest : public testing::Test {
protected:
    SaveVaultTest() {
        Files::Write(folder / "DataManager.json", R"({"type": "DataManager", "allAssets": ["General"]})");
        Files::Write(folder / "General.json", R"({"type": "General", "zipPassword": "secret"})");
        Assets::SetFolders(folder.path);
        PlayerPrefs::Use(&preferences);
    }

    ~SaveVaultTest() override { PlayerPrefs::Use(nullptr); }

    TemporaryFolder folder;
    PreferenceStore preferences{folder / "store"};
    TestPlayer test;
    const SaveVault& vault = SceneObject::Create("vault").Add<SaveVault>();
};

TEST_F(SaveVaultTest, KeepsTheNewestSnapshotsWithoutNestingThem) {
    const ProfileDictionary old{{"lvl", "7"}, {"cdt", R"({"save_vault":[1],"other":2})"}};
    PlayerPrefs::SetString("data_0", PlayerProfile::EncodeProfile(old));
    for (const int minor : {1, 2, 3, 4}) Player::OnVersionChanged.Raise(test.Get(), GameVersion(1, minor));
    EXPECT_EQ(vault.Snapshots().size(), 4u);

    test.Reload();
    test.Reload();
    ASSERT_EQ(vault.Snapshots().size(), 3u);
    EXPECT_THAT(vault.Snapshots()[0].ToString(), testing::StartsWith("1.2 => 1.5: "));
    const ProfileDictionary snapshot = PlayerProfile::DecodeProfile(vault.Snapshots()[0].data);
    EXPECT_EQ(snapshot.at("lvl"), "7");
    EXPECT_EQ(snapshot.at("cdt"), R"({"other":2})");

    test.Load({});
    EXPECT_THAT(vault.Snapshots(), testing::IsEmpty());
}

TEST_F(SaveVaultTest, SkipsDamagedSnapshotsAndKeepsAnUnreadableProfileAsItIs) {
    ProfileDictionary saved = test.Save();
    saved["cdt"] = R"({"save_vault": [5, {"lv": "1.0"}, {"lv": "x", "nv": "1.1"}, {"lv": "1.0", "nv": "1.1"}]})";
    test.Load(saved);
    PlayerPrefs::SetString("data_0", "garbage");
    Player::OnVersionChanged.Raise(test.Get(), GameVersion(1, 0));
    ASSERT_EQ(vault.Snapshots().size(), 2u);
    EXPECT_EQ(vault.Snapshots()[1].data, "garbage");
    EXPECT_THAT(test.TakeLog(), testing::HasSubstr("Error reading zip file"));
}

}  // namespace
}  // namespace Tolvar::SDK
