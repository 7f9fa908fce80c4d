#pragma once

#include "gui/windows/WindowBase.h"
#include "network/profiles/AccountWidgets.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK::Network {

/// A window about the player's account. While the game server can't be reached, it shows a dialog instead of opening.
class UIProfileCard : public WindowBase {
public:
    static void Describe(TypeBuilder<UIProfileCard>& type);

    enum class Modes { Normal, TechWorks, Offline };
    Modes Mode() const { return modeSwitcher ? static_cast<Modes>(modeSwitcher->Mode()) : Modes::Normal; }

    void OnCreate() override;

protected:
    bool TryOpen() override;

private:
    void OnModeChange();

    bool closeOnProfilesUpdate = true;
    Ref<ModeSwitcher> modeSwitcher;
    Ref<Button> closeButton;
    StringLocale notInitTitle, notInitText;
};

/// The friends window, which GUIController::ShowFriends opens.
class UIFriends final : public UIProfileCard {
public:
    static void Describe(TypeBuilder<UIFriends>& type) { type.Base<UIProfileCard>(); }

    void OnCreate() override;
};

/// A button that switches between online and offline mode, after asking.
class UIOfflineButton final : public Component {
public:
    static void Describe(TypeBuilder<UIOfflineButton>& type);

    void OnCreate() override { button->OnClick.Add<&UIOfflineButton::Ask>(this); }

private:
    void Ask() const;

    Ref<Button> button;
    // The dialog for going offline, and the one for going online.
    StringLocale title, text, confirm = "confirm", cancel = "cancel";
    StringLocale titleOn, textOn, confirmOn = "confirm", cancelOn = "cancel";
};

/// Shows its object in the heads-up display once friends are open, and only in the player's own town.
class SuperfriendlyButton final : public Component {
public:
    static void Describe(TypeBuilder<SuperfriendlyButton>& type);

    void Refresh() { GetObject().SetActive(Player::IsAtHome() && Player::FBAvailible()); }
    void ShowFriends() const;

    void OnCreate() override;
};

}  // namespace Tolvar::SDK::Network
