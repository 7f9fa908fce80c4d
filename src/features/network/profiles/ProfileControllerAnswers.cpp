/*
 * Turns the server's JSON answers about the signed-in user, friendships, game profiles and saves
 * into the records that the game works with. ParsingProfileData and ReadFriends write their
 * results into the static state of ProfileDispatcher, while ParseProfilesData and
 * ParseSaveListData only return values and leave that state alone. A missing or damaged part
 * mostly costs just that part, but a user without a positive id is refused as a whole.
 */
#include <ranges>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"
#include "engine/time/WallClock.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/server/ServerText.h"

namespace Tolvar::SDK::Network {

namespace {

// The windows show every entry and text of an answer, so a huge answer is cut to these limits.
constexpr size_t MostAnswerEntries = 500, LongestAnswerText = 512;

std::string ShortTextOf(const Value& value) {
    return std::string(Utf8::Cut16(value.To<std::string>(), 0, LongestAnswerText));
}

/// Returns a universal time from the server as local time in the form `pattern`.
std::string LocalDate(const Value& universal, std::string_view pattern) {
    // A missing or unreadable time becomes the default DateTime. The maximum keeps a time whose
    // local offset would take it below that default at the default.
    const std::optional<DateTime> time = universal.TryTo<DateTime>();
    return (time ? std::max(WallClock::Now().ToLocal(*time), DateTime()) : DateTime()).ToText(pattern);
}

// Takes the date as finished text because the callers differ: the own user's date has been made
// local, while a friend's is the server's text, only shortened.
Shared<ProfileInfo> MakeUserRecord(int id, const JsonObject& fields, int profileId, std::string date, int level) {
    return MakeShared<ProfileInfo>(id, ShortTextOf(fields.Get("name")), ShortTextOf(fields.Get("avatar")), profileId,
                                   std::move(date), ShortTextOf(fields.Get("lang")), level);
}

/// Returns an empty summary for a damaged text, because the save itself may be sound.
SaveSummary ReadSummary(std::string_view json) {
    SaveSummary summary;
    if (const Shared<JsonObject> object = ServerText::ReadObject(json)) {
        for (const JsonObject::Member& member : *object) summary.emplace(member.name.View(), ShortTextOf(member.value));
    }
    return summary;
}

}  // namespace

// Checks the id before it writes anything, so a false return leaves the previous user, rules and
// friend lists as they were.
bool ProfileController::ParsingProfileData(const Shared<JsonObject>& user) {
    const int id = JSONHelper::Get<int>(user, "id");
    if (id <= 0) return false;
    ProfileDispatcher::UserRules = JSONHelper::Get<int>(user, "rules");
    const auto profile = JSONHelper::Get<Shared<JsonObject>>(user, "profile");
    const Shared<ProfileInfo> record =
        MakeUserRecord(id, *user, JSONHelper::Get<int>(profile, "id"),
                       LocalDate(user->Get("updated_at"), DateTime::General), JSONHelper::Get<int>(profile, "level"));
    // Runs before the change of user, so the four lists are complete when OnAddDataAsCurrent is
    // raised. It can, because it compares ids with the answer's own id and not with TolvarUserId.
    ReadFriends(*user);
    ProfileDispatcher::AddDataAsCurrent(*record);
    return true;
}

// Sorts friendships by who sent the invitation. For user 7, an entry from 7 to 9 puts 9 into
// Invoked with status 0, into Removed with 2, and otherwise into Friends. An entry from 9 to 7
// puts 9 into Requests with status 0, and is passed over with any other status.
void ProfileController::ReadFriends(const JsonObject& user) {
    constexpr int Pending = 0, Removed = 2;
    // Emptied before the answer is looked at, so an answer without a friends list leaves no
    // entries of an earlier one.
    ProfileDispatcher::Friends = ProfileDispatcher::Requests = ProfileDispatcher::Invoked =
        ProfileDispatcher::Removed = {};
    const int userId = user.Get("id").To<int>();
    const JsonArray* entries = user.Get("friends").List();
    if (entries == nullptr) return;
    for (const Value& element : *entries | std::views::take(MostAnswerEntries)) {
        const JsonObject* entry = element.Map();
        const JsonObject* data = entry != nullptr ? entry->Get("data").Map() : nullptr;
        // One malformed entry ends the reading: entries before it stay in the lists, and those
        // after it are not read.
        if (data == nullptr) return Log::Error("Remote: A friendship in the server's answer is malformed");
        const int inviter = entry->Get("user_id").To<int>(), invited = entry->Get("friend_id").To<int>();
        const int status = entry->Get("status").To<int>();
        const std::string date = ShortTextOf(data->Get("updated_at"));
        // An entry that links the user to itself would otherwise put the player into the player's
        // own lists.
        if (inviter == invited) continue;
        if (inviter == userId) {
            (status == Pending   ? ProfileDispatcher::Invoked
             : status == Removed ? ProfileDispatcher::Removed
                                 : ProfileDispatcher::Friends)
                .push_back(invited);
            const Shared<ProfileInfo> now =
                MakeUserRecord(invited, *data, data->Get("profile_id").To<int>(), date, data->Get("level").To<int>());
            // The record of a user who was known before stays in the index, since a visit may refer to it.
            if (const Shared<ProfileInfo> known = ProfileDispatcher::Get(invited)) {
                known->name = now->name;
                known->photoUrl = now->photoUrl;
                known->level = now->level;
            }
            // For a known user this changes only the index of game profiles, as AddData keeps the
            // older record in the index of users.
            ProfileDispatcher::AddData(*now);
        } else if (invited == userId && status == Pending) {
            ProfileDispatcher::Requests.push_back(inviter);
            ProfileDispatcher::AddData(*MakeUserRecord(inviter, *data, 0, date, 0));
        }
    }
}

GameProfiles ProfileController::ParseProfilesData(const Shared<JsonObject>& answer) {
    GameProfiles profiles;
    const auto list = JSONHelper::GetForced<JsonArray>(answer, "list");
    for (const Value& element : *list | std::views::take(MostAnswerEntries)) {
        const JsonObject* profile = element.Map();
        if (profile == nullptr) continue;
        const int id = profile->Get("id").To<int>();
        profiles.push_back({id, profile->Get("level").To<int>(),
                            LocalDate(profile->Get("created_at"), SaveInfo::DatePattern),
                            ParseSaveListData(Shared<JsonArray>(profile->Get("saves").List()), id)});
    }
    return profiles;
}

// Keeps the server's order, which matters because ProfileUIItem::Init shows the first save as the
// state of the profile. Each save carries the profile's number, so a row can load or delete it
// without knowing its profile.
std::vector<SaveInfo> ProfileController::ParseSaveListData(const Shared<JsonArray>& saves, int profileId) {
    std::vector<SaveInfo> records;
    if (!saves) return records;
    for (const Value& element : *saves | std::views::take(MostAnswerEntries)) {
        if (const JsonObject* save = element.Map()) {
            records.push_back({save->Get("id").To<int>(), profileId, ReadSummary(save->Get("additional_data").Text()),
                               LocalDate(save->Get("updated_at"), SaveInfo::DatePattern)});
        }
    }
    return records;
}

}  // namespace Tolvar::SDK::Network
