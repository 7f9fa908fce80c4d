/*
 * Loads a profile into a player and its components. Load gets it from the profile loader and
 * LoadProfile from its caller; both lead to LoadInPhases, which leaves its result in loadingPhase
 * and lastLoadError. That routine waits for the preparers, unloads the old state, then reads the
 * plain values in ReadHeader and the JSON sections in ReadSections, with events and a frame's
 * pause between the phases. ReadHeader must come first, since it finds the versions by which
 * sections are converted. A section that can't be read makes its component start anew and doesn't
 * fail the load by itself.
 */
#include "core/config/SceneData.h"
#include "core/data/JSONHelper.h"
#include "core/extensions/ExDictionary.h"
#include "core/extensions/FlagScope.h"
#include "core/facades/Statistics.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Restored.h"
#include "engine/events/Subscriptions.h"
#include "engine/log/Log.h"
#include "player/profile/Player.h"
#include "player/profile/SavedMoment.h"
#include "player/scenes/PlayerSceneManager.h"

namespace Tolvar::SDK {

using SerializationSystem = PlayerStoredBase::SerializationSystem;

namespace {

/// Returns `otherwise` if the key is missing. A value that isn't a valid T also logs a warning.
template<class T>
T Read(const ProfileDictionary& profile, std::string_view key, T otherwise) {
    const auto found = profile.find(key);
    return found != profile.end() && !found->second.empty() ? Value(found->second).To<T>(otherwise) : otherwise;
}

// These limits are far above anything that play can reach. They keep an edited save from overflowing a counter, and
// from stalling the loops that go through the levels one by one.
constexpr int MaxLevel = 10'000, MaxCount = 1'000'000'000;
constexpr int64_t MaxPlaySeconds = 10'000'000'000;

template<class T>
T ReadCount(const ProfileDictionary& profile, std::string_view key, T otherwise, T limit) {
    // The default is clamped as well. With a limit of 10'000, a saved level of -5 becomes 0 and
    // 25'000 becomes 10'000.
    return std::clamp<T>(Read(profile, key, otherwise), 0, limit);
}

}  // namespace

/// The saved sections of one component.
struct Player::SavedPart {
    PlayerStoredBase& component;
    // The system that saved the sections. Where it differs from the component's own, Prepare and
    // Read use the compatibility calls instead.
    SerializationSystem system;
    GameVersion globalVersion, sceneVersion;  // the versions that have saved them
    Shared<JsonObject> global = {}, scene = {};
    std::exception_ptr damage = {};  // why they can't be used

    void Convert();
    void Prepare();
    void Read();
    void ReadScene(void (PlayerStoredBase::*read)(const Shared<JsonObject>&));
    void StartAnew(LoadPhase phase);
};

RoutineRef<> Player::Load() {
    if (!CurrentProfileLoader()) return {};
    GetObject().SetActive(true);
    return Start(ReadAndLoad());
}

RoutineRef<> Player::LoadProfile(ProfileDictionary profile) {
    GetObject().SetActive(true);
    return Start(DoLoad(std::move(profile)));
}

Routine<> Player::ReadAndLoad() {
    while (isLoading) co_await Frame();
    // Nothing suspends between the loop and this flag, so of several waiting loads only one goes
    // on, while the others find it set and keep waiting.
    const FlagScope underWay(isLoading);
    // The save must be finished before the loader reads, or the load could bring back a state
    // older than what has just been played.
    Save();
    FinishSaving();
    co_await LoadStored(co_await currentProfileLoader->Load());
}

Routine<> Player::DoLoad(ProfileDictionary profile) {
    while (isLoading) co_await Frame();
    const FlagScope underWay(isLoading);
    // What the player owns is saved during a visit too, and must fit the town that was left, even in a lesson.
    if (current && current == active && current->Loaded()) current->Save(!IsCurrent());
    // A run begins with the stored profile, which the scene manager has read already.
    const bool isStored = IsCurrent() && !isGameLoad;
    co_await (isStored ? LoadStored(std::move(profile)) : LoadInPhases(std::move(profile)));
}

// If the first load of a run fails, goes back to an older copy. Later, that would undo what has just been played.
Routine<> Player::LoadStored(ProfileDictionary profile) {
    // Noted before loading, because ReadHeader sets isGameLoad.
    const bool isFirstOfRun = !isGameLoad;
    co_await LoadInPhases(std::move(profile));
    while (isFirstOfRun && loadingPhase == LoadPhase::Failed) {
        ProfileDictionary backup = co_await CurrentProfileLoader()->LoadBackup();
        if (backup.empty()) break;
        Unload();
        co_await LoadInPhases(std::move(backup));
    }
    if (loadingPhase == LoadPhase::Failed) OnProblem.Raise(Problem::NotLoaded);
}

Routine<> Player::LoadInPhases(ProfileDictionary profile) {
    const bool isFirstLoad = loadingPhase == LoadPhase::NotLoaded;
    {
        // Cancelling leaves this block with the former phase restored and before Unload is
        // reached, so what was loaded stays in place.
        const Restored phase(loadingPhase, LoadPhase::Preload);
        for (const auto& prepare : OnPreload.Take()) {
            RoutineRef<> preparation;
            Guard(this, [&] { preparation = prepare(*this, profile); });
            if (preparation.IsRunning() && co_await preparation == RoutineEnd::Failed) {
                Log::Exception(this, preparation.State()->Error());
            }
            // A preparation that fails is logged and the load goes on; only a stopped one cancels
            // it.
            if (preparation.End() != RoutineEnd::Stopped) continue;
            Log::Info("Player loading cancelled");
            co_return;
        }
    }
    Unload();
    versionLoaded = GameVersion::Current();
    // Points into this coroutine's frame, so it must be put back before the frame goes away,
    // however the load ends.
    const Restored<ProfileDictionary*> loading(loadingProfile, &profile);
    SetActivePlayer();
    SetPartsEnabled(true);
    lastLoadError.clear();
    // Damage and errors are kept apart. If a section is broken but its component starts anew,
    // damage gets a line and lastLoadError stays empty, so the load can still succeed. If starting
    // anew throws too, lastLoadError gets a line and the load fails.
    std::string damage;
    Subscriptions listening;
    listening.Add(JSONHelper::OnDamage, this, [&damage](const std::string& part) { damage += part + '\n'; });
    const auto note = [this](const char* when, const std::string& errors) {
        if (!errors.empty()) lastLoadError += when + errors + '\n';
    };
    loadingPhase = LoadPhase::BeforeLoad;
    note("Error while OnBeforeLoad: ", OnBeforeLoad.TryExecute(*this, isFirstLoad));

    co_await Frame();
    ReadHeader(profile, isFirstLoad);
    ReadSections(profile);
    if (IsCurrent()) param = profile;

    co_await Frame();
    loadingPhase = LoadPhase::Load;
    note("OnLoaded: \n", OnLoaded.TryExecute(*this, isFirstLoad));

    co_await Frame();
    loadingPhase = LoadPhase::AfterLoad;
    note("OnAfterLoaded: \n", OnAfterLoaded.TryExecute(*this, isFirstLoad));
    loadingPhase = lastLoadError.empty() ? LoadPhase::Success : LoadPhase::Failed;
    // The result is already decided here, so an error in OnVersionChanged is logged below but
    // doesn't fail the load. The scene's version counts and not the profile's: with a profile of
    // 2.0 and a scene last saved by 1.5, the event is still raised, with 1.5.
    if (const GameVersion last = VersionOfScene(); isFirstLoad && last < GameVersion::Current()) {
        note(" OnVersionChanged: ", OnVersionChanged.TryExecute(*this, last));
    }
    if (Loaded() && IsCurrent() && !damage.empty()) {
        CurrentProfileLoader()->KeepAside(profile, damage);
        OnProblem.Raise(Problem::Damaged);
    }

    co_await Frame();
    const std::string lastErrors = OnLoadFinished.TryExecute(*this, isFirstLoad);
    if (!lastErrors.empty()) Log::Error("{} OnLoadFinished: {}", lastLoadError, lastErrors);
    if (lastErrors.empty() && !lastLoadError.empty()) Log::Error("{}", lastLoadError);

    co_await Frame();
    if (!Statistics::isFirstWaveLog) co_return;
    for (const Ref<PlayerStoredBase>& component : components) component->LaunchPadTest();
}

void Player::ReadHeader(ProfileDictionary& profile, bool isFirstLoad) {
    level = ReadCount(profile, "lvl", levelDefault, MaxLevel);
    isNewProfile = profile.empty();
    versionLoaded = isNewProfile ? GameVersion::Current() : GameVersion(1, 0);
    if (const auto version = Read<std::string>(profile, "ver", ""); !version.empty()) {
        // Undefined until the text is parsed, so a text that throws and one that gives no version
        // both end up as the current version.
        versionLoaded = {};
        Guard(this, [&] { versionLoaded = GameVersion(version); });
        if (!versionLoaded.IsDefined()) versionLoaded = GameVersion::Current();
    }
    if (IsVersionChanged() && resetLevel > 1 && level < resetLevel) {
        // Emptying the profile makes all later reads take their defaults, the sections included.
        // With a resetLevel of 5, level 4 is reset and level 5 is kept; a resetLevel of 1 or less
        // turns this off.
        profile.clear();
        SetLevel(levelDefault);
        versionLoaded = GameVersion::Current();
        isNewProfile = true;
    }
    ReadVersions(profile);
    loadedSerializationVersion = static_cast<SerializationVersion>(
        Read(profile, "sver",
             static_cast<int>(isNewProfile ? LatestSerializationVersion : SerializationVersion::Ver0_Legacy)));
    sessionNumber = ReadCount(profile, "sno", 0, MaxCount);
    // The exchange runs only for a first load and marks the run as begun. Only a load that finds
    // the flag unset counts a new session.
    if (isFirstLoad && !std::exchange(isGameLoad, true)) {
        ++sessionNumber;
        // On later loads, the saved time already includes this run.
        if (IsCurrent()) Clocks::SetTotalTimeInGame(ReadCount<int64_t>(profile, "time", 0, MaxPlaySeconds));
    } else if (IsCurrent()) {
        // A profile from another device may have been played for longer.
        const auto played = ReadCount<int64_t>(profile, "time", 0, MaxPlaySeconds);
        if (played > Clocks::totalTimeInGame()) Clocks::ContinueTotalTimeInGame(played);
    }
    imei = Read<std::string>(profile, "imei", "");
    nickName = Read<std::string>(profile, "nick", "Player ");
    avatar = Read<std::string>(profile, "avatar", "default");
    // Comes after the clock is set above, because the days are estimated from the total time.
    ReadDays(profile);
}

// An update doesn't rewrite the whole profile: the sections of other scenes wait until the player goes there, and those
// that can't be read stay as they are. "vers" lists them, and "ver" is the version of all others.
void Player::ReadVersions(const ProfileDictionary& profile) {
    Shared<JsonObject> others;
    // A broken list leaves others null, and each section then gets the profile's version. With
    // "ver" at 2.0 and a list that gives 1.5 for "cdt_town", that section counts as 1.5 and "cdt"
    // as 2.0.
    Guard(this, [&] { others = JsonObject::FromJson(Read<std::string>(profile, "vers", "")); });
    versions.clear();
    for (const auto& [key, text] : profile) {
        if (!text.starts_with('{')) continue;  // a plain value
        GameVersion version;
        const bool isOther = others && FromValue(version, others->Get(key)) == nullptr && version.IsDefined();
        versions[key] = isOther ? version : versionLoaded;
    }
}

GameVersion Player::VersionOf(const std::string& key) const {
    return ExDictionary::GetOrDefault(versions, key, versionLoaded);
}

// Returns the version that has made the last save in the scene that is played.
GameVersion Player::VersionOfScene() const {
    GameVersion newest;
    for (const Ref<PlayerStoredBase>& component : components) {
        const auto section = versions.find(std::string(component->GetNameShort()) + "_" + SceneData::GetKey());
        if (section != versions.end()) newest = std::max(newest, section->second);
    }
    return newest.IsDefined() ? newest : versionLoaded;
}

void Player::ReadDays(const ProfileDictionary& profile) {
    constexpr int64_t SecondsPerDay = 86'400;
    const auto readMoment = [&profile](std::string_view key, DateTime otherwise) {
        const auto saved = Read<int64_t>(profile, key, 0);
        return saved != 0 ? SavedMoment::Read(saved) : otherwise;
    };
    lastSaveUpdated = Clocks::DateTimeNow();
    lastSave = readMoment("last", lastSaveUpdated);
    if (SavedMoment::IsAhead(lastSave)) lastSaveUpdated = lastSave;
    lastSaveInScene = readMoment(LastSaveInSceneKey(), lastSave);
    if (IsCurrent()) {
        Clocks::ContinueFrom(readMoment("aheadAt", lastSave), Read(profile, "ahead", Clocks::AheadOfUniversal()));
    }
    isDateChanged = Read<int64_t>(profile, "last", 0) == 0 || IsTimeReachedOffline(DateChangeHour);

    // Rounds up to whole days: 86'400 seconds give 1 and 90'000 give 2. Even MaxPlaySeconds gives
    // just 115'741, which fits an int.
    const int64_t daysOfPlay = (Clocks::totalTimeInGame() + SecondsPerDay - 1) / SecondsPerDay;
    daysPlayed = ReadCount(profile, "days", isNewProfile ? 0 : static_cast<int>(daysOfPlay), MaxCount);
    if (!isNewProfile && isDateChanged) BeginDay();
}

std::vector<Player::SavedPart> Player::FindSections(const ProfileDictionary& profile) const {
    const auto read = [&profile](const std::string& key) {
        const std::string text = ExDictionary::GetOrDefault(profile, key);
        const Value saved = text.empty() ? Value() : Json::ReadLeniently(text);
        if (!saved.IsNone() && saved.Map() == nullptr) throw std::invalid_argument("It is no JSON object");
        return Shared<JsonObject>(saved.Map());
    };
    const std::string sceneKey = SceneData::GetKey();
    Shared<JsonObject> systems;
    Guard(this, [&] { systems = read("smeta"); });
    std::vector<SavedPart> parts;
    for (const Ref<PlayerStoredBase>& component : components) {
        const std::string name(component->GetNameShort()), sceneName = name + "_" + sceneKey;
        SavedPart part{*component, component->GetSerializationSystem(), VersionOf(name), VersionOf(sceneName)};
        try {
            part.global = read(name);
            part.scene = read(sceneName);
            // The main scene holds the converters for the sections that all scenes share.
            if (part.global && part.globalVersion < versionLoaded && !PlayerSceneManager::IsMainScene()) {
                // The section then lags behind the rest of the profile. A global section of 1.5 in
                // a profile of 2.0 is refused here, while a profile wholly of 1.5 goes on to
                // Convert in any scene.
                throw std::runtime_error("it can only be converted in the main scene");
            }
        } catch (...) {
            // Kept for Prepare, which throws it again, so that one broken section doesn't stop the
            // search for the others.
            part.damage = std::current_exception();
        }
        const bool isOlder = !isNewProfile && part.system == SerializationSystem::MultiScene && !part.scene;
        if (loadedSerializationVersion == SerializationVersion::Ver0_Legacy ||
            (loadedSerializationVersion == SerializationVersion::Ver1_AddedSceneJson && isOlder)) {
            part.system = SerializationSystem::LegacySingleScene;
        } else {
            part.system = JSONHelper::Get(systems, name, part.system);
        }
        parts.push_back(std::move(part));
    }
    return parts;
}

// Calls the converters for each older version that has saved a section, and passes them only the sections of that
// version. They may also set the other section, to which they may have moved something.
void Player::SavedPart::Convert() {
    // The set gives the older version first and equal versions once. With global 1.2 and scene
    // 1.5, the converters first get the global section with null for the scene, then the scene
    // section with null for the global one.
    for (const GameVersion version : std::set{globalVersion, sceneVersion}) {
        if (version >= GameVersion::Current()) continue;
        const Restored told(component.GetPlayer()->versionLoaded, version);
        Shared<JsonObject> newGlobal = globalVersion == version ? global : nullptr;
        Shared<JsonObject> newScene = sceneVersion == version ? scene : nullptr;
        SerializationConverter.Raise({component, newGlobal, newScene, system});
        // Null from a converter removes the section of this version. For the other section null
        // means untouched, so only a value replaces it.
        if (newGlobal || globalVersion == version) global = newGlobal;
        if (newScene || sceneVersion == version) scene = newScene;
    }
}

void Player::SavedPart::Prepare() {
    // Sends the error to the handler in ReadSections, which reports it and starts the component
    // anew.
    if (damage) std::rethrow_exception(damage);
    const Restored version(component.GetPlayer()->versionLoaded, globalVersion);
    if (component.GetPlayer()->IsVersionChanged()) global = legacyParser.Last(global, component, global);
    if (system != component.GetSerializationSystem()) {
        return component.BeforeDeserializeCompatibility(global, scene, PlayerSceneManager::IsMainScene(), system);
    }
    // PlayerData relies on this order: its BeforeDeserialize reads scene keys, which must be
    // merged by then.
    ReadScene(&PlayerStoredBase::BeforeDeserializeScene);
    component.BeforeDeserialize(global);
}

void Player::SavedPart::Read() {
    const Restored version(component.GetPlayer()->versionLoaded, globalVersion);
    if (system != component.GetSerializationSystem()) {
        return component.DeserializeCompatibility(global, scene, PlayerSceneManager::IsMainScene(), system);
    }
    ReadScene(&PlayerStoredBase::DeserializeScene);
    component.Deserialize(global);
}

void Player::SavedPart::ReadScene(void (PlayerStoredBase::*read)(const Shared<JsonObject>&)) {
    if (system != SerializationSystem::MultiScene) return;
    Player& player = *component.GetPlayer();
    const Restored version(player.versionLoaded, sceneVersion);
    // Must precede the next line, whose offline check is to count from the scene's last save. A
    // new day may have come for this scene although the profile was saved today in another one.
    const Restored time(player.lastSave, player.lastSaveInScene);
    const Restored isNewDay(player.isDateChanged, player.isDateChanged || player.IsTimeReachedOffline(DateChangeHour));
    (component.*read)(scene);
}

// Starts the component as in a new game. Its sections stay in the profile, because a later version may read them.
void Player::SavedPart::StartAnew(LoadPhase phase) {
    // Remembers how the unread section was saved. With the component's own system in its place,
    // Prepare and Read take the ordinary path.
    component.unreadSystem = std::exchange(system, component.GetSerializationSystem());
    globalVersion = sceneVersion = GameVersion::Current();
    global = scene = nullptr;
    damage = nullptr;
    component.Unload();
    Prepare();
    // After a failure in Prepare, ReadSections still calls Read for this part in its second round.
    // After a failure in Read itself, nothing else would call it again.
    if (phase == LoadPhase::Deserialize) Read();
}

void Player::ReadSections(const ProfileDictionary& profile) {
    std::vector<SavedPart> parts = FindSections(profile);
    // Runs one step for all components before the next step begins, so each regular Read comes
    // after all the Prepare calls.
    const auto forEach = [&](auto step) {
        for (SavedPart& part : parts) {
            try {
                (part.*step)();
                continue;
            } catch (...) {
                JSONHelper::ReportDamage(fmt::format("{} can't be read: {}", part.component.GetNameFull(),
                                                     Engine::Describe(std::current_exception())));
            }
            try {
                part.StartAnew(loadingPhase);
            } catch (...) {
                lastLoadError += fmt::format("{} can't start anew: {}\n", part.component.GetNameFull(),
                                             Engine::Describe(std::current_exception()));
            }
        }
    };

    loadingPhase = LoadPhase::BeforeDeserialize;
    for (SavedPart& part : parts) {
        part.component.unreadSystem.reset();
        if (part.damage) continue;
        try {
            part.Convert();
        } catch (...) {
            // Handled like a section that can't be read: Prepare throws the error again, and the
            // half-converted data isn't used.
            part.damage = std::current_exception();
        }
    }
    forEach(&SavedPart::Prepare);
    loadingPhase = LoadPhase::Deserialize;
    forEach(&SavedPart::Read);
}

}  // namespace Tolvar::SDK
