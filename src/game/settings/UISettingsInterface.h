#pragma once

#include "core/localisation/StringLocale.h"
#include "gui/windows/WindowBase.h"

namespace Engine {
class Button;
class Image;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class ModeSwitcher;

/// The settings window. It keeps no state: its switches show what the sound manager and the adverts have stored.
class UISettingsInterface final : public WindowBase {
public:
    static void Describe(TypeBuilder<UISettingsInterface>& type);

    /// Asks the player to describe a problem, and then makes the report.
    static void Help();
    /// Opens the mail program with a report that holds the device's data and the stored profile. If that is too long
    /// for the system, the profile is left out. If there is no mail program or no address, the player may copy the
    /// report or save it as a file.
    static void MakeReport(const std::string& additionalText);
    static std::string PlayerValueString();

    void OnCreate() override;

private:
    void OnOpen() override { ShowSwitches(); }
    void ShowSwitches() const;
    void ToggleAds();
    void SetAdsDisabled(bool isDisabled) const;

    // All parts of the layout are optional. A switch has a button on its object, and the modes 0 for on and 1 for off.
    Ref<ModeSwitcher> soundButton, musicButton, adsButton;
    Ref<Button> closeButton, helpButton, infoButton, policyButton, termsOfServiceButton, websiteButton;
    Ref<Button> forumButton;  // It does nothing.
    // The dialogs for switching interstitials on, and for a player who can't switch them off yet.
    StringLocale setOnTitle = "ad_title", setOnText = "ad_on", setOffTitle = "ad_title", setOffText = "ad_off";
};

/// Shows information about the game: its version, where it keeps the player's town, and who made what it uses.
class UISystemInfo final : public WindowBase {
public:
    static void Describe(TypeBuilder<UISystemInfo>& type);

    void Show(const std::string& text);

    void OnCreate() override;

private:
    Ref<Button> closeButton;  // Optional.
    Ref<Label> infoText;
};

/// Chooses a frame rate, and shows a mark while it is the chosen one.
class FPSSetButton final : public Component {
public:
    static void Describe(TypeBuilder<FPSSetButton>& type);

    void ApplyFPS();
    void RefreshTick() const;

    void OnEnable() override;
    void OnDisable() override { subscriptions.Clear(); }

private:
    static StaticEvent<> OnChosen;

    Ref<Button> button;
    int targetFPS = -1;  // Below 1, the rate drops while the screen isn't touched.
    Ref<Image> activeMark;

    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
