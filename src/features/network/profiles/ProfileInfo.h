#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/drawing/Texture.h"
#include "engine/events/Event.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK::Network {

/// What a cloud save shows of itself without being loaded: the level and the counts of chosen items.
using SaveSummary = std::map<std::string, std::string, std::less<>>;

/// One cloud save.
struct SaveInfo {
    /// The form of the dates of saves and game profiles, which are in local time.
    static constexpr std::string_view DatePattern = "dd.MM.yy H:mm";

    int id = 0, profileID = 0;
    SaveSummary data = {};
    std::string datetime = {};
};

/// One game profile of an account, that is, one town with its cloud saves.
struct GameProfileInfo {
    int id = 0, level = 0;
    std::string datetime = {};  // when it was created
    std::vector<SaveInfo> saves = {};
};
using GameProfiles = std::vector<GameProfileInfo>;

/// One user of the game server: the player, a friend, or the sender of an invitation.
class ProfileInfo final : public Counted {
public:
    /// Starts the identifier of an avatar that the server offers; the avatar's key follows.
    static constexpr std::string_view AvatarPrefix = "def:";

    /// Raising this adds a record that was made elsewhere to the ProfileDispatcher.
    static inline StaticEvent<ProfileInfo&> OnProfileCreated;

    ProfileInfo(int userId, std::string userName, std::string avatar, int profileId, std::string date,
                std::string language, int playerLevel)
        : id(userId),
          activeProfileID(profileId),
          name(std::move(userName)),
          lang(std::move(language)),
          level(playerLevel),
          datetime(std::move(date)),
          photoUrl(std::move(avatar)),
          storedName(name),
          storedPhotoUrl(photoUrl) {}

    /// Returns whether this is the signed-in user.
    bool IsCurrent() const;
    /// Returns whether the avatar is one of the server's, as opposed to a picture's address.
    bool isDefault() const { return photoUrl.size() > AvatarPrefix.size() && photoUrl.starts_with(AvatarPrefix); }

    const int id;
    int activeProfileID;
    std::string name, lang;
    int level;             // as the server reported it; uploads don't change it
    std::string datetime;  // when the account last changed
    Ref<Player> instance;  // shows this user's game during a visit
    std::vector<int> friends;
    SaveSummary info;
    std::string photoUrl;                    // the avatar's identifier
    std::string storedName, storedPhotoUrl;  // as the server has them, while a change is on its way
    std::vector<std::string> avatarsURL;
    std::vector<Ref<Texture>> avatars;
};

}  // namespace Tolvar::SDK::Network
