#include "Accounts.h"

#include <httplib.h>

#include <charconv>
#include <nlohmann/json.hpp>
#include <utility>

namespace Server {

namespace {

using Json = nlohmann::json;

// The status of a friendship.
constexpr int64_t Pending = 0, Accepted = 1, Removed = 2;

constexpr size_t LongestId = 128, LongestName = 128, LongestAvatar = 512, LongestSummary = 2048;  // in bytes
constexpr size_t MostContacts = 500;
constexpr int64_t MostProfiles = 20, NewestSavesKept = 5, HighestLevelsKept = 5;
/// Matches the ids that the game writes into a new account file.
constexpr const char* MadeUpIdentity = "player-[0-9a-f][0-9a-f][0-9a-f][0-9a-f][0-9a-f][0-9a-f][0-9a-f][0-9a-f]";
/// Raise this when a picture changes, so that games download the avatars again.
constexpr const char* AvatarVersion = "1";

/// Ends a request with an error message for the client.
struct Refusal {
    const char* reason;
};

void Require(bool isMet, const char* reason) {
    if (!isMet) throw Refusal{reason};
}

/// Reads an integer that was sent as a number or as a string. Anything else is 0.
int64_t NumberIn(const Json& object, const char* key) {
    const auto found = object.find(key);
    if (found == object.end()) return 0;
    if (found->is_number_integer()) return found->get<int64_t>();
    int64_t number = 0;
    if (const auto* text = found->get_ptr<const std::string*>()) {
        std::from_chars(text->data(), text->data() + text->size(), number);
    }
    return number;
}

/// Reads a string. Anything else is empty.
std::string_view TextIn(const Json& object, const char* key, size_t longest) {
    const auto found = object.find(key);
    if (found == object.end() || !found->is_string()) return {};
    const auto& text = found->get_ref<const std::string&>();
    Require(text.size() <= longest, "text too long");
    return text;
}

/// One request of one device.
class Session {
public:
    Session(Database& openDatabase, const Settings& sharedSettings, const Json& sent)
        : database(openDatabase), settings(sharedSettings), request(sent), device(Text("device_id")) {
        Require(!device.empty(), "no device");
        user = database.Number("SELECT user FROM devices WHERE id = ?1", {device});
    }

    Json Answer(std::string_view service, std::string_view mode) {
        struct Operation {
            std::string_view service, mode;
            Json (Session::*run)();
        };
        static constexpr Operation Operations[] = {{"Profile", "GetList", &Session::ListProfiles},
                                                   {"Profile", "Save", &Session::Save},
                                                   {"Profile", "Load", &Session::Load},
                                                   {"Profile", "New", &Session::NewProfile},
                                                   {"Profile", "Delete", &Session::DeleteProfile},
                                                   {"Profile", "DeleteSave", &Session::DeleteSave},
                                                   {"Profile", "Update", &Session::Update},
                                                   {"Friend", "New", &Session::Invite},
                                                   {"Friend", "Delete", &Session::RemoveFriend},
                                                   {"Social", "Init", &Session::SignIn},
                                                   {"Social", "Load", &Session::FindFriends}};
        if (service == "Profile" && mode == "Init") return Register();
        Require(user != 0, "unknown device");
        for (const Operation& operation : Operations) {
            if (operation.service == service && operation.mode == mode) return (this->*operation.run)();
        }
        throw Refusal{"unknown mode"};
    }

private:
    int64_t Number(const char* key) const { return NumberIn(request, key); }
    std::string_view Text(const char* key, size_t longest = LongestId) const { return TextIn(request, key, longest); }

    // Profile --------------------------------------------------------------------------------------------------------

    Json Register() {
        if (user == 0) {
            user = database.Number("INSERT INTO users (lang) VALUES (?1) RETURNING id", {Text("lang")});
            database.Run("INSERT INTO devices (id, user) VALUES (?1, ?2)", {device, user});
        }
        // Another server may have given the same number to another town. An offered one comes without "town".
        const int64_t profile = Number("profile_id");
        if (Owns(profile) && (Text("town").empty() || HasSaved(profile))) Use(profile);
        Json answer = DescribeUser();
        answer["gl_data"] = {{"server_time", Json::array({database.Run("SELECT datetime()").at(0).Text(0)})},
                             {"minsavelvl", Json::array({std::to_string(settings.minSaveLevel)})},
                             {"avatars", settings.avatarKeys},
                             {"avatars_data", Json::array({"avatars/{0}.png", AvatarVersion})}};
        return answer;
    }

    Json ListProfiles() {
        RequireOwnAccount();
        Json list = Json::array();
        for (const Row& profile :
             database.Run("SELECT id, level, created_at FROM profiles WHERE user = ?1 ORDER BY id DESC", {user})) {
            Json saves = Json::array();
            for (const Row& save :
                 database.Run("SELECT id, updated_at, summary FROM saves WHERE profile = ?1 ORDER BY id DESC",
                              {profile.Number(0)})) {
                saves.push_back(
                    {{"id", save.Number(0)}, {"updated_at", save.Text(1)}, {"additional_data", save.Text(2)}});
            }
            list.push_back({{"id", profile.Number(0)},
                            {"level", profile.Number(1)},
                            {"created_at", profile.Text(2)},
                            {"saves", std::move(saves)}});
        }
        return {{"list", std::move(list)}};
    }

    Json Save() {
        RequireOwnAccount();
        // "older" names the profile if the player may still continue from its newest save, and "newest" if they have
        // declined that. Earlier versions of the game send "pid" along with "older".
        const bool isChosen = Number("newest") != 0;
        const int64_t profile = OwnProfile(isChosen ? "newest" : Number("pid") != 0 ? "pid" : "older");
        const std::string archive = httplib::detail::decode_url(std::string(Text("save", std::string::npos)), false);
        Require(!archive.empty(), "empty save");
        const Json summary = ReadSummary();
        const int64_t level = NumberIn(summary, "level"), played = Number("played");
        const std::string summaryText = summary.dump();
        // An older state of the town is stored below the newest save.
        const bool isOlder = Number("older") != 0 || (!isChosen && IsBehind(profile, summary));
        const int64_t newest = isOlder ? NewestSaveOf(profile) : 0;
        // A save that looks like the one before from the same device replaces it, so that older ones stay.
        database.Run(R"(DELETE FROM saves WHERE id = (SELECT max(id) FROM saves
                                                      WHERE profile = ?1 AND device = ?2 AND id != ?5)
                        AND level = ?3 AND summary = ?4)",
                     {profile, device, level, summaryText, newest});
        database.Run(
            "INSERT INTO saves (profile, device, level, summary, played, archive) VALUES (?1, ?2, ?3, ?4, ?5, ?6)",
            {profile, device, level, summaryText, played, archive});
        if (newest != 0) Renew(newest);
        // Two devices may continue the same town from different saves. Neither pushes out the newest saves of the
        // other, nor those of a higher level.
        database.Run(R"(DELETE FROM saves WHERE profile = ?1 AND device = ?2
                        AND id NOT IN (SELECT id FROM saves WHERE profile = ?1 AND device = ?2
                                       ORDER BY id DESC LIMIT ?3)
                        AND id NOT IN (SELECT max(id) FROM saves WHERE profile = ?1
                                       GROUP BY level ORDER BY level DESC LIMIT ?4))",
                     {profile, device, NewestSavesKept, HighestLevelsKept});
        UpdateLevel(profile);
        database.Run("UPDATE profiles SET town = ?2 WHERE id = ?1 AND town = ''", {profile, Text("town")});
        if (!isOlder) {
            Use(profile);
            // A device misses nothing if the player has only looked at the state that it saved last.
            database.Run(R"(UPDATE devices SET is_behind = id != ?2 AND (?3 = 0 OR ?3 IS NOT (
                                SELECT played FROM saves WHERE profile = ?1 AND device = devices.id
                                ORDER BY id DESC LIMIT 1))
                            WHERE profile = ?1)",
                         {profile, device, played});
        }
        return ListProfiles();
    }

    /// Returns whether another device has played the town further, while the game stayed open on this one and goes on
    /// saving its old state. Games that don't send their experience can't be compared.
    bool IsBehind(int64_t profile, const Json& summary) const {
        const auto progress = [](const Json& save) {
            return std::pair(NumberIn(save, "level"), NumberIn(save, "experience"));
        };
        const bool isUntouched = Number("played") != 0 && Number("played") == LastPlayedHere(profile);
        return HasMissedSaves(profile) && summary.contains("experience") &&
               (isUntouched || progress(summary) <= progress(NewestSummary(profile)));
    }

    /// These return when the player had last done anything in the town, as of its newest save and as of this device's
    /// last one, or 0 if that is unknown.
    int64_t LastPlayed(int64_t profile) const {
        return database.Number("SELECT played FROM saves WHERE profile = ?1 ORDER BY id DESC LIMIT 1", {profile});
    }
    int64_t LastPlayedHere(int64_t profile) const {
        return database.Number("SELECT played FROM saves WHERE profile = ?1 AND device = ?2 ORDER BY id DESC LIMIT 1",
                               {profile, device});
    }

    /// Returns whether another device has played the town since this one last saved or loaded it.
    bool HasMissedSaves(int64_t profile) const {
        return database.Number("SELECT is_behind FROM devices WHERE id = ?1 AND profile = ?2", {device, profile}) != 0;
    }

    /// Returns an empty object for a profile without saves.
    Json NewestSummary(int64_t profile) const {
        const std::vector<Row> newest =
            database.Run("SELECT summary FROM saves WHERE profile = ?1 ORDER BY id DESC LIMIT 1", {profile});
        return newest.empty() ? Json::object() : Json::parse(newest.front().Text(0));
    }

    int64_t NewestSaveOf(int64_t profile) {
        return database.Number("SELECT max(id) FROM saves WHERE profile = ?1", {profile});
    }

    /// Gives a profile the level of its newest save.
    void UpdateLevel(int64_t profile) {
        database.Run("UPDATE profiles SET level = coalesce((SELECT level FROM saves WHERE id = ?2), 0) WHERE id = ?1",
                     {profile, NewestSaveOf(profile)});
    }

    /// Makes a save the newest of its profile again, under a new id.
    void Renew(int64_t save) {
        database.Run(R"(INSERT INTO saves (profile, device, level, summary, played, updated_at, archive)
                        SELECT profile, device, level, summary, played, updated_at, archive FROM saves WHERE id = ?1)",
                     {save});
        database.Run("DELETE FROM saves WHERE id = ?1", {save});
    }

    /// Returns the strings in "info".
    Json ReadSummary() const {
        Json summary = Json::object();
        if (const auto info = request.find("info"); info != request.end() && info->is_object()) {
            for (const auto& entry : info->items()) {
                if (entry.value().is_string()) summary[entry.key()] = entry.value();
            }
        }
        Require(summary.dump().size() <= LongestSummary, "summary too long");
        return summary;
    }

    /// A profile id of 0 means the owner's current profile, and a save id of 0 its newest save.
    Json Load() {
        const int64_t owner = Number("uid");
        Require(owner == user || FriendshipWith(owner) == Accepted, "access denied");
        int64_t profile = Number("pid");
        if (profile == 0) profile = owner == user ? ProfileInUse() : LastProfileOf(owner);
        const std::vector<Row> saves = database.Run(
            R"(SELECT archive FROM saves JOIN profiles ON profiles.id = profile
               WHERE user = ?1 AND profile = ?2 AND ?3 IN (0, saves.id) ORDER BY saves.id DESC LIMIT 1)",
            {owner, profile, Number("save")});
        Require(!saves.empty(), "no such save");
        if (owner == user) {
            Use(profile);
            database.Run("UPDATE devices SET is_behind = 0 WHERE id = ?1", {device});
        }
        return {{"save", saves.front().Text(0)}};
    }

    Json NewProfile() {
        RequireOwnAccount();
        // The profile of a new account belongs to the device that is the first to upload its town.
        const int64_t profile = ProfileInUse();
        if (profile == ProfileOfTown() || NewestSaveOf(profile) == 0) return {{"pid", profile}};
        Require(database.Number("SELECT count(*) FROM profiles WHERE user = ?1", {user}) < MostProfiles,
                "too many profiles");
        return {{"pid", AddProfile()}};
    }

    Json DeleteProfile() {
        constexpr int64_t GoesOffline = -1;  // nothing is deleted, so that the player can come back
        RequireOwnAccount();
        if (Number("pid") != GoesOffline) database.Run("DELETE FROM profiles WHERE id = ?1", {OwnProfile()});
        return Json::object();
    }

    Json DeleteSave() {
        database.Run("DELETE FROM saves WHERE profile = ?1 AND id = ?2", {OwnProfile(), Number("save")});
        UpdateLevel(OwnProfile());
        return Json::object();
    }

    /// An empty name or avatar leaves the stored one.
    Json Update() {
        RequireOwnAccount();
        const Row row = database
                            .Run(R"(UPDATE users SET name = iif(trim(?2) = '', name, trim(?2)),
                                    avatar = iif(?3 = '', avatar, ?3), updated_at = CURRENT_TIMESTAMP
                                    WHERE id = ?1 RETURNING name, avatar)",
                                 {user, Text("name", LongestName), Text("avatar", LongestAvatar)})
                            .at(0);
        return {{"name", row.Text(0)}, {"avatar", row.Text(1)}};
    }

    // Friend ---------------------------------------------------------------------------------------------------------

    /// Invites a user, or accepts that user's invitation. "force" is ignored: it claims that the other user has sent a
    /// link, which the server can't check, and a friendship opens that user's saves.
    Json Invite() {
        const int64_t other = Number("friend");
        Require(other != user && database.Number("SELECT id FROM users WHERE id = ?1", {other}) != 0, "no such user");
        if (FriendshipWith(other) != Accepted) {
            const bool isInvited =
                !database
                     .Run("SELECT 1 FROM friendships WHERE inviter = ?1 AND invited = ?2 AND status = ?3",
                          {other, user, Pending})
                     .empty();
            SetFriendship(other, isInvited ? Accepted : Pending);
        }
        return {{"user", DescribeUser()}};
    }

    Json RemoveFriend() {
        if (FriendshipWith(Number("friend"))) SetFriendship(Number("friend"), Removed);
        return {{"user", DescribeUser()}};
    }

    // Social ---------------------------------------------------------------------------------------------------------

    /// Links a new identity to this device's account, or this device to the account of a known identity.
    Json SignIn() {
        const std::string_view network = Text("key"), identity = Text("sid");
        Require(!network.empty() && !identity.empty(), "no identity");
        database.Run("INSERT OR IGNORE INTO identities VALUES (?1, ?2, ?3)", {network, identity, user});
        const int64_t formerUser = std::exchange(
            user, database.Number("SELECT user FROM identities WHERE network = ?1 AND id = ?2", {network, identity}));
        database.Run("UPDATE devices SET user = ?2 WHERE id = ?1", {device, user});
        // Earlier servers moved towns away from accounts that had only random ids.
        database.Run(R"(UPDATE profiles SET user = ?1, origin = 0 WHERE origin = ?1
                        AND NOT EXISTS (SELECT 1 FROM identities WHERE user = ?1 AND id NOT GLOB ?2))",
                     {user, MadeUpIdentity});
        // Nobody else can reach an account that has neither a device nor an identity, so its towns come along.
        database.Run(R"(UPDATE profiles SET user = ?2 WHERE user = ?1 AND id IN (SELECT profile FROM saves)
                        AND ?1 NOT IN (SELECT user FROM devices UNION SELECT user FROM identities))",
                     {formerUser, user});
        return DescribeUser();
    }

    /// Stores the user's friends on a network. Two users are friends for as long as each lists the other. This server
    /// has no saves of an older format to offer.
    Json FindFriends() {
        const std::string_view network = Text("key");
        const auto friends = request.find("friends");
        Require(!network.empty() && friends != request.end() && friends->is_array(), "no friends");
        Require(friends->size() <= MostContacts, "too many friends");
        database.Run("DELETE FROM contacts WHERE user = ?1 AND network = ?2", {user, network});
        for (const Json& contact : *friends) {
            database.Run("INSERT OR IGNORE INTO contacts VALUES (?1, ?2, ?3)",
                         {user, network, TextIn(contact, "id", LongestId)});
        }
        database.Run("DELETE FROM friendships WHERE ?1 IN (inviter, invited) AND network = ?2", {user, network});
        for (const Row& mutual : database.Run(
                 R"(SELECT DISTINCT theirs.user FROM contacts AS listed
                    JOIN identities AS theirs USING (network, id)
                    JOIN contacts AS back ON back.user = theirs.user AND back.network = ?2
                    JOIN identities AS mine ON mine.network = ?2 AND mine.id = back.id AND mine.user = ?1
                    WHERE listed.user = ?1 AND listed.network = ?2 AND theirs.user != ?1)",
                 {user, network})) {
            if (FriendshipWith(mutual.Number(0)).value_or(Pending) == Pending) {
                SetFriendship(mutual.Number(0), Accepted, network);
            }
        }
        return {{"user", DescribeUser()}};
    }

    // Shared steps ---------------------------------------------------------------------------------------------------

    void RequireOwnAccount() const { Require(Number("uid") == user, "access denied"); }

    bool Owns(int64_t profile) const {
        return database.Number("SELECT user FROM profiles WHERE id = ?1", {profile}) == user;
    }

    /// Returns the profile that the request names, which must belong to this account.
    int64_t OwnProfile(const char* key = "pid") const {
        Require(Owns(Number(key)), "access denied");
        return Number(key);
    }

    void Use(int64_t profile) {
        // Another device may have played a town that this one returns to.
        const int64_t played = LastPlayedHere(profile);
        database.Run("UPDATE devices SET profile = ?2, is_behind = iif(profile = ?2, is_behind, ?3) WHERE id = ?1",
                     {device, profile, played != 0 && played != LastPlayed(profile)});
        database.Run("UPDATE users SET profile = ?2 WHERE id = ?1", {user, profile});
    }

    int64_t AddProfile() {
        const int64_t profile = database.Number("INSERT INTO profiles (user) VALUES (?1) RETURNING id", {user});
        Use(profile);
        return profile;
    }

    bool HasSaved(int64_t profile) const {
        return database.Number("SELECT count(*) FROM saves WHERE profile = ?1 AND device = ?2", {profile, device}) != 0;
    }

    /// Returns this account's profile for the town that the request names, or 0.
    int64_t ProfileOfTown() const {
        return database.Number(R"(SELECT id FROM profiles WHERE user = ?1 AND town = ?2 AND town != ''
                                  ORDER BY id = (SELECT profile FROM devices WHERE id = ?3) DESC)",
                               {user, Text("town"), device});
    }

    int64_t LastProfileOf(int64_t owner) const {
        return database.Number("SELECT profile FROM users WHERE id = ?1", {owner});
    }

    /// Returns the profile of the town that the request names, or else the one that this device used last. If that is
    /// deleted or belongs to the device's former account, the account's last profile or a new one takes its place.
    int64_t ProfileInUse() {
        for (const int64_t profile :
             {ProfileOfTown(), database.Number("SELECT profile FROM devices WHERE id = ?1", {device}),
              LastProfileOf(user)}) {
            if (!Owns(profile)) continue;
            Use(profile);
            return profile;
        }
        return AddProfile();
    }

    std::optional<int64_t> FriendshipWith(int64_t other) const {
        const std::vector<Row> rows = database.Run(
            "SELECT status FROM friendships WHERE (inviter, invited) IN (VALUES (?1, ?2), (?2, ?1))", {user, other});
        return rows.empty() ? std::nullopt : std::optional(rows.front().Number(0));
    }

    void SetFriendship(int64_t other, int64_t status, std::string_view network = {}) {
        database.Run("DELETE FROM friendships WHERE inviter = ?2 AND invited = ?1", {user, other});
        database.Run("REPLACE INTO friendships VALUES (?1, ?2, ?3, ?4)", {user, other, status, network});
    }

    Json DescribeUser() {
        const int64_t profile = ProfileInUse();
        const Row town = database.Run("SELECT level, town FROM profiles WHERE id = ?1", {profile}).at(0);
        const Row row =
            database.Run("SELECT name, avatar, lang, updated_at, rules FROM users WHERE id = ?1", {user}).at(0);
        return {{"id", user},
                {"name", row.Text(0)},
                {"avatar", row.Text(1)},
                {"lang", row.Text(2)},
                {"updated_at", row.Text(3)},
                {"rules", row.Number(4)},
                {"profile",
                 {{"id", profile},
                  {"level", town.Number(0)},
                  {"experience", NumberIn(NewestSummary(profile), "experience")},
                  {"town", town.Text(1)},
                  {"played", LastPlayed(profile)},
                  {"is_behind", HasMissedSaves(profile)}}},
                {"friends", DescribeFriends()}};
    }

    Json DescribeFriends() const {
        Json entries = Json::array();
        for (const Row& row : database.Run(
                 R"(SELECT users.id, inviter, status, name, avatar, profile, updated_at, lang, level FROM friendships
                    JOIN users ON users.id = iif(inviter = ?1, invited, inviter)
                    LEFT JOIN profiles ON profiles.id = profile AND profiles.user = users.id
                    WHERE ?1 IN (inviter, invited) ORDER BY name)",
                 {user})) {
            // The game lists a settled friendship only if its own user is the inviter, so both sides get it that way.
            const int64_t other = row.Number(0), status = row.Number(2);
            const bool isRequest = status == Pending && row.Number(1) == other;
            entries.push_back({{"user_id", isRequest ? other : user},
                               {"friend_id", isRequest ? user : other},
                               {"status", status},
                               {"data",
                                {{"name", row.Text(3)},
                                 {"avatar", row.Text(4)},
                                 {"profile_id", row.Number(5)},
                                 {"updated_at", row.Text(6)},
                                 {"lang", row.Text(7)},
                                 {"level", row.Number(8)}}}});
        }
        return entries;
    }

    Database& database;
    const Settings& settings;
    const Json& request;
    std::string_view device;
    int64_t user = 0;
};

}  // namespace

std::string AnswerAccountRequest(Database& database, const Settings& settings, std::string_view service,
                                 std::string_view mode, std::string_view parameters) {
    Json answer;
    try {
        const Json request = Json::parse(parameters, nullptr, false);
        Require(request.is_object(), "malformed request");
        database.Transact([&] { answer["data"] = Session(database, settings, request).Answer(service, mode); });
        const size_t keys = answer["data"].size() + 1;
        answer["data"]["vsign"] = keys;
    } catch (const Refusal& refusal) {
        answer = {{"error", refusal.reason}};
    }
    return answer.dump(-1, ' ', false, Json::error_handler_t::replace);
}

}  // namespace Server
