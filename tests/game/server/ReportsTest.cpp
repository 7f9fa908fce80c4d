#include "network/server/LocalServer.h"
#include "network/TestAccount.h"
#include "services/statistics/StatisticsDispatcher.h"
#include "services/statistics/StatisticsHandleTolvar.h"
#include "services/Types.h"

namespace Tolvar::SDK::Network {
namespace {

/// Connects the statistics and the remote log to the real server.
class ReportsToTheServer : public AccountTest {
protected:
    ReportsToTheServer() {
        RegisterServicesTypes();
        Restart();
    }

    void Restart(std::vector<std::string> options = {}) {
        server.emplace(data / "server", std::move(options));
        server->Use();
    }
    /// Returns whether the server has written `text` to its database.
    bool HasStored(std::string_view text) const {
        const std::string file = data / "server/town.db";
        return (Files::ReadText(file) + Files::ReadText(file + "-wal")).find(text) != std::string::npos;
    }

    std::optional<LocalServer> server;
};

TEST_F(ReportsToTheServer, StatisticsWaitWhileTheServerIsAwayAndThenArrive) {
    server->Stop();
    auto& handle = Spawn<StatisticsHandleTolvar>(R"({"components": [{"type": "Statistics"},
        {"type": "StatisticsHandleTolvar", "serverURL": "https://private-server/content/", "supportedTags": ["E"]}]})");
    Statistics::SetEvent("E", {StatParameter("note", "a&b=\"ё\" +%")});
    Statistics::SetEvent("E", {StatParameter(std::string(9'000, 'x'))});  // more than a usual form may hold
    Statistics::SendEvents();
    ASSERT_TRUE(StepUntil([&] { return !handle.Serialize(); }));
    ASSERT_TRUE(StepUntil([&] { return static_cast<bool>(handle.Serialize()); })) << "the failed batch is kept";

    Restart();
    Statistics::SendEvents();
    EXPECT_TRUE(StepUntil([&] { return HasStored(R"([["E","note:a&b=\"ё\" +%"],["E","xxx)"); }));
    EXPECT_FALSE(handle.Serialize());
}

TEST_F(ReportsToTheServer, TheLogIsUploadedIfTheServerAsksForIt) {
    Restart({"--collect-logs"});
    Spawn<StatisticsDispatcher>(R"({"components": [{"type": "Statistics", "logServer": "https://private-server"}]})");
    // The fixture's filter swallows real messages.
    Log::OnMessage.Raise({LogMessage::Kind::Warning, "a logged line", {}});
    EXPECT_TRUE(StepUntil([&] { return HasStored("level: Warning\r\nMessage: a logged line"); }));
    EXPECT_TRUE(Statistics::isFirstWaveLog);
}

}  // namespace
}  // namespace Tolvar::SDK::Network
