#include "game/travel/UILoadingScreen.h"

#include "game/Types.h"
#include "itemgui/TestItemWindows.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {
namespace {

TEST(UILoadingScreen, IsSeenForAWhileBeforeTheSceneGoes) {
    TestItemWindows test(R"({"name": "loading", "components": [
        {"type": "UILoadingScreen", "settings": "ManualCloseOnly", "loadingBeginPause": 0.5}]})",
                         TestEntities::Records, Game::RegisterGameTypes);
    const auto begin = [](bool isChangingScene) {
        return PlayerSceneManager::OnLoadBegin.Take().front()("island", isChangingScene);
    };
    const auto& screen = test.Part<UILoadingScreen>("loading");
    EXPECT_FALSE(begin(false).IsRunning()) << "a load that stays in the scene";
    EXPECT_FALSE(screen.IsOpened());

    WindowBase::CanOpenGlobal.Add(test.interface.Get(), [](WindowBase&) { return false; });
    const RoutineRef<> pause = begin(true);
    EXPECT_TRUE(screen.IsOpened());
    test.Step(1, 0.3);
    EXPECT_TRUE(pause.IsRunning());
    test.Step(2, 0.3);
    EXPECT_FALSE(pause.IsRunning());
    EXPECT_TRUE(screen.IsOpened());
    PlayerSceneManager::OnLoadEnd.Raise("island");
    EXPECT_FALSE(screen.IsOpened());
}

}  // namespace
}  // namespace Tolvar::SDK
