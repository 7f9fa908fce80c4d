/*
 * Joins the player's profile to friends and social accounts on the game server. OnLogin sends the
 * social identity, lets OnLoginLegacy repeat the request with a converted old save if the server
 * offers one, and then applies the account and picks the display name. Its OnSocialProfileLoaded
 * event leads, through SocialNetworks, to SearchLegacyFriends, which sends the friends and answers
 * offers of old saves with a second request. Sign-in and search share AddConvertedSave, and hand
 * the user data from the server to ParsingProfileData.
 */
#include <stdexcept>

#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "engine/text/Utf8.h"
#include "network/profiles/Account.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/profiles/TownHistory.h"
#include "network/server/ServerText.h"
#include "network/social/SocialData.h"

namespace Tolvar::SDK::Network {

namespace {

/// Returns the archive in an old-save offer. Throws if an element of "zip" is no integer.
std::string OfferedArchive(const JsonObject& offer) {
    std::string bytes;
    // If "zip" is no list, the result stays empty, which AddConvertedSave takes as a save that
    // doesn't open.
    if (const JsonArray* numbers = offer.Get("zip").List()) {
        for (const Value& number : *numbers) {
            if (!number.Whole()) throw std::runtime_error("An old save holds something other than bytes");
            // The cast keeps the bit pattern, so 200 becomes the byte 0xC8 even where char is
            // signed.
            bytes += static_cast<char>(*number.Whole());
        }
    }
    return bytes;
}

/// Adds the offered save to `target` as "save" and "add_data", in the current format. Returns false if it doesn't open.
/// Null values in the offer's summary become `replacesNull`; a missing value throws.
bool AddConvertedSave(JsonObject& target, const JsonObject& offer, const Value& replacesNull) {
    const std::string archive = OfferedArchive(offer);
    const auto profile = archive.empty() ? std::nullopt : ProfileController::OldSave(archive, offer.Get("pass").Text());
    if (!profile) return false;
    const auto summary = MakeShared<JsonObject>();
    // If "data" yields no object, the summary stays empty and the save is still accepted. If it
    // does, all three keys must be there: a null "coin" is replaced, but an absent one throws.
    if (const Shared<JsonObject> offered = ServerText::ReadObject(offer.Get("data").Text())) {
        for (const char* key : {"level", "coin", "gem"}) {
            const Value* value = offered->Find(key);
            if (value == nullptr) throw std::runtime_error(std::string("The summary of an old save lacks ") + key);
            summary->Set(key, value->IsNone() ? replacesNull : *value);
        }
    }
    // The target is changed only after the last check, so a save that doesn't open or a missing
    // key leaves it as it was.
    target.Set("save", PlayerProfile::EncodeProfile(*profile));
    target.Set("add_data", summary);
    return true;
}

}  // namespace

// Friends -------------------------------------------------------------------------------------------------------------

void ProfileController::InviteFriend(std::string friendId, bool force) {
    // The id stays text, as it came with the link, whereas DeleteFriend sends a number. The caller
    // doesn't wait for the request and gets no result.
    Delay::Coroutine(ChangeFriend(RequestType::New, Object({{"force", force ? 1 : 0}, {"friend", friendId}})));
}

Routine<> ProfileController::DeleteFriend(int friendId) {
    return ChangeFriend(RequestType::Delete, Object({{"friend", friendId}}));
}

Routine<> ProfileController::ChangeFriend(RequestType mode, Shared<JsonObject> parameters) {
    // A change requested while this is false is dropped, not queued.
    if (!IsInitializing()) co_return;
    ParsingProfileData(JSONHelper::Get<Shared<JsonObject>>(co_await Send(Service::Friend, mode, parameters), "user"));
}

void ProfileController::OnDeepLink(const DeepLinkController::LinkData& data) {
    // Only the first entry decides, and UIFriendPanel::Invite lists its InviteFriend entry first.
    // The test for empty data must precede begin().
    if (!data.empty() && DeepLinkTag::InviteFriend == data.begin()->first) InviteFriend(data.begin()->second, true);
}

// Social networks -----------------------------------------------------------------------------------------------------

Routine<> ProfileController::OnLogin(std::string socialKey, std::string socialId, std::string name, std::string photo) {
    while (Account::Current().GetState() == Account::State::Connecting) co_await RealSeconds(0.1);
    // Taken before the answer is parsed, because the comparison of ids and the choice of the name
    // below need the profile from before the sign-in.
    const Shared<ProfileInfo> previous = ProfileDispatcher::GetCurrent();
    // OnLoginLegacy adds the converted save to this same object, so a repeated login carries the
    // same user, key and town.
    const Shared<JsonObject> login = Object({{"uid", ProfileDispatcher::TolvarUserId},
                                             {"key", socialKey},
                                             {"sid", socialId},
                                             {"photo", photo},
                                             {"town", TownHistory::TownId()}});
    const Shared<JsonObject> answer = co_await Send(Service::Social, RequestType::Init, login);
    // Without an answer the sign-in ends here: no event is raised, so no search for friends
    // follows, and the name stays.
    if (!answer) co_return;
    const Shared<JsonObject> account = co_await OnLoginLegacy(answer, login);
    // Raised before the account is parsed. SearchFriendsOn listens to it and finds the wrapper by
    // this key.
    OnSocialProfileLoaded.RaiseAndLog("error while OnSocialProfileLoaded ", socialKey);
    const bool isNamed = ParsingProfileData(account);
    // The registration has compared the towns already, unless the sign-in has led to another account.
    if (isNamed && ProfileDispatcher::TolvarUserId != previous->id) Account::Current().CompareTowns(account);

    const Shared<ProfileInfo> user = ProfileDispatcher::GetCurrent();
    // The name of the account wins, then the previous profile's, then the network's. If the
    // account still has the default name, the previous profile says "Ann" and the network "ann99",
    // the player is called "Ann".
    if (Utf8::Trim(user->name) != DEFAULT_NAME) {
        name = user->name;
    } else if (Utf8::Trim(previous->name) != DEFAULT_NAME) {
        name = Utf8::Trim(previous->name);
    }
    // The picture comes from the profile; the network's photo has only been sent along with the
    // login.
    ProfileDispatcher::SetCurrentData(name, user->photoUrl);
}

// If the server offers an old save instead of an account, the login is repeated with that save converted.
Routine<Shared<JsonObject>> ProfileController::OnLoginLegacy(Shared<JsonObject> answer, Shared<JsonObject> login) {
    // An answer without "zip" is the account itself.
    if (answer->Find("zip") == nullptr) co_return answer;
    if (!AddConvertedSave(*login, *answer, {})) co_return {};
    // This answer is returned without another look for "zip", so the login is repeated once at
    // most.
    co_return co_await Send(Service::Social, RequestType::Init, login);
}

std::optional<ProfileDictionary> ProfileController::OldSave(std::string_view archive, std::string_view passwordPiece) {
    // The caller has only a piece of the password, from which GetPassword makes the one that the
    // archive needs.
    return OpenArchive(archive, PlayerProfile::GetPassword(passwordPiece));
}

void ProfileController::SearchLegacyFriends(std::vector<SocialData> friends, std::string socialKey) {
    Delay::Coroutine(Search(std::move(friends), std::move(socialKey)));
}

Routine<> ProfileController::Search(std::vector<SocialData> friends, std::string socialKey) {
    // Both requests carry the same user and network key and differ in one list: "friends" first,
    // "saves" second.
    const auto send = [&](const char* key, const Shared<JsonArray>& list) {
        return Send(Service::Social, RequestType::Load,
                    Object({{"uid", ProfileDispatcher::TolvarUserId}, {"key", socialKey}, {key, list}}));
    };
    // The keys and pointers refer into `friends`, which lives in the coroutine until both answers
    // have come. Changing that vector after this point would leave them dangling.
    std::map<std::string_view, const SocialData*> byId;
    const auto people = MakeShared<JsonArray>();
    for (const SocialData& person : friends) {
        // A repeated id throws before anything is sent, since an offer's "sid" must lead to one
        // person.
        if (!byId.emplace(person.socialID, &person).second) throw std::runtime_error("A friend is listed twice");
        people->push_back(Object({{"id", person.socialID}, {"photo", person.photoURL}, {"name", person.name}}));
    }
    Shared<JsonObject> answer = co_await send("friends", people);

    if (const auto offers = JSONHelper::GetForced<JsonArray>(answer, "saves"); !offers->empty()) {
        const auto converted = MakeShared<JsonArray>();
        for (const Value& offer : *offers) {
            const auto found = offer.Map() != nullptr ? byId.find(offer.Map()->Get("sid").Text()) : byId.end();
            // Skips an offer that is no object or names nobody in the list. An empty "sid" is
            // skipped too, even if a friend without an id was listed.
            if (found == byId.end() || found->first.empty()) continue;
            const SocialData& person = *found->second;
            // Empty names and pictures get defaults here, while the first request sends them as
            // they are.
            const Shared<JsonObject> save =
                Object({{"id", person.socialID},
                        {"photo", person.photoURL.empty() ? DEFAULT_AVATAR : person.photoURL},
                        {"name", person.name.empty() ? DEFAULT_NAME : person.name}});
            // A null level, coin or gem is sent as 0. A save that doesn't open is left out, and
            // the others still go.
            if (AddConvertedSave(*save, *offer.Map(), 0)) converted->push_back(save);
        }
        // Sent even if no save could be converted. The second answer replaces the first, so "user"
        // is then read from it.
        answer = co_await send("saves", converted);
    }
    ParsingProfileData(JSONHelper::Get<Shared<JsonObject>>(answer, "user"));
}

}  // namespace Tolvar::SDK::Network
