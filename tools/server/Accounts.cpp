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
        for (const Row& profile : database.Run(
                 "SELECT id, level, created_at FROM towns WHERE user = ?1 AND save IS NOT NULL ORDER BY id DESC",
                 {user})) {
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
        const int64_t profile = ProfileToSave();
        const std::string archive = httplib::detail::decode_url(std::string(Text("save", std::string::npos)), false);
        Require(!archive.empty(), "empty save");
        const Json summary = ReadSummary();
        const int64_t level = NumberIn(summary, "level"), played = Number("played");
        const std::string summaryText = summary.dump();
        const Row newest = database.Run("SELECT save, played FROM towns WHERE id = ?1", {profile}).at(0);
        // The device's last save in this save's past is replaced if both look the same in the list, so that older ones
        // stay.
        for (const Row& save :
             database.Run("SELECT id, played, summary FROM saves WHERE profile = ?1 AND device = ?2 ORDER BY id DESC",
                          {profile, device})) {
            if (!HasGoneOnFrom(save.Number(1))) continue;
            if (save.Text(2) == summaryText) database.Run("DELETE FROM saves WHERE id = ?1", {save.Number(0)});
            break;
        }
        database.Run(
            "INSERT INTO saves (profile, device, level, summary, played, archive) VALUES (?1, ?2, ?3, ?4, ?5, ?6)",
            {profile, device, level, summaryText, played, archive});
        if (Continues(newest.Number(1))) {
            Use(profile);
        } else {
            Renew(newest.Number(0));
        }
        DeleteOlderSaves(profile);
        Json answer = ListProfiles();
        answer["profile"] = DescribeProfile(profile);
        return answer;
    }

    /// Returns the states that the save continues; see TownHistory in the game. Earlier versions of the game list none.
    std::string_view States() const { return Text("states", std::string::npos); }

    /// Returns whether the save continues a state, like TownHistory::Continues. Earlier versions of the game send
    /// "older" while the player may still continue from the newest save.
    bool Continues(int64_t state) const {
        if (States().empty()) return Number("older") == 0;
        const std::string name = std::to_string(state);
        return state == Number("played") || States().find(name) != States().npos || name < States();
    }

    /// Returns whether the save continues a state that the player hasn't left for another one. The game marks those
    /// that were left with a comma.
    bool HasGoneOnFrom(int64_t state) const {
        return Continues(state) && States().find(std::to_string(state) + ',') == States().npos;
    }

    /// Makes a save the newest of its profile again, under a new id.
    void Renew(int64_t save) {
        database.Run(R"(INSERT INTO saves (profile, device, level, summary, played, updated_at, archive)
                        SELECT profile, device, level, summary, played, updated_at, archive FROM saves WHERE id = ?1)",
                     {save});
        database.Run("DELETE FROM saves WHERE id = ?1", {save});
    }

    /// Deletes the device's older saves. Those in the present save's past are counted apart from the others, which the
    /// player has left, or which a machine with a copied data folder has stored under the same device id. The last ones
    /// that look different in the list stay too, since players can leave the same save again and again.
    void DeleteOlderSaves(int64_t profile) {
        int64_t past = 0, others = 0;
        for (const Row& save : database.Run(
                 R"(SELECT id, played, id IN (SELECT max(id) FROM saves WHERE profile = ?1
                                              GROUP BY level ORDER BY level DESC LIMIT ?3)
                                    OR id IN (SELECT max(id) FROM saves WHERE profile = ?1 AND device = ?2
                                              GROUP BY summary ORDER BY max(id) DESC LIMIT ?4)
                    FROM saves WHERE profile = ?1 AND device = ?2 ORDER BY id DESC)",
                 {profile, device, HighestLevelsKept, NewestSavesKept})) {
            const bool isNew = ++(HasGoneOnFrom(save.Number(1)) ? past : others) <= NewestSavesKept;
            const bool isSpecial = save.Number(2) != 0;
            if (!isNew && !isSpecial) database.Run("DELETE FROM saves WHERE id = ?1", {save.Number(0)});
        }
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

    /// A profile id of 0 means the one that the owner used last, and a save id of 0 its newest save.
    Json Load() {
        const int64_t owner = Number("uid");
        Require(owner == user || FriendshipWith(owner) == Accepted, "access denied");
        const int64_t profile = Number("pid") != 0 ? Number("pid") : LastProfileOf(owner);
        const std::vector<Row> saves = database.Run(
            R"(SELECT archive FROM saves JOIN profiles ON profiles.id = profile
               WHERE user = ?1 AND profile = ?2 AND ?3 IN (0, saves.id) ORDER BY saves.id DESC LIMIT 1)",
            {owner, profile, Number("save")});
        Require(!saves.empty(), "no such save");
        return {{"save", saves.front().Text(0)}, {"profile", DescribeProfile(profile)}};
    }

    /// Makes sure that the account has room for a new town, and reserves a profile for earlier versions of the game.
    /// Others get theirs with their first save.
    Json NewProfile() {
        RequireOwnAccount();
        const int64_t profile = AddProfile();
        Use(profile);
        return {{"pid", profile}};
    }

    Json DeleteProfile() {
        constexpr int64_t GoesOffline = -1;  // nothing is deleted, so that the player can come back
        RequireOwnAccount();
        if (Number("pid") != GoesOffline) database.Run("DELETE FROM profiles WHERE id = ?1", {OwnProfile()});
        return Json::object();
    }

    Json DeleteSave() {
        database.Run("DELETE FROM saves WHERE profile = ?1 AND id = ?2", {OwnProfile(), Number("save")});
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
        // Describes the account before the device's towns are added, so that the game compares its own town with those
        // that were there.
        Json account = DescribeUser();
        // Nobody else can reach an account that has neither a device nor an identity, so its towns come along.
        database.Run(R"(UPDATE profiles SET user = ?2 WHERE user = ?1 AND id IN (SELECT profile FROM saves)
                        AND town NOT IN (SELECT town FROM profiles WHERE user = ?2 AND town != '')
                        AND ?1 NOT IN (SELECT user FROM devices UNION SELECT user FROM identities))",
                     {formerUser, user});
        return account;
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

    /// Returns the profile that the request names, which must belong to this account. Earlier versions of the game may
    /// name that of a save as "older" or "newest".
    int64_t OwnProfile() const {
        int64_t profile = 0;
        for (const char* key : {"pid", "older", "newest"}) {
            if (profile == 0) profile = Number(key);
        }
        Require(database.Number("SELECT user FROM profiles WHERE id = ?1", {profile}) == user, "access denied");
        return profile;
    }

    void Use(int64_t profile) { database.Run("UPDATE users SET profile = ?2 WHERE id = ?1", {user, profile}); }

    /// Returns the profile that an account used last, also if it is still empty. If that no longer exists, returns the
    /// one with the newest save, or 0 if there is none.
    int64_t LastProfileOf(int64_t owner) const {
        return database.Number(R"(SELECT id FROM towns WHERE user = ?1
                                  ORDER BY id = (SELECT profile FROM users WHERE id = ?1) DESC, save DESC)",
                               {owner});
    }

    /// Returns this account's profile for the town that the request names, or 0.
    int64_t ProfileOfTown() const {
        if (Text("town").empty()) {
            // The first versions of the game knew their towns only by number. Another server may have given the same
            // number to another town.
            return database.Number(R"(SELECT id FROM profiles WHERE user = ?1 AND id = ?2
                                      AND id IN (SELECT profile FROM saves WHERE device IN (?3, '')))",
                                   {user, Number("profile_id"), device});
        }
        // An earlier server may have left two of them.
        return database.Number("SELECT id FROM towns WHERE user = ?1 AND town = ?2 ORDER BY save DESC",
                               {user, Text("town")});
    }

    /// Returns the profile of the town that is saved. A new town gets one. Earlier versions of the game reserve it with
    /// "New" and send its number. Their last upload names a wrong town, so the number decides.
    int64_t ProfileToSave() {
        if (const int64_t profile = ProfileOfTown()) return profile;
        const int64_t profile = States().empty() || Text("town").empty() ? OwnProfile() : AddProfile();
        database.Run(R"(UPDATE profiles SET town = iif(?2 = '', lower(hex(randomblob(8))), ?2)
                        WHERE id = ?1 AND id NOT IN (SELECT profile FROM saves))",
                     {profile, Text("town")});
        return profile;
    }

    /// Adds a profile for another town. Removes those that have stayed empty, but doesn't use their numbers again,
    /// because a device may still want to save another town there.
    int64_t AddProfile() {
        database.Run("DELETE FROM profiles WHERE user = ?1 AND id NOT IN (SELECT profile FROM saves)", {user});
        Require(database.Number("SELECT count(*) FROM profiles WHERE user = ?1", {user}) < MostProfiles,
                "too many profiles");
        return database.Number("INSERT INTO profiles (user) VALUES (?1) RETURNING id", {user});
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

    Json DescribeUser() const {
        const Row row =
            database.Run("SELECT name, avatar, lang, updated_at, rules FROM users WHERE id = ?1", {user}).at(0);
        const int64_t own = ProfileOfTown();
        Json profile = DescribeProfile(own != 0 ? own : LastProfileOf(user));
        // A game whose town has no id takes this one, so it must not be that of another town.
        if (own == 0 && Text("town").empty()) profile.erase("town");
        // Earlier versions of the game ask the player if another device has played on.
        profile["is_behind"] = database.Number(
            "SELECT played != ?3 FROM saves WHERE profile = ?1 AND device = ?2 ORDER BY id DESC LIMIT 1",
            {own, device, NumberIn(profile, "played")});
        return {{"id", user},
                {"name", row.Text(0)},
                {"avatar", row.Text(1)},
                {"lang", row.Text(2)},
                {"updated_at", row.Text(3)},
                {"rules", row.Number(4)},
                {"profile", std::move(profile)},
                {"friends", DescribeFriends()}};
    }

    /// A profile that doesn't exist, or not any more, has the id 0.
    Json DescribeProfile(int64_t profile) const {
        const std::vector<Row> found =
            database.Run("SELECT id, level, town, played FROM towns WHERE id = ?1", {profile});
        if (found.empty()) return {{"id", 0}, {"level", 0}};
        const Row& town = found.front();
        return {{"id", town.Number(0)}, {"level", town.Number(1)}, {"town", town.Text(2)}, {"played", town.Number(3)}};
    }

    Json DescribeFriends() const {
        Json entries = Json::array();
        for (const Row& row : database.Run(
                 R"(SELECT users.id, inviter, status, name, avatar, updated_at, lang FROM friendships
                    JOIN users ON users.id = iif(inviter = ?1, invited, inviter)
                    WHERE ?1 IN (inviter, invited) ORDER BY name)",
                 {user})) {
            // The game lists a settled friendship only if its own user is the inviter, so both sides get it that way.
            const int64_t other = row.Number(0), status = row.Number(2);
            const bool isRequest = status == Pending && row.Number(1) == other;
            const Json profile = DescribeProfile(LastProfileOf(other));
            entries.push_back({{"user_id", isRequest ? other : user},
                               {"friend_id", isRequest ? user : other},
                               {"status", status},
                               {"data",
                                {{"name", row.Text(3)},
                                 {"avatar", row.Text(4)},
                                 {"profile_id", profile["id"]},
                                 {"updated_at", row.Text(5)},
                                 {"lang", row.Text(6)},
                                 {"level", profile["level"]}}}});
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
