/*
 * Opens when a load that changes the scene begins, and closes when a load ends. The pause routine
 * goes back to PlayerSceneManager through OnLoadBegin, while the footsteps run separately on the
 * track.
 */
#include "game/travel/UILoadingScreen.h"

#include "game/travel/UIWorldMapLocation.h"
#include "game/travel/UIWorldMapTrack.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

void UILoadingScreen::Describe(TypeBuilder<UILoadingScreen>& type) {
    type.Name("Tolvar.SDK.UILoadingScreen")
        .Base<WindowBase>()
        .Field("loadingBeginPause", &UILoadingScreen::loadingBeginPause)
        .Field("track", &UILoadingScreen::track);
}

void UILoadingScreen::OnCreate() {
    PlayerSceneManager::OnLoadBegin.Add<&UILoadingScreen::OnLoadBegin>(this);
    PlayerSceneManager::OnLoadEnd.Add<&UILoadingScreen::OnLoadEnd>(this);
}

RoutineRef<> UILoadingScreen::OnLoadBegin(const std::string& scene, bool isChangingScene) {
    if (!isChangingScene) return {};
    OpenForced();
    if (track) StartWalk(scene);
    return Start(Pause());
}

void UILoadingScreen::StartWalk(const std::string& scene) {
    // Either one stays null if no place matches, and goes to PreparePath that way.
    Ref<UIWorldMapLocation> from, to;
    for (const Ref<UIWorldMapLocation>& place : GetObject().FindAllBelow<UIWorldMapLocation>()) {
        if (place->IsCurrentLocation()) from = place;
        if (place->IsTargetLocation(scene)) to = place;
    }
    track->PreparePath(from, to);
    track->Play();
}

void UILoadingScreen::OnLoadEnd() {
    // The event doesn't tell whether the scene changed, so IsOpened() shows whether there can be a
    // walk to speed up.
    if (track && IsOpened()) track->SpeedUp();
    CloseForced();
}

Routine<> UILoadingScreen::Pause() { co_await Seconds(loadingBeginPause); }

}  // namespace Tolvar::SDK
