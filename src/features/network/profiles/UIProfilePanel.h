#pragma once

#include "gui/texts/TextKinds.h"
#include "network/profiles/AccountWidgets.h"

namespace Tolvar::SDK::Network {

/// Shows the signed-in user's avatar and name, and lets the player change the name.
class UIProfilePanel final : public Component {
public:
    static void Describe(TypeBuilder<UIProfilePanel>& type);

    void OnCreate() override;
    void OnEnable() override;

private:
    void Show(ProfileInfo& record);
    void ShowPicture();
    void Rename(const std::string& name);

    Ref<TextureImage> avatar;  // its texture in the template is the default picture
    Ref<EditableText> nickname;

    Shared<ProfileInfo> profile;
    Ref<Texture> defaultTexture;
};

}  // namespace Tolvar::SDK::Network
