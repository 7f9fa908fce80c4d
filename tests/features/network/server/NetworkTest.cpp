/*
 * Drives the game's network layer against a TLS server on the loopback address and checks what is
 * sent, what comes back and what is logged. A test writes its settings with Configure or Connect,
 * chooses the answer with AnswerWith, starts a request as a coroutine and steps the game until it
 * is over. The server keeps the requests it has had, so sends can be counted as well as results.
 */
#include "core/data/StringUtils.h"
#include "core/extensions/ExternalAppTools.h"
#include "core/TestCore.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/files/Files.h"
#include "engine/gpu/Pixels.h"
#include "engine/http/LoopbackServer.h"
#include "engine/http/PrivateServer.h"
#include "network/server/DeepLinkController.h"
#include "network/server/ExTask.h"
#include "network/server/NetworkConfig.h"
#include "network/server/NetworkController.h"
#include "network/Types.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK::Network {
namespace {

using testing::HasSubstr;
using testing::Not;

/// A game whose network settings point to a TLS server that gives every request the same answer.
class GameServerClient : public testing::Test, protected TestCore {
protected:
    GameServerClient() {
        RegisterNetworkTypes();
        Player::ResetQuitFlag();  // another test may have quit the game
        NetworkController::Init();
        PrivateServer::Set(server.Url(), server.CertificateFile());
    }

    // The fields are pasted into a JSON object behind a comma, so they must hold at least one
    // member and no outer braces; empty text would leave the comma dangling. "network" in
    // allAssets is the name of network.json without its extension.
    void Configure(const std::string& fields) {
        Files::Write(folder / "DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["network"]})");
        Files::Write(folder / "network.json", R"({"type": "NetworkConfig", "mainBundleName": "town", )" + fields + "}");
        Assets::SetFolders(folder / "");
    }
    void Connect() { Configure(fmt::format(R"("serverUrl": "{}")", server.Url())); }
    void AnswerWith(LoopbackServer::Answer next) {
        const std::scoped_lock lock(mutex);
        answer = std::move(next);
    }
    // The default argument makes a new map for each call. A request adds entries such as the
    // device id to the map it is given, and a shared one would carry them into the next request.
    static RoutineRef<Shared<ValueMap>> Start(Shared<ValueMap> params = MakeShared<ValueMap>()) {
        return Delay::Coroutine(
            NetworkController::SendRequest({"salt", "Profile", 1, "api"}, params, RequestType::GetList));
    }
    static Shared<ValueMap> Finish(const RoutineRef<Shared<ValueMap>>& request) {
        EXPECT_TRUE(StepUntil([&] { return !request.IsRunning(); }));
        return request.Result().value();
    }
    Shared<ValueMap> Ask(std::string body) {
        AnswerWith({.body = std::move(body)});
        return Finish(Start());
    }
    Shared<ValueMap> AskRaw() {
        return Finish(Delay::Coroutine(NetworkController::SendRawRequest({{"a", "b"}}, server.Url())));
    }

    TemporaryFolder folder;
    // Mutex and answer stand before the server because its handler uses both: members are
    // destroyed in reverse order, so the server ends first.
    std::mutex mutex;
    LoopbackServer::Answer answer{.body = R"({"data": {"vsign": -1}})"};
    LoopbackServer server{[this](const LoopbackServer::Request&) {
                              const std::scoped_lock lock(mutex);
                              return answer;
                          },
                          LoopbackServer::Security::Tls};
};

// The caller's map ends up as the text that is sent: its own device_id is kept and game_bundle is
// added behind it. The code is the salted MD5 sum of the mode followed by exactly that text.
TEST_F(GameServerClient, SignsTheTextThatItSends) {
    Connect();
    NetworkController::device = "ours";
    const Shared<ValueMap> params = ValueMap::FromJson(R"({"device_id": "theirs"})");
    EXPECT_TRUE(Finish(Start(params)));
    const std::string text = R"({"device_id":"theirs","game_bundle":"town"})";
    EXPECT_EQ(params->ToJson(), text);
    const LoopbackServer::Request sent = server.Requests().at(0);
    EXPECT_EQ(sent.path, "/api/1/Profile");
    for (const auto& [name, value] : HttpRequest::Pairs{{"mode", "GetList"},
                                                        {"data", text},
                                                        {"code", StringUtils::Md5Sum("GetList" + text, "salt")},
                                                        {"ver", "1"}}) {
        EXPECT_THAT(sent.body, HasSubstr(fmt::format("name=\"{}\"\r\n\r\n{}\r\n", name, value)));
    }
    Finish(Start());
    EXPECT_THAT(server.Requests().at(1).body, HasSubstr(R"("device_id":"ours")"));
}

// vsign must equal the number of entries in data, itself included: vsign and x make 2, while
// vsign, u and save make 3 and log "3 != 2". Empty data is turned down although 0 equals 0. Only
// these mismatches are sent again, three times after the first. Broken JSON, cut transfers and bad
// statuses, 203 and 206 among them, end after one send.
TEST_F(GameServerClient, RetriesOnlyUnverifiedAnswersAndLogsNoSecrets) {
    Connect();
    using enum RequestOutcome;
    struct Case {
        LoopbackServer::Answer answer;
        RequestOutcome outcome;
        size_t sends;
        // An empty text is found in any log, so such rows check only that no secret was logged.
        const char* warning;
    };
    for (const Case& c : std::vector<Case>{
             {{200, R"({"data": {"vsign": 2, "x": 1}})"}, Accepted, 1, ""},
             {{200, R"({"data": {"vsign": 2, "u": [{"pass": "secret"}], "save": "secret"}})"}, NoAnswer, 4, "3 != 2"},
             {{200, R"({"data": {}})"}, NoAnswer, 4, "0 != 0"},
             {{200, R"({"error": "", "data": 5, "zip": "secret"})"}, Empty, 1, "Empty Result in"},
             {{200, R"({"error": "unknown device"})"}, Refused, 1, "Error: unknown device"},
             {{200, R"({"data": {"vsign": -1, "x": ")"}, NoAnswer, 1, ""},
             {{200, "<html>"}, NoAnswer, 1, ""},
             {{.body = R"({"data": {"vsign": -1}})", .missingBytes = 9}, NoAnswer, 1, " error: "},
             {{203, R"({"data": {"vsign": -1}})"}, NoAnswer, 1, "Non authorized"},
             {{206, R"({"data": {"vsign": -1}})"}, NoAnswer, 1, "Partial Content"},
             {{500, R"({"data": {"vsign": -1}})"}, NoAnswer, 1, " error: "}}) {
        SCOPED_TRACE(c.answer.body);
        const size_t before = server.Requests().size();
        AnswerWith(c.answer);
        EXPECT_EQ(static_cast<bool>(Finish(Start())), c.outcome == Accepted);
        EXPECT_EQ(NetworkController::LastOutcome(), c.outcome);
        EXPECT_EQ(server.Requests().size() - before, c.sends);
        EXPECT_THAT(TakeLog(), testing::AllOf(HasSubstr(c.warning), Not(HasSubstr("secret"))));
    }
}

std::string serverEvents;
void NoteServerMode() { serverEvents += NetworkController::TechMode() ? "on " : "off "; }
void NoteEmptyResult() { serverEvents += "empty "; }

// A change of mode is announced once: two answers about technical works give a single "on ".
// Another error leaves the mode alone, while {} first ends it and then reports the empty result.
TEST_F(GameServerClient, FollowsTechnicalWorks) {
    Connect();
    serverEvents.clear();
    NetworkController::OnModeChange.Add<&NoteServerMode>();
    NetworkController::OnEmptyResult.Add<&NoteEmptyResult>();
    Ask(R"({"error": "technical works"})");
    Ask(R"({"error": "technical works"})");
    EXPECT_EQ(NetworkController::LastOutcome(), RequestOutcome::TechnicalWorks);
    Ask(R"({"error": "other"})");
    EXPECT_EQ(serverEvents, "on ");
    Ask("{}");
    EXPECT_EQ(serverEvents, "on off empty ");
}

// The offset is the device's time minus the server's: 03:04:15 less 03:04:05 is 10 seconds. The
// malformed answer comes first, so the good one also shows that the exception does not block later
// requests.
TEST_F(GameServerClient, ReadsTheServerClockAndSurvivesAMalformedOne) {
    Connect();
    SetTime(DateTime::From({2024, 1, 2, 3, 4, 15})->Seconds());
    AllowErrors("server_time");
    EXPECT_THROW(Ask(R"({"data": {"vsign": 2, "gl_data": {"server_time": []}}})"), std::runtime_error);
    EXPECT_TRUE(Ask(R"({"data": {"vsign": 2, "gl_data": {"server_time": ["2024-01-02 03:04:05"]}}})"));
    EXPECT_EQ(NetworkController::ServerTimeOffset, 10);
}

TEST_F(GameServerClient, RunsOneRequestAtATime) {
    Connect();
    AnswerWith({.hangs = true});
    const auto stalled = Start(), waiting = Start();
    const RoutineRef<> watcher = Delay::Coroutine(ExTask::WaitFor(waiting));
    ASSERT_TRUE(StepUntil([&] { return server.Requests().size() == 1; }));
    // A request that had passed the gate would not notice the pause.
    Delay::SetPaused(true);
    Step(64);
    EXPECT_TRUE(watcher.IsRunning());
    // Stopping the first request lets the second through the gate, where it finds the game paused
    // and ends with null. A raw request gives an empty map instead. The count stays at 1 because
    // neither was sent.
    stalled.Stop();
    EXPECT_FALSE(Finish(waiting));
    EXPECT_EQ(AskRaw()->Count(), 0u);
    EXPECT_EQ(server.Requests().size(), 1u);
    Delay::SetPaused(false);
    EXPECT_TRUE(Ask(R"({"data": {"vsign": -1}})"));
    EXPECT_FALSE(watcher.IsRunning());
}

TEST_F(GameServerClient, SendsNothingToAnUntrustedServer) {
    Connect();
    // The address in the settings stays the same and only the certificate is withdrawn, so the
    // connection ends before the handler sees a request.
    PrivateServer::Set({}, {});
    EXPECT_FALSE(Finish(Start()));
    EXPECT_TRUE(server.Requests().empty());
}

TEST_F(GameServerClient, EndsAtOnceWithoutAnAddress) {
    Configure(R"("serverUrl": "")");
    // No step is run before the check, so the routine has to end in its first run.
    EXPECT_FALSE(Start().IsRunning());
    EXPECT_EQ(TakeLog(), "");
}

// Raw requests follow other rules than SendRequest: text that is no JSON is asked for once (1
// request becomes 2), but a status of 500 is tried four times (2 become 6). Failure gives an empty
// map, not null, and a good answer keeps its outer "data" entry.
TEST_F(GameServerClient, RawRequestsRetryFailuresAndAlwaysGiveAMap) {
    Connect();
    EXPECT_TRUE(AskRaw()->Get("data").Map());
    AnswerWith({.body = "no JSON"});
    EXPECT_EQ(AskRaw()->Count(), 0u);
    EXPECT_EQ(server.Requests().size(), 2u);
    AnswerWith({500, R"({"a": 1})"});
    EXPECT_EQ(AskRaw()->Count(), 0u);
    EXPECT_EQ(server.Requests().size(), 6u);
    EXPECT_THAT(TakeLog(), HasSubstr("Answer from 127.0.0.1 error: "));
}

// The address is taken by value, so the coroutine keeps its own copy while it waits. A width of 0
// stands for no picture.
Routine<int> DownloadedWidth(std::string url) {
    const Owned<Texture> picture = co_await NetworkController::GetTextureFromUrl(url);
    co_return picture ? picture->Width() : 0;
}

TEST_F(GameServerClient, DownloadsPictures) {
    Connect();
    const auto width = [&](LoopbackServer::Answer given) {
        AnswerWith(std::move(given));
        const RoutineRef<int> download = Delay::Coroutine(DownloadedWidth(server.Url()));
        StepUntil([&] { return !download.IsRunning(); });
        return download.Result();
    };
    const std::vector<uint8_t> bytes = Gpu::Pixels(3, 2).EncodePng();
    const std::string png(bytes.begin(), bytes.end());
    EXPECT_EQ(width({200, png}), 3);
    // The cut falls within the PNG's start, since signature and IHDR chunk take 8 + 25 = 33 bytes.
    EXPECT_EQ(width({200, png.substr(0, 30)}), 0);
    const std::vector<uint8_t> huge = Gpu::Pixels(1025, 1).EncodePng();
    EXPECT_EQ(width({200, {huge.begin(), huge.end()}}), 0);
    EXPECT_EQ(width({404, png}), 0);
    EXPECT_THAT(TakeLog(), HasSubstr(", URL:" + server.Url()));
}

// The scheme is raised and the trailing slash dropped. The second call must give the same text, so
// the change may not build up.
TEST_F(GameServerClient, SettingsRaiseTheAddressToHttpsAndFallBack) {
    DeviceStandIn device;
    for (const char* name : {"cat.png", "dog.png"}) Gpu::Pixels(1, 1).SavePng(folder / name);
    Configure(R"("serverUrl": "http://host/", "RotatingApps": ["mine"], "avatars": ["cat.png", "dog.png"],
                 "facebookGroupID": "7", "forumURL": "https://host/forum")");
    EXPECT_EQ(NetworkConfig::ServerUrl(), "https://host");
    EXPECT_EQ(NetworkConfig::ServerUrl(), "https://host");
    EXPECT_TRUE(NetworkConfig::CanCheckApp("mine"));
    EXPECT_FALSE(NetworkConfig::CanCheckApp("other"));
    const std::vector<Ref<Texture>>& avatars = NetworkConfig::Instance()->Avatars();
    EXPECT_TRUE(NetworkConfig::GetAvatar(avatars.at(1)->Name()) == avatars.at(1));
    EXPECT_TRUE(NetworkConfig::GetAvatar("unknown") == avatars.at(0));
    // An installed Facebook app gets a link with the group's number, and without one the forum's
    // address is opened. The cache is cleared in each pass so that the apps of the pass before no
    // longer count.
    for (const auto& [app, link] : {std::pair("town", "https://host/forum"),
                                    {"com.facebook.lite", "fblite://page/7"},
                                    {"com.facebook.katana", "fb://page/7"}}) {
        ExternalAppTools::ClearAppsCache();
        device.packages = {app};
        NetworkConfig::OpenForum();
        EXPECT_EQ(device.calls.back(), fmt::format("Open {}", link));
    }
}

// The MD5 sum covers the query as written, so the order of the pairs counts, and its salt is the
// bundle name plus the suffix. SocialTitle stays outside the signed part and becomes the escaped
// st.
TEST_F(GameServerClient, DeepLinksAreSignedAndChecked) {
    Configure(R"("deeplinkBase": "https://links", "deeplinkTarget": "https://town", "deeplinkSaltSuffix": "123456789",
                 "deeplinkDesktopTarget": " ", "deeplinkMinVersion": "2")");
    const std::string signature = StringUtils::Md5Sum("invite=7&b=c", "town123456789");
    const std::string inner = "https://town?invite=7&b=c&" + signature;
    EXPECT_EQ(DeepLinkController::MakeDeeplink({{"invite", "7"}, {"SocialTitle", "Hi you"}, {"b", "c"}}),
              "https://links/?link=" + StringUtils::EscapeURL(inner) + "&apn=town&ibi=town&amv=2&imv=2&st=Hi%20you");
    EXPECT_EQ(DeepLinkController::CheckDeepLink(inner), (DeepLinkController::LinkData{{"invite", "7"}, {"b", "c"}}));
    // Each row breaks one thing: the capital T, no query, no signature, a signature over no data,
    // and 8 in place of the signed 7. A missing query and a missing signature share the text
    // "request".
    for (const auto& [link, error] : HttpRequest::Pairs{{"https://Town?invite=7&b=c&" + signature, "request scheme"},
                                                        {"https://town", "request"},
                                                        {"https://town?invite=7", "request"},
                                                        {"https://town?&" + signature, "request data"},
                                                        {"https://town?invite=8&b=c&" + signature, "security data"}}) {
        EXPECT_FALSE(DeepLinkController::CheckDeepLink(link));
        EXPECT_EQ(TakeLog(), fmt::format("[NetworkController] Wrong Deeplink {} {}", error, link));
    }
}

}  // namespace
}  // namespace Tolvar::SDK::Network
