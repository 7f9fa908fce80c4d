/*
 * Tests the level-up window from both ends: shown directly with a range of levels, and opened by
 * the player's level-up callback. The fixture writes its own window, entity records and reward
 * table, so the expected texts follow from the JSON here. The callback tests step the game before
 * they look, because the window opens later than the call.
 */
#include "game/levelup/UILevelUpInterface.h"

#include "game/Types.h"
#include "itemgui/TestItemWindows.h"
#include "items/experience/PlayerExperience.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {
namespace {

constexpr const char* Window = R"(
    {"name": "window", "components": [
        {"type": "UILevelUpInterface", "levelText": "#level", "takeButton": "#take", "rewardItems": "#rewards",
         "newItemsLayout": "#news", "newItemPanel": "#cards"}],
     "children": [
        {"name": "level", "components": [{"type": "Label", "key": "level"}]},
        {"name": "take", "components": [{"type": "Button", "key": "take"}]},
        {"name": "rewards", "components": [{"type": "GUIList", "key": "rewards", "prefab": "card"}]},
        {"name": "news", "key": "news", "children": [
            {"name": "cards", "components": [{"type": "GUIList", "key": "cards", "prefab": "card"}]}]}]})";

// House and bakery have icons, secret has none. The packs' maxCount is a total: the house goes
// from 2 to 5 at level 5, which is shown as +3.
constexpr const char* Kinds = R"({
    "house": {"id": 1, "icon": "icon", "components": {"SHOP": {"packs": [
        {"level": 1, "maxCount": 2}, {"level": 5, "maxCount": 5}]}}},
    "bakery": {"id": 2, "icon": "icon", "components": {
        "JOB": {"recipeList": [{"item": "items#bread", "level": 4}]},
        "SHOP": {"packs": [{"level": 4, "maxCount": 1}]}}},
    "secret": {"id": 3, "components": {"SHOP": {"packs": [{"level": 7, "maxCount": 1}]}}}
})";

class UILevelUpInterfaceTest : public testing::Test, public TestItemWindows {
protected:
    UILevelUpInterfaceTest() : TestItemWindows(Window, Kinds, Game::RegisterGameTypes) {
        Write("DataManager.json",
              R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["items", "entities", "PlayerExperience"]})");
        Write("PlayerExperience.json", R"({"type": "Tolvar.SDK.PlayerExperience", "levels": [
            {"level": 1, "rewards": {"Main": ["items#coin L * 10", "items#wood L - 3"], "Hidden": ["items#gem"]}}]})");
        TakeLog();  // The base fixture loaded the records before their icon existed; they are loaded again below.
        Write("icon.json", R"({"type": "Sprite"})");
        // Records already loaded would keep their missing icons, so both assets are dropped before
        // Load reads them again from the written files.
        Assets::Unload("entities");
        Assets::Unload("DataManager");
        PlayerExperience::Instance();
        Load({});
    }
    UILevelUpInterface& Celebration() const { return Part<UILevelUpInterface>("window"); }
};

TEST_F(UILevelUpInterfaceTest, ShowsWhatTheLevelsGive) {
    struct Case {
        const char* name;
        int from, to;
        const char *level, *rewards, *news;
    };
    // L is the level that is left. From 4 to 5 gives 4 * 10 = 40 coins and 4 - 3 = 1 wood. From 2
    // to 6 adds up L = 2, 3, 4 and 5: 20 + 30 + 40 + 50 = 140 coins and 1 + 2 = 3 wood, as amounts
    // of zero or less are left out. A from of -1 means the level just before the target, so 3
    // gives the coins of L = 2. The hidden gem isn't listed.
    for (const Case& c : {Case{"one level", 4, 5, "5", "coin 40, wood 1", "house +3"},
                          Case{"four at once, of which bread has no picture", 2, 6, "6", "coin 140, wood 3",
                               "bakery #!#new_item#!#, house +3"},
                          Case{"the level before", -1, 3, "3", "coin 20", ""},
                          Case{"nothing to be shown of it", -1, 7, "7", "coin 60, wood 3", ""}}) {
        SCOPED_TRACE(c.name);
        UILevelUpInterface::Show(c.from, c.to);
        EXPECT_EQ(Text("window/level"), c.level);
        EXPECT_EQ(Cards("window/rewards"), c.rewards);
        EXPECT_EQ(Cards("window/news/cards"), c.news);
        EXPECT_EQ(interface->Descendant("window/news")->IsActive(), *c.news != '\0');
        Part<Button>("window/take").Click();
        EXPECT_FALSE(Celebration().IsOpened());
    }
}

TEST_F(UILevelUpInterfaceTest, CelebratesEachLevelWhenNothingElseIsOpen) {
    // Both calls come before the first step, so the second level has to wait until the first
    // window is closed.
    Player::OnLevelUpAnimationCall(TestPlayer::Get(), 2);
    Player::OnLevelUpAnimationCall(TestPlayer::Get(), 3);
    for (const char* const level : {"2", "3"}) {
        Step(30);
        ASSERT_TRUE(Celebration().IsOpened());
        EXPECT_EQ(Text("window/level"), level);
        Celebration().Close();
    }
    Step(30);
    EXPECT_FALSE(Celebration().IsOpened());
}

TEST_F(UILevelUpInterfaceTest, CelebratesOnlyInTheTownThatHasReachedTheLevel) {
    Player& player = TestPlayer::Get();
    Player::OnLevelUpAnimationCall(player, 2);
    std::string scene;
    const ProfileDictionary profile;
    const PlayerSceneManager::PreloadedProfileData otherTown{scene, profile};
    // Loading another town drops the celebration that is still waiting, so level 2 isn't shown
    // later either.
    PlayerSceneManager::OnBeforeLoad.Raise(scene, &otherTown);
    Step(30);
    EXPECT_FALSE(Celebration().IsOpened());

    Player::OnLevelUpAnimationCall(player, 3);
    Finish(Player::Create().LoadProfile({{"ver", "1.5"}}));
    Step(30);
    EXPECT_FALSE(Celebration().IsOpened()) << "during a visit";
    // Level 3 was reached in the player's own town, so it waits through the visit and is shown
    // when that town is back.
    Reload();
    Step(30);
    EXPECT_TRUE(Celebration().IsOpened());
    EXPECT_EQ(Text("window/level"), "3");
}

}  // namespace
}  // namespace Tolvar::SDK
