/*
 * Keeps the signed-in user, the friend lists and the known records in static state, and runs the
 * loading, creating and deleting of game profiles. A cloud load goes from Load to Fetch, which
 * fills a shared dictionary behind the waiting window, and then to Play, which passes it to the
 * account for the own user or to Visit for another one. Longer work runs in coroutines that the
 * callers don't wait for, so outcomes arrive as events and messages. Init must run before loaded
 * players are linked to their records.
 */
#include "network/profiles/ProfileDispatcher.h"

#include "core/data/PlayerPrefs.h"
#include "core/data/StringUtils.h"
#include "core/extensions/ExDictionary.h"
#include "core/extensions/NativeTools.h"
#include "core/facades/Statistics.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/GCF.h"
#include "core/runtime/Messages.h"
#include "engine/input/PressGuard.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/shop/ShopWindow.h"
#include "network/profiles/Account.h"
#include "network/profiles/ProfileController.h"
#include "network/server/NetworkConfig.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK::Network {

namespace {

constexpr std::string_view DispatcherError = "[ProfileDispatcher] ";
constexpr float FailureMessageSeconds = 3;

// Leaves the preferences untouched if the number is the same, which spares a needless save.
void StoreNumber(std::string_view key, int number) {
    if (PlayerPrefs::GetInt(key) == number) return;
    PlayerPrefs::SetInt(key, number);
    PlayerPrefs::Save();
}

void ShowFailure(std::string_view textKey) { Messages::Show(Language::Get(textKey), FailureMessageSeconds); }

// Asks for the current player again in each frame, so it also follows a player that was replaced
// during the wait. If nothing is loading, it returns without waiting for a frame.
Routine<> WaitForRunningLoads() {
    while (PlayerSceneManager::IsLoading() || Player::Current()->IsLoading()) co_await Frame();
}

}  // namespace

// Before a sign-in TolvarUserId is 0, so the default record with id 0 counts as the current user.
bool ProfileInfo::IsCurrent() const { return id == ProfileDispatcher::TolvarUserId; }

void ProfileDispatcher::Init() {
    Player::OnAfterLoaded.Add<&ProfileDispatcher::RegisterProfileOnLoad>();
    // The id is read when the event is raised, not here, so a later sign-in is respected. The two
    // zeros choose the local profile, which ends a visit.
    ShopWindow::OnGoHome.Add([] { Load(TolvarUserId, 0, 0); });
}

// Forgets the user and all records. The stored offline mode, profile number and device id stay in
// the preferences, and the event handlers stay attached.
void ProfileDispatcher::Reset() {
    TolvarUserId = UserRules = 0;
    Friends = Requests = Invoked = Removed = {};
    index = indexProfiles = {};
}

// The account ---------------------------------------------------------------------------------------------------------

bool ProfileDispatcher::OfflineMode() { return PlayerPrefs::GetInt(OfflineModeKey) > 0; }

void ProfileDispatcher::SetOfflineMode(bool isOffline) {
    if (OfflineMode() == isOffline) return;
    // Stored before the user is removed and the event is raised, so code that asks OfflineMode
    // from there on gets the new mode.
    StoreNumber(OfflineModeKey, isOffline ? 1 : 0);
    if (isOffline) ProfileController::RemoveUser(TolvarUserId);
    OnModeChange.RaiseAndLog(DispatcherError);
}

int ProfileDispatcher::TolvarProfileId() { return PlayerPrefs::GetInt(ProfileIdKey); }

void ProfileDispatcher::SetTolvarProfileId(int id) { StoreNumber(ProfileIdKey, id); }

std::string ProfileDispatcher::TolvarDeviceId() {
    // An id of nothing but blanks counts as missing. ResetDevice writes the new id to the
    // preferences, which is why it is read from there again.
    if (Utf8::Trim(PlayerPrefs::GetString(DeviceIdKey)).empty()) ResetDevice();
    return PlayerPrefs::GetString(DeviceIdKey);
}

// The tick count makes the hashed text differ from call to call; the device's id and model alone
// would give the same device its old id back.
void ProfileDispatcher::ResetDevice() {
    PlayerPrefs::SetString(DeviceIdKey, StringUtils::Md5Sum(std::to_string(Clocks::DateTimeNow().ticks) +
                                                                NativeTools::DeviceId() + NativeTools::DeviceModel(),
                                                            NetworkConfig::DeviceIdSalt()));
    PlayerPrefs::Save();
}

// Users ---------------------------------------------------------------------------------------------------------------

Shared<ProfileInfo> ProfileDispatcher::Get(int userId) {
    // Makes GetCurrent return a record even before a sign-in, which AddDataAsCurrent and
    // SetCurrentData rely on, as they use it without a check. AddData stores the record before it
    // raises its event, so a handler that calls Get(0) finds it and doesn't come here again.
    if (userId == 0 && !index.contains(0)) {
        AddData(*MakeShared<ProfileInfo>(0, ProfileController::DEFAULT_NAME, ProfileController::DEFAULT_AVATAR, 0,
                                         std::to_string(Clocks::time), "EN", 0));
    }
    return ExDictionary::GetOrDefault(index, userId);
}

Shared<ProfileInfo> ProfileDispatcher::GetProfile(int profileId) {
    return ExDictionary::GetOrDefault(indexProfiles, profileId);
}

// The two indexes treat a repeat differently. If user 9 is known and a new record of 9 with game
// profile 31 arrives, the index of users keeps the old record, while profile 31 now leads to the
// new one. To replace a user's record, erase it first, as AddDataAsCurrent does.
void ProfileDispatcher::AddData(ProfileInfo& record, bool addProfile) {
    // Shares ownership of the caller's record, so it stays alive while the handlers run even if
    // one of them removes it from the index.
    const Shared<ProfileInfo> held(&record);
    if (!addProfile) index.try_emplace(record.id, held);
    indexProfiles[record.activeProfileID] = held;
    OnLoadProfile.RaiseAndLog(DispatcherError, record);
}

void ProfileDispatcher::AddDataAsCurrent(ProfileInfo& record) {
    // Must be read before TolvarUserId changes. The shared pointer also keeps the old record alive
    // once it is erased below.
    const Shared<ProfileInfo> previous = GetCurrent();
    // The running game passes to the new record, so a sign-in doesn't part the user from the
    // Player already shown.
    if (previous->instance) record.instance = previous->instance;
    index.erase(previous->id);
    index.erase(record.id);  // a sign-in may adopt an account that was known as a friend's
    // Set before AddData, so that handlers of OnLoadProfile already see the new record as the
    // current one.
    TolvarUserId = record.id;
    if (Player::Current()) Player::Current()->ProfileId = record.id;
    AddData(record);
    OnAddDataAsCurrent.RaiseAndLog(DispatcherError, record);
}

// Changes the record at once and starts the request without waiting for it, so windows can show
// the new name or avatar straight away. A missing argument leaves that field alone.
void ProfileDispatcher::SetCurrentData(std::optional<std::string> name, std::optional<std::string> avatar) {
    const Shared<ProfileInfo> record = GetCurrent();
    if (name) record->name = *std::move(name);
    if (avatar) record->photoUrl = *std::move(avatar);
    AddData(*record);
    Delay::Coroutine(SendCurrentData());
    OnProfileChange.RaiseAndLog(DispatcherError, *record);
}

Routine<> ProfileDispatcher::SendCurrentData() {
    if (co_await ProfileController::UpdateData()) co_return;
    ShowFailure("profile_change_failed");
    // Raised a second time so that windows read the record again after the failure. The user is
    // looked up anew, as it may have changed during the request.
    OnProfileChange.RaiseAndLog(DispatcherError, *GetCurrent());
}

void ProfileDispatcher::DeleteFriend(int friendId) { Delay::Coroutine(ProfileController::DeleteFriend(friendId)); }

// Links a freshly loaded Player to its user's record. A Player without an id receives the
// signed-in user's, but if a record already refers to this Player, that record is the one looked
// up.
void ProfileDispatcher::RegisterProfileOnLoad(Player& player) {
    int userId = player.ProfileId;
    if (userId == 0) {
        userId = player.ProfileId = TolvarUserId;
        for (const auto& [id, record] : index) {
            if (record->instance == &player) userId = id;
        }
    }
    // Only renews a link that exists: a record without a Player stays without one.
    if (const Shared<ProfileInfo> record = Get(userId); record && record->instance) record->instance = &player;
}

// Loading -------------------------------------------------------------------------------------------------------------

void ProfileDispatcher::Load(int userId, int profileId, int saveId, bool hotLoad) {
    PressGuard::EndTaps();  // A double click must not load twice.
    GUIManager::CloseAllWindows();
    if (userId == TolvarUserId && profileId == 0 && saveId == 0) {
        // The local profile is at least as new as the last upload, and needs no server.
        if (!Player::Current()->IsLoading()) Player::Current()->Load();
    } else {
        // If the player cancels, the result is dropped with these two actions.
        const auto save = std::make_shared<ProfileDictionary>();
        const Tracked* const owner = &Account::Current();
        // Fetch and Play share the dictionary through the pointer that both actions hold. Play has
        // no other sign of failure than finding it empty.
        GUIController::ShowAwaitUI({owner, [=] { return Fetch(userId, profileId, saveId, save); }},
                                   {owner, [=] { Play(userId, profileId, std::move(*save)); }},
                                   [] { Log::Info("[ProfileDispatcher] Load canceled"); });
    }
    (hotLoad ? OnGameLoadAuto : OnGameLoadManual).RaiseAndLog(DispatcherError);
}

// Fills `target` only at the very end. An unknown user, a failed request or a town that isn't
// secured leaves it empty, which Play reports to the player.
Routine<> ProfileDispatcher::Fetch(int userId, int profileId, int saveId, std::shared_ptr<ProfileDictionary> target) {
    const Shared<ProfileInfo> user = Get(userId);
    if (!user) co_return Log::Warning("[ProfileDispatcher] Попытка загрузить сейв несуществующего профиля");
    Account::Current().SaveAndUpload();
    std::optional<ProfileDictionary> save;
    try {
        save = co_await ProfileController::Load(userId, profileId, saveId);
    } catch (const std::exception& error) {
        Log::Warning("[ProfileDispatcher] {}", error.what());  // a failed task would leave the waiting window open
    }
    if (!save) co_return;
    // Only a save of the own user replaces the town, so only then must the town be stored on the
    // server first. A visit leaves it alone and skips the wait.
    if (user->IsCurrent() && !co_await Account::Current().SecureTown())
        co_return Log::Warning("[ProfileDispatcher] The current game isn't stored on the server, so it is kept");
    *target = *std::move(save);
}

void ProfileDispatcher::Play(int userId, int profileId, ProfileDictionary save) {
    const Shared<ProfileInfo> user = Get(userId);
    // Must come before `user` is used: for an unknown user Get returns none, and Fetch has left
    // the save empty.
    if (save.empty()) {
        Log::Error("[ProfileDispatcher] Loading error.");
        ShowFailure("cloud_load_failed");
    } else if (user->IsCurrent()) {
        // With an active profile of 4, a request for profile 0 plays the save under 4, and a
        // request for profile 6 under 6.
        Delay::Coroutine(PlayOwnSave(std::move(save), profileId != 0 ? profileId : user->activeProfileID));
    } else {
        Delay::Coroutine(Visit(user, std::move(save)));
    }
}

Routine<> ProfileDispatcher::PlayOwnSave(ProfileDictionary save, int profileId) {
    if (!co_await Account::Current().PlaySave(std::move(save), profileId)) ShowFailure("cloud_load_failed");
}

Routine<bool> ProfileDispatcher::ReplaceOwnGame(ProfileDictionary profile) {
    co_await WaitForRunningLoads();
    // Fetched only after the wait, as the loads that were running may have changed the current
    // player or the scene manager.
    const Ref<Player> player = Player::Current();
    const Ref<PlayerSceneManager> scenes = PlayerSceneManager::Instance();
    player->GetObject().SetActive(true);
    // The profile isn't moved away here, because it is still needed for the local save after a
    // successful load.
    const RoutineEnd end = co_await (scenes ? PlayerSceneManager::Load(profile) : player->LoadProfile(profile));
    GCF::CollectLate();
    // The routine must have run to its end and the player must report a loaded game; a routine
    // that was stopped counts as a failure. For an empty profile there is nothing to write, so the
    // local one is deleted.
    if (end == RoutineEnd::Done && player->Loaded()) {
        // A lesson may veto saves for a while, and the next start must not bring the replaced game back.
        profile.empty() ? player->Delete() : void(player->CurrentProfileLoader()->Save(profile));
        co_return true;
    }
    // Waits for the local game to be back before it reports the failure, so the caller never
    // continues with a half-loaded one.
    co_await (scenes ? PlayerSceneManager::Load(scenes->Main(), {.useSceneFromProfile = true}) : player->Load());
    co_return false;
}

Routine<> ProfileDispatcher::Visit(Shared<ProfileInfo> host, ProfileDictionary profile) {
    co_await WaitForRunningLoads();
    // The Player made for a host is kept in the record and reused by the next visit. Its id is set
    // before loading, because RegisterProfileOnLoad would give a Player with id 0 the signed-in
    // user's id.
    if (!host->instance) {
        host->instance = &Player::Create();
        host->instance->ProfileId = host->id;
    }
    const Ref<Player> guest = host->instance;
    const RoutineRef<> loading = guest->LoadProfile(std::move(profile));
    GCF::CollectLate();
    OnLoadProfile.RaiseAndLog(DispatcherError, *host);
    co_await loading;
    // If the guest is gone by now, the visit is over and there is nothing to report. If it is
    // still there but not loaded, the player is told and returns to the own game.
    if (!guest || guest->Loaded()) co_return;
    ShowFailure("cloud_load_failed");
    Player::Current()->Load();
}

// Saving --------------------------------------------------------------------------------------------------------------

void ProfileDispatcher::Save() { Delay::Coroutine(Account::Current().UploadIfDue()); }

// The waiting window keeps the player from earning anything in the town once it is uploaded, and from asking twice.
void ProfileDispatcher::NewProfile() {
    // Shared because the cancel action sets it while StartNewProfile and the request still read
    // it.
    const auto isCanceled = std::make_shared<bool>(false);
    const Tracked* const owner = &Account::Current();
    GUIController::ShowAwaitUI({owner, [=] { return StartNewProfile(isCanceled); }}, {},
                               {owner, [=] { *isCanceled = true; }});
}

Routine<> ProfileDispatcher::StartNewProfile(std::shared_ptr<bool> isCanceled) {
    std::optional<GameProfiles> profiles;
    try {
        profiles = co_await ProfileController::NewProfile(TolvarUserId, isCanceled);
    } catch (const std::exception& error) {
        Log::Warning("[ProfileDispatcher] {}", error.what());  // a failed task would leave the waiting window open
    }
    if (!profiles && !*isCanceled) ShowFailure("new_profile_failed");
    // Raised on success, failure and cancel alike. If the request threw, the value is missing.
    OnSave.RaiseAndLog(DispatcherError, profiles);
}

void ProfileDispatcher::DeleteProfile(int profileId) {
    // ProfileUIItem::Remove makes the same comparison to decide whether its row may go, so the two
    // must stay in step.
    if (profileId == TolvarProfileId()) return;
    ProfileController::DeleteProfile(TolvarUserId, profileId);
    if (TolvarProfileId() == 0) Account::Current().SaveAndUpload();  // a full account has room again
    OnProfileDelete.RaiseAndLog(DispatcherError);
}

// Load raises one of the two events, chosen by `hotLoad`, so one load sets one statistic.
void AdEvents::SubscribeEvents() {
    ProfileDispatcher::OnGameLoadAuto.Add([] { Statistics::SetEvent(StatEvent::GAME_LOAD_AUTO); });
    ProfileDispatcher::OnGameLoadManual.Add([] { Statistics::SetEvent(StatEvent::GAME_LOAD_MANUAL); });
}

}  // namespace Tolvar::SDK::Network
