#pragma once

#include "core/localisation/StringLocale.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/events/Subscriptions.h"
#include "gui/lists/GUIList.h"
#include "network/social/SocialWrapper.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK::Network {

/// The button that signs in to one social network, and out of it.
class UIItemSocialButton final : public GUIItem {
public:
    static void Describe(TypeBuilder<UIItemSocialButton>& type);

    enum class StatusModes { Off, On };

    using GUIItem::Init;
    void Init(SocialWrapper& wrapper);
    void Deinit() override;

    void OnEnable() override { Refresh(); }

private:
    void Refresh();
    void Click();

    Ref<Button> button;
    Ref<ModeSwitcher> socialIconSwitcher;  // Its modes are named after the keys of the networks.
    Ref<ModeSwitcher> statusSwitcher;
    Ref<ModeSwitcher> loginSwitcher;  // Modes: manual sign-in, automatic sign-in.
    StringLocale title = "offline_title", msg = "offline_msg";

    Ref<SocialWrapper> social;
    Subscriptions subscriptions;
};

/// Lists a UIItemSocialButton for each social network.
class UISocialPanel final : public Component {
public:
    static void Describe(TypeBuilder<UISocialPanel>& type);

    void OnCreate() override;

private:
    void AddButton(SocialWrapper& wrapper) { socialsList->GetItem<UIItemSocialButton>()->Init(wrapper); }

    Ref<GUIList> socialsList;
};

}  // namespace Tolvar::SDK::Network
