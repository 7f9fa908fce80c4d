#include "network/profiles/ProfileController.h"

#include "core/config/BundleManager.h"
#include "core/config/CurrentBundle.h"
#include "core/data/JSONHelper.h"
#include "core/data/PlayerPrefs.h"
#include "core/data/StringUtils.h"
#include "core/extensions/FlagScope.h"
#include "core/extensions/NativeTools.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "core/runtime/InBackground.h"
#include "engine/http/PrivateServer.h"
#include "engine/log/Log.h"
#include "engine/routines/OneSlot.h"
#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/server/NetworkConfig.h"
#include "player/archive/ZipFile.h"

namespace Tolvar::SDK::Network {

namespace {

constexpr double LockPollSeconds = 0.1, MissingServerPollSeconds = 1, UnlockAfterLoadSeconds = 2;

struct ControllerState {
    Shared<JsonObject> globalData;
    /// The payload of the next upload. It is shared with the thread that packs it.
    std::shared_ptr<const ProfileDictionary> lastSave;
    bool makingNewProfile = false;  // once set, saves below the minimum level are uploaded too
    bool hasStarted = false, isRegistrationWaiting = false, isRegistering = false;
    RoutineRef<> retry;
    /// Keeps uploads in order, so that an older save never becomes the newest on the server.
    std::optional<OneSlot> uploads;
} controller;

/// Returns the profile as the value of "save". The work is done on another thread.
Routine<std::string> PackForUpload(std::shared_ptr<const ProfileDictionary> profile) {
    return InBackground([profile, password = PlayerProfile::GetPassword()] {
        return StringUtils::EscapeURL(PlayerProfile::EncodeProfile(*profile, password));
    });
}

Shared<JsonObject> CollectSummary() {
    const auto info = MakeShared<JsonObject>();
    const auto add = [&](const SaveSummary& part) {
        for (const auto& [key, text] : part) {
            if (info->Find(key) == nullptr) info->Set(key, text);
        }
    };
    ProfileController::SaveData.Each(add, Player::Current());
    return info;
}

}  // namespace

void ProfileController::Init() {
    ProfileDispatcher::OnModeChange.Add<&ProfileController::OnModeChange>();
    DeepLinkController::OnDeepLink.Add<&ProfileController::OnDeepLink>();
    OnConnectionSuccess.Add<&ProfileController::AfterOnConnectionSuccess>();
    Player::OnAfterLoaded.Add<&ProfileController::OnAfterLoaded>();
    ProfileInfo::OnProfileCreated.Add([](ProfileInfo& record) { ProfileDispatcher::AddData(record); });
    Player::OnSaved.Add<&ProfileController::OnPlayerSave>();
    Player::OnAfterLoaded.Add<&ProfileController::OnAfterLoadedCheck>();
    Player::OnLoaded.Add<&ProfileController::SaveParams>();
    NetworkController::OnEmptyResult.Add<&ProfileController::OnEmptyResult>();
    NetworkController::OnModeChange.Add<&ProfileController::OnModeChange>();
}

void ProfileController::Reset() {
    controller = {};
    isInitializing = locked = false;
}

Routine<Shared<JsonObject>> ProfileController::Send(Service service, RequestType mode, Shared<JsonObject> parameters) {
    const std::string& salt = service == Service::Profile  ? NetworkConfig::ProfileSalt()
                              : service == Service::Friend ? NetworkConfig::FriendSalt()
                                                           : NetworkConfig::SocialSalt();
    return NetworkController::SendRequest({salt, Value(service).To<std::string>(), 1, "api"}, parameters, mode);
}

Routine<Shared<JsonObject>> ProfileController::SendLocked(RequestType mode, Shared<JsonObject> parameters) {
    while (locked) co_await RealSeconds(LockPollSeconds);
    const FlagScope lock(locked);
    co_return co_await Send(Service::Profile, mode, parameters);
}

// The connection ------------------------------------------------------------------------------------------------------

bool ProfileController::IsInitializing() {
    return isInitializing && !ProfileDispatcher::OfflineMode() && !NetworkController::TechMode();
}

Shared<JsonArray> ProfileController::GetData(std::string_view key) {
    return JSONHelper::Get<Shared<JsonArray>>(controller.globalData, key);
}

void ProfileController::StartRegistration() { Delay::Coroutine(InitTask()); }

Routine<> ProfileController::InitTask() {
    const std::string server = NetworkConfig::ServerUrl();
    if (Player::LoadLock() || server.empty() || controller.isRegistrationWaiting) co_return;
    {
        const FlagScope waiting(controller.isRegistrationWaiting);
        // A server that starts beside the game for the first time may not have made its certificate yet.
        while (PrivateServer::IsMissing(server)) co_await RealSeconds(MissingServerPollSeconds);
        while (!Player::Current() || !Player::Current()->Loaded() || locked || controller.isRegistering ||
               ProfileDispatcher::isSwitchingGame) {
            co_await RealSeconds(LockPollSeconds);
        }
    }
    co_await RegistrationOnServer();
}

Routine<> ProfileController::RegistrationOnServer() {
    const FlagScope lock(locked), registering(controller.isRegistering);
    controller.retry.Stop();
    NetworkController::device = ProfileDispatcher::TolvarDeviceId();
    const Ref<Bundle> bundle = BundleManager::CurrentBundle();
    const Shared<JsonObject> parameters =
        Object({{"model", NativeTools::DeviceModel()},
                {"UDID", NativeTools::DeviceId()},
                {"bundle", bundle ? bundle->BundleName : CurrentBundle::identifier()},
                {"platform", Value(bundle ? bundle->Platform : CurrentBundle::platform()).To<std::string>()},
                {"lang", PlayerPrefs::GetString("Language", "EN")},
                {"profile_id", ProfileDispatcher::TolvarProfileId()}});
    Shared<JsonObject> answer;
    try {
        answer = co_await Send(Service::Profile, RequestType::Init, parameters);
    } catch (const std::exception& error) {
        Log::Warning("<color=Yellow>Remote</color> {}", error.what());
    }

    const std::string_view error = answer ? Utf8::Trim(answer->Get("error").Text()) : "";
    isInitializing = answer && error.empty() && JSONHelper::Get<int>(answer, "id") > 0;
    if (isInitializing) {
        ParsingProfileData(answer);
        controller.globalData = JSONHelper::Get<Shared<JsonObject>>(answer, "gl_data");
        co_return OnConnectionSuccess.RaiseAndLog("error while OnConnectionSuccess ");
    }
    if (!NetworkController::TechMode()) Log::Warning("<color=Yellow>Remote</color> Init Error");
    // The device id is the only link to the account, so it is given up only if the server has refused it.
    const bool isRefused = NetworkController::LastOutcome() == RequestOutcome::Refused ||
                           (!error.empty() && error != NetworkController::TECH_LABEL);
    controller.retry = Delay::Coroutine(RepeatInit(isRefused));
    OnConnectionFailed.RaiseAndLog("error while OnConnectionFailed ");
}

Routine<> ProfileController::RepeatInit(bool needsNewDeviceId) {
    const int64_t failedAt = Clocks::time;
    while (std::abs(Clocks::time - failedAt) < CONNECT_TIME_DELAY) co_await Frame();
    if (needsNewDeviceId) ProfileDispatcher::ResetDevice();
    controller.retry = {};
    StartRegistration();
}

void ProfileController::AfterOnConnectionSuccess() {
    if (Player::Current()->Loaded() && Player::IsAtHome()) OnAfterLoadedCheck();
    const Shared<JsonArray> levels = GetData(NetworkConfig::MinSaveLvlKey);
    if (!levels || levels->empty()) return;
    const auto text = levels->front().To<std::string>();
    if (const std::optional<int> level = ParseInteger<int>(text)) return NetworkConfig::SetMinSaveLevel(*level);
    Log::Error("The server's minimum save level \"{}\" is no number", text);
}

// A registration handles its own outcome, so these two start another only if the cause was some other request.

void ProfileController::OnEmptyResult() {
    isInitializing = false;
    if (!controller.isRegistering) StartRegistration();
}

void ProfileController::OnModeChange() {
    if (!ProfileDispatcher::OfflineMode() && !controller.isRegistering) StartRegistration();
}

void ProfileController::OnAfterLoaded() {
    // The scheduler and the settings aren't loaded yet when the start-up hooks run.
    if (!std::exchange(controller.hasStarted, true)) StartRegistration();
    if (NetworkConfig::Instance()) Delay::CallIn([] { locked = false; }, UnlockAfterLoadSeconds);
}

// Uploads -------------------------------------------------------------------------------------------------------------

void ProfileController::OnAfterLoadedCheck() {
    if (!IsInitializing()) return;
    Player::OnAfterLoaded.Remove<&ProfileController::OnAfterLoadedCheck>();
    if (ProfileDispatcher::GetCurrent()->level == Player::Current()->Level()) return;
    Delay::CallIn([] { Player::Current()->Save(); }, 0.01);
}

void ProfileController::SaveParams(const Player& player) {
    if (player.IsCurrent()) controller.lastSave = std::make_shared<ProfileDictionary>(Player::GetLastLoadedProfile());
}

void ProfileController::OnPlayerSave(const Player& player) {
    if (!NetworkConfig::Instance()) return;
    if (player.Level() < NetworkConfig::MinSaveLevel() && !controller.makingNewProfile) return;
    controller.makingNewProfile = true;
    if (ProfileDispatcher::isSwitchingGame) return;
    SaveParams(player);
    Delay::Call(Action<>(Bind<&ProfileDispatcher::Save>()));
}

Routine<std::optional<GameProfiles>> ProfileController::Save() {
    if (!IsInitializing() || !controller.lastSave || controller.lastSave->empty()) co_return std::nullopt;
    const Shared<ProfileInfo> user = ProfileDispatcher::GetCurrent();
    const Shared<JsonObject> parameters = Object(
        {{"uid", user->id}, {"pid", user->activeProfileID}, {"save", {}}, {"isEnc", 1}, {"info", CollectSummary()}});
    const std::shared_ptr<const ProfileDictionary> profile = controller.lastSave;
    if (!controller.uploads) controller.uploads.emplace();
    const OneSlot::Hold turn = co_await controller.uploads->Enter();
    const std::string packed = co_await PackForUpload(profile);
    parameters->Set("save", packed);
    co_return ParseProfilesData(co_await SendLocked(RequestType::Save, parameters));
}

// Other requests ------------------------------------------------------------------------------------------------------

Routine<std::optional<GameProfiles>> ProfileController::GetListProfiles(int userId) {
    if (!IsInitializing()) co_return std::nullopt;
    const Shared<JsonObject> parameters = Object({{"uid", userId}});
    co_return ParseProfilesData(co_await Send(Service::Profile, RequestType::GetList, parameters));
}

Routine<std::optional<ProfileDictionary>> ProfileController::Load(int userId, int profileId, int saveId) {
    if (!IsInitializing()) co_return std::nullopt;
    const Shared<JsonObject> parameters = Object({{"uid", userId}, {"pid", profileId}, {"save", saveId}});
    const Shared<JsonObject> answer = co_await Send(Service::Profile, RequestType::Load, parameters);
    const std::string archive = answer ? StringUtils::Decode(answer->Get("save").Text()) : "";
    if (archive.empty()) co_return std::nullopt;
    co_return OpenArchive(archive, PlayerProfile::GetPassword());
}

std::optional<ProfileDictionary> ProfileController::OpenArchive(std::string_view archive, std::string_view password) {
    ZipFile zip;
    if (zip.Load(archive, password) && zip.IsWhole()) return ProfileDictionary(std::move(zip));
    Log::Error("Remote: Error while unzipping");
    return std::nullopt;
}

Routine<std::optional<GameProfiles>> ProfileController::NewProfile(int userId) {
    if (!IsInitializing() || ProfileDispatcher::isSwitchingGame) co_return std::nullopt;
    const FlagScope switching(ProfileDispatcher::isSwitchingGame);
    const auto uploadNow = [] {
        Player::Current()->Save();
        SaveParams(*Player::Current());
        return Save();
    };
    const std::optional<GameProfiles> stored = co_await uploadNow();
    if (!stored || stored->empty()) co_return std::nullopt;

    const Shared<JsonObject> parameters = Object({{"uid", userId}});
    const int profileId = JSONHelper::Get<int>(co_await SendLocked(RequestType::New, parameters), "pid");
    if (profileId <= 0) co_return std::nullopt;
    controller.makingNewProfile = true;
    if (!co_await ProfileDispatcher::ReplaceOwnGame({})) co_return std::nullopt;
    ProfileDispatcher::GetCurrent()->activeProfileID = profileId;
    ProfileDispatcher::SetTolvarProfileId(profileId);
    co_await uploadNow();
    co_return (co_await GetListProfiles(userId)).value_or(GameProfiles());
}

void ProfileController::DeleteProfile(int userId, int profileId) {
    if (!IsInitializing()) return;
    Delay::Coroutine(SendLocked(RequestType::Delete, Object({{"uid", userId}, {"pid", profileId}})));
}

Routine<bool> ProfileController::DeleteSave(int profileId, int saveId) {
    if (!IsInitializing()) co_return false;
    const Shared<JsonObject> parameters = Object({{"pid", profileId}, {"save", saveId}});
    co_return static_cast<bool>(co_await SendLocked(RequestType::DeleteSave, parameters));
}

Routine<> ProfileController::UpdateData() {
    if (!IsInitializing()) co_return;
    const Shared<ProfileInfo> user = ProfileDispatcher::GetCurrent();
    const Shared<JsonObject> parameters = Object({{"uid", user->id}, {"name", user->name}, {"avatar", user->photoUrl}});
    const Shared<JsonObject> answer = co_await SendLocked(RequestType::Update, parameters);
    // Another answer may have replaced the record meanwhile.
    if (const Shared<ProfileInfo> record = ProfileDispatcher::Get(user->id)) {
        JSONHelper::TryGet(answer, "name", record->name);
        JSONHelper::TryGet(answer, "avatar", record->photoUrl);
    }
}

void ProfileController::RemoveUser(int userId) {
    if (!isInitializing) return;
    Delay::Coroutine(SendLocked(RequestType::Delete, Object({{"uid", userId}, {"pid", -1}, {"offline", 1}})));
}

void ProfileController::Clean() {
    for (const auto& [id, record] : ProfileDispatcher::index) {
        if (record->instance && id != Player::Active()->ProfileId) record->instance->SelfDestroy();
    }
}

}  // namespace Tolvar::SDK::Network
