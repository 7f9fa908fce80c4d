/*
 * Connects the settings window's buttons to the sound manager, the advert switch and web pages,
 * and redraws the switches from the stored values after a change. Help collects the player's words
 * in a dialog and passes them to MakeReport, which builds one text, tries the mail program and
 * otherwise offers a copy or a file. The FPSSetButton objects share one static event: a press sets
 * the camera's rate and then makes the enabled buttons compare their own rates again.
 */
#include "game/settings/UISettingsInterface.h"

#include "core/config/CurrentBundle.h"
#include "core/data/PlayerPrefs.h"
#include "core/data/StringUtils.h"
#include "core/extensions/NativeTools.h"
#include "core/facades/InterstitialsTolvar.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Messages.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "items/goods/PlayerValue.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/server/NetworkConfig.h"
#include "player/profile/Player.h"
#include "presentation/modes/ModeSwitcher.h"
#include "sounds/SoundManager.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

using Network::NetworkConfig;

void UISettingsInterface::Describe(TypeBuilder<UISettingsInterface>& type) {
    type.Base<WindowBase>()
        .Field("closeButton", &UISettingsInterface::closeButton)
        .Field("soundButton", &UISettingsInterface::soundButton)
        .Field("musicButton", &UISettingsInterface::musicButton)
        .Field("forumButton", &UISettingsInterface::forumButton)
        .Field("helpButton", &UISettingsInterface::helpButton)
        .Field("policyButton", &UISettingsInterface::policyButton)
        .Field("termsOfServiceButton", &UISettingsInterface::termsOfServiceButton)
        .Field("infoButton", &UISettingsInterface::infoButton)
        .Field("websiteButton", &UISettingsInterface::websiteButton)
        .Field("adsButton", &UISettingsInterface::adsButton)
        .Field("setOnTitle", &UISettingsInterface::setOnTitle)
        .Field("setOnText", &UISettingsInterface::setOnText)
        .Field("setOffTitle", &UISettingsInterface::setOffTitle)
        .Field("setOffText", &UISettingsInterface::setOffText);
}

void UISettingsInterface::OnCreate() {
    // Looks the button up on the part's object, so the same helper serves plain buttons and
    // switches. A part that is missing from the layout, or has no button, gets no handler.
    const auto onPress = [this](const Ref<Component>& part, auto action) {
        if (const Ref<Button> button = part ? part->Find<Button>() : nullptr) button->OnClick.Add(this, action);
    };
    onPress(closeButton, [this] { Close(); });
    onPress(helpButton, [] { Help(); });
    onPress(policyButton, [] { NativeTools::OpenURL(NetworkConfig::PrivacyPolicyURL()); });
    onPress(termsOfServiceButton, [] { NativeTools::OpenURL(NetworkConfig::LicenceAgreementURL()); });
    onPress(websiteButton, [] { NativeTools::OpenURL(NetworkConfig::WebsiteURL()); });
    onPress(infoButton, [] {
        const std::string& folder = Device::Current().application.dataFolder;
        GUIManager::GetWindow<UISystemInfo>()->Show(
            Language::Get("settings_details", {CurrentBundle::version(), folder}) + "\n\n" + CurrentBundle::fullInfo());
    });
    onPress(adsButton, [this] { ToggleAds(); });
    onPress(soundButton, [this] {
        // The call is given the wanted state: with sound on, sfx() is true and false is passed.
        // ShowSwitches must follow it, or the switch would show the old state.
        SoundManager::ToggleSound(!SoundManager::sfx());
        ShowSwitches();
    });
    onPress(musicButton, [this] {
        SoundManager::ToggleMusic(!SoundManager::music());
        ShowSwitches();
    });
}

// Switches ------------------------------------------------------------------------------------------------------------

void UISettingsInterface::ShowSwitches() const {
    if (soundButton) soundButton->SetMode(SoundManager::sfx() ? 0 : 1);
    if (musicButton) musicButton->SetMode(SoundManager::music() ? 0 : 1);
    if (adsButton) adsButton->SetMode(InterstitialsTolvar::Disabled() ? 1 : 0);
}

// With interstitials off, a dialog asks before they come back. A paying player who has them on
// gets them off at once, without a dialog. For others, the confirm button opens the bank and
// leaves the setting as it was. A missing PlayerValue counts as not paying.
void UISettingsInterface::ToggleAds() {
    const auto ask = [](const StringLocale& title, const StringLocale& text, Action<> confirm) {
        GUIController::ShowDialog(title.Text(), {GUIController::AddTextLabel(text.Text()),
                                                 GUIController::AddButtonBlue(Language::Get("confirm"), confirm),
                                                 GUIController::AddButtonRed(Language::Get("cancel"), {})});
    };
    if (InterstitialsTolvar::Disabled()) {
        ask(setOnTitle, setOnText, Action<>(this, [this] { SetAdsDisabled(false); }));
    } else if (PlayerValue::Current() && PlayerValue::Current()->isPaying()) {
        SetAdsDisabled(true);
    } else {
        ask(setOffTitle, setOffText, Action<>(this, [] { GUIController::ShowBank(Item::GemID()); }));
    }
}

void UISettingsInterface::SetAdsDisabled(bool isDisabled) const {
    InterstitialsTolvar::SetDisabled(isDisabled);
    ShowSwitches();
}

// The report ----------------------------------------------------------------------------------------------------------

void UISettingsInterface::Help() {
    // Both callbacks share the string because they can run after Help has returned: store writes
    // the player's words to it, and send reads them. If store never ran, the string is empty and
    // MakeReport uses its game data heading.
    const auto text = std::make_shared<std::string>();
    const Action<const std::string&> store(nullptr, [text](const std::string& typed) { *text = typed; });
    const Action<> send(nullptr, [text] {
        GUIManager::OpenWindow<UISettingsInterface>();
        MakeReport(*text);
    });
    GUIController::ShowDialog(Language::Get("make_report"),
                              {GUIController::AddTextInput(Language::Get("report_write"), store),
                               GUIController::AddButtonDefault(Language::Get("continue"), send)});
}

// Needs a current player for the level. Without a PlayerValue the status falls back to
// FreeCustomer.
std::string UISettingsInterface::PlayerValueString() {
    using SpendingValue = PlayerValue::SpendingValue;
    const Ref<PlayerValue> value = PlayerValue::Current();
    const SpendingValue category = value ? value->SpendingCategory() : SpendingValue::FreeCustomer;
    return fmt::format("Level: {}\r\nStatus: {}", Player::Current()->Level(),
                       Enumeration::Of<SpendingValue>().NameOf(static_cast<int>(category)));
}

namespace {

void SaveReport(const std::string& report) {
    const std::string folder = Device::Current().application.dataFolder + "/Reports/";
    const std::string file = fmt::format("{}report-{}.txt", folder, Clocks::time);
    // The file is written only if MakeFolder succeeded, and the message names the file only if
    // both steps did.
    const bool isSaved = Files::MakeFolder(folder) && Files::Write(file, report);
    Messages::Show(isSaved ? Language::Get("report_saved", {file}) : Language::Get("report_not_saved"), 8);
}

void CopyReport(const std::string& report) {
    Device::Current().SetClipboard(report);
    Messages::Show(Language::Get("report_copied"), 4);
}

// The buttons hold their own copies of the report through [=], since the caller's string may be
// gone when the player presses one.
void OfferReport(const std::string& report) {
    GUIController::ShowDialog(
        Language::Get("make_report"),
        {GUIController::AddTextLabel(Language::Get("report_kept")),
         GUIController::AddButtonBlue(Language::Get("report_copy"), Action<>(nullptr, [=] { CopyReport(report); })),
         GUIController::AddButtonDefault(Language::Get("report_save"),
                                         Action<>(nullptr, [=] { SaveReport(report); }))});
}

}  // namespace

// The address holds the player's data, so it is never logged.
void UISettingsInterface::MakeReport(const std::string& additionalText) {
    const auto sender = Network::ProfileDispatcher::GetCurrent();
    // A missing profile or an id of 0 gives "Unknown". With id 42, a typed text gives "Issue
    // report from 42" and an empty one "Game data from 42".
    const std::string subject = (additionalText.empty() ? "Game data from " : "Issue report from ") +
                                (sender && sender->id != 0 ? std::to_string(sender->id) : "Unknown");
    std::string body = additionalText.empty() ? "" : additionalText + "\n\n";
    if (Player::Current()->GotLoadingError()) body += "Last Load Error:\n" + Player::Current()->LastLoadError() + "\n";
    if (const std::string blockers = Player::GetSaveBlockerList(); !blockers.empty()) body += blockers + "\n";
    body += CurrentBundle::fullInfo() + "\n" + PlayerValueString() + "\n\n";

    const std::string profile = PlayerPrefs::GetString("data_0");
    // Subject and body are escaped because a raw & or line break in them would end the field
    // early.
    const std::string address = fmt::format("mailto:{}?subject={}&body={}", NetworkConfig::HelpEmail(),
                                            StringUtils::EscapeURL(subject), StringUtils::EscapeURL(body));
    // Evaluated from left to right: without a help address no mail program is tried, and the
    // shorter address is opened only after the longer one was refused. True means that an address
    // was accepted, not that the player sent the mail.
    const bool isSent =
        !NetworkConfig::HelpEmail().empty() &&
        (NativeTools::OpenURL(address + StringUtils::EscapeURL(profile)) || NativeTools::OpenURL(address));
    // The fallback uses the unescaped texts and includes the profile, as no address has to carry
    // it.
    if (!isSent) OfferReport(subject + "\n\n" + body + profile + "\n");
}

// Small parts ---------------------------------------------------------------------------------------------------------

void UISystemInfo::Describe(TypeBuilder<UISystemInfo>& type) {
    type.Base<WindowBase>().Field("closeButton", &UISystemInfo::closeButton).Field("infoText", &UISystemInfo::infoText);
}

void UISystemInfo::OnCreate() {
    if (closeButton) closeButton->OnClick.Add(this, [this] { Close(); });
}

void UISystemInfo::Show(const std::string& text) {
    Open();
    infoText->SetText(text);
}

// constinit rules out initialisation at run time, so the event is ready before any static object
// that is set up dynamically.
constinit StaticEvent<> FPSSetButton::OnChosen;

void FPSSetButton::Describe(TypeBuilder<FPSSetButton>& type) {
    type.Base<Component>()
        .Field("Button", &FPSSetButton::button)
        .Field("TargetFPS", &FPSSetButton::targetFPS)
        .Field("ActiveMark", &FPSSetButton::activeMark);
}

void FPSSetButton::OnEnable() {
    if (button) subscriptions.Add<&FPSSetButton::ApplyFPS>(button->OnClick, this);
    subscriptions.Add(OnChosen, this, [this] { RefreshTick(); });
    // The rate may have changed while this button was disabled and not subscribed, so the mark is
    // brought up to date here.
    RefreshTick();
}

// Sets the rate before raising the event, because the handlers compare against the camera. With
// buttons for 30 and 60, once a press on 60 makes the camera report 60, that button's mark goes on
// and the other's goes off.
void FPSSetButton::ApplyFPS() {
    if (GameCamera::Instance()) GameCamera::Instance()->SetTargetFPS(targetFPS);
    OnChosen.Raise();
}

// Without a camera no rate counts as chosen, and the mark is hidden.
void FPSSetButton::RefreshTick() const {
    if (activeMark) activeMark->SetEnabled(GameCamera::Instance() && GameCamera::Instance()->TargetFPS() == targetFPS);
}

}  // namespace Tolvar::SDK
