/*
 * Checks when a SceneAtlasLoader loads its atlases and when it lets them go, depending on its
 * unload flags, its state and scene changes. Tests spawn a loader from JSON, disable or destroy it
 * or raise OnLoadEnd by hand, then ask IsLoadedAfter() whether the atlas is there.
 */
#include "player/scenes/SceneAtlasLoader.h"

#include "player/content/TestDelivery.h"

namespace Tolvar::SDK {
namespace {

class SceneAtlasLoaderTest : public testing::Test {
protected:
    SceneAtlasLoaderTest() {
        game.Offer("beach.json", R"({"type": "Atlas", "sprites": [{"name": "shell"}]})");
        game.OpenInstalled();
    }

    // The steps give pending loads and releases time to finish, so even 0 seconds shows a settled
    // state.
    bool IsLoadedAfter(int seconds) {
        game.PassTime(seconds);
        game.Step(20);
        return static_cast<bool>(Assets::Get<Atlas>("beach"));
    }

    TestDelivery game;
};

TEST_F(SceneAtlasLoaderTest, ReleasesItsAtlasesASecondAfterItIsDisabled) {
    SceneAtlasLoader& loader = game.Spawn<SceneAtlasLoader>(R"("atlases": ["beach"])");
    EXPECT_TRUE(IsLoadedAfter(0));
    loader.SetEnabled(false);
    EXPECT_TRUE(IsLoadedAfter(0));
    // Enabled again within the second, the loader still has its atlas: nothing is loading, and the
    // pending release is cancelled.
    loader.SetEnabled(true);
    EXPECT_FALSE(loader.IsLoading());
    EXPECT_TRUE(IsLoadedAfter(2));
    loader.SetEnabled(false);
    EXPECT_FALSE(IsLoadedAfter(1));
    loader.SetEnabled(true);
    EXPECT_TRUE(IsLoadedAfter(0));
    // Destruction doesn't wait for the second that disabling allows.
    loader.DestroyNow();
    EXPECT_FALSE(IsLoadedAfter(0));
}

TEST_F(SceneAtlasLoaderTest, OnSceneChangedSkipsTheLoadThatBroughtItIn) {
    SceneAtlasLoader& loader = game.Spawn<SceneAtlasLoader>(R"("atlases": ["beach"], "unloadFlags": "OnSceneChanged")");
    loader.SetEnabled(false);
    EXPECT_TRUE(IsLoadedAfter(2));
    // The first end of a load is taken as that of the scene the loader came with; only the second
    // releases the atlas.
    PlayerSceneManager::OnLoadEnd.Raise("island");
    EXPECT_TRUE(IsLoadedAfter(0));
    PlayerSceneManager::OnLoadEnd.Raise("town");
    EXPECT_FALSE(IsLoadedAfter(0));
}

TEST_F(SceneAtlasLoaderTest, DestructionReleasesItsAtlasesUnlessTheyStayUntilASceneChange) {
    // "OnSceneChanged" comes last because its atlas outlives the loader and would still be loaded
    // in a later round.
    for (const char* flags : {"WhenDisabled", "WhenDestroyed", "OnSceneChanged"}) {
        SCOPED_TRACE(flags);
        SceneAtlasLoader& loader =
            game.Spawn<SceneAtlasLoader>(fmt::format(R"("atlases": ["beach"], "unloadFlags": "{}")", flags));
        EXPECT_TRUE(IsLoadedAfter(0));
        loader.DestroyNow();
        PlayerSceneManager::OnLoadEnd.Raise("island");
        PlayerSceneManager::OnLoadEnd.Raise("town");
        EXPECT_EQ(IsLoadedAfter(2), flags == std::string_view("OnSceneChanged"));
    }
}

TEST_F(SceneAtlasLoaderTest, KeepsOnlyTheFirstRequestForAMissingAtlas) {
    std::string answers;
    const auto request = [&](char name) {
        SceneAtlasLoader::OnAtlasRequested("beach", Action<Atlas&>(&game.Get(), [&answers, name] { answers += name; }));
    };
    // Only 'a' is kept while the atlas is missing, and it is answered once the atlas loads. 'c'
    // finds it loaded and is answered at once.
    request('a');
    request('b');
    game.Spawn<SceneAtlasLoader>(R"("atlases": ["beach"])");
    EXPECT_TRUE(IsLoadedAfter(0));
    request('c');
    EXPECT_EQ(answers, "ac");
}

TEST_F(SceneAtlasLoaderTest, AFailedAtlasHoldsUpNeitherTheOthersNorTheScene) {
    // "desert" is offered nowhere and stands first, so "beach" has to get past its failure.
    game.Ship("scenes/island.json", R"({"object": {"children": [
        {"components": [{"type": "SceneAtlasLoader", "atlases": ["desert", "beach"]}]}]}})");
    BackgroundLoad::SetSecondsPerFrame(0);  // so that the atlases take longer than the profile
    game.Spawn<PlayerSceneManager>(
        R"("scenes": [{"Name": "island"}], "awaiters": [{"type": "SceneAtlasLoaderAwaiter"}])");
    ASSERT_TRUE(StepUntil([] { return PlayerSceneManager::Phase() == PlayerSceneManager::LoadingPhase::Loaded; }));
    // Asked without another step, so the awaiter must have held the scene back until "beach" was
    // there.
    EXPECT_TRUE(SceneAtlasLoader::GetLoaded("beach"));
    EXPECT_THAT(game.TakeLog(), testing::HasSubstr("The atlas desert can't be loaded"));
}

}  // namespace
}  // namespace Tolvar::SDK
