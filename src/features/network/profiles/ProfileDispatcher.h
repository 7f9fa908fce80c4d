#pragma once

#include <optional>

#include "network/profiles/ProfileInfo.h"

namespace Tolvar::SDK::Network {

/// Knows the users, and is the one way to move profiles between the game and its server. ProfileController makes the
/// requests, and Account decides when the town is uploaded.
class ProfileDispatcher {
public:
    /// Start-up hook, after the first scene.
    static void Init();
    static void Reset();

    static constexpr std::string_view OfflineModeKey = "tolvar_offline_mode", ProfileIdKey = "tolvar_profile_id",
                                      DeviceIdKey = "tolvar_device_id";

    /// Raised when OfflineMode changes.
    static inline StaticEvent<> OnModeChange;
    /// Raised for each record that is added, and when a cloud load has been applied.
    static inline StaticEvent<ProfileInfo&> OnLoadProfile;
    /// Raised when the player has changed the name or the avatar.
    static inline StaticEvent<ProfileInfo&> OnProfileChange;
    /// Raised after an upload or a new game profile, with the account's profiles. The list is empty if the request
    /// failed, and missing if nothing was sent.
    static inline StaticEvent<const std::optional<GameProfiles>&> OnSave;
    /// One of these is raised when a cloud load starts.
    static inline StaticEvent<> OnGameLoadAuto, OnGameLoadManual;
    static inline StaticEvent<ProfileInfo&> OnAddDataAsCurrent;
    static inline StaticEvent<> OnProfileDelete;

    // The account ----------------------------------------------------------------------------------------------------

    /// The signed-in user's id; 0 until the server has named it.
    static inline int TolvarUserId = 0;
    /// Above 0 for testers.
    static inline int UserRules = 0;
    /// The ids of friends, of users who invited the player, of users whom the player invited, and of former friends.
    static inline std::vector<int> Friends, Requests, Invoked, Removed;

    static bool OfflineMode();
    static void SetOfflineMode(bool isOffline);
    /// Returns the number of this town's game profile. Until the first upload it is 0, or that of an empty profile.
    static int TolvarProfileId();
    static void SetTolvarProfileId(int id);
    /// Returns the id by which the server knows this device. The first call reads it, or makes one.
    static std::string TolvarDeviceId();
    /// Makes and stores a new device id, which the server treats as a new player.
    static void ResetDevice();

    // Users ----------------------------------------------------------------------------------------------------------

    /// Returns none for an unknown user. For id 0, adds a default record if there is none.
    static Shared<ProfileInfo> Get(int userId);
    static Shared<ProfileInfo> GetCurrent() { return Get(TolvarUserId); }
    static Shared<ProfileInfo> GetProfile(int profileId);
    /// Indexes a record by its game profile and, unless `addProfile` is set or the user is known, by its user.
    static void AddData(ProfileInfo& record, bool addProfile = false);
    static void AddDataAsCurrent(ProfileInfo& record);
    /// Changes the signed-in user's name, avatar or both, here and on the server. If the server can't be reached or
    /// refuses, the change is undone, and the player is told.
    static void SetCurrentData(std::optional<std::string> name, std::optional<std::string> avatar);
    static void DeleteFriend(int friendId);

    // Saves ----------------------------------------------------------------------------------------------------------

    /// Fetches a cloud save behind the waiting window and plays it; another user's save is shown as a visit. A profile
    /// of 0 is the user's current one, and a save of 0 the newest. For the own user, both 0 loads the local profile,
    /// which ends a visit.
    static void Load(int userId, int profileId, int saveId, bool hotLoad = false);
    /// Uploads the last local save if the level has changed or the pause between uploads is over.
    static void Save();
    /// Uploads the game and starts a new one in a new game profile.
    static void NewProfile();
    /// Does nothing for the profile in use.
    static void DeleteProfile(int profileId);
    /// Replaces the player's own game with `profile`; an empty one is a new game. If it fails to load, loads the local
    /// profile again and returns false.
    static Routine<bool> ReplaceOwnGame(ProfileDictionary profile);

private:
    friend class ProfileController;

    static void RegisterProfileOnLoad(Player& player);
    static Routine<> Fetch(int userId, int profileId, int saveId, std::shared_ptr<ProfileDictionary> target);
    static void Play(int userId, int profileId, ProfileDictionary save);
    static Routine<> PlayOwnSave(ProfileDictionary save, int profileId);
    static Routine<> Visit(Shared<ProfileInfo> host, ProfileDictionary profile);
    static Routine<> SendCurrentData();
    static Routine<> StartNewProfile(std::shared_ptr<bool> isCanceled);

    static inline std::map<int, Shared<ProfileInfo>> index, indexProfiles;
};

/// Reports the start of each cloud load to the statistics.
class AdEvents {
public:
    static void SubscribeEvents();
};

}  // namespace Tolvar::SDK::Network
