/*
 * Separates the game from the client library of the analytics service. Callers reach an
 * IAnalyticsSdk through AnalyticsSdk::Get, and AnalyticsStandIn implements it by recording calls
 * as text. The dependency check comes first: FirebaseController enables collection only after a
 * positive answer.
 */
#pragma once

#include <functional>

#include "services/sdk/Sdk.h"

namespace Tolvar::SDK {

/// The client library of the first analytics service.
class IAnalyticsSdk {
public:
    // FirebaseController treats all values but Available alike, as a failed start, and only its
    // log tells them apart.
    enum class DependencyStatus {
        Available,
        UnavailableDisabled,
        UnavailableInvalid,
        UnavilableMissing,
        UnavailablePermission,
        UnavailableUpdaterequired,
        UnavailableUpdating,
        UnavailableOther
    };

    // The service's standard names.
    static constexpr const char *EventPurchase = "purchase", *EventAdImpression = "ad_impression";
    static constexpr const char *ParameterCurrency = "currency", *ParameterValue = "value", *ParameterLevel = "level";
    static constexpr const char *ParameterContentType = "content_type", *ParameterPrice = "price";

    // Allows an implementation to be destroyed through a pointer to the interface.
    virtual ~IAnalyticsSdk() = default;

    /// Calls `onAnswer` on the main thread, in a later frame.
    virtual void CheckAndFixDependencies(std::function<void(DependencyStatus)> onAnswer) = 0;
    virtual void SetCollectionEnabled(bool isEnabled) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& text) = 0;
    virtual void LogEvent(const std::string& name, const SdkValues& parameters) = 0;
};

// Set `dependencies` before the check is requested, since a later change doesn't affect an answer
// that is already posted.
class AnalyticsStandIn final : public IAnalyticsSdk, public SdkStandIn {
public:
    /// The answer to the dependency check.
    DependencyStatus dependencies = DependencyStatus::Available;

    void CheckAndFixDependencies(std::function<void(DependencyStatus)> onAnswer) override;
    void SetCollectionEnabled(bool isEnabled) override { Record("SetCollectionEnabled {}", isEnabled); }
    void SetUserProperty(const std::string& name, const std::string& text) override {
        Record("SetUserProperty {} {}", name, text);
    }
    void LogEvent(const std::string& name, const SdkValues& parameters) override {
        // The format has no space before the parameters, so a separator has to come from Listed.
        Record("LogEvent {}{}", name, Listed(parameters));
    }
};

using AnalyticsSdk = Sdk<IAnalyticsSdk, AnalyticsStandIn>;

}  // namespace Tolvar::SDK
