#pragma once

#include "services/statistics/StatisticsHandle.h"

namespace Tolvar::SDK {

/// Forwards events, ad impressions and purchases to the social network's app events service.
class StatisticsHandleFacebook final : public StatisticsHandle {
public:
    static void Describe(TypeBuilder<StatisticsHandleFacebook>& type);

    std::string_view GetKey() const override { return "fbk"; }
    void SetEvent(const std::string& event, int level, const StatParameters& parameters) override;
    void SetEventPayment(const std::string& event, int level, const std::string& currency, float price) override;

    void OnStart() override;
};

}  // namespace Tolvar::SDK
