#include "player/profile/SaveVault.h"

#include "core/data/PlayerPrefs.h"
#include "player/TestPlayer.h"

namespace Tolvar::SDK {
namespace {

TEST(SaveVault, KeepsTheNewestSnapshotsWithoutNestingThem) {
    TestPlayer test;
    const SaveVault& vault = SceneObject::Create("vault").Add<SaveVault>();
    const ProfileDictionary old{{"lvl", "7"}, {"cdt", R"({"save_vault":[1],"other":2})"}};
    PlayerPrefs::SetString("data_0", PlayerProfile::EncodeProfile(old));
    for (const int minor : {1, 2, 3, 4}) Player::OnVersionChanged.Raise(test.Get(), GameVersion(1, minor));
    EXPECT_EQ(vault.Snapshots().size(), 4u);

    test.Reload();
    test.Reload();
    ASSERT_EQ(vault.Snapshots().size(), 3u);
    EXPECT_THAT(vault.Snapshots()[0].ToString(), testing::StartsWith("1.2 => 1.5: "));
    EXPECT_EQ(PlayerProfile::DecodeProfile(vault.Snapshots()[0].data),
              (ProfileDictionary{{"lvl", "7"}, {"cdt", R"({"other":2})"}}));

    test.Load({});
    EXPECT_THAT(vault.Snapshots(), testing::IsEmpty());
}

TEST(SaveVault, SkipsDamagedSnapshotsAndKeepsAnUnreadableProfileAsItIs) {
    TestPlayer test({{"cdt", R"({"save_vault": [5, {"lv": "1.0"}, {"lv": "x", "nv": "1.1"}]})"}});
    const SaveVault& vault = SceneObject::Create("vault").Add<SaveVault>();
    PlayerPrefs::SetString("data_0", "garbage");
    Player::OnVersionChanged.Raise(test.Get(), GameVersion(1, 0));
    ASSERT_EQ(vault.Snapshots().size(), 1u);
    EXPECT_EQ(vault.Snapshots()[0].data, "garbage");
}

}  // namespace
}  // namespace Tolvar::SDK
