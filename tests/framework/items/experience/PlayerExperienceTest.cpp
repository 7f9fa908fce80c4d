/*
 * Checks how gathered experience turns into levels, rewards and progress figures. TestLevels
 * writes a PlayerExperience asset with the settings of each test and restarts the player with it;
 * Gain then adds experience as an ordinary item, and that alone may raise the level. Patience is a
 * condition that a test can fulfil by hand, to see a level wait for it.
 */
#include "items/experience/PlayerExperience.h"

#include "items/TestInventory.h"

namespace Tolvar::SDK {
namespace {

/// A condition that the test fulfils.
class Patience final : public PlayerExperience::Condition {
public:
    static void Describe(TypeBuilder<Patience>& type) { type.Name("Patience").Base<Condition>(); }
    std::vector<Hint> GetHelp() const override { return {}; }
    void Finish() { SetProgress(1); }

    // Points to the condition between Begin and End, so a test can both reach it and see that it
    // was ended. It holds one at a time.
    static inline Patience* running = nullptr;

private:
    void Begin() override { running = this; }
    void End() override { running = nullptr; }
};

/// A player whose levels need 100 experience times the level. The test can add further settings.
class TestLevels : public TestInventory {
public:
    // The fields are pasted behind the type, so they have to start with a comma.
    explicit TestLevels(const std::string& fields = "") {
        Type::Register<Patience>();
        Write("DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["items", "PlayerExperience"]})");
        Write("PlayerExperience.json", R"({"type": "Tolvar.SDK.PlayerExperience")" + fields + "}");
        // The manager was loaded with the shorter list, so it is dropped and read again from the
        // new file. The player is loaded last, to start with the new level rules.
        Assets::Unload("DataManager");
        PlayerExperience::Instance();
        Load({});
    }
    void Gain(double count) { Add("experience", count); }
    int Level() const { return TestPlayer::Get().Level(); }
};

constexpr const char* Rewarded =
    R"(, "levels": [{"level": 1, "rewards": {"Hidden": ["items#gem"], "Main": ["items#coin L * 10"]}}])";

TEST(PlayerExperience, RaisesTheLevel) {
    struct Case {
        const char *name, *fields;
        double gained;
        int level;
        double left;
    };
    // Levels cost 100, 200, 300 and so on. From 350, two rises take 100 and 200 and leave 50. With
    // maxLevel 3 the same two rises take 300 of the 5000, and 4700 stay unused.
    for (const Case& c :
         {Case{"not enough", R"(, "levels": [{}])", 99, 1, 99}, Case{"two at once", R"(, "levels": [{}])", 350, 3, 50},
          Case{"nothing is left over", R"(, "clearExtraExpOnLevelUp": true, "levels": [{}])", 350, 2, 0},
          Case{"the highest", R"(, "maxLevel": 3, "levels": [{}])", 5000, 3, 4700},
          Case{"blocks", R"(, "levels": [{"level": 1, "experience": 10}, {"level": 3, "experience": "L + LL * 5"}])",
               40, 5, 8},
          Case{"rewards count", R"(, "levels": [{"level": 1, "rewards": {"Main": ["items#experience 150"]}}])", 100, 2,
               150},
          Case{"by hand", R"(, "automaticLevelUp": false, "levels": [{}])", 350, 1, 350},
          Case{"no levels", "", 350, 1, 350}}) {
        SCOPED_TRACE(c.name);
        TestLevels test(c.fields);
        test.Gain(c.gained);
        EXPECT_EQ(test.Level(), c.level);
        EXPECT_EQ(test.Count("experience"), c.left);
    }
}

TEST(PlayerExperience, GivesRewardsThatAreShownLater) {
    TestLevels test(Rewarded);
    std::string shown;
    test.Items().ItemUpdatedEventEnd.Add(&test.Items(), [&](const ItemChange& change) {
        if (change.display == DisplayType::Drop) shown += Item(change.id, change.count).ToString() + ' ';
    });
    // Pays for exactly two rises, 100 + 200. L is the level being left, so the coins are 10 + 20,
    // with one gem each time.
    test.Gain(300);
    EXPECT_EQ(test.Count("coin"), 30);
    EXPECT_EQ(test.Count("gem"), 2);
    EXPECT_EQ(shown, "");
    PlayerExperience::ApplyRewardEffects(nullptr);
    PlayerExperience::ApplyRewardEffects(nullptr);
    // The newest level comes first, and Main comes before Hidden although the settings list them
    // the other way round.
    EXPECT_EQ(shown, "coin x20 gem x1 coin x10 gem x1 ");
    const PlayerExperience::Rewards next = PlayerExperience::CurrentLevelUpRewards();
    EXPECT_EQ(Names({next.begin(), next.end()}), "coin x30, gem x1");
    EXPECT_EQ(next[1]->GetRewardType(), PlayerExperience::RewardType::Hidden);
}

TEST(PlayerExperience, MayWaitForConditions) {
    TestLevels test(R"(, "levels": [{"conditions": [{"type": "Patience"}]}])");
    std::vector<bool> heard;
    PlayerExperience::OnLevelUpConditionUpdated.Add(nullptr, [&](bool ready) { heard.push_back(ready); });
    test.Gain(100);
    EXPECT_EQ(test.Level(), 1);
    ASSERT_NE(Patience::running, nullptr);
    Patience::running->Finish();
    // Experience was enough before, so once the condition is met the attempt succeeds.
    EXPECT_TRUE(PlayerExperience::TryIncreaseLevel());
    EXPECT_EQ(test.Level(), 2);
    EXPECT_THAT(heard, testing::ElementsAre(true, true));
    // Unloading the player must also end the condition that is running.
    test.TestPlayer::Get().Unload();
    EXPECT_EQ(Patience::running, nullptr);
}

TEST(PlayerExperience, TellsHowFarItIs) {
    TestLevels test(R"(, "levels": [{}])");
    Player& player = test.TestPlayer::Get();
    EXPECT_EQ(PlayerExperience::ExpBetweenLevels(1, 4), 600);
    EXPECT_EQ(PlayerExperience::ExpBetweenLevels(5, 5), 0);
    for (const auto& [held, quarters] : {std::pair{24, 0}, {74, 2}, {99, 3}}) {
        // Adds only the difference, so each round ends with exactly the held amount. Level 1 needs
        // 100, so a quarter is 25, and 74 is still in the second full one.
        test.Gain(held - test.Count("experience"));
        EXPECT_EQ(PlayerExperienceHelper::LevelQuater(player), quarters) << held;
    }
    // Levels 1 and 2 cost 300 together, and 99 are already held.
    EXPECT_EQ(PlayerExperienceHelper::ExpNeedToLevel(player, 3), 201);
    // Raises the level although 99 is one short of the cost.
    PlayerExperienceHelper::LevelUp(player);
    EXPECT_EQ(test.Level(), 2);
}

}  // namespace
}  // namespace Tolvar::SDK
