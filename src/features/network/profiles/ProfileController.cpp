/*
 * Turns calls from the game into requests to the account services, and their answers into profile
 * lists, opened saves or updated user records. The requests for profiles and saves first ask
 * IsInitializing and give up when it is false. They then build a parameter object and hand it to
 * Send, which adds the service's salt and name. Whatever concerns the town in play goes through
 * Account, which holds the connection state and does the uploading and replacing. The methods are
 * routines, so shared state may change at each co_await.
 */
#include "network/profiles/ProfileController.h"

#include "core/data/JSONHelper.h"
#include "core/data/StringUtils.h"
#include "core/runtime/Delay.h"
#include "core/runtime/InBackground.h"
#include "engine/log/Log.h"
#include "network/profiles/Account.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/profiles/TownHistory.h"
#include "network/server/NetworkConfig.h"
#include "player/archive/ZipFile.h"

namespace Tolvar::SDK::Network {

namespace {

/// Returns the profile as the value of "save". The work is done on another thread, unless no frame follows.
Routine<std::string> PackForUpload(ProfileDictionary profile) {
    // The password is read here, on the calling thread, and the closure owns both the profile and
    // the password. The background work therefore doesn't depend on this routine's parameters.
    auto pack = [packed = std::move(profile), password = PlayerProfile::GetPassword()] {
        return StringUtils::EscapeURL(PlayerProfile::EncodeProfile(packed, password));
    };
    if (Player::IsQuitting()) co_return pack();
    co_return co_await InBackground(std::move(pack));
}

Shared<JsonObject> CollectSummary() {
    const auto info = MakeShared<JsonObject>();
    const auto add = [&](const SaveSummary& part) {
        for (const auto& [key, text] : part) {
            // If two listeners give "level" as 12 and then 13, the summary keeps 12. The order in
            // which listeners were added therefore matters.
            if (info->Find(key) == nullptr) info->Set(key, text);
        }
    };
    ProfileController::SaveData.Each(add, Player::Current());
    return info;
}

}  // namespace

void ProfileController::Init() {
    DeepLinkController::OnDeepLink.Add<&ProfileController::OnDeepLink>();
    ProfileInfo::OnProfileCreated.Add([](ProfileInfo& record) { ProfileDispatcher::AddData(record); });
}

Routine<Shared<JsonObject>> ProfileController::Send(Service service, RequestType mode, Shared<JsonObject> parameters) {
    // Anything but Profile and Friend gets the social salt, so a new Service needs its own branch
    // here.
    const std::string& salt = service == Service::Profile  ? NetworkConfig::ProfileSalt()
                              : service == Service::Friend ? NetworkConfig::FriendSalt()
                                                           : NetworkConfig::SocialSalt();
    return NetworkController::SendRequest({salt, Value(service).To<std::string>(), 1, "api"}, parameters, mode,
                                          Player::IsQuitting());
}

// The connection ------------------------------------------------------------------------------------------------------

bool ProfileController::IsInitializing() {
    return Account::Current().IsRegistered() && !ProfileDispatcher::OfflineMode() && !NetworkController::TechMode();
}

Routine<> ProfileController::InitTask() {
    Account::Current().Connect();
    while (Account::Current().GetState() == Account::State::Connecting) co_await Frame();
}

Shared<JsonArray> ProfileController::GetData(std::string_view key) {
    return JSONHelper::Get<Shared<JsonArray>>(Account::Current().GlobalData(), key);
}

// Profiles and saves --------------------------------------------------------------------------------------------------

Routine<std::optional<GameProfiles>> ProfileController::Save() {
    const ProfileDictionary& save = Player::GetLastLoadedProfile();
    // Returning none means that nothing was sent. Once a request has gone out, the result holds a
    // list, which is empty if the request failed.
    if (!IsInitializing() || save.empty()) co_return std::nullopt;
    const Shared<JsonObject> parameters = Object({{"uid", ProfileDispatcher::TolvarUserId},
                                                  {"pid", ProfileDispatcher::TolvarProfileId()},
                                                  {"save", {}},
                                                  {"isEnc", 1},
                                                  {"info", CollectSummary()}});
    TownHistory::Send(save, *parameters);
    // PackForUpload takes the profile by value, so a local save made during the packing doesn't
    // alter this upload. The summary and the history were also collected before this wait, to
    // belong to the same moment.
    const std::string packed = co_await PackForUpload(save);
    parameters->Set("save", packed);
    const Shared<JsonObject> answer = co_await Send(Service::Profile, RequestType::Save, parameters);
    if (answer) Account::Current().NoteUpload(answer);
    co_return ParseProfilesData(answer);
}

Routine<std::optional<GameProfiles>> ProfileController::GetListProfiles(int userId) {
    if (!IsInitializing()) co_return std::nullopt;
    const Shared<JsonObject> parameters = Object({{"uid", userId}});
    co_return ParseProfilesData(co_await Send(Service::Profile, RequestType::GetList, parameters));
}

Routine<std::optional<ProfileDictionary>> ProfileController::Load(int userId, int profileId, int saveId) {
    if (!IsInitializing()) co_return std::nullopt;
    const Shared<JsonObject> parameters = Object({{"uid", userId}, {"pid", profileId}, {"save", saveId}});
    const Shared<JsonObject> answer = co_await Send(Service::Profile, RequestType::Load, parameters);
    // A missing answer and an undecodable text both end up as an empty archive, so the next check
    // covers the two cases.
    const std::string archive = answer ? StringUtils::Decode(answer->Get("save").Text()) : "";
    if (archive.empty()) co_return std::nullopt;
    std::optional<ProfileDictionary> save = OpenArchive(archive, PlayerProfile::GetPassword());
    // An empty save would begin a new town in place of the player's.
    if (!save || !save->contains("lvl")) co_return std::nullopt;
    TownHistory::ContinueNewest(*save, JSONHelper::Get<Shared<JsonObject>>(answer, "profile"));
    co_return save;
}

std::optional<ProfileDictionary> ProfileController::OpenArchive(std::string_view archive, std::string_view password) {
    ZipFile zip;
    // Both conditions are needed: an archive that opens but isn't whole would yield a town with
    // parts missing.
    if (zip.Load(archive, password) && zip.IsWhole()) return ProfileDictionary(std::move(zip));
    Log::Error("Remote: Error while unzipping");
    return std::nullopt;
}

Routine<std::optional<GameProfiles>> ProfileController::NewProfile(int userId, std::shared_ptr<bool> isCanceled) {
    if (!IsInitializing()) co_return std::nullopt;
    Account::Current().SaveAndUpload();
    // Stops before the request for a new profile, so a failed upload neither risks the present
    // town nor adds a profile to the account.
    if (!co_await Account::Current().SecureTown()) co_return std::nullopt;
    const Shared<JsonObject> parameters = Object({{"uid", userId}});
    const int profileId = JSONHelper::Get<int>(co_await Send(Service::Profile, RequestType::New, parameters), "pid");
    // LastOutcome tells about the latest request, so it must be read before anything else is
    // awaited. Only a full account is explained to the player; other failures just return none.
    if (profileId <= 0 && NetworkController::LastOutcome() == RequestOutcome::AccountFull) {
        Account::Current().ExplainFullAccount();
    }
    // The flag may have been set during either wait above, so it is read only now. This is the
    // last chance to cancel: PlaySave below doesn't receive the flag. The routine holds its own
    // shared pointer, so the flag outlives a caller that has gone.
    if (isCanceled && *isCanceled) {
        Account::Current().SaveAndUpload();  // the server takes the new town for the one in use
        co_return std::nullopt;
    }
    if (profileId <= 0 || !co_await Account::Current().PlaySave({}, profileId)) co_return std::nullopt;
    co_return GameProfiles();  // UIProfiles asks for the list by itself
}

void ProfileController::DeleteProfile(int userId, int profileId) {
    if (!IsInitializing()) return;
    // Nobody waits for this request, so the caller doesn't learn whether the profile was deleted.
    // DeleteSave, by contrast, reports it.
    Delay::Coroutine(Send(Service::Profile, RequestType::Delete, Object({{"uid", userId}, {"pid", profileId}})));
}

Routine<bool> ProfileController::DeleteSave(int profileId, int saveId) {
    if (!IsInitializing()) co_return false;
    const Shared<JsonObject> parameters = Object({{"pid", profileId}, {"save", saveId}});
    co_return static_cast<bool>(co_await Send(Service::Profile, RequestType::DeleteSave, parameters));
}

Routine<bool> ProfileController::UpdateData() {
    const Shared<ProfileInfo> user = ProfileDispatcher::GetCurrent();
    // Copies the values as they are sent. The record may change during the wait, and the
    // comparison at the end needs the originals.
    const std::string name = user->name, avatar = user->photoUrl;
    Shared<JsonObject> answer;
    if (IsInitializing()) {
        const Shared<JsonObject> parameters = Object({{"uid", user->id}, {"name", name}, {"avatar", avatar}});
        answer = co_await Send(Service::Profile, RequestType::Update, parameters);
    }
    // Another answer may have replaced the record meanwhile.
    const Shared<ProfileInfo> record = ProfileDispatcher::Get(user->id);
    if (!record) co_return true;
    if (answer) {
        // If the answer leaves out a field, the value that was sent counts as stored.
        record->storedName = JSONHelper::Get(answer, "name", name);
        record->storedPhotoUrl = JSONHelper::Get(answer, "avatar", avatar);
    }
    record->name = record->storedName;
    record->photoUrl = record->storedPhotoUrl;
    // Suppose the player changed "Ann" to "Bob" and no answer came: the record is back at "Ann",
    // which differs from "Bob", so the result is false. If nothing had been changed, the failure
    // has undone nothing and the result is true.
    co_return answer || (name == record->name && avatar == record->photoUrl);
}

void ProfileController::RemoveUser(int userId) {
    // Asks only for the registration. IsInitializing would be false once offline mode is on, and
    // this report would then not be sent.
    if (!Account::Current().IsRegistered()) return;
    Delay::Coroutine(
        Send(Service::Profile, RequestType::Delete, Object({{"uid", userId}, {"pid", -1}, {"offline", 1}})));
}

void ProfileController::Clean() {
    for (const auto& [id, record] : ProfileDispatcher::index) {
        if (record->instance && id != Player::Active()->ProfileId) record->instance->SelfDestroy();
    }
}

}  // namespace Tolvar::SDK::Network
