#pragma once

#include "network/promotion/BannerWindows.h"

namespace Tolvar::SDK {

/// Answers the back key when no window is open. It ends a visit, or asks whether to quit beside a promotion. Without a
/// promotion it quits without asking, which is why the shipped game lacks this window.
class QuitWindow final : public BannerRouterWindow {
public:
    static void Describe(TypeBuilder<QuitWindow>& type);

    void MoreAppsButtonClick() { CloseForced(); }

    void OnCreate() override;

private:
    bool TryOpen() override;
    bool TryClose() override { return !quitOnReturn; }
    void ReturnHandler(bool wasWindowOpen);

    Ref<Engine::Button> closeButton, moreAppsButton, quitButton;  // All are optional.
    bool quitOnReturn = false;     // The back key quits while the window is open, instead of closing it.
    bool showQuitCaution = false;  // A toast says so.
};

/// Receives the messages of a web page that hosts the game. The desktop has no such page.
class WebGLGateway final : public Component {
public:
    static void Describe(TypeBuilder<WebGLGateway>& type);
    static void SendMsg(const std::string& /*message*/, const std::string& /*receiver*/) {}

    /// "pause" saves and opens the quit window, and "unpause" restores the time scale. In full screen, every message
    /// only restores the time scale.
    void ExtMessage(const std::string& message);

    void OnCreate() override;
};

}  // namespace Tolvar::SDK
