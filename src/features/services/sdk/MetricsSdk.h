#pragma once

#include "services/sdk/Sdk.h"

namespace Tolvar::SDK {

/// The client library of the second analytics service, which also collects sessions and errors.
class IMetricsSdk {
public:
    struct Configuration {
        std::string apiKey;
        unsigned sessionTimeoutSec;
        bool logs, handleFirstActivationAsUpdate, statisticsSending, locationTracking;
    };

    // Sdk owns the implementation through a pointer to this interface, so deleting it needs a
    // virtual destructor.
    virtual ~IMetricsSdk() = default;

    virtual void Activate(const Configuration& configuration) = 0;
    virtual void ResumeSession() = 0;
    virtual void PauseSession() = 0;
    virtual void SetUserProfileId(const std::string& id) = 0;
    virtual void ReportEvent(const std::string& name, const SdkValues& values) = 0;
    virtual void ReportRevenue(double amount, const std::string& currency) = 0;
    virtual void ReportError(const std::string& message, const std::string& stackTrace) = 0;
};

class MetricsStandIn final : public IMetricsSdk, public SdkStandIn {
public:
    void Activate(const Configuration& configuration) override {
        // Only the key and the timeout are recorded; the four flags don't show up in the text.
        Record("Activate {} {}", configuration.apiKey, configuration.sessionTimeoutSec);
    }
    void ResumeSession() override { Record("ResumeSession"); }
    void PauseSession() override { Record("PauseSession"); }
    void SetUserProfileId(const std::string& id) override { Record("SetUserProfileId {}", id); }
    void ReportEvent(const std::string& name, const SdkValues& values) override {
        // Listed starts each entry with a space, so none stands between the placeholders: a level
        // of 7 gives "ReportEvent start level=7".
        Record("ReportEvent {}{}", name, Listed(values));
    }
    void ReportRevenue(double amount, const std::string& currency) override {
        Record("ReportRevenue {} {}", amount, currency);
    }
    void ReportError(const std::string& message, const std::string&) override { Record("ReportError {}", message); }
};

using MetricsSdk = Sdk<IMetricsSdk, MetricsStandIn>;

}  // namespace Tolvar::SDK
