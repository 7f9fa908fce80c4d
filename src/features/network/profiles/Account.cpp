#include "network/profiles/Account.h"

#include "core/config/BundleManager.h"
#include "core/config/CurrentBundle.h"
#include "core/data/JSONHelper.h"
#include "core/data/PlayerPrefs.h"
#include "core/extensions/NativeTools.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/http/Http.h"
#include "engine/http/PrivateServer.h"
#include "engine/input/Pointers.h"
#include "engine/log/Log.h"
#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"
#include "engine/time/WallClock.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "hud/dialogs/UIDialog.h"
#include "items/inventory/PlayerItems.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/server/NetworkConfig.h"
#include "network/social/UIProfileCard.h"
#include "player/profile/PlayerData.h"

namespace Tolvar::SDK::Network {

namespace {

constexpr double PollSeconds = 0.1, MissingServerPollSeconds = 1;
/// Names the moment of the player's last press in PlayerData. It moves with the town to other devices, so two saves
/// with the same moment hold the same town, apart from what happens by itself.
constexpr const char* LastPlayedKey = "played";

}  // namespace

Account::Account() {
    // The scheduler and the settings aren't loaded yet when the start-up hooks run.
    Player::OnAfterLoaded.Add(this, [this] {
        if (state == State::Offline && !registration.IsRunning()) Connect();
    });
    Pointers::OnPressBegins.Add(this, [] {
        if (Player::IsAtHome()) PlayerData::Set(LastPlayedKey, WallClock::Now().universal.ticks);
    });
    Player::OnSaving.Add<&Account::NoteSave>(this);
    Player::OnUnload.Add(this, [this](const Player& player) {
        if (Player::IsQuitting() && player.IsCurrent()) UploadBeforeQuitting();
    });
    const auto reconnect = [this] {
        lastUpload = 0;
        if (!ProfileDispatcher::OfflineMode()) Connect();
    };
    ProfileDispatcher::OnModeChange.Add(this, reconnect);
    NetworkController::OnModeChange.Add(this, reconnect);
    // Another device may have played on during the break. Nothing is uploaded until the towns are compared.
    Player::OnNewSession.Add(this, reconnect);
    NetworkController::OnEmptyResult.Add<&Account::Connect>(this);
}

// The connection ------------------------------------------------------------------------------------------------------

void Account::Connect() {
    if (state == State::Connecting || Player::LoadLock() || NetworkConfig::ServerUrl().empty()) return;
    registration.Stop();
    state = State::Connecting;
    registration = Delay::Coroutine(Register());
}

Routine<> Account::Register() {
    // A server that starts beside the game for the first time may not have made its certificate yet.
    while (PrivateServer::IsMissing(NetworkConfig::ServerUrl())) co_await RealSeconds(MissingServerPollSeconds);
    while (!Player::Current() || !Player::Current()->Loaded()) co_await RealSeconds(PollSeconds);
    for (;;) {
        const RequestOutcome outcome = co_await SendRegistration();
        if (outcome == RequestOutcome::Accepted) break;
        state = State::Offline;
        ProfileController::OnConnectionFailed.RaiseAndLog("error while OnConnectionFailed ");
        co_await Until([retry = Deadline::In(ProfileController::CONNECT_TIME_DELAY)] { return retry.IsOver(); });
        // The device id is the only link to the account, so it is given up only if the server has refused it.
        if (outcome == RequestOutcome::Refused) ProfileDispatcher::ResetDevice();
        state = State::Connecting;
    }
    co_await CompareTowns();
}

Shared<JsonObject> Account::RegistrationParameters() {
    const Ref<Bundle> bundle = BundleManager::CurrentBundle();
    const int offered = ProfileDispatcher::OfferedProfileId();
    return MakeShared<JsonObject>(
        JsonObject{{"model", NativeTools::DeviceModel()},
                   {"UDID", NativeTools::DeviceId()},
                   {"bundle", bundle ? bundle->BundleName : CurrentBundle::identifier()},
                   {"platform", Value(bundle ? bundle->Platform : CurrentBundle::platform()).To<std::string>()},
                   {"lang", PlayerPrefs::GetString("Language", "EN")},
                   {"profile_id", offered != 0 ? offered : ProfileDispatcher::TolvarProfileId()}});
}

Routine<RequestOutcome> Account::SendRegistration() {
    NetworkController::device = ProfileDispatcher::TolvarDeviceId();
    Shared<JsonObject> answer;
    try {
        answer = co_await ProfileController::Send(ProfileController::Service::Profile, RequestType::Init,
                                                  RegistrationParameters());
    } catch (const std::exception& error) {
        Log::Warning("<color=Yellow>Remote</color> {}", error.what());
    }
    const std::string_view error = answer ? Utf8::Trim(answer->Get("error").Text()) : "";
    if (answer && error.empty() && ProfileController::ParsingProfileData(answer)) {
        state = State::Comparing;
        globalData = JSONHelper::Get<Shared<JsonObject>>(answer, "gl_data");
        const Shared<JsonArray> levels = ProfileController::GetData(NetworkConfig::MinSaveLvlKey);
        const std::string least = levels && !levels->empty() ? levels->front().To<std::string>() : "";
        if (const std::optional<int> level = ParseInteger<int>(least)) {
            NetworkConfig::SetMinSaveLevel(*level);
        } else if (!least.empty()) {
            Log::Error("The server's minimum save level \"{}\" is no number", least);
        }
        ProfileController::OnConnectionSuccess.RaiseAndLog("error while OnConnectionSuccess ");
        co_return RequestOutcome::Accepted;
    }
    if (!NetworkController::TechMode()) Log::Warning("<color=Yellow>Remote</color> Init Error");
    const bool isRefused = NetworkController::LastOutcome() == RequestOutcome::Refused ||
                           (!error.empty() && error != NetworkController::TECH_LABEL);
    co_return isRefused ? RequestOutcome::Refused : RequestOutcome::NoAnswer;
}

// The server lists the friends only in its answer to a registration, so this sends another one.
Routine<> Account::RefreshFriends() {
    constexpr int LeastPause = 60;
    if (!ProfileController::IsInitializing() || friendsPause.IsRunning()) co_return;
    friendsPause = Deadline::In(LeastPause);
    const Shared<JsonObject> user = co_await ProfileController::Send(ProfileController::Service::Profile,
                                                                     RequestType::Init, RegistrationParameters());
    if (user && user->Get("id").To<int>() == ProfileDispatcher::TolvarUserId) ProfileController::ReadFriends(*user);
}

// Which town ----------------------------------------------------------------------------------------------------------

// Two stored values hold the decision, so that it survives a restart at any point: ProfileDispatcher's TolvarProfileId,
// to which this device's town is uploaded, and OfferedProfileId, while the player can still change to a town that is
// further on.
//
//                                        TolvarProfileId              OfferedProfileId
//   The account's town is further on     unchanged, or 0 if the       the account's
//                                        account doesn't have it
//   Closed without an answer             unchanged                    unchanged: the next start asks again
//   "This town"                          a new one if it was          0
//                                        the offered one
//   The server refuses to keep an        a new one                    unchanged
//   older state of the offered one
//   "The saved town", once it is loaded  the offered one              0
//   "The saved town", if that fails      unchanged                    unchanged: the next start asks again
//
// The town is uploaded in all these states, and always before another one replaces it.
Routine<> Account::CompareTowns() {
    state = State::Comparing;
    while (!Player::IsAtHome() || !Player::Current()->Loaded()) co_await RealSeconds(PollSeconds);
    if (ProfileDispatcher::OfflineMode()) co_return;  // switching that off connects again
    const OneSlot::Hold turn = co_await town.Enter();

    const Shared<ProfileInfo> user = ProfileDispatcher::GetCurrent();
    const int profile = user->activeProfileID, level = Player::Current()->Level();
    const int offered = ProfileDispatcher::OfferedProfileId();
    if (offered != 0 && offered != profile) {
        // The offered town is no longer in the account. The next registration asks for the device's own.
        ProfileDispatcher::SetOfferedProfileId(0);
        co_return Delay::Call(Action<>(Bind<&Account::Connect>(this)));
    }
    const bool hasSaves = user->level > 0;
    if (!hasSaves) ProfileDispatcher::SetTolvarProfileId(profile);
    const bool isSameTown = profile == ProfileDispatcher::TolvarProfileId();
    if (!isSameTown && offered == 0) {
        // The registration has asked for this device's profile, and the account doesn't have it.
        ProfileDispatcher::SetTolvarProfileId(0);
        lastUpload = 0;
    }
    state = State::InStep;
    // Two different towns at the same level stay side by side. Of one town, the player wants to continue the latest
    // state. The server considers a device up to date as soon as it has requested that state. If the download
    // failed, the offer is still stored, which shows that this device is behind.
    const double lead = user->experience - PlayerItems::Current()->ItemCount(Item::ExperienceID());
    const bool isBehind = user->isBehind || offered == profile;
    const bool isFurther =
        user->level > level || (isSameTown && user->level == level && (lead > 0 || (lead == 0 && isBehind)));
    if (isFurther && (isSameTown || profile != declined)) {
        ProfileDispatcher::SetOfferedProfileId(profile);
        if (std::exchange(askedAbout, profile) != profile) AskLater(user->level);
    } else if (!isSameTown) {
        KeepTown();
    } else {
        ProfileDispatcher::SetOfferedProfileId(0);
        if (user->level != level) SaveAndUpload();
    }
}

// The question waits until no lesson, event or other window needs the player's taps.
void Account::AskLater(int savedLevel) {
    Delay::CallInQueueLate(Action<>(this, [this, savedLevel] { Ask(savedLevel); }), this);
}

void Account::Ask(int savedLevel) {
    const int profile = ProfileDispatcher::OfferedProfileId();
    if (profile == 0) return;  // the player has chosen a town in the profile window
    const auto play = [this, profile] {
        askedAbout = 0;  // if the town can't be loaded, the next registration asks again
        ProfileDispatcher::Load(ProfileDispatcher::TolvarUserId, profile, 0, true);
    };
    const int level = Player::Current()->Level();
    GUIController::ShowDialog(
        Language::Get("saved_town_title"),
        {GUIController::AddTextLabel(
             savedLevel == level
                 ? Language::Get("saved_town_same_level")
                 : StringLocale("saved_town_text").Get({std::to_string(savedLevel), std::to_string(level)})),
         GUIController::AddButtonDefault(Language::Get("saved_town_play"), {this, play}),
         GUIController::AddButtonDefault(Language::Get("saved_town_keep"), Bind<&Account::KeepTown>(this))});
    if (const Ref<UIDialog> dialog = GUIManager::GetWindow<UIDialog>()) {
        dialog->CallOnReplace(Action<>(this, [this, savedLevel] { AskLater(savedLevel); }));
    }
}

// The town stays apart from the one that was offered. If both were states of one town, the next upload adds a game
// profile for this one.
void Account::KeepTown() {
    if (const int offered = ProfileDispatcher::OfferedProfileId(); offered != 0) {
        declined = offered;
        if (ProfileDispatcher::TolvarProfileId() == offered) ProfileDispatcher::SetTolvarProfileId(0);
        ProfileDispatcher::SetOfferedProfileId(0);
    }
    uploadsAnyLevel = true;
    if (state == State::InStep) return SaveAndUpload();
    // A registration that is under way still asks for the offered town.
    state = State::Offline;
    Connect();
}

// Uploads -------------------------------------------------------------------------------------------------------------

void Account::NoteSave() {
    if (!NetworkConfig::Instance()) return;
    lastPlayed = PlayerData::Get<int64_t>(LastPlayedKey);
    uploadsAnyLevel |= Player::Current()->Level() >= NetworkConfig::MinSaveLevel();
    // Other listeners take the summary of this save first.
    if (uploadsAnyLevel) Delay::Call(Action<>(Bind<&ProfileDispatcher::Save>()));
}

// The last save is on the disk by now. As no frame follows, all steps up to the request run at once, also while the
// game still waits for the answer to another request. An earlier upload must have arrived by then.
void Account::UploadBeforeQuitting() {
    constexpr double MostSeconds = 2;
    if (state != State::InStep || !uploadsAnyLevel || ProfileDispatcher::TolvarProfileId() == 0) return;
    if (!Http::WaitForTransport(MostSeconds)) return;
    Delay::Coroutine(ProfileController::Save());
    Http::WaitForTransport(MostSeconds);
}

void Account::SaveAndUpload() {
    lastUpload = 0;
    if (Player::Current()->Loaded()) Player::Current()->Save();
}

Routine<> Account::UploadIfDue() {
    const int64_t elapsed = Clocks::time - lastUpload;
    const int level = Player::Current()->Level();
    const bool isNewLevel = level != ProfileDispatcher::GetCurrent()->level && level != uploadedLevel;
    const bool isPausing = elapsed >= 0 && elapsed < NetworkConfig::SaveTimeout() && !isNewLevel;
    if (!Player::IsAtHome() || !town.IsFree() || isPausing) co_return;
    const OneSlot::Hold turn = co_await town.Enter();
    ProfileDispatcher::OnSave.RaiseAndLog("", co_await SendTown());
}

Routine<std::optional<GameProfiles>> Account::SendTown() {
    if (state != State::InStep) co_return std::nullopt;
    if (ProfileDispatcher::TolvarProfileId() == 0) {
        const int added = co_await ProfileController::AddProfile();
        if (added <= 0) {
            const bool isFull = NetworkController::LastOutcome() == RequestOutcome::AccountFull;
            if (isFull && !hasExplainedFullAccount) ExplainFullAccount();
            co_return GameProfiles();
        }
        UseProfile(added);
    }
    const int level = Player::Current()->Level();
    lastUpload = Clocks::time;  // before the request, so that SaveAndUpload can ask for another upload meanwhile
    std::optional<GameProfiles> profiles = co_await ProfileController::Save();
    if (profiles && !profiles->empty()) {
        uploadedLevel = level;
        refusedProfile = 0;
        co_return profiles;
    }
    lastUpload = 0;
    if (!profiles || NetworkController::LastOutcome() != RequestOutcome::Refused) co_return profiles;
    const int refused = ProfileDispatcher::TolvarProfileId();
    if (refused == ProfileDispatcher::OfferedProfileId()) {
        // The server can't keep an older state of a town apart from its newest save, so this town gets its own profile.
        ProfileDispatcher::SetTolvarProfileId(0);
        co_return co_await SendTown();
    }
    if (std::exchange(refusedProfile, refused) != refused) {
        // Another device may have deleted this town's profile. The registration must ask for it, not for an offered
        // one.
        ProfileDispatcher::SetOfferedProfileId(0);
        Connect();
    }
    co_return profiles;
}

void Account::ExplainFullAccount() {
    hasExplainedFullAccount = true;
    const bool isSaved = ProfileDispatcher::TolvarProfileId() != 0;
    const auto show = [text = isSaved ? "full_account_new_town" : "full_account_text"] {
        GUIController::ShowDialog(Language::Get("full_account_title"),
                                  {GUIController::AddTextLabel(Language::Get(text)),
                                   GUIController::AddButtonDefault(Language::Get("profile_open"),
                                                                   [] { GUIManager::OpenWindow<UIProfileCard>(); })});
    };
    Delay::CallInQueueLate(Action<>(this, show), "full account");
}

// Other towns ---------------------------------------------------------------------------------------------------------

Routine<bool> Account::SecureTown() {
    // A damaged game can't be saved, and in a new one nothing has been earned yet.
    if (!Player::Current()->Loaded() || (Player::Current()->Level() == 1 && !uploadsAnyLevel)) co_return true;
    const OneSlot::Hold turn = co_await town.Enter();
    if (lastUpload == 0) co_await SendTown();
    if (lastUpload != 0) co_return true;
    if (NetworkController::LastOutcome() == RequestOutcome::AccountFull) ExplainFullAccount();
    co_return false;
}

Routine<bool> Account::PlaySave(ProfileDictionary save, int profileId) {
    bool isPlaying = false;
    {
        const OneSlot::Hold turn = co_await town.Enter();
        // If the game ends while it changes the town, neither of the two may be uploaded to the other's profile.
        const int former = ProfileDispatcher::TolvarProfileId();
        if (former != profileId) ProfileDispatcher::SetTolvarProfileId(0);
        isPlaying = co_await ProfileDispatcher::ReplaceOwnGame(std::move(save));
        if (isPlaying) {
            UseProfile(profileId);
            ProfileDispatcher::GetCurrent()->level = Player::Current()->Level();
            ProfileDispatcher::SetOfferedProfileId(0);
            askedAbout = 0;
        } else {
            ProfileDispatcher::SetTolvarProfileId(former);
        }
    }
    SaveAndUpload();  // This also informs the server which profile the device has ended up with.
    co_return isPlaying;
}

void Account::UseProfile(int profileId) {
    const Shared<ProfileInfo> user = ProfileDispatcher::GetCurrent();
    user->activeProfileID = profileId;
    ProfileDispatcher::SetTolvarProfileId(profileId);
    ProfileDispatcher::OnLoadProfile.RaiseAndLog("", *user);
}

}  // namespace Tolvar::SDK::Network
