/*
 * Gives each social network a button that signs in at once but asks before signing out. The panel
 * makes the buttons, first for the networks already registered and then for later ones as they are
 * announced. Each button holds its network and redraws itself on sign-in and sign-out events, so a
 * click only starts the change and the events show its result.
 */
#include "network/social/UISocialPanel.h"

#include "gui/windows/GUIController.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/social/SocialNetworks.h"

namespace Tolvar::SDK::Network {

void UIItemSocialButton::Describe(TypeBuilder<UIItemSocialButton>& type) {
    type.Base<GUIItem>()
        .Field("button", &UIItemSocialButton::button)
        .Field("socialIconSwitcher", &UIItemSocialButton::socialIconSwitcher)
        .Field("statusSwitcher", &UIItemSocialButton::statusSwitcher)
        .Field("loginSwitcher", &UIItemSocialButton::loginSwitcher)
        .Field("title", &UIItemSocialButton::title)
        .Field("msg", &UIItemSocialButton::msg);
}

void UIItemSocialButton::Init(SocialWrapper& wrapper) {
    GUIItem::Init();
    social = &wrapper;
    if (socialIconSwitcher) socialIconSwitcher->SetMode(std::string_view(wrapper.GetKey()));
    // Init can run again on the same item, so the old subscriptions go first; otherwise one click
    // would be handled twice.
    subscriptions.Clear();
    // The login and logout events are shared by all networks, so a change in one redraws every
    // initialised button. Refresh reads only its own network and is harmless to repeat.
    subscriptions.Add<&UIItemSocialButton::Refresh>(SocialWrapper::OnLogin, this);
    subscriptions.Add<&UIItemSocialButton::Refresh>(SocialWrapper::OnLogout, this);
    subscriptions.Add<&UIItemSocialButton::Click>(button->OnClick, this);
    // Going offline ends the session of a signed-in network. Returning online doesn't sign in
    // again here.
    subscriptions.Add(ProfileDispatcher::OnModeChange, this, [this] {
        if (ProfileDispatcher::OfflineMode() && social && social->isLoggedIn()) social->Logout();
    });
    Refresh();
}

void UIItemSocialButton::Deinit() {
    subscriptions.Clear();
    GUIItem::Deinit();
}

void UIItemSocialButton::Refresh() {
    // OnEnable may call this before Init has supplied a network.
    if (!social) return;
    statusSwitcher->SetMode(social->isLoggedIn() ? StatusModes::On : StatusModes::Off);
    if (loginSwitcher) loginSwitcher->SetMode(social->IsAutoLogin() ? 1 : 0);
}

void UIItemSocialButton::Click() {
    if (ProfileDispatcher::OfflineMode()) {
        return GUIController::ShowDialog(
            title.Text(), {GUIController::AddTextLabel(msg.Text()), GUIController::AddButtonConfirm({})});
    }
    // Signing in needs no question. Signing out does, and Logout runs only from the confirm
    // button.
    if (!social->isLoggedIn()) return social->Login();
    GUIController::ShowDialog(
        Language::Get("warning"),
        {GUIController::AddTextLabel(Language::Get("logout_ask")),
         GUIController::AddButtonRed(Language::Get("confirm"), Bind<&SocialWrapper::Logout>(social.Get())),
         GUIController::AddButtonDefault(Language::Get("cancel"), {})});
}

void UISocialPanel::Describe(TypeBuilder<UISocialPanel>& type) {
    type.Base<Component>().Field("socialsList", &UISocialPanel::socialsList);
}

void UISocialPanel::OnCreate() {
    // Without a manager there are no networks to list yet, but the subscription below still adds
    // those that register later.
    if (const Ref<SocialNetworks> manager = SocialNetworks::Instance()) {
        for (const Owned<SocialWrapper>& wrapper : manager->Socials()) AddButton(*wrapper);
    }
    SocialNetworks::OnSocialRegister.Add<&UISocialPanel::AddButton>(this);
}

}  // namespace Tolvar::SDK::Network
