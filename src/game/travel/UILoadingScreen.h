#pragma once

#include "gui/windows/WindowBase.h"

namespace Tolvar::SDK {

class UIWorldMapTrack;

/// The full-screen cover shown while the player travels between scenes. If it has a track, footsteps run between the
/// places of the world map below it.
class UILoadingScreen final : public WindowBase {
public:
    static void Describe(TypeBuilder<UILoadingScreen>& type);

    void OnCreate() override;

private:
    RoutineRef<> OnLoadBegin(const std::string& scene, bool isChangingScene);
    void OnLoadEnd();
    void StartWalk(const std::string& scene);
    Routine<> Pause();

    float loadingBeginPause = 1;  // Seconds to wait before the old scene is unloaded.
    Ref<UIWorldMapTrack> track;   // optional
};

}  // namespace Tolvar::SDK
