#pragma once

#include "core/data/PlayerPrefs.h"
#include "core/data/StringUtils.h"
#include "engine/assets/ContentFolders.h"
#include "engine/frame/Application.h"
#include "engine/http/LoopbackServer.h"
#include "engine/store/PreferenceStore.h"
#include "engine/time/WorkTimer.h"
#include "items/inventory/PlayerItems.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/server/NetworkConfig.h"
#include "network/Types.h"
#include "player/archive/ZipFile.h"
#include "progression/TestStages.h"

namespace Tolvar::SDK::Network {

/// A town with the shipped network settings, a preference store and a data folder. It has no server yet.
class AccountTest : public testing::Test, public TestStages {
protected:
    AccountTest() : TestStages(Records, RegisterNetworkTypes) {
        PlayerPrefs::Use(&store);
        AddDatabase("general", R"({"type": "General", "zipPassword": "secret"})");
        AddDatabase("network", Files::ReadText(ContentFolders::Installed("content") + "/NetworkConfig.json"));
    }
    ~AccountTest() override { PlayerPrefs::Use(nullptr); }

    /// Runs `routine` to its end and returns its result.
    template<class T>
    static T Await(Routine<T> routine) {
        const RoutineRef<T> running = Delay::Coroutine(std::move(routine));
        EXPECT_TRUE(StepUntil([&] { return !running.IsRunning(); }));
        if constexpr (!std::is_void_v<T>) return running.Result().value();
    }
    static Player& Me() { return *Player::Current(); }
    static double Coins() { return PlayerItems::Current()->ItemCount("coin"); }
    static void Earn(double coins) {
        PlayerItems::Current()->AddItem(Item::CoinID(), coins, nullptr, ProcessMethod::NoCheck);
    }
    /// Builds an object from JSON and returns the first T in it.
    template<class T>
    T& Spawn(const std::string& object) {
        const std::string id = "object" + std::to_string(++objects);
        Write(id + ".json", R"({"object": )" + object + "}");
        return *Assets::Get<Template>(id)->Spawn().FindBelow<T>(Search::All);
    }

    TemporaryFolder data;
    DeviceStandIn machine{
        {.packageId = "town", .version = "1.5", .dataFolder = data.path, .cacheFolder = data / "cache"}};
    PreferenceStore store{data / "store"};

private:
    int objects = 0;
};

/// A town whose requests are answered at once, with the bodies in `answers`.
class ScriptedServerTest : public AccountTest {
protected:
    static constexpr const char* User = R"("id": 7, "name": "Ann", "avatar": "def:cat", "profile": {"id": 3})";
    static constexpr const char* OneProfile = R"("list": [{"id": 3}], "profile": {"id": 3})";

    ScriptedServerTest() {
        WorkTimer::Simulate();  // Otherwise a busy machine could need more frames than Settle runs.
        TestItems::Fill(*NetworkConfig::Instance(), R"({"serverUrl": "https://127.0.0.1"})");
        Http::SetTransport(std::make_unique<Transport>(*this));
    }
    ~ScriptedServerTest() override { Application::TellQuit(); }  // This uploads the town while the transport works.

    static std::string Archive(const ProfileDictionary& profile) {
        return ZipFile::Save(profile, PlayerProfile::GetPassword());
    }
    static std::string SaveAnswer(const std::string& archive) {
        return Data(fmt::format(R"("save": "{}")", StringUtils::Encode(archive)));
    }
    static std::string Data(const std::string& members) { return R"({"data": {"vsign": -1, )" + members + "}}"; }
    void Register(const std::string& user = User) {
        answers["Profile/Init"] = {Data(user)};
        Await(ProfileController::InitTask());
    }
    /// Runs frames until everything that needs no waiting has happened.
    void Settle() {
        int frames = 0;
        StepUntil([&] { return ++frames > 90; });
    }

    /// The bodies for each request, such as "Profile/Init", or for each address that is fetched. The last one is
    /// repeated. A request without a body, or with an empty one, fails like one to a server that is down.
    std::map<std::string, std::vector<std::string>> answers;
    /// The parameters of all requests that the game has sent, by the same names.
    std::map<std::string, std::vector<Shared<JsonObject>>> sent;

private:
    struct Transport final : HttpTransport {
        explicit Transport(ScriptedServerTest& owner) : test(owner) {}

        void Begin(std::shared_ptr<HttpExchange> exchange) override {
            const HttpRequest& request = exchange->request;
            const bool isForm = !request.fields.empty();
            const std::string name =
                isForm ? request.url.substr(request.url.rfind('/') + 1) + '/' + request.fields[0].second : request.url;
            test.sent[name].push_back(isForm ? JsonObject::FromJson(request.fields[1].second) : nullptr);
            std::vector<std::string>& bodies = test.answers[name];
            const std::string body = bodies.empty() ? "" : bodies.front();
            if (bodies.size() > 1) bodies.erase(bodies.begin());
            exchange->Complete(body.empty() ? HttpResponse{.error = "down"}
                                            : HttpResponse{.status = 200, .body = body});
        }

        ScriptedServerTest& test;
    };
};

}  // namespace Tolvar::SDK::Network
