#pragma once

#include <optional>

#include "core/data/JsonObject.h"
#include "network/profiles/ProfileInfo.h"
#include "network/server/DeepLinkController.h"
#include "network/server/NetworkController.h"

namespace Tolvar::SDK::Network {

struct SocialData;

/// Makes the requests to the game server's account services, and reads their answers into the ProfileDispatcher.
class ProfileController {
public:
    /// Start-up hook, after the first scene.
    static void Init();

    static constexpr const char *DEFAULT_NAME = "Player", *DEFAULT_AVATAR = "def:0";
    /// Seconds between a failed registration and the next attempt.
    static constexpr int CONNECT_TIME_DELAY = 5;

    // The connection -------------------------------------------------------------------------------------------------

    static inline StaticEvent<> OnConnectionSuccess, OnConnectionFailed;

    /// Returns whether the server can be used: the device is registered and online, and there are no technical works.
    /// While it is false, the requests below send nothing and return none.
    static bool IsInitializing();
    /// Registers the device again, and ends when that has succeeded or failed.
    static Routine<> InitTask();
    /// Returns an array from the global values of the last registration, or none.
    static Shared<JsonArray> GetData(std::string_view key);

    // Profiles and saves ---------------------------------------------------------------------------------------------

    /// Listeners contribute to the summary of a cloud save. The first to name a key wins.
    static inline StaticEvent<SaveSummary(const Ref<Player>&)> SaveData;

    /// Returns the account's game profiles; the list is empty if the request failed.
    static Routine<std::optional<GameProfiles>> GetListProfiles(int userId);
    /// Uploads the last local save, and returns the profiles as GetListProfiles does.
    static Routine<std::optional<GameProfiles>> Save();
    /// Returns none unless the whole archive arrived and opened.
    static Routine<std::optional<ProfileDictionary>> Load(int userId, int profileId, int saveId);
    /// Uploads the game, then starts a new one in a new game profile. If either request fails, keeps the game and
    /// returns none. Until the new game begins, setting `isCanceled` keeps the game too.
    static Routine<std::optional<GameProfiles>> NewProfile(int userId, std::shared_ptr<bool> isCanceled = {});
    static void DeleteProfile(int userId, int profileId);
    /// Returns whether the server has deleted the save.
    static Routine<bool> DeleteSave(int profileId, int saveId);
    /// Sends the current record's name and avatar, and adopts the values that the server answers with. If that fails,
    /// the record returns to the values that the server has. Returns false if this has undone a change.
    static Routine<bool> UpdateData();
    /// Reports to the server that the player has gone offline.
    static void RemoveUser(int userId);
    /// Destroys the player objects of all users but the one whose game is shown.
    static void Clean();

    /// Reads an answer that describes the signed-in user and their friends. Returns false if it names no user.
    static bool ParsingProfileData(const Shared<JsonObject>& user);
    static GameProfiles ParseProfilesData(const Shared<JsonObject>& answer);
    static std::vector<SaveInfo> ParseSaveListData(const Shared<JsonArray>& saves, int profileId);

    // Friends and social networks (social/ProfileControllerSocial.cpp) ------------------------------------------------

    /// Raised with a network's key when the server has answered a sign-in.
    static inline StaticEvent<const std::string&> OnSocialProfileLoaded;

    static void InviteFriend(std::string friendId, bool force);
    static Routine<> DeleteFriend(int friendId);
    static void OnDeepLink(const DeepLinkController::LinkData& data);
    /// Sends the server the player's identity on a network, and adopts the account that is linked to it.
    static Routine<> OnLogin(std::string socialKey, std::string socialId, std::string name, std::string photo);
    /// Sends the player's friends on a network, and converts the old saves that the server offers for them.
    static void SearchLegacyFriends(std::vector<SocialData> friends, std::string socialKey);
    /// Opens an archive whose password was built from `passwordPiece`. Logs an error and returns none if that fails.
    static std::optional<ProfileDictionary> OldSave(std::string_view archive, std::string_view passwordPiece);

private:
    friend class Account;

    enum class Service { Profile, Friend, Social };
    using Parameters = std::initializer_list<JsonObject::Member>;

    static Shared<JsonObject> Object(Parameters members) { return MakeShared<JsonObject>(members); }
    static Routine<Shared<JsonObject>> Send(Service service, RequestType mode, Shared<JsonObject> parameters);
    static std::optional<ProfileDictionary> OpenArchive(std::string_view archive, std::string_view password);

    /// Replaces the friend lists with those in an answer that describes the signed-in user.
    static void ReadFriends(const JsonObject& user);

    static Routine<> ChangeFriend(RequestType mode, Shared<JsonObject> parameters);
    static Routine<Shared<JsonObject>> OnLoginLegacy(Shared<JsonObject> answer, Shared<JsonObject> login);
    static Routine<> Search(std::vector<SocialData> friends, std::string socialKey);
};

}  // namespace Tolvar::SDK::Network
