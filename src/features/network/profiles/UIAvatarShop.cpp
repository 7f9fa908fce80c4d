/*
 * Lists the downloaded avatars and lets the player try one before confirming it. A tapped row
 * reports its identifier to the owning shop and its picture through a static event, which the shop
 * uses for the preview. The choice lives in selectedAvatar and reaches the profile only through
 * the confirm button.
 */
#include "network/profiles/UIAvatarShop.h"

#include "engine/text/Utf8.h"
#include "network/profiles/AvatarsController.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"

namespace Tolvar::SDK::Network {

void AvatarPrefab::Describe(TypeBuilder<AvatarPrefab>& type) {
    type.Base<GUIItem>()
        .Field("image", &AvatarPrefab::image)
        .Field("button", &AvatarPrefab::button)
        .Field("selectModeSwitcher", &AvatarPrefab::selectModeSwitcher)
        .Field("activeModeSwitcher", &AvatarPrefab::activeModeSwitcher);
}

void AvatarPrefab::Init(IAvatarShop& shop, const Ref<Texture>& picture, std::string identifier, bool isInUse) {
    GUIItem::Init();
    ShowAvatar(image, picture);
    avatarName = std::move(identifier);
    owner = &shop;
    selectModeSwitcher->SetMode(isInUse ? 1 : 0);
    activeModeSwitcher->SetMode(isInUse ? 1 : 0);
    // A second Init on the same row must not leave two handlers, or one tap would select twice.
    button->OnClick.Clear();
    button->OnClick.Add<&AvatarPrefab::Select>(this);
}

void AvatarPrefab::Select() {
    // The shop deselects all its rows here, this one included, so the row may mark itself only
    // afterwards.
    owner->SelectAvatar(avatarName);
    selectModeSwitcher->SetMode(1);
    OnSelectAvatar.Raise(image->GetTexture());
}

void UIAvatarShop::Describe(TypeBuilder<UIAvatarShop>& type) {
    type.Base<Component>()
        .Field("confirmButton", &UIAvatarShop::confirmButton)
        .Field("list", &UIAvatarShop::list)
        .Field("selected", &UIAvatarShop::selected);
}

void UIAvatarShop::OnCreate() {
    AvatarPrefab::OnSelectAvatar.Add<&UIAvatarShop::Preview>(this);
    // A download run replaces all textures.
    AvatarsController::OnIndexComplete.Add<&UIAvatarShop::OnEnable>(this);
    confirmButton->OnClick.Add(this, [this] {
        // The choice is empty until the first Fill has got past its wait for the avatars.
        if (!selectedAvatar.empty()) ProfileDispatcher::SetCurrentData({}, selectedAvatar);
    });
}

Routine<> UIAvatarShop::Fill() {
    co_await AvatarsController::GetAvatars();
    list->Clear();
    // Each fill starts again from the profile's own avatar, so a choice that wasn't confirmed is
    // dropped.
    selectedAvatar = ProfileDispatcher::GetCurrent()->photoUrl;
    if (selectedAvatar.empty() || Utf8::Trim(selectedAvatar) == "default") {
        selectedAvatar = ProfileController::DEFAULT_AVATAR;
    }
    Preview(AvatarsController::GetAvatar(selectedAvatar));
    for (const auto& [key, texture] : AvatarsController::Avatars()) {
        // Identifiers carry the prefix and the keys of the avatar table don't, so it is added
        // before the comparison with the choice.
        const std::string identifier = std::string(ProfileInfo::AvatarPrefix) + key;
        list->GetItem<AvatarPrefab>()->Init(*this, texture.Get(), identifier, identifier == selectedAvatar);
    }
}

void UIAvatarShop::SelectAvatar(const std::string& identifier) {
    for (const Ref<AvatarPrefab>& item : list->Items<AvatarPrefab>()) item->Deselect();
    selectedAvatar = identifier;
}

}  // namespace Tolvar::SDK::Network
