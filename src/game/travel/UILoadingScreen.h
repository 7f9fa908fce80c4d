#pragma once

#include "gui/windows/WindowBase.h"

namespace Tolvar::SDK {

/// The full-screen cover shown while the player travels between scenes.
class UILoadingScreen final : public WindowBase {
public:
    static void Describe(TypeBuilder<UILoadingScreen>& type);

    void OnCreate() override;

private:
    RoutineRef<> OnLoadBegin(const std::string& scene, bool isChangingScene);
    void OnLoadEnd() { CloseForced(); }
    Routine<> Pause();

    float loadingBeginPause = 1;  // Seconds to wait before the old scene is unloaded.
};

}  // namespace Tolvar::SDK
