/*
 * Drives the windows that show promoted games. A window takes a PromoChoice from the router, keeps
 * it in `current`, and hands it to its BannerButton, whose Init runs as a routine on Delay.
 * BannerRouterWindow pages at random and unloads its picture when disabled, while InviteWindow
 * looks up one game by name and leaves the unloading to the router's next banner choice.
 */
#include "network/promotion/BannerWindows.h"

#include "engine/canvas/widgets/Button.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "network/promotion/BannerButtons.h"
#include "network/promotion/BannerRouter.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void BannerRouterWindow::Describe(TypeBuilder<BannerRouterWindow>& type) {
    type.Name("Tolvar.SDK.BannerRouter.BannerRouterWindow")
        .Base<WindowBase>()
        .Field("bannerButton", &BannerRouterWindow::bannerButton)
        .Field("prevButton", &BannerRouterWindow::prevButton)
        .Field("nextButton", &BannerRouterWindow::nextButton)
        .Field("ViewModes", &BannerRouterWindow::ViewModes);
}

void BannerRouterWindow::OnOpen() {
    for (const Ref<Button>& button : {prevButton, nextButton}) {
        // Both buttons draw a new random banner; there is no history to page back through.
        if (button) subscriptions.Add(button->OnClick, this, [this] { Next(true); });
    }
    Next(false);
}

void BannerRouterWindow::LoadBanner() {
    // Hidden first, because GetRandomBanner unloads the texture that the button may still show.
    // Until the router is initialised, `current` stays as it was.
    if (bannerButton) bannerButton->GetObject().SetActive(false);
    if (BannerRouter::Initialized()) current = BannerRouter::GetRandomBanner();
}

void BannerRouterWindow::Next(bool clear) {
    if (clear || !current.file) LoadBanner();
    if (ViewModes) ViewModes->SetMode(current.file ? HasBannerMode : NoBannerMode);
    if (!bannerButton) return;
    bannerButton->GetObject().SetActive(static_cast<bool>(current.file));
    if (current.file) Delay::Coroutine(bannerButton->Init(current));
}

void BannerRouterWindow::OnDisable() {
    // `current` is emptied, so the next opening draws anew. The router may still hold the same
    // file and call UnTexture on it again.
    if (const PromoChoice shown = std::exchange(current, {}); shown.file) shown.file->UnTexture();
}

// UISuperFriendly -----------------------------------------------------------------------------------------------------

void UISuperFriendly::OnOpen() {
    // The base chooses the banner, so CurrentPromo must be read after this call.
    BannerRouterWindow::OnOpen();
    SetVisibleBanner(static_cast<bool>(CurrentPromo()));
}

void UISuperFriendly::SetVisibleBanner(bool visible) {
    if (ViewModes) ViewModes->SetMode(visible ? 0 : 1);
}

// InviteWindow --------------------------------------------------------------------------------------------------------

void InviteWindow::Describe(TypeBuilder<InviteWindow>& type) {
    type.Name("Tolvar.SDK.BannerRouter.InviteWindow")
        .Base<WindowBase>()
        .Field("closeButton", &InviteWindow::closeButton)
        .Field("downloadButton", &InviteWindow::downloadButton)
        .Field("inviteVisuals", &InviteWindow::inviteVisuals)
        .Field("bannerButton", &InviteWindow::bannerButton)
        .Field("gameName", &InviteWindow::gameName)
        .Operation("OnReturn", &InviteWindow::OnReturn);
}

void InviteWindow::Open(const Value& argument) {
    if (argument.Text().empty()) return;
    // TryOpen looks the banner up by this name, so it must be set before Open.
    gameName = argument.Text();
    Open();
}

bool InviteWindow::TryOpen() {
    if (BannerRouter::Initialized()) current = BannerRouter::GetBanner(gameName);
    if (!current.file) {
        Log::Error("Game banner was not found, window closed.");
        Close();
        return false;
    }
    // GetBanner returns a file only together with its game, so `current.game` isn't null here.
    if (inviteVisuals) inviteVisuals->SetMode(current.game->Name);
    if (bannerButton) Delay::Coroutine(bannerButton->Init(current));
    return true;
}

void InviteWindow::OnOpen() {
    if (closeButton) subscriptions.Add(closeButton->OnClick, this, [this] { Close(); });
    // The handler reads `current` at the time of the tap, not of the subscription.
    if (downloadButton) subscriptions.Add(downloadButton->OnClick, this, [this] { BannerRouter::Click(current); });
}

void InviteWindow::OnReturn(bool wasAnyWindowOpen) {
    if (wasAnyWindowOpen) return;
    if (Player::IsAtHome()) {
        Open();
    } else {
        Player::Current()->Load();
    }
}

}  // namespace Tolvar::SDK
