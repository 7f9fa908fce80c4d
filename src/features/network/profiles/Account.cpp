#include "network/profiles/Account.h"

#include <random>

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

/// Names the town's id in PlayerData.
constexpr const char* TownKey = "town";

}  // namespace

Account::Account() {
    // The scheduler and the settings aren't loaded yet when the start-up hooks run.
    Player::OnAfterLoaded.Add(this, [this] {
        lastPlayed = PlayerData::Get<int64_t>(LastPlayedKey);
        if (state == State::Offline && !registration.IsRunning()) Connect();
    });
    Pointers::OnPressBegins.Add(this, [] {
        // A press in a dialog, such as the question which town to play, changes nothing in the town by itself.
        if (Player::IsAtHome() && !GUIManager::IsWindowOpened<UIDialog>())
            PlayerData::Set(LastPlayedKey, WallClock::Now().universal.ticks);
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
                   {"profile_id", offered != 0 ? offered : ProfileDispatcher::TolvarProfileId()},
                   {"town", TownToFind()}});
}

std::string Account::TownToFind() { return ProfileDispatcher::OfferedProfileId() != 0 ? "" : TownId(); }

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

// The player is asked which town to play if the account has another one at a higher level. They are also asked about
// two states of one town, if another device has played it since this one did, or if this device has gone back to an
// older state, such as a backup.
//
// Two stored values hold the decision, so that it survives a restart at any point: ProfileDispatcher's TolvarProfileId,
// to which this device's town is uploaded, and OfferedProfileId, while the player can still change to the saved town.
//
//                                        TolvarProfileId              OfferedProfileId
//   The player is asked                  unchanged, or 0 if the       the account's
//                                        account doesn't have it
//   Closed without an answer             unchanged                    unchanged: the next start asks again
//   "This town"                          unchanged                    0
//   "The saved town", once it is loaded  the offered one              0
//   "The saved town", if that fails      unchanged                    unchanged: the next start asks again
//
// The town is uploaded in all these states, and always before another one replaces it. While its own profile is
// offered, it is stored below the newest save there. "This town" makes it the newest, so that the other devices ask in
// their turn. If the game ends before that upload, the next start asks again.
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
    // The device may have used another account meanwhile, and uploaded the town there.
    if (hasSaves && user->town == TownId()) ProfileDispatcher::SetTolvarProfileId(profile);
    const bool isSameTown = hasSaves && profile == ProfileDispatcher::TolvarProfileId();
    if (isSameTown && !user->town.empty()) PlayerData::Set(TownKey, user->town);
    if (!isSameTown && offered == 0) {
        // The account doesn't have this device's profile, or nobody has uploaded a town there yet.
        ProfileDispatcher::SetTolvarProfileId(0);
        lastUpload = 0;
    }
    state = State::InStep;
    // The server considers a device up to date as soon as it has requested the newest save. If the download failed, the
    // offer is still stored.
    const bool isBehind =
        user->isBehind || offered == profile ||
        (user->level == level && user->experience > PlayerItems::Current()->ItemCount(Item::ExperienceID()));
    if (profile != declined && (user->level > level || (isSameTown && isBehind))) {
        ProfileDispatcher::SetOfferedProfileId(profile);
        if (std::exchange(askedAbout, profile) == profile) co_return;
        const auto date = [](DateTime local) { return local.ToText(SaveInfo::DatePattern); };
        const WallTime now = WallClock::Now();
        AskLater(StringLocale("saved_town_text")
                     .Get({std::to_string(user->level),
                           user->lastPlayed != 0 ? date(now.ToLocal({user->lastPlayed})) : "?", std::to_string(level),
                           date(lastPlayed != 0 ? now.ToLocal({lastPlayed}) : Player::Current()->LastSave())}),
                 profile);
    } else if (hasSaves && !isSameTown) {
        KeepTown();
    } else {
        ProfileDispatcher::SetOfferedProfileId(0);
        if (user->level != level || profile == declined) SaveAndUpload();
    }
}

// The question waits until no lesson, event or other window needs the player's taps.
void Account::AskLater(std::string text, int profile) {
    Delay::CallInQueueLate(Action<>(this, [this, text = std::move(text), profile] { Ask(text, profile); }), this);
}

void Account::Ask(const std::string& text, int profile) {
    // The player may have chosen a town in the profile window, or the sign-in may have led to another account.
    const auto isOffered = [profile] { return ProfileDispatcher::OfferedProfileId() == profile; };
    if (!isOffered()) return;
    const auto play = [this, profile, isOffered] {
        if (!isOffered()) return;
        askedAbout = 0;  // if the town can't be loaded, the next registration asks again
        ProfileDispatcher::Load(ProfileDispatcher::TolvarUserId, profile, 0, true);
    };
    const auto keep = [this, isOffered] {
        if (isOffered()) KeepTown();
    };
    GUIController::ShowDialog(Language::Get("saved_town_title"),
                              {GUIController::AddTextLabel(text),
                               GUIController::AddButtonDefault(Language::Get("saved_town_play"), {this, play}),
                               GUIController::AddButtonDefault(Language::Get("saved_town_keep"), {this, keep})});
    if (const Ref<UIDialog> dialog = GUIManager::GetWindow<UIDialog>()) {
        dialog->CallOnReplace(Action<>(this, [this, text, profile] { AskLater(text, profile); }));
    }
}

void Account::KeepTown() {
    if (const int offered = ProfileDispatcher::OfferedProfileId(); offered != 0) {
        declined = offered;
        askedAbout = 0;
        ProfileDispatcher::SetOfferedProfileId(0);
    }
    uploadsAnyLevel = true;
    if (state == State::InStep) return SaveAndUpload();
    // A registration that is under way still asks for the offered town.
    state = State::Offline;
    Connect();
}

std::string Account::TownId() {
    std::string id = PlayerData::Get<std::string>(TownKey);
    if (id.empty()) {
        std::random_device random;
        id = fmt::format("{:08x}{:08x}", random(), random());
        PlayerData::Set(TownKey, id);
    }
    return id;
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
        const int added = co_await ProfileController::AddProfile(TownId());
        if (added <= 0) {
            const bool isFull = NetworkController::LastOutcome() == RequestOutcome::AccountFull;
            if (isFull && !hasExplainedFullAccount) ExplainFullAccount();
            co_return GameProfiles();
        }
        UseProfile(added);
    }
    const int level = Player::Current()->Level(), profile = ProfileDispatcher::TolvarProfileId();
    const bool isDeclined = profile == declined;
    lastUpload = Clocks::time;  // before the request, so that SaveAndUpload can ask for another upload meanwhile
    std::optional<GameProfiles> profiles = co_await ProfileController::Save();
    if (profiles && !profiles->empty()) {
        uploadedLevel = level;
        refusedProfile = 0;
        if (isDeclined) declined = 0;
        co_return profiles;
    }
    lastUpload = 0;
    if (!profiles || NetworkController::LastOutcome() != RequestOutcome::Refused) co_return profiles;
    if (isDeclined || profile == ProfileDispatcher::OfferedProfileId()) {
        // An earlier server can't tell this state of the town from its newest save, so it gets its own profile.
        ProfileDispatcher::SetTolvarProfileId(0);
        co_return co_await SendTown();
    }
    if (std::exchange(refusedProfile, profile) != profile) {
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
