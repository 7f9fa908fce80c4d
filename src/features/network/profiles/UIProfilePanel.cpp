/*
 * Shows the current profile's name and picture, and sends a changed name to the dispatcher. It
 * refreshes when a profile is loaded or changed, when the panel is enabled, and when the avatar
 * index is complete, since the picture may only be available then.
 */
#include "network/profiles/UIProfilePanel.h"

#include "core/localisation/Language.h"
#include "engine/text/Utf8.h"
#include "gui/toasts/SoaringText.h"
#include "network/profiles/AvatarsController.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"

namespace Tolvar::SDK::Network {

void UIProfilePanel::Describe(TypeBuilder<UIProfilePanel>& type) {
    type.Base<Component>().Field("avatar", &UIProfilePanel::avatar).Field("nickname", &UIProfilePanel::nickname);
}

void UIProfilePanel::OnCreate() {
    // This must be read before the first ShowPicture, which replaces the texture.
    if (avatar) defaultTexture = avatar->GetTexture();
    nickname->OnChangeText.Add<&UIProfilePanel::Rename>(this);
    ProfileDispatcher::OnLoadProfile.Add<&UIProfilePanel::Show>(this);
    ProfileDispatcher::OnProfileChange.Add<&UIProfilePanel::Show>(this);
    AvatarsController::OnIndexComplete.Add<&UIProfilePanel::ShowPicture>(this);
}

void UIProfilePanel::OnEnable() { Show(*ProfileDispatcher::GetCurrent()); }

void UIProfilePanel::Show(ProfileInfo& record) {
    if (!record.IsCurrent()) return;
    profile = Shared<ProfileInfo>(&record);
    nickname->SetText(record.name);
    ShowPicture();
}

void UIProfilePanel::ShowPicture() {
    // The avatar index can be completed before a profile was shown, so a missing profile counts as
    // one with the default avatar.
    const bool isDefault = !profile || profile->photoUrl == ProfileController::DEFAULT_AVATAR;
    const Ref<Texture> picture = isDefault ? nullptr : AvatarsController::GetAvatar(profile->photoUrl);
    ShowAvatar(avatar, picture ? picture : defaultTexture);
}

void UIProfilePanel::Rename(const std::string& name) {
    constexpr size_t LongestName = 32;
    const std::string_view trimmed = Utf8::Cut16(Utf8::Trim(name), 0, LongestName);
    if (trimmed.empty()) {
        // A blank name is not sent; the field goes back to the last known one.
        nickname->SetText(profile->name);
    } else {
        ProfileDispatcher::SetCurrentData(std::string(trimmed), {});
    }
    // Both sides are trimmed, so only a real cut is announced: 40 Latin letters become 32 and show
    // the message, while spaces around a short name don't.
    if (trimmed.size() < Utf8::Trim(name).size()) {
        SoaringText::Show(Language::Get("name_cut", {std::to_string(LongestName)}), 2.5f);
    }
}

}  // namespace Tolvar::SDK::Network
