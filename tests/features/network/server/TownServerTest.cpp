/*
 * Runs the game's account code and hand-made requests against a real server and checks what it
 * stores, hands out and refuses. Many tests play several devices from one game: Ask sends a
 * request under a chosen device id, and Join registers such a device with a town. Users, profiles
 * and saves are numbered in order, so the expected numbers depend on the calls before them. The
 * fixture owns the server, whose files lie under data / "server".
 */
#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/x509.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/http/PrivateServer.h"
#include "network/profiles/Account.h"
#include "network/profiles/AvatarsController.h"
#include "network/profiles/TownHistory.h"
#include "network/promotion/BannerRouter.h"
#include "network/promotion/TestPictures.h"
#include "network/server/LocalServer.h"
#include "network/TestAccount.h"

namespace Tolvar::SDK::Network {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

/// Runs the real server.
class TownServer : public AccountTest {
protected:
    TownServer() { Restart(); }

    /// Kills the server, if it runs, and starts another on the same data.
    void Restart(std::vector<std::string> options = {}) {
        // emplace destroys the old server before it makes the next, so the two do not hold the
        // same folder at once. Use follows because the game has to be pointed at the new one.
        server.emplace(data / "server", std::move(options));
        server->Use();
    }
    // SendRequest keeps a device_id that is already in the parameters, so one test can act for
    // several devices. The service selects the salt, with the social one for any name but Profile
    // and Friend. The result is null if the server refuses.
    static Shared<JsonObject> Ask(const std::string& device, const std::string& service, RequestType mode,
                                  const std::string& parameters = "{}") {
        const std::string& salt = service == "Profile"  ? NetworkConfig::ProfileSalt()
                                  : service == "Friend" ? NetworkConfig::FriendSalt()
                                                        : NetworkConfig::SocialSalt();
        const Shared<JsonObject> object = JsonObject::FromJson(parameters);
        object->Set("device_id", device);
        return Await(NetworkController::SendRequest({salt, service, 1, "api"}, object, mode));
    }
    /// Registers a device with one save of a town. The first gets user, profile and save 1, the second 2, and so on.
    static void Join(const std::string& device, const std::string& town) {
        // The save names no profile, so the server picks one for the town. "a%2Bb" is the escaped
        // form of "a+b", which a later Load gives back.
        const int id = Ask(device, "Profile", RequestType::Init)->Get("id").To<int>();
        Ask(device, "Profile", RequestType::Save,
            fmt::format(R"({{"uid": {}, "town": "{}", "states": "1", "save": "a%2Bb"}})", id, town));
    }
    static bool CanVisit(const std::string& device, int host) {
        return static_cast<bool>(Ask(device, "Profile", RequestType::Load, fmt::format(R"({{"uid": {}}})", host)));
    }
    static HttpResponse Fetch(const std::string& path, HttpRequest::Pairs form = {}) {
        const Shared<HttpCall> call =
            Http::Send({.url = std::string(PrivateServer::Alias) + path,
                        .method = form.empty() ? HttpRequest::Method::Get : HttpRequest::Method::PostForm,
                        .fields = form});
        StepUntil([&] { return call->IsOver(); });
        return call->Response();
    }

    std::optional<LocalServer> server;
};

TEST_F(TownServer, AnOlderSaveComesBackAfterTheServerWasKilled) {
    Await(ProfileController::InitTask());
    Step(8);  // the local save that follows a registration is below the minimum level
    std::vector<GameProfiles> answers;
    const Object listener;
    ProfileDispatcher::OnSave.Add(&listener,
                                  [&](const std::optional<GameProfiles>& list) { answers.push_back(*list); });
    // Pass n is saved with n coins, since each earns 1. Of the eight, 8 to 4 stay as the newest
    // five and 1 stays as the one with the highest level, 9. The saves with 2 and 3 coins, at
    // levels 5 and 6, are dropped.
    for (const int level : {9, 5, 6, 5, 6, 5, 6, 5}) {
        TownHistory::BeginState();
        Earn(1);
        Me().SetLevel(level);
        Me().Save();
        // The count is taken when the lambda is made, after Save has returned, so this relies on
        // the answer coming only in a later step.
        ASSERT_TRUE(StepUntil([&, before = answers.size()] { return answers.size() > before; }));
    }
    const std::vector<SaveInfo> saves = answers.back().at(0).saves;
    std::vector<std::string> coins;
    for (const SaveInfo& save : saves) coins.push_back(save.data.at("coin"));
    EXPECT_THAT(coins, ElementsAre("8", "7", "6", "5", "4", "1"));
    EXPECT_TRUE(StepUntil([] { return static_cast<bool>(AvatarsController::GetAvatar("def:cat")); }));

    Restart();
    ProfileDispatcher::Load(ProfileDispatcher::TolvarUserId, saves.back().profileID, saves.back().id);
    EXPECT_TRUE(StepUntil([] { return StoreInMemory::stored["lvl"] == "9"; }));
    EXPECT_EQ(Coins(), 1);
}

TEST_F(TownServer, ADeviceReachesOnlyItsOwnAccount) {
    Join("ann", "a");
    Join("eve", "e");
    using enum RequestType;
    // Ann owns user, profile and save 1, and Eve has number 2 of each. The rows name Ann's user or
    // profile, or mix Eve's own numbers with one of Ann's. The text "1 OR 1" must not pass for the
    // number 1.
    for (const auto& [mode, parameters] :
         std::initializer_list<std::pair<RequestType, const char*>>{{GetList, R"({"uid": 1})"},
                                                                    {Load, R"({"uid": 1})"},
                                                                    {Load, R"({"uid": 2, "pid": 1})"},
                                                                    {Load, R"({"uid": 2, "pid": 2, "save": 1})"},
                                                                    {Load, R"({"uid": "1 OR 1"})"},
                                                                    {Save, R"({"uid": 1, "pid": 1, "save": "x"})"},
                                                                    {Save, R"({"uid": 2, "pid": 1, "save": "x"})"},
                                                                    {Save, R"({"uid": 2, "older": 1, "save": "x"})"},
                                                                    {New, R"({"uid": 1})"},
                                                                    {Delete, R"({"uid": 2, "pid": 1})"},
                                                                    {DeleteSave, R"({"pid": 1, "save": 1})"},
                                                                    {Update, R"({"uid": 1, "name": "x"})"}}) {
        EXPECT_FALSE(Ask("eve", "Profile", mode, parameters)) << parameters;
        EXPECT_EQ(NetworkController::LastOutcome(), RequestOutcome::Refused);
    }
    // Profile 2 is Eve's own, but save 1 is Ann's. The result is not checked here; that Ann's save
    // can still be loaded further down shows that it was left alone.
    Ask("eve", "Profile", DeleteSave, R"({"pid": 2, "save": 1})");
    EXPECT_EQ(Ask("eve", "Profile", Init, R"({"profile_id": 1})")->Get("profile").Map()->Get("id").Whole(), 2);
    EXPECT_FALSE(CanVisit("nobody", 1));

    EXPECT_TRUE(Ask("ann", "Profile", Delete, R"({"uid": 1, "pid": -1, "offline": 1})"));
    EXPECT_EQ(Ask("ann", "Profile", Load, R"({"uid": 1})")->Get("save").Text(), "a+b");

    // A game with other salts must not be told to give up its device id.
    EXPECT_FALSE(Await(NetworkController::SendRequest({"wrong", "Profile", 1, "api"}, MakeShared<JsonObject>(), Init)));
    EXPECT_EQ(NetworkController::LastOutcome(), RequestOutcome::NoAnswer);
}

TEST_F(TownServer, AFriendshipNeedsBothSides) {
    using enum RequestType;
    for (const std::string name : {"ann", "ben"}) {
        Join(name, name);
        Ask(name, "Social", Init, fmt::format(R"({{"key": "net", "sid": "{}"}})", name));
    }
    struct Case {
        const char *device, *service;
        RequestType mode;
        const char* parameters;
        bool areFriends;
    };
    // The rows build on each other, so their order matters. Ann naming Ben is one side only, Ben
    // naming Ann completes it, and Ann's empty list ends it. Friend needs both sides too, even
    // with force, but one is enough to delete. The 5 is no object and must not make the request
    // fail.
    for (const Case& c : {Case{"ann", "Social", Load, R"({"key": "net", "friends": [{"id": "ben"}, 5]})", false},
                          Case{"ben", "Social", Load, R"({"key": "net", "friends": [{"id": "ann"}]})", true},
                          Case{"ann", "Social", Load, R"({"key": "net", "friends": []})", false},
                          Case{"ann", "Friend", New, R"({"friend": "2", "force": 1})", false},
                          Case{"ben", "Friend", New, R"({"friend": "1"})", true},
                          Case{"ann", "Friend", Delete, R"({"friend": 2})", false}}) {
        SCOPED_TRACE(c.parameters);
        EXPECT_TRUE(Ask(c.device, c.service, c.mode, c.parameters));
        for (const auto& [device, other] : {std::pair{"ann", 2}, {"ben", 1}}) {
            EXPECT_EQ(CanVisit(device, other), c.areFriends);
            ProfileController::ParsingProfileData(Ask(device, "Profile", Init));
            EXPECT_EQ(ProfileDispatcher::Friends, c.areFriends ? std::vector{other} : std::vector<int>());
        }
    }
}

TEST_F(TownServer, ASaveBecomesTheNewestOfItsTownOnlyIfItContinuesThatOne) {
    using enum RequestType;
    for (const char* device : {"desktop", "laptop"}) {
        Ask(device, "Profile", Init);
        Ask(device, "Social", Init, R"({"key": "net", "sid": "ann"})");
    }
    // Returns the states that are stored afterwards, the newest first.
    const auto save = [](const std::string& device, int state, const std::string& states) {
        const Shared<JsonObject> answer =
            Ask(device, "Profile", Save,
                fmt::format(
                    R"({{"uid": 1, "pid": 1, "town": "a", "save": "x", "played": {0}, "info": {{"coin": "{0}"}}{1}}})",
                    state, states.empty() ? "" : fmt::format(R"(, "states": "{}")", states)));
        const GameProfiles towns = ProfileController::ParseProfilesData(answer);
        std::vector<std::string> stored;
        for (const SaveInfo& kept : towns.at(0).saves) stored.push_back(kept.data.at("coin"));
        EXPECT_EQ(answer->Get("profile").Map()->Get("played").To<std::string>(), stored[0]);
        return fmt::to_string(fmt::join(stored, " "));
    };
    struct Case {
        const char *name, *device;
        int state;
        const char *states, *stored;
    };
    // A save leads the list if its states reach the one that leads now. 12 lists only 10 while 11
    // leads, so it lands second; 13 lists 11 and takes the lead. 20 lists 14, which is not stored
    // but lies past the leading 13, and leads as well. So does 15, which lists nothing. Sending 12
    // again adds no second copy.
    for (const Case& c :
         {Case{"begun", "desktop", 10, "10", "10"},
          Case{"loaded on another device, and only looked at", "laptop", 10, "10", "10 10"},
          Case{"played on there", "laptop", 11, "10", "11 10 10"},
          Case{"left open", "desktop", 12, "10", "11 12 10 10"}, Case{"sent again", "desktop", 12, "10", "11 12 10 10"},
          Case{"chosen instead", "desktop", 13, "10 12 11", "13 11 12 10 10"},
          Case{"continues what has left the list", "laptop", 20, "14", "20 13 11 12 10 10"},
          Case{"by a game that lists nothing", "desktop", 15, "", "15 20 13 11 12 10 10"}}) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(save(c.device, c.state, c.states), c.stored);
    }
    // Nobody pushes out the saves of another device.
    for (int state = 21; state < 25; ++state) save("laptop", state, "99");
    // The laptop's 20, 11 and 10 have made room for its five new saves, while the desktop's 15,
    // 13, 12 and 10 are still there. The listed 99 lies past all states, so each new save leads.
    EXPECT_EQ(save("laptop", 25, "99"), "25 24 23 22 21 15 13 12 10");
    // A machine with a copy of the laptop's data folder has the same device id, but plays on from its own save.
    EXPECT_EQ(save("laptop", 26, "20"), "25 26 24 23 22 21 15 13 12 10");
}

TEST_F(TownServer, ASaveThatLooksTheSameReplacesOnlyWhatItHasGoneOnFrom) {
    Join("desktop", "a");
    struct Case {
        const char* name;
        int state;
        const char* states;
        size_t stored;
    };
    // No info tells these saves apart. In states, a space follows a state that was played on from
    // and a comma one that was left. 11 replaces the save from Join, so 1 is stored; 12 comes
    // after "11," and is added as the second; 13 comes after "12 " and replaces it; 14 comes after
    // "13," and makes 3.
    for (const Case& c : {Case{"played on", 11, "10 ", 1}, Case{"left for an older save", 12, "10 11,", 2},
                          Case{"played on from that", 13, "10 11,12 ", 2}, Case{"left again", 14, "10 11,12 13,", 3}}) {
        const Shared<JsonObject> answer = Ask(
            "desktop", "Profile", RequestType::Save,
            fmt::format(R"({{"uid": 1, "town": "a", "states": "{}", "save": "x", "played": {}}})", c.states, c.state));
        EXPECT_EQ(ProfileController::ParseProfilesData(answer).at(0).saves.size(), c.stored) << c.name;
    }
}

TEST_F(TownServer, SavesThatLookTheSamePushOutNoOther) {
    Join("desktop", "a");
    Shared<JsonObject> answer;
    std::string states = "10 ";
    // Each state is listed with a comma, as one that was left, so 13 is sent with "10 11,12,".
    // Only 11 has coins, and it must still be in the list after seven newer saves that look alike.
    for (int state = 11; state < 19; ++state) {  // the player leaves each for the save before the first
        answer = Ask("desktop", "Profile", RequestType::Save,
                     fmt::format(R"({{"uid": 1, "town": "a", "states": "{}", "save": "x", "played": {}, "info": {}}})",
                                 states, state, state == 11 ? R"({"coin": "1000"})" : "{}"));
        states += fmt::format("{},", state);
    }
    const GameProfiles towns = ProfileController::ParseProfilesData(answer);
    const auto hasCoins = [](const SaveInfo& save) { return save.data.contains("coin"); };
    EXPECT_TRUE(std::ranges::any_of(towns.at(0).saves, hasCoins));
}

TEST_F(TownServer, EachTownKeepsItsOwnProfileOnTwoServers) {
    const LocalServer other(data / "other");
    const auto goTo = [](const LocalServer& place) {
        place.Use();
        Account::Init();
        Await(ProfileController::InitTask());
    };
    const auto begin = [] { return Await(ProfileController::NewProfile(ProfileDispatcher::TolvarUserId)).has_value(); };
    // Uploads the town with that many coins, and returns those of all towns.
    const auto upload = [](int coins) {
        // Earning the difference brings the coins to the number asked for, which then identifies
        // the town in the lists.
        Earn(coins - Coins());
        Me().Save();
        std::vector<std::string> towns;
        const std::optional<GameProfiles> profiles = Await(ProfileController::Save());
        for (const GameProfileInfo& town : *profiles) towns.push_back(town.saves.at(0).data.at("coin"));
        return towns;
    };
    goTo(*server);
    EXPECT_THAT(upload(1), ElementsAre("1"));
    const ProfileDictionary first = Player::GetLastLoadedProfile();
    EXPECT_TRUE(begin());
    EXPECT_THAT(upload(2), ElementsAre("2", "1"));
    Await(ProfileDispatcher::ReplaceOwnGame(first));
    goTo(other);
    EXPECT_THAT(upload(1), ElementsAre("1"));
    EXPECT_TRUE(begin());
    EXPECT_THAT(upload(3), ElementsAre("3", "1"));
    goTo(*server);
    // The town begun on the other server has 3 coins. Here it must come in as a third town,
    // whatever number it had there, and not replace the one with 2.
    EXPECT_THAT(upload(3), ElementsAre("3", "2", "1"));
}

TEST_F(TownServer, TownsStayWithTheIdUnderWhichTheyWereSaved) {
    using enum RequestType;
    struct Account {
        int profile;  // that of the device's own town if the account had it, or the one that was used last
        std::vector<int> towns;
    };
    // Links the device to the id, with the device's name as its town, then lists the towns of the
    // user that comes back. The profile is the one that the server offers this device.
    const auto signIn = [](const std::string& device, const std::string& id) {
        const Shared<JsonObject> user =
            Ask(device, "Social", Init, fmt::format(R"({{"key": "net", "sid": "{}", "town": "{}"}})", id, device));
        const Shared<JsonObject> list =
            Ask(device, "Profile", GetList, fmt::format(R"({{"uid": {}}})", user->Get("id").To<int>()));
        Account account{user->Get("profile").Map()->Get("id").To<int>(), {}};
        for (const GameProfileInfo& town : ProfileController::ParseProfilesData(list)) account.towns.push_back(town.id);
        return account;
    };
    for (const char* device : {"desktop", "laptop", "spare", "phone"}) Join(device, device);
    Join("copy", "desktop");
    Ask("laptop", "Profile", Save, R"({"uid": 2, "town": "second", "states": "1", "save": "x"})");
    struct Case {
        const char *device, *id;
        Account expected;
    };
    // Join has given profiles 1 to 5 in the order of the devices, and the laptop's second town is
    // 6. The phone brings its 4 to Olga but is offered 6, the last used there. The copy shares the
    // desktop's town, so it gets 1 and its 5 is not listed. The laptop brings nothing to Anna or
    // Ben and finds all of Olga's towns on its return.
    for (const Case& c :
         {Case{"desktop", "anna", {1, {1}}}, Case{"laptop", "olga", {2, {6, 2}}}, Case{"spare", "ben", {3, {3}}},
          Case{"phone", "olga", {6, {6, 4, 2}}}, Case{"copy", "anna", {1, {1}}},
          // The laptop is lent to two others, and comes back.
          Case{"laptop", "anna", {1, {1}}}, Case{"laptop", "ben", {3, {3}}}, Case{"laptop", "olga", {2, {6, 4, 2}}}}) {
        SCOPED_TRACE(std::string(c.device) + " as " + c.id);
        const Account account = signIn(c.device, c.id);
        EXPECT_EQ(account.profile, c.expected.profile);
        EXPECT_EQ(account.towns, c.expected.towns);
    }
}

TEST_F(TownServer, ATownWithoutAnIdIsKnownByItsNumberToThoseWhoHaveSavedIt) {
    using enum RequestType;
    for (const char* device : {"old", "new"}) {
        Ask(device, "Profile", Init);
        Ask(device, "Social", Init, R"({"key": "net", "sid": "ann"})");
    }
    for (const int profile : {1, 2}) {
        Ask("old", "Profile", New, R"({"uid": 1})");
        Ask("old", "Profile", Save, fmt::format(R"({{"uid": 1, "pid": {}, "save": "x"}})", profile));
    }
    // Both ask for profile 1 without a town id. The old device has saved it, so it gets it back
    // together with an id. The new one has not and is offered 2, the last saved, with the id left
    // empty.
    for (const auto& [device, profile] : {std::pair{"old", 1}, {"new", 2}}) {
        const Shared<JsonObject> user = Ask(device, "Profile", Init, R"({"profile_id": 1, "town": ""})");
        EXPECT_EQ(user->Get("profile").Map()->Get("id").Whole(), profile) << device;
        // The game takes the id for its own town.
        EXPECT_EQ(user->Get("profile").Map()->Get("town").Text().empty(), profile == 2) << device;
    }
}

TEST_F(TownServer, AnEarlierGameLearnsThatAnotherDeviceHasPlayedOn) {
    using enum RequestType;
    for (const char* device : {"desktop", "laptop"}) {
        Ask(device, "Profile", Init);
        Ask(device, "Social", Init, R"({"key": "net", "sid": "ann"})");
    }
    Ask("desktop", "Profile", New, R"({"uid": 1})");
    // The last column names the device that must be told, and "" stands for none. Once the laptop
    // has saved 6, the desktop is behind, and it stays so after its own 7 because that is sent as
    // "older".
    for (const auto& [device, key, played, behind] :
         {std::tuple{"desktop", "pid", 5, ""}, {"laptop", "pid", 6, "desktop"}, {"desktop", "older", 7, "desktop"}}) {
        ASSERT_TRUE(Ask(device, "Profile", Save,
                        fmt::format(R"({{"uid": 1, "{}": 1, "town": "a", "save": "x", "played": {}}})", key, played)));
        for (const std::string asking : {"desktop", "laptop"}) {
            const Shared<JsonObject> user = Ask(asking, "Profile", Init, R"({"town": "a"})");
            EXPECT_EQ(user->Get("profile").Map()->Get("is_behind").To<bool>(), asking == behind) << played << asking;
        }
    }
}

TEST_F(TownServer, TwoNewTownsNeverShareAProfile) {
    using enum RequestType;
    Join("old", "first");
    const auto reserved = Ask("old", "Profile", New, R"({"uid": 1})")->Get("pid").To<int>();
    EXPECT_TRUE(Ask("old", "Profile", Save, R"({"uid": 1, "town": "second", "states": "1", "save": "x"})"));
    // The third town arrives with the number that was reserved before the second was saved. The
    // server must refuse it rather than let two towns share a profile.
    const std::string late = fmt::format(R"({{"uid": 1, "pid": {}, "town": "third", "save": "x"}})", reserved);
    EXPECT_FALSE(Ask("old", "Profile", Save, late));
}

TEST_F(TownServer, AnAccountWhoseLastTownIsDeletedOffersAnotherOne) {
    using enum RequestType;
    Join("desktop", "first");
    Ask("desktop", "Profile", Save, R"({"uid": 1, "town": "second", "states": "1", "save": "x"})");
    // The account does not know the town "new", so the one used last is offered: first 2, and once
    // that is deleted, 1.
    for (const int profile : {2, 1}) {
        const Shared<JsonObject> user = Ask("desktop", "Profile", Init, R"({"town": "new"})");
        EXPECT_EQ(user->Get("profile").Map()->Get("id").Whole(), profile);
        Ask("desktop", "Profile", Delete, fmt::format(R"({{"uid": 1, "pid": {}}})", profile));
    }
}

TEST_F(TownServer, SlowClientsKeepNobodyWaiting) {
    const std::string address = server->Address();
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(static_cast<uint16_t>(std::stoi(address.substr(address.rfind(':') + 1))));
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    std::vector<int> clients(50);
    // Each client begins a TLS handshake with one byte and then falls silent. A server that
    // finished one handshake before the next would be stuck behind these 50, which stay open until
    // the picture has been fetched.
    for (int& client : clients) {
        client = socket(AF_INET, SOCK_STREAM, 0);
        ASSERT_EQ(connect(client, reinterpret_cast<sockaddr*>(&place), sizeof(place)), 0);
        ASSERT_EQ(send(client, "\x16", 1, 0), 1);  // the first byte of a TLS connection
    }
    const auto start = std::chrono::steady_clock::now();
    EXPECT_TRUE(Fetch("/avatars/0.png").IsSuccess());
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
    for (const int client : clients) close(client);
}

TEST_F(TownServer, ThePromotionsPicturesAreDownloaded) {
    Files::Write(data / "server/promotion/art3.json", R"({"data": [{"game_id": 1, "percent": 1, "files": [
        {"filecode": "kite", "percent": 1}, {"filecode": "pond", "percent": 1, "type": 1, "format": "gif"}]}]})");
    // The name ends in .jpg, since kite gives no format, but the bytes are a PNG, so the picture
    // has to be recognised by its content. Its width of 100 tells it from the GIF of 12 at the
    // end.
    Files::Write(data / "server/promotion/images/kite.jpg", Gpu::Pixels(100, 50).EncodePng());
    Files::Write(data / "server/promotion/images/pond.gif", MakeTestGif(12, std::vector<TestGifFrame>(120, {12, 1})));
    auto& router = Spawn<BannerRouter>(
        R"({"components": [{"type": "BannerRouter", "ServerURL": "https://private-server/content/", "level": 1}]})");
    for (const PromoType type : {PromoType::icon, PromoType::lanscape})
        ASSERT_TRUE(StepUntil([&] { return !router.ReadyGames(type).empty(); }));
    EXPECT_EQ(BannerRouter::GetRandomBanner().file->Width, 100);
}

TEST_F(TownServer, RefusesHugeOrUnwantedReportsAndServesOnlyItsPublicFiles) {
    EXPECT_FALSE(Fetch("/content/ANDROID/town/stat.php", {{"events", std::string(70'000, 'x')}}).IsSuccess());
    EXPECT_EQ(Fetch("/syslog/index.php", {{"udid", "a"}}).body, "Stop");
    EXPECT_EQ(Fetch("/syslog/upload", {{"data", "a line"}}).body, "Stop");
    EXPECT_EQ(Fetch("/content/ANDROID/town/art3.json", {{"r", "0"}}).body, "{}");
    // Decoded, the path reads /content/images/../../key.pem, which would lead from the promotion's
    // pictures to the private key in the server's folder.
    EXPECT_EQ(Fetch("/content/images/%2e%2e%2f%2e%2e%2fkey.pem").status, 404);
}

TEST_F(TownServer, IsTrustedOnlyWithItsOwnCertificate) {
    const LocalServer other(data / "other");
    // The address is right, but the certificate is the other server's, which is started here so
    // that this file exists.
    PrivateServer::Set(server->Address(), LocalServer::CertificateIn(data / "other"));
    EXPECT_THAT(Fetch("/avatars/0.png").error, HasSubstr("certificate"));
    PrivateServer::Set(server->Address(), data / "missing.pem");
    EXPECT_THAT(Fetch("/avatars/0.png").error, HasSubstr("not set up"));
}

TEST_F(TownServer, KeepsItsCertificateWhenItStartsWithItsClockBehind) {
    const auto open = [this](const char* file, const char* mode) {
        return std::unique_ptr<FILE, int (*)(FILE*)>(std::fopen((data / file).c_str(), mode), &std::fclose);
    };
    // The temporary from open lives until the end of the statement, so each file is closed again
    // before the next step.
    EVP_PKEY* const key = PEM_read_PrivateKey(open("server/key.pem", "r").get(), nullptr, nullptr, nullptr);
    X509* const certificate = PEM_read_X509(open("server/certificate.pem", "r").get(), nullptr, nullptr, nullptr);
    // Moving the start of validity 86,400 seconds ahead, one day, has the same effect as a clock
    // that is a day behind. The change breaks the signature, so the certificate has to be signed
    // again.
    X509_gmtime_adj(X509_getm_notBefore(certificate), 86'400);
    ASSERT_GT(X509_sign(certificate, key, EVP_sha256()), 0);
    PEM_write_X509(open("server/certificate.pem", "w").get(), certificate);
    X509_free(certificate);
    EVP_PKEY_free(key);

    const std::string before = Files::ReadText(data / "server/certificate.pem");
    Restart();
    // A game accepts just the certificate it was given, so a new one would cut it off from its
    // server.
    EXPECT_EQ(Files::ReadText(data / "server/certificate.pem"), before);
}

}  // namespace
}  // namespace Tolvar::SDK::Network
