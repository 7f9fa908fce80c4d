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
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/profiles/TownHistory.h"
#include "network/server/NetworkConfig.h"
#include "network/social/UIProfileCard.h"

namespace Tolvar::SDK::Network {

namespace {

constexpr double PollSeconds = 0.1, MissingServerPollSeconds = 1;

}  // namespace

Account::SavedTown Account::SavedTown::In(const Shared<JsonObject>& answer) {
    const auto profile = JSONHelper::Get<Shared<JsonObject>>(answer, "profile");
    return {JSONHelper::Get<int>(profile, "id"), JSONHelper::Get<int>(profile, "level"),
            JSONHelper::Get<std::string>(profile, "town"), TownHistory::LastStateIn(profile)};
}

Account::Account() {
    // The scheduler and the settings aren't loaded yet when the start-up hooks run.
    Player::OnAfterLoaded.Add(this, [this] {
        TownHistory::Begin();
        if (state == State::Offline && !registration.IsRunning()) Connect();
    });
    Pointers::OnPressBegins.Add(this, [] {
        // Nothing changes while the town loads, and a press in a dialog, such as the question which town to play,
        // changes nothing by itself. During a visit, the player can still sell items and claim rewards.
        const Ref<Player>& player = Player::Current();
        const bool isPlaying = player && player->Loaded();
        if (isPlaying && !GUIManager::IsWindowOpened<UIDialog>()) TownHistory::BeginState();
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
    // Another device may have played on during the break.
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
    for (;;) {
        while (!Player::Current() || !Player::Current()->Loaded()) co_await RealSeconds(PollSeconds);
        const RequestOutcome outcome = co_await SendRegistration();
        if (outcome == RequestOutcome::Accepted) co_return;
        state = State::Offline;
        ProfileController::OnConnectionFailed.RaiseAndLog("error while OnConnectionFailed ");
        co_await Until([retry = Deadline::In(ProfileController::CONNECT_TIME_DELAY)] { return retry.IsOver(); });
        // The device id is the only link to the account, so it is given up only if the server has refused it.
        if (outcome == RequestOutcome::Refused) ProfileDispatcher::ResetDevice();
        state = State::Connecting;
    }
}

Shared<JsonObject> Account::RegistrationParameters() {
    const Ref<Bundle> bundle = BundleManager::CurrentBundle();
    return MakeShared<JsonObject>(
        JsonObject{{"model", NativeTools::DeviceModel()},
                   {"UDID", NativeTools::DeviceId()},
                   {"bundle", bundle ? bundle->BundleName : CurrentBundle::identifier()},
                   {"platform", Value(bundle ? bundle->Platform : CurrentBundle::platform()).To<std::string>()},
                   {"lang", PlayerPrefs::GetString("Language", "EN")},
                   {"profile_id", ProfileDispatcher::TolvarProfileId()},
                   {"town", TownHistory::TownId()}});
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
        state = State::Registered;
        globalData = JSONHelper::Get<Shared<JsonObject>>(answer, "gl_data");
        const Shared<JsonArray> levels = ProfileController::GetData(NetworkConfig::MinSaveLvlKey);
        const std::string least = levels && !levels->empty() ? levels->front().To<std::string>() : "";
        if (const std::optional<int> level = ParseInteger<int>(least)) {
            NetworkConfig::SetMinSaveLevel(*level);
        } else if (!least.empty()) {
            Log::Error("The server's minimum save level \"{}\" is no number", least);
        }
        ProfileController::OnConnectionSuccess.RaiseAndLog("error while OnConnectionSuccess ");
        CompareTowns(answer);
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

// The player is asked if another device has played on in this town, or if this one has gone back to an older state,
// such as a backup. They are also asked if the account doesn't have this town yet, but another one at a higher level.
//
// The answer is in the saves themselves: "This town" continues the state that was declined, and "The saved town" has
// replaced the other. So nothing else needs to be stored. A question without an answer comes back at the next start,
// unless it was about another town and this one has got its own profile meanwhile.
void Account::CompareTowns(const Shared<JsonObject>& answer) {
    saved = SavedTown::In(answer);
    // A town without an id is known by the number of its game profile.
    if (TownHistory::TownId().empty()) {
        TownHistory::SetTownId(saved.profile == ProfileDispatcher::TolvarProfileId() ? saved.id : "");
    }
    Delay::Coroutine(AskOrUpload());
}

Routine<> Account::AskOrUpload() {
    while (!Player::IsAtHome() || !Player::Current()->Loaded()) co_await RealSeconds(PollSeconds);
    if (ProfileDispatcher::OfflineMode()) co_return;  // switching that off connects again
    ProfileDispatcher::SetTolvarProfileId(saved.id == TownHistory::TownId() ? saved.profile : 0);
    if (IsSavedTownOffered()) {
        if (std::exchange(askedAbout, saved.profile) != saved.profile) AskLater();
    } else if (saved.id != TownHistory::TownId() || saved.level != Player::Current()->Level()) {
        SaveAndUpload();
    }
}

bool Account::IsSavedTownOffered() const {
    return saved.id == TownHistory::TownId() ? !TownHistory::Continues(saved.lastState)
                                             : saved.level > Player::Current()->Level();
}

// The question waits until no lesson, event or other window needs the player's taps.
void Account::AskLater() { Delay::CallInQueueLate(Action<>(Bind<&Account::Ask>(this)), this); }

void Account::Ask() {
    if (!IsSavedTownOffered()) return;
    const auto date = [](int64_t state) {
        return state != 0 ? WallClock::Now().ToLocal({state}).ToText(SaveInfo::DatePattern) : "?";
    };
    // Before the player answers, the sign-in may lead to another account. It doesn't have this profile, so loading it
    // fails. It doesn't have this state either, so declining that doesn't answer the question about the new account.
    const auto play = [this, profile = saved.profile] {
        askedAbout = 0;  // if the town can't be loaded, the next registration asks again
        ProfileDispatcher::Load(ProfileDispatcher::TolvarUserId, profile, 0, true);
    };
    const auto keep = [this, declined = saved.lastState] {
        TownHistory::Decline(declined);
        askedAbout = 0;
        saved.lastState = 0;  // compare again after the upload, since another device may have played on meanwhile
        uploadsAnyLevel = true;
        SaveAndUpload();
    };
    const std::string text = StringLocale("saved_town_text")
                                 .Get({std::to_string(saved.level), date(saved.lastState),
                                       std::to_string(Player::Current()->Level()), date(TownHistory::LastState())});
    GUIController::ShowDialog(Language::Get("saved_town_title"),
                              {GUIController::AddTextLabel(text),
                               GUIController::AddButtonDefault(Language::Get("saved_town_play"), {this, play}),
                               GUIController::AddButtonDefault(Language::Get("saved_town_keep"), {this, keep})});
    if (const Ref<UIDialog> dialog = GUIManager::GetWindow<UIDialog>()) {
        dialog->CallOnReplace(Bind<&Account::AskLater>(this));
    }
}

// Uploads -------------------------------------------------------------------------------------------------------------

void Account::NoteSave() {
    if (!NetworkConfig::Instance()) return;
    uploadsAnyLevel |= Player::Current()->Level() >= NetworkConfig::MinSaveLevel();
    // Other listeners take the summary of this save first.
    if (uploadsAnyLevel) Delay::Call(Action<>(Bind<&ProfileDispatcher::Save>()));
}

// The last save is on the disk by now. As no frame follows, all steps up to the request run at once, also while the
// game still waits for the answer to another request. An earlier upload must have arrived by then.
void Account::UploadBeforeQuitting() {
    constexpr double MostSeconds = 2;
    if (!uploadsAnyLevel || !ProfileController::IsInitializing()) return;
    // While a town loads, the summary is still that of the former one. A new town isn't saved before its first lesson
    // allows that.
    if (Player::Current()->IsLoading() || !Player::GetLastLoadedProfile().contains("lvl")) return;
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
    const bool isNewLevel = Player::Current()->Level() != uploadedLevel;
    const bool isPausing = elapsed >= 0 && elapsed < NetworkConfig::SaveTimeout() && !isNewLevel;
    if (!Player::IsAtHome() || !town.IsFree() || isPausing) co_return;
    const OneSlot::Hold turn = co_await town.Enter();
    ProfileDispatcher::OnSave.RaiseAndLog("", co_await SendTown());
}

Routine<std::optional<GameProfiles>> Account::SendTown() {
    const int level = Player::Current()->Level();
    lastUpload = Clocks::time;  // before the request, so that SaveAndUpload can ask for another upload meanwhile
    std::optional<GameProfiles> profiles = co_await ProfileController::Save();
    if (profiles && !profiles->empty()) {
        uploadedLevel = level;
        wasRefused = false;
        co_return profiles;
    }
    lastUpload = 0;
    if (!profiles) co_return profiles;  // nothing was sent
    const RequestOutcome outcome = NetworkController::LastOutcome();
    if (outcome == RequestOutcome::AccountFull && !hasExplainedFullAccount) ExplainFullAccount();
    // The server no longer knows this device if its data was lost.
    if (outcome == RequestOutcome::Refused && !std::exchange(wasRefused, true)) Connect();
    co_return profiles;
}

void Account::NoteUpload(const Shared<JsonObject>& answer) {
    if (answer->Find("profile") == nullptr) return;  // an earlier server
    const SavedTown newest = SavedTown::In(answer);
    ProfileDispatcher::SetTolvarProfileId(newest.profile);
    if (newest.lastState != saved.lastState && !TownHistory::Continues(newest.lastState)) CompareTowns(answer);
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
        isPlaying = co_await ProfileDispatcher::ReplaceOwnGame(std::move(save));
        if (isPlaying) {
            const Shared<ProfileInfo> user = ProfileDispatcher::GetCurrent();
            saved = {profileId, Player::Current()->Level(), TownHistory::TownId(), TownHistory::LastState()};
            askedAbout = 0;
            user->activeProfileID = profileId;
            ProfileDispatcher::SetTolvarProfileId(profileId);
            ProfileDispatcher::OnLoadProfile.RaiseAndLog("", *user);
        }
    }
    SaveAndUpload();  // The server remembers the town that was saved last, for friends and for new devices.
    co_return isPlaying;
}

}  // namespace Tolvar::SDK::Network
