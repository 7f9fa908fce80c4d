#pragma once

#include <map>

#include "core/facades/Statistics.h"
#include "engine/events/Subscriptions.h"
#include "services/statistics/StatisticsHandle.h"

namespace Tolvar::SDK {

/// The provider behind Statistics, called "Statistics" in content. It passes each event to the handles on its object
/// that list the event's name, decides when they flush, and stores their state between runs.
class StatisticsDispatcher final : public Component, public IStatisticsProvider {
public:
    static void Describe(TypeBuilder<StatisticsDispatcher>& type);

    using Handles = std::vector<Ref<StatisticsHandle>>;
    /// Returns the handles that receive `event`, or null if there are none.
    static const Handles* GetSupportedHandles(std::string_view event);

    void SetEvent(std::string_view event, StatParameters parameters) override;
    void SetEventPayment(std::string_view event, const std::string& currency, float price) override;
    void SendEvents() override;
    void StartTimer(std::optional<int> seconds) override;
    void StopTimer() override;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void Restore();
    void Save();
    void HandlePause();

    static inline Ref<StatisticsDispatcher> instance;

    int sendTimeout = 300;  // seconds from the latest event to the flush
    std::string logServer;  // the address of the server that may ask for the log; empty for none

    Handles handles;
    std::map<std::string, Handles, std::less<>> eventSupportedHandles;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
