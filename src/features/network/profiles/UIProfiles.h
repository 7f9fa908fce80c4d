#pragma once

#include <optional>

#include "gui/lists/GUIListDelayed.h"
#include "network/profiles/AccountWidgets.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK::Network {

/// The panel that lists the account's game profiles, and lets the player start and delete them.
class UIProfiles final : public Component {
public:
    static void Describe(TypeBuilder<UIProfiles>& type);

    enum class Modes { Loading, Ready };

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void NoteConnected();
    void NoteDisconnected();
    void NoteSaved(const std::optional<GameProfiles>& list);
    void NoteUser(ProfileInfo& user) { Request(user.id); }
    void Request(int userId);
    Routine<> Fetch(int userId);
    /// Shows `cachedProfiles` within a second, if the panel is visible.
    void Fill();
    void SetDeleteMode(bool isOn);
    void AskForNewProfile() const;

    Ref<GUIListDelayed> profiles;
    Ref<Button> newProfileButton, deleteModeButton;
    Ref<ModeSwitcher> deleteModeSwitcher;  // Modes: off, on.
    StringLocale newProfileTitle = "new_profile_title", newProfileText = "new_profile_ask";
    StringLocale newProfileOkButton = "confirm", newProfileCancelButton = "cancel";
    Ref<ModeSwitcher> modeSwitcher;

    bool isLoading = false, deleteMode = false;
    GameProfiles cachedProfiles;
    int cachedUserId = 0;  // whose towns these are
};

}  // namespace Tolvar::SDK::Network
