#include "game/travel/UILoadingScreen.h"

#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

void UILoadingScreen::Describe(TypeBuilder<UILoadingScreen>& type) {
    type.Name("Tolvar.SDK.UILoadingScreen")
        .Base<WindowBase>()
        .Field("loadingBeginPause", &UILoadingScreen::loadingBeginPause);
}

void UILoadingScreen::OnCreate() {
    PlayerSceneManager::OnLoadBegin.Add<&UILoadingScreen::OnLoadBegin>(this);
    PlayerSceneManager::OnLoadEnd.Add<&UILoadingScreen::OnLoadEnd>(this);
}

RoutineRef<> UILoadingScreen::OnLoadBegin(const std::string&, bool isChangingScene) {
    if (!isChangingScene) return {};
    OpenForced();
    return Start(Pause());
}

Routine<> UILoadingScreen::Pause() { co_await Seconds(loadingBeginPause); }

}  // namespace Tolvar::SDK
