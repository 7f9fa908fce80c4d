/*
 * Checks a condition that unlocks at a player level: its silent and its talking query, its single
 * event and its message for a level out of reach. The first test sets a highest level of 50 and
 * moves the player through levels by hand. The second looks for the required level inside a list
 * of conditions.
 */
#include "items/experience/UnlockConditionLevel.h"

#include "core/runtime/Messages.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {
namespace {

TEST(UnlockConditionLevel, UnlocksWithTheLevel) {
    TestInventory test;
    test.Write("DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["items", "PlayerExperience"]})");
    test.Write("PlayerExperience.json", R"({"type": "Tolvar.SDK.PlayerExperience", "maxLevel": 50})");
    // Makes the manager read the new file, which also lists PlayerExperience.
    Assets::Unload("DataManager");
    std::string told;
    Messages::OnMessageShowRequested.Add(nullptr, [&](const std::string& text) { told += text + ' '; });

    const auto condition = MakeShared<UnlockConditionLevel>();
    condition->RequiredLevel = 3;
    EXPECT_FALSE(condition->Init(nullptr));
    int unlocked = 0;
    condition->OnUnlocked().Add(condition.Get(), [&] { ++unlocked; });
    EXPECT_FALSE(condition->IsUnlocked());
    EXPECT_EQ(told, "");
    // Only the query with true tells the player why; the plain one before it left the text empty.
    EXPECT_FALSE(condition->IsUnlocked(true));
    EXPECT_THAT(told, testing::HasSubstr("level_needed"));
    Player& player = *Player::Current();
    player.SetLevel(2);
    EXPECT_EQ(unlocked, 0);
    player.SetLevel(3);
    // A further level must not report the unlocking again.
    player.SetLevel(4);
    EXPECT_EQ(unlocked, 1);

    // One above the highest level of 50, so the message is "coming_soon" instead of a level to
    // reach. Init runs again after the change.
    condition->RequiredLevel = 51;
    EXPECT_FALSE(condition->Init(nullptr));
    EXPECT_FALSE(condition->IsUnlocked(true));
    EXPECT_THAT(told, testing::HasSubstr("coming_soon"));
}

TEST(UnlockConditionLevel, IsFoundInLists) {
    TestInventory test;
    const auto list = MakeShared<UnlockConditionList>();
    // The empty list in front shows that the search goes past entries without a level; a list with
    // none at all gives 0.
    test.Fill(*list, R"({"conditions": [{"type": "Tolvar.SDK.UnlockConditionList"},
                                        {"type": "Tolvar.SDK.UnlockConditionLevel", "requiredLevel": 7}]})");
    EXPECT_EQ(ExUnlockConditionLevel::GetUnlockLevel(list), 7);
    EXPECT_EQ(ExUnlockConditionLevel::GetUnlockLevel(MakeShared<UnlockConditionList>()), 0);
}

}  // namespace
}  // namespace Tolvar::SDK
