/*
 * Keeps a cached list of the account's game profiles and shows it as rows. Connection, sign-in,
 * deletion, the return from a pause and the toggling of delete mode all lead to Request, which
 * lets one Fetch run at a time. Fetch updates the cache and calls Fill, which builds the rows if
 * the panel is visible. A finished upload brings its own list and goes straight to Fill.
 */
#include "network/profiles/UIProfiles.h"

#include "core/extensions/FlagScope.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/profiles/ProfileItems.h"

namespace Tolvar::SDK::Network {

void UIProfiles::Describe(TypeBuilder<UIProfiles>& type) {
    type.Base<Component>()
        .Field("profiles", &UIProfiles::profiles)
        .Field("newProfileButton", &UIProfiles::newProfileButton)
        .Field("deleteModeButton", &UIProfiles::deleteModeButton)
        .Field("deleteModeSwitcher", &UIProfiles::deleteModeSwitcher)
        .Field("newProfileTitle", &UIProfiles::newProfileTitle)
        .Field("newProfileText", &UIProfiles::newProfileText)
        .Field("newProfileOkButton", &UIProfiles::newProfileOkButton)
        .Field("newProfileCancelButton", &UIProfiles::newProfileCancelButton)
        .Field("modeSwitcher", &UIProfiles::modeSwitcher);
}

void UIProfiles::OnCreate() {
    modeSwitcher->SetMode(Modes::Loading);
    ProfileController::OnConnectionFailed.Add<&UIProfiles::NoteDisconnected>(this);
    ProfileController::OnConnectionSuccess.Add<&UIProfiles::NoteConnected>(this);
    ProfileDispatcher::OnSave.Add<&UIProfiles::NoteSaved>(this);
    // Delete mode ends with a deletion, so the player has to switch it on again before deleting
    // another profile.
    ProfileDispatcher::OnProfileDelete.Add(this, [this] {
        SetDeleteMode(false);
        NoteConnected();
    });
    // Only the cache is corrected here, without a new request. A profile whose last save is gone
    // stays in the list.
    SaveUIItem::OnDeleted.Add(this, [this](const SaveInfo& deleted) {
        for (GameProfileInfo& profile : cachedProfiles) {
            std::erase_if(profile.saves, [&](const SaveInfo& save) { return save.id == deleted.id; });
        }
    });
    Delay::OnPaused.Add(this, [this](bool isPaused) {
        // The account is read when the queued call runs, not when the pause ends, so a sign-in in
        // between is respected.
        if (!isPaused) Delay::Call(Action<>(this, [this] { Request(ProfileDispatcher::TolvarUserId); }));
    });
    newProfileButton->OnClick.Add<&UIProfiles::AskForNewProfile>(this);
    deleteModeButton->OnClick.Add(this, [this] {
        SetDeleteMode(!deleteMode);
        NoteConnected();
    });
    SetDeleteMode(false);
    if (ProfileController::IsInitializing()) NoteConnected();
}

void UIProfiles::OnEnable() {
    if (ProfileDispatcher::OfflineMode()) return;
    // With an empty cache there is nothing to show yet, so the server is asked. Otherwise the
    // cached rows are built again without a request.
    if (cachedProfiles.empty()) return Request(ProfileDispatcher::TolvarUserId);
    SetDeleteMode(false);
    modeSwitcher->SetMode(Modes::Loading);
    Delay::Call(Action<>(Bind<&UIProfiles::Fill>(this)));
}

// Drops what is still queued for this panel, such as the delayed building of rows; the next
// OnEnable starts it again.
void UIProfiles::OnDisable() { Delay::RemoveQueue(this); }

void UIProfiles::NoteConnected() {
    // This method runs on each connection, deletion and switch of delete mode. Removing the
    // handler first keeps it subscribed once.
    ProfileDispatcher::OnLoadProfile.Remove<&UIProfiles::NoteUser>(this);
    ProfileDispatcher::OnLoadProfile.Add<&UIProfiles::NoteUser>(this);
    Request(ProfileDispatcher::TolvarUserId);
}

void UIProfiles::NoteDisconnected() {
    ProfileDispatcher::OnLoadProfile.Remove<&UIProfiles::NoteUser>(this);
    // Only the rows go. The cache stays, so the panel can show it again when it is next enabled.
    profiles->Clear();
}

void UIProfiles::NoteSaved(const std::optional<GameProfiles>& list) {
    // An upload without a list in its answer must not wipe the towns already known.
    if (!list || list->empty()) return;
    cachedProfiles = *list;
    Delay::Call(Action<>(Bind<&UIProfiles::Fill>(this)));
}

// The request runs on the scheduler, because the panel is inactive while its window is closed.
void UIProfiles::Request(int userId) {
    // An id of 0 means that nobody is signed in. An id other than the present account's comes from
    // an outdated event or another user's profile, and is ignored too.
    if (IsDead() || isLoading || userId == 0 || userId != ProfileDispatcher::TolvarUserId) return;
    // The exchange returns the former owner of the cache. If that was 5 and the new id is 7, the
    // list is cleared, so one account never sees another's towns. For the same id it stays, and
    // survives a failed request.
    if (std::exchange(cachedUserId, userId) != userId) cachedProfiles.clear();
    modeSwitcher->SetMode(Modes::Loading);
    Delay::Coroutine(Fetch(userId));
}

Routine<> UIProfiles::Fetch(int userId) {
    std::optional<GameProfiles> list;
    {
        // The flag must be down again before the code below runs, because both Request and Fill
        // return at once while it is set.
        const FlagScope loading(isLoading);
        list = co_await ProfileController::GetListProfiles(userId);
    }
    // A sign-in may have changed the account meanwhile.
    if (userId != ProfileDispatcher::TolvarUserId) co_return Request(ProfileDispatcher::TolvarUserId);
    // A list is empty if the request has failed, or if no town has been uploaded yet.
    if (list && !list->empty()) cachedProfiles = *std::move(list);
    // After a failed request, the older list of the same account is still shown.
    if (!cachedProfiles.empty()) co_return Fill();
    const auto repeat = [this] {
        if (IsActiveAndEnabled()) Request(ProfileDispatcher::TolvarUserId);
    };
    // Tries again later, but only while the panel is visible. If it is hidden by then, the empty
    // cache makes the next OnEnable send the request.
    Delay::CallIn(Action<>(this, repeat), ProfileController::CONNECT_TIME_DELAY, this);
}

void UIProfiles::Fill() {
    // Leaving early loses nothing: a running Fetch fills the panel when it is done, and a hidden
    // panel is filled from the cache in OnEnable.
    if (IsDead() || isLoading || !IsActiveAndEnabled() || NetworkController::TechMode()) return;
    const auto show = [this] {
        modeSwitcher->SetMode(Modes::Ready);
        // The rows read from a copy that is taken together with their number, so an index stays
        // valid even if the cache changes before a row is initialised.
        const auto init = [this, list = cachedProfiles](GUIItem& item, int index) {
            dynamic_cast<ProfileUIItem&>(item).Init(list[index], deleteMode);
        };
        profiles->InitPack(static_cast<int>(cachedProfiles.size()), {this, init});
    };
    Delay::CallInQueueLate(Action<>(this, show), this, 1);
}

void UIProfiles::SetDeleteMode(bool isOn) {
    deleteMode = isOn;
    deleteModeSwitcher->SetMode(isOn ? 1 : 0);
}

void UIProfiles::AskForNewProfile() const {
    // Captures nothing, so it doesn't depend on this panel, whose window it closes.
    const auto start = [] {
        GUIManager::CloseAllWindows(true);
        ProfileDispatcher::NewProfile();
    };
    GUIController::ShowDialog(newProfileTitle.Text(),
                              {GUIController::AddTextLabel(newProfileText.Text()),
                               GUIController::AddButtonDefault(newProfileOkButton.Text(), start),
                               GUIController::AddButtonRed(newProfileCancelButton.Text(), {})});
}

}  // namespace Tolvar::SDK::Network
