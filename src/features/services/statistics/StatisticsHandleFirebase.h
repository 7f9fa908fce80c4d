#pragma once

#include "services/sdk/Sdk.h"
#include "services/statistics/StatisticsHandle.h"

namespace Tolvar::SDK {

/// Forwards events to the first analytics service. It needs a FirebaseController, or else it buffers for ever.
class StatisticsHandleFirebase final : public BufferedStatisticsHandle {
public:
    static void Describe(TypeBuilder<StatisticsHandleFirebase>& type);

    std::string_view GetKey() const override { return "fire"; }

    void OnStart() override;

private:
    bool IsServiceStarting() const override;
    bool IsServiceReady() const override;
    void Send(const std::string& event, int level, const StatParameters& parameters) override;
    void SendPayment(const std::string& event, int level, const std::string& currency, float price) override;

    void HandleInitialized();
    void LogEvent(const std::string& event, int level, const StatParameters& parameters) const;
    void LogDay(const StatParameters& parameters) const;

    // Whether each level and each day of play up to a limit also gets an event with a name of its own.
    bool separateLevelEvents = false, separateLoginEvents = true;
    int logLevelsTill = 20, logLoginsTill = 30;
    std::string levelFormat = "level_got_{0}", loginFormat = "DAY_{0}";
};

}  // namespace Tolvar::SDK
