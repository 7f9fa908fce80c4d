/*
 * Opens account windows or explains why they stay shut, and lets the player change between online
 * and offline play. The card's mode is worked out afresh from the two network flags whenever
 * either announces a change. The offline button flips one of those flags, so a confirmed dialog
 * comes back to the card as a mode change. The friends window builds on the card and opens on a
 * GUIController event.
 */
#include "network/social/UIProfileCard.h"

#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "hud/display/UIMainInterface.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"

namespace Tolvar::SDK::Network {

void UIProfileCard::Describe(TypeBuilder<UIProfileCard>& type) {
    type.Base<WindowBase>()
        .Field("closeOnProfilesUpdate", &UIProfileCard::closeOnProfilesUpdate)
        .Field("modeSwitcher", &UIProfileCard::modeSwitcher)
        .Field("closeButton", &UIProfileCard::closeButton)
        .Field("not_init_title", &UIProfileCard::notInitTitle)
        .Field("not_init_text", &UIProfileCard::notInitText);
}

void UIProfileCard::OnCreate() {
    // Both events can fire while the window is closed, so the check keeps Close for an open one.
    const auto close = [this] {
        if (IsOpened()) Close();
    };
    if (closeOnProfilesUpdate) ProfileDispatcher::OnLoadProfile.Add(this, close);
    if (closeButton) closeButton->OnClick.Add(this, close);
    ProfileDispatcher::OnModeChange.Add<&UIProfileCard::OnModeChange>(this);
    NetworkController::OnModeChange.Add<&UIProfileCard::OnModeChange>(this);
    OnModeChange();  // offline mode may be stored from an earlier run
}

// Offline wins over technical works: if both flags are set, the card shows Offline. Without a
// switcher there is nothing to set, and Mode() then reports Normal.
void UIProfileCard::OnModeChange() {
    if (!modeSwitcher) return;
    modeSwitcher->SetMode(ProfileDispatcher::OfflineMode() ? Modes::Offline
                          : NetworkController::TechMode()  ? Modes::TechWorks
                                                           : Modes::Normal);
}

bool UIProfileCard::TryOpen() {
    // The dialog replaces the window only if all three conditions are false. In offline or
    // technical mode the window does open, since the mode switcher has a state for each.
    if (!ProfileController::IsInitializing() && !ProfileDispatcher::OfflineMode() && !NetworkController::TechMode()) {
        GUIController::ShowDialog(notInitTitle.Text(), {GUIController::AddTextLabel(notInitText.Text()),
                                                        GUIController::AddButtonConfirm({})});
        return false;
    }
    // A profile whose level differs from the player's is out of date, so the player is saved
    // before the window shows.
    if (ProfileDispatcher::GetCurrent()->level != Player::Current()->Level()) Player::Current()->Save();
    return WindowBase::TryOpen();
}

void UIFriends::OnCreate() {
    // The base call makes the close and mode subscriptions; without it this window would miss
    // them.
    UIProfileCard::OnCreate();
    GUIController::CallFriends.Add(this, [this] { Open(); });
}

void UIOfflineButton::Describe(TypeBuilder<UIOfflineButton>& type) {
    type.Base<Component>()
        .Field("_button", &UIOfflineButton::button)
        .Field("_title", &UIOfflineButton::title)
        .Field("_text", &UIOfflineButton::text)
        .Field("_confirm", &UIOfflineButton::confirm)
        .Field("_cancel", &UIOfflineButton::cancel)
        .Field("_title_on", &UIOfflineButton::titleOn)
        .Field("_text_on", &UIOfflineButton::textOn)
        .Field("_confirm_on", &UIOfflineButton::confirmOn)
        .Field("_cancel_on", &UIOfflineButton::cancelOn);
}

void UIOfflineButton::Ask() const {
    const bool isOffline = ProfileDispatcher::OfflineMode();
    // The mode is captured when the question is asked, so confirming sets the opposite of what the
    // dialog described, even if the mode has changed meanwhile.
    const Action<> change(this, [isOffline] {
        ProfileDispatcher::SetOfflineMode(!isOffline);
        GUIManager::CloseAllWindows();
    });
    GUIController::ShowDialog((isOffline ? titleOn : title).Text(),
                              {GUIController::AddTextLabel((isOffline ? textOn : text).Text()),
                               GUIController::AddButtonRed((isOffline ? confirmOn : confirm).Text(), change),
                               GUIController::AddButtonDefault((isOffline ? cancelOn : cancel).Text(), {})});
}

void SuperfriendlyButton::Describe(TypeBuilder<SuperfriendlyButton>& type) {
    type.Base<Component>().Operation("ShowFriends", &SuperfriendlyButton::ShowFriends);
}

void SuperfriendlyButton::OnCreate() {
    // The subscription is made on creation, not on enabling, because Refresh may deactivate this
    // very object and a later call has to be able to bring it back.
    UIMainInterface::callRefresh.Add<&SuperfriendlyButton::Refresh>(this);
    Refresh();
}

void SuperfriendlyButton::ShowFriends() const { GUIController::ShowFriends(); }

}  // namespace Tolvar::SDK::Network
