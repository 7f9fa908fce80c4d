#pragma once

#include <future>
#include <unordered_map>
#include <vector>

#include "core/config/PlatformType.h"
#include "core/data/GameVersion.h"
#include "core/data/TypeSerialized.h"
#include "engine/assets/Template.h"
#include "engine/events/Event.h"
#include "engine/objects/Owned.h"
#include "engine/time/DateTime.h"
#include "player/profile/PlayerProfile.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// The profile being played: the player's basic values and the components that hold all other saved state.
///
/// A profile loads in phases spread over several frames, so that each subsystem can prepare, read its section and
/// start. To save state, derive from PlayerStored or register a key in PlayerData.
class Player final : public Component {
public:
    static void Describe(TypeBuilder<Player>& type);
    /// Start-up hook, before the first scene.
    static void ResetQuitFlag();

    enum class LoadPhase {
        Preload,
        NotLoaded,
        BeforeLoad,
        BeforeDeserialize,
        Deserialize,
        Load,
        AfterLoad,
        Success,
        Failed
    };
    enum class SerializationVersion : uint8_t { Ver0_Legacy, Ver1_AddedSceneJson, Ver2_ComponentSerializationSystems };
    static constexpr auto LatestSerializationVersion = SerializationVersion::Ver2_ComponentSerializationSystems;
    /// Seconds between autosaves.
    static constexpr double AutosaveInterval = 180;
    /// The hour at which a new game day starts.
    static constexpr int DateChangeHour = 5;

    /// Returns the local player, which is the first Player created.
    static const Ref<Player>& Current() { return current; }
    /// Returns the player whose town is shown. During a visit this is not the local player.
    static const Ref<Player>& Active() { return active; }
    /// Returns whether the local player's own town is shown, as opposed to a visited one.
    static bool IsAtHome() { return active == current; }

    // Events. A bool argument is true if the player had no profile before this load. ---------------------------------

    /// Raised before a load changes anything. The load waits for the returned routine, and is cancelled if that is
    /// stopped.
    static StaticEvent<RoutineRef<>(Player&, const ProfileDictionary&)> OnPreload;
    static StaticEvent<Player&, bool> OnBeforeLoad, OnLoaded, OnAfterLoaded, OnLoadFinished;
    /// Raised when the last save in the loaded scene was made by an older game version, which is passed as the
    /// argument.
    static StaticEvent<Player&, GameVersion> OnVersionChanged;
    static StaticEvent<Player&> OnUnload, OnActiveChanged;
    /// Raised when a new game day begins, before a load reads any section or a save writes any. Whatever starts anew
    /// each day listens to it, and checks IsDateChanged when it reads its section.
    static StaticEvent<Player&> OnDaysPlayedChanged;
    /// A listener can veto a save by clearing the flag and returning the reason.
    static StaticEvent<std::string(bool&)> CanSave;
    /// OnSaving is raised when a save has collected the whole profile, and OnSaved when that has been written.
    static StaticEvent<Player&> OnSaving, OnSaved, OnNewSession, OnLevelUp;
    static StaticEvent<Player&, int> OnLevelUpAnimation;
    static StaticEvent<Player&, const std::string&> OnNicknameChanged, OnAvatarChanged;
    /// Raised after OnSaved, with the complete saved profile.
    Event<const ProfileDictionary&> OnPlayerSaved;

    /// What can happen to the stored profile. The player must be told at once.
    enum class Problem {
        NotLoaded,   // No copy of it can be loaded. Nothing will be saved.
        Lost,        // No copy of it can be opened, so a new game has begun.
        Outdated,    // The newest copy can't be loaded, so an older one was.
        Damaged,     // A part of it can't be read.
        NotWritten,  // It can't be written. Each later save tries again.
    };
    static StaticEvent<Problem> OnProblem;

    /// Raised before the first load. If all listeners return true, the load is not started automatically.
    static StaticEvent<bool()> OutLockOnStartLoading;
    static StaticEvent<std::string(Player&)> GetSocialID;
    /// Identifiers that other systems can offer to each other. The player itself never requests them.
    static StaticEvent<int(Player&)> GetGamerID, GetGamingID;
    /// Listeners can convert the sections of profiles saved by older versions.
    static StaticEvent<Shared<JsonObject>(PlayerStoredBase&, const Shared<JsonObject>&)> legacyParser;
    /// The sections of one profile component that the same older version has saved. Listeners may edit or replace them;
    /// either may be null.
    struct SavedSections {
        PlayerStoredBase& component;
        Shared<JsonObject>& global;
        Shared<JsonObject>& scene;
        PlayerStoredBase::SerializationSystem systemInSave;
    };
    static StaticEvent<const SavedSections&> SerializationConverter;

    // Loading --------------------------------------------------------------------------------------------------------

    LoadPhase LoadingPhase() const { return loadingPhase; }
    bool IsCurrent() const { return current == this; }
    /// Returns whether the profile loaded without errors. It is only saved if it did.
    bool Loaded() const { return loadingPhase == LoadPhase::Success; }
    bool IsLoadedSuccessfully() const { return Loaded(); }
    /// Returns whether loading has finished, successfully or not.
    bool IsLoaded() const { return Loaded() || loadingPhase == LoadPhase::Failed; }
    const std::string& LastLoadError() const { return lastLoadError; }
    bool GotLoadingError() const { return !lastLoadError.empty(); }
    /// Returns whether a load is in progress. A new load waits for it to finish.
    bool IsLoading() const { return isLoading; }

    /// Saves the loaded profile, then loads the stored one. Does nothing unless this is the current player.
    RoutineRef<> Load();
    /// Loads `profile`; an empty profile starts a new game.
    RoutineRef<> LoadProfile(ProfileDictionary profile);
    void Unload();
    static bool LoadLock() { return OutLockOnStartLoading.All(); }

    /// Creates an additional Player to hold another user's profile.
    static Player& Create();
    /// Enables or disables the profile components. Those that are IsMultiplayer stay enabled.
    void SetPartsEnabled(bool isEnabled);
    void SelfDestroy();

    static bool IsQuitting() { return isQuitting; }
    /// Returns the profile as it was last loaded or saved.
    static const ProfileDictionary& GetLastLoadedProfile() { return param; }
    static void SetParam(std::string_view key, std::string text);
    /// Returns the profile being loaded, or null. Converters of old saves may change it.
    static ProfileDictionary* GetCurrentlyLoadingProfile() { return active ? active->loadingProfile : nullptr; }
    /// Returns the profile store, or null unless this is the current player. Throws if the template names no store.
    Ref<PlayerProfile> CurrentProfileLoader();

    // Profile components ---------------------------------------------------------------------------------------------

    /// Returns the components in folder order, which is also the order in which they are loaded and saved.
    const std::vector<Ref<PlayerStoredBase>>& Components() const { return components; }
    /// Returns the component of exactly this class.
    Ref<PlayerStoredBase> GetComponent(const Type& type) const;
    Ref<SceneObject> GetFolder(std::string_view name, bool forceCreate);

    struct Section {
        Shared<JsonObject> data;
        std::string sceneKey;  // empty for the global section
    };
    /// Returns the global and/or per-scene sections that `profile` holds for `component`.
    static std::vector<Section> GetComponentData(const PlayerStoredBase& component, const ProfileDictionary& profile,
                                                 bool includeGlobal, bool includeScene);

    // Saving ---------------------------------------------------------------------------------------------------------

    /// Saves the profile, unless it failed to load. `forced` overrides vetoes from CanSave.
    void Save(bool forced = false);
    /// Saves one component. If a new game day has started, it begins with the next whole save.
    void SaveComponent(PlayerStoredBase& component);
    void Delete();
    /// Deletes everything that the game has stored on this device.
    static void DeleteFull();
    /// Logs the level and the profile sections that are stored as separate preferences, for diagnostics.
    void Print() const;
    /// Returns the current save vetoes and their reasons, for diagnostics.
    static std::string GetSaveBlockerList();

    // The player's own values ----------------------------------------------------------------------------------------

    int Level() const { return level; }
    /// Sets the level. An increase raises the level-up events.
    void SetLevel(int newLevel);
    static void OnLevelUpAnimationCall(Player& player, int newLevel) { OnLevelUpAnimation.Raise(player, newLevel); }
    const std::string& Nickname() const { return nickName; }
    void SetNickname(std::string name);
    const std::string& Avatar() const { return avatar; }
    void SetAvatar(std::string key);
    std::string SocialID();
    /// Returns the identifier of this device.
    const std::string& IMEI();
    static int FBLevel();
    static bool FBAvailible();

    /// Returns the game version that saved the loaded profile. While a section is converted or read, this is the
    /// version that saved that section, which may be older.
    GameVersion VersionLoaded() const { return versionLoaded; }
    bool IsVersionChanged() const { return GameVersion::Current() > versionLoaded; }
    bool IsNewProfile() const { return isNewProfile; }
    SerializationVersion LoadedSerializationVersion() const { return loadedSerializationVersion; }
    int SessionNumber() const { return sessionNumber; }
    int ProfileId = 0;  // id on the game server, or 0

    // Days -----------------------------------------------------------------------------------------------------------

    /// Returns the number of days on which the profile was played.
    int DaysPlayed() const { return daysPlayed; }
    /// Returns whether a new game day has started since the last save. While the sections of a scene are read, this and
    /// `LastSave` refer to the last save in that scene, which may be days older than the rest of the profile.
    bool IsDateChanged() const { return isDateChanged; }
    /// Returns the local time at which the loaded profile was saved, or the current time for a new profile.
    DateTime LastSave() const { return lastSave; }
    /// These return whether `hour` has passed since the last load or save of this run (Now), or since the loaded
    /// profile was saved (Offline).
    bool IsTimeReachedNow(int hour) const;
    bool IsTimeReachedOffline(int hour) const;
    bool IsDateChangedNow() const { return IsTimeReachedNow(DateChangeHour); }
    /// Returns the seconds until the next game day starts.
    static int TimeTillDateChange();

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDestroy() override;

    struct ProfileLoaderOverride {
        std::vector<PlatformType> Platforms;
        TypeSerialized ProfilerLoader = nullptr;

        static void Describe(TypeBuilder<ProfileLoaderOverride>& type);
    };

private:
    struct SavedPart;

    void CheckComponents();
    void AddComponent(const Type& type);
    void SetActivePlayer();

    Routine<> ReadAndLoad();
    Routine<> DoLoad(ProfileDictionary profile);
    Routine<> LoadStored(ProfileDictionary profile);
    Routine<> LoadInPhases(ProfileDictionary profile);
    void ReadHeader(ProfileDictionary& profile, bool isFirstLoad);
    void ReadVersions(const ProfileDictionary& profile);
    GameVersion VersionOf(const std::string& key) const;
    GameVersion VersionOfScene() const;
    void ReadDays(const ProfileDictionary& profile);
    void BeginDay();
    /// Returns the key under which the profile keeps the time of the last save in the scene that is played.
    static std::string LastSaveInSceneKey();
    void ReadSections(const ProfileDictionary& profile);
    std::vector<SavedPart> FindSections(const ProfileDictionary& profile) const;

    static bool Record(PlayerStoredBase& component, const std::string& sceneKey);
    void WriteVersions();
    std::shared_future<bool> Store();
    Routine<> ReportSave(std::shared_future<bool> isWritten);
    void FinishSaving();
    Routine<> Autosave();
    void HandlePause(bool isPaused);
    void HandleQuit();

    static constinit Ref<Player> current, active;
    static constinit Ref<SceneObject> group;
    static constinit bool isQuitting;
    static ProfileDictionary param;

    // Set by the template.
    int fbLevel = 5, levelDefault = 1;
    int resetLevel = 4;  // profiles of older versions below this level are reset
    Ref<Template> playerPrefab;
    TypeSerialized profileLoaderDefault = nullptr;
    std::vector<ProfileLoaderOverride> profileLoaderOverrides;

    LoadPhase loadingPhase = LoadPhase::NotLoaded;
    ProfileDictionary* loadingProfile = nullptr;
    std::string lastLoadError;
    std::vector<Ref<PlayerStoredBase>> components;
    Owned<PlayerProfile> currentProfileLoader;
    RoutineRef<> autosaveRoutine;

    int level = 1, daysPlayed = 0, sessionNumber = 0;
    std::string nickName, avatar, imei;
    GameVersion versionLoaded;
    std::map<std::string, GameVersion> versions;  // the version that wrote each section of the profile
    SerializationVersion loadedSerializationVersion = LatestSerializationVersion;
    bool isDateChanged = false, isNewProfile = false, isGameLoad = false, isLoading = false;
    DateTime lastSave, lastSaveInScene, lastSaveUpdated;
    int64_t pauseTime = 0;
};

}  // namespace Tolvar::SDK
