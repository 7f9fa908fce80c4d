#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/x509.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/http/PrivateServer.h"
#include "network/profiles/AvatarsController.h"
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
        server.emplace(data / "server", std::move(options));
        server->Use();
    }
    static Shared<JsonObject> Ask(const std::string& device, const std::string& service, RequestType mode,
                                  const std::string& parameters = "{}") {
        const std::string& salt = service == "Profile"  ? NetworkConfig::ProfileSalt()
                                  : service == "Friend" ? NetworkConfig::FriendSalt()
                                                        : NetworkConfig::SocialSalt();
        const Shared<JsonObject> object = JsonObject::FromJson(parameters);
        object->Set("device_id", device);
        return Await(NetworkController::SendRequest({salt, service, 1, "api"}, object, mode));
    }
    /// Registers a device with one save. The first gets user, profile and save 1, the second 2, and so on.
    static void Join(const std::string& device) {
        const int id = Ask(device, "Profile", RequestType::Init)->Get("id").To<int>();
        Ask(device, "Profile", RequestType::Save, fmt::format(R"({{"uid": {0}, "pid": {0}, "save": "a%2Bb"}})", id));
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
    for (const int level : {9, 5, 6, 5, 6, 5, 6, 5}) {
        Earn(1);
        Me().SetLevel(level);
        Me().Save();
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
    Join("ann");
    Join("eve");
    using enum RequestType;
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
        Join(name);
        Ask(name, "Social", Init, fmt::format(R"({{"key": "net", "sid": "{}"}})", name));
    }
    struct Case {
        const char *device, *service;
        RequestType mode;
        const char* parameters;
        bool areFriends;
    };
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

TEST_F(TownServer, TwoDevicesOfOneAccountKeepEachOthersTowns) {
    using enum RequestType;
    const auto save = [](const std::string& device, int profile, const std::string& coins) {
        const Shared<JsonObject> answer =
            Ask(device, "Profile", Save,
                fmt::format(R"({{"uid": 1, "pid": {}, "save": "x", "info": {{"coin": "{}"}}}})", profile, coins));
        std::string towns;
        for (const GameProfileInfo& town : ProfileController::ParseProfilesData(answer)) {
            towns += fmt::format("{}:", town.id);
            for (const SaveInfo& stored : town.saves) towns += " " + stored.data.at("coin");
            towns += "\n";
        }
        return towns;
    };
    for (const std::string device : {"desktop", "laptop", "new"}) {
        const int id = Ask(device, "Profile", Init)->Get("id").To<int>();
        if (device == "laptop") {
            Ask(device, "Profile", Save,
                fmt::format(R"({{"uid": {0}, "pid": {0}, "save": "x", "info": {{"coin": "9"}}}})", id));
        }
        const Shared<JsonObject> account = Ask(device, "Social", Init, R"({"key": "net", "sid": "ann"})");
        EXPECT_EQ(account->Get("id").Whole(), 1);
        // A device without a saved town gets the account's latest one.
        EXPECT_EQ(account->Get("profile").Map()->Get("id").Whole(), device == "desktop" ? 1 : 2);
    }
    save("desktop", 1, "1");
    for (int round = 0; round < 3; ++round) save("desktop", 1, "2");
    EXPECT_EQ(save("desktop", 1, "3"), "2: 9\n1: 3 2 1\n");
    for (const char* coins : {"4", "5", "6", "7", "8"}) save("laptop", 1, coins);
    EXPECT_EQ(save("laptop", 1, "9"), "2: 9\n1: 9 8 7 6 5 3 2 1\n");
}

TEST_F(TownServer, AnOlderStateOfATownIsKeptBelowItsNewestSave) {
    using enum RequestType;
    for (const char* device : {"desktop", "laptop"}) {
        Ask(device, "Profile", Init);
        Ask(device, "Social", Init, R"({"key": "net", "sid": "ann"})");
    }
    struct Case {
        const char *name, *device, *profile;
        int level, experience;
        const char* newest;  // the level and experience of the town's newest save
    };
    for (const Case& c : {Case{"begun", "desktop", R"("pid": 1)", 8, 10, "8 10"},
                          Case{"chosen on another device", "laptop", R"("newest": 1)", 8, 20, "8 20"},
                          Case{"named as older", "desktop", R"("older": 1)", 9, 0, "8 20"},
                          Case{"named as older by an earlier game", "desktop", R"("pid": 1, "older": 1)", 9, 0, "8 20"},
                          Case{"left open", "desktop", R"("pid": 1)", 8, 10, "8 20"},
                          Case{"played on where it was left open", "desktop", R"("pid": 1)", 8, 30, "8 30"},
                          Case{"now the other is behind", "laptop", R"("pid": 1)", 8, 19, "8 30"},
                          Case{"chosen in its turn", "laptop", R"("newest": 1)", 8, 5, "8 5"}}) {
        SCOPED_TRACE(c.name);
        const Shared<JsonObject> answer =
            Ask(c.device, "Profile", Save,
                fmt::format(R"({{"uid": 1, {}, "save": "x", "info": {{"level": "{}", "experience": "{}"}}}})",
                            c.profile, c.level, c.experience));
        const GameProfileInfo town = ProfileController::ParseProfilesData(answer).at(0);
        EXPECT_EQ(town.saves.at(0).data.at("level") + ' ' + town.saves[0].data.at("experience"), c.newest);
        EXPECT_EQ(town.level, 8);
    }
    // A device that loads an older save continues from it.
    Ask("laptop", "Profile", Load, R"({"uid": 1, "pid": 1})");
    Ask("laptop", "Profile", Save, R"({"uid": 1, "pid": 1, "save": "y", "info": {"level": "2", "experience": "0"}})");
    EXPECT_EQ(Ask("desktop", "Profile", Load, R"({"uid": 1, "pid": 1})")->Get("save").Text(), "y");
}

TEST_F(TownServer, ADeviceIsBehindOnceAnotherHasPlayedOn) {
    using enum RequestType;
    for (const char* device : {"desktop", "laptop"}) {
        Ask(device, "Profile", Init);
        Ask(device, "Social", Init, R"({"key": "net", "sid": "ann"})");
        Ask(device, "Profile", Init, R"({"profile_id": 1})");
    }
    struct Case {
        const char *name, *device;
        int played;
        std::string behind;
    };
    for (const Case& c :
         {Case{"first save", "desktop", 5, "laptop"}, Case{"loaded there, and only looked at", "laptop", 5, ""},
          Case{"played on", "laptop", 6, "desktop"}, Case{"looked at again", "laptop", 6, "desktop"},
          Case{"loaded and played on", "desktop", 7, "laptop"},
          Case{"replaced there by an older state", "laptop", 6, "desktop"}, Case{"loaded again", "laptop", 7, ""},
          Case{"by a game that doesn't say when it was played", "laptop", 0, "desktop"}}) {
        SCOPED_TRACE(c.name);
        Ask(c.device, "Profile", Load, R"({"uid": 1, "pid": 1})");
        Ask(c.device, "Profile", Save, fmt::format(R"({{"uid": 1, "pid": 1, "save": "x", "played": {}}})", c.played));
        std::string behind;
        for (const char* device : {"desktop", "laptop"}) {
            const Shared<JsonObject> user = Ask(device, "Profile", Init, R"({"profile_id": 1})");
            if (user->Get("profile").Map()->Get("is_behind").To<bool>()) behind += device;
            EXPECT_EQ(user->Get("profile").Map()->Get("played").Whole(), c.played);
        }
        EXPECT_EQ(behind, c.behind);
    }
}

TEST_F(TownServer, TownsStayWithTheIdUnderWhichTheyWereSaved) {
    using enum RequestType;
    const auto signIn = [](const std::string& device, const std::string& id) {
        const Shared<JsonObject> user =
            Ask(device, "Social", Init, fmt::format(R"({{"key": "net", "sid": "{}"}})", id));
        const Shared<JsonObject> list =
            Ask(device, "Profile", GetList, fmt::format(R"({{"uid": {}}})", user->Get("id").To<int>()));
        std::vector<int> towns;
        for (const GameProfileInfo& town : ProfileController::ParseProfilesData(list)) {
            if (!town.saves.empty()) towns.push_back(town.id);
        }
        return towns;
    };
    for (const char* device : {"desktop", "laptop", "spare", "phone"}) Join(device);
    Ask("laptop", "Profile", New, R"({"uid": 2})");
    Ask("laptop", "Profile", Save, R"({"uid": 2, "pid": 5, "save": "x"})");
    struct Case {
        const char *device, *id;
        std::vector<int> towns;
    };
    for (const Case& c : {Case{"desktop", "anna", {1}}, Case{"laptop", "olga", {5, 2}}, Case{"spare", "ben", {3}},
                          Case{"phone", "olga", {5, 4, 2}},
                          // The laptop is lent to two others, and comes back.
                          Case{"laptop", "anna", {1}}, Case{"laptop", "ben", {3}}, Case{"laptop", "olga", {5, 4, 2}}}) {
        EXPECT_EQ(signIn(c.device, c.id), c.towns) << c.device << " as " << c.id;
    }
}

TEST_F(TownServer, ADeviceThatReturnsToAnAccountFindsItsTownAndWhatItHasMissed) {
    using enum RequestType;
    const auto signIn = [](const std::string& device, const std::string& id) {
        const std::string parameters = fmt::format(R"({{"key": "net", "sid": "{}", "town": "a"}})", id);
        return Ask(device, "Social", Init, parameters)->Get("profile").Map()->ToJson();
    };
    const auto save = [](const std::string& device, int played) {
        Ask(device, "Profile", Save,
            fmt::format(R"({{"uid": 1, "pid": 1, "save": "x", "town": "a", "played": {}}})", played));
    };
    for (const char* device : {"desktop", "laptop"}) Join(device);
    signIn("desktop", "anna");
    signIn("laptop", "ben");
    signIn("laptop", "anna");
    save("laptop", 5);
    signIn("laptop", "ben");
    save("desktop", 6);
    EXPECT_EQ(Ask("desktop", "Profile", New, R"({"uid": 1})")->Get("pid").Whole(), 3);
    EXPECT_THAT(signIn("laptop", "anna"), AllOf(HasSubstr(R"("id":1)"), HasSubstr(R"("is_behind":true)")));
}

TEST_F(TownServer, SlowClientsKeepNobodyWaiting) {
    const std::string address = server->Address();
    sockaddr_in place{};
    place.sin_family = AF_INET;
    place.sin_port = htons(static_cast<uint16_t>(std::stoi(address.substr(address.rfind(':') + 1))));
    place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    std::vector<int> clients(50);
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
    EXPECT_EQ(Fetch("/content/images/%2e%2e%2f%2e%2e%2fkey.pem").status, 404);
}

TEST_F(TownServer, IsTrustedOnlyWithItsOwnCertificate) {
    const LocalServer other(data / "other");
    PrivateServer::Set(server->Address(), LocalServer::CertificateIn(data / "other"));
    EXPECT_THAT(Fetch("/avatars/0.png").error, HasSubstr("certificate"));
    PrivateServer::Set(server->Address(), data / "missing.pem");
    EXPECT_THAT(Fetch("/avatars/0.png").error, HasSubstr("not set up"));
}

TEST_F(TownServer, KeepsItsCertificateWhenItStartsWithItsClockBehind) {
    const auto open = [this](const char* file, const char* mode) {
        return std::unique_ptr<FILE, int (*)(FILE*)>(std::fopen((data / file).c_str(), mode), &std::fclose);
    };
    EVP_PKEY* const key = PEM_read_PrivateKey(open("server/key.pem", "r").get(), nullptr, nullptr, nullptr);
    X509* const certificate = PEM_read_X509(open("server/certificate.pem", "r").get(), nullptr, nullptr, nullptr);
    X509_gmtime_adj(X509_getm_notBefore(certificate), 86'400);
    ASSERT_GT(X509_sign(certificate, key, EVP_sha256()), 0);
    PEM_write_X509(open("server/certificate.pem", "w").get(), certificate);
    X509_free(certificate);
    EVP_PKEY_free(key);

    const std::string before = Files::ReadText(data / "server/certificate.pem");
    Restart();
    EXPECT_EQ(Files::ReadText(data / "server/certificate.pem"), before);
}

}  // namespace
}  // namespace Tolvar::SDK::Network
