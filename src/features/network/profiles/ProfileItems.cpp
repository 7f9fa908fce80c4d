/*
 * Shows saves and game profiles as rows, and offers a choice between two profiles in a window.
 * ProfileUIItem fills its list with SaveUIItem rows, and clicks go on to ProfileDispatcher and
 * ProfileController. Rows are reused, so each Init drops the subscriptions of the former content
 * before it adds new ones. Actions that finish later compare ids to find out whether the row still
 * shows what they were started for.
 */
#include "network/profiles/ProfileItems.h"

#include "gui/windows/GUIManager.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"

namespace Tolvar::SDK::Network {

namespace {

// Parses the dates back with the pattern they were written in, because the text begins with the
// day: compared as text, day 31 of one month would beat day 1 of the next. Of saves with the same
// minute the first wins, and a profile without saves gives an empty SaveInfo with id 0.
SaveInfo NewestSave(const GameProfileInfo& profile) {
    const auto date = [](const SaveInfo& save) { return DateTime::Parse(save.datetime, SaveInfo::DatePattern); };
    return profile.saves.empty() ? SaveInfo() : std::ranges::max(profile.saves, {}, date);
}

}  // namespace

// SaveUIItem ----------------------------------------------------------------------------------------------------------

void SaveUIItem::Describe(TypeBuilder<SaveUIItem>& type) {
    type.Base<GUIItem>()
        .Field("savedata", &SaveUIItem::savedata)
        .Field("datetime", &SaveUIItem::datetime)
        .Field("loadButton", &SaveUIItem::loadButton)
        .Field("deleteButton", &SaveUIItem::deleteButton);
    DescribeFields(type);
}

void SaveUIItem::Init(const SaveInfo& save) {
    GUIItem::Init();
    // Load reads this copy at the time of the click, so the button follows the row's present
    // content.
    info = save;
    datetime->SetText(save.datetime);
    savedata->Init(save.data);
    subscriptions.Clear();
    subscriptions.Add<&SaveUIItem::Load>(loadButton->OnClick, this);
    // A row may come without a delete button, and then only offers loading.
    if (!deleteButton) return;
    subscriptions.Add(deleteButton->OnClick, this, [this] {
        // The save is copied when the question is asked. If the row is filled with another save
        // before the answer, the one asked about is still the one deleted.
        AskToDelete(Action<>(this, [this, asked = info] { Delay::Coroutine(Delete(asked)); }));
    });
}

void SaveUIItem::Deinit() {
    subscriptions.Clear();
    GUIItem::Deinit();
}

void SaveUIItem::Load() { ProfileDispatcher::Load(ProfileDispatcher::TolvarUserId, info.profileID, info.id); }

Routine<> SaveUIItem::Delete(SaveInfo save) {
    if (!co_await ProfileController::DeleteSave(save.profileID, save.id)) co_return;
    // Raised before the row is checked, so listeners learn of the deletion even if the row is gone
    // or shows another save by now. If the server refuses, the row and its listeners notice
    // nothing.
    OnDeleted.Raise(save);
    if (IsDead() || info.id != save.id) co_return;  // the list may have reused this row
    Deinit();
    GetObject().SetActive(false);
}

// ProfileUIItem -------------------------------------------------------------------------------------------------------

void ProfileUIItem::Describe(TypeBuilder<ProfileUIItem>& type) {
    type.Base<GUIItem>()
        .Field("selectButton", &ProfileUIItem::selectButton)
        .Field("removeProfileButton", &ProfileUIItem::removeProfileButton)
        .Field("savedata", &ProfileUIItem::savedata)
        .Field("createdAt", &ProfileUIItem::createdAt)
        .Field("datetime", &ProfileUIItem::datetime)
        .Field("saves", &ProfileUIItem::saves)
        .Field("activeModeSwitcher", &ProfileUIItem::activeModeSwitcher)
        .Field("selectModeSwitcher", &ProfileUIItem::selectModeSwitcher);
    DescribeFields(type);
}

void ProfileUIItem::Init(const GameProfileInfo& profile, bool deleteMode) {
    GUIItem::Init();
    profileId = profile.id;
    subscriptions.Clear();
    // Each row listens for the selection of any row, which is how it loses its own mark when
    // another is chosen.
    subscriptions.Add<&ProfileUIItem::NoteSelection>(OnSelect, this);
    subscriptions.Add<&ProfileUIItem::SelectIfInUse>(ProfileDispatcher::OnLoadProfile, this);
    subscriptions.Add<&ProfileUIItem::Select>(selectButton->OnClick, this);
    // The number is taken at the click, so a row that is refilled during the question doesn't
    // remove its new profile.
    subscriptions.Add(removeProfileButton->OnClick, this,
                      [this] { AskToDelete(Action<>(this, [this, id = profileId] { Remove(id); })); });

    saves->Clear();
    for (const SaveInfo& save : profile.saves) saves->GetItem<SaveUIItem>()->Init(save);
    // A profile without saves gets the Local mode even if it is in use or the list is in delete
    // mode.
    if (profile.saves.empty()) {
        savedata->Init();
        ShowPlainText(datetime, "?");
        activeModeSwitcher->SetMode(ProfileModes::Local);
    } else {
        savedata->Init(profile.saves.front().data);
        ShowPlainText(datetime, profile.saves.front().datetime);
        // The profile in use is tested first, so it shows as Active in delete mode too.
        activeModeSwitcher->SetMode(profileId == ProfileDispatcher::TolvarProfileId() ? ProfileModes::Active
                                    : deleteMode                                      ? ProfileModes::DeleteMode
                                                                                      : ProfileModes::Off);
    }
    ShowPlainText(createdAt, profile.datetime);
    selectModeSwitcher->SetMode(0);
}

void ProfileUIItem::Deinit() {
    subscriptions.Clear();
    if (activeModeSwitcher) activeModeSwitcher->SetMode(0);
    if (selectModeSwitcher) selectModeSwitcher->SetMode(0);
    GUIItem::Deinit();
}

void ProfileUIItem::NoteSelection(ProfileUIItem& selected) {
    // A selected row changes from 0 to 1, or back to 0 if it was marked already. Any other row
    // goes to 0, so two rows don't stay marked together.
    selectModeSwitcher->SetMode(&selected == this && selectModeSwitcher->Mode() == 0 ? 1 : 0);
}

// Compares by game profile, as the event is also raised for friends' records. Only the number is
// kept for the delayed call, and by then the row may be destroyed, released or filled with another
// profile, hence the three checks.
void ProfileUIItem::SelectIfInUse(ProfileInfo& user) {
    const auto select = [this, id = user.activeProfileID] {
        if (!IsDead() && IsInitialized() && profileId == id) Select();
    };
    Delay::CallIn(Action<>(this, select), 0.1);
}

void ProfileUIItem::Remove(int id) {
    ProfileDispatcher::DeleteProfile(id);
    // DeleteProfile refuses the profile in use, so its row must stay. Handlers of the deletion may
    // also have destroyed or refilled this row already.
    if (IsDead() || profileId != id || id == ProfileDispatcher::TolvarProfileId()) return;
    Deinit();
    GetObject().SetActive(false);
}

// UIHotLoad -----------------------------------------------------------------------------------------------------------

void UIHotLoad::Describe(TypeBuilder<UIHotLoad>& type) {
    type.Base<WindowBase>()
        .Field("message1", &UIHotLoad::message1)
        .Field("message1Tag", &UIHotLoad::message1Tag)
        .Field("currentSave", &UIHotLoad::currentSave)
        .Field("oldSave", &UIHotLoad::oldSave)
        .Field("currentSaveButton", &UIHotLoad::currentSaveButton)
        .Field("oldSaveButton", &UIHotLoad::oldSaveButton);
}

void UIHotLoad::Init(const GameProfileInfo& current, const GameProfileInfo& old) {
    OpenWindowQueued();
    // The message names the level of the old profile, while each side shows its profile's newest
    // save by date, whatever order the server sent.
    message1->SetText(message1Tag.Get({std::to_string(old.level)}));
    oldSave->Init(NewestSave(old));
    currentSave->Init(NewestSave(current));
}

void UIHotLoad::OnOpen() {
    for (const Ref<Button>& button : {currentSaveButton, oldSaveButton}) {
        // Either button closes the window, and no load is started from here.
        subscriptions.Add(button->OnClick, this, [this] { Close(); });
    }
}

}  // namespace Tolvar::SDK::Network
