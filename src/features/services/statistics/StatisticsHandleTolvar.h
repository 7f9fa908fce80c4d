#pragma once

#include <deque>

#include "services/statistics/StatisticsHandle.h"

namespace Tolvar::SDK {

/// Sends events in batches to our own collection server, and keeps the unsent ones between runs. Without a server
/// address it keeps and sends nothing.
class StatisticsHandleTolvar final : public StatisticsHandle {
public:
    static void Describe(TypeBuilder<StatisticsHandleTolvar>& type);
    static void Reset();

    static constexpr size_t BatchSize = 20;
    /// Beyond this count, the events at the head of the list are dropped.
    static constexpr size_t MostPendingEvents = 10'000;

    std::string_view GetKey() const override { return "vqz"; }
    void SetEvent(const std::string& event, int level, const StatParameters& parameters) override;
    void SetEventPayment(const std::string& event, int level, const std::string& currency, float price) override;
    /// Sends one batch, after the one in flight if there is one.
    void SendEvents() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const JsonObject& stored) override;

private:
    void Keep(std::string encoded);
    Routine<> SendLate();
    Routine<> SendBatch();

    static inline std::deque<std::string> PendingEvents;  // each one a JSON array of strings
    static inline RoutineRef<> runningSend;

    std::string serverURL;  // such as "https://example.org/content/"
    int playerLevel = 0;
};

}  // namespace Tolvar::SDK
