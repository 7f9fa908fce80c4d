#pragma once

#include "gui/windows/WindowBase.h"

namespace Tolvar::SDK {

/// Covers everything while the player travels.
class UILoadingScreen final : public WindowBase {
public:
    static void Describe(TypeBuilder<UILoadingScreen>& type);

    void OnCreate() override;

private:
    RoutineRef<> OnLoadBegin(const std::string& scene, bool isChangingScene);
    void OnLoadEnd() { CloseForced(); }
    Routine<> Pause();

    float loadingBeginPause = 1;  // seconds to see it before the old scene goes
};

}  // namespace Tolvar::SDK
