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
#include "core/runtime/Restored.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "network/profiles/ProfileController.h"
#include "network/server/NetworkConfig.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK::Network {

namespace {

constexpr std::string_view DispatcherError = "[ProfileDispatcher] ";
constexpr float FailureMessageSeconds = 3;

struct CloudLoad {
    int userId = 0, profileId = 0, saveId = 0;
    Shared<ProfileInfo> profileInfo = {};
    ProfileDictionary profileData = {};
};

struct DispatcherState {
    std::string deviceId;
    int64_t lastSaveTime = 0;
    int runningUploads = 0;
    bool hasUploadFailed = false;  // whether the latest upload has not succeeded
    CloudLoad load;
    int64_t currentTask = 0;  // a load's id is the second in which it started
    std::vector<int64_t> droppedTasks;
} dispatcher;

void StoreNumber(std::string_view key, int number) {
    if (PlayerPrefs::GetInt(key) == number) return;
    PlayerPrefs::SetInt(key, number);
    PlayerPrefs::Save();
}

void ShowFailure(std::string_view textKey) { Messages::Show(Language::Get(textKey), FailureMessageSeconds); }

Routine<> WaitForRunningLoads() {
    while (PlayerSceneManager::IsLoading() || Player::Current()->IsLoading()) co_await Frame();
}

}  // namespace

bool ProfileInfo::IsCurrent() const { return id == ProfileDispatcher::TolvarUserId; }

void ProfileDispatcher::Init() { Player::OnAfterLoaded.Add<&ProfileDispatcher::RegisterProfileOnLoad>(); }

void ProfileDispatcher::Reset() {
    dispatcher = {};
    TolvarUserId = UserRules = 0;
    Friends = Requests = Invoked = Removed = {};
    index = indexProfiles = {};
    isSwitchingGame = false;
}

// The account ---------------------------------------------------------------------------------------------------------

bool ProfileDispatcher::OfflineMode() { return PlayerPrefs::GetInt(OfflineModeKey) > 0; }

void ProfileDispatcher::SetOfflineMode(bool isOffline) {
    if (OfflineMode() == isOffline) return;
    StoreNumber(OfflineModeKey, isOffline ? 1 : 0);
    if (isOffline) {
        ProfileController::RemoveUser(TolvarUserId);
    } else {
        dispatcher.lastSaveTime = 0;
    }
    OnModeChange.RaiseAndLog(DispatcherError);
}

int ProfileDispatcher::TolvarProfileId() { return PlayerPrefs::GetInt(ProfileIdKey); }

void ProfileDispatcher::SetTolvarProfileId(int id) { StoreNumber(ProfileIdKey, id); }

const std::string& ProfileDispatcher::TolvarDeviceId() {
    if (dispatcher.deviceId.empty()) dispatcher.deviceId = PlayerPrefs::GetString(DeviceIdKey);
    if (Utf8::Trim(dispatcher.deviceId).empty()) ResetDevice();
    return dispatcher.deviceId;
}

void ProfileDispatcher::ResetDevice() {
    dispatcher.deviceId = StringUtils::Md5Sum(
        std::to_string(Clocks::DateTimeNow().ticks) + NativeTools::DeviceId() + NativeTools::DeviceModel(),
        NetworkConfig::DeviceIdSalt());
    PlayerPrefs::SetString(DeviceIdKey, dispatcher.deviceId);
    PlayerPrefs::Save();
}

// Users ---------------------------------------------------------------------------------------------------------------

Shared<ProfileInfo> ProfileDispatcher::Get(int userId) {
    if (userId == 0 && !index.contains(0)) {
        AddData(*MakeShared<ProfileInfo>(0, ProfileController::DEFAULT_NAME, ProfileController::DEFAULT_AVATAR, 0,
                                         std::to_string(Clocks::time), "EN", 0));
    }
    return ExDictionary::GetOrDefault(index, userId);
}

Shared<ProfileInfo> ProfileDispatcher::GetProfile(int profileId) {
    return ExDictionary::GetOrDefault(indexProfiles, profileId);
}

void ProfileDispatcher::AddData(ProfileInfo& record, bool addProfile) {
    const Shared<ProfileInfo> held(&record);
    if (!addProfile) index.try_emplace(record.id, held);
    indexProfiles[record.activeProfileID] = held;
    OnLoadProfile.RaiseAndLog(DispatcherError, record);
}

void ProfileDispatcher::AddDataAsCurrent(ProfileInfo& record) {
    const Shared<ProfileInfo> previous = GetCurrent();
    if (previous->instance) record.instance = previous->instance;
    index.erase(previous->id);
    index.erase(record.id);  // a sign-in may adopt an account that was known as a friend's
    TolvarUserId = record.id;
    if (Player::Current()) Player::Current()->ProfileId = record.id;
    SetTolvarProfileId(record.activeProfileID);
    AddData(record);
    OnAddDataAsCurrent.RaiseAndLog(DispatcherError, record);
}

void ProfileDispatcher::SetCurrentData(std::optional<std::string> name, std::optional<std::string> avatar) {
    const Shared<ProfileInfo> record = GetCurrent();
    if (name) record->name = *std::move(name);
    if (avatar) record->photoUrl = *std::move(avatar);
    AddData(*record);
    Delay::Coroutine(ProfileController::UpdateData());
    OnProfileChange.RaiseAndLog(DispatcherError, *record);
}

void ProfileDispatcher::DeleteFriend(int friendId) { Delay::Coroutine(ProfileController::DeleteFriend(friendId)); }

void ProfileDispatcher::RegisterProfileOnLoad(Player& player) {
    int userId = player.ProfileId;
    if (userId == 0) {
        userId = player.ProfileId = TolvarUserId;
        for (const auto& [id, record] : index) {
            if (record->instance == &player) userId = id;
        }
    }
    if (const Shared<ProfileInfo> record = Get(userId); record && record->instance) record->instance = &player;
}

// Loading -------------------------------------------------------------------------------------------------------------

void ProfileDispatcher::Load(int userId, int profileId, int saveId, bool hotLoad) {
    GUIManager::CloseAllWindows();
    if (userId == TolvarUserId && profileId == 0 && saveId == 0) {
        // The local profile is at least as new as the last upload, and needs no server.
        if (!Player::Current()->IsLoading()) Player::Current()->Load();
    } else {
        dispatcher.load = {userId, profileId, saveId};
        GUIController::ShowAwaitUI(Bind<&ReceiveData>(), Bind<&LoadProfileData>(), Bind<&CancelLoad>());
    }
    (hotLoad ? OnGameLoadAuto : OnGameLoadManual).RaiseAndLog(DispatcherError);
}

Routine<> ProfileDispatcher::ReceiveData() {
    const int64_t task = dispatcher.currentTask = Clocks::time;
    if (std::ranges::count(dispatcher.droppedTasks, task) > 0) co_return;
    CloudLoad& load = dispatcher.load;
    load.profileInfo = Get(load.userId);
    if (!load.profileInfo) co_return Log::Warning("[ProfileDispatcher] Попытка загрузить сейв несуществующего профиля");
    if (Player::Current()->Loaded()) {
        dispatcher.lastSaveTime = 0;
        dispatcher.hasUploadFailed = false;
        Player::Current()->Save();
    }

    std::optional<ProfileDictionary> fetched;
    try {
        fetched = co_await ProfileController::Load(load.userId, load.profileId, load.saveId);
    } catch (const std::exception& error) {
        Log::Warning("[ProfileDispatcher] {}", error.what());  // a failed task would leave the waiting window open
    }
    // The game that is being left must reach the server before its profile stops being the one in use.
    while (fetched && dispatcher.runningUploads > 0) co_await Frame();
    if (std::erase(dispatcher.droppedTasks, task) > 0 || !fetched) co_return;
    if (dispatcher.hasUploadFailed && load.profileInfo->IsCurrent())
        co_return Log::Warning("[ProfileDispatcher] The current game isn't stored on the server, so it is kept");
    load.profileData = *std::move(fetched);
}

void ProfileDispatcher::CancelLoad() {
    Log::Info("[ProfileDispatcher] Load canceled");
    dispatcher.droppedTasks.push_back(dispatcher.currentTask);
    dispatcher.load = {};
}

void ProfileDispatcher::LoadProfileData() {
    CloudLoad load = std::exchange(dispatcher.load, {});
    if (load.profileData.empty()) {
        Log::Error("[ProfileDispatcher] Loading error.");
        ShowFailure("cloud_load_failed");
    } else if (load.profileInfo->IsCurrent()) {
        const int profileId = load.profileId != 0 ? load.profileId : load.profileInfo->activeProfileID;
        Delay::Coroutine(PlayOwnSave(std::move(load.profileData), profileId));
    } else {
        Delay::Coroutine(Visit(load.profileInfo, std::move(load.profileData)));
    }
}

Routine<> ProfileDispatcher::PlayOwnSave(ProfileDictionary profile, int profileId) {
    if (co_await ReplaceOwnGame(std::move(profile))) {
        SyncActiveProfileData(profileId);
    } else {
        ShowFailure("cloud_load_failed");
    }
    // This stores the game, and its upload informs the server which profile the device has ended up with.
    dispatcher.lastSaveTime = 0;
    Player::Current()->Save();
}

void ProfileDispatcher::SyncActiveProfileData(int profileId) {
    const Shared<ProfileInfo> record = GetCurrent();
    record->activeProfileID = profileId;
    SetTolvarProfileId(profileId);
    OnLoadProfile.RaiseAndLog(DispatcherError, *record);
}

Routine<bool> ProfileDispatcher::ReplaceOwnGame(ProfileDictionary profile) {
    const Restored switching(isSwitchingGame, true);
    co_await WaitForRunningLoads();
    const Ref<Player> player = Player::Current();
    const Ref<PlayerSceneManager> scenes = PlayerSceneManager::Instance();
    player->GetObject().SetActive(true);
    const RoutineEnd end = co_await (scenes ? PlayerSceneManager::Load(profile) : player->LoadProfile(profile));
    GCF::CollectLate();
    if (end == RoutineEnd::Done && player->Loaded()) {
        // A lesson may veto saves for a while, and the next start must not bring the replaced game back.
        profile.empty() ? player->Delete() : player->CurrentProfileLoader()->Save(profile);
        co_return true;
    }
    co_await (scenes ? PlayerSceneManager::Load(scenes->Main(), {.useSceneFromProfile = true}) : player->Load());
    co_return false;
}

Routine<> ProfileDispatcher::Visit(Shared<ProfileInfo> host, ProfileDictionary profile) {
    co_await WaitForRunningLoads();
    if (!host->instance) {
        host->instance = &Player::Create();
        host->instance->ProfileId = host->id;
    }
    const Ref<Player> guest = host->instance;
    const RoutineRef<> loading = guest->LoadProfile(std::move(profile));
    GCF::CollectLate();
    OnLoadProfile.RaiseAndLog(DispatcherError, *host);
    co_await loading;
    if (!guest || guest->Loaded()) co_return;
    ShowFailure("cloud_load_failed");
    Player::Current()->Load();
}

// Saving --------------------------------------------------------------------------------------------------------------

void ProfileDispatcher::Save() {
    if (!Player::IsAtHome() || isSwitchingGame) return;
    const int64_t elapsed = Clocks::time - dispatcher.lastSaveTime;
    const bool isPausing = elapsed >= 0 && elapsed < NetworkConfig::SaveTimeout();
    if (!isPausing || GetCurrent()->level != Player::Current()->Level()) Delay::Coroutine(Upload());
}

Routine<> ProfileDispatcher::Upload() {
    struct Running {
        Running() { ++dispatcher.runningUploads; }
        ~Running() { --dispatcher.runningUploads; }
    } const running;
    dispatcher.hasUploadFailed = true;  // This also holds if the request throws.
    const std::optional<GameProfiles> profiles = co_await ProfileController::Save();
    dispatcher.hasUploadFailed = !profiles || profiles->empty();
    OnSave.RaiseAndLog(DispatcherError, profiles);
    dispatcher.lastSaveTime = Clocks::time;
}

void ProfileDispatcher::NewProfile() { Delay::Coroutine(StartNewProfile()); }

Routine<> ProfileDispatcher::StartNewProfile() {
    const std::optional<GameProfiles> profiles = co_await ProfileController::NewProfile(TolvarUserId);
    if (!profiles) ShowFailure("new_profile_failed");
    OnSave.RaiseAndLog(DispatcherError, profiles);
}

void ProfileDispatcher::DeleteProfile(int profileId) {
    if (profileId == TolvarProfileId()) return;
    ProfileController::DeleteProfile(TolvarUserId, profileId);
    OnProfileDelete.RaiseAndLog(DispatcherError);
}

void AdEvents::SubscribeEvents() {
    ProfileDispatcher::OnGameLoadAuto.Add([] { Statistics::SetEvent(StatEvent::GAME_LOAD_AUTO); });
    ProfileDispatcher::OnGameLoadManual.Add([] { Statistics::SetEvent(StatEvent::GAME_LOAD_MANUAL); });
}

}  // namespace Tolvar::SDK::Network
