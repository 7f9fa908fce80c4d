#pragma once

#include <unordered_map>
#include <vector>

#include "core/config/PlatformType.h"
#include "core/data/GameVersion.h"
#include "engine/assets/Template.h"
#include "engine/events/Event.h"
#include "engine/objects/Owned.h"
#include "engine/time/DateTime.h"
#include "player/profile/PlayerProfile.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// The profile being played: the player's own values, and the parts that hold everything else.
///
/// A profile is read in phases, a frame for each group, so that every subsystem can prepare, read its section and
/// start. Whoever has game state that lasts derives from PlayerStored, or registers a key in PlayerData.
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
    /// Seconds from save to save.
    static constexpr double AutosaveInterval = 180;
    /// The hour at which the day of the game changes.
    static constexpr int DateChangeHour = 5;

    /// The local player's. The first one created stays it for as long as it lives.
    static const Ref<Player>& Current() { return current; }
    /// The one shown: somebody else's during a visit.
    static const Ref<Player>& Active() { return active; }

    // Events. Those with a bool tell whether the player had no profile before this load. -----------------------------

    /// Before anything is touched; the load waits for the routine, and one that is stopped cancels the load.
    static StaticEvent<RoutineRef<>(Player&, const ProfileDictionary&)> OnPreload;
    static StaticEvent<Player&, bool> OnBeforeLoad, OnLoaded, OnAfterLoaded, OnLoadFinished;
    /// The profile is from this older version of the game.
    static StaticEvent<Player&, GameVersion> OnVersionChanged;
    static StaticEvent<Player&> OnUnload, OnActiveChanged, OnDaysPlayedChanged;
    /// May veto a save by clearing the flag; answers why.
    static StaticEvent<std::string(bool&)> CanSave;
    static StaticEvent<Player&> OnSaved, OnNewSession, OnLevelUp;
    static StaticEvent<Player&, int> OnLevelUpAnimation;
    static StaticEvent<Player&, const std::string&> OnNicknameChanged, OnAvatarChanged;
    /// With the whole profile as it was saved.
    Event<const ProfileDictionary&> OnPlayerSaved;

    /// Asked before the first load: somebody else will start it when all say yes.
    static StaticEvent<bool()> OutLockOnStartLoading;
    static StaticEvent<std::string(Player&)> GetSocialID;
    /// They may rewrite the sections of profiles of older versions.
    static StaticEvent<Shared<JsonObject>(PlayerStoredBase&, const Shared<JsonObject>&)> legacyParser;
    static StaticEvent<PlayerStoredBase&, Shared<JsonObject>&, Shared<JsonObject>&,
                       PlayerStoredBase::SerializationSystem>
        SerializationConverter;

    // Loading --------------------------------------------------------------------------------------------------------

    LoadPhase LoadingPhase() const { return loadingPhase; }
    bool IsCurrent() const { return current == this; }
    /// All went well. Only then is it ever saved.
    bool Loaded() const { return loadingPhase == LoadPhase::Success; }
    bool IsLoadedSuccessfully() const { return Loaded(); }
    /// The load is over, well or not.
    bool IsLoaded() const { return Loaded() || loadingPhase == LoadPhase::Failed; }
    const std::string& LastLoadError() const { return lastLoadError; }
    bool GotLoadingError() const { return !lastLoadError.empty(); }
    /// One is under way. A new one waits for its end.
    bool IsLoading() const { return isLoading; }

    /// Saves what is loaded and reads the stored profile; nothing for any player but the current one.
    RoutineRef<> Load();
    /// Plays this profile; an empty one is a new game.
    RoutineRef<> LoadProfile(ProfileDictionary profile);
    void Unload();
    static bool LoadLock() { return OutLockOnStartLoading.All(); }

    /// A second player, for the profile of somebody else.
    static Player& Create();
    /// Switches its parts on or off; those that are IsMultiplayer stay on.
    void SetPartsEnabled(bool isEnabled);
    void SelfDestroy();

    static bool IsQuitting() { return isQuitting; }
    /// As it was loaded or saved last.
    static const ProfileDictionary& GetLastLoadedProfile() { return param; }
    static void SetParam(std::string_view key, std::string text);
    /// Null outside of a load.
    static const ProfileDictionary* GetCurrentlyLoadingProfile() { return active ? active->loadingProfile : nullptr; }
    /// None for any player but the current one. Throws when the template names none.
    Ref<PlayerProfile> CurrentProfileLoader();

    // Parts ----------------------------------------------------------------------------------------------------------

    /// In the order of their folders, in which they are read and saved.
    const std::vector<Ref<PlayerStoredBase>>& Components() const { return components; }
    /// Of exactly this class.
    Ref<PlayerStoredBase> GetComponent(const Type& type) const;
    Ref<SceneObject> GetFolder(std::string_view name, bool forceCreate);

    struct Section {
        Shared<JsonObject> data;
        std::string sceneKey;  // empty for the one of all scenes
    };
    /// What a profile holds of a part: of the whole game, of single scenes.
    static std::vector<Section> GetComponentData(const PlayerStoredBase& component, const ProfileDictionary& profile,
                                                 bool includeGlobal, bool includeScene);

    // Saving ---------------------------------------------------------------------------------------------------------

    /// Not for a profile that failed to load, nor against a veto unless forced.
    void Save(bool forced = false);
    void SaveComponent(PlayerStoredBase& component);
    void Delete();
    /// Everything the game has stored on this machine.
    static void DeleteFull();
    /// Who vetoes saves now, and why: for reports.
    static std::string GetSaveBlockerList();

    // The player's own values ----------------------------------------------------------------------------------------

    int Level() const { return level; }
    /// A higher one is celebrated.
    void SetLevel(int newLevel);
    static void OnLevelUpAnimationCall(Player& player, int newLevel) { OnLevelUpAnimation.Raise(player, newLevel); }
    const std::string& Nickname() const { return nickName; }
    void SetNickname(std::string name);
    const std::string& Avatar() const { return avatar; }
    void SetAvatar(std::string key);
    std::string SocialID();
    /// Tells this machine from others.
    const std::string& IMEI();
    static int FBLevel();
    static bool FBAvailible();

    GameVersion VersionLoaded() const { return versionLoaded; }
    bool IsVersionChanged() const { return GameVersion::Current() > versionLoaded; }
    bool IsNewProfile() const { return isNewProfile; }
    SerializationVersion LoadedSerializationVersion() const { return loadedSerializationVersion; }
    int SessionNumber() const { return sessionNumber; }
    int ProfileId = 0;  // on the game's server; 0 when it has none

    // Days -----------------------------------------------------------------------------------------------------------

    /// On which the profile was played.
    int DaysPlayed() const { return daysPlayed; }
    /// A new day has come since the last save.
    bool IsDateChanged() const { return isDateChanged; }
    /// Of the profile that was loaded, as the clock here showed it; now for a new one.
    DateTime LastSave() const { return lastSave; }
    /// Whether this hour has come since the last load or save of this run, or since the save that was loaded.
    bool IsTimeReachedNow(int hour) const;
    bool IsTimeReachedOffline(int hour) const;
    bool IsDateChangedNow() const { return IsTimeReachedNow(DateChangeHour); }
    /// In seconds.
    static int TimeTillDateChange();

    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnDestroy() override;

    struct ProfileLoaderOverride {
        std::vector<PlatformType> Platforms;
        const Type* ProfilerLoader = nullptr;

        static void Describe(TypeBuilder<ProfileLoaderOverride>& type);
    };

private:
    struct SavedPart;

    void CheckComponents();
    void AddComponent(const Type& type);
    void SetActivePlayer();

    Routine<> ReadAndLoad();
    Routine<> DoLoad(ProfileDictionary profile);
    Routine<> LoadInPhases(ProfileDictionary profile);
    void ReadHeader(ProfileDictionary& profile, bool isFirstLoad);
    void ReadDays(const ProfileDictionary& profile);
    void CountDay();
    void ReadSections(const ProfileDictionary& profile);
    std::vector<SavedPart> FindSections(const ProfileDictionary& profile) const;
    static Shared<JsonObject> ReadSection(const ProfileDictionary& profile, std::string_view key);

    static bool Record(PlayerStoredBase& component, const std::string& sceneKey);
    void Store();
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
    int resetLevel = 4;  // profiles of older versions below it begin anew
    Ref<Template> playerPrefab;
    const Type* profileLoaderDefault = nullptr;
    std::vector<ProfileLoaderOverride> profileLoaderOverrides;

    LoadPhase loadingPhase = LoadPhase::NotLoaded;
    const ProfileDictionary* loadingProfile = nullptr;
    std::string lastLoadError;
    std::vector<Ref<PlayerStoredBase>> components;
    Owned<PlayerProfile> currentProfileLoader;
    RoutineRef<> autosaveRoutine;

    int level = 1, daysPlayed = 0, sessionNumber = 0;
    std::string nickName, avatar, imei;
    GameVersion versionLoaded;
    SerializationVersion loadedSerializationVersion = LatestSerializationVersion;
    bool isDateChanged = false, isNewProfile = false, isGameLoad = false, isLoading = false;
    DateTime lastSave, lastSaveUpdated;
    int64_t pauseTime = 0;
};

}  // namespace Tolvar::SDK
