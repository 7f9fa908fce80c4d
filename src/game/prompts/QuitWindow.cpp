/*
 * The back key and the messages of a hosting page both lead to the quit window here. ReturnHandler
 * decides between quitting, ending a visit and opening the window, and TryOpen lets it open only
 * with a promotion. The page's "pause" message can open it as well.
 */
#include "game/prompts/QuitWindow.h"

#include "core/extensions/NativeTools.h"
#include "core/localisation/Language.h"
#include "core/runtime/Messages.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void QuitWindow::Describe(TypeBuilder<QuitWindow>& type) {
    type.Base<BannerRouterWindow>()
        .Field("closeButton", &QuitWindow::closeButton)
        .Field("moreAppsButton", &QuitWindow::moreAppsButton)
        .Field("quitButton", &QuitWindow::quitButton)
        .Field("quitOnReturn", &QuitWindow::quitOnReturn)
        .Field("showQuitCaution", &QuitWindow::showQuitCaution);
}

void QuitWindow::OnCreate() {
    if (closeButton) closeButton->OnClick.Add(this, [this] { CloseForced(); });
    if (moreAppsButton) moreAppsButton->OnClick.Add<&QuitWindow::MoreAppsButtonClick>(this);
    if (quitButton) quitButton->OnClick.Add(this, [] { NativeTools::QuitApplication(); });
    GUIManager::OnReturn.Add<&QuitWindow::ReturnHandler>(this);
}

bool QuitWindow::TryOpen() {
    // The banner must be loaded before CurrentPromo is asked, as its result decides between
    // opening and quitting.
    LoadBanner();
    if (!CurrentPromo()) NativeTools::QuitApplication();
    return static_cast<bool>(CurrentPromo());
}

void QuitWindow::ReturnHandler(bool wasWindowOpen) {
    // This stands before the check of wasWindowOpen, which would otherwise end the handler while
    // this window is open.
    if (IsOpened() && quitOnReturn) return NativeTools::QuitApplication();
    if (wasWindowOpen) return;
    if (!Player::IsAtHome()) {
        // Loading the player's own profile ends the visit, so the quit window isn't reached from
        // another town.
        Player::Current()->Load();
        return;
    }
    if (quitOnReturn && showQuitCaution) Messages::Show(Language::Get("back_button_text"));
    Open();
}

void WebGLGateway::Describe(TypeBuilder<WebGLGateway>& type) {
    type.Base<Component>().Operation("ExtMessage", &WebGLGateway::ExtMessage);
}

void WebGLGateway::OnCreate() { GetObject().SurviveSceneLoads(); }

void WebGLGateway::ExtMessage(const std::string& message) {
    Log::Info("message recieved {}", message);
    if (Device::Current().FullScreen() || message == "unpause") return Time::SetScale(1);
    if (message != "pause") return;
    // Saving comes before the conditions for the window, so a pause is saved even if no window
    // opens.
    Player::Current()->Save();
    if (!GUIManager::IsWindowOpened<QuitWindow>() && Player::FBAvailible()) GUIManager::OpenWindow<QuitWindow>();
}

}  // namespace Tolvar::SDK
