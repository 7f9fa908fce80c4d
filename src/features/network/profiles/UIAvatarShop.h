#pragma once

#include "gui/lists/GUIList.h"
#include "network/profiles/AccountWidgets.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK::Network {

class IAvatarShop {
public:
    virtual ~IAvatarShop() = default;
    virtual void SelectAvatar(const std::string& identifier) = 0;
};

/// One avatar in the list of a UIAvatarShop.
class AvatarPrefab final : public GUIItem {
public:
    static void Describe(TypeBuilder<AvatarPrefab>& type);

    /// Raised with the picture of the avatar that was tapped.
    static inline StaticEvent<const Ref<Texture>&> OnSelectAvatar;

    using GUIItem::Init;
    void Init(IAvatarShop& shop, const Ref<Texture>& picture, std::string identifier, bool isInUse);
    void Select();
    void Deselect() { selectModeSwitcher->SetMode(0); }

private:
    Ref<TextureImage> image;
    Ref<Button> button;
    Ref<ModeSwitcher> selectModeSwitcher;  // Modes: Off, Select.
    Ref<ModeSwitcher> activeModeSwitcher;  // Modes: Off, Active.

    std::string avatarName;
    Ref<IAvatarShop> owner;
};

/// The panel in which the player picks one of the server's avatars.
class UIAvatarShop final : public Component, public IAvatarShop {
public:
    static void Describe(TypeBuilder<UIAvatarShop>& type);

    void SelectAvatar(const std::string& identifier) override;

    void OnCreate() override;
    void OnEnable() override { Restart(filling, Fill()); }

private:
    Routine<> Fill();
    void Preview(const Ref<Texture>& picture) { ShowAvatar(selected, picture); }

    Ref<Button> confirmButton;
    Ref<GUIList> list;
    Ref<TextureImage> selected;

    std::string selectedAvatar;
    RoutineRef<> filling;
};

}  // namespace Tolvar::SDK::Network
