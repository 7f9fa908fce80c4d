#pragma once

#include "gui/lists/GUIList.h"
#include "gui/windows/WindowBase.h"
#include "network/profiles/AccountWidgets.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK::Network {

/// The row of one cloud save, with buttons that load and delete it.
class SaveUIItem final : public GUIItem, public DeleteQuestion {
public:
    static void Describe(TypeBuilder<SaveUIItem>& type);

    /// Raised when the server has deleted a save.
    static inline StaticEvent<const SaveInfo&> OnDeleted;

    using GUIItem::Init;
    void Init(const SaveInfo& save);
    void Deinit() override;

private:
    void Load();
    Routine<> Delete(SaveInfo save);

    Ref<UIInfoItems> savedata;
    Ref<Label> datetime;
    Ref<Button> loadButton, deleteButton;

    SaveInfo info;
    Subscriptions subscriptions;
};

/// The row of one game profile. Selecting it unfolds its saves and folds the other rows.
class ProfileUIItem final : public GUIItem, public DeleteQuestion {
public:
    static void Describe(TypeBuilder<ProfileUIItem>& type);
    ProfileUIItem() : DeleteQuestion{"title_delete_profile", "text_delete_profile", "confirm"} {}

    /// `Active` is the profile in use, and `Local` one without a cloud save.
    enum class ProfileModes { Active, Off, DeleteMode, Local };

    static inline StaticEvent<ProfileUIItem&> OnSelect;

    using GUIItem::Init;
    void Init(const GameProfileInfo& profile, bool deleteMode);
    void Deinit() override;
    void Select() { OnSelect.Raise(*this); }

private:
    void NoteSelection(ProfileUIItem& selected);
    void SelectIfInUse(ProfileInfo& user);
    void Remove(int id);

    Ref<Button> selectButton, removeProfileButton;
    Ref<UIInfoItems> savedata;
    Ref<Label> createdAt, datetime;
    Ref<GUIList> saves;
    Ref<ModeSwitcher> activeModeSwitcher;
    Ref<ModeSwitcher> selectModeSwitcher;  // Modes: folded, unfolded.

    int profileId = 0;
    Subscriptions subscriptions;
};

/// A window that shows the newest saves of two game profiles side by side.
class UIHotLoad final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIHotLoad>& type);

    /// Fills the window and queues its opening. Both of its own buttons only close it.
    void Init(const GameProfileInfo& current, const GameProfileInfo& old);

private:
    void OnOpen() override;

    Ref<Label> message1;
    StringLocale message1Tag;  // {0} is the old profile's level
    Ref<SaveUIItem> currentSave, oldSave;
    Ref<Button> currentSaveButton, oldSaveButton;
};

}  // namespace Tolvar::SDK::Network
